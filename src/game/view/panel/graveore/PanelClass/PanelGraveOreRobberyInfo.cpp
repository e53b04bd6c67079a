/*
 * Shows the target of a robbery and runs the search for another. A search sets playFindMc, starts
 * its effect and sound and announces GRAVEORE_SEARCH; it ends in found, through the bus, or in
 * searchFailed, called by the command. A change first plays the old target's exit with
 * m_isChanging set, then starts the search. These two flags keep the buttons from starting
 * anything in between. Delayed steps belong to m_target or m_searching, so that clear can cancel
 * them.
 */
#include "game/view/panel/graveore/PanelClass/PanelGraveOreRobberyInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/WarriorData.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/panel/graveore/ToolsClass/GraveOreOpInfo.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"
#include "platform/display/Quad.h"

using namespace MineParts;

namespace {

const bool isRegistered = registerPanel<PanelGraveOreRobberyInfo>("PanelGraveOreRobberyInfo");

constexpr int kChangeText = 22724, kLookText = 22725, kLootText = 22727, kCostText = 30224, kAskText = 22745;

constexpr double kArriveSeconds = 0.3, kStandSeconds = 0.35, kFoundSeconds = 0.5, kChangeSeconds = 0.5;
constexpr double kSoundSeconds = 1;

constexpr Point kHeader { 275, 58 };
constexpr Rect kName { 95, 36, 360, 44 }, kBox { 15, 100, 520, 340 };
constexpr Point kStamp { 215, 380 }, kFigure { 420, 112 }, kSearching { 275, 270 };
constexpr double kPortraitX = 165, kPortraitScale = 0.9, kInfoMargin = 8;
constexpr Point kLoot { 275, 482 }, kCost { 194, 555 };
constexpr Rect kChange { 30, 525, 160, 60 }, kLook { 360, 525, 160, 60 };
constexpr int kTextSize = 23;
constexpr double kCostIconScale = 0.8;

void playSearchSound() { SoundManager::instance().playSound("tombfinding"); }

}

PanelGraveOreRobberyInfo::PanelGraveOreRobberyInfo()
    : m_mines(model<ModelGraveOre>())
{
}

PanelGraveOreRobberyInfo::~PanelGraveOreRobberyInfo() = default;

void PanelGraveOreRobberyInfo::init()
{
    // Added before search can run below, so that the answer to a search begun on opening is not
    // missed.
    m_listeners.add(MainEvent::GRAVEORE_STOPFINDINGMC, { this, &PanelGraveOreRobberyInfo::found });
    initPop({ .source = Config::UI_BM_GRAVE_INFO });
    Place::picture(*this, numbered(Config::UI_BG_GRAVE_SHEEP, 0), kHeader);
    const auto backdrop = make<Quad>(kBox.width, kBox.height, 0x030205, 0.5);
    backdrop->setPosition(kBox.x, kBox.y);
    addChild(backdrop);
    m_target = Place::group(*this);
    m_figure = Place::group(*this, kFigure);
    m_searching = Place::group(*this, kSearching);
    m_cost = Place::group(*this, kCost);
    Place::button(
        *this, msg(kChangeText), C_Button::NORMAL1, kChange, { this, &PanelGraveOreRobberyInfo::change })
        ->name
        = "change_btn";
    m_look = Place::button(
        *this, msg(kLookText), C_Button::NORMAL1, kLook, { this, &PanelGraveOreRobberyInfo::look });
    m_look->name = "look_btn";
    resetClose();

    // A search that is already due starts at once, and the old target is not drawn.
    if (m_mines.playFindMc)
        return search();
    showTarget();
    showFigure("stand");
}

void PanelGraveOreRobberyInfo::clear()
{
    m_listeners.clear();
    // Ends the steps still waiting and the repeated sound, which would otherwise run on after the
    // panel has closed.
    removeTweensOf(*m_target);
    removeTweensOf(*m_searching);
    announce(MainEvent::GRAVEORE_FINDED_UPDATE);
    PanelBase::clear();
}

void PanelGraveOreRobberyInfo::setLookTouch(bool isTouchable) { m_look->setTouchable(isTouchable); }

// Not the pop-up's own: its opening and closing effects end those.
void PanelGraveOreRobberyInfo::later(double seconds, Callback<void()> step)
{
    delayedCall(seconds, std::move(step), { .owner = m_target.get() });
}

void PanelGraveOreRobberyInfo::showFigure(const char* act)
{
    Tools::clearChildren(m_figure.get());
    const Value effect
        = Value::record({ { "id", "smeltfind" }, { "rid", "ui" }, { "par", m_figure }, { "isg", 1 } });
    // Without an act the effect gets neither "act" nor "loop"; found uses this for the arrival.
    if (act) {
        effect.set("act", act);
        effect.set("loop", -2);
    }
    EffectManager::instance().addEffectOne(effect);
}

