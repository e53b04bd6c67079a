#pragma once

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"
#include "game/utils/LocalStore.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Random.h"
#include "platform/app/TestApp.h"
#include "standin/World.h"

// A game that has its configuration, with an empty player and store. The clocks stand still but for
// app.step() and Clock::advance(); chance gives 0.5 unless a test says otherwise.
class GameTest : public testing::Test {
protected:
    static constexpr double kNow
        = 1'767'225'600'000; // 2026-01-01, 00:00 UTC, a Thursday. All zones are open.

    GameTest()
    {
        LocalStore::serverPrefix = "https://lanternward.test|local";
        setRandomSource([this] { return chances.empty() ? 0.5 : next(); });
        game.serverTime = kNow;
        game.pf = "local";
        game.language = "cn";
        game.applyConfig(Value::record({ { "cfg", World::unguided().tables() } }));
        user.uid = "1001";
        user.zone = "1-01";
        user.lv = 1;
    }
    ~GameTest() override
    {
        for (const std::string_view id : m_models)
            ModelManager::instance().unregister(id);
        setRandomSource(nullptr);
    }

    // The registered model; made first if it is missing, for this test only.
    template <class Model> Model& model()
    {
        if (!ModelManager::instance().getModel<Model>()) {
            ModelManager::instance().registerModel<Model>();
            m_models.push_back(Model::IDENTITY);
        }
        return *ModelManager::instance().getModel<Model>();
    }

private:
    std::vector<std::string_view> m_models;

protected:
    TestApp app { { .nowMs = kNow } };
    ModelGame& game = model<ModelGame>();
    ModelUser& user = model<ModelUser>();
    std::vector<double> chances; // What randomUnit() gives, one after the other.

private:
    double next()
    {
        const double chance = chances.front();
        chances.erase(chances.begin());
        return chance;
    }
};
