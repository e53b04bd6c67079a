/*
 * Prepares the rows for the portrait and border panels from the system constants and the player's
 * own data. The lists are made anew at each call, so a panel shows the state at its opening. Each
 * row's keys tell the item renderers what to draw: titles carry "txt", the hint "herodesc", and
 * portraits come as nested lists.
 */
#include "game/view/panel/setting/ModelSetting.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/WarriorData.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr int kBasicText = 20315, kHeroesText = 20316, kHeroesHintText = 20320;
constexpr int kNormalText = 20312, kVipText = 20313, kArenaText = 20314;

// Breaks the portraits into rows of kHeadsOfARow: six ids give a row of four and one of two. An id
// without a configuration is skipped and leaves no gap; without usable ids no row is added.
void addPortraits(const Value& rows, const std::vector<String>& ids)
{
    Value row;
    for (const String& id : ids) {
        const auto unit = WarriorData::getConfig(id);
        if (!unit)
            continue;
        // The row is pushed while still empty and filled afterwards, which relies on both Values
        // sharing one list.
        if (row.isNone() || row.size() == ModelSetting::kHeadsOfARow)
            rows.push(row = Value::list());
        row.push(
            Value::record({ { "id", id }, { "res", unit->res }, { "border", userModel().getBorder() } }));
    }
}

}

Value ModelSetting::getHeadBindList() const
{
    const Value offered = systemConstant("portrait_base");
    std::vector<String> basic, heroes;
    for (const Value& id : offered.items())
        basic.push_back(id.toText());
    for (const auto& [id, hero] : userModel().avatars.entries()) {
        // An offered portrait is in the basic part already and must not appear twice.
        if (offered.holds(id))
            continue;
        // The leader goes to the front of the basic part whatever the rank; other heroes need at
        // least the rank in portrait_rank.
        if (id == userModel().leader)
            basic.insert(basic.begin(), id.toText());
        else if (hero["rank"].toInt() >= systemConstant("portrait_rank").toInt())
            heroes.push_back(id.toText());
    }
    // Ids are compared as text, so "10" would come before "9".
    std::ranges::sort(heroes);

    const Value rows = Value::list({ Value::record({ { "txt", msg(kBasicText) } }) });
    addPortraits(rows, basic);
    rows.push(Value::record({ { "txt", msg(kHeroesText) } }));
    rows.push(Value::record({ { "herodesc", msg(kHeroesHintText) } }));
    addPortraits(rows, heroes);
    return rows;
}

// The pictures are taken by place: 0 normal, 1 vip, 2 pvp. An entry without a picture keeps its
// title but gets no "border", and ItemBorderRender then shows the title alone.
Value ModelSetting::getBorderBindList() const
{
    const Value entries = Value::list(), pictures = systemConstant("border_base");
    const auto add = [&entries](int title, const Value& picture, const char* type, bool isLocked) {
        const Value entry = Value::record({ { "txt", msg(title) }, { "islock", isLocked } });
        if (picture) {
            entry.set("border", picture);
            entry.set("type", type);
        }
        entries.push(entry);
    };
    add(kNormalText, pictures[0], "normal", /*isLocked*/ false);
    if (gameModel().getIsVip())
        add(kVipText, pictures[1], "vip", userModel().vip_Lv == 0);
    // Only the player ranked first in pvp has this one unlocked.
    add(kArenaText, pictures[2], "pvp", userModel().pvp_rank != 1);
    return entries;
}
