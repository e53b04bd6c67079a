/*
 * Shows the notice held by ModelRandomShop as a framed text with a picture of the visitor at its
 * left. The text is placed first and measured, because the height of the frame follows from it;
 * the visitor and the tap area are then fitted to the finished size.
 */
#include "game/view/panel/dogbusinessmenshop/PanelRandomShopAlert.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/shop/ModelRandomShop.h"

namespace {

const bool isRegistered = registerPanel<PanelRandomShopAlert>(
    "PanelRandomShopAlert", { .regainsMask = true, .closesByMask = true });

constexpr Point kSize { 470, 125 };
constexpr Rect kGrid { 60, 50, 350, 25 };
constexpr double kTextX = 150, kTextWidth = 295, kFreeTextHeight = 60, kMostTextHeight = 300;
constexpr LabelStyle kText { .size = 22, .color = 0x5D2800, .align = "center", .isMarkup = true };
constexpr double kVisitorX = 82, kFootRise = 16, kFigureScale = 0.8;

}

void PanelRandomShopAlert::init()
{
    const auto text = Place::label(
        *this, model<ModelRandomShop>().desc, { kTextX, 0, kTextWidth, kMostTextHeight }, kText);
    // Text up to 60 high fits the basic frame. One of 140 adds 80, which makes the panel 205 high,
    // and growth stops at a text height of 300.
    const double more
        = std::clamp(text->textBounds().height, kFreeTextHeight, kMostTextHeight) - kFreeTextHeight;
    initPop({ .w = kSize.x,
        .h = kSize.y + more,
        .isClose = false,
        .source = Config::UI_BG_GUIDE,
        .rect = kGrid });
    // The frame is created after the text and would cover it, so it is moved to the bottom.
    setChildIndex(*_bg, 0);
    // The label keeps its box of 300 whatever the text needs, so it is the box that is centred: in
    // a panel 205 high its y is -47.5.
    text->setY((height() - kMostTextHeight) / 2);
    addVisitor();
    Place::tapArea(*this, { 0, 0, width(), height() }, [] { closePanel("PanelRandomShopAlert"); })->name
        = "notice";
    ignoreFirstTouches(*this);
}

void PanelRandomShopAlert::addVisitor()
{
    const ModelRandomShop& notice = model<ModelRandomShop>();
    if (notice.buildid == ModelRandomShop::kDragon && !notice.id.empty()) {
        if (const String picture = model<ModelDragon>().getDragonTagName(notice.id); !picture.empty())
            Place::picture(*this, picture, { kVisitorX, height() / 2 });
        // A dragon without a picture leaves the place empty and does not fall through to the unit
        // below.
        return;
    }
    String unit = systemConstant("build")[notice.buildid][0].toText();
    // A leading minus is not part of the unit's id: "-12" is looked up as "12".
    if (unit.starts_with('-'))
        unit.erase(0, 1);
    if (unit.empty())
        return;
    const auto figure = Tools::getWarrior(unit, kVisitorX, height() - kFootRise);
    figure->setTouchable(false);
    addChild(figure);
    figure->setScale(kFigureScale);
}
