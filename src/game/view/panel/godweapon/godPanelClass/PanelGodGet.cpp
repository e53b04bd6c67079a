/*
 * Runs the summoning tab. A tap goes through summon, which checks with ModelGodMain and announces
 * the order; the reply reaches summoned, which starts the show and schedules reveal and then
 * showNextPrice. The lock against a second order is the model's playingGet_mc, not the tab's
 * isBusy, so it is kept outside the tab.
 */
#include "game/view/panel/godweapon/godPanelClass/PanelGodGet.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/godToolsClass/PanelGodFunc.h"

using namespace GodParts;

namespace {

constexpr Rect kSummon { (kHall.x - kButton.x) / 2, kButtonTop, kButton.x, kButton.y };
constexpr Point kPrice { kHall.x / 2, kButtonTop - 22 }, kStage { 320, 550 };
constexpr double kGap = 6;
constexpr double kFlashSeconds = 1.5, kRevealSeconds = 1.8, kPriceSeconds = 3.8;
constexpr int kFree = 22028, kCosts = 22010;

}

void PanelGodGet::init()
{
    m_listeners.add(MainEvent::GOD_GET_UPDATE_AFTER_SERVER, { this, &PanelGodGet::summoned });
    m_order = button(*this, kSummonText, "god_summon", kSummon, { this, &PanelGodGet::summon });
    m_price = Place::group(*this, kPrice);
    showPrice();
    m_hall.resetAvtPos(kStage.x, kStage.y);
    for (const std::string_view lesson : { kSummonLesson, kQuestLesson, kStarLesson })
        model<ModelGuide>().startIfDue(String(lesson));
}

void PanelGodGet::showPrice()
{
    // Cleared first, so the price stays empty when checkCanGoCast says no.
    m_price->removeChildren(Disposal::Dispose);
    if (!model<ModelGodMain>().checkCanGoCast())
        return;
    PlacedLine line(*m_price, {});
    // A cost of 0 takes the free text instead of a stone icon and number.
    if (const int cost = model<ModelGodMain>().summonCost())
        line.text(msg(kCosts), kText).gap(kGap).icon(kStoneIcon).gap(kGap).text(numberToText(cost), kText);
    else
        line.text(msg(kFree), kText);
    line.centre();
}

void PanelGodGet::summon()
{
    ModelGodMain& artifacts = model<ModelGodMain>();
    if (artifacts.playingGet_mc)
        return;
    if (const auto reason = artifacts.summonRefusal()) {
        refuse(*reason);
        return;
    }
    // Set before the order goes out, so a second tap returns at the check above. This class does
    // not clear it.
    artifacts.playingGet_mc = true;
    announce(MainEvent::GOD_BUY);
}

void PanelGodGet::summoned(const Value& data)
{
    m_hall.playMc("a00");
    effect(*this, Config::SOUND_GODCALLED);
    announce(MainEvent::ROLE_UPDATEDETAIL);
    after(kFlashSeconds, [this] { m_hall.playMc2(); });
    // Only the gid is kept for the later call. The flash comes at 1.5 s, this at 1.8 s and the new
    // price at 3.8 s.
    after(kRevealSeconds, [this, gid = data["gid"].toText()] { reveal(gid); });
    after(kPriceSeconds, { this, &PanelGodGet::showNextPrice });
}

void PanelGodGet::reveal(const String& gid)
{
    model<ModelGodMain>().godId_Select_Func = gid;
    m_hall.playGetMc(gid);
}

void PanelGodGet::showNextPrice()
{
    showPrice();
    announce(MainEvent::GOD_UPDATE_STONE);
}
