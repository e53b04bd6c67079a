/*
 * Holds the bans and the ready flags in memory, loaded once when the store is made. Questions are
 * answered from memory, and every change writes the whole record concerned back to the device,
 * shared by all players on it.
 */
#include "game/view/layer/single/SingleLocalStore.h"

#include "game/utils/LocalStore.h"
#include "game/view/layer/single/SingleTools.h"

namespace {

constexpr std::string_view kBanKey = "WarriorBanList";
constexpr std::string_view kReadyKey = "WarriorReadyList";
constexpr bool kPerPlayer = false, kDeviceWide = true;

Value orEmpty(const Value& record) { return record.isRecord() ? record : Value::record(); }

Value load(std::string_view key) { return orEmpty(LocalStore::getObject(key, kPerPlayer, kDeviceWide)); }

void save(std::string_view key, const Value& value)
{
    LocalStore::setObject(key, value, kPerPlayer, kDeviceWide);
}

// A unit has at most one flag in a record. From 1, asking for 2 replaces it; asking for 2 again
// removes it.
void toggle(const Value& flags, const String& id, int flag)
{
    if (flags[id] == flag)
        flags.erase(id);
    else
        flags.set(id, flag);
}

}

SingleLocalStore::SingleLocalStore()
    : m_bans(load(kBanKey))
    , m_ready(load(kReadyKey))
{
    // Both teams get a record even on a first run or after unreadable data, so readyOf has
    // something to change.
    for (const char* const team : { "t1", "t2" })
        m_ready.set(team, orEmpty(m_ready[team]));
}

SingleLocalStore& SingleLocalStore::instance()
{
    static SingleLocalStore store;
    return store;
}

bool SingleLocalStore::checkWarriorBan(const String& id) const { return m_bans[id].toBool(); }

bool SingleLocalStore::autoWarriorBan(const String& id)
{
    toggle(m_bans, id, 1);
    save(kBanKey, m_bans);
    return checkWarriorBan(id);
}

// Lifting the bans clears the record, including ids that the unit list no longer holds.
void SingleLocalStore::allWarriorBan(bool ban)
{
    if (ban)
        for (const String& id : SingleTools::getWarriorIdList())
            m_bans.set(id, 1);
    else
        m_bans.clear();
    save(kBanKey, m_bans);
}

// Any team number other than 1 means team 2.
Value SingleLocalStore::readyOf(int team) const { return m_ready[team == 1 ? "t1" : "t2"]; }

int SingleLocalStore::checkWarriorReady(const String& id, int team) const
{
    return readyOf(team)[id].toInt();
}

void SingleLocalStore::setWarriorReady(const String& id, int type)
{
    // Type 4 gives team 2 and flag 2, type 3 gives team 2 and flag 1. Other types change nothing.
    if (type >= 1 && type <= 4)
        toggle(readyOf(type <= 2 ? 1 : 2), id, type % 2 == 1 ? 1 : 2);
    save(kReadyKey, m_ready);
}

void SingleLocalStore::clearTeamReady(int team)
{
    readyOf(team).clear();
    save(kReadyKey, m_ready);
}
