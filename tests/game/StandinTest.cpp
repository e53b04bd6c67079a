#include "Assaults.h"
#include "ServerTest.h"

#include "game/data/AvatarData.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Clock.h"
#include "platform/file/Files.h"
#include "platform/file/WholeFile.h"
#include "platform/net/Http.h"
#include "platform/value/Digest.h"
#include "tests/platform/TestFolders.h"

#include <fstream>

namespace {

class StandinServer : public ServerTest {
protected:
    StandinServer() { model<ModelPVE>(); }

    Value fight(const char* chapter, int index, int sign)
    {
        const Value team = Value::list({ Value::list({ "A900" }), Value::list() });
        const Value start = ask("user.pk_combat_main_init",
            Value::record({ { "bid", chapter }, { "index", index }, { "myteam", team } }));
        if (start.isNone())
            return {};
        EXPECT_GT(start["data"]["seed"].toInt(), 0);
        const Value end = ask("user.pk_combat_main",
            Value::record(
                { { "bid", chapter }, { "index", index }, { "sign", sign }, { "score", 3 } }))["data"];
        user.setData(end["syn_data"]);
        return end;
    }
};

}

TEST_F(StandinServer, movesTheCampaignOn)
{
    enter();
    const int energy = user.getEnergy(), gold = user.gold;
    EXPECT_EQ(fight("B01", 0, 0)["combat"][1], 0) << "A defeat changes nothing.";
    EXPECT_EQ(user.getEnergy(), energy);

    const Value row = game.cfg_Combat["C0001"];
    EXPECT_EQ(fight("B01", 0, 1)["combat"][1], 1);
    EXPECT_EQ(user.getEnergy(), energy - row["energy"].toInt());
    EXPECT_EQ(user.gold, gold + row["gold"].toInt());
    EXPECT_EQ(user.exp, row["exp"].toInt());
    EXPECT_EQ(user.getAvatarById("A900")->exp, row["avatar_exp"].toInt());
    EXPECT_TRUE(fight("B01", 5, 1).isNone()) << "The way there is not open.";

    server.withPlayer([](Player& player) { player.attrs()["combat"].set(1, 8); });
    const Value last = fight("B01", 8, 1);
    EXPECT_EQ(last["combat"][0], "B02");
    EXPECT_EQ(last["combat_info_nbid"], "B02");
    EXPECT_EQ(last["combat_info_score"][4], 3);
}

TEST_F(StandinServer, describesTheBattlesThatItBuilds)
{
    enter();
    const Value team = Value::list({ Value::list({ "A900" }), Value::list() });
    const Value units = Value::list({ Value::record({ { "id", "A900" }, { "hpp", 400 }, { "mpp", 100 } }) });
    const struct {
        const char* start;
        const char* end;
        const char* gain;
    } cases[] = { { "user.pk_combat_pvp_init", "user.pk_combat_pvp", "mark" },
        { "user.pk_combat_hell_init", "user.pk_combat_hell", "hell_token" },
        { "user.pk_combat_grave_init", "user.pk_combat_grave", "gold" } };
    server.withPlayer(readyAssaults);
    for (const auto& [start, end, gain] : cases) {
        SCOPED_TRACE(start);
        const Value battle = ask(start,
            Value::record({ { "myteam", team }, { "rank", 50 }, { "ruid", "900050" }, { "stage", 1 },
                { "target_team_index", 1 } }))["data"]["init_data"];
        EXPECT_GT(battle["seed"].toInt(), 0);
        const Value line = battle["scene"][0]["line"][0];
        EXPECT_EQ(line["team1"][0]["id"], "A900");
        EXPECT_GT(line["team2"][2]["hp0"].toNumber(0), 0);
        const Value reply = ask(end,
            Value::record(
                { { "sign", 1 }, { "rank", 50 }, { "my_info", units }, { "target_team_index", 1 } }))["data"];
        EXPECT_GT(reply["syn_data"][gain].toInt(), 0);
    }
}

TEST_F(StandinServer, refusesAsAServerDoes)
{
    enter();
    const struct {
        const char* method;
        Value params;
        int text;
    } cases[] = {
        { "user.shop_buy", Value::record({ { "type", "shop_box" }, { "index", 0 } }), 20748 },
        { "user.item_sell", Value::record({ { "items", Value::record({ { "I4103", 1 } }) } }), 20255 },
        { "user.combat_star_reward", Value::record({ { "type", 0 }, { "bid", "B01" } }), 20894 },
    };
    for (const auto& [method, params, text] : cases) {
        EXPECT_TRUE(ask(method, params).isNone()) << method;
        EXPECT_EQ(ViewManager::instance().alerts().front().content, game.returnMsg[text].toText()) << method;
    }
    user.sessionid = "of an earlier run";
    ask("user.syn_red_point");
    EXPECT_TRUE(game.isLoginSDK);
}

