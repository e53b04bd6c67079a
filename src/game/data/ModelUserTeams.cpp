/*
 * Turns the player's owned records and the hero config into AvatarData lists, and keeps one
 * line-up per battle mode in LocalStore. A line-up is described by mode, sub-mode and seats;
 * teamKey turns that into a storage key, readLineUp loads the team and fits it to the seats and
 * the heroes available, and storeLineUp saves it and updates teamIds. Much of this reads battle(),
 * so the battle's type, sub-mode and seats must be set first. The hero lists are built anew per
 * call, then marked, filtered and sorted for the view that asks.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarConfig.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/utils/LocalStore.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/selectname/ModelSelectName.h"
#include "platform/app/Random.h"

// A line-up is [[front ids], [bench ids]]. The guard of a mine is a list of three such line-ups.
namespace {

// Both are 1: the sub-mode has a meaning only together with the mode, robbery for GRAVEORE and
// defence for PVP.
constexpr int kRobbery = 1, kDefence = 1; // Sub-modes.
constexpr double kFullLife = 1000; // Per mille.

Value emptyTeam() { return Value::list({ Value::list(), Value::list() }); }

// A guard is nested one level deeper: its first entry is a team whose first entry is a row, where
// a plain line-up has a hero id or nothing.
bool isGuard(const Value& lineUp) { return lineUp[0][0].isList(); }

// The recursion lets callers treat a single row, a line-up and a guard of three alike. Empty
// places are skipped.
void eachHero(const Value& lineUp, const std::function<void(const String&)>& visit)
{
    for (const Value& item : lineUp.items())
        if (item.isList())
            eachHero(item, visit);
        else if (!item.isNone())
            visit(item.toText());
}

// The number of the mine team that holds the hero, 0 in every other line-up; none when it stands nowhere.
std::optional<int> teamOf(const Value& lineUp, const String& heroId)
{
    for (const auto& [index, rowOrTeam] : lineUp.entries()) {
        bool isHere = false;
        eachHero(rowOrTeam, [&](const String& id) { isHere |= id == heroId; });
        // In a plain line-up the index is that of the row, not of a team, hence the 0. Callers
        // must test whether there is a value, since 0 is also a valid place.
        if (isHere)
            return isGuard(lineUp) ? index.toInt() : 0;
    }
    return std::nullopt;
}

// Only the ASCII letters change, so the order of ids does not depend on the locale.
String lowerCase(String text)
{
    for (char& letter : text)
        if (letter >= 'A' && letter <= 'Z')
            letter += 'a' - 'A';
    return text;
}

// Better heroes come first: the keys are compared as numbers, highest first, then the id.
template <class... Keys> void sortHeroes(ModelUser::Avatars& heroes, Keys... keys)
{
    // A key may be a member or a function. As the highest comes first, a key where less is better
    // has to be negated, as getEmbattleAuto does with the range. The ids, in contrast, run upwards
    // and ignore case.
    std::ranges::stable_sort(heroes, [=](const auto& hero, const auto& other) {
        const auto rank = [&](const auto& one) { return std::make_tuple(std::invoke(keys, *one)...); };
        if (rank(hero) != rank(other))
            return rank(hero) > rank(other);
        return lowerCase(hero->id) < lowerCase(other->id);
    });
}

// A hero without a stored state has not fought yet, and so starts with full life and no mp.
void setCarried(AvatarData& hero, const Value& state)
{
    hero.hp = state["hpp"].toNumber(kFullLife);
    hero.mp = state["mpp"].toNumber(0);
}

Value rowOf(const std::vector<String>& ids)
{
    const Value row = Value::list();
    for (const String& id : ids)
        row.push(id);
    return row;
}

// The front row of the campaign never loses the leader, the others lose their last heroes.
void cutToSeats(std::vector<String>& ids, const Value& seats, const String& kept)
{
    // No seat number means no limit, which differs from 0 seats.
    if (seats.isNone())
        return;
    const size_t places = static_cast<size_t>(std::max(0, seats.toInt()));
    // Goes from the back and stops as soon as the rest fits, passing over the kept id. With two
    // seats and b kept, [a, c, b] becomes [a, b]. The kept hero stays even if there are no seats.
    for (size_t position = ids.size(); position-- > 0 && ids.size() > places;)
        if (ids[position] != kept)
            ids.erase(ids.begin() + static_cast<std::ptrdiff_t>(position));
}

}

// Empty for a hero the player does not own, which callers use as the test of ownership. The id is
// the key in avatars, and is added because AvatarData is built from the record alone.
Value ModelUser::ownedRecord(const String& heroId, bool checkGod) const
{
    const Value raw = avatars[heroId];
    if (!raw.isRecord() || raw.isEmpty())
        return {};
    raw.set("id", heroId);
    if (checkGod)
        if (const auto gods = findModel<ModelGodMain>())
            raw.set("god", gods->getGodMaxLvByAId(heroId));
    return raw;
}

// Gives null for a hero who is not owned, so the result has to be checked.
Ref<AvatarData> ModelUser::getAvatarById(const String& heroId, bool checkGod) const
{
    const Value raw = ownedRecord(heroId, checkGod);
    if (raw.isNone())
        return nullptr;
    const auto hero = make<AvatarData>(raw);
    hero->leader = heroId == leader;
    return hero;
}

Ref<AvatarData> ModelUser::getLeader() const { return getAvatarById(leader); }

String ModelUser::getPortraitId() const { return attrs["portrait"].toText(); }

String ModelUser::getLeaderRes() const { return getHeadRes(getPortraitId()); }

String ModelUser::getHeadRes(const String& portrait) const
{
    // The warrior config is asked first, and the avatar table serves portraits it does not have.
    const auto config = WarriorData::getConfig(portrait);
    return config ? config->res : gameModel().cfg_Avatar[portrait]["res"].toText();
}

Ref<AvatarData> ModelUser::setAvatarHell_HpMp(Ref<AvatarData> hero) const
{
    if (hero)
        setCarried(*hero, hell["avatars"][hero->id]);
    return hero;
}

Ref<AvatarData> ModelUser::setAvatarGraveore_HpMp(Ref<AvatarData> hero) const
{
    if (hero)
        setCarried(*hero, attrs["grave_battle"]["my_status"][hero->id]);
    return hero;
}

// Heroes of this config list other than the leader are left out of both the owned list and the
// locked one.
bool ModelUser::isOtherStarter(const String& heroId) const
{
    return heroId != leader && systemConstant("main_scene")["init"].holds(heroId);
}

Ref<AvatarData> ModelUser::listedHero(const Value& raw, const Value& tag) const
{
    const auto hero = make<AvatarData>(raw);
    hero->tag = tag;
    hero->leader = hero->id == leader;
    hero->fragment = getItemCountById(gameModel().cfg_Avatar[hero->id]["starNeed"].toText());
    return hero;
}

ModelUser::Avatars ModelUser::getAvatars(bool isAddLeader, const Value& tag) const
{
    Avatars heroes;
    for (const String& heroId : avatars.keys()) {
        if ((heroId == leader && !isAddLeader) || isOtherStarter(heroId))
            continue;
        if (const Value raw = ownedRecord(heroId); !raw.isNone())
            heroes.push_back(listedHero(raw, tag));
    }
    std::ranges::sort(heroes, [](const auto& hero, const auto& other) {
        // The highest tuple comes first: the leader, then by level, rank and star. Equal heroes
        // are ordered by id from the highest down, unlike in sortHeroes.
        const auto rank
            = [](const AvatarData& one) { return std::tie(one.leader, one.lv, one.rank, one.star, one.id); };
        return rank(*hero) > rank(*other);
    });
    return heroes;
}

// Lists config heroes the player does not have. hasFragment drops those without a single fragment,
// and isUnlcok keeps only those with enough fragments to be composed.
ModelUser::Avatars ModelUser::getAvatarLock(bool hasFragment, bool isUnlcok, const Value& tag) const
{
    Avatars heroes;
    for (const auto& [key, row] : gameModel().cfg_Avatar.entries()) {
        const String heroId = key.toText();
        if (!row.isRecord() || avatars[heroId] || isOtherStarter(heroId))
            continue;
        if (hasFragment && getItemCountById(row["starNeed"].toText()) == 0)
            continue;
        row.set("id", heroId);
        const auto hero = listedHero(row, tag);
        const int needed = hero->getAvatarFragmentMax(true);
        hero->lock = 1;
        // A negative need marks a hero who cannot be composed. At least one fragment is asked for,
        // so a need of 0 does not make a hero without fragments ready.
        hero->isCom = needed >= 0 && hero->fragment > 0 && hero->fragment >= needed;
        if (hero->isCom || !isUnlcok)
            heroes.push_back(hero);
    }
    return heroes;
}

// Heroes ready to be composed come first, and locked ones before owned ones. The id breaks ties,
// which makes the order the same on each call.
bool ModelUser::isShownBefore(const Ref<AvatarData>& hero, const Ref<AvatarData>& other)
{
    const auto rank = [](const AvatarData& one) {
        return std::tie(one.isCom, one.lock, one.leader, one.lv, one.star, one.rank, one.fragment);
    };
    if (rank(*hero) != rank(*other))
        return rank(*hero) > rank(*other);
    return lowerCase(hero->id) < lowerCase(other->id);
}

int ModelUser::getAvatarFirstComposeCost() const
{
    const Avatars heroes = getAvatarLock(true, false, "lock");
    const auto first = std::ranges::min_element(heroes, isShownBefore);
    // The smallest element is the one shown first, so no sort is needed. Readiness is the leading
    // key: if the first hero is not ready, none is, and the result is -1.
    return first != heroes.end() && (*first)->isCom ? (*first)->getUpPrice(true) : -1;
}

ModelUser::Avatars ModelUser::getAvatarsByLevelAndHp(int level, bool checkHp, const Value& tag)
{
    Avatars heroes = getAvatars(true, tag);
    for (const auto& hero : heroes)
        if (battle().type == ModelPVE::HELL)
            setAvatarHell_HpMp(hero);
        else if (battle().type == ModelPVE::GRAVEORE)
            setAvatarGraveore_HpMp(hero);
    // The carried life must be set before this test, or heroes who fell earlier in the run would
    // stay. A hero has to be above the level here, whereas getAvatarsEmbattle also accepts one
    // exactly at it.
    std::erase_if(heroes, [&](const auto& hero) { return hero->lv <= level || (checkHp && hero->hp <= 0); });
    return heroes;
}

ModelUser::Avatars ModelUser::getEquipIsCanUseAvatars(const String& equipId)
{
    Avatars heroes = getAvatars();
    // One matching slot is enough: the hero stays if any of his items has this id and can be made
    // now.
    std::erase_if(heroes, [&](const auto& hero) {
        return std::ranges::none_of(hero->getEquips(),
            [&](const auto& item) { return item->id == equipId && item->state == EquipData::kCanBeMade; });
    });
    return heroes;
}

ModelUser::LineUp ModelUser::lineUpOf(int type)
{
    return { type == kCurrentMode ? battle().type : type, battle().signType, battle().teamDisn };
}

// NORMAL and ADVANCED share one line-up, while GRAVE has one for each selected entry. An empty key
// means that the mode stores no line-up, which readLineUp and storeLineUp both check.
String ModelUser::teamKey(const LineUp& which)
{
    switch (which.mode) {
    case ModelPVE::NORMAL:
    case ModelPVE::ADVANCED:
        return String(LocalStore::TEAM1);
    case ModelPVE::GRAVE:
        return String(LocalStore::TEAM2) + battle().cycleSel["id"].toText();
    case ModelPVE::GRAVEORE:
        return String(which.signType == kRobbery ? LocalStore::TEAM7 : LocalStore::TEAM6);
    case ModelPVE::PVP:
        return String(which.signType == kDefence ? LocalStore::TEAM4 : LocalStore::TEAM3);
    case ModelPVE::HELL:
        return String(LocalStore::TEAM5);
    default:
        return {};
    }
}

Value ModelUser::defaultTeam(const LineUp& which) const
{
    const int mode = which.mode;
    // The guard needs three teams, even if all are empty, because its readers go by this deeper
    // shape.
    if (mode == ModelPVE::GRAVEORE && which.signType != kRobbery)
        return Value::list({ emptyTeam(), emptyTeam(), emptyTeam() });
    const Value team = emptyTeam();
    const bool isLed = mode == ModelPVE::NORMAL || mode == ModelPVE::ADVANCED || mode == ModelPVE::PVP;
    if (isLed && !leader.empty())
        team[0].push(leader);
    return team;
}

bool ModelUser::mayFight(const String& heroId, int mode, bool checkGod, bool checkHp) const
{
    const bool isOwned = !ownedRecord(heroId, checkGod).isNone();
    if (mode == ModelPVE::HELL || mode == ModelPVE::GRAVEORE) {
        const Value states = mode == ModelPVE::HELL ? hell["avatars"] : attrs["grave_battle"]["my_status"];
        // In these two modes the life left over from earlier fights decides. A hero without an
        // entry counts as full, so only a stored 0 keeps him out.
        return !checkHp || (isOwned && states[heroId]["hpp"].toNumber(kFullLife) > 0);
    }
    if (mode == ModelPVE::GRAVE) {
        const auto config = WarriorData::getConfig(heroId);
        return battle().sex == ModelPVE::kAnySex || (isOwned && config && config->sex == battle().sex);
    }
    return isOwned;
}

Value ModelUser::getEmbattleId(int type, bool checkGod, bool checkHp)
{
    return readLineUp(lineUpOf(type), checkGod, checkHp);
}

Value ModelUser::readLineUp(const LineUp& which, bool checkGod, bool checkHp) const
{
    const int mode = which.mode;
    // The hero is fixed by the battle here, so nothing is loaded or filtered.
    if (mode == ModelPVE::DEVIL)
        return Value::list({ Value::list({ battle().aid }), Value::list() });
    const String key = teamKey(which);
    if (key.empty())
        return {};
    const Value stored = LocalStore::getObject(key);
    if (!stored.isList() || stored.isEmpty())
        return defaultTeam(which);
    // The guard goes back as stored: the steps below handle just two rows of ids and would flatten
    // its teams.
    if (mode == ModelPVE::GRAVEORE && which.signType != kRobbery)
        return stored;

    const Value team = Value::list();
    for (int row = 0; row < 2; ++row) {
        std::vector<String> ids;
        eachHero(stored[row], [&](const String& heroId) { ids.push_back(heroId); });
        const bool isLed = row == 0 && (mode == ModelPVE::NORMAL || mode == ModelPVE::ADVANCED);
        // Seats are cut before the heroes who may not fight are removed, so nobody moves up into
        // their places. With two seats, [a, x, b] becomes [a, x], and then [a] if x may not fight.
        cutToSeats(ids, which.seats[row], isLed ? leader : String());
        std::erase_if(ids, [&](const String& heroId) { return !mayFight(heroId, mode, checkGod, checkHp); });
        team.push(rowOf(ids));
    }
    const bool isCampaign = mode == ModelPVE::NORMAL || mode == ModelPVE::ADVANCED;
    // A campaign team has to include the leader if he is owned. He takes the first front place and
    // the last hero gives way: with three seats, [a, b, c] becomes the leader, a and b. The test
    // is for presence, as teamOf gives 0 for a plain line-up.
    if (isCampaign && !ownedRecord(leader).isNone() && !teamOf(team, leader)) {
        // He was cut off with the bench, or the line-up is from another player's time.
        std::vector<String> ids { leader };
        eachHero(team[0], [&](const String& heroId) { ids.push_back(heroId); });
        cutToSeats(ids, which.seats[0], leader);
        team.set(0, rowOf(ids));
    }
    return team;
}

void ModelUser::setEmbattleId(const Value& team, int type) { storeLineUp(lineUpOf(type), team); }

void ModelUser::storeLineUp(const LineUp& which, const Value& team)
{
    const String key = teamKey(which);
    if (!key.empty())
        LocalStore::setObject(key, team);
    // Set even for a mode without a key, so the running battle has its team although nothing is
    // saved.
    teamIds = team;
}

Value ModelUser::getCurrentTeamIds(int type)
{
    const bool isCampaign = type == ModelPVE::NORMAL || type == ModelPVE::ADVANCED;
    // An empty setting counts as switched on, so the campaign fills its team automatically until
    // something is stored there.
    const bool isAutomatic = isCampaign && LocalStore::getString(LocalStore::AUTO_EMBATTLE).empty();
    teamIds = isAutomatic ? getEmbattleAuto() : getEmbattleId();
    teamIdType = type;
    return teamIds;
}

// More than a plain count: it refreshes teamIds, and in an automatic campaign it also fills and
// stores the line-up.
int ModelUser::getCurrentTeamCount()
{
    int count = 0;
    eachHero(getCurrentTeamIds(battle().type), [&](const String&) { ++count; });
    return count;
}

Value ModelUser::getEmbattleAuto()
{
    struct Candidate {
        int power;
        Ref<AvatarData> hero;
    };
    std::vector<Candidate> pool;
    // Only heroes outside the stored team enter the pool, as the others keep their rows. The power
    // is worked out once per hero here rather than in each comparison of the sort.
    for (const auto& hero : getAvatarsEmbattle(battle().sex, false))
        pool.push_back({ hero->power(), hero });
    std::ranges::stable_sort(pool, std::greater(), &Candidate::power);

    const Value stored = getEmbattleId();
    const Value team = Value::list();
    // Runs on across the rows, so no hero from the pool is seated twice. With seats 3 and 2 and
    // one hero stored in each row, the front takes the two strongest and the second row the third.
    size_t next = 0;
    for (int row = 0; row < std::max(stored.size(), battle().teamDisn.size()); ++row) {
        Avatars heroes;
        eachHero(stored[row], [&](const String& heroId) { heroes.push_back(getAvatarById(heroId)); });
        // Stored heroes who are no longer owned come back as null. They have to go before the
        // seats are counted, so that their places are filled from the pool.
        std::erase(heroes, nullptr);
        const auto seats = static_cast<size_t>(std::max(0, battle().teamDisn[row].toInt()));
        while (heroes.size() < seats && next < pool.size())
            heroes.push_back(pool[next++].hero);
        // Those who reach least stand in front.
        sortHeroes(
            heroes, [](const AvatarData& hero) { return -hero.range(); }, &AvatarData::leader);
        std::vector<String> ids;
        for (const auto& hero : heroes)
            ids.push_back(hero->id);
        team.push(rowOf(ids));
    }
    setEmbattleId(team);
    return team;
}

int ModelUser::getPowerAll(int type, int pvpType)
{
    // -1 stands for the line-up of getEmbattleId. For another mode the sub-mode comes from
    // pvpType, but the seats are still those of the current battle.
    const Value team = type == -1 ? getEmbattleId() : readLineUp({ type, pvpType, battle().teamDisn });
    int power = 0;
    eachHero(team, [&](const String& heroId) {
        if (const auto hero = getAvatarById(heroId))
            power += hero->power();
    });
    return power;
}

ModelUser::Avatars ModelUser::getAvatarsEmbattle(int sex, bool isAddInTeam, int level, const Value& tag)
{
    const Value team = getEmbattleId();
    Avatars heroes = getAvatars(true, tag);
    // The test also marks the heroes: select tells whether one is in the team, and teamIndex which
    // mine team, with 0 for none. Those already placed are dropped unless isAddInTeam is set.
    std::erase_if(heroes, [&](const auto& hero) {
        if (hero->lv < level || (sex != ModelPVE::kAnySex && (!hero->config() || hero->config()->sex != sex)))
            return true;
        const auto place = teamOf(team, hero->id);
        hero->select = place.has_value();
        hero->teamIndex = place.value_or(0);
        return place && !isAddInTeam;
    });
    sortHeroes(heroes, &AvatarData::leader, &AvatarData::lv, &AvatarData::star, &AvatarData::rank);
    return heroes;
}

ModelUser::Avatars ModelUser::getAvatarsEmbattleHpMp(int level, const Value& tag)
{
    Avatars heroes = getAvatarsEmbattle(ModelPVE::kAnySex, true, level, tag);
    for (const auto& hero : heroes) {
        hero->hell = 1;
        if (battle().type == ModelPVE::HELL)
            setAvatarHell_HpMp(hero);
        else
            setAvatarGraveore_HpMp(hero);
    }
    // The sort is stable, so heroes with equal life keep the order by leader, level, star and rank
    // from getAvatarsEmbattle.
    std::ranges::stable_sort(heroes, std::greater(), [](const auto& hero) { return hero->hp; });
    return heroes;
}

String ModelUser::getRandomName() const
{
    const auto choice = findModel<ModelSelectName>();
    // The hero chosen on the name panel decides between the word lists, and the leader does if
    // there is no panel or no choice.
    const auto config
        = WarriorData::getConfig(choice && !choice->selectId.empty() ? choice->selectId : leader);
    const bool isMan = config && config->sex == 1;
    const auto draw
        = [](const Value& words) { return words[static_cast<int>(randomUnit() * words.size())].toText(); };
    const Value& table = gameModel().cfg_Uname;
    const String first = draw(table[isMan ? "adj_m" : "adj_w"]);
    const String second = draw(table["name_0"]);
    return first + second + draw(table[isMan ? "name_1" : "name_2"]);
}
