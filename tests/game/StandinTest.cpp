#include "Assaults.h"
#include "ServerTest.h"

#include "game/data/AvatarData.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/pve/MineYield.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/StageRules.h"
#include "game/view/panel/roleinfo/PanelRoleLvUp.h"
#include "platform/app/Clock.h"
#include "platform/file/Files.h"
#include "platform/file/WholeFile.h"
#include "platform/net/Http.h"
#include "platform/value/Digest.h"
#include "platform/value/Json.h"
#include "tests/platform/TestFolders.h"

#include <fstream>
#include <set>

namespace {

class StandinServer : public ServerTest {
protected:
    StandinServer() { model<ModelPVE>(); }

    // Logs in with a grown player instead of a new role, so one login is enough and no
    // user.init_user is sent. The flag has to be set before that login, whose reply fills user.
    void enterGrown()
    {
        server.withPlayer([](Player& player) { player.beginsGrown = true; });
        user.setUserData(ask("user.login", Value::record({ { "session_key", "lin" } }))["data"]);
    }

    // Plays one campaign stage as the client does, a start and then an end, where sign 1 is a
    // victory and 0 a defeat. The changes are handed to user before it returns, so callers can
    // compare user's values at once.
    Value fight(const char* chapter, int index, int sign)
    {
        const Value team = Value::list({ Value::list({ "A900" }), Value::list() });
        const Value start = ask("user.pk_combat_main_init",
            Value::record({ { "bid", chapter }, { "index", index }, { "myteam", team } }));
        // A refused start ends here with none, which callers test with isNone(). Without this an
        // end would be sent for a battle that never began.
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

// Follows the frontier, which the server keeps as a pair of chapter and stage index: a defeat
// leaves it, a victory moves it on by one, and the last stage of a chapter opens the next chapter.
TEST_F(StandinServer, movesTheCampaignOn)
{
    enter();
    // Taken before the fights, because fight() updates user and the later checks compare against
    // these.
    const int energy = user.getEnergy(), gold = user.gold;
    EXPECT_EQ(fight("B01", 0, 0)["combat"][1], 0) << "A defeat changes nothing.";
    EXPECT_EQ(user.getEnergy(), energy);

    const Value row = game.cfg_Combat["C0001"];
    EXPECT_EQ(fight("B01", 0, 1)["combat"][1], 1);
    EXPECT_EQ(user.getEnergy(), energy - row["energy"].toInt());
    EXPECT_EQ(user.gold, gold + row["gold"].toInt());
    // A new role and its hero begin without experience, so the totals equal the gain of this one
    // stage. Gold and energy start above zero and are therefore compared with the values kept
    // above.
    EXPECT_EQ(user.exp, row["exp"].toInt());
    EXPECT_EQ(user.getAvatarById("A900")->exp, row["avatar_exp"].toInt());
    // Only stage 1 is open after the one victory, so the start for stage 5 is refused and fight()
    // gives none.
    EXPECT_TRUE(fight("B01", 5, 1).isNone()) << "The way there is not open.";

    // Moves only the index within B01. Stage 8 is its last, so winning it has to lead to B02 and
    // not to a stage 9.
    server.withPlayer([](Player& player) { player.attrs()["combat"].set(1, 8); });
    const Value last = fight("B01", 8, 1);
    EXPECT_EQ(last["combat"][0], "B02");
    EXPECT_EQ(last["combat_info_nbid"], "B02");
    EXPECT_EQ(last["combat_info_score"][4], 3);
}

// Starts and ends one battle of each assault and checks that the reply describes both sides, and
// that a victory brings the gain of its kind.
TEST_F(StandinServer, describesTheBattlesThatItBuilds)
{
    enter();
    // A new role owns only its leader, so the two heroes of the reserve have to be given before a
    // team can name them.
    server.withPlayer([](Player& player) {
        player.gain("A001", 1);
        player.gain("A002", 1);
    });
    const Value team = Value::list({ Value::list({ "A900" }), Value::list({ "A001", "A002" }) });
    const Value units = Value::list({ Value::record({ { "id", "A900" }, { "hpp", 400 }, { "mpp", 100 } }) });
    // The two methods of an assault, and the key in syn_data under which its victory has to show a
    // gain.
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
        // One set of parameters serves all three starts, and each finds in it what it needs: a
        // rank and a rival for the arena, a stage for the tower, a team index for the mine.
        const Value battle = ask(start,
            Value::record({ { "myteam", team }, { "rank", 50 }, { "ruid", "900050" }, { "stage", 1 },
                { "target_team_index", 1 } }))["data"]["init_data"];
        EXPECT_GT(battle["seed"].toInt(), 0);
        const Value line = battle["scene"][0]["line"][0];
        EXPECT_EQ(line["team1"][0]["id"], "A900");
        // The reserve is listed back to front: the team names A001 before A002, yet A001 stands at
        // index 1. An empty reserve is accepted too, as not each kind of battle has one.
        EXPECT_TRUE(line["bench1"].isEmpty() || line["bench1"][1]["id"] == "A001") << "He steps in first.";
        // The default of 0 makes a missing third opponent fail the check just as one without
        // health does.
        EXPECT_GT(line["team2"][2]["hp0"].toNumber(0), 0);
        const Value reply = ask(end,
            Value::record(
                { { "sign", 1 }, { "rank", 50 }, { "my_info", units }, { "target_team_index", 1 } }))["data"];
        EXPECT_GT(reply["syn_data"][gain].toInt(), 0);
    }
}

// What a screen reckons by itself or tells beforehand, against what then comes.
TEST_F(StandinServer, keepsWhatTheClientPromises)
{
    enterGrown();
    const Value team
        = Value::list({ Value::list({ "A900", "A001", "A002" }), Value::list({ "A003", "A004" }) });
    // A mine takes three teams; the last one is left out here.
    const Value teams = Value::list({ team, Value::list({ Value::list({ "A005" }), Value::list() }), {} });
    // Stage 2 of B01, whose elite row is C1003. The sweep cases below promise from that row and
    // pay by this request.
    const Value stage = Value::record({ { "bid", "B01" }, { "index", 2 }, { "type", 1 }, { "num", 1 } });
    const Value shop = Value::record({ { "type", "shop_normal" } });
    ModelPVE& pve = model<ModelPVE>();
    // Hands the changes to user as well, so that the next promise starts from what the server now
    // holds. Cases that must see a change before user has it call ask() instead.
    const auto get = [&](const char* method, const Value& params = Value::record()) {
        const Value data = ask(method, params)["data"];
        user.setData(data["syn_data"].copyValues());
        return data;
    };
    // Reads the energy that the level-up panel shows as the value before the change. A missing row
    // gives -1, which no energy equals, so the case fails instead of passing by chance.
    const auto energyRow = [] {
        for (const PanelRoleLvUp::Change& row : PanelRoleLvUp::changes())
            if (row.label == 20788)
                return row.before;
        return -1.0;
    };
    // Adds up both rows of a team, the front and the reserve, with the client's own reckoning of
    // each unit that the server described.
    const auto powerOfUnits = [](const Value& rows) {
        int power = 0;
        for (const Value& row : rows.items())
            for (const Value& unit : row.items())
                power += make<WarriorData>(unit)->power();
        return power;
    };
    // MineYield::of() is given only the teams and takes the mine from this model, so it has to be
    // the one that the request below names.
    model<ModelGraveOre>().currentId = "120";
    model<ModelDragon>(), model<ModelHorcrux>(), model<ModelGodMain>(); // They add to the power.

    // Filled by a promise and read by the payment of the same case, so both must outlive the two
    // calls.
    Value reply;
    String goods;
    // The cases share one player and build on each other: the elite type, the level-up and the VIP
    // level stay for those that follow. Moving a case can change its result.
    const struct {
        const char* what;
        std::function<double()> promised, paid; // Asked in this order.
    } cases[] {
        { "a mine's gold", [&] { return MineYield::of(teams).gold; },
            [&] {
                const Value asked = Value::record({ { "type", "120" }, { "teams", teams } });
                return get("user.grave_hang", asked)["grave"]["output"]["gold"].toNumber();
            } },
        { "an arena team's power",
            [&] {
                get("user.pvp_change_team", Value::record({ { "myteam", team } }));
                // At place 1 the player himself is the first row of the ranking, so the power read
                // there is that of the team just set.
                server.withPlayer([](Player& player) { player.record().set("current_rank", 1); });
                return StageRules::sumPower(team);
            },
            [&] { return get("user.get_rank_list")["rank_list"][0]["power"].toNumber(); } },
        { "a rival's power",
            [&] {
                // The rival is kept, and his power is read from the same reply. A second request
                // could offer other rivals.
                reply = get("user.get_pk_list")["pk_ranks"][0];
                return powerOfUnits(reply["team"]);
            },
            [&] { return reply["power"].toNumber(); } },
        { "an elite sweep's gold",
            [&] {
                // scaledIfElite() is not told the kind of stage, so it is set on the model. It
                // stays for the bottles in the next case.
                pve.type = ModelPVE::ADVANCED;
                const Value row = game.cfg_Combat["C1003"];
                // The payment returns all the gold that user then has, so the promise adds the
                // gain to the gold from before.
                return user.gold + StageRules::scaledIfElite(row["gold"], StageRules::Elite::Gold);
            },
            [&] {
                get("user.combat_sweep", stage);
                return user.gold;
            } },
        { "an elite sweep's bottles of experience",
            [&] {
                // A sweep hands out the heroes' experience as bottles, so the stage's amount is
                // divided by what one bottle holds.
                const Value exp = game.cfg_Combat["C1003"]["avatar_exp"];
                return StageRules::scaledIfElite(exp, StageRules::Elite::Exp)
                    / game.cfg_Consumables["I4001"]["effect"][1].toInt();
            },
            [&] { return get("user.combat_sweep", stage)["exp_items"]["I4001"].toInt(); } },
        { "the price of a piece of equipment",
            [&] { return user.gold + EquipData::getConfig("EQ1201")->gold; },
            [&] {
                server.withPlayer([](Player& player) { player.gain("EQ1201", 1); });
                get("user.item_sell", Value::record({ { "items", Value::record({ { "EQ1201", 1 } }) } }));
                return user.gold;
            } },
        { "the energy before a level-up", [&] { return user.getEnergy(); },
            [&] {
                // The gain happens inside the server and user hears of it only through a reply.
                // The request that follows is there to bring it, and the panel must still know the
                // energy from before.
                server.withPlayer([&](Player& player) { player.gain("exp", user.getExpMax()); });
                get("user.thief_gift");
                return energyRow();
            } },
        { "skill points of a level-up",
            [&] {
                // Uses the level that the case before has gained. One point is taken off, because
                // the request that reads the server's count also spends one.
                user.setSkillPointsMax(1);
                return user.getSkillPoints() - 1;
            },
            [&] {
                const Value skill = Value::record({ { "aid", "A900" }, { "index", 0 } });
                return get("user.skill_point_use", skill)["skill_point_add"]["n"].toNumber();
            } },
        { "a skill point that its countdown has brought", [&] { return 1; },
            [&] {
                server.withPlayer([](Player& player) {
                    const double period = player.constant("skill_point")["add_interval"].toNumber() * 60'000;
                    // The countdown still has 1.5 seconds to go, and the server has to grant the
                    // point already. It starts from 0, gains 1 and spends 1, so n is 0, and the 1
                    // added below gives the promised 1.
                    player.attrs().set("skill_point_add",
                        Value::record({ { "n", 0 }, { "t", Value::date(Clock::now() - period + 1500) } }));
                });
                const Value skill = Value::record({ { "aid", "A900" }, { "index", 0 } });
                return get("user.skill_point_use", skill)["skill_point_add"]["n"].toInt() + 1;
            } },
        { "a hero among the rewards", [] { return 1; },
            [&] {
                // The changes are not handed to user: getRewards() has to judge them while user
                // does not own the hero yet.
                const Value delta
                    = ask("user.amass_login_reward", Value::record({ { "gift_id", 3 } }))["data"]["syn_data"];
                int heroes = 0;
                // Counts instead of searching, so a hero who is listed twice fails as well.
                for (const Value& reward : user.getRewards(delta).items())
                    heroes += reward["id"] == "A016";
                return heroes;
            } },
        { "the arena's marks of the night",
            [&] {
                pve.pvpConfig = game.cfg_SystemSimple["pvp_config"];
                return pve.getRankGiftMark(7);
            },
            [&] {
                Value mail;
                server.withPlayer([&](Player& player) {
                    player.record().set("current_rank", 7);
                    // Turns the day for each feature directly, without moving the clock, so the
                    // times that other cases depend on stay as they are.
                    Feature::changeAll(player, &Feature::Share::newDay);
                    for (const auto& [id, sent] : player.notes["mail"].entries())
                        mail = sent["title"] == "擂台的彩头" ? sent : mail;
                });
                // If no such mail came, this is 0 and the case fails, as place 7 has marks to its
                // name.
                return mail["gift_dict"]["mark"].toNumber(0);
            } },
        { "the tower's resets of the sixth VIP level",
            [&] {
                user.vip_Lv = 6;
                return user.getHellResetCount();
            },
            [&] {
                server.withPlayer([](Player& player) { player.record().set("vip_lv", 6); });
                int resets = 0;
                // Resets until the server refuses, for which ask() gives none. The number that
                // were granted is the limit.
                while (!ask("user.hell_reset").isNone())
                    ++resets;
                return resets;
            } },
        { "new goods at the hour that a shop names",
            [&] {
                // The goods are kept as text, so one comparison covers kinds, prices and order.
                // The 1 stands for the true that the payment has to give.
                goods = writeJson(get("user.shop_info", shop)["items"]);
                return 1;
            },
            [&] {
                const double hour = Clock::now() + 1000 * user.getShopRefreshTimeNext("shop_normal");
                // The remaining time comes in whole seconds and so carries the present
                // milliseconds along: 10:00:00.400 plus 7200 seconds is 12:00:00.400. Cutting to
                // the minute gives 12:00:00.000, and 200 milliseconds more lie just past the hour.
                Clock::setNow(std::floor(hour / 60'000) * 60'000 + 200);
                const String renewed = writeJson(get("user.shop_info", shop)["items"]);
                Clock::advance(300); // Within the same second they stay.
                return renewed != goods && writeJson(get("user.shop_info", shop)["items"]) == renewed;
            } },
    };
    for (const auto& [what, promised, paid] : cases) {
        // The promise is kept in a variable because paid() changes user. As two arguments of one
        // check they could run in either order.
        const double expected = promised();
        EXPECT_EQ(paid(), expected) << what;
    }
}

// Each refusal has to end the call without success and show the player the text that the client's
// table holds under its number.
TEST_F(StandinServer, refusesAsAServerDoes)
{
    enter();
    // A new role meets the other refusals by itself. These two values prepare those about energy
    // and the arena.
    server.withPlayer([](Player& player) {
        player.attrs().set("energy_extra", 380);
        player.attrs().set("pvp_count", 5);
    });
    const struct {
        const char* method;
        Value params;
        int text;
    } cases[] = {
        { "user.shop_buy", Value::record({ { "type", "shop_box" }, { "index", 0 } }), 20748 },
        { "user.item_sell", Value::record({ { "items", Value::record({ { "I4103", 1 } }) } }), 20255 },
        { "user.combat_star_reward", Value::record({ { "type", 0 }, { "bid", "B01" } }), 20894 },
        { "user.combat_advanced_buy", Value::record({ { "bid", "B01" }, { "index", 2 } }), 20572 },
        { "user.energy_buy", {}, 20284 },
        { "user.reset_pvp_time", {}, 10059 },
        { "user.buy_pvp_count", {}, 30083 },
    };
    for (const auto& [method, params, text] : cases) {
        EXPECT_TRUE(ask(method, params).isNone()) << method;
        // No case closes its alert, so the newest one has to be at the front for the next
        // comparison to hold.
        EXPECT_EQ(ViewManager::instance().alerts().front().content, game.returnMsg[text].toText()) << method;
    }
    // A name that poses as official support is refused.
    EXPECT_TRUE(ask("user.change_name", Value::record({ { "name", "官方客服" } })).isNone());
    // The server does not know this session, and the client has to answer by asking for a new
    // login. The fixture's destructor clears the flag again.
    user.sessionid = "of an earlier run";
    ask("user.syn_red_point");
    EXPECT_TRUE(game.isLoginSDK);
}

// A payment only records the purchase; user.get_coin or the next login then credits it, whichever
// comes first, and never a second time.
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

    ask("user.local_pay_test", Value::record({ { "pid", "p1" } }));
    // A date long past, written only so that there is one to disappear when the VIP level rises
    // below.
    server.withPlayer([](Player& player) { player.attrs()["shop"]["shop_dog"].set("st", Value::date(1)); });
    // No user.get_coin follows the second payment, so coins beyond the first 600 can only have
    // come with this login.
    const Value login = ask("user.login", Value::record({ { "session_key", "lin" } }))["data"];
    EXPECT_GT(login["coin"].toInt(), coins + 600) << "Paid, and never fetched.";
    server.withPlayer([](Player& player) { player.gain("vip_lv", 8); });
    EXPECT_TRUE(ask("user.get_coin")["data"]["shop"]["shop_dog"]["st"].isNone()) << "He stays for good.";
}

// Opening the arena, which sends the team, has to repeat the last offer. A request without a team
// asks for new rivals.
TEST_F(StandinServer, theArenaOffersTheSameRivalsUntilOthersAreWanted)
{
    enterGrown();
    const auto offered
        = [&](const Value& params) { return writeJson(ask("user.get_pk_list", params)["data"]["pk_ranks"]); };
    const Value opening = Value::record({ { "myteam", Value::list({ Value::list({ "A900" }), {} }) } });
    // Place 1 is the edge case, with nobody above from whom rivals could be taken.
    for (const int rank : { 38, 1 }) {
        server.withPlayer([&](Player& player) {
            player.record().set("current_rank", rank);
            // Without this the second round would still be offered the rivals kept for place 38.
            player.notes.erase("rivals");
        });
        const String before = offered(opening);
        EXPECT_EQ(offered(opening), before);
        EXPECT_NE(offered(Value::record()), before);
    }
}

TEST_F(StandinServer, theFirstDefenceIsTheWholeCampaignTeam)
{
    enterGrown();
    // Forgets the defence that a grown player may have, so that the server has to choose a first
    // one.
    server.withPlayer([](Player& player) { player.attrs().erase("pvp_team"); });
    const Value team = Value::list({ Value::list({ "A900", "A001" }), Value::list({ "A002" }) });
    // Starting the battle is enough to make this the campaign team; it is never ended.
    ask("user.pk_combat_main_init", Value::record({ { "bid", "B01" }, { "index", 0 }, { "myteam", team } }));
    const Value leader = Value::list({ Value::list({ "A900" }), Value::list() });
    // The request names the leader alone, yet the defence has three heroes: two from the front and
    // one from the reserve.
    const Value reply = ask("user.get_pk_list", Value::record({ { "myteam", leader } }))["data"];
    EXPECT_EQ(reply["my_team"][0].size(), 3);
}

TEST_F(StandinServer, aRedrawnCardIsAnotherOne)
{
    enterGrown();
    Value before = ask("user.universe_use")["data"]["universe"][2][0];
    // One lucky draw proves little, so forty follow each other. Each is compared with the card
    // just before it; older ones may come back.
    for (int redraw = 0; redraw < 40; ++redraw) {
        const Value card
            = ask("user.universe_use_one", Value::record({ { "_index", 0 } }))["data"]["universe"][2][0];
        EXPECT_NE(card.keys(), before.keys());
        before = card;
    }
}

TEST_F(StandinServer, theSameOwnerOfAMineHasTheSameFace)
{
    enterGrown();
    // Gathers the portraits seen under each name. A set keeps one copy of each, so an owner who
    // changes his face between searches ends with more than one.
    std::map<String, std::set<String>> faces;
    for (int search = 0; search < 10; ++search) {
        const Value target = ask("user.grave_search")["data"]["grave_battle"];
        faces[target["name"].toText()].insert(target["portrait"].toText());
    }
    for (const auto& [name, seen] : faces)
        EXPECT_EQ(seen.size(), 1U) << name;
}

// Puts the turn of the day between the start of a mine and its collection. The payment must keep
// the rate from the start, and a mine begun on the new day must get the same rate again.
TEST_F(StandinServer, aMineCountsForTheDayOnWhichItWasBegun)
{
    enterGrown();
    const Value teams = Value::list({ Value::list({ Value::list({ "A900" }), Value::list() }), {}, {} });
    const auto output = [&] {
        const Value asked = Value::record({ { "type", "480" }, { "teams", teams } });
        return ask("user.grave_hang", asked)["data"]["grave"]["output"]["gold"].toInt();
    };
    const int doubled = output();
    server.withPlayer([](Player& player) {
        // Just short of the 8 hours after which the mine is collected below, so a raid can still
        // have happened. The emptied reports make sure that the one counted next is new.
        player.attrs()["grave"].set("t", Value::date(Clock::now() - 7.9 * 3'600'000));
        player.notes.set("grave_reports", Value::list());
    });
    const Value reports = ask("user.syn_red_point")["data"]["grave_report"];
    // Stops the test here, since the loss is read from the first report below.
    ASSERT_EQ(reports.size(), 1) << "Nobody has opened the mine.";
    server.withPlayer([](Player& player) {
        // Now the 8 hours are full, and the day turns before the player collects.
        player.attrs()["grave"].set("t", Value::date(Clock::now() - 8 * 3'600'000));
        Feature::changeAll(player, &Feature::Share::newDay);
    });
    const int gold = user.gold;
    user.setData(ask("user.grave_hang_over")["data"]["syn_data"]);
    // What arrives is the output named at the start less what the raid took. A rate judged at
    // collection would give another sum.
    EXPECT_EQ(user.gold - gold, doubled - reports[0]["defence_show_fail"]["gold"].toInt());
    EXPECT_EQ(output(), doubled);
}

TEST_F(StandinServer, offersChangedFilesWithTheirDigests)
{
    // Nothing is published yet, so the reply offers no files and repeats the client's version.
    const Value nothing = ask("sys.get_update_config", Value::record({ { "v", "1.4.0" } }))["data"];
    EXPECT_TRUE(nothing["cfg"].isNone());
    EXPECT_EQ(nothing["v"], "1.4.0");

    const auto folder = Files::folder(FileRoot::Storage) / "update";
    std::filesystem::create_directories(folder / "assets" / "config");
    std::ofstream(folder / "assets" / "config" / "new.json") << "[1]";
    server.publish(folder);
    const Value changed = ask("sys.get_update_config", Value::record({ { "v", "1.4.0" } }))["data"];
    // Files are listed by their path below the published folder. The third field of an entry is
    // the digest of the content.
    const Value entry = changed["cfg"]["assets/config/new.json"];
    ASSERT_EQ(changed["cfg"].size(), 1);
    EXPECT_EQ(entry[2], sha256("[1]"));

    Bytes body;
    // The address is joined without a separator, so it has to end in a slash. The reply arrives
    // only while answers() runs, and body has to live until then.
    httpGet(changed["client_cfg"]["cnd_url"].toText() + "assets/config/new.json",
        [&](HttpReply& reply) { body = reply.body; });
    answers();
    EXPECT_EQ(sha256(body), entry[2].toText());
    // A client that names the version it was just given is up to date and gets no files.
    EXPECT_TRUE(
        ask("sys.get_update_config", Value::record({ { "v", changed["v"] } }))["data"]["cfg"].isNone());
}

// Writes the ledger with one player and reads it with another, as after a restart.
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
        // The role belongs to the zone just left. Saving from another zone shows that leaving does
        // not lose it.
        player.enter("lin", "1-02");
        player.ledger.save();
    }
    // The password must not stand in the file as text, yet the checks below can still tell the
    // right one from a wrong one.
    EXPECT_THAT(String(textOf(readWholeFile(file).value())), testing::Not(testing::HasSubstr("lamp21")));
    Player player(World::sample().tables());
    player.ledger.keepIn(file);
    EXPECT_TRUE(player.ledger.isPassword("lin", "lamp21"));
    EXPECT_FALSE(player.ledger.isPassword("lin", "lamp22"));
    player.enter("lin", "1-01");
    EXPECT_EQ(player.record()["name"], "阿灯");
    EXPECT_EQ(player.attrs()["energy_buy"], 2);
    // A full day later the daily count starts from 0 again, also for a role that came from the
    // file.
    Clock::advance(24 * 3'600'000);
    player.checkDay();
    EXPECT_EQ(player.attrs()["energy_buy"], 0);
    player.enter("lin", "1-02");
    EXPECT_EQ(player.record()["name"], "");
}

