/*
 * Takes a draw from the button press to the start of its reveal. A press arrives as an event,
 * becomes a view message and goes to the server. The reply first updates the player's tutorial,
 * quests and free-draw state, then is parked in ModelOpenAward, and the reveal starts only when no
 * hero figure is still awaited in m_loading. What the draw brought stays owed in the model until
 * settle(), so a closed screen or a cleared command must settle it at once.
 */
#include "game/view/panel/openaward/CommandOpenAward.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/SkeletonManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/openaward/Drawn.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "game/view/panel/openaward/PanelOpenAward.h"
#include "game/view/panel/openaward/ServerOpenAward.h"
#include "game/view/panel/task/ModelTask.h"
#include "platform/skeleton/Skeleton.h"

namespace {

const char* const kLoading = "panel_openreward_wait";
const char* const kReveal = "panelGetReward";
const char* const kQuest = "wager_use";

// Writes into the record that the caller holds, and a missing count starts at 0.
void add(const Value& counts, const Value& key, int more) { counts.set(key, counts[key].toNumber(0) + more); }

void advanceTutorial()
{
    ModelGuide& tutorial = model<ModelGuide>();
    tutorial.nextGuide();
    if (const Ref<Guide> guide = tutorial.guide)
        announce(
            MainEvent::SAVE_GUIDE, Value::record({ { "gid", guide->group }, { "code", guide->id + 1 } }));
}

void advanceQuests(int times)
{
    add(userModel().task[kQuest], 1, times);
    ModelTask::addDaily(kQuest, times);
    if (model<ModelTask>().getEverydayTaskIsComplete(kQuest))
        announceTag(ModelTask::TAG_EVERYDAYTASK, true);
    if (model<ModelTask>().getTaskIsComplete(kQuest))
        announceTag(ModelTask::TAG_TASK, true);
}

// Works on the parameters echoed in the reply, so a draw counts as free exactly when it was sent
// with the free flag.
void takeFreeDraws(const Value& params, const Value& data)
{
    const ModelUser& user = userModel();
    if (const Value starts = data["wager_free_ts"])
        user.attrs.set("wager_free_ts", starts);
    if (const Value counts = data["wager_free_count"])
        user.records.set("wager_free_count", counts);
    if (params["free"].toInt() == 0)
        return;
    // The map may not exist before the first free draw, and add() needs a record to write into.
    if (!user.attrs["wager_free_count"].isRecord())
        user.attrs.set("wager_free_count", Value::record());
    add(user.attrs["wager_free_count"], params["wager_id"].toText(), 1);
}

}

void CommandOpenAward::init()
{
    m_listeners.add(MainEvent::OPENAWARD_AGAIN, { this, &CommandOpenAward::drawAgain });
    m_listeners.add(MainEvent::OPENAWARD_SURE, { this, &CommandOpenAward::confirm });
    m_listeners.add(MainEvent::OPENAWARD_ONE, { this, &CommandOpenAward::drawOne });
    m_listeners.add(MainEvent::OPENAWARD_TEN, { this, &CommandOpenAward::drawTen });
}

void CommandOpenAward::clear()
{
    CommandBase::clear();
    // Emptying the set first also disarms callbacks that are still under way: loaded() finds
    // nothing to erase and returns. The old content tells whether the wait is still up.
    const bool wasLoading = !std::exchange(m_loading, {}).empty();
    if (const auto summoning = findModel<ModelOpenAward>()) {
        summoning->myAward = {};
        // A reveal cut short still owes its draw to the player.
        summoning->settle();
        if (wasLoading)
            gameModel().deleteWait(kLoading);
    }
}

void CommandOpenAward::viewMessage(const String& action, const Value& data)
{
    const auto screen = view<PanelOpenAward>();
    if (!screen)
        return;
    if (action == "show_list")
        screen->bindList(ModelOpenAward::listKinds());
    else if (action == "sure")
        closePanel(kReveal);
    else if (action == "open_one" || action == "open_ten" || action == "again")
        server<ServerOpenAward>()->send_wager(action, data);
}

void CommandOpenAward::serverMessage(const String& action, const Value& reply)
{
    // Without the model there is nowhere to park the reply, so nothing of it is applied.
    const auto summoning = findModel<ModelOpenAward>();
    if (!summoning)
        return;
    const Value params = reply["params"], data = reply["data"];
    if (action == "open_one" && view())
        advanceTutorial();
    // From here to owe() the steps run whether or not the screen is still open, since the draw has
    // happened on the server either way.
    userModel().attrs.set("wager_had_first", data["wager_had_first"]);
    advanceQuests(params["times"].toInt());
    takeFreeDraws(params, data);
    summoning->owe(data["syn_data"]);
    // With the screen gone there is no reveal to credit the cards, so the whole draw is credited
    // now.
    if (!view()) {
        summoning->settle();
        return;
    }

    summoning->myAward = reply;
    summoning->action = action;
    // goon() uses this kind to find the card that has to be redrawn.
    summoning->paramsType = params["wager_id"].toText();
    summoning->reward.clear();
    for (const Drawn& drawn : drawnOf(data["reward"]))
        if (drawn.isHero())
            summoning->reward.push_back(drawn.id);
    checkLoad();
}

// A figure that cannot be loaded counts as there.
void CommandOpenAward::checkLoad()
{
    // A set, because one draw can bring the same hero twice and its package must be awaited once.
    // Heroes without a row in cfg_Avatar are not awaited.
    std::set<String> packages;
    for (const String& hero : model<ModelOpenAward>().reward)
        if (const Value row = gameModel().cfg_Avatar[hero])
            packages.insert(row["res"].toText(hero));
    m_loading = packages; // Those of an earlier draw are no longer waited for.
    if (packages.empty()) {
        goon();
        return;
    }
    gameModel().addWait(kLoading);
    // Walks the local copy, since loaded() erases from m_loading during the loop. As m_loading was
    // filled beforehand, three packages that are all there start the reveal on the third, not the
    // first.
    for (const String& package : packages) {
        Tools::getTexture(package);
        constexpr bool kLoads = true;
        // True means there is nothing to wait for. Otherwise the callback reports later, and it
        // holds its own copy of the name because this set is gone by then.
        if (SkeletonManager::instance().check(
                package, {}, kLoads, { this, [this, package](const Ref<Skeleton>&) { loaded(package); } }))
            loaded(package);
    }
}

void CommandOpenAward::loaded(const String& package)
{
    // Ignores packages no longer awaited, and waits on while others are missing.
    if (m_loading.erase(package) == 0 || !m_loading.empty())
        return;
    gameModel().deleteWait(kLoading);
    goon();
}

void CommandOpenAward::goon()
{
    const auto screen = view<PanelOpenAward>();
    if (!screen)
        return;
    if (ViewManager::instance().exisit(kReveal))
        announce(MainEvent::OPENAWARD_AGAIN_INITUI);
    else
        screen->show_award();
    // Must precede the update below: it writes the new time and free flag into the kind's row,
    // which is then handed to the card. bindList() alone leaves existing cards as they are when
    // their number is unchanged.
    screen->bindList(ModelOpenAward::listKinds());
    const String kind = model<ModelOpenAward>().paramsType;
    screen->update(screen->slotOf(kind), gameModel().cfg_WagerNormal[kind]);
}
