/*
 * Decides which tutorial is due and starts it. cityReached and menuUnfolded are the ways in: they
 * first move a running first-time tutorial past a step that waits for them, and look for a new one
 * if none runs. The first-time tutorial is a row of stages whose goals are read from the player's
 * present state, so the first unmet goal picks the stage. A feature instead has one function that
 * answers with a Need, which checkGuide turns into kDue, kNotNow or kDone. startIfDue adds a last
 * test, whether the steps can be carried out.
 */
#include "game/view/layer/guide/ModelGuide.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/ModelGodTask.h"
#include "game/view/panel/graveore/ModelGraveOre.h"

namespace {

// Stages run from 0 to 17: 0 is the first battle, 1 to 16 have an entry in kGoals, and 17 has no
// goal.
constexpr int kLastStage = 17;
// Function ids for getUnlock, except kArtifacts, which is the index into the "unlock" constant
// that isBelowArtifacts reads.
constexpr int kQuests = 12, kArtifacts = 5, kDragons = 13, kRelics = 14, kArena = 20, kCards = 21, kHell = 23,
              kMining = 25, kElite = 104;
constexpr int kEliteEnergy = 12;
constexpr const char* kFirstChapter = "B01";
constexpr const char* kFirstArtifact = "G0005";

// Ids and steps of the first-time tutorial that wait for the city, and the one that waits for the menu.
constexpr std::pair<int, int> kWaitForCity[]
    = { { 3, 7 }, { 5, 7 }, { 7, 0 }, { 9, 1 }, { 10, 7 }, { 12, 1 }, { 13, 6 }, { 16, 7 } };
constexpr std::pair<int, int> kWaitsForMenu { 13, 1 };

constexpr const char *kStarGroup = "GODWEAPON3", *kDragonGroup = "DRAGON";
constexpr const char* kMenuGroups[]
    = { "SUMMON", "PVP", "UNIVERSE", kDragonGroup, "HELL", "GRAVE", "HORCRUX" };
// Over any other screen no feature's tutorial starts.
constexpr std::string_view kStartingPanels[] = { "", "PanelPVE", "PanelGodFunc", "PanelActivity" };

// None means that there is no first-time tutorial to run; 0 means that the first battle is still
// to come. The two must be kept apart, so test with isNone() where 0 counts.
Value storedCode() { return userModel().attrs["guide"][ModelGuide::kOpening]; }

// The goals of the first-time tutorial

bool isFirstBattleDue()
{
    // All three must hold. A player at level 2 whose code is still 0 has stage 0 behind him, and
    // checkOpening can then store 1.
    return storedCode() == 0 && userModel().lv <= 1 && systemConstant("begin_fight_guide");
}

Value leader() { return userModel().avatars[userModel().leader]; }
bool hasPassed(const char* stage) { return userModel().isCombatPass(kFirstChapter, stage); }
bool hasClaimed(const char* quest)
{
    // While quests are locked nothing counts as claimed, whatever the task record holds.
    return userModel().getUnlock(kQuests) && userModel().task[quest][0].toInt() > 0;
}

bool hasDrawn(const char* draw)
{
    return !userModel().avatars[Tools::getRandomElement(systemConstant("wager_guide")[draw])].isNone();
}

bool isLeaderEquipped()
{
    // One slot below 1 is enough to fail: levels 1, 1, 0 give false. Without a list of slots the
    // last line gives false too.
    const Value slots = leader()["s_rank"];
    for (const Value& level : slots.items()) {
        if (level.toInt() < 1)
            return false;
    }
    return slots.isList();
}

// From stage 1 on.
constexpr bool (*kGoals[])() = {
    [] { return hasDrawn("w1"); },
    [] { return hasPassed("C0001"); },
    [] { return leader()["s_rank"][systemConstant("first_uplevel_equip").toInt()].toInt() > 0; },
    [] { return hasPassed("C0002"); },
    [] { return leader()["skills"][0].toInt() > 1; },
    [] { return hasPassed("C1003"); },
    [] { return hasDrawn("w2"); },
    [] { return hasPassed("C0004"); },
    [] { return hasClaimed("level_up_v"); },
    [] { return leader()["star"].toInt() > 0; },
    [] { return hasPassed("C0005"); },
    [] { return hasClaimed("combat_main"); },
    [] { return hasDrawn("w3"); },
    [] { return hasPassed("C1006"); },
    isLeaderEquipped,
    [] { return leader()["rank"].toInt() > 0; },
};
// Stage id reads kGoals[id - 1], so stage 4 is entry 3, passing C0002. The order is therefore part
// of the data: moving an entry also shifts the ids in kWaitForCity and kWaitsForMenu.
static_assert(std::size(kGoals) == kLastStage - 1);

// The features' tutorials

enum class Need : uint8_t { Now, Later, NoLonger };

// Does not answer NoLonger by itself; callers must rule out a finished feature first.
Need onceOpen(int function) { return userModel().getUnlock(function) ? Need::Now : Need::Later; }
bool isBelowArtifacts() { return userModel().lv < systemConstant("unlock")[kArtifacts][0].toInt(); }

// Passing C1003 in mode 1 ends the need for good, so it is tested before the energy. With 11
// energy the answer is Later, not NoLonger, and the tutorial gets another chance once there are
// 12.
Need elite()
{
    if (userModel().isCombatPass(kFirstChapter, "C1003", 1))
        return Need::NoLonger;
    return userModel().isAdvancedBattleOpen() && userModel().getEnergy() >= kEliteEnergy ? onceOpen(kElite)
                                                                                         : Need::Later;
}

// There is no Later here: as soon as checkIsGuide() says no, checkGuide marks this tutorial as
// done.
Need activities() { return model<ModelActivity>().checkIsGuide() ? Need::Now : Need::NoLonger; }

Need firstArtifact()
{
    if (isBelowArtifacts())
        return Need::Later;
    return userModel().attrs["god"].isEmpty() ? Need::Now : Need::NoLonger;
}

Need artifactQuest()
{
    if (isBelowArtifacts())
        return Need::Later;
    // The quest counts as finished only with quests unlocked; otherwise the tutorial remains due
    // or waiting according to checkTaskByGidCanGet.
    const auto& quests = model<ModelGodTask>();
    if (userModel().getUnlock(kQuests) && quests.checkTaskByGidIsFinish(kFirstArtifact))
        return Need::NoLonger;
    return quests.checkTaskByGidCanGet(kFirstArtifact) ? Need::Now : Need::Later;
}

Need artifactStar()
{
    if (isBelowArtifacts())
        return Need::Later;
    // G0005 at level 0 keeps the tutorial due. G0005 at level 1, or any second artifact, shows
    // that the player is past it.
    for (const auto& [id, level] : userModel().attrs["god"].entries()) {
        if (id != kFirstArtifact || level.toInt() > 0)
            return Need::NoLonger;
    }
    return Need::Now;
}

Need arena() { return userModel().current_rank != 0 ? Need::NoLonger : onceOpen(kArena); }

Need cards()
{
    const bool hasPlayed
        = userModel().attrs["universe"][0] || userModel().attrs["universe_count"].toInt() > 0;
    return hasPlayed ? Need::NoLonger : onceOpen(kCards);
}

Need dragons() { return model<ModelDragon>().dragonIsOpen() ? onceOpen(kDragons) : Need::Later; }

Need hell() { return userModel().attrs["hell_first_guide"] ? Need::NoLonger : onceOpen(kHell); }

Need mining()
{
    if (!userModel().getUnlock(kMining))
        return Need::Later;
    // Either sign is enough: a find type other than the starting one, or a recorded operation.
    const bool hasMined = model<ModelGraveOre>().getCurrentFindType() != "grave_find_start"
        || userModel().attrs["grave_operation"];
    return hasMined ? Need::NoLonger : Need::Now;
}

Need relics()
{
    if (!userModel().getUnlock(kRelics))
        return Need::Later;
    // A single relic at level 2 ends the need; relics at level 1 leave it due.
    for (const auto& [id, relic] : userModel().attrs["horcrux"].entries()) {
        if (relic["lv"].toInt() > 1)
            return Need::NoLonger;
    }
    return Need::Now;
}

// A group without a row here counts as done in checkGuide. The rows hold functions, so just the
// condition of the group asked for is evaluated.
constexpr std::pair<std::string_view, Need (*)()> kFeatures[] = {
    { "ADVANCED", elite },
    { "ACTIVITY", activities },
    { "GODWEAPON1", firstArtifact },
    { "GODWEAPON2", artifactQuest },
    { kStarGroup, artifactStar },
    { "PVP", arena },
    { "UNIVERSE", cards },
    { kDragonGroup, dragons },
    { "HELL", hell },
    { "GRAVE", mining },
    { "HORCRUX", relics },
};

// The steps of a tutorial leave no way past what they teach.
bool canBeFollowed(const String& group)
{
    if (group == kStarGroup) {
        ModelGodMain& artifacts = model<ModelGodMain>();
        const Value first = artifacts.getOwnGodArr()[0];
        return !first || !artifacts.starRefusal(first);
    }
    // Who passed the first dragon's stage before there were dragons has none.
    return group != kDragonGroup
        || userModel().attrs["dragon"].has(model<ModelDragon>().getDragonOpenOrder()[0]["key"]);
}

template <class Range, class Item> bool holds(const Range& range, const Item& item)
{
    return std::ranges::find(range, item) != std::end(range);
}

}

