#pragma once

#include "platform/value/Object.h"

#include <vector>

// The units that a test battle can show. Each list is made on first use and kept for the whole run.
class SingleTools final {
public:
    SingleTools() = delete;

    static const std::vector<String>& getWarriorIdList(); // Heroes and monsters with skills and a skeleton.
    static const std::vector<String>& getAvatarList();
    static const std::vector<String>& getDragonIdList();

    // One that is not banned, if one turns up; empty when there is no unit at all.
    static String getRandomWarriorId();
    static String getRandomAvatarId();
};
