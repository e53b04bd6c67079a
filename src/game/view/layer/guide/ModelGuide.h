#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The running tutorial: where it stands in the step table.
class Guide final : public Object {
public:
    Guide(String group, int id, int step, int ms);

    String group;
    int id; // Each group is a row of ids, each id a row of steps.
    int step;
    int ms; // Clock of timed steps; -1 has none.
};

// Leads the player from step to step. Screens tell it when what a step asked for was done. Spellings are
// given.
class ModelGuide final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelGuide";

    Ref<Guide> guide; // Null while no tutorial runs.

    bool isGuide() const { return guide != nullptr; }
    bool checkGuideIsOver() const { return !isGuide(); }

    static constexpr int kDue = 1, kDone = 0, kNotNow = -1;
    int checkGuide(const String& group, int id = 0, bool autoSave = true);

    Ref<Guide> newGuide(const String& group, int id = 0, int step = 0, int ms = -1) const;
    bool startGuide(const Ref<Guide>& next); // False when the step table has no such step.
    bool nextGuide(bool autoNextId = true); // False once the tutorial is over.
    void skipGuide(); // Ends it without saving.
    void finishGuide();

    // Around a request that a step asked for.
    void wait(bool isClearLast = true);
    void noWait();
    bool isWaiting() const { return m_isWaiting; }

private:
    Value stepRecord(const Guide& at, int idAdd = 0, int stepAdd = 0) const; // None when there is none.

    bool m_isWaiting = false;
};