// The order of the tests matters. A running tutorial blocks all others, and the screen is checked
// before the feature's condition, so over a wrong screen nothing is marked as done. Only NoLonger
// calls doneGuide; Later leaves the tutorial open for the next call.
int ModelGuide::checkGuide(const String& group, int id, bool autoSave)
{
    if (isGuide() || !isSwitchedOn())
        return kNotNow;
    if (group == kOpening)
        return checkOpening(id, autoSave);
    if (!hasGuide(group))
        return kDone;
    if (!holds(kStartingPanels, ViewManager::instance().getLastPanel(true, true)))
        return kNotNow;
    const auto feature = std::ranges::find(kFeatures, group, [](const auto& row) { return row.first; });
    if (feature == std::end(kFeatures))
        return kDone;
    const Need need = feature->second();
    if (need != Need::NoLonger)
        return need == Need::Now ? kDue : kNotNow;
    doneGuide(group);
    return kDone;
}

// Without autoSave this is a pure question. With it, a reached goal stores the following stage:
// stage 4 done stores 5.
int ModelGuide::checkOpening(int id, bool autoSave) const
{
    if (storedCode().isNone())
        return kDone;
    if (id == kLastStage && autoSave)
        save(kOpening, kFinished); // Its steps only say farewell.
    // Also keeps the index below in range: ids 1 to 16 give entries 0 to 15. Stage 17 ends here as
    // due, even when the lines above have just stored it as finished, so that it is still shown
    // once.
    if (id < 0 || id >= kLastStage)
        return kDue;
    if (id == 0 ? isFirstBattleDue() : !kGoals[id - 1]())
        return kDue;
    if (autoSave)
        save(kOpening, id + 1);
    return kDone;
}

