/*
 * Defines gallery pages that show message boxes, reward panels, a tabbed item list and floating
 * notices over a street picture. Constructing each constant puts it in the gallery's list, and its
 * lambda runs later, when the page is built and the sample world is ready. The builders pass data
 * to the panels partly through the shared ModelGame, so they fill it before creating the panel
 * concerned.
 */
#include "gallery/game/GamePage.h"
#include "game/base/PanelBase.h"
#include "game/data/EquipData.h"
#include "game/manager/EffectManager.h"
#include "game/manager/ModelManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Alert.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/layer/effect/EffectLayer.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Scheduler.h"

namespace {

void addStreet(Container& page)
{
    // The scale makes the picture 960 high whatever its own height: one of 1200 would get 0.8.
    const auto street = Tools::getImage("ui_bm_open", 320, 480, true);
    street->setScale(960 / street->height());
    page.addChild(street);
}

void showMessage(Container& page, double y, const String& text, const Value& buttons)
{
    const auto box = make<C_Alert>();
    page.addChild(box);
    // The box is moved only if show() returns true, and after it, so this y replaces the one
    // show() left.
    if (box->show("", text, buttons))
        box->setY(y);
}

const GamePage messages("messages", [](Container& page) {
    addStreet(page);
    // An empty record stands for a button without a text of its own, while the named one brings
    // its text. The three boxes get no buttons, one and two.
    const Value plain = Value::record(), named = Value::record({ { "text", "去充值" } });
    showMessage(page, 170, "灯油快要用完了。\n点一下这里就好。", {});
    showMessage(page, 480, "队伍中还有[2]个空位，\n确定现在就出征吗？", Value::list({ plain }));
    showMessage(
        page, 790, "花费[50]元宝购买{120}点体力？\n(今天还可以购买3次)", Value::list({ named, plain }));
});

// The count may be at most 20, the number of ids below; the fullest page uses them all.
void showRewards(Container& page, double y, int count)
{
    const char* const ids[] { "gold", "I4101", "EQ1103", "A001", "coin", "I0002", "I2001", "EQ4005", "energy",
        "I4201", "EQ2202", "exp", "A900", "I0030", "EQ8007", "I4002", "soul", "I2010", "EQ5006", "mark" };
    const auto game = ModelManager::instance().getModel<ModelGame>();
    // A new list replaces the last one, so a second panel on the same page doesn't add its rewards
    // to those of the first.
    game->rewards = Value::list();
    // Every fourth entry, from the first on, gets 12'000 to show a large number; the others get
    // three times their index, so i = 5 gives 15.
    for (int i = 0; i < count; ++i)
        game->rewards.push(Value::record({ { "id", ids[i] }, { "count", i % 4 ? i * 3 : 12'000 } }));
    const auto panel = PanelRegistry::instance().create("PanelReward");
    page.addChild(panel);
    panel->setY(y);
}

const GamePage rewardsFew("rewards-few", [](Container& page) {
    addStreet(page);
    showRewards(page, 290, 1);
    showRewards(page, 760, 3);
});

const GamePage rewardsMany("rewards-many", [](Container& page) {
    addStreet(page);
    showRewards(page, 250, 8);
    showRewards(page, 725, 20);
});

const GamePage popUp(
    "pop-up",
    [](Container& page) {
        addStreet(page);
        const auto panel = make<PanelBase>();
        page.addChild(panel);
        panel->initPop({ .title = "行囊" });
        panel->setTabBar(40, 75, Value::list({ "全部", "装备", "材料", "碎片" }));
        Value items = Value::list();
        const std::vector<String> lines = ModelManager::instance().getModel<ModelGame>()->cfg_Equip.keys();
        // The keys are reused in turn to reach 60 items, so cfg_Equip must have at least one. For
        // i = 10 the id ends in "01" and the second argument is 11.
        for (int i = 0; i < 60; ++i)
            items.push(Value::owning(make<EquipData>(
                lines[static_cast<size_t>(i) % lines.size()] + "0" + std::to_string(i % 9), i + 1)));
        panel->setList(50, 145, 520, 550, PanelBase::tiledRowsLayout());
        panel->setTimeList<ItemEquip>(items);
    },
    2);

const GamePage notices(
    "notices",
    [](Container& page) {
        addStreet(page);
        page.addChild(PanelRegistry::instance().create("PanelWait"));
        ModelManager::instance().getModel<ModelGame>()->cfg_SystemSimple.set(
            "barrage", Value::list({ 0.5, 1 })); // They come more often than in the game.
        page.addChild(make<EffectLayer>());
        auto& effects = EffectManager::instance();
        // The lambda refers to the singleton itself, not to a local object, so the copy given to
        // delayedCall stays valid after this builder has returned.
        const auto show = [&effects] {
            effects.addBarrage("恭喜 提灯人 在夜市招到五星英雄！");
            effects.addBarrage("今晚八点，城门外有灯会。", 0xFFCC5E);
            effects.showText("体力不足，去酒馆歇一歇吧", 0.5, 0.35);
            effects.showText("战力 +1280", 0.5, 0.8, 0xA4EC28, false);
        };
        // The first messages come at once, without waiting for the 1.6 seconds of the delayed
        // call.
        show();
        delayedCall(1.6, show, { .repeatCount = 0 });
    },
    7);

}
