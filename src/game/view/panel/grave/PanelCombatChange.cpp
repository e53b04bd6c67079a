/*
 * Lets the player step through a dungeon's stages with two arrows and keeps the choice until it is
 * asked for. Steps are collected once at construction, and init() finds the hardest one open to
 * the player's level and starts there. The choice reaches ModelPVE only through choose(), which
 * answers the PVE_CYCLE_CHOOSE announcement made when a dungeon is entered.
 */
#include "game/view/panel/grave/PanelCombatChange.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/display/Image.h"

namespace {

constexpr int kNeedsLevelText = 30261;
constexpr double kArrowScale = 0.5, kArrowReach = 160, kArrowsApart = 130, kPictureScale = 0.85;

String pictureOf(size_t step) { return numbered(Config::UI_BG_CYCLERANK_, static_cast<int>(step)); }

}

PanelCombatChange::PanelCombatChange(const Value& dungeon)
    : m_dungeon(dungeon)
    , m_steps(getSteps(dungeon))
{
}

PanelCombatChange::~PanelCombatChange() = default;

std::vector<Value> PanelCombatChange::getSteps(const Value& dungeon)
{
    std::vector<Value> steps;
    for (const auto& [key, entry] : dungeon["battle"].entries()) {
        const Value stage = userModel().getCombatById(entry[0].toText());
        if (!stage)
            continue;
        // Here 0 means open and any other number is the level still needed, unlike a dungeon's own
        // unlock, where 0 means closed. At level 30, a need of 25 gives 0 and a need of 40 gives
        // 40.
        stage.set("unlock", userModel().lv >= entry[1].toInt() ? 0 : entry[1].toInt());
        stage.set("index", key.toText());
        stage.set("bigid", dungeon["id"]);
        steps.push_back(stage);
    }
    // Keys are compared as numbers, since as text "10" would come before "2".
    std::ranges::stable_sort(steps, {}, [](const Value& step) { return step["index"].toInt(); });
    return steps;
}

void PanelCombatChange::init()
{
    // Ends on the last open step. If none is open, m_highest stays 0 and the first step is shown.
    for (size_t step = 0; step < m_steps.size(); ++step)
        if (m_steps[step]["unlock"] == 0)
            m_highest = step;
    m_picture = Tools::getImage(pictureOf(0), kArrowsApart / 2, 0, true);
    m_picture->setScale(kPictureScale);
    addChild(m_picture);
    m_left = addArrow("easier ", 0, 1);
    m_left->on("triggered", this, &PanelCombatChange::stepDown);
    m_right = addArrow("harder ", kArrowsApart, -1);
    m_right->on("triggered", this, &PanelCombatChange::stepUp);
    show(m_highest);
    DispatchManager::instance().registerListener(
        MainEvent::PVE_CYCLE_CHOOSE, this, &PanelCombatChange::choose);
}

void PanelCombatChange::clear()
{
    // Mirrors the registration in init(), so that a cleared chooser no longer answers.
    DispatchManager::instance().unregisterListener(
        MainEvent::PVE_CYCLE_CHOOSE, this, &PanelCombatChange::choose);
    Component::clear();
}

Ref<C_Button> PanelCombatChange::addArrow(const char* side, double x, double direction)
{
    const auto arrow = Tools::getButton("", Config::UI_BG_LEFT0);
    arrow->name = side + m_dungeon["id"].toText();
    addChild(arrow);
    arrow->addClickRect(kArrowReach, kArrowReach);
    // With the pivot in the middle, a direction of -1 flips the left arrow's picture in place to
    // make the right arrow.
    arrow->setPivot(arrow->width() / 2, arrow->height() / 2);
    arrow->setScaleX(direction * kArrowScale);
    arrow->setScaleY(kArrowScale);
    arrow->setX(x);
    return arrow;
}

void PanelCombatChange::show(size_t step)
{
    m_step = step;
    m_picture->setTexture(Tools::getTexture(pictureOf(step)));
    m_left->setEnabled(step > 0, false, step > 0);
    m_right->setEnabled(step < m_highest);
}

void PanelCombatChange::stepDown(Event&)
{
    if (m_step > 0)
        show(m_step - 1);
}

void PanelCombatChange::stepUp(Event&)
{
    // Beyond the highest open step the chooser stays put and names the level that the next step
    // needs, taken from its unlock.
    if (m_step < m_highest)
        show(m_step + 1);
    else if (m_step + 1 < m_steps.size())
        toast(msg(kNeedsLevelText, { m_steps[m_step + 1]["unlock"] }));
}

void PanelCombatChange::choose(const Value& dungeon)
{
    // The announcement reaches the choosers of other dungeons too, so only the one with the same
    // id may answer. Without steps, m_steps[m_step] would be out of range, so pve.select is left
    // as it was.
    if (dungeon["id"] != m_dungeon["id"] || m_steps.empty())
        return;
    ModelPVE& pve = model<ModelPVE>();
    pve.cycleSel = m_dungeon;
    pve.select = m_steps[m_step];
}