bool ModelGuide::hasAGuide() const { return openAllGuide() && !storedCode().isNone(); }

bool ModelGuide::hasFightGuide() const { return openAllGuide() && isFirstBattleDue(); }

// A due tutorial that can't be followed is not marked as done, so a later call tries it again.
bool ModelGuide::startIfDue(const String& group)
{
    if (checkGuide(group) != kDue || !canBeFollowed(group))
        return false;
    startGuide(newGuide(group));
    return true;
}

void ModelGuide::cityReached()
{
    const bool isInOpening = storedCode().toBool(); // At 0 the first battle comes before the city.
    if (guide) {
        if (isInOpening && holds(kWaitForCity, std::pair { guide->id, guide->step }))
            nextGuide();
        return;
    }
    // Starts from stage 1 whatever code is stored, since the goals themselves tell what is done.
    // Progress is saved here for the last stage alone.
    for (int id = 1; isInOpening && id <= kLastStage; ++id) {
        if (checkGuide(kOpening, id, id == kLastStage) == kDue) {
            startGuide(newGuide(kOpening, id));
            // The nested call finds a running guide and returns from the branch above, so it goes
            // one level deep.
            if (guide && !ViewManager::instance().checkScene())
                cityReached(); // Its first step may be the way here.
            break;
        }
    }
    startIfDue("ADVANCED");
}

void ModelGuide::menuUnfolded()
{
    if (guide && !storedCode().isNone() && std::pair { guide->id, guide->step } == kWaitsForMenu)
        nextGuide();
    // The order is the priority: the first group that starts ends the search, and the others wait
    // for the next unfolding.
    for (const char* group : kMenuGroups) {
        if (startIfDue(group))
            return;
    }
}
