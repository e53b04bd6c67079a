/*
 * Draws heroes and items on the summon screen and checks what is shown, what is paid and what the
 * client holds afterwards. A test enters with a prepared player, then either taps a draw, which
 * goes to the test server, or feeds a ready answer to the screen with answerWith. watchAll leads
 * through the heroes to the final buttons. After real draws, expectAsTheServerHasIt compares
 * userModel() with the server's player, so a change made in mid-game has to reach both sides.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/SkeletonManager.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_DisplayAndParticle.h"
#include "game/view/control/C_ScrollContainer.h"
#include "game/view/control/C_Star.h"
#include "game/view/control/ItemReward.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/openaward/ItemOpenAward.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "platform/app/Clock.h"
#include "platform/ui/ScrollContainer.h"
#include "platform/value/Json.h"
#include "tests/journeys/Glances.h"
#include "tests/journeys/Journey.h"

namespace {

// Ids of texts, so that the tests find labels without repeating their wording.
constexpr int kPrompt = 21535, kOwned = 20148, kAgainOne = 21534, kAgainTen = 21533;
constexpr int kDrawn = 20893, kLost = 20339, kFree = 20032;
const char* const kReveal = "panelGetReward";
const char* const kHeroShow = "PanelOpenAwardAvatar";

class SummonJourney : public Journey {
protected:
    // The change is applied while the player is set up. Once the game runs, a test has to alter
    // client and server itself, as theNextDrawShowsThatItIsFree does.
    void enter(const std::function<void(Player&)>& change = {})
    {
        startGrown(change);
        open("PanelOpenAward");
    }
    void scrollToEnd()
    {
        // Takes the last container found, so the screen must already be open; the step lets the
        // new position take effect.
        ScrollContainer& scroll = app.findAll<C_ScrollContainer>().back()->scroll();
        scroll.setScrollY(scroll.maxScrollY());
        app.step();
    }
    void dismissHero()
    {
        ASSERT_TRUE(waitFor(kPrompt));
        app.run(0.7);
        app.tap({ 320, 400 });
    }
    // Up to the buttons.
    void watchAll()
    {
        // The confirm text marks the end of the reveal, as it comes with the buttons.
        const auto isOver = [this] { return app.findText(text(kConfirm)) != nullptr; };
        // Each pass ends at the buttons or at the next hero, who is then dismissed. A failed
        // ASSERT in dismissHero leaves only that method, so HasFailure is what ends the loop then;
        // a timeout of runUntil ends it as well.
        while (app.runUntil([&] { return isOver() || isOpen(kHeroShow); }) && !isOver() && !HasFailure())
            dismissHero();
        ASSERT_TRUE(isOver());
        // As who taps one hero after the other away.
        EXPECT_TRUE(app.tapText(text(kAgainTen)) || app.tapText(text(kAgainOne)));
        // The tap above comes as soon as the buttons show and must buy nothing:
        // tenDrawsBringANewHero calls this twice and still counts just its own two requests.
        app.run(1);
    }
    // Runs the game after each picture, so 6 pictures at 0.07 s cover 0.42 s.
    void film(std::string_view name, int pictures, double seconds)
    {
        for (int i = 0; i < pictures; ++i) {
            see(name);
            app.run(seconds);
        }
    }
    void expectAsTheServerHasIt()
    {
        server.withPlayer([](Player& player) {
            EXPECT_EQ(userModel().gold, player.count("gold"));
            EXPECT_EQ(userModel().coin, player.count("coin"));
            // Items are compared for each id in the server's bag, heroes by their ids alone and in
            // any order.
            for (const auto& [id, count] : player.record()["bag"].entries())
                EXPECT_EQ(userModel().getItemCountById(id.toText()), count.toInt()) << id.toText();
            EXPECT_THAT(userModel().avatars.keys(),
                testing::UnorderedElementsAreArray(player.record()["avatars"].keys()));
        });
    }
    // Hands the answer to the open panel's command as if the server had sent it. The server's own
    // player learns nothing of it, so tests that use this check userModel() directly instead of
    // calling expectAsTheServerHasIt. The panel must be open and the JSON valid.
    void answerWith(const char* json)
    {
        ViewManager::instance()
            .checkExisit("PanelOpenAward")
            ->command()
            ->serverDispatch("open_ten", readJson(json).value());
    }
    // Gives each reward as id and count, such as "A022x1", in the order in which the cells are
    // found.
    std::vector<String> cards() const
    {
        std::vector<String> shown;
        for (const auto& cell : app.findAll<ItemReward>())
            shown.push_back(cell->data()["id"].toText() + "x" + cell->data()["count"].toText());
        return shown;
    }
};

TEST_F(SummonJourney, tenDrawsBringANewHero)
{
    enter([](Player& player) {
        // These four are taken away so that there are heroes left to win; the test expects the
        // number of heroes to grow.
        for (const char* hero : { "A006", "A008", "A010", "A013" })
            player.record()["avatars"].erase(hero);
    });
    see("summon");
    std::vector<String> kinds;
    for (const auto& card : app.findAll<ItemOpenAward>())
        kinds.push_back(card->kind());
    EXPECT_THAT(kinds, testing::ElementsAre("w1", "w3", "w2", "w4"));
    EXPECT_THAT(textsOn(app, "PanelOpenAward"), testing::IsSupersetOf({ "1 ", "10 " })) << "The tokens.";

    const int heroes = userModel().avatars.size();
    ASSERT_TRUE(app.tapName("w3_ten"));
    ASSERT_TRUE(app.runUntil([this] { return isOpen(kHeroShow); }));
    // Stars count only if they lie inside this display and have children, so an empty row does not
    // pass.
    const auto sky = app.findAll<C_DisplayAndParticle>().at(0);
    EXPECT_TRUE(std::ranges::any_of(app.findAll<C_Star>(),
        [&](const auto& stars) { return sky->contains(*stars) && stars->childCount() > 0; }));
    app.tap({ 5, 5 }); // Beside it, as it still grows.
    app.run(0.25);
    app.tap({ 320, 400 });
    EXPECT_TRUE(isOpen(kHeroShow)) << "Nothing skips the show.";
    film("hero", 11, 0.2);
    dismissHero();
    app.run(0.3);
    film("cards", 6, 0.07);
    watchAll();
    see("ten");
    EXPECT_EQ(cards().size(), 10U);
    EXPECT_GT(userModel().avatars.size(), heroes);
    expectAsTheServerHasIt();

    EXPECT_THAT(textsOn(app, kReveal), testing::Contains("10 "));
    tap(kAgainTen);
    watchAll();
    EXPECT_EQ(cards().size(), 10U);
    // Ten draws cost 10 of these. One such draw leaves 15, as aDrawWhoseAnswerIsLostIsPaidOnce
    // shows, so the second leaves 5.
    EXPECT_EQ(userModel().getItemCountById("I4201"), 5);
    expectAsTheServerHasIt();
    tap(kConfirm);
    EXPECT_FALSE(isOpen(kReveal));
    tapName("w3_one"); // The second tap of a double one.
    EXPECT_EQ(server.received("user.wager").size(), 2U);
    tapName("back");
    EXPECT_FALSE(isOpen("PanelOpenAward"));
}

TEST_F(SummonJourney, aFreeDrawAndOneOfTheCycle)
{
    enter();
    // Two draws follow, of which the first is free: gold stays as it is, then falls by 3000.
    const int gold = userModel().gold;
    tapName("w1_one");
    watchAll();
    see("single");
    EXPECT_EQ(userModel().gold, gold);
    EXPECT_THAT(textsOn(app, kReveal), testing::Contains("3000"));
    tap(kAgainOne);
    watchAll();
    EXPECT_EQ(userModel().gold, gold - 3000);
    EXPECT_EQ(ModelOpenAward::usedCount("w1"), 1);
    tap(kConfirm);
    see("countdown");
    EXPECT_TRUE(app.findName("w1_ten")->visible());
    // The free draw returns after 600 s, and one more second takes the clock past that edge.
    for (int second = 0; second < 601; ++second)
        app.step(1);
    EXPECT_FALSE(app.findName("w1_ten")->visible()) << "The next free draw has come.";

    scrollToEnd();
    see("last kinds");
    const Value periods = gameModel().cfg_WagerCycle["w4"]["wager"];
    // Swapping the two periods in the client's table makes another one current. The first tap then
    // only shows its bonus, and the second one draws, which is request number three after the two
    // of w1.
    gameModel().cfg_WagerCycle["w4"].set("wager", Value::list({ periods[1], periods[0] }));
    tapName("w4_one");
    EXPECT_EQ(server.received("user.wager").size(), 2U) << "The new period's bonus shows first.";
    tapName("w4_one");
    watchAll();
    see("cycle");
    // Putting the periods back changes the current one again, so drawing again closes the reveal
    // and sends nothing: the count stays at three.
    gameModel().cfg_WagerCycle["w4"].set("wager", periods);
    tap(kAgainOne);
    EXPECT_FALSE(isOpen(kReveal));
    EXPECT_EQ(server.received("user.wager").size(), 3U);
    expectAsTheServerHasIt();
}

TEST_F(SummonJourney, theNextDrawShowsThatItIsFree)
{
    enter();
    // Lies 598.5 s in the past, so 1.5 s of the 600 s wait are left. The tap comes before that and
    // is paid, and the wait runs out while the cards are watched.
    const Value soon = Value::date(Clock::now() - 10 * 60'000 + 1500);
    userModel().attrs["wager_free_ts"].set("w1", soon);
    server.withPlayer([soon](Player& player) { player.attrs()["wager_free_ts"].set("w1", soon); });
    const int gold = userModel().gold;
    tapName("w1_one");
    watchAll();
    EXPECT_EQ(userModel().gold, gold - 3000);
    app.run(3);
    EXPECT_TRUE(showsText(app, text(kFree)));
}

TEST_F(SummonJourney, aKindWithoutALimitNamesItsPriceAfterItsFreeDraw)
{
    enter([](Player& player) { player.attrs()["wager_free_ts"].set("w2", Value::date(0)); });
    scrollToEnd();
    tapName("w2_one");
    watchAll();
    tap(kConfirm);
    EXPECT_EQ(ModelOpenAward::usedCount("w2"), 1);
    EXPECT_TRUE(app.findName("w2_ten")->visible());
    // An eight-hour countdown that has just begun would read 07:59 and some seconds; none may
    // stand there.
    EXPECT_THAT(app.dump(), testing::Not(testing::HasSubstr("07:59:")));
}

TEST_F(SummonJourney, aKindWithoutATimerNeverLooksFree)
{
    enter([](Player& player) { player.attrs()["wager_free_ts"].erase("w1"); });
    // Longer than the 600 s wait, so that a missing timer is not taken for one that has run out.
    for (int second = 0; second < 601; ++second)
        app.step(1);
    EXPECT_TRUE(app.findName("w1_ten")->visible());
    const int gold = userModel().gold;
    tapName("w1_one");
    watchAll();
    EXPECT_EQ(userModel().gold, gold - 3000);
}

TEST_F(SummonJourney, aKindForHigherVipsLeadsToTheRecharge)
{
    enter([](Player& player) { player.record().set("vip_lv", 1); });
    scrollToEnd();
    tapName("w4_one");
    // The player has level 1 and the message names 3, the level needed.
    EXPECT_EQ(alertText(), msg(30204, { 3 }));
    tap(kConfirm);
    EXPECT_TRUE(isOpen("PanelPay"));
    EXPECT_TRUE(server.received("user.wager").empty());
}

TEST_F(SummonJourney, aPlainCardDrawsTenAlsoOfAKindThatHasACycle)
{
    startGrown();
    // Both tables have to change before the panel opens, which is why this test does not use
    // enter().
    gameModel().cfg_WagerCycle.set("w3", gameModel().cfg_WagerCycle["w4"]);
    gameModel().cfg_WagerFestival.set("w3", Value::list()); // Keeps its card plain.
    open("PanelOpenAward");
    tapName("w3_ten");
    ASSERT_EQ(server.received("user.wager").size(), 1U);
    EXPECT_EQ(server.received("user.wager")[0]["params"]["times"], 10);
}

TEST_F(SummonJourney, theSecondCopyOfAHeroComesAsFragments)
{
    enter();
    const int heroes = userModel().task["avatar_num"][1].toInt();
    // A022 comes twice: the first copy is the hero, the second becomes 30 of I2022. syn_data holds
    // new totals, not gains, so coin ends at exactly 7.
    answerWith(R"({"params": {"wager_id": "w2", "times": 10}, "data": {
        "reward": [{"A022": 1}, {"A022": 1}, {"gold": 50}, {"I0034": 2}, {"I0020": 1}, {"I0010": 1}],
        "syn_data": {"coin": 7, "gold": 9, "soul": 3, "bag": {"I2022": 30, "I0034": 2},
            "avatars": {"A022": {"lv": 1, "star": 3}}}}})");
    ASSERT_TRUE(waitFor(kPrompt));
    EXPECT_FALSE(app.findText(text(kOwned)));
    dismissHero();
    ASSERT_TRUE(waitFor(kOwned));
    app.run(0.6);
    see("owned hero");
    watchAll();
    see("lights");
    EXPECT_THAT(
        cards(), testing::ElementsAre("A022x1", "I2022x30", "goldx50", "I0034x2", "I0020x1", "I0010x1"));
    const ModelUser& user = userModel();
    EXPECT_EQ(
        std::tuple(user.coin, user.gold, user.soul, user.getItemCountById("I2022")), std::tuple(7, 9, 3, 30));
    EXPECT_EQ(user.task["avatar_num"][1], heroes + 1) << "One more counts for the quest.";
}

TEST_F(SummonJourney, aHeroAsBonusIsShownBeforeWhatWasDrawn)
{
    enter();
    answerWith(R"({"params": {"wager_id": "w4", "times": 1}, "data": {
        "wager_cycle_reward": {"A022": 1}, "reward": [{"I0034": 2}],
        "syn_data": {"bag": {"I0034": 2}, "avatars": {"A022": {"lv": 1, "star": 3}}}}})");
    ASSERT_TRUE(waitFor(kPrompt));
    EXPECT_FALSE(app.findText(text(kDrawn)));
    see("hero");
    watchAll();
    EXPECT_TRUE(app.findText(text(kDrawn)));
    // Only the bonus has a card here; the drawn I0034 has none.
    EXPECT_THAT(cards(), testing::ElementsAre("A022x1"));
    see("bonus");
    tap(kConfirm);
    EXPECT_FALSE(isOpen(kReveal) || isOpen(kHeroShow));
}

TEST_F(SummonJourney, aDrawWhoseAnswerIsLostIsPaidOnce)
{
    enter();
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.wager" });
    tapName("w3_ten");
    // The answer is held back, so the seconds pass until the client reports the loss. Confirming
    // sends the request again: the server receives two, yet 15 tokens are left, as after a single
    // draw.
    for (int second = 0; second < 60 && !app.findText(text(kLost)); ++second)
        app.step(1);
    app.run(0.5);
    tap(kConfirm);
    server.http().releaseAnswers();
    watchAll();
    EXPECT_EQ(server.received("user.wager").size(), 2U);
    EXPECT_EQ(userModel().getItemCountById("I4201"), 15);
    expectAsTheServerHasIt();
}

TEST_F(SummonJourney, aScreenThatGoesWhileHeroesLoadLeavesTheDrawCredited)
{
    enter();
    // Without its skeleton the hero has to load first, which keeps the reveal waiting long enough
    // to close the screen under it.
    SkeletonManager::instance().clear("A019");
    answerWith(R"({"params": {"wager_id": "w2", "times": 1}, "data": {"reward": [{"A019": 1}],
        "syn_data": {"coin": 7, "avatars": {"A019": {"lv": 1, "star": 3}}}}})");
    ASSERT_THAT(gameModel().waiting, testing::ElementsAre("panel_openreward_wait"));
    closePanel("PanelOpenAward");
    app.run(1);
    EXPECT_FALSE(isOpen(kReveal));
    EXPECT_THAT(gameModel().waiting, testing::IsEmpty());
    EXPECT_EQ(userModel().coin, 7);
    EXPECT_TRUE(userModel().avatars.has("A019"));
}

TEST_F(SummonJourney, aDrawIsCreditedHoweverItsScreensEnd)
{
    enter();
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.wager" });
    tapName("w3_ten");
    // The request is under way when its screen goes, so the answer finds no panel and must be
    // credited all the same.
    closePanel("PanelOpenAward");
    server.http().releaseAnswers();
    app.run(1);
    EXPECT_FALSE(isOpen(kReveal));
    EXPECT_THAT(gameModel().waiting, testing::IsEmpty());
    expectAsTheServerHasIt();

    // Another screen takes the place of the reveal at its first card, and goes again.
    open("PanelOpenAward");
    ASSERT_TRUE(app.tapName("w3_ten"));
    ASSERT_TRUE(app.runUntil([this] { return isOpen(kReveal); }));
    open("PanelBingoRank");
    expectAsTheServerHasIt();
    closePanel("PanelBingoRank");
    app.run(1);
    EXPECT_TRUE(isOpen("PanelOpenAward"));
    EXPECT_FALSE(isOpen(kReveal));
    tapName("back");
    EXPECT_FALSE(ViewManager::instance().checkScene());
    expectAsTheServerHasIt();
}

TEST_F(SummonJourney, theFirstDrawsBringTheHeroesOfTheTutorial)
{
    enter([](Player& player) {
        // With no first draw on record and without A001, the next draw of w1 has to bring that
        // hero.
        player.attrs().set("wager_had_first", Value::record());
        player.record()["avatars"].erase("A001");
    });
    // The countdown starts from 30 minutes, so this waits for the text of 1798 s, two seconds into
    // it.
    EXPECT_TRUE(waitFor(ItemOpenAward::get_freeTime(30 * 60 - 2))) << "The second kind waits.";
    tapName("w1_one");
    watchAll();
    EXPECT_THAT(cards(), testing::ElementsAre("A001x1"));
}

}
