/*
 * Checks how line-ups are stored, cut, filled and read back for the battle modes, and how hero
 * lists and names are built around them. A line-up is two rows of hero ids, looked up by the mode
 * and sign type held in ModelPVE. The tests therefore steer the user model through that shared
 * battle state as often as through arguments. SetUp owns seven heroes with rising levels, so their
 * order in a list can be foreseen.
 */
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/selectname/ModelSelectName.h"
#include "tests/game/data/PlayerTest.h"

namespace {

class TeamsTest : public PlayerTest {
protected:
    void SetUp() override
    {
        // Settings such as AUTO_EMBATTLE live outside the user, and one left by another test would
        // change how teams are filled.
        LocalStore::clear();
        user.setUserData(
            json(R"({"uid": "u1", "zone": "1", "leader": "A900", "lv": 20, "attrs": {}, "bag": {}})"));
        own({ "A900", "A910", "A001", "A002", "A003", "A004", "A005" });
    }

    // Replaces the whole hero table. Levels follow the order of the ids, so in SetUp A900 gets 1
    // and A005 gets 7.
    void own(std::initializer_list<const char*> ids)
    {
        user.avatars = Value::record();
        int level = 0;
        for (const char* id : ids)
            user.avatars.set(id, Value::record({ { "lv", ++level }, { "star", 1 } }));
    }
    // Reads the line-up of a mode as JSON. The mode and sign type stay set in the battle model
    // afterwards, and later calls without a mode use them.
    String stored(int mode, int signType = 0)
    {
        battle.type = mode;
        battle.signType = signType;
        return writeJson(user.getEmbattleId());
    }

    ModelPVE& battle = model<ModelPVE>();
};

String idsOf(const ModelUser::Avatars& heroes)
{
    String ids;
    for (const auto& hero : heroes)
        ids += hero->id + " ";
    return ids;
}

}

TEST_F(TeamsTest, startsEachModeWithItsOwnLineUp)
{
    battle.aid = "A003";
    // Campaign modes and the PVP defence start with the leader, DEVIL with the hero in battle.aid.
    // GRAVEORE has three teams with sign type 0 but a single one with 1, and FIGHT has no line-up
    // at all.
    const std::tuple<int, int, const char*> cases[] = {
        { ModelPVE::NORMAL, 0, R"([["A900"],[]])" },
        { ModelPVE::ADVANCED, 0, R"([["A900"],[]])" },
        { ModelPVE::GRAVE, 0, "[[],[]]" },
        { ModelPVE::GRAVEORE, 0, "[[[],[]],[[],[]],[[],[]]]" },
        { ModelPVE::GRAVEORE, 1, "[[],[]]" },
        { ModelPVE::DEVIL, 0, R"([["A003"],[]])" },
        { ModelPVE::PVP, 1, R"([["A900"],[]])" },
        { ModelPVE::HELL, 0, "[[],[]]" },
        { ModelPVE::FIGHT, 0, "null" },
    };
    for (const auto& [mode, signType, team] : cases)
        EXPECT_EQ(stored(mode, signType), team) << mode << "/" << signType;
}

TEST_F(TeamsTest, cutsAStoredLineUpToItsSeats)
{
    const Value team = json(R"([["A001", "A002", "A003", "A004", "A900"], ["A005", "A777", "A001"]])");
    user.setEmbattleId(team, ModelPVE::NORMAL);
    user.setEmbattleId(team, ModelPVE::PVP);
    // The first row holds three heroes, so two of the five must go; the leader, last in the row,
    // takes the third seat from A003. In the second row A001 is dropped because it already stands
    // in the first. PVP does not hold a seat for the leader and keeps A003.
    EXPECT_EQ(stored(ModelPVE::NORMAL), R"([["A001","A002","A900"],["A005"]])")
        << "The leader stays, A777 has gone.";
    EXPECT_EQ(stored(ModelPVE::PVP), R"([["A001","A002","A003"],["A005"]])");
    EXPECT_EQ(stored(ModelPVE::PVP, 1), R"([["A900"],[]])") << "The defence is a line-up of its own.";
}

TEST_F(TeamsTest, theCampaignNeverGoesWithoutTheLeader)
{
    battle.teamDisn = json("[3, 1]");
    user.setEmbattleId(json(R"([["A001", "A002", "A003"], ["A004", "A900"]])"), ModelPVE::NORMAL);
    // The second row has one seat, which A004 takes, and the leader falls out. He is put back at
    // the head of the first row, which pushes A003 off its end.
    EXPECT_EQ(stored(ModelPVE::NORMAL), R"([["A900","A001","A002"],["A004"]])");
    user.setEmbattleId(json(R"([["A777"], []])"), ModelPVE::NORMAL);
    // An unknown hero is dropped and the leader fills the empty team.
    EXPECT_EQ(stored(ModelPVE::NORMAL), R"([["A900"],[]])");
}

TEST_F(TeamsTest, leavesTheDeadOutOfAHellTeam)
{
    battle.type = ModelPVE::HELL;
    user.hell = json(R"({"avatars": {"A001": {"hpp": 0, "mpp": 300}, "A002": {"hpp": 400, "mpp": 20}}})");
    user.setEmbattleId(json(R"([["A001", "A002", "A003"], []])"));
    // A001 has no life left and is skipped on reading only; the stored line-up still holds it, as
    // the next call shows.
    EXPECT_EQ(writeJson(user.getEmbattleId()), R"([["A002","A003"],[]])");
    EXPECT_EQ(writeJson(user.getEmbattleId(ModelUser::kCurrentMode, false, false)),
        R"([["A001","A002","A003"],[]])");

    const auto rested = user.setAvatarHell_HpMp(user.getAvatarById("A003"));
    // A hero without a record in user.hell counts as unhurt: full life of 1000 and no mp.
    EXPECT_EQ(rested->hp, 1000);
    EXPECT_EQ(rested->mp, 0);
    EXPECT_EQ(user.getAvatarsEmbattleHpMp().back()->id, "A001") << "Those with most life lead.";
}

