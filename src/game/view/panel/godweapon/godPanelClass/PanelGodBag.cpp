/*
 * Builds the bag tab: a scroller of the owned artifacts, their number, and buttons to the star and
 * recast tabs. The scroller reports a card through selectCard, which stores its god_id in
 * ModelGodMain, so the selection lives in the model and not in this tab. Everything is set up in
 * init, which also hides the mascot.
 */
#include "game/view/panel/godweapon/godPanelClass/PanelGodBag.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/godToolsClass/GodScrollSprite.h"
#include "game/view/panel/godweapon/godToolsClass/PanelGodFunc.h"

using namespace GodParts;

namespace {

constexpr Point kCards { 7.5, 37 };
constexpr double kButtonGap = 20, kCountInset = 16;
constexpr Rect kStar { kHall.x / 2 - kButtonGap - kButton.x, kButtonTop, kButton.x, kButton.y };
constexpr Rect kRecast { kHall.x / 2 + kButtonGap, kButtonTop, kButton.x, kButton.y };
constexpr Rect kCount { kStar.x, 572, 290, 34 };
constexpr int kOwnedText = 22031;

void selectCard(const Value& record) { model<ModelGodMain>().godId_Select_Func = record["god_id"].toText(); }

// checkCanGoCast is asked at the tap, not when the button is made. If it says no, the tab stays
// and a toast gives the reason.
void goToRecast()
{
    if (model<ModelGodMain>().checkCanGoCast())
        GodTab::goTo(ModelGodMain::kRecastTab);
    else
        toast(kNoOtherText);
}

}

void PanelGodBag::init()
{
    const ModelGodMain& artifacts = model<ModelGodMain>();
    const auto cards = make<GodScrollSprite>(artifacts.getOwnGodArr(), selectCard, kCardScale);
    cards->setPosition(kCards.x, kCards.y);
    addChild(cards);
    cards->scrollToPageIndex(artifacts.getPageIndexInit());

    // The strip goes in before the label, so the text lies on top.
    Place::stretched(*this, Config::UI_BG_HALF, kCount);
    Place::label(*this, msg(kOwnedText) + numberToText(artifacts.checkOwnGodNum()),
        { kCount.x + kCountInset, kCount.y, kCount.width, kCount.height }, { .size = 20 });
    button(*this, kStarText, "god_to_star", kStar, [] { goTo(ModelGodMain::kStarTab); });
    button(*this, kRecastText, "god_to_recast", kRecast, goToRecast);
    m_hall.showAvt(false);
    Tutorial::advance(kSummonLesson);
}
