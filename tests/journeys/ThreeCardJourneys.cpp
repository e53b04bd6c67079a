/*
 * Plays the three-card game in PanelBingo: dealing, redrawing, collecting and ranking, with what
 * each costs or asks. A test writes the player's "universe" list to the server before the panel
 * opens; its third entry is the hand. Cards are tapped by their index from 0 to 2, and results are
 * read from ModelBingo, userModel() and the requests that the server received. Held-back answers
 * and answers handed straight to the panel produce the moments that normal play rarely hits.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/bingo/ModelBingo.h"
#include "platform/value/Json.h"
#include "tests/journeys/Glances.h"
#include "tests/journeys/Journey.h"

namespace {

constexpr int kCancel = 20060, kPlay = 20857, kCollect = 21521, kRanking = 20853;
constexpr int kNoHand = 20872, kTreasureQuestion = 20867, kMatchQuestion = 20889;

class ThreeCardJourney : public Journey {
protected:
    // The state must be valid JSON, such as "[0, 0, [], 0]" for a player without a hand.
    void enter(const char* state)
    {
        startGrown([state](Player& player) { player.attrs().set("universe", readJson(state).value()); });
        open("PanelBingo");
    }
    // Below its item, which would describe itself.
    void tapCard(int index)
    {
        const auto foot = [&](int card) {
            return app.findName(std::to_string(card))->toGlobal({ 100, 270 });
        };
        app.drag(foot(index), foot(1)); // Wherever the finger lifts, the card counts that it pressed.
        app.run(1);
    }
    void redraw(int index)
    {
        tapCard(index);
        // The dealt cards are random, and good ones make the game ask first, so the question may
        // or may not be there.
        if (!alertText().empty())
            tap(kConfirm);
        app.run(1);
    }
};

TEST_F(ThreeCardJourney, aHandIsDealtRedrawnCollectedAndRanked)
{
    enter("[0, 0, [], 0]");
    see("table");
    tapCard(0);
    EXPECT_EQ(EffectManager::instance().lastText(), text(kNoHand));

    const int coins = userModel().coin;
    tap(kPlay);
    app.run(2);
    see("hand");
    redraw(0);
    EXPECT_EQ(userModel().coin, coins) << "The first redraw is free.";
    // One price per card, and the next redraw does cost 2 coins.
    EXPECT_GE(std::ranges::count(textsOn(app, "PanelBingo"), "2"), 3) << "What another card costs.";
    redraw(2);
    EXPECT_EQ(userModel().coin, coins - 2);
    see("redrawn");

    // A reference, so that later reads see the live score, while the plain int beside it keeps the
    // old one.
    const ModelBingo& bingo = model<ModelBingo>();
    const int score = bingo.score;
    tap(kCollect);
    app.run(0.5);
    see("collected");
    EXPECT_EQ(bingo.score, score) << "Until the reward window closes.";
    tap(kConfirm);
    EXPECT_GT(bingo.score, score);
    EXPECT_TRUE(ModelBingo::hand().isEmpty());

    // Another reward window does not bring that standing back.
    tap(kPlay);
    const int later = bingo.score;
    // Announced by hand while a new hand lies on the table: only the window of a collect may move
    // the score.
    announce(MainEvent::CLOSE_REWARD, Value::record());
    EXPECT_EQ(bingo.score, later);

    // A number that is unlikely to stand anywhere else, placed in the gift for the player's own
    // rank.
    ModelBingo::getRankGift(bingo.rank).set("moondust", 3737);
    tap(kRanking);
    app.run(2);
    ASSERT_TRUE(isOpen("PanelBingoRank"));
    see("ranking");
    EXPECT_TRUE(app.findText("3737"));
    closePanel("PanelBingoRank");
    ASSERT_TRUE(waitFor(kCollect));
    app.run(0.5);
    tapName("shop");
    EXPECT_TRUE(isOpen("PanelShop"));
}

TEST_F(ThreeCardJourney, whoHasPlayedAllOfTheDaysGamesHearsWhatHelps)
{
    // 99 in the first entry leaves no game for the day. At the higher level only a toast comes, at
    // the lower one a way to the recharge; neither sends a request.
    enter("[99, 0, [], 0]");
    userModel().vip_Lv = 15;
    tap(kPlay);
    EXPECT_EQ(lastToast(), text(20878));
    userModel().vip_Lv = 5;
    tap(kPlay);
    EXPECT_EQ(alertText(), text(20862));
    tap(kConfirm);
    EXPECT_TRUE(isOpen("PanelPay"));
    EXPECT_TRUE(server.received("user.universe_use").empty());
}

TEST_F(ThreeCardJourney, aLongRowOfTreasuresScrollsToItsEnd)
{
    enter("[0, 0, [], 0]");
    const Value groups = Value::list();
    // One group per hero makes the row wider than the screen, so the last cell starts beyond x
    // 640.
    for (const String& hero : gameModel().cfg_AvatarFragment.keys())
        groups.push(Value::list({ Value::record({ { hero, 1 } }) }));
    announce(MainEvent::BINGO_UPDATE_TOPREWARD, Value::record({ { "rare_lib", groups } }));
    app.step();
    see("treasures");
    const auto cells = app.findAll<ItemEquip>();
    ASSERT_GE(cells.size(), 12u);
    const Rect last = cells.back()->bounds(Stage::current());
    EXPECT_GT(last.x, 640);
    // The finger moves 500 to the left; the row has to follow by more than 300.
    app.drag({ 560, last.y + 20 }, { 60, last.y + 20 });
    app.run(2);
    EXPECT_LT(cells.back()->bounds(Stage::current()).x, last.x - 300);
}

TEST_F(ThreeCardJourney, aNewHandIsNotCollectedBeforeItShows)
{
    enter("[0, 0, [], 0]");
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.universe_use" });
    tap(kPlay);
    app.run(0.6);
    server.http().releaseAnswers();
    // Stops at the moment the hand arrives. The collect button must refuse a tap then and accept
    // one half a second later.
    ASSERT_TRUE(app.runUntil([] { return !ModelBingo::hand().isEmpty(); }));
    EXPECT_FALSE(app.tapText(text(kCollect)));
    app.run(0.5);
    EXPECT_TRUE(app.tapText(text(kCollect)));
}

TEST_F(ThreeCardJourney, aTurningCardHoldsTheButtonAndGoesWithItsHand)
{
    enter(R"([1, 0, [{"gold": 1000}, {"gold": 2000}, {"soul": 20}], 0])");
    app.run(1);
    // Tapped directly, since redraw() runs on for two seconds and the card would have finished
    // turning.
    app.tap(app.findName("0")->toGlobal({ 100, 270 }));
    ASSERT_TRUE(app.runUntil([] { return ModelBingo::hand().redraws() == 1; }));
    EXPECT_FALSE(app.tapText(text(kCollect)));
    app.tap(app.findName("2")->toGlobal({ 100, 270 })); // Nor does another card take a tap: it costs now.

    // A collect that was under way all the same.
    ViewManager::instance()
        .checkExisit("PanelBingo")
        ->command()
        ->serverDispatch("send_getreward", readJson(R"({"data": {"universe": [1, 0, [], 0]}})").value());
    app.run(1);
    tapCard(0);
    EXPECT_EQ(EffectManager::instance().lastText(), text(kNoHand));
    // Only the first card's redraw was sent; neither the tap on card 2 nor the one on the empty
    // table added a request.
    EXPECT_EQ(server.received("user.universe_use_one").size(), 1U);
    EXPECT_TRUE(app.tapText(text(kPlay)));
}

TEST_F(ThreeCardJourney, itAsksBeforeGoodCardsAndCoinsGo)
{
    // Three equal fragments bring the treasure question; the pair of gold further down brings the
    // other one.
    enter(R"([3, 0, [{"I2008": 1}, {"I2008": 1}, {"I2008": 1}], 1])");
    app.run(1);
    see("triple");
    tapCard(1);
    EXPECT_EQ(alertText(), text(kTreasureQuestion));
    tap(kCancel);

    // The server knows another hand than the client.
    closePanel("PanelBingo");
    server.withPlayer([](Player& player) {
        player.attrs()["universe"].set(
            2, readJson(R"([{"gold": 2000}, {"soul": 20}, {"gold": 2000}])").value());
    });
    open("PanelBingo");
    app.run(1);
    see("pair");
    tapCard(2);
    EXPECT_EQ(alertText(), text(kMatchQuestion));
    tap(kCancel);
    EXPECT_THAT(server.received("user.universe_use_one"), testing::IsEmpty());

    // Collected while the screen goes.
    const int gold = userModel().gold, coins = userModel().coin;
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.universe_reward" });
    tap(kCollect);
    closePanel("PanelBingo");
    server.http().releaseAnswers();
    app.run(0.5);
    // Both gold cards of 2000 are credited, though the panel closed before the answer came.
    EXPECT_EQ(userModel().gold, gold + 4000);

    open("PanelBingo");
    tap(kPlay);
    see("paid play");
    // Unlike the first game of the day, which starts without a question, this one asks and takes
    // 20 coins.
    tap(kConfirm);
    ASSERT_TRUE(waitFor(kCollect));
    EXPECT_EQ(userModel().coin, coins - 20);
}

}
