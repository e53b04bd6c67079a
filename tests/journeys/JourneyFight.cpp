/*
 * Waits for a battle and plays it to its end, as it comes or with a chosen winner. fightToEnd
 * calls waitForFight, sets automatic fighting and the last speed of FPS_LIST, and steps the app
 * with a condition that also does the killing.
 */
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "tests/journeys/Journey.h"

namespace {

constexpr double kLongestBattleSeconds = 200;
constexpr double kSignSeconds = 6, kReplySeconds = 1;

}

bool Journey::waitForFight()
{
    return app.runUntil([] { return CommandFight::instance && CommandFight::instance->isFight; });
}

void Journey::fightToEnd(Outcome outcome)
{
    ASSERT_TRUE(waitForFight());
    const Ref<CommandFight> fight(CommandFight::instance);
    const bool isLocal = CommandFight::fightType < 0;
    CommandFight::autoMode = std::max(CommandFight::autoMode, CommandFight::kAutoFight);
    PanelFight::fpsLv = static_cast<int>(PanelFight::FPS_LIST.size()) - 1;
    const auto isOver = [&] {
        // Runs again at each check, so later waves fall too. For a victory team 2 dies, otherwise
        // team 1.
        if (outcome != Outcome::AsItComes && fight->isFight && !fight->isSceneEnd() && PanelFight::isPlay)
            for (const auto& unit : fight->getTeamList(outcome == Outcome::Victory ? 2 : 1))
                unit->dead();
        return !fight->hasUnits() || (isLocal && fight->winner != 0);
    };
    ASSERT_TRUE(app.runUntil(isOver, kLongestBattleSeconds));
    app.run(isLocal ? kSignSeconds : kReplySeconds);
}
