/*
 * Drives the bag panel and the item dialogs with simulated taps and events, then checks the texts
 * shown, the requests the fake server received and the state of the player's model. Bag fills the
 * player's record, logs in from it and opens PanelBag, so its tests start from the same stacks.
 * ItemScreens only enters the city and opens the detail panels itself, after putting their input
 * into ModelBag. Widgets are found by the text of numbered messages, and time has to be passed
 * between taps for a panel to settle.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/event/MainEvent.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/bag/PanelBag.h"
#include "game/view/panel/compose/ItemDetail.h"
#include "game/view/panel/compose/PanelDescription.h"
#include "game/view/panel/roleinfo/PanelRoleLvUp.h"
#include "tests/game/CommandTest.h"
#include "tests/journeys/Glances.h"

namespace {

// Numbers of the captions that the tests look for. kSell names two buttons: the one that opens the
// sale panel and the one that confirms the sale there.
constexpr int kSell = 20057, kUse = 20086, kSources = 20488, kMax = 20090;

class Bag : public CommandTest {
protected:
    Bag()
    {
        enterCity();
        // The bag is emptied first so that the tabs hold exactly the items gained here, and the
        // tests can compare whole lists.
        server.withPlayer([](Player& player) {
            player.record()["bag"].clear();
            player.gain(json(R"({"I2001": 1, "EQ1100": 1, "EQ1104": 1, "I0001": 2, "I4001": 50, "I4101": 5,
                "A001": 1})"));
        });
        // The record was changed on the server after entering the city, so a login answer has to
        // carry it into the user model before the panel opens and reads it.
        user.setUserData(ask(
            "user.login", json(R"({"session_key": "lin", "sessionid": "lamp", "zone": "1-01"})"))["data"]);
        showPanel("PanelBag");
    }

    // Reads the collection behind the list, not the drawn rows, so the order is that of the data
    // and a position in it serves as a row number for choose().
    std::vector<String> shownIds() const
    {
        std::vector<String> ids;
        for (const Value& cell : bag()._list->collection()->array().items())
            ids.push_back(cell.as<EquipData>()->id);
        return ids;
    }
    // The id must be on the selected tab, since its position among the shown ids picks the row to
    // tap.
    void choose(const String& id)
    {
        const auto ids = shownIds();
        // A failed ASSERT leaves only this helper; the calling test goes on.
        ASSERT_TRUE(app.tap(*bag()._list->rowAt(static_cast<int>(std::ranges::find(ids, id) - ids.begin()))));
        app.run(0.6);
    }
    void tap(int text)
    {
        ASSERT_TRUE(app.tapText(msg(text))) << text;
        app.run(0.6);
    }
    // Each event stands for one I4001 used on the hero, so the number of events is the count that
    // is later sent to the server.
    void feed(const Ref<AvatarData>& hero, int times)
    {
        for (int i = 0; i < times; ++i)
            announce(MainEvent::BAG_USEITEM_SELF,
                Value::record({ { "cid", "I4001" }, { "aid", hero->id }, { "avatar", hero } }));
    }
    // Needs an open PanelBag, because the result is dereferenced at once.
    PanelBag& bag() const { return static_cast<PanelBag&>(*views.checkExisit("PanelBag")); }
};

class ItemScreens : public CommandTest {
protected:
    ItemScreens() { enterCity(); }

    // The panel takes its item from framentId, not from an argument, so the id is set before it is
    // shown. The earlier panel is closed first so that a second call builds the rows again.
    void showSources(const char* id)
    {
        closePanel("PanelEquipDetail");
        model<ModelBag>().framentId = id;
        views.showPanel("PanelEquipDetail", { .isIgore = String(PanelBase::PANEL_THREE) });
        app.run(0.5);
    }
};

}

TEST_F(Bag, sortsItsItemsOntoTabs)
{
    // The first tab shows everything and the other three split the same six items by kind. A001
    // was gained too but is a hero, so it is on no tab.
    const std::vector<String> kTabs[] {
        { "I4101", "I4001", "EQ1104", "EQ1100", "I0001", "I2001" },
        { "EQ1104", "EQ1100", "I0001" },
        { "I2001" },
        { "I4101", "I4001" },
    };
    for (int tab = 0; tab < 4; ++tab) {
        bag()._tabBar->setSelectedIndex(tab);
        EXPECT_EQ(shownIds(), kTabs[tab]) << tab;
    }
}

TEST_F(Bag, offersWhatFitsTheItem)
{
    // Without a price I4101 loses its sell button. The panel was open already, so the tab is left
    // and selected again to build the list after the change.
    game.cfg_Consumables["I4101"].set("gold", 0);
    bag()._tabBar->setSelectedIndex(1);
    bag()._tabBar->setSelectedIndex(0);
    const struct {
        const char* id;
        bool hasUse, hasSources, hasSell;
    } kCases[] { { "I4001", true, false, true }, { "I2001", false, true, true },
        { "I4101", false, false, false } };
    for (const auto& [id, hasUse, hasSources, hasSell] : kCases) {
        choose(id);
        EXPECT_EQ(app.findText(msg(kUse)) != nullptr, hasUse) << id;
        EXPECT_EQ(app.findText(msg(kSources)) != nullptr, hasSources) << id;
        EXPECT_EQ(app.findText(msg(kSell)) != nullptr, hasSell) << id;
    }
}

TEST_F(Bag, aTapWhileTheNodeClosesOpensItAgain)
{
    choose("I4001");
    // No time passes between the change of tab and the next tap, so the tap arrives while the node
    // of I4001 is still closing.
    bag()._tabBar->setSelectedIndex(2);
    choose("I2001");
    EXPECT_TRUE(app.findText(msg(kSources)));
}

TEST_F(Bag, aHeldPlusCountsEverFasterAndItsReleaseAddsNothing)
{
    choose("I4101");
    tap(kSell);
    // Touches are given in stage coordinates, so the bounds are taken relative to the stage.
    const Rect plus = app.findText("+")->bounds(app.findText("+")->stage());
    const Point middle { plus.x + plus.width / 2, plus.y + plus.height / 2 };
    app.touch(0, TouchPhase::Began, middle);
    // Held for 0.65 seconds the count is 2, and at 0.78 it is already 3. If the release also acted
    // as a tap, the last check would find 4/5.
    app.run(0.65);
    EXPECT_TRUE(app.findText("2/5"));
    app.run(0.13);
    app.touch(0, TouchPhase::Ended, middle);
    app.run(0.3);
    EXPECT_TRUE(app.findText("3/5"));

    tap(kSell);
    // Three of five are sold, which leaves two, and the node stays open because the stack is not
    // used up.
    EXPECT_EQ(server.received("user.item_sell").at(0)["params"]["items"]["I4101"], 3);
    EXPECT_EQ(model<ModelBag>().select->count, 2);
    EXPECT_TRUE(bag().hasInfo());
}

TEST_F(Bag, aSaleOfAnyKindPaysTheShownTotal)
{
    for (const char* id : { "EQ1104", "I0001", "I2001", "I4001", "I4101" }) {
        // The total is compared with the gold that really arrives, so no price is written here.
        // The texts must be collected before the confirming tap.
        const int gold = user.gold;
        choose(id);
        tap(kSell);
        tap(kMax);
        const auto texts = textsOn(app, "PanelBagSell");
        tap(kSell);
        EXPECT_THAT(texts, testing::Contains(std::to_string(user.gold - gold))) << id;
    }
}

TEST_F(Bag, previewsLevelsAndSendsAllUsesAtOnce)
{
    choose("I4001");
    // Nothing has been fed yet, so there is nothing to send.
    raise(MainEvent::BAG_USEEXP);
    EXPECT_EQ(calls("user.consumables_add_exp"), 0U);

    const Ref<AvatarData> leader = user.getLeader(), other = user.getAvatarById("A001");
    // With 60 points missing, one I4001 fills the bar and the level stays 1; the next four carry
    // the hero past it.
    leader->exp = leader->getExpMax() - 60;
    feed(leader, 1);
    EXPECT_EQ(leader->lv, 1) << "A full bar is no new level yet.";
    feed(leader, 4);
    feed(other, 3);
    EXPECT_GT(leader->lv, 1);
    // Only the fed object shows the preview; the user model keeps level 1 until the server has
    // answered.
    EXPECT_EQ(user.getLeader()->lv, 1);

    // The answer arrives after the panel has closed and must still reduce the stack: 50 - 5 - 3 =
    // 42. A900 is the leader, fed once and then four times.
    announce(MainEvent::BAG_USEEXP);
    closePanel("PanelBag");
    answers();
    const auto sent = server.received("user.consumables_add_exp");
    ASSERT_EQ(sent.size(), 1U);
    EXPECT_EQ(writeJson(sent[0]["params"]["info"]), R"({"A900":5,"A001":3})");
    EXPECT_EQ(user.getItemCountById("I4001"), 42) << "Although the bag has closed.";
}

TEST_F(ItemScreens, theTooltipIsBuiltAnewForEachPressAndEmptiedByAnyPanel)
{
    ModelBag& bag = model<ModelBag>();
    bag.descPoint = { 10, 500 };
    // The description is an EquipData here and a plain record further down; the panel has to
    // accept both.
    bag.description = Value::owning(make<EquipData>("energy", 1));
    showPanel("PanelDescription");
    const auto tooltip = PanelDescription::instance();
    EXPECT_EQ(tooltip->getOriginPoint(), (Point { 30, 220 })) << "A currency's card.";

    // Energy equal to the server's time makes the countdown begin at 06:00. Two seconds later that
    // text must be gone, which shows that it is running.
    user.energy = game.serverTime;
    user.attrs.set("energy_extra", 0);
    bag.description = json(R"({"id": "energy"})");
    showPanel("PanelDescription");
    EXPECT_EQ(tooltip->height(), 193);
    EXPECT_TRUE(app.findText(msg(20885, { "06:00" })));
    app.run(2);
    EXPECT_FALSE(app.findText(msg(20885, { "06:00" })));

    // Opening another panel empties the tooltip without closing it, so it is closed separately
    // afterwards.
    showPanel("PanelShop");
    EXPECT_EQ(tooltip->childCount(), 0);
    closePanel("PanelDescription");
    EXPECT_FALSE(isOpen("PanelDescription"));
}

TEST_F(ItemScreens, everyHerosFragmentsCanBeHad)
{
    // Message 20487 is the note for an item without a source, so each hero's starNeed item must
    // avoid it.
    for (const auto& [id, hero] : game.cfg_Avatar.entries()) {
        showSources(hero["starNeed"].toText().c_str());
        EXPECT_FALSE(app.findText(msg(20487))) << id.toText();
    }
}

TEST_F(ItemScreens, sourcesAreStagesOrElseASeller)
{
    showSources("I2001");
    const auto rows = app.findAll<ItemDetail>();
    ASSERT_FALSE(rows.empty());
    ASSERT_TRUE(app.tap(*rows[0]));
    EXPECT_FALSE(isOpen("PanelPVECombat")) << "The elite campaign is not open.";

    // Locked stages are listed but do not react to a tap. Once progress is set, the panel is shown
    // again so that its rows are built from it.
    for (const char* progress : { "combat", "combat_advanced" })
        user.attrs.set(progress, json(R"(["B02", 1])"));
    showSources("I2001");
    ASSERT_TRUE(app.tap(*app.findAll<ItemDetail>().at(0)));
    EXPECT_TRUE(isOpen("PanelPVECombat"));
    closePanel("PanelPVECombat");

    // Without stages the note names a seller. I2001 is sold by both and the shop's title wins;
    // I2002 is left to the wager, and I2003 has no seller at all.
    game.cfg_Combat = Value::record();
    game.cfg_WagerNormal = json(R"({"w1": {"title": 20049, "avatar_fragment_buy": ["I2001", "I2002"]}})");
    game.cfg_Shop = json(R"({"shop": {"title": 20048, "avatar_fragment_buy": ["I2001"]}})");
    const std::pair<const char*, String> kNotes[] {
        { "I2001", msg(30263, { msg(20048) }) },
        { "I2002", msg(30263, { msg(20049) }) },
        { "I2003", msg(20487) },
        { "I2000", msg(20544) + "\n" + msg(20794) },
    };
    for (const auto& [id, note] : kNotes) {
        showSources(id);
        EXPECT_TRUE(app.findText(note)) << id;
    }
}

TEST_F(ItemScreens, sourcesAreHeadedByTheirOwnItemWhateverIsSelected)
{
    model<ModelBag>().select = make<EquipData>("EQ1104", 1); // The piece that needs it as a material.
    showSources("EQ1100");
    EXPECT_TRUE(app.findText(make<EquipData>("EQ1100", 1)->config->name));
}

TEST_F(ItemScreens, theOldLevelChoosesTheEnergyThatALevelGrants)
{
    // Two levels are gained, and the old level 9 selects the range "1-9" for both: 2 x 6 = 12,
    // although level 11 lies in "10-99". Without ranges, entry 5 of energy_config decides, here
    // giving 10 a level, and zero there removes the row.
    user.lvOld = 9;
    user.lv = 11;
    const auto granted = [] {
        for (const auto& row : PanelRoleLvUp::changes())
            if (row.label == 20788)
                return row.now - row.before;
        return -1.0;
    };
    game.cfg_SystemSimple.set("energy_add", json(R"({"1-9": 6, "10-99": 8})"));
    EXPECT_EQ(granted(), 12);
    game.cfg_SystemSimple.set("energy_add", Value::record());
    EXPECT_EQ(granted(), 20);
    game.cfg_SystemSimple["energy_config"].set(5, 0);
    EXPECT_EQ(granted(), -1) << "No row.";

    // A feature counts as opened when its level is above the old one and not above the new: 9 is
    // out, 10 and 11 are in. The zero in the third entry keeps that one out.
    game.cfg_SystemSimple.set("unlock",
        json(R"({"1": [9, 1, 20048], "2": [10, 1, 20049], "3": [11, 0, 20051], "4": [11, 1, 20053]})"));
    EXPECT_EQ(PanelRoleLvUp::openedFeatures(), msg(20049) + "、" + msg(20053));
}