// The day of the game turns at five in the morning, not at midnight.
TEST(StandinDay, turnsAtTheHourThatTheRulesName)
{
    TestApp app;
    Clock::setNow(Clock::instant({ 2026, 1, 31, 23, 0, 0, 0, 0 }));
    Player player(World::sample().tables());
    player.begin("lin", "1-01");
    player.attrs().set("energy_buy", 2);
    // From 23:00 on 31 January, 359 minutes lead to 04:59 on 1 February: the purchases stay, and
    // the month is still 1. One minute more makes it 05:00, which clears them and turns the month
    // to 2.
    for (const auto& [minutes, bought, month] : { std::tuple(359, 2, 1), std::tuple(1, 0, 2) }) {
        Clock::advance(minutes * 60'000);
        player.checkDay();
        EXPECT_EQ(player.attrs()["energy_buy"], bought);
        EXPECT_EQ(player.attrs()["check_in"]["m"], month);
    }
}

// One checkDay() after three days away has to catch up on each night and close the events that
// ended meanwhile, with what was left unclaimed sent by mail.
TEST(StandinDay, paysForWhatHasEndedMeanwhile)
{
    TestApp app;
    Clock::setNow(Clock::instant({ 2026, 1, 30, 12, 0, 0, 0, 0 }));
    Player player(World::sample().tables());
    player.grow();
    const Value map = player.tables()["ploy_system_simple"]["chess"]["map"];
    // The last field of the board, so its end is reached but not yet rewarded.
    player.attrs()["chess"].set("i", map.size() - 1);
    // Marks the box at 500 as already claimed, so the mail must leave out what it holds.
    player.attrs()["consume_cost"]["r"].push(500);
    Clock::advance(3 * 24 * 3'600'000.0);
    player.checkDay();
    // Keeps equal titles apart, since the number of mails matters as much as their kind.
    std::multiset<String> titles;
    Value boxes;
    for (const auto& [id, mail] : player.notes["mail"].entries()) {
        titles.insert(mail["title"].toText());
        if (mail["title"] == "阔气榜的宝箱")
            boxes = mail["gift_dict"];
    }
    EXPECT_EQ(titles.count("擂台的彩头"), 3U) << "One for each night.";
    EXPECT_EQ(titles.count("阔气榜的谢礼"), 1U);
    EXPECT_EQ(boxes["I4003"], 5);
    EXPECT_FALSE(boxes.has("I4201")) << "That box was open.";
    EXPECT_EQ(titles.count("走街棋的终点"), 1U);
    // Both events have begun afresh, so the next round does not start with the old one's progress.
    EXPECT_EQ(player.attrs()["consume_cost"]["n"], 0);
    EXPECT_EQ(player.attrs()["chess"]["i"].toInt(), 0);
}

// An account keeps its id within a ledger, and no other account gets the same one.
TEST(StandinLedger, givesNoIdTwice)
{
    TestApp app;
    Ledger ledger;
    const String first = ledger.uid("lin");
    EXPECT_NE(ledger.uid("mei"), first);
    EXPECT_EQ(ledger.uid("lin"), first);
    Clock::advance(60'000);
    // A new ledger knows nothing of the first. It still must not hand out the id that the lost one
    // gave.
    EXPECT_NE(Ledger().uid("lin"), first) << "Its file was deleted.";
}

// A file that cannot be read is renamed before anything is saved, so the save does not overwrite
// what might still be recovered.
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

// Compares both ways: a drop that the card does not list fails, and so does a listed item that
// never drops. Forty starts of each stage have to be enough for the rarest one.
TEST(StandinPlayer, aStageDropsWhatItsCardLists)
{
    constexpr int kBattles = 40;
    TestApp app;
    Player player(World::sample().tables());
    player.grow();
    // A frontier far beyond the stages in the table opens them all, in both modes.
    for (const char* frontier : { "combat", "combat_advanced" })
        player.attrs().set(frontier, Value::list({ "B99", 0 }));
    for (const auto& [chapter, row] : player.tables()["battle"].entries())
        for (const auto& [index, id] : row["combat"].entries())
            for (const bool isElite : { false, true }) {
                // Only stages whose id begins with C1 have an elite form.
                if (isElite && !id.textView().starts_with("C1"))
                    continue;
                const Value stage = player.tables()["combat"][id];
                std::set<String> listed, dropped;
                for (const Value& item : stage["show_reward"].items())
                    listed.insert(item.toText());
                // An elite stage drops its own rewards on top of the shown ones. Each entry begins
                // with a record whose first key is the item.
                const Value more = isElite ? stage["advanced_reward"] : Value();
                for (const Value& entry : more.items())
                    listed.insert(entry[0].keys().front());
                // The server's handler is called directly. The start already draws the rewards, so
                // no battle needs an end.
                const auto start
                    = Feature::find(isElite ? "user.pk_combat_advanced_init" : "user.pk_combat_main_init");
                for (int battle = 0; battle < kBattles; ++battle)
                    for (const String& item :
                        start(player, Value::record({ { "bid", chapter }, { "index", index } }))["rewards"]
                            .keys())
                        dropped.insert(item);
                EXPECT_EQ(dropped, listed) << id.toText() << (isElite ? " elite" : "");
            }
}

// Energy may be gained beyond its usual limit, while experience stops at the end of the last
// level.
TEST(StandinPlayer, gainsNothingInVainAndNoMoreThanTheLastLevelHolds)
{
    TestApp app;
    Player player(World::sample().tables());
    const int energy = player.energy();
    player.gain("energy", 1000);
    EXPECT_EQ(player.energy(), energy + 1000);
    player.gain("exp", 100'000'000);
    // Taken once the last level is full, so that one more point has to change nothing.
    const Value full = player.record()["exp"];
    player.gain("exp", 1);
    EXPECT_EQ(player.lv(), player.constant("exp_config")[3]);
    EXPECT_EQ(player.record()["exp"], full);
}

// The gold could be paid, the coins could not. attempt() has to give the gold back, pass the
// refusal on and leave no change to report to the client.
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