TEST_F(StandinServer, creditsAPurchaseOnce)
{
    enter();
    const int coins = user.coin;
    ask("user.local_pay_test", Value::record({ { "pid", "p2" } }));
    user.setData(ask("user.get_coin")["data"]["syn_data"]);
    EXPECT_EQ(user.coin, coins + 600); // The first one counts twice.
    EXPECT_EQ(user.vip_Lv, 1);
    user.setData(ask("user.get_coin")["data"]["syn_data"]);
    EXPECT_EQ(user.coin, coins + 600);
}

TEST_F(StandinServer, offersChangedFilesWithTheirDigests)
{
    const Value nothing = ask("sys.get_update_config", Value::record({ { "v", "1.4.0" } }))["data"];
    EXPECT_TRUE(nothing["cfg"].isNone());
    EXPECT_EQ(nothing["v"], "1.4.0");

    const auto folder = Files::folder(FileRoot::Storage) / "update";
    std::filesystem::create_directories(folder / "assets" / "config");
    std::ofstream(folder / "assets" / "config" / "new.json") << "[1]";
    server.publish(folder);
    const Value changed = ask("sys.get_update_config", Value::record({ { "v", "1.4.0" } }))["data"];
    const Value entry = changed["cfg"]["assets/config/new.json"];
    ASSERT_EQ(changed["cfg"].size(), 1);
    EXPECT_EQ(entry[2], sha256("[1]"));

    Bytes body;
    httpGet(changed["client_cfg"]["cnd_url"].toText() + "assets/config/new.json",
        [&](HttpReply& reply) { body = reply.body; });
    answers();
    EXPECT_EQ(sha256(body), entry[2].toText());
    EXPECT_TRUE(
        ask("sys.get_update_config", Value::record({ { "v", changed["v"] } }))["data"]["cfg"].isNone());
}

TEST(StandinLedger, remembersRolesByZoneAndNoPassword)
{
    TestApp app;
    TestFolders folders;
    const auto file = folders.path() / "players";
    {
        Player player(World::sample().tables());
        player.ledger.keepIn(file);
        player.ledger.addAccount("lin", "lamp21");
        player.enter("lin", "1-01");
        player.createRole("阿灯", "A900");
        player.attrs().set("energy_buy", 2);
        player.enter("lin", "1-02");
        player.ledger.save();
    }
    EXPECT_THAT(String(textOf(readWholeFile(file).value())), testing::Not(testing::HasSubstr("lamp21")));
    Player player(World::sample().tables());
    player.ledger.keepIn(file);
    EXPECT_TRUE(player.ledger.isPassword("lin", "lamp21"));
    EXPECT_FALSE(player.ledger.isPassword("lin", "lamp22"));
    player.enter("lin", "1-01");
    EXPECT_EQ(player.record()["name"], "阿灯");
    EXPECT_EQ(player.attrs()["energy_buy"], 2);
    Clock::advance(24 * 3'600'000);
    player.checkDay();
    EXPECT_EQ(player.attrs()["energy_buy"], 0);
    player.enter("lin", "1-02");
    EXPECT_EQ(player.record()["name"], "");
}

TEST(StandinDay, turnsAtTheHourThatTheRulesName)
{
    TestApp app;
    Clock::setNow(Clock::instant({ 2026, 1, 31, 23, 0, 0, 0, 0 }));
    Player player(World::sample().tables());
    player.begin("lin", "1-01");
    player.attrs().set("energy_buy", 2);
    for (const auto& [minutes, bought, month] : { std::tuple(359, 2, 1), std::tuple(1, 0, 2) }) {
        Clock::advance(minutes * 60'000);
        player.checkDay();
        EXPECT_EQ(player.attrs()["energy_buy"], bought);
        EXPECT_EQ(player.attrs()["check_in"]["m"], month);
    }
}

TEST(StandinLedger, setsAnUnreadableFileAside)
{
    TestApp app;
    TestFolders folders;
    const auto file = folders.path() / "players";
    ASSERT_TRUE(writeWholeFile(file, bytesOf("rubbish")));
    Ledger ledger;
    ledger.keepIn(file);
    ledger.save();
    EXPECT_EQ(textOf(readWholeFile(folders.path() / "players.unreadable1").value()), "rubbish");
}

TEST(StandinPlayer, aRefusalUndoesWhatCameBeforeIt)
{
    TestApp app;
    Player player(World::sample().tables());
    const int gold = player.count("gold");
    const auto payTooMuch = [&] {
        player.pay(Value::record({ { "gold", 1 }, { "coin", 1'000'000 } }));
        return Value();
    };
    EXPECT_THROW(player.attempt(payTooMuch), Refusal);
    EXPECT_EQ(player.count("gold"), gold);
    EXPECT_TRUE(player.syn().isEmpty());
}
