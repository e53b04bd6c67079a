#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"
#include "game/view/panel/hell/scene/HellMap.h"

class HellBoard;
class PanelHellSceneOperate;

// The tower, one room at a time: the player's figure walks in, meets the room's event and leaves by a corner.
// It is made anew after each battle; the run lives in the model. The events are in PanelHellSceneEvents.cpp.
class PanelHellScene final : public PanelBase {
public:
    enum class State : uint8_t {
        Placing,
        WalkingIn,
        AtEvent,
        WalkingToCentre,
        Choosing,
        WalkingOut,
        Waiting
    };

    PanelHellScene();
    ~PanelHellScene() override;

    void init() override;
    void clear() override;
    void close_Click(Event& event) override;
    std::string_view type() const override { return PANEL_TWO; }

    void initView(); // Once the run has a room. Twice is once.
    void nextMap(); // Shows the model's room.
    void jumpNextMap(const Value& rewards);
    void showActionEventOver(const Value& gains); // None when the reply had no delta.

    State state() const { return m_state; }

private:
    using Step = void (PanelHellScene::*)();

    void addTitle();
    void later(double seconds, Callback<void()> step); // In place of the one that is pending.
    void showGains(const Value& gains, Step next);
    void rewardClosed(const Value&);
    void tick(int second);
    void leave(const Value& = {});

    // Walking
    void makeNextMap(const char* action, int leftBy); // And sends that step.
    void setCurrentPosition(const String& position);
    void createUser();
    void walk(State state, double seconds, const String& goal, Step onArrival);
    void walkToCentre();
    void showArrows();
    void walkOut(int corner);
    void cornerReached();

    // Events
    static double effectSeconds(const String& id);
    void addCentreItem();
    void addBoss();
    void showEventPanel();
    void askAtSpring();
    void askQuiz();
    void challenge();
    void rivalStepsIn();
    void openChest(const Value& gains);
    void useSpring();
    void springWorks();
    void revealHero(const Value& gains);

    ModelHellScene& m_run;
    HellMap m_map;
    String m_currentPosition;
    State m_state = State::Placing;
    bool m_isBuilt = false, m_isClosed = false;
    std::optional<int> m_soundSecond; // When the next ambient sound is due.
    Step m_afterReward = nullptr;
    Ref<Animatable> m_pending;
    BusListeners m_listeners;

    Ref<HellBoard> m_board;
    Ref<Node> m_spring;
    Ref<Quad> m_darkness;
    Ref<C_TextField> m_floor;
    Ref<PanelHellSceneOperate> m_operate;
};
