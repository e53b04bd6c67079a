#include "tests/journeys/RandomPlay.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/shop/ModelShop.h"

// Random play from each screen. LANTERNWARD_RANDOM_ACTIONS makes it longer, LANTERNWARD_RANDOM_SEED plays
// other games.
namespace {

constexpr int kRound = 60; // Actions, before the way home is looked for.

// Those that open without anything chosen before; the others are reached from them.
constexpr const char* kScreens[] {
    "city",
    "PanelActivity",
    "PanelBag",
    "PanelBingo",
    "PanelChess",
    "PanelBookDown",
    "PanelChat",
    "PanelGodFunc",
    "PanelDragon",
    "PanelGoldBuy",
    "PanelGrave",
    "PanelHorcrux",
    "PanelGraveOre",
    "PanelHellMain",
    "PanelHellScene",
    "PanelMail",
    "PanelOpenAward",
    "PanelPay",
    "PanelPVE",
    "PanelPVP",
    "PanelRead",
    "PanelRoleInfo",
    "PanelRoleList",
    "PanelSetting",
    "PanelShop",
    "PanelSign",
    "PanelTask",
};

int setting(const char* name, int usual)
{
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : usual;
}

class RandomJourney : public RandomPlay, public testing::WithParamInterface<const char*> {
protected:
    void enterAgain()
    {
        app.run(1);
        if (isAtLogin() && app.tapText(text(kEnterText)))
            app.run(2);
    }
};

}

TEST_P(RandomJourney, leavesAWayHome)
{
    const String screen = GetParam();
    const int number = setting("LANTERNWARD_RANDOM_SEED", 1);
    SCOPED_TRACE("seed " + std::to_string(number));
    std::seed_seq mixed(screen.begin(), screen.end());
    seed(static_cast<unsigned>(number) + std::mt19937(mixed)());
    startGrown();
    model<ModelShop>().type = ModelShop::SHOP_NORMAL;
    model<ModelShop>().config = gameModel().cfg_Shop[ModelShop::SHOP_NORMAL];
    for (int left = setting("LANTERNWARD_RANDOM_ACTIONS", 2 * kRound); left > 0; left -= kRound) {
        if (screen != "city" && isInCity()) {
            screen == "PanelRead" ? announce(MainEvent::SHOW_READ) : showPanel(screen);
            app.run(0.5);
        }
        play(kRound);
        ASSERT_TRUE(findWayHome());
        enterAgain();
        ASSERT_TRUE(findWayHome());
    }
}

INSTANTIATE_TEST_SUITE_P(From, RandomJourney, testing::ValuesIn(kScreens),
    [](const testing::TestParamInfo<const char*>& info) { return String(info.param); });
