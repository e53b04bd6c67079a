#include "game/view/layer/fight/FightData.h"

#include "game/manager/ModelManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Loop.h"
#include "platform/skeleton/Skeleton.h"

namespace {

constexpr const char* kStandIn = "A900"; // For units whose figure is missing.

}

Ref<FightData> FightData::getTestData(const String& id, int type)
{
    const auto game = ModelManager::instance().getModel<ModelGame>();
    const Value row = game->cfg_Combat[id];
    const Value stage = row.isRecord() ? row.copyValues() : Value::record();
    stage.set("id", id);
    stage.set("type", type);
    const auto battle = make<FightData>();
    battle->setPVEData(stage);
    return battle;
}

Ref<FightData> FightData::getRandomData(int type)
{
    const auto battle = make<FightData>();
    battle->setPVEData(Value::record({ { "id", "CTEST0" }, { "type", type } }));
    return battle;
}

void FightData::setPVEData(const Value& stage)
{
    const auto mode = ModelManager::instance().getModel<ModelPVE>();
    id = stage["id"].toText();
    type = stage.has("type") ? stage["type"].toInt() : mode->type;
    name = stage["name"].toText();
    name1 = stage["name1"].toText();
    seed = stage["seed"].toInt();
    scene = Value::list();
}

void FightData::setFightData(const Value& description)
{
    id = description["id"].toText();
    type = description["type"].toInt();
    name = description["name"].toText();
    name1 = description["name1"].toText();
    name2 = description["name2"].toText();
    seed = description["seed"].toInt();
    autoFight = description["auto"].toInt();
    scene = description["scene"].isList() ? description["scene"] : Value::list();
}

void FightData::checkLoad1(const Callback<void()>& fun)
{
    m_loaded = fun;
    m_skeletons.clear();
    for (const Value& part : scene.items())
        for (const Value& line : part["line"].items())
            for (const char* team : { "team1", "bench1", "team2", "bench2" })
                for (const Value& unit : line[team].items()) {
                    const String res = unit["res"].toText();
                    const String skeleton = SkeletonManager::hasRes(res) ? res : kStandIn;
                    if (std::ranges::find(m_skeletons, skeleton) == m_skeletons.end())
                        m_skeletons.push_back(skeleton);
                }
    Loop::instance().post([self = Ref(this)] { self->loadNext(); });
}

void FightData::loadNext()
{
    SkeletonManager& cache = SkeletonManager::instance();
    while (!m_skeletons.empty()) {
        const String skeleton = m_skeletons.back();
        m_skeletons.pop_back();
        const auto next = [this](Ref<Skeleton>) { loadNext(); };
        if (!cache.check(skeleton) && cache.getArmature(skeleton, {}, { this, next }))
            return;
    }
    const auto loaded = std::exchange(m_loaded, {});
    loaded();
}
