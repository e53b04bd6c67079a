#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The rules of the main and daily quests: what can be claimed now, and progress between two replies.
class ModelTask final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelTask";
    static constexpr std::string_view TAG_TASK = "tag_task";

    bool getTaskIsComplete(const String& kind) const;
    bool getEverydayTaskIsComplete(const String& kind) const;
    bool checkTaskIsComplete() const; // Any main quest.
    bool checkEverytaskIsComplete() const; // Any daily quest.
    void checkAllTag() const; // Tells the menu whether anything can be claimed.

    // Won battles that count for the current step, until the server's next count. The stage is its chapter
    // and its place there.
    void updateTask(const String& type, int index, int times = 1) const;
    void updateCombatmainadvance(const String& id, int index, int times = 1) const;
    void updateCombatmaintimesadvance(const String& id, int index, int times = 1) const;

private:
    bool isOpen(const String& kind) const;
    static void addProgress(const String& kind, const String& battleId, int index, int times);
};
