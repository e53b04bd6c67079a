#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

class Animatable;
class Container;

// The running tutorial: where it stands in the step table.
class Guide final : public Object {
public:
    static constexpr int kUntimed = INT32_MIN; // Timed steps show at once.
    static constexpr int kNoClock = -1; // Timed steps never come due.

    Guide(String group, int id, int step, int ms = kUntimed);

    void addSteps(const Value& steps, bool isFront = false); // A list of step records, or one.

    String group;
    int id; // Each group is a row of ids, each id a row of steps.
    int step;
    int ms; // From 0 on the time of the battle's scene, which the battle writes.
    Value nextSteps; // A queue; while there is one, only its steps show.
};

// Leads the player from step to step; the GuideManager draws them. Screens tell it when what a step asked for
// was done. The start conditions are in ModelGuideConditions.cpp.
class ModelGuide final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelGuide";
    static constexpr const char* kOpening = "A"; // The group of the first-time tutorial.
    static constexpr int kFinished = -1; // Code of a group's end.

    ModelGuide();
    ~ModelGuide() override;
    void init(); // For the player and the stage of the moment.

    Ref<Guide> guide; // Null while no tutorial runs.

    bool isGuide() const { return guide != nullptr; }
    bool checkGuideIsOver() const { return !isGuide(); }
    bool openFightGuide() const;
    bool openAllGuide() const;

    // Start conditions
    static constexpr int kDue = 1, kDone = 0, kNotNow = -1;
    int checkGuide(const String& group, int id = 0, bool autoSave = true);
    bool hasAGuide() const; // The first-time tutorial is not over.
    bool hasFightGuide() const; // Its battle is due or being fought.
    bool startIfDue(const String& group);
    void cityReached(); // Starts what is due there, or ends a step that waited for the city.
    void menuUnfolded();

    // Running
    Ref<Guide> newGuide(const String& group, int id = 0, int step = 0, int ms = Guide::kNoClock) const;
    Ref<Guide> newGuideScene(
        const String& cid, int scene) const; // Steps of its victory; null without a list.
    bool startGuide(const Ref<Guide>& next); // False when tutorials are off, or no step is due.
    bool nextGuide(bool autoNextId = true); // False when no further step shows.
    bool prevGuide();
    void skipGuide(); // Ends it without saving.
    void finishGuide();

    // Around a request that a step asked for: nothing can be tapped meanwhile.
    void wait(bool isClearLast = true);
    void noWait();
    bool isWaiting() const;
    // The step shows again. If it cannot be done again, a feature's tutorial ends unsaved, and a stage of the
    // first-time tutorial begins anew in the city.
    void requestFailed();

    // The step table. A step is a record; 0 says that none is due now, none that there is nothing.
    Value getGuideAttrs(const Guide& at, int idAdd = 0, int stepAdd = 0, bool checkMs = true) const;
    Value getNextStepAttrs(bool checkMs = true) const;
    Value getPrevStepAttrs(bool checkMs = true) const;
    Value getNextIdAttrs(bool checkMs = true) const;
    Value getGuideList(const String& group, int id = 0) const;
    Value getData(const String& id) const; // A battle that only the tutorial has.
    bool checkSkipPanel(const Value& attrs) const;
    void formatAttrs(const Value& attrs) const; // Fits a drawing record to the stage's height, once.

    // Groups that the player has finished on this device
    bool hasGuide(const String& group) const; // In the table, and not done.
    void doneGuide(const String& group, bool isForce = false);
    void clearDoneGuide();
    static String getKey() { return "guideDone"; }

    // The one pointing hand for beginners, while no tutorial runs
    bool isHandGuide() const;
    void showHandGuide(Container* par, double x, double y, bool tag = false);
    void hideHandGuide();

private:
    static void save(const String& group, int code);
    bool isSwitchedOn() const; // Here: in a battle or outside.
    void show(const Value& step);
    void showLater(const Value& step, double seconds);
    void nextOfQueue();
    void nextByBattleClock();
    bool nextId();
    void beginStageAgain();
    int checkOpening(int id, bool autoSave) const;

    Value m_done = Value::record();
    double m_coverRate = 0; // Hundreds of units that the stage is higher than 960.
    Ref<Animatable> m_delayedStep;
    Weak<Object> m_hand;
};
