/*
 * Keeps the display order of the game's root node: the battle near the bottom, layers and ordinary
 * panels raised above it, and one shared mask, m_dim, that moves to sit beneath the top panel that
 * needs it. addChild places a node by its kind, and removeChild hands top panels to
 * removeTopPanel, which finds the mask its next place. Who owns the mask is read from the child
 * order alone: it is the panel directly above it.
 */
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Alert.h"
#include "game/view/layer/barrage/BarrageLayer.h"
#include "game/view/layer/effect/EffectLayer.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/guide/GuideLayer.h"
#include "game/view/layer/ui/UiLayer.h"
#include "platform/display/Quad.h"

namespace {

constexpr double kDim = 0.65;
constexpr std::string_view kBattle = "PanelFight";

bool isBare(PanelBase& panel) { return traitsOf(panel).hasNoMask || dynamic_cast<C_Alert*>(&panel); }

bool isLayer(Node& node)
{
    return dynamic_cast<UiLayer*>(&node) || dynamic_cast<EffectLayer*>(&node)
        || dynamic_cast<GuideLayer*>(&node) || dynamic_cast<BarrageLayer*>(&node);
}

}

Node* Game::barrageLayer() const { return _barrageLayer.get(); }

void Game::addChild(Ref<Node> child)
{
    const auto panel = refCast<PanelBase>(child);
    if (isLayer(*child) || child == _loading) {
        toTop(child);
    } else if (child == _fightLayer || (panel && panel->className() == kBattle)) {
        // With the UiLayer at 3 the battle goes in at 2; with no UiLayer, -1 is lifted to 1 and
        // gives 0. That can put it below the mask, so the mask is sent down afterwards.
        const int city = _uiLayer ? childIndex(*_uiLayer) : -1;
        addChildAt(child, std::max(1, city) - 1);
        toBottom(m_dim);
    } else if (!panel) {
        toBottom(child);
    } else if (panel->type() == PanelBase::PANEL_TOP) {
        addTopPanel(panel);
    } else {
        toTop(child);
    }
}

void Game::addTopPanel(const Ref<PanelBase>& panel)
{
    if (!isBare(*panel)) {
        m_dim->setAlpha(traitsOf(*panel).hasClearMask ? 0 : kDim);
        toTop(m_dim);
    }
    // Raised after the mask and before the barrage layer, which gives mask, panel, barrage from
    // below.
    toTop(panel);
    if (_barrageLayer)
        toTop(_barrageLayer);
}

void Game::removeChild(Node& child, Disposal disposal)
{
    const auto panel = dynamic_cast<PanelBase*>(&child);
    if (panel && panel->parent() == this && panel->type() == PanelBase::PANEL_TOP)
        removeTopPanel(*panel, disposal);
    else
        Container::removeChild(child, disposal);
}

void Game::removeTopPanel(PanelBase& panel, Disposal disposal)
{
    Container::removeChild(panel, disposal);
    // What stands on the mask keeps it, whatever went above.
    const auto owner = dynamic_cast<PanelBase*>(childAt(childIndex(*m_dim) + 1));
    if (owner && owner->type() == PanelBase::PANEL_TOP && !isBare(*owner))
        return;
    toBottom(m_dim);
    PanelBase* const top = topPanel();
    if (!top || !traitsOf(*top).regainsMask)
        return;
    // Without this trait the mask keeps the alpha the previous panel gave it.
    if (traitsOf(*top).renewsMask)
        m_dim->setAlpha(kDim);
    // With top at 4, taking the mask out of the bottom lets top slide to 3, and inserting at 3
    // puts the mask right under it.
    addChildAt(m_dim, childIndex(*top) - 1); // The mask comes from below.
}

PanelBase* Game::topPanel() const
{
    const auto top = dynamic_cast<PanelBase*>(childAt(childCount() - 1));
    // The barrage layer can hold the last place, so the panel may be second from the top.
    return top ? top : dynamic_cast<PanelBase*>(childAt(childCount() - 2));
}

void Game::maskTouched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_dim, TouchPhase::Ended);
    if (!touch || touch->isBrokenOff)
        return;
    const PanelBase* const top = topPanel();
    if (top && traitsOf(*top).closesByMask && top->touchable() && !top->_close)
        ViewManager::instance().closePanel(top->className());
}
