#pragma once

#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "tests/game/GameTest.h"

// A battle screen by itself, without pictures and figures: all that the rules need.
class BareBattle : public GameTest {
protected:
    BareBattle()
    {
        model<ModelFight>();
        model<ModelGuide>();
        model<ModelPVE>();
        model<ModelDragon>();
        app.startStage([this] { return m_root; });
        app.step();
    }
    ~BareBattle() override { m_root->removeChildren(Disposal::Dispose); }

    // In place of the last one, up to its first tick.
    void start(const Ref<FightData>& battle)
    {
        m_root->removeChildren(Disposal::Dispose);
        model<ModelFight>().fightData = battle;
        m_root->addChild(make<PanelFight>());
        ASSERT_TRUE(app.runUntil([] { return CommandFight::instance && fight().isFight; }));
    }
    static CommandFight& fight() { return *CommandFight::instance; }

private:
    const Ref<Container> m_root = make<Container>();
};