void PanelGraveOreRobberyInfo::showTarget()
{
    const Value target = m_mines.target();
    // Without a target whatever was drawn before stays, the cost included.
    if (target.isEmpty())
        return;
    Tools::clearChildren(m_target.get());
    Place::label(*m_target, target["name"].toText(), kName, { .align = "center" });
    // A portrait without a configuration leaves the picture out, and the rest is still drawn.
    if (const auto hero = WarriorData::getConfig(target["portrait"].toText())) {
        const auto window = Place::group(*m_target);
        window->setClip(make<ClipRect>(kBox.x, kBox.y, kBox.width, kBox.height));
        const auto portrait = Place::picture(*window, hero->res + "_", { kPortraitX, 0 }, kPortraitScale);
        portrait->setY(kBox.y + portrait->height() / 2); // From the head down.
    }
    const auto info = make<GraveOreOpInfo>();
    m_target->addChild(info);
    info->setPosition(kBox.x + kBox.width - GraveOreOpInfo::kSize.x - kInfoMargin,
        kBox.y + kBox.height - GraveOreOpInfo::kSize.y - kInfoMargin);
    info->updateShow(target);
    showCost();

    if (!m_mines.isTargetLive()) {
        // The condition serves as the picture's number: 0 when no team is left to attack, 1 when
        // teams are left but the time has run out. The loot line is then left out.
        Place::picture(*m_target, numbered(Config::UI_BG_GRAVE_STATUS_, !m_mines.checkIsSuccess()), kStamp);
        return;
    }
    PlacedLine line(*m_target, kLoot);
    line.text(msg(kLootText), { .size = kTextSize, .color = kBrown });
    const auto amounts = Place::group(*line.node(), { line.width(), 0 });
    // The width of the amounts is added to the line as a gap, so that centring takes them into
    // account.
    line.gap(addAmounts(*amounts, m_mines.loot(), kRedBrown)).centre();
}

void PanelGraveOreRobberyInfo::showCost()
{
    Tools::clearChildren(m_cost.get());
    PlacedLine(*m_cost, {})
        .icon(Tools::getCostTypeRes("gold"), kCostIconScale)
        .text(msg(kCostText) + std::to_string(m_mines.getRobberyPayNum()),
            { .size = kTextSize, .color = kRedBrown });
}

// Searching

void PanelGraveOreRobberyInfo::search()
{
    // playFindMc takes over from m_isChanging here, so change stays blocked from the tap until the
    // search ends.
    m_isChanging = false;
    m_mines.playFindMc = true;
    EffectManager::instance().addEffectOne(Value::record({ { "id", "effect/smeltfinding" }, { "rid", "lib1" },
        { "loop", -1 }, { "par", m_searching }, { "isg", 1 } }));
    playSearchSound();
    // Owned by m_searching, so that stopSearching ends the sound together with the effect.
    delayedCall(kSoundSeconds, &playSearchSound, { .repeatCount = 0, .owner = m_searching.get() });
    announce(MainEvent::GRAVEORE_SEARCH);
    // look still ignores taps until playFindMc is off.
    m_look->setEnabled(true);
}

void PanelGraveOreRobberyInfo::found(const Value&)
{
    // The new target is drawn at once, and the figure follows in steps counted from now: it
    // arrives at 0.3 s, the search effect ends at 0.5 s and the standing pose begins at 0.65 s.
    // Until 0.5 s playFindMc stays set, and both buttons do nothing.
    showTarget();
    Tools::clearChildren(m_figure.get());
    const auto arrive = [this] {
        showFigure(nullptr);
        SoundManager::instance().playSound("tombfind");
    };
    later(kArriveSeconds, { this, arrive });
    later(kArriveSeconds + kStandSeconds, { this, [this] { showFigure("stand"); } });
    later(kFoundSeconds, { this, &PanelGraveOreRobberyInfo::stopSearching });
}

void PanelGraveOreRobberyInfo::searchFailed()
{
    // Clearing playFindMc comes first, as the buttons would otherwise stay dead after a failure.
    stopSearching();
    showTarget();
    // Needed for the case without a target, where showTarget returns before it draws the cost.
    showCost();
    const bool hasTarget = !m_mines.target().isEmpty();
    // Teams can be looked at only if an earlier target remains.
    m_look->setEnabled(hasTarget, /*isUseOver*/ false, hasTarget);
    if (hasTarget)
        showFigure("stand");
}

void PanelGraveOreRobberyInfo::stopSearching()
{
    // Both ways out of a search come through here, and this is what lets the buttons work again.
    m_mines.playFindMc = false;
    Tools::clearChildren(m_searching.get());
    removeTweensOf(*m_searching);
}

// Buttons

void PanelGraveOreRobberyInfo::change()
{
    // m_isChanging covers the half second between searchAgain and search, when playFindMc is not
    // set yet; a second tap would start a second search.
    if (m_mines.playFindMc || m_isChanging)
        return;
    // True means that no battles are left. Otherwise the player is asked only if a robbery already
    // begun would be given up; a target that is finished, expired or not yet attacked is replaced
    // without a question.
    if (m_mines.checkCanRobbery())
        toast(kNoBattlesText);
    else if (m_mines.isTargetLive() && m_mines.checkIsInBattle())
        showQuestion(msg(kAskText), { this, &PanelGraveOreRobberyInfo::searchAgain });
    else
        searchAgain();
}

void PanelGraveOreRobberyInfo::searchAgain()
{
    // The answer to the question may come after the panel has left the stage. The gold is checked
    // here because both paths from change lead through this method.
    if (!stage() || !userModel().checkCurrency(m_mines.getRobberyPayNum(), "gold"))
        return;
    m_isChanging = true;
    setLookTouch(false);
    showFigure("dead");
    SoundManager::instance().playSound("tombrefind");
    // The wait lets the old figure's "dead" act show before the search effect begins.
    later(kChangeSeconds, { this, &PanelGraveOreRobberyInfo::search });
}

void PanelGraveOreRobberyInfo::look()
{
    if (m_mines.playFindMc)
        return;
    // Only the search limit is tested, so a target whose battle has begun can still be opened.
    if (m_mines.checkSearchTeamIsOver())
        return toast(kSearchOverText);
    // Set before the team panel opens, so that it can tell from the start where it was opened
    // from.
    m_mines.openPanelFrom = ModelGraveOre::FROM_GRAVEORE;
    showPanel("PanelGraveOreRobberyTeam");
}
