#pragma once

#include "platform/display/Container.h"
#include "platform/value/Scope.h"

#include <optional>

class Quad;

// The tutorial's overlay: draws a step's mask, hands and story on the guide layer, and keeps touches off
// meanwhile. Which step shows is the business of ModelGuide. The masks are in GuideManagerMask.cpp.
class GuideManager final : public Object {
public:
    static GuideManager& instance();
    GuideManager();
    ~GuideManager() override;

    void registerLayer(Container& layer); // The tutorial model then reads the player's progress anew.
    void unregister();
    Container* layer() const { return m_layer.get(); } // Without one nothing is drawn.

    bool checkGuide(const String& group, int id) const; // It is due now.
    bool startGuide(const String& group, int id = 0) const;

    void addMaskAndStory(const Value& attrs); // In place of the last step. Pauses a battle.
    void clearLast(); // Only the step's drawing and its timers.
    void clear(); // Ends the tutorial unsaved; the battle goes on.
    void setShowAndHideGuide(bool flag);
    bool hasStep() const { return m_step != nullptr; } // Shown or hidden.
    // Since the player's last touch under the tutorial the step is the same, and no screen or pop-up has come
    // or gone.
    bool isWhereTouched() const;

    // Nothing can be tapped until it is hidden, a step is drawn, or the tutorial ends.
    void showTouchQuad();
    void hideTouchQuad();
    bool isHeld() const { return m_isHeld; }

private:
    struct Moment {
        String panel; // Its class; empty in the city.
        int id, step; // Of the tutorial.
        bool operator==(const Moment&) const = default;
    };
    static Moment moment();
    void screenTouched(Event& event);
    void raiseBlocker();
    void addStory(const Value& attrs);
    void showTestButtons();

    void addMask(const Value& attrs);
    void aimAtUnits(const Value& attrs);
    void addHole(const Value& mask, double alpha);
    void addFrame(const Rect& hole);
    void startTimers(const Value& mask);
    void stepTouched(Event& event);
    static Ref<Quad> makeCover(double alpha);

    Weak<Container> m_layer, m_root;
    std::optional<Moment> m_touched;
    Ref<Container> m_step; // Made for each step.
    Scope m_stepTimers;
    Ref<Quad> m_blocker;
    Scope m_blockerTimer;
    Ref<Container> m_testButtons;
    bool m_isHeld = false;
};
