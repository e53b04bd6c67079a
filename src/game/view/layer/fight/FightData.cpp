/*
 * Takes over a battle's description and loads what it will show and sound. Both ways of loading
 * start from the same lists, made by records() and skeletons(). checkLoad1() calls back once the
 * skeletons and the first wave's pictures have ended loading, whereas checkLoad() is to be asked
 * again until it returns true. Each way keeps its own list of awaited names, from which arrivals
 * are struck; an empty one means that they are done.
 */
#include "game/view/layer/fight/FightData.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/WarriorData.h"
#include "game/manager/SkeletonManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/BuiltInTextures.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Loop.h"
#include "platform/file/Assets.h"
#include "platform/skeleton/Skeleton.h"

namespace {

constexpr int kEliteTitle = 30289;

}

FightData::FightData() = default;

FightData::~FightData() = default;

void FightData::setFightData(const Value& description)
{
    id = description["id"].toText();
    type = description["type"].toInt();
    name = description["name"].toText();
    name1 = description["name1"].toText();
    name2 = description["name2"].toText();
    seed = description["seed"].toInt();
    autoFight = description["auto"].toInt();
    // Anything but a list becomes an empty one, which the loops over waves simply pass over.
    scene = description["scene"].isList() ? description["scene"] : Value::list();
}

String FightData::getName() const
{
    // Without a name of its own the battle takes the stage's title, with name1 and name2 filled
    // in.
    if (name.empty())
        return Tools::replaceString(
            userModel().getCombatById(id)["name"].toText(), Value::list({ name1, name2 }));
    return type == ModelPVE::ADVANCED ? msg(kEliteTitle, { name }) : name;
}

int FightData::getLineLength() const
{
    // Goes by the first wave alone; a missing or empty list still counts as 1.
    const Value lines = scene[0]["line"];
    return lines.isList() ? std::max(1, lines.size()) : 1;
}

void FightData::clear()
{
    scene = Value::list();
    extraAvatar = extraDragon = {};
}

// Loading

std::vector<Value> FightData::records() const
{
    std::vector<Value> units;
    // A unit that stands in two waves comes twice; callers that need each name once sort that out
    // themselves.
    for (const Value& wave : scene.items())
        for (const Value& line : wave["line"].items())
            for (const char* team : { "team1", "team2", "bench1", "bench2" })
                for (const Value& unit : line[team].items())
                    units.push_back(unit);
    // The hero is kept outside the scene, so the loops above miss him.
    if (const Value hero = extraAvatar["a"])
        units.push_back(hero);
    return units;
}

std::vector<String> FightData::skeletons() const
{
    std::vector<String> names;
    const auto add = [&names](const String& skeleton) {
        if (SkeletonManager::hasRes(skeleton) && std::ranges::find(names, skeleton) == names.end())
            names.push_back(skeleton);
    };
    const auto dragons = &model<ModelDragon>();
    // Own and lent dragons can both be offered in battle, so the figures of both are loaded
    // beforehand.
    for (const Value& ids : { Value(dragons->getUserDrogonId()), extraDragon })
        for (const Value& dragon : ids.items())
            add(dragons->getDragonMcName(dragon.toText()).toText());
    for (const Value& unit : records()) {
        // `res` goes before the id. If that has no resource, kStandIn takes its place, and add()
        // drops even this one when it does not exist.
        const String res = (unit["res"] ? unit["res"] : unit["id"]).toText();
        add(SkeletonManager::hasRes(res) ? res : kStandIn);
    }
    return names;
}

std::set<String> FightData::mapPictures(int wave) const
{
    std::set<String> names;
    // Lines may share pictures; the set keeps each once. A wave past the last has no lines and
    // gives none.
    for (const Value& line : scene[wave]["line"].items())
        for (const Value& layer : gameModel().cfg_Map[PanelFight::formatMap(line["map"].toText()).id].items())
            if (layer["img"])
                names.insert(layer["id"].toText());
    return names;
}

void FightData::readyMaps(int wave) const
{
    for (const String& picture : mapPictures(wave))
        loadBuiltInTexture(picture, {});
}

void FightData::checkLoad1(const Callback<void()>& fun)
{
    m_loaded = fun;
    m_awaited = skeletons();
    // The keys are the sounds, so units that share one write the same key and it is asked for
    // once.
    const Value voices = Value::record();
    for (const Value& unit : records())
        if (const auto config = WarriorData::getConfig(unit["id"].toText()))
            for (const int kind :
                { WarriorConfig::SOUND_SKILL1, WarriorConfig::SOUND_SKILL2, WarriorConfig::SOUND_DEAD })
                voices.set(config->getSound(kind), 1);
    SoundManager::instance().loadAvatarSounds(voices);
    // Posted because with nothing to load the callback would otherwise run before checkLoad1()
    // returns. The Ref keeps this object alive until then.
    Loop::instance().post([self = Ref(this)] { self->loadAll(); });
}

// All are asked for together, so that the workers decode them side by side.
void FightData::loadAll()
{
    // A copy, because arrived() strikes names off m_awaited, perhaps while the last loop still
    // runs. The pictures join the list before any skeleton is asked for, else the last skeleton
    // could empty it too early.
    const std::vector<String> packages = m_awaited;
    for (const String& picture : mapPictures(0))
        if (loadBuiltInTexture(picture, { this, [this, picture] { arrived(picture); } }))
            m_awaited.push_back(picture);
    // With nothing awaited no arrival would ever come, so the end is reported here; the empty name
    // strikes nothing off.
    if (m_awaited.empty())
        arrived({});
    for (const String& skeleton : packages)
        SkeletonManager::instance().check(
            skeleton, {}, /*isLoad*/ true, { this, [this, skeleton](Ref<Skeleton>) { arrived(skeleton); } });
}

void FightData::arrived(const String& name)
{
    std::erase(m_awaited, name);
    // The callback is moved out before it is called: it runs once, and it may start another load
    // that sets m_loaded anew.
    if (m_awaited.empty())
        std::exchange(m_loaded, {})();
}

// A package counts once its load has ended, for better or worse: a broken file must not hold up the battle.
bool FightData::checkLoad()
{
    // Unset means that nothing was asked for yet; an empty list means that all have arrived.
    if (!loadObj) {
        loadObj = skeletons();
        for (const String& skeleton : std::vector(*loadObj))
            SkeletonManager::instance().check(skeleton, {}, /*isLoad*/ true,
                { this, [this, skeleton](Ref<Skeleton>) { std::erase(*loadObj, skeleton); } });
        const Value voices = Value::record();
        for (const Value& unit : records())
            for (const char* suffix : { "_2", "_3", "_4" })
                voices.set(unit["id"].toText() + suffix, 1);
        SoundManager::instance().loadAvatarSounds(voices);
    }
    // Without a manager there is nothing more to wait for; with one, its own loading must end too.
    const Ref<AssetManager>& assets = gameModel().assetManager;
    return loadObj->empty() && !(assets && assets->isLoading());
}
