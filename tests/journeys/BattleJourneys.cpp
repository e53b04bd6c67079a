#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/ModelManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "tests/journeys/Journey.h"

namespace {

constexpr int kConfirm = 20045, kRefusal = 20629;

template <class Model> Model& model() { return *ModelManager::instance().getModel<Model>(); }

// The battle's screen, which is over as soon as it shows.
class Decided final : public PanelBase {
public:
    void init() override
    {
        initScreen();
        DispatchManager::instance().dispatch(MainEvent::CLOSE_FIGHT, outcome);
    }
    static inline Value outcome;
};

class JourneyBattle : public Journey {
protected:
    JourneyBattle()
    {
        registerPanel<Decided>("PanelFight");
        startToCity();
    }
    ~JourneyBattle() override
    {
        PanelRegistry::instance().remove("PanelFight");
        Decided::outcome = {};
    }

    // The first stage of the campaign.
    void fight(int sign)
    {
        Decided::outcome
            = Value::record({ { "bid", "B01" }, { "index", 0 }, { "sign", sign }, { "score", 3 * sign } });
        ModelPVE& campaign = model<ModelPVE>();
        campaign.type = ModelPVE::NORMAL;
        campaign.battleId = "B01";
        campaign.select
            = Value::record({ { "id", model<ModelGame>().cfg_Battle["B01"]["combat"][0] }, { "index", 0 } });
        const Value team = Value::list({ Value::list({ "A900" }), Value::list() });
        DispatchManager::instance().dispatch(
            MainEvent::START_FIGHT, Value::record({ { "bid", "B01" }, { "index", 0 }, { "myteam", team } }));
        app.runUntil([this] { return !server.received("user.pk_combat_main").empty(); });
        app.run(1);
    }
    int frontier() const { return model<ModelUser>().attrs["combat"][1].toInt(); }
};

}

TEST_F(JourneyBattle, aVictoryPaysAndOpensTheNextStage)
{
    const int gold = model<ModelUser>().gold;
    fight(1);
    EXPECT_GT(model<ModelUser>().gold, gold);
    EXPECT_EQ(frontier(), 1);
    EXPECT_EQ(layers(), "quad container panel tutorial effects comments");
}

TEST_F(JourneyBattle, aDefeatPaysNothing)
{
    const int gold = model<ModelUser>().gold;
    fight(0);
    EXPECT_EQ(model<ModelUser>().gold, gold);
    EXPECT_EQ(frontier(), 0);
    EXPECT_EQ(layers(), "quad container panel tutorial effects comments");
}

TEST_F(JourneyBattle, aRefusedSettlementLeadsBackToTheCity)
{
    server.refuse("user.pk_combat_main", { kRefusal });
    fight(1);
    EXPECT_TRUE(waitFor(kRefusal));
    see("refused");
    tap(kConfirm);
    EXPECT_EQ(frontier(), 0);
    EXPECT_EQ(layers(), "quad container panel tutorial effects comments");
}
