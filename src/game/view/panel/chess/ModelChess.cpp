/*
 * Answers the board's questions about progress, gifts and the pause between rolls, from the
 * settings and the player's stored record. It keeps no state of its own, so a new record shows in
 * the next call.
 */
#include "game/view/panel/chess/ModelChess.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

Value settings() { return gameModel().cfg_PloySystemSimple["chess"]; }
double lastRollMs() { return userModel().attrs["chess"]["t"].dateMs(); } // Not a number before the first.
// The setting counts minutes: 30 gives 1800.
double pauseSeconds() { return settings()["cd_time"].toNumber(0) * 60; }

}

Value ModelChess::cells() { return settings()["map"]; }

int ModelChess::walked() { return std::clamp(userModel().attrs["chess"]["i"].toInt(), 0, cells().size()); }

bool ModelChess::checkHasGift(int index) const { return !cells()[index].isSame(""); }

Value ModelChess::giftsOfFirst(int count) const
{
    const Value sums = Value::record();
    for (int index = 0; index < count; ++index) {
        for (const auto& [id, amount] : cells()[index].entries())
            sums.set(id, sums[id].toNumber(0) + amount.toNumber(0));
    }
    return userModel().getRewards(sums, /*isSyn*/ false);
}

// Before the first roll this compares with not-a-number, which is false: no pause.
bool ModelChess::checkIsCD() const { return gameModel().serverTime < lastRollMs() + pauseSeconds() * 1000; }

double ModelChess::getCDTime() const
{
    if (!std::isfinite(lastRollMs()))
        return 0;
    return std::trunc(lastRollMs() / 1000) + pauseSeconds() - std::trunc(gameModel().serverTime / 1000);
}

ModelChess::Way ModelChess::getAngleAndLength(Point p1, Point p2) const
{
    return { std::hypot(p2.x - p1.x, p2.y - p1.y), std::atan2(p2.y - p1.y, p2.x - p1.x) };
}
