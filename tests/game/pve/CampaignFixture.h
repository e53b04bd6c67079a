/*
 * Puts a grown sample player into the shared user and records the requests that the campaign's
 * screens dispatch. A test sets state, shows a panel, taps, and then reads `asked`, the toast or
 * the model. The helpers let the app's clock run between steps, so that the next tap meets a panel
 * that is ready.
 */
#pragma once

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/view/layer/effect/EffectLayer.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "standin/Player.h"
#include "tests/game/JsonText.h"
#include "tests/game/PanelTest.h"

// The stand-in's grown player before the campaign's screens, without a server: what they ask of the central
// command is written down.
class CampaignFixture : public PanelTest {
protected:
    CampaignFixture()
    {
        model<ModelFight>();
        model<ModelRandomShop>();
        model<ModelHellScene>();
        model<ModelGraveOre>();
        Player grown(World::sample().tables());
        grown.grow();
        user.setUserData(grown.record());
        root->addChild(m_toasts);
        // Keyed by event, so a repeated request replaces the earlier one. Events without data are
        // stored as true, which lets asked.has() find them too.
        for (const std::string_view event : { MainEvent::START_FIGHT, MainEvent::START_FIGHT_SERVER,
                 MainEvent::SAVE_TEAM, MainEvent::PVE_COMBAT_SWEEP, MainEvent::PVE_COMBAT_ADVANCED_BUY,
                 MainEvent::BREAK_ENERGY, MainEvent::CHECK_SHOP_ISOPEN })
            DispatchManager::instance().registerListener(event,
                { root.get(),
                    [this, event](const Value& data) { asked.set(event, data ? data : Value(true)); } });
    }

    // The index counts from zero and names the next stage to play: with B02 and 3, stages 0 to 2
    // are passed.
    void setFrontier(const char* chapter, int index)
    {
        user.attrs.set("combat", Value::list({ chapter, index }));
    }
    // With the stamp on the server's present only the extra points count: 14 cannot pay 15, 2 can
    // pay 2.
    void setEnergy(int points)
    {
        user.energy = game.serverTime;
        user.attrs.set("energy_extra", points);
    }

    // Does not clear `asked`; requests from an earlier stage are still found.
    void openStage(const char* id, int mode = ModelPVE::NORMAL)
    {
        views.closeAllPanel(true);
        pve.pveFrom = ModelPVE::FROM_DROP;
        showPanel("PanelPVECombat", pve.getCombatInfoByID(id, mode));
        app.run(0.5); // Until its buttons take taps.
    }
    // Each waits until a button takes the next tap.
    void tapName(const String& name)
    {
        EXPECT_TRUE(app.tapName(name)) << name;
        app.run(0.6);
    }
    void tapText(int id)
    {
        EXPECT_TRUE(app.tapText(msg(id))) << id;
        app.run(0.6);
    }
    static String toasted() { return EffectManager::instance().lastText(); }
    String question() const { return views.alerts().empty() ? String() : views.alerts().front().content; }
    void confirm() { tapText(20045); }

    ModelPVE& pve = model<ModelPVE>();
    const Value asked = Value::record(); // The last data by event.

private:
    const Ref<EffectLayer> m_toasts = make<EffectLayer>();
};
