/*
 * Carries requests from the dragon screen to the server and works the replies into the user's
 * data. Events for unlocking, feeding and levelling up go straight to ServerDragon, and
 * serverMessage() handles all the answers. It compares the slot's stats before and after the
 * change, so the order of its steps matters. The data is updated even if the screen is closed or
 * shows another dragon; refreshing the slot, the list of gains and the sound are for the dragon on
 * show.
 */
#include "game/view/panel/dragon/CommandDragon.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/view/panel/dragon/DragonSlot.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/dragon/PanelDragon.h"
#include "game/view/panel/dragon/ServerDragon.h"

namespace {

Value linesOf(const String& did, int index)
{
    const ModelDragon& dragons = model<ModelDragon>();
    return dragons.getDesc(dragons.getDragonDataById(did)[index])["normal"];
}

std::vector<String> gainTexts(const Value& before, const Value& after)
{
    std::vector<String> texts;
    for (const Value& old : before.items()) {
        for (const Value& line : after.items()) {
            // Lines are paired by "s", not by position. A stat that goes from 12 to 15 is reported
            // as 3; one that is new, unchanged or lower is left out.
            if (line["s"] != old["s"])
                continue;
            if (const double gain = line["num"].toNumber(0) - old["num"].toNumber(0); gain > 0)
                texts.push_back(dragon::statText(line["msg"], gain) + "\n");
            break;
        }
    }
    return texts;
}

}

void CommandDragon::init()
{
    m_listeners.add(MainEvent::DRAGON_SHOW_INFO, { this, &CommandDragon::selectSlot });
    m_listeners.add(MainEvent::DRAGON_OPEN, { this, &CommandDragon::unlock });
    m_listeners.add(MainEvent::DRAGON_FEED, { this, &CommandDragon::feed });
    m_listeners.add(MainEvent::DRAGON_LV_UP, { this, &CommandDragon::levelUp });
}

void CommandDragon::viewMessage(const String& action, const Value& data)
{
    if (const auto panel = view<PanelDragon>(); panel && (action == "init" || action == "change_tab"))
        panel->list_bind(data["index"].toInt());
}

void CommandDragon::selectSlot(const Value& slot)
{
    // Stored before the announcement, so that listeners who read SkillInfoObject find the new
    // slot.
    model<ModelDragon>().SkillInfoObject = slot;
    announce(MainEvent::DRAGON_UPDATE_INFO);
    if (const auto panel = view<PanelDragon>(); panel && panel->_list)
        panel->_list->setVerticalPolicy(ScrollPolicy::Auto); // A tutorial had held it.
}

void CommandDragon::unlock(const Value& params)
{
    server<ServerDragon>()->dragon_open(String(ServerDragon::kUnlock), params);
}

void CommandDragon::feed(const Value& params)
{
    server<ServerDragon>()->dragon_feed(String(ServerDragon::kFeed), params);
}

void CommandDragon::levelUp(const Value& params)
{
    server<ServerDragon>()->dragon_lv_up(String(ServerDragon::kLevelUp), params);
}

// The reply belongs to the slot that was asked about, whatever is selected by now.
void CommandDragon::serverMessage(const String& action, const Value& reply)
{
    const Value data = reply["data"], state = data["dragon"], delta = data["syn_data"];
    const String did = reply["params"]["did"].toText();
    const int index = reply["params"]["index"].toInt();
    const bool isFeed = action == ServerDragon::kFeed;
    if (!data.isRecord())
        return;
    // Must be read before any of the reply is applied, or both sides of the comparison at the end
    // could be the same and no gain would show.
    const Value linesBefore = linesOf(did, index);
    if (delta.isRecord() && action != ServerDragon::kLevelUp)
        userModel().setData(delta);

    // Looked up after setData(), so that the new state goes into the user's current record.
    const Value slots = userModel().attrs["dragon"][did];
    const auto panel = view<PanelDragon>();
    const bool isShown = panel && panel->shownDragon() == did;
    // A reply without a state, or for a slot the user's data lacks, changes no slot, but the steps
    // after this block still run.
    if (state.isRecord() && slots[index].isRecord()) {
        // The old level is still in the slot here; once the state is stored two lines down, a rise
        // could no longer be seen.
        if (isFeed && isShown && slots[index]["lv"].toInt() < state["lv"].toInt())
            announce(MainEvent::DRAGON_LVUP_MC);
        slots.set(index, state);
        if (isShown)
            announce(MainEvent::DRAGON_REFRESH_SKILLITEM,
                Value::record({ { "_index", index }, { "_data", state },
                    { "_updateItem", isFeed ? delta["bag"] : Value() } }));
    }
    announce(MainEvent::UPDATE_HEAD);
    if (!panel)
        model<ModelDragon>().checkTag(); // The screen closed before the food was gone.
    if (!isShown)
        return;
    panel->showGains(gainTexts(linesBefore, linesOf(did, index)));
    if (isFeed)
        SoundManager::instance().playSound(Config::SOUND_DRAGON_LEVELUP);
}
