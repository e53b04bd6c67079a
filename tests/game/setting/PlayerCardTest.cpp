/*
 * Covers portraits, borders, the change of name and the settings panel. Portraits and borders are
 * checked on the lists that ModelSetting builds from user and configuration, the two panels
 * through their controls. An objection to a name arrives as text in EffectManager, the offer to
 * buy coins as an alert.
 */
#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/panel/setting/ModelSetting.h"
#include "platform/native/TextInput.h"
#include "tests/game/CommandTest.h"

namespace {

constexpr int kConfirm = 20045;

class PlayerCard : public CommandTest {
protected:
    PlayerCard() { enterCity(); }

    // The name panel must be open already, because the first input field on show is the one
    // filled.
    void confirmName(const String& name)
    {
        TextInput::shown().at(0)->setText(name);
        app.run(0.6);
        ASSERT_TRUE(app.tapText(msg(kConfirm)));
    }
};

}

TEST_F(PlayerCard, portraitsStandInGroupsOfFour)
{
    // A777 does not make it into the list and leaves no gap: A003 moves up to complete the group
    // of four.
    game.cfg_SystemSimple.set("portrait_base", json(R"(["A001", "A002", "A777", "A003", "A004", "A005"])"));
    // Set in falling order, these come out rising. A001 is in the first group already and is not
    // repeated, and A013 with rank 2 falls short.
    for (const char* id : { "A012", "A011", "A010", "A009", "A008", "A007", "A001" })
        user.avatars.set(id, json(R"({"rank": 3})"));
    user.avatars.set("A013", json(R"({"rank": 2})"));
    String rows;
    for (const Value& row : model<ModelSetting>().getHeadBindList().items()) {
        for (const Value& entry : row.items())
            rows += entry["id"].toText() + " ";
        rows += row.has("txt") ? "title|" : row.has("herodesc") ? "text|" : "|";
    }
    EXPECT_EQ(rows, "title|A900 A001 A002 A003 |A004 A005 |title|text|A007 A008 A009 A010 |A011 A012 |");
}

TEST_F(PlayerCard, bordersAreLockedUntilEarned)
{
    const auto locks = [this] {
        String text;
        for (const Value& entry : model<ModelSetting>().getBorderBindList().items())
            text += entry["type"].toText() + (entry["islock"] ? "! " : " ");
        return text;
    };
    // Rank 2 is not enough for the pvp border; rank 1 opens it.
    user.pvp_rank = 2;
    EXPECT_EQ(locks(), "normal vip! pvp! ");
    user.pvp_rank = user.vip_Lv = 1;
    EXPECT_EQ(locks(), "normal vip pvp ");
    // This takes the vip border off the list altogether, though the player has vip level 1.
    game.cfg_Client.set("is_vip", 0);
    EXPECT_EQ(locks(), "normal pvp ");
}

TEST_F(PlayerCard, aBadNameIsNotSent)
{
    showPanel("PanelModifyName");
    const std::pair<String, int> kCases[] {
        { msg(20300), 20317 },
        { "灯", 20318 },
        { user.name, 20319 },
    };
    for (const auto& [name, objection] : kCases) {
        confirmName(name);
        EXPECT_EQ(EffectManager::instance().lastText(), msg(objection));
        EXPECT_TRUE(views.alerts().empty());
    }

    // With one change already counted a new name costs coins, and 99 are too few. The valid name
    // therefore ends in the offer, and no request goes out.
    user.attrs.set("change_name_count", 1);
    user.coin = 99;
    confirmName("新名字");
    ASSERT_EQ(views.alerts().size(), 1U);
    EXPECT_EQ(views.alerts()[0].content, msg(20482)) << "The offer to buy coins.";
    EXPECT_EQ(calls("user.change_name"), 0U);
}

TEST_F(PlayerCard, aBattleHasItsOwnSwitchInPlaceOfGiftCodes)
{
    user.lv = 50;
    ASSERT_TRUE(ModelFight::ALLOW_GOD);
    model<ModelSetting>().isFight = true;
    views.showPanel("PanelSysSetting", { .isIgore = String(PanelBase::PANEL_TOP) });
    EXPECT_FALSE(app.findName("number"));
    // The switch is static and outlives the panel, so the test compares it with its earlier value
    // instead of a fixed one.
    const bool wasShown = ModelFight::SHOW_GOD;
    ASSERT_TRUE(app.tapName("god"));
    EXPECT_NE(ModelFight::SHOW_GOD, wasShown);
    closePanel("PanelSysSetting");

    // The test does not set isFight back itself, yet this opening shows the gift code entry again.
    showPanel("PanelSysSetting");
    EXPECT_TRUE(app.findName("number"));
    EXPECT_FALSE(app.findName("god"));
}
