#pragma once

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/game/Game.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/value/Json.h"
#include "tests/game/JsonText.h"
#include "tests/journeys/Journey.h"

// The grown player's client with the city taken down, ready for one made-up battle after another. No server
// hears of them; what they raise at their end is written down.
class Battlefield : public Journey {
protected:
    Battlefield()
    {
        startGrown();
        announce(MainEvent::START_FIGHT, Value::record());
        waitForFight();
        leave();
        DispatchManager::instance().registerListener(MainEvent::CLOSE_FIGHT, m_listener);
    }
    ~Battlefield() override
    {
        DispatchManager::instance().unregisterListener(MainEvent::CLOSE_FIGHT, m_listener);
    }

    static Game& root() { return static_cast<Game&>(*ViewManager::instance().root()); }
    static CommandFight& fight() { return *CommandFight::instance; }
    static PanelFight& screen() { return *PanelFight::instance; }

    // From a stage with the own side in it; then it takes the mode.
    static Ref<FightData> describe(const Value& stage, int mode = ModelPVE::FIGHT)
    {
        stage.set("id", "CTEST0");
        stage.set("type", ModelPVE::FIGHT);
        const auto battle = make<FightData>();
        battle->setPVEData(stage);
        battle->type = mode;
        battle->seed = stage["seed"] ? battle->seed : 1;
        return battle;
    }
    void show(const Ref<FightData>& battle)
    {
        leave();
        result = {};
        model<ModelFight>().fightData = battle;
        root()._fightLayer = PanelRegistry::instance().create("PanelFight");
        root().addChild(root()._fightLayer);
    }
    void begin(const Ref<FightData>& battle) // Up to its first tick.
    {
        show(battle);
        ASSERT_TRUE(waitForFight());
    }
    void leave()
    {
        if (const Ref<PanelBase> battle = std::exchange(root()._fightLayer, nullptr))
            battle->removeFromParent(Disposal::Dispose);
    }

    Value result;

private:
    const BusListener m_listener { [this](const Value& data) { result = data; } };
};
