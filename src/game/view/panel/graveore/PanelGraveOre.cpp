/*
 * Builds the tomb's main screen and keeps its two signposts and the dot on the reports button up
 * to date. init() registers the command and the server requests, subscribes to the events and then
 * adds the scene from back to front. Later events don't rebuild the screen: each handler passes
 * its event on to one GraveOreArrow, which reads the model for itself. clear() ends the
 * subscriptions before the base class takes the panel down.
 */
#include "game/view/panel/graveore/PanelGraveOre.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/panel/graveore/CommandGraveOre.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/graveore/ServerGraveOre.h"
#include "game/view/panel/graveore/ToolsClass/GraveOreArrow.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"

namespace {

const bool isRegistered = registerPanel<PanelGraveOre>("PanelGraveOre");

constexpr int kTitleText = 20002, kRulesText = 21002, kReportsText = 22700;

constexpr double kWidth = 640, kHeight = 750, kEffectMargin = 7, kTagScale = 0.7;
constexpr Point kCart { 320, 610 };
constexpr Point kMiningArrow { 356, 250 }, kRobberyArrow { 34, 370 };
constexpr Rect kRules { 36, 664, 120, 54 }, kReports { 484, 664, 120, 54 };

}

PanelGraveOre::PanelGraveOre() = default;
PanelGraveOre::~PanelGraveOre() = default;

void PanelGraveOre::init()
{
    CommandManager::instance().regsiter<CommandGraveOre, ServerGraveOre>(*this);
    m_listeners.add(MainEvent::GRAVEORE_UPDATE_MAINFIND, { this, &PanelGraveOre::mineChanged });
    m_listeners.add(MainEvent::GRAVEORE_FINDED_UPDATE, { this, &PanelGraveOre::targetChanged });
    m_listeners.add(MainEvent::PAY_UPDATE, { this, &PanelGraveOre::paid });

    initPop({ .title = msg(kTitleText), .source = Config::UI_BM_GRAVE, .closeType = 2 });
    _close->name = "back";
    // Children added later are drawn over earlier ones. This effect therefore lies behind the cart
    // and the signposts, EFFECT_GRAVE_SCENE in front of them, and the border covers the edges of
    // both.
    addSceneEffect(Config::EFFECT_GRAVE_SCENE2);
    Place::picture(*this, numbered(Config::UI_BG_GRAVE_NORMAL, 0), kCart);
    m_mining = addArrow(GraveOreArrow::GRAVE_RIGHT, kMiningArrow);
    m_robbery = addArrow(GraveOreArrow::GRAVE_LEFT, kRobberyArrow);
    addSceneEffect(Config::EFFECT_GRAVE_SCENE);
    const auto border = Tools::getNineSliceImage("ui_bg_mask_0000");
    border->setWidth(kWidth);
    border->setHeight(kHeight);
    addChild(border);
    addButtons();
    resetClose();
    MineParts::advanceTutorial();
}

void PanelGraveOre::clear()
{
    m_listeners.clear();
    // The model is looked up with findModel() and tested, so closing the panel also works when
    // there is no such model.
    if (const auto mines = findModel<ModelGraveOre>())
        mines->checkTag();
    PanelBase::clear();
}

void PanelGraveOre::addSceneEffect(const String& id)
{
    const auto layer = Place::group(*this);
    // The second effect covers the signposts. If its layer took touches, they could no longer be
    // pressed.
    layer->setTouchable(false);
    // Keeps the effect inside the frame: 7 off each side leaves 640 - 14 = 626 by 750 - 14 = 736.
    layer->setClip(make<ClipRect>(
        kEffectMargin, kEffectMargin, kWidth - 2 * kEffectMargin, kHeight - 2 * kEffectMargin));
    Place::effectFrom(*layer, id);
}

Ref<GraveOreArrow> PanelGraveOre::addArrow(const char* type, Point place)
{
    const auto arrow = make<GraveOreArrow>(type);
    arrow->setPosition(place.x, place.y);
    addChild(arrow);
    return arrow;
}

void PanelGraveOre::addButtons()
{
    Place::button(*this, msg(kRulesText), C_Button::NORMAL1, kRules, [] {
        announce(MainEvent::SHOW_WEB, Value::record({ { "address", Config::ADDRESS_GRAVEORE } }));
    });
    Place::button(
        *this, msg(kReportsText), C_Button::NORMAL1, kReports, [] { showPanel("PanelBattleInfo"); });
    // The dot sits at the upper right corner of the reports button, x = 484 + 120 = 604 and y =
    // 664.
    m_tag = Place::picture(*this, "ui_bg_tag0_0000", { kReports.x + kReports.width, kReports.y }, kTagScale);
    m_tag->name = "report_tag";
    checkBtnTag();
}

void PanelGraveOre::checkBtnTag() { m_tag->setVisible(model<ModelGraveOre>().hasNewReports()); }

// GraveOreArrow announces this event itself when its countdown ends, so the signpost's own timer
// comes back here to make it read the new state.
void PanelGraveOre::mineChanged(const Value&) { m_mining->setFindType(); }

void PanelGraveOre::targetChanged(const Value&) { m_robbery->setRobberyType(); }

// A payment changes the counts but not necessarily the state. setRobberyType() returns early for
// an unchanged state, so the redraw is called directly.
void PanelGraveOre::paid(const Value&) { m_robbery->updateRobberyShowStatus(); }
