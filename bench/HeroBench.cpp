/*
 * Times the making of a hundred AvatarData from plain records, together with the power of each.
 * makeHeroes() has to run first: it registers the models, applies the config and gives the player
 * the dragons and god entries that the stats draw on.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "standin/World.h"

#include <benchmark/benchmark.h>

namespace {

// A player who owns a hundred heroes with everything that counts for their stats.
std::vector<Value> makeHeroes()
{
    auto& models = ModelManager::instance();
    const auto game = models.registerModel<ModelGame>();
    const auto user = models.registerModel<ModelUser>();
    models.registerModel<ModelDragon>();
    models.registerModel<ModelGodMain>();
    models.registerModel<ModelHorcrux>();
    // Comes before the loops below, which walk cfg_Dragon and cfg_God and would find no rows
    // without it.
    game->applyConfig(Value::record({ { "cfg", World::sample().tables() } }));
    user->lv = 50;
    const Value slot = Value::record({ { "lv", 9 }, { "is_unlock", 1 } });
    // The empty record has to be there first, since the loop writes into it.
    user->attrs.set("dragon", Value::record());
    for (const auto& [id, row] : game->cfg_Dragon.entries())
        user->attrs["dragon"].set(id, Value::list({ slot, slot, slot, slot }));
    user->attrs.set("god", Value::record());
    for (const auto& [id, row] : game->cfg_God.entries())
        user->attrs["god"].set(id, 3);

    const std::vector<String> ids = game->cfg_Avatar.keys();
    std::vector<Value> heroes;
    // Ids repeat when there are fewer than a hundred: with 30 of them, hero 64 gets the one at
    // index 4.
    for (size_t i = 0; i < 100; ++i)
        heroes.push_back(Value::record({ { "id", ids[i % ids.size()] }, { "lv", 40 }, { "star", 3 },
            { "rank", 6 }, { "exp", 10 }, { "skills", Value::list({ 9, 9, 9, 9, 1 }) },
            { "s_rank", Value::list({ 7, 7, 6, 7, 6, 7, 7, 6 }) } }));
    return heroes;
}

void buildHundredHeroes(benchmark::State& state)
{
    const std::vector<Value> heroes = makeHeroes();
    for (auto _ : state) {
        // The sum uses each result, so the compiler cannot drop a call. Each object is new and
        // goes at once, so nothing that it keeps for itself helps the next round.
        int power = 0;
        for (const Value& hero : heroes)
            power += make<AvatarData>(hero)->power();
        benchmark::DoNotOptimize(power);
    }
}
BENCHMARK(buildHundredHeroes)->Unit(benchmark::kMillisecond);

}