TEST_F(TeamsTest, fillsTheCampaignTeamWithTheStrongestUntilThePlayerDoes)
{
    // Taken before the team is filled, since heroes in the line-up are left out of this list. At
    // this point it holds A001 to A005: the leader is already placed and A910 is hidden.
    ModelUser::Avatars spare = user.getAvatarsEmbattle(ModelPVE::kAnySex, false);
    std::ranges::sort(spare, std::greater(), [](const auto& hero) { return hero->power(); });
    ASSERT_GE(spare.size(), 5u);
    const Value team = user.getCurrentTeamIds(ModelPVE::NORMAL);
    ASSERT_EQ(user.getCurrentTeamCount(), 5);
    // The two strongest join the first row and the next two the second; with the leader that makes
    // five.
    for (int place = 0; place < 4; ++place)
        EXPECT_TRUE(team[place < 2 ? 0 : 1].holds(spare[static_cast<size_t>(place)]->id)) << place;
    // Within a row, range never falls from front to back.
    for (const Value& row : team.items())
        for (int place = 1; place < row.size(); ++place)
            EXPECT_LE(user.getAvatarById(row[place - 1].toText())->range(),
                user.getAvatarById(row[place].toText())->range());
    EXPECT_TRUE(user.getAvatarsEmbattle(ModelPVE::kAnySex, false).size() == spare.size() - 4);

    // With this setting the team stays as the player left it, so one hero is not filled up to
    // five.
    LocalStore::setString(LocalStore::AUTO_EMBATTLE, "true");
    user.setEmbattleId(json(R"([["A900"], []])"));
    EXPECT_EQ(user.getCurrentTeamCount(), 1);
}

TEST_F(TeamsTest, hidesTheStarterThatWasNotChosen)
{
    // A910 is owned but missing, since A900 is the leader. He comes first, then A005 with level 7
    // down to A001 with level 3.
    EXPECT_EQ(idsOf(user.getAvatars()), "A900 A005 A004 A003 A002 A001 ");
    EXPECT_EQ(idsOf(user.getAvatars(false)), "A005 A004 A003 A002 A001 ");
    own({ "A900" });
    // Once A910 is no longer owned it must not turn up among the locked heroes either.
    EXPECT_EQ(idsOf(user.getAvatarLock(false)).find("A910"), String::npos);
}

TEST_F(TeamsTest, offersHeroesWhoseFragmentsAreComplete)
{
    // -1 says that no hero can be composed yet; a cost of 0 or more would be a real answer.
    EXPECT_EQ(user.getAvatarFirstComposeCost(), -1);
    const Value row = game.cfg_Avatar["A006"];
    user.setBagItem(row["starNeed"].toText(), 1);
    // One fragment is enough to list the hero as locked, but the stricter call below waits for the
    // full number.
    ASSERT_EQ(idsOf(user.getAvatarLock()), "A006 ");
    EXPECT_TRUE(user.getAvatarLock(true, true).empty());
    const int needed = user.getAvatarLock()[0]->getAvatarFragmentMax(true);
    user.setBagItem(row["starNeed"].toText(), needed);
    EXPECT_EQ(user.getAvatarLock(true, true)[0]->isCom, 1);
    EXPECT_GE(user.getAvatarFirstComposeCost(), 0);
}

TEST_F(TeamsTest, sumsThePowerOfAnotherModesTeamAndComesBack)
{
    user.setEmbattleId(json(R"([["A900"], ["A002"]])"), ModelPVE::NORMAL);
    // The line-up is stored under the current sign type, so this has to be set before the call and
    // put back after it.
    battle.signType = 1;
    user.setEmbattleId(json(R"([["A003"], []])"), ModelPVE::PVP);
    battle.signType = 0;
    EXPECT_EQ(user.getPowerAll(ModelPVE::PVP, 1), user.getAvatarById("A003")->power());
    // getPowerAll switches the battle model to the mode asked for. Without the way back, the next
    // call would add up the PVP team again.
    EXPECT_EQ(battle.type, ModelPVE::NORMAL);
    EXPECT_EQ(user.getPowerAll(), user.getAvatarById("A900")->power() + user.getAvatarById("A002")->power());
}

TEST_F(TeamsTest, drawsANameForTheChosenHero)
{
    game.cfg_Uname
        = json(R"({"adj_w": ["w"], "adj_m": ["m", "M"], "name_0": ["0"], "name_1": ["1"], "name_2": ["2"]})");
    // The first draw picks the second of the two adj_m entries. The other lists have one entry, so
    // their draws cannot change the name.
    chances = { 0.99, 0, 0.99 };
    model<ModelSelectName>().selectId = "A900"; // A man.
    EXPECT_EQ(user.getRandomName(), "M01");
    model<ModelSelectName>().selectId = "A910";
    // This hero takes adj_w and ends with name_2, where the one before took adj_m and name_1.
    EXPECT_EQ(user.getRandomName(), "w02");
}
