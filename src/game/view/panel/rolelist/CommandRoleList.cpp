/*
 * Prepares the hero list for its panel and handles recruiting. A cell's ROLE_UNLOCKAVATAR event
 * becomes a server request; the reply is searched for the new hero, then applied to the user
 * model, and the list is built anew from that model. buildRows also refills the shared list in the
 * hero model, so its order is the order of the rows.
 */
#include "game/view/panel/rolelist/CommandRoleList.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/rolelist/PanelRoleList.h"
#include "game/view/panel/rolelist/ServerRoleList.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

constexpr int kRecruitedText = 20143;
constexpr size_t kColumns = 2;

// Five heroes become rows of two, two and one. The index counts from 0 in each call, so it is a
// position within heroes, not within the whole list.
void addPairs(const Value& rows, const ModelUser::Avatars& heroes)
{
    for (size_t i = 0; i < heroes.size(); ++i) {
        if (i % kColumns == 0)
            rows.push(Value::list());
        rows[rows.size() - 1].push(Value::record({ { "hero", Value::owning(heroes[i]) }, { "index", i } }));
    }
}

// Before the reply is applied. Empty when it brings nobody.
String newHeroOf(const Value& data)
{
    // A whole sync also lists the heroes the player already has, so these are skipped; in a
    // partial one the first id with a warrior config is taken.
    const bool isWhole = data["syn_all_data"].isRecord();
    for (const String& id : data[isWhole ? "syn_all_data" : "syn_data"]["avatars"].keys())
        if (WarriorData::getConfig(id) && !(isWhole && userModel().avatars.has(id)))
            return id;
    return {};
}

}

void CommandRoleList::init()
{
    m_listeners.add(MainEvent::ROLE_UNLOCKAVATAR, { this, &CommandRoleList::ROLE_UNLOCKAVATAR });
    m_listeners.add(MainEvent::ROLE_UPDAELIST, { this, &CommandRoleList::ROLE_UPDAELIST });
}

void CommandRoleList::clear()
{
    // Asked before the base class clears, since the view may be gone afterwards. The tags are
    // refreshed only if the list was really open.
    const bool wasOpen = view() != nullptr;
    CommandBase::clear();
    const auto quests = findModel<ModelTask>();
    if (!wasOpen || !quests)
        return;
    quests->checkAllTag();
    announce(MainEvent::UPDATE_BAG);
    announce(MainEvent::UPDATE_MENU_TAG);
}

Value CommandRoleList::buildRows()
{
    ModelRole& heroes = model<ModelRole>();
    heroes.initRoleList();
    ModelUser::Avatars missing;
    // Locked heroes with isCom at 1 join the front group; the rest go below the separator, those
    // with the highest fragment value first. Both sorts are stable, so equal heroes keep their
    // order.
    for (const auto& hero : heroes.lock)
        (hero->isCom == 1 ? heroes.list : missing).push_back(hero);
    std::ranges::stable_sort(heroes.list, ModelUser::isShownBefore);
    std::ranges::stable_sort(missing, std::greater(), [](const auto& hero) { return hero->fragment; });

    const Value rows = Value::list();
    addPairs(rows, heroes.list);
    if (!missing.empty())
        rows.push(Value::list());
    addPairs(rows, missing);
    return rows;
}

void CommandRoleList::viewMessage(const String& action, const Value&)
{
    if (const auto panel = view<PanelRoleList>(); panel && action == "init")
        panel->bind(buildRows());
}

void CommandRoleList::ROLE_UPDAELIST(const Value&) { viewMessage("init", {}); }

void CommandRoleList::ROLE_UNLOCKAVATAR(const Value& data)
{
    server<ServerRoleList>()->send_UnlockAvatar("unlock", Value::record({ { "aid", data["aid"] } }));
}

void CommandRoleList::serverMessage(const String& action, const Value& reply)
{
    if (action != "unlock")
        return;
    const Value data = reply["data"];
    // This must happen before setData below: once the reply is applied, the new hero counts as
    // owned and a whole sync would no longer reveal it.
    const String id = newHeroOf(data);
    if (!id.empty() && view()) {
        SoundManager::instance().playSound("rolestarup");
        announce(MainEvent::SHOW_AVATAR, Value::record({ { "id", id } }));
    }
    if (model<ModelTask>().getTaskIsComplete("avatar_num"))
        announceTag(ModelTask::TAG_TASK, true);
    const bool isWhole = data["syn_all_data"].isRecord();
    userModel().setData(data[isWhole ? "syn_all_data" : "syn_data"], false, isWhole);
    announce(MainEvent::UPDATE_HEAD);
    // The rows are rebuilt only now, so that they show the heroes as the reply left them.
    viewMessage("init", {});
    if (!id.empty())
        toast(kRecruitedText);
}
