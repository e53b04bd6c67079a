#pragma once

#include "platform/value/Value.h"

// What developers chose for their test battles, kept on the device: banned units and ready flags.
class SingleLocalStore final {
public:
    SingleLocalStore(); // Reads the store.
    static SingleLocalStore& instance();

    bool checkWarriorBan(const String& id) const;
    bool autoWarriorBan(const String& id); // Toggles; answers whether it is banned now.
    void allWarriorBan(bool ban = true);

    int checkWarriorReady(const String& id, int team) const; // 1 or 2; 0 without a flag.
    // Types 1 and 2 toggle that flag in team 1; 3 and 4 toggle flags 1 and 2 in team 2.
    void setWarriorReady(const String& id, int type);
    void clearTeamReady(int team);

private:
    Value readyOf(int team) const;

    Value m_bans;
    Value m_ready;
};
