#include "game/view/panel/godweapon/godPanelClass/PanelGodBag.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/godToolsClass/GodScrollSprite.h"
#include "game/view/panel/godweapon/godToolsClass/PanelGodFunc.h"

using namespace GodParts;

namespace {

constexpr Point kCards { (kHall.x - GodScrollSprite::ALL_WIDTH) / 2, 37 };
constexpr Rect kCount { 175, 572, 290, 34 };
constexpr Rect kStar { kHall.x / 2 - 20 - kButton.x, kButtonTop, kButton.x, kButton.y };
constexpr Rect kRecast { kHall.x / 2 + 20, kButtonTop, kButton.x, kButton.y };
constexpr int kOwnedText = 22031;

void selectCard(const Value& record) { model<ModelGodMain>().godId_Select_Func = record["god_id"].toText(); }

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

    // The picture fades to the right, so its mirror image makes the left half.
    const Rect half { kHall.x / 2, kCount.y, kCount.width / 2, kCount.height };
    Place::stretched(*this, Config::UI_BG_HALF, half);
    const auto mirrored = Place::stretched(*this, Config::UI_BG_HALF, half);
    mirrored->setScaleX(-mirrored->scaleX());
    Place::label(*this, msg(kOwnedText) + numberToText(artifacts.checkOwnGodNum()), kCount,
        { .size = 20, .align = "center" });
    button(*this, kStarText, "god_to_star", kStar, [] { goTo(ModelGodMain::kStarTab); });
    button(*this, kRecastText, "god_to_recast", kRecast, goToRecast);
    m_hall.showAvt(false);
    Tutorial::advance(kSummonLesson);
}
