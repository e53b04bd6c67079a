/*
 * Shows the game's cells for heroes, equipment, skills and heads with made-up data, then its
 * titles and panel backgrounds on a second page. The cells go through one helper, which places a
 * cell and gives it its data. Ids of equipment and skills come from the loaded configuration, so
 * the first page needs that to be filled.
 */
#include "gallery/game/GamePage.h"
#include "game/base/PanelBase.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipData.h"
#include "game/data/SkillData.h"
#include "game/manager/ModelManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/ItemHead.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/ItemSkill.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

namespace {

// The cell joins the page before it gets its data, and is returned in its own type so that callers
// can switch on more of it.
template <class Cell> Ref<Cell> put(Container& page, double x, double y, const Value& data)
{
    const auto cell = make<Cell>();
    cell->setPosition(x, y);
    page.addChild(cell);
    cell->setData(data);
    return cell;
}

// The place sets both the column and the hero's values, so the icons in a row differ. Place 2
// stands at x 224 with level 25, star 3 and rank 4.
Ref<ItemIcon> putHero(Container& page, int place, double y, const String& id)
{
    const auto hero = make<AvatarData>(Value::record(
        { { "id", id }, { "lv", 12 * place + 1 }, { "star", place + 1 }, { "rank", 2 * place } }));
    const auto icon = put<ItemIcon>(page, 20 + place * 102, y, Value::owning(hero));
    icon->showStarAndLv();
    return icon;
}

const GamePage cells(
    "cells",
    [](Container& page) {
        page.addChild(Tools::getQuad(640, 960, 0xE6D3A8));
        const char* const heroes[] { "A900", "A910", "A001", "A002", "A003", "A004" };
        for (int i = 0; i < 6; ++i) {
            putHero(page, i, 20, heroes[i]);
            // The second row takes the heroes in reverse order and adds one extra to each icon:
            // two are selected, two get showVrask() with 0.5 and 0.75, and two show their names.
            const auto icon = putHero(page, i, 140, heroes[5 - i]);
            if (i < 2)
                icon->showSelect(true);
            else if (i < 4)
                icon->showVrask(i * 0.25, 0.6);
            else
                icon->showName();
        }
        const auto game = ModelManager::instance().getModel<ModelGame>();
        // The indexes below are not checked, so the configuration must hold at least 6 equipment
        // keys and 36 skill keys.
        const std::vector<String> skills = game->cfg_Skill.keys(), lines = game->cfg_Equip.keys();
        for (int i = 0; i < 6; ++i) {
            // An equipment id is the key of its line followed by 0 and a digit: the third cell has
            // the third key with 02 at its end, and 10 as the second argument.
            put<ItemEquip>(page, 20 + i * 102, 290,
                Value::owning(
                    make<EquipData>(lines[static_cast<size_t>(i)] + "0" + std::to_string(i), 5 * i)));
            // A step of 7 takes skills from further along the table, at 0, 7, 14 and so on to 35,
            // instead of six neighbours.
            put<ItemSkill>(
                page, 20 + i * 102, 400, Value::owning(make<SkillData>(skills[static_cast<size_t>(i * 7)])));
            put<ItemHead>(page, 20 + i * 102, 510, Value::record({ { "id", heroes[i] } }));
        }
        const char* const figures[] { "A900", "A001", "A003", "W001", "A910" };
        for (int i = 0; i < 5; ++i)
            page.addChild(Tools::getWarrior(figures[i], 75 + i * 122, 900));
    },
    4);

const GamePage frames("frames", [](Container& page) {
    page.addChild(Tools::getQuad(640, 960, 0x6B4A34));
    const Point titles[] { { 10, 5 }, { 10, 80 }, { 290, 80 }, { 10, 150 }, { 10, 220 }, { 10, 290 },
        { 290, 220 } };
    // The kind counts up with the places, so the order of the list above decides which title
    // stands where.
    int kind = 0;
    for (const Point& place : titles) {
        const auto title = PanelBase::getTitle("灯会", kind++);
        title->setPosition(place.x, place.y);
        page.addChild(title);
    }
    const int backgrounds[] { 0, 1, 2, 4, 101, 102, 201, 202 };
    int place = 0;
    for (const int type : backgrounds) {
        const auto panel = make<PanelBase>();
        page.addChild(panel);
        panel->initPop({ .w = 195, .h = 140, .bgType = type, .isClose = false });
        // Three panels to a row: the fifth, at place 4, stands at 318, 605. The position is set
        // after initPop().
        panel->setPosition(110 + place % 3 * 208, 440 + place / 3 * 165);
        ++place;
    }
});

}
