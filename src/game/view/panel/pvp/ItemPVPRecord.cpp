/*
 * Draws one past battle: the challenger and the challenged side by side, the result as the player
 * saw it, the change of rank and how long ago it was. The two players lie in the record under
 * their uids, so init first finds which key is which, and addSide then looks each one up again by
 * its uid.
 */
#include "game/view/panel/pvp/ItemPVPRecord.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pvp/ArenaParts.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr int kAttackText = 20637, kDefenceText = 20638, kChangeText = 20639, kNoChangeText = 20635,
              kAgeText = 30230;

constexpr Rect kRow { 0, 0, 566, 186 };
// The versus picture stands halfway between them, at (246 + 472) / 2 = 359.
constexpr double kChallengerX = 246, kChallengedX = 472; // Their middles.
constexpr double kLabelY = 24, kHeadY = 40, kHeadScale = 0.85, kHeadSize = 95;
// Its x is relative to the middle of a side: for the challenger the box runs from 166 to 326.
constexpr Rect kName { -80, 139, 160, 34 };
constexpr Point kVersus { 359, 88 }, kResult { 84, 58 }, kRankChange { 84, 118 }, kAge { 84, 154 };
constexpr double kVersusScale = 0.75;
constexpr int kFontSize = 20, kNameSize = 24, kSmallName = 18, kShortName = 5, kLongestName = 8;
constexpr int kSmallAge = 17, kShortAge = 6;

const LabelStyle kDark { .size = kFontSize, .color = Config::COLOR_BLACK };

}

double ItemPVPRecord::width() const { return kRow.width; }

double ItemPVPRecord::height() const { return kRow.height; }

void ItemPVPRecord::init()
{
    Place::plate(*this, "ui_bg_0001", kRow);
    String challenger, challenged;
    // The uids are not known beforehand, so whatever is neither a fixed key nor a non-record is
    // taken for a player. An is_p of 0 marks the challenger; the conditional picks which of the
    // two strings is assigned.
    for (const String& key : data().keys())
        if (key != "sign" && key != "time" && key != "rank" && data()[key].isRecord())
            (data()[key]["is_p"].toInt() == 0 ? challenger : challenged) = key;
    addSide(challenger, kChallengerX, kAttackText, Config::COLOR_B31806);
    addSide(challenged, kChallengedX, kDefenceText, Config::COLOR_164F07);
    Place::picture(*this, Config::UI_BG_VS, kVersus, kVersusScale);

    // The sign is the challenger's.
    const bool hasChallenged = challenger.empty() || challenger == userModel().uid;
    // The sign 1 means that the challenger won. For a defending player the comparison turns it
    // round: sign 0 gives false == false, a win.
    const bool hasWon = (data()["sign"].toInt() == 1) == hasChallenged;
    Place::picture(*this, hasWon ? "ui_bg_sign_0000" : "ui_bg_sign_0001", kResult);
    addRankChange(data()["rank"].toInt());
    addAge();
}

void ItemPVPRecord::addSide(const String& uid, double x, int label, uint32_t color)
{
    PlacedLine(*this, { x, kLabelY }).text(msg(label), { .size = kFontSize, .color = color }).centre();
    // A side not found in the record keeps its label but gets no head or name.
    if (uid.empty())
        return;
    const Value player = data()[uid];
    // Half of 95 is taken off to centre the head: for x = 246 it starts at 198.5.
    ArenaParts::addHead(*this, player, uid, { x - kHeadSize / 2, kHeadY }, kHeadScale);
    const Rect box { x + kName.x, kName.y, kName.width, kName.height };
    const String name = player["name"].toText();
    Place::stretched(*this, Config::UI_BG_TEXT_2, box);
    // The font is chosen by the length of the whole name, not of the cut one.
    Place::label(*this, cutUnits(name, 0, kLongestName), box,
        { .size = Tools::getStringLength(name) <= kShortName ? kNameSize : kSmallName, .align = "center" });
}

void ItemPVPRecord::addRankChange(int change)
{
    PlacedLine line(*this, kRankChange);
    if (change == 0)
        line.text(msg(kNoChangeText), kDark);
    else
        line.icon(change > 0 ? "ui_bg_arrow_0000" : "ui_bg_arrow_0001")
            .text(msg(kChangeText) + Tools::getSpaceString(1) + numberToText(std::fabs(change)), kDark);
    line.centre();
}

void ItemPVPRecord::addAge()
{
    const double now = gameModel().serverTime;
    // Times are in milliseconds: a difference of 90000 gives 90 seconds. A record without a time
    // counts as just now, and one ahead of the server's clock is held at 0.
    const double seconds = std::max(0.0, (now - data()["time"].toNumber(now)) / 1000);
    const String text = msg(
        kAgeText, { Tools::formatTime(seconds, /*style*/ false, /*isSecond*/ false, /*ceilDay*/ true) });
    PlacedLine(*this, kAge)
        .text(text,
            { .size = textUnits(text) > kShortAge ? kSmallAge : kFontSize, .color = Config::COLOR_5C5C5C })
        .centre();
}
