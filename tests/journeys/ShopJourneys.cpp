/*
 * Plays through the shops as a player would: selling junk, buying, refreshing the stock, and
 * meeting merchants who come for a while. A test prepares the player, announces an event that
 * opens a panel, lets the app's clock run and then compares the client's models with the requests
 * the server received. Several tests turn on timing, such as a stock that renews behind an open
 * question or a panel closed before its answer arrives, so the seconds passed to run() are part of
 * what they check.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipConfig.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/EffectManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "game/view/panel/shop/ModelShop.h"
#include "platform/ui/List.h"
#include "platform/value/Json.h"
#include "standin/Merchants.h"
#include "tests/journeys/Journey.h"

namespace {

constexpr int kBuy = 20337, kRefresh = 20082, kGone = 20261, kStay = 30200, kDogShop = 61502,
              kItemGain = 30016;

constexpr int kUsers = 21703;

class ShopJourney : public Journey {
protected:
    // Junk in the bag brings up PanelSell on a visit to the shop, which would stand in the way of
    // tests that go straight to the goods.
    static void withoutJunk(Player& player)
    {
        for (const char* junk : { "I4101", "I4102", "I4103" })
            player.record()["bag"].erase(junk);
    }
    // Waits until the shop has settled. Tests that need an earlier moment announce the event
    // themselves and run for less.
    void visit(const char* type)
    {
        announce(MainEvent::SHOW_SHOP, Value::record({ { "type", type } }));
        app.run(1.2);
    }
    // The dog merchant came so many seconds ago, for an hour.
    static void dogCame(double seconds)
    {
        // st is a time in milliseconds on the server's clock, hence the factor. The shop_dog entry
        // has to exist already, as only its st is replaced.
        userModel().attrs["shop"]["shop_dog"].set("st", Value::date(gameModel().serverTime - seconds * 1000));
    }
    String stayLine(const char* time) const { return msg(kStay, { text(kDogShop), time }); }
};

TEST_F(ShopJourney, sellsJunkBuysAndRefreshes)
{
    startGrown([](Player& player) {
        // Clears the grown player's own junk first, so that the proceeds checked below come from
        // exactly these four pieces.
        withoutJunk(player);
        player.gain(Value::record({ { "I4101", 2 }, { "I4102", 1 }, { "I4103", 1 } }));
    });
    ModelUser& user = userModel();
    const int gold = user.gold, coins = user.coin, fragments = user.getItemCountById("I2001");
    visit("shop_normal");
    ASSERT_TRUE(isOpen("PanelSell"));
    see("sell");
    tap(kConfirm);
    EXPECT_FALSE(isOpen("PanelSell"));
    EXPECT_EQ(user.gold, gold + 27'000);
    see("shop");

    for (const char* card : { "goods1", "goods2" }) {
        tapName(card);
        see("goods");
        closePanel("PanelGoodsInfo");
    }
    // The drag begins on the goods, so it must scroll the list without counting as a tap on a
    // card.
    app.drag({ 320, 650 }, { 320, 450 });
    // Lets the list come to rest; the position read next is later compared for equality.
    app.run(2);
    EXPECT_FALSE(isOpen("PanelGoodsInfo"));
    const double position = app.findAll<List>().back()->scrollY();
    ASSERT_GT(position, 0);

    tapName("goods5");
    see("fragments");
    tap(kBuy);
    EXPECT_EQ(user.coin, coins - 50);
    EXPECT_EQ(user.getItemCountById("I2001"), fragments + 5);
    // Buying updates the list but must not throw the player back to its top.
    EXPECT_EQ(app.findAll<List>().back()->scrollY(), position);
    app.run(2);
    see("bought");
    EXPECT_EQ(EffectManager::instance().lastText(), msg(kItemGain, { Tools::getName("I2001"), 5 }));
    // A sold slot answers with a message and no longer opens its goods.
    tapName("goods5");
    EXPECT_EQ(EffectManager::instance().lastText(), text(kGone));
    EXPECT_FALSE(isOpen("PanelGoodsInfo"));

    // The price rises by 10 with each refresh: the question names 10, then 20, so 30 coins go on
    // top of the 50 for the fragments.
    for (int round = 0; round < 2; ++round) {
        tap(kRefresh);
        if (round == 1)
            see("refresh");
        EXPECT_THAT(ViewManager::instance().alerts().back().content,
            testing::HasSubstr(std::to_string(10 * (round + 1))));
        tap(kConfirm);
    }
    EXPECT_EQ(user.coin, coins - 50 - 10 - 20);
    // The slot sold above is for sale again after the refresh.
    EXPECT_FALSE(model<ModelShop>().list[5]["geted"]);

    closePanel("PanelShop");
    visit("shop_normal");
    EXPECT_TRUE(std::ranges::count(app.recorded.sounds, "shop_normal", &Recorder::PlayedSound::name))
        << "The first visit has loaded the keeper's voice.";
    closePanel("PanelShop");
    visit("shop_box");
    see("own currency");
    // Cuts the countdown to its last second. Three visits have asked for the stock so far, and the
    // renewal makes the fourth request.
    model<ModelShop>().time = 1;
    app.run(3);
    EXPECT_EQ(server.received("user.shop_info").size(), 4U) << "The stock renews at its hour.";
}

TEST_F(ShopJourney, nothingIsPaidUnseen)
{
    startGrown(withoutJunk);
    visit("shop_normal");
    // Winds back the stock's time on the server, then has the panel fetch it. PanelShop must be
    // open, since its command is used without a check.
    const auto renewStock = [this] {
        server.withPlayer([](Player& player) { player.notes["shop shop_normal"].set("t", 0); });
        ViewManager::instance().checkExisit("PanelShop")->command()->viewDispatch("auto_refresh", {});
        app.run(0.5);
    };
    ASSERT_TRUE(app.tapName("goods1"));
    app.run(0.2);
    // The button is there and takes the tap, but so soon after opening it must not buy, so the
    // panel stays.
    EXPECT_TRUE(app.tapText(text(kBuy))) << "The second half of a double tap.";
    EXPECT_TRUE(isOpen("PanelGoodsInfo"));
    renewStock();
    EXPECT_FALSE(isOpen("PanelGoodsInfo")) << "Its slot has other goods now.";

    tap(kRefresh);
    // The stock changes while the question is still open. Confirming afterwards must not pay for
    // replacing goods the player has not seen.
    renewStock();
    tap(kConfirm);
    // With the renewal due now, the refresh button fetches the new stock for nothing. That is the
    // fourth request, after the visit and two renewals, and no paid refresh was sent.
    model<ModelShop>().renewsAt = gameModel().serverTime;
    tap(kRefresh);
    EXPECT_EQ(server.received("user.shop_info").size(), 4U) << "The countdown ends up to a minute late.";
    EXPECT_THAT(server.received("user.shop_refresh"), testing::IsEmpty());
}

TEST_F(ShopJourney, equipmentNamesWhoCouldWearItAndAPoorPlayerKeepsLooking)
{
    startGrown([](Player& player) {
        withoutJunk(player);
        for (const auto& [id, hero] : player.record()["avatars"].entries())
            hero["s_rank"].set(7, 0);
    });
    ModelUser& user = userModel();
    const Ref<EquipData> slot = user.getLeader()->getEquips().back();
    const Ref<EquipConfig> piece = slot->config;
    // The first four characters of the id select the rows of this piece. Giving desc the same
    // words as info sets up the repetition that the panel has to leave out.
    for (const Value& row : gameModel().cfg_Equip[slot->id.substr(0, 4)].items())
        row.set("desc", row["info"]);
    for (const auto& [material, count] : piece->need.entries())
        user.setBagItem(material.toText(), count.toInt());
    // The price is one soul more than the player owns, so buying must fail on the client: the
    // panel stays open and no request goes out.
    announce(MainEvent::SHOW_SHOPINFO,
        Value::record(
            { { "id", slot->id }, { "count", 1 }, { "price", user.soul + 1 }, { "priceType", "soul" } }));
    app.run(0.5);
    see("equipment");
    EXPECT_TRUE(app.findText(text(kUsers)));
    EXPECT_TRUE(app.findText(piece->info)) << "It is told once, though the table has it twice.";
    tap(kBuy);
    EXPECT_TRUE(isOpen("PanelGoodsInfo"));
    EXPECT_THAT(server.received("user.shop_buy"), testing::IsEmpty());
}

TEST_F(ShopJourney, aShopThatClosesEarlyLeavesNothingInTheWayAndNothingUnpaid)
{
    startGrown([](Player& player) { player.gain("I4101", 1); });
    announce(MainEvent::SHOW_SHOP, Value::record({ { "type", "shop_normal" } }));
    app.run(0.3);
    // Closes the shop before the offer to sell junk has appeared. The offer must not turn up
    // afterwards on its own.
    closePanel("PanelShop");
    app.run(0.3);
    EXPECT_FALSE(isOpen("PanelSell"));

    // Without anything to sell, the second visit leads straight to the goods and the refresh
    // button can be reached.
    for (const auto& junk : userModel().getItemsBySell())
        userModel().setBagItem(junk->id, 0);
    announce(MainEvent::SHOW_SHOP, Value::record({ { "type", "shop_normal" } }));
    app.run(0.2);
    const int coins = userModel().coin;
    // Holds back the answer so that the shop is already closed when it arrives. The 10 coins and
    // the refresh count must still be booked in the user's model.
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.shop_refresh" });
    tap(kRefresh);
    tap(kConfirm);
    closePanel("PanelShop");
    server.http().releaseAnswers();
    app.run(0.3);
    EXPECT_EQ(userModel().coin, coins - 10);
    EXPECT_EQ(userModel().getShopRefreshCount(), 1);

    // A type that no shop has must open nothing.
    visit("shop_unknown");
    EXPECT_FALSE(isOpen("PanelShop"));
}

TEST_F(ShopJourney, aMerchantWhoCameDuringABattleOpensShopAfterItsResult)
{
    startGrown([](Player& player) {
        withoutJunk(player);
        // With the count at 5, the victory below is the one that brings the dog merchant.
        player.notes.set("merchant battles", 5);
    });
    ModelPVE& campaign = model<ModelPVE>();
    campaign.battleId = "B01";
    campaign.select = campaign.getCombatInfoByID("C1003", ModelPVE::NORMAL);
    const Value team = readJson(R"([["A900", "A001", "A002"], ["A003", "A004"]])").value();
    userModel().setEmbattleId(team);
    announce(MainEvent::START_FIGHT,
        Value::record({ { "bid", "B01" }, { "index", campaign.select["index"] }, { "myteam", team } }));
    fightToEnd(Outcome::Victory);
    ASSERT_TRUE(app.runUntil([this] { return isOpen("PanelRandomShopAlert"); }));
    app.run(3);
    see("arrival");
    app.tap({ 20, 200 }); // Beside the notice.
    EXPECT_FALSE(isOpen("PanelRandomShopAlert"));
    // Nothing here asks for the shop: leaving the result is what opens it, and it must already
    // hold goods.
    tapName("return");
    app.run(1.2);
    see("after the battle");
    EXPECT_TRUE(isOpen("PanelShop"));
    EXPECT_EQ(model<ModelShop>().type, "shop_dog");
    EXPECT_FALSE(model<ModelShop>().list.isEmpty());
}

TEST_F(ShopJourney, bothMerchantsArriveAndOneLeaves)
{
    startGrown(withoutJunk);
    ModelRandomShop& merchants = model<ModelRandomShop>();
    // Keeps the order of a real battle: this call before it, then the server's reply merged into
    // the model, then the notices.
    merchants.randomShopBattleBefore();
    const Value reply = Value::record();
    server.withPlayer([&reply](Player& player) {
        // At 17 both merchants come at once, which the two notices below rely on.
        player.notes.set("merchant battles", 17);
        callMerchants(player, reply);
    });
    merchants.updateData(reply.copyValues());
    merchants.randomShopShow();
    // The notices come one at a time, and the dog's follows once the traveller's has been tapped
    // away.
    for (const char* notice : { "traveller comes", "dog comes" }) {
        app.run(1);
        see(notice);
        app.tap({ 320, gameModel().stageHeight / 2 });
    }
    EXPECT_FALSE(isOpen("PanelRandomShopAlert"));
    // With both merchants present, the traveller's shop is the one that opens.
    announce(MainEvent::CHECK_SHOP_ISOPEN);
    app.run(1.2);
    EXPECT_EQ(model<ModelShop>().type, "shop_businessmen");
    see("traveller");
    closePanel("PanelShop");

    // Stays none until UPDATE_BUILD names who has gone, which lets the test tell the end of the
    // countdown from the departure after it.
    Value left;
    DispatchManager::instance().registerListener(
        MainEvent::UPDATE_BUILD, { shell.get(), [&left](const Value& data) { left = data["id"]; } });
    // Of the 3600 seconds 4.6 are left, which the panel rounds up to 00:05.
    dogCame(3595.4);
    announce(MainEvent::SHOW_SHOP, Value::record({ { "type", "shop_dog" } }));
    EXPECT_TRUE(app.findText(stayLine("00:05")));
    ASSERT_TRUE(waitFor(stayLine("00:00")));
    EXPECT_TRUE(left.isNone());
    app.run(1.2);
    see("dog has left");
    EXPECT_EQ(left, ModelRandomShop::kDog);
    // The whole group around the refresh button is hidden once the merchant has gone.
    EXPECT_FALSE(app.findText(text(kRefresh))->parent()->parent()->visible());
    closePanel("PanelShop");

    dogCame(3595.4);
    announce(MainEvent::SHOW_SHOP, Value::record({ { "type", "shop_dog" } }));
    // Payment makes him permanent while his shop is open: the level rises, the start of his stay
    // is removed, and PAY_UPDATE must make the panel drop its countdown.
    userModel().vip_Lv = 8;
    userModel().attrs["shop"]["shop_dog"].set("st", Value());
    announce(MainEvent::PAY_UPDATE);
    EXPECT_FALSE(app.findText(stayLine("00:05"))) << "He stays for good now.";
    closePanel("PanelShop");

    // The result screen was left open beyond the stay.
    dogCame(4000);
    visit("shop_dog");
    // 4000 seconds are 400 past the hour, so no countdown may be registered for a stay that is
    // already over.
    EXPECT_FALSE(model<ModelRandomShop>().timeUpdateCallbackDict.contains("shop_dog"));
    closePanel("PanelShop");

    // Four lines of text show how the notice copes with a longer message.
    merchants.showShopAlert(ModelRandomShop::kDragon, "一\n二\n三\n四", "D01");
    app.run(0.5);
    see("dragon");
}

}
