/*
 * Lets the player raise the star of the artifact whose card is showing. showPrice and showStats
 * read the row's selected record, so m_cards has to exist before either runs. raiseStar sends the
 * order and sets isBusy; the reply goes to starRaised, which has showNewStar write the new star at
 * 2 s and ends at 4 s in showEnded, where the tab is freed. Turning the row leads to pageChanged,
 * which redraws both texts and moves the selection in ModelGodMain.
 */
#include "game/view/panel/godweapon/godPanelClass/PanelGodStar.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/godToolsClass/GodImageContainer.h"
#include "game/view/panel/godweapon/godToolsClass/PanelGodFunc.h"

using namespace GodParts;

namespace {

constexpr double kPriceGap = 20;
constexpr Point kStats { 20, 448 }; // The middle of the first of four lines.
// From kStats down the four lines stand at 0, 31, 70 and 101: two for the present star and two for
// the next.
constexpr double kLine = 31, kBlock = 70, kGainGap = 8, kArrowGap = 12;
constexpr LabelStyle kNext { .size = 23, .color = kGold, .isOutlined = true };
constexpr LabelStyle kGain { .size = 23, .color = 0xA4EC28, .isOutlined = true };
constexpr LabelStyle kAllStars { .size = 25, .color = 0xFFFF00, .isOutlined = true };
constexpr double kStatsSeconds = 0.6, kStarSeconds = 2, kSparkSeconds = 1, kShowSeconds = 4;
constexpr int kNowText = 22025, kNextText = 22026, kNoNextText = 22027, kAllStarsText = 22002,
              kPriceText = 35159, kGainText = 20535;

}

PanelGodStar::PanelGodStar(PanelGodFunc& hall)
    : GodTab(hall)
{
}

PanelGodStar::~PanelGodStar() = default;

void PanelGodStar::init()
{
    m_listeners.add(MainEvent::GOD_STAR_UPDATE, { this, &PanelGodStar::pageChanged });
    m_listeners.add(MainEvent::GOD_STAR_UPDATE_AFTER_SERVER, { this, &PanelGodStar::starRaised });
    m_listeners.add(MainEvent::GOD_UPSTAR, { this, &PanelGodStar::starLights });

    m_cards = addCards(*Place::group(*this, kCard), MainEvent::GOD_STAR_UPDATE);
    m_stats = Place::group(*this, kStats);
    m_price = Place::group(*this, { kSideButton.x - kPriceGap, kSideButton.y + kSideButton.height / 2 });
    m_order = button(*this, kStarText, "god_star", kSideButton, { this, &PanelGodStar::raiseStar });
    showStats();
    showPrice();
    m_hall.resetAvtPos(kMascot.x, kMascot.y);
    Tutorial::advance(kStarLesson);
}

void PanelGodStar::showPrice()
{
    ModelGodMain& artifacts = model<ModelGodMain>();
    const Value record = m_cards->getSelectIndexData();
    const int star = record["god_lv"].toInt();
    // At star 2 of 5 the text names star 3. At the top star there is no next one, and the price
    // gives way to a note.
    if (star < artifacts.maxStar()) {
        showCost(*m_price, msg(kPriceText, { record["config"]["name"], star + 1 }),
            artifacts.getAllGodConfig()["price_up"][0].toText(), artifacts.starCost(record));
        return;
    }
    m_price->removeChildren(Disposal::Dispose);
    PlacedLine(*m_price, {}).text(msg(kAllStarsText), kAllStars).alignRight();
}

