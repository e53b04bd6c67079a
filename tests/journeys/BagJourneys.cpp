/*
 * Plays the item screens through the same taps and panels a player uses, then compares the user
 * model, the open panels and the shown texts with what the actions should have led to. The bag is
 * entered by its panel name, a cell is found by item id and tapped, and the button that follows
 * acts on that choice, so choosing has to come first. Tooltips and the announcements of new levels
 * skip the taps: the tests fill the model or the old level by hand and then open the panel.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/data/SkillConfig.h"
#include "game/data/SkillData.h"
#include "game/data/WarriorConfig.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/compose/ItemDetail.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/rolelist/ItemRoleList.h"
#include "tests/journeys/Glances.h"
#include "tests/journeys/Journey.h"

namespace {

// Ids of texts, not of views: tap() takes them as they are, and text() gives the words they stand
// for.
constexpr int kEquipmentTab = 20049, kFragmentsTab = 20051, kGoodsTab = 20053;
constexpr int kSell = 20057, kUse = 20086, kSources = 20488, kMax = 20090, kBack = 20019, kBenefits = 20779;

class BagJourney : public Journey {
protected:
    // Panels other than the bag may show the same item, hence the tag besides the id. The result
    // is a plain pointer that holds no reference, so look the cell up again once frames have run.
    ItemEquip* cellOf(const String& id) const
    {
        for (const auto& cell : app.findAll<ItemEquip>())
            if (const auto item = cell->data().as<EquipData>(); item && item->id == id && item->tag == "bag")
                return cell.get();
        return nullptr;
    }
    void choose(const String& id)
    {
        // A failed assertion leaves this helper but not the calling test, which then goes on
        // without a choice.
        ASSERT_TRUE(cellOf(id)) << id;
        tap(*cellOf(id));
    }
    // The tooltip reads its content from the model when it opens, so payload and position are set
    // beforehand. The shown texts are joined with a bar after each, which lets an expectation such
    // as "|1000|" match a whole text and not a part of 21000.
    void describe(const Value& payload, const char* step, std::initializer_list<String> expected)
    {
        model<ModelBag>().description = payload;
        model<ModelBag>().descPoint = { 320, 600 };
        open("PanelDescription");
        see(step);
        String shown;
        for (const String& text : textsOn(app, "PanelDescription"))
            shown += text + '|';
        for (const String& text : expected)
            EXPECT_THAT(shown, testing::HasSubstr(text)) << step;
        closePanel("PanelDescription");
    }
};

}

TEST_F(BagJourney, sellsAStackAndFeedsAHero)
{
    startGrown();
    open("PanelBag");
    see("bag");
    tap(kGoodsTab);
    choose("I4102");
    const int gold = userModel().gold, held = userModel().getItemCountById("I4102");
    tap(kSell);
    // The first tap on the sell button asks how many, this takes the whole stack, and the next
    // sell tap carries it out. The gold has to grow by 5000 for each piece held before.
    tap(kMax);
    see("sell");
    tap(kSell);
    app.run(0.5);
    EXPECT_EQ(userModel().gold, gold + held * 5000);
    EXPECT_FALSE(cellOf("I4102"));
    EXPECT_FALSE(app.findText(text(kSell)));

    choose("I4002");
    see("info");
    tap(kUse);
    app.run(0.5);
    const Ref<ItemRoleList> cell = app.findAll<ItemRoleList>().at(0);
    // The row's own hero shows the gain of the two taps below. Once the panel is closed, the hero
    // in the user model must have the same experience, and two pieces must be gone.
    const Ref<AvatarData> preview(cell->data().as<AvatarData>());
    const int oil = userModel().getItemCountById("I4002");
    tap(*cell);
    tap(*cell);
    see("feed");
    const Point close { 595, usualHeight() / 2 - 366 };
    app.tap(close);
    app.run(1);
    EXPECT_EQ(userModel().getItemCountById("I4002"), oil - 2);
    EXPECT_EQ(userModel().getAvatarById(preview->id)->exp, preview->exp);
}

TEST_F(BagJourney, leadsToWhereAnItemDrops)
{
    startGrown([](Player& player) {
        player.gain("EQ1103", 1);
        player.attrs().set("combat", Value::list({ "B02", 0 }));
    });
    open("PanelBag");
    tap(kFragmentsTab);
    choose("I2001");
    tap(kSources);
    app.run(0.5);
    see("fragment");
    tap(kBack);
    tap(kEquipmentTab);
    choose("EQ1103");
    see("equipment");

    model<ModelBag>().framentId = "I0001";
    ViewManager::instance().showPanel("PanelEquipDetail", { .isIgore = String(PanelBase::PANEL_THREE) });
    app.run(1);
    see("sources");
    const Ref<ItemDetail> row = app.findAll<ItemDetail>().at(0);
    // Read before the tap, since the panel that shows the row may be gone afterwards.
    const Value stage = row->data()["c"]["id"];
    tap(*row);
    app.run(1);
    EXPECT_TRUE(isOpen("PanelPVECombat"));
    EXPECT_EQ(model<ModelPVE>().select["id"], stage);
}

TEST_F(BagJourney, theTooltipDescribesEveryKind)
{
    // Leaves exactly 3 energy, so that there is something to recover and the tooltip has an
    // interval to show.
    startGrown([](Player& player) { player.spendEnergy(player.energy() - 3); });
    const auto item = [](const String& id) { return Value::owning(make<EquipData>(id, 1)); };
    const Ref<AvatarData> hero = userModel().getAvatarById("A001");
    const Ref<SkillData> skill = hero->getSkills().at(0);
    const String health = model<ModelHorcrux>().getTotalAttributes()["hp0"].toText();
    describe(Value::owning(hero), "hero", { "阿芦", "40级", hero->config()->info });
    describe(item("gold"), "currency", { "银钱", Tools::getCostTypeInfo("gold") });
    describe(item("I4101"), "valuable", { "裂了的瓷碗", "|1000|" });
    describe(item("EQ1103"), "equipment", { "窑砖短刀", "物理攻击+57" });
    describe(Value::owning(skill), "skill", { skill->config->info, skill->getDesc() });
    describe(Value::record({ { "id", "energy" } }), "energy", { "今日已购体力：0/6", "恢复间隔：06分钟" });
    describe(Value::record({ { "id", "avatar_type" }, { "avatar", hero } }), "type",
        { hero->getTypeName(), "120%" });
    describe(Value::record({ { "id", "wager" }, { "res", "ui_bg_wager" }, { "info", "挂在门口。" } }),
        "token", { "挂在门口。" });
    describe(Value::record({ { "id", "horcrux" } }), "relics", { "生命+" + health });
    // Equal values share one entry, as p1 and p2 do. At level 2 the tooltip shows 4 as 5 and 20 as
    // 23.
    const Value stats
        = Value::record({ { "p1", 4 }, { "p2", 4 }, { "lhp", Value::record({ { "dp0", 20 } }) } });
    describe(Value::record({ { "id", "dragon" }, { "desc", 20179 }, { "lv", 2 }, { "is_unlock", 1 },
                 { "attr", stats } }),
        "dragon", { text(20179), "力量,灵力+5", "生命低于30%时物防+23" });
}

TEST_F(BagJourney, newLevelsAreAnnounced)
{
    startGrown();
    userModel().lvOld = 9;
    userModel().lv = 12;
    const int points = userModel().getSkillPoints();
    announce(MainEvent::UPDATE_LVUP);
    EXPECT_GT(userModel().getSkillPoints(), points) << "They come at once.";
    app.run(0.5);
    see("level");
    // A superset needs a separate text for each expected one, so 12 has to stand on the panel
    // twice.
    EXPECT_THAT(textsOn(app, "PanelRoleLvUp"), testing::IsSupersetOf({ "9", "12", "69", "72", "10", "12" }));
    // The first tap comes too early and must leave the panel open; 0.3 seconds later the same tap
    // has to close it.
    for (const bool isHeard : { false, true }) {
        app.tap({ 320, usualHeight() / 2 });
        EXPECT_EQ(!isOpen("PanelRoleLvUp"), isHeard) << "A finger that is still tapping closes nothing.";
        app.run(0.3);
    }

    // Only the old level is set here. The badge 0005 comes from the level that the grown player
    // already has.
    userModel().vip_lv_old = 4;
    showPanel("PanelVipLevelUp");
    app.run(0.4); // Its button works as soon as it stands there.
    see("vip");
    for (const char* badge : { "0004", "0005" })
        EXPECT_EQ(countPictures(app, "PanelVipLevelUp", Config::UI_BG_VIPLV + String(badge)), 1) << badge;
    tap(kBenefits);
    EXPECT_FALSE(isOpen("PanelVipLevelUp"));
    EXPECT_TRUE(isOpen("PanelPay"));
}