void PanelGodStar::showStats()
{
    ModelGodMain& artifacts = model<ModelGodMain>();
    const Value record = m_cards->getSelectIndexData();
    const int star = record["god_lv"].toInt();
    const String stat = ModelGodMain::statName(record) + "+";
    m_stats->removeChildren(Disposal::Dispose);
    PlacedLine(*m_stats, {}).text(msg(kNowText), kText);
    PlacedLine(*m_stats, { 0, kLine }).text(stat + artifacts.bonusText(record, star), kText);
    // Without a next star there is no bonus to work out for star + 1, so the block ends at its
    // third line.
    if (star >= artifacts.maxStar()) {
        PlacedLine(*m_stats, { 0, kBlock }).text(msg(kNoNextText), kNext);
        return;
    }
    PlacedLine(*m_stats, { 0, kBlock }).text(msg(kNextText), kNext);
    PlacedLine next(*m_stats, { 0, kBlock + kLine });
    next.text(stat + artifacts.bonusText(record, star + 1), kNext)
        .gap(kGainGap)
        .text(msg(kGainText, { artifacts.gainText(record) }), kGain);
    // The arrow hangs on the line's own node, just past the text, so the text has to be complete
    // before the width is read.
    Place::uiEffect(*next.node(), "up", { next.width() + kArrowGap, 0 },
        Value::record({ { "act", "move" }, { "loop", -1 }, { "m", "normal|0,1,0" }, { "sc", 0.5 } }));
}

void PanelGodStar::refresh()
{
    effect(*this, Config::EFFECT_GODCHANGE);
    showPrice();
    // The price has changed at once; the stats follow 0.6 s after the effect starts.
    after(kStatsSeconds, { this, &PanelGodStar::showStats });
}

void PanelGodStar::pageChanged(const Value& record)
{
    refresh();
    model<ModelGodMain>().godId_Select_Func = record["god_id"].toText();
}

void PanelGodStar::raiseStar()
{
    if (isBusy || m_cards->getScrolling())
        return;
    const Value record = m_cards->getSelectIndexData();
    if (const auto reason = model<ModelGodMain>().starRefusal(record)) {
        refuse(*reason);
        return;
    }
    isBusy = true;
    // Another star can change its place among the cards of the other tabs.
    model<ModelGodMain>().godId_Select_Func = record["god_id"].toText();
    announce(MainEvent::GOD_UP, Value::record({ { "gid", record["god_id"] } }));
}

void PanelGodStar::starRaised(const Value& data)
{
    m_cards->showBtn(false);
    m_hall.playMc("a00");
    effect(*this, Config::SOUND_GODUP);
    announce(MainEvent::ROLE_UPDATEDETAIL);
    after(kStarSeconds, [this, data] { showNewStar(data); });
    after(kShowSeconds, { this, &PanelGodStar::showEnded });
}

// The player may have turned the cards while the reply was on its way.
void PanelGodStar::showNewStar(const Value& data)
{
    // The record is found by god_id, not by page: if the row was turned from page 1 to page 2, the
    // star still goes into the record of page 1.
    for (const Value& record : m_cards->records().items()) {
        if (record["god_id"] == data["god_id"])
            record.set("god_lv", data["god_lv"]);
    }
    // updateGodDataByIndex writes to the page in view, so another artifact there must not receive
    // this reply.
    if (m_cards->getSelectIndexData()["god_id"] == data["god_id"])
        m_cards->updateGodDataByIndex(data);
}

void PanelGodStar::starLights(const Value& place)
{
    // The place is relative to the card: { 100, 50 } becomes { 415, 90 } in the tab.
    const Point star { kCard.x + place["x"].toNumber(0), kCard.y + place["y"].toNumber(0) };
    effect(*this, Config::EFFECT_GODSTARUP, star);
    after(kSparkSeconds, [this, star] {
        Place::uiEffect(*this, "starup", star, Value::record({ { "sc", 0.5 } }));
    });
}

void PanelGodStar::showEnded()
{
    // The stats are redrawn 0.6 s after this, so their new values appear about 4.6 s after the
    // reply.
    refresh();
    m_cards->showBtn(true);
    isBusy = false;
    restOrder();
    announce(MainEvent::GOD_UPDATE_STONE);
    continueLesson(kStarLesson);
}
