#pragma once

#include "platform/display/Container.h"

#include <optional>

class C_TextField;
class PanelFight;
class ProgressBar;
class Quad;
class Warrior;

// Turns touches on the battlefield into requests: an ultimate, the rage game and its strokes, a swap with a
// hero dragged from the bench. The next tick carries them out.
class FightDrag final : public Object {
public:
    static constexpr int AIM_DELAY_MS = 300; // A new aim holds this long, wherever the finger goes.

    struct Gesture {
        int x1, y1; // The start; of a bench drag, the hero's head.
        int x2, y2; // The last sampled point.
        int sx = 0, sy = 0; // The last sampled step.
        bool out = false; // A bench drag has left the strip once.
    };
    // How a unit is picked.
    enum class Pick : uint8_t {
        Body, // The point lies on it.
        Column, // It stands above or below the point.
        LowHp, // It is worst off, wherever it stands.
    };
    using Warriors = std::vector<Ref<Warrior>>;

    explicit FightDrag(PanelFight& screen);
    ~FightDrag() override;

    // Touches: FightDrag.cpp
    void init();
    void addWarriorIcon();
    void onTouch(Event& event);
    static void updateBodyRect(const Warriors& list);
    static Ref<Warrior> checkHitWarrior(Point point, const Warriors& teamList, Pick pick = Pick::Body);
    static bool checkHitWarriorOnly(Point point, Warrior& warrior, Pick pick = Pick::Body);
    void getAllDrop();
    void clearAllDrop();
    void clearScene();
    void clear();

    // Bench drags: FightDragBench.cpp
    Warriors getSrcAimList() const;
    bool checkOverSrc(int x, int y) const;
    Node* getSrcIcon() const;
    static String getDragBlendMode();
    void startDrag();
    void startDragObj();
    void cancelDragObj();
    void setAim(Warrior* unit);
    void refreshAim();
    void clearDragObj();
    void clearAim();

    // The rage game: FightDragRage.cpp
    void startRageWarrior();
    void refreshRageBar();
    void injuredRageWarrior(double angle);
    void clearRageBar();
    void clearRageGuide();
    void clearRage();

    std::optional<Gesture> dragObj;
    Ref<Warrior> src; // The bench hero that is dragged.
    Ref<Warrior> aimWarrior; // The fighter that it would replace.
    Ref<Node> aimSpr, srcSpr, lineSpr;
    std::optional<double> aimTime; // Milliseconds since the start of the application.

    Ref<Node> rageGuideSpr;
    std::optional<double> rageTime; // Of the last counted stroke.
    int rageCombo = 0;
    Ref<ProgressBar> rageBar;
    Ref<Container> rageSprite; // Holds the cuts; the controller makes it.
    Ref<Container> rageComboSpr;
    Ref<C_TextField> rageNumber;

private:
    Ref<Touch> followedTouch(const TouchEvent& event);
    void touchBegan(int x, int y);
    void touchMoved(int x, int y);
    void touchEnded(const Touch& touch);
    void touchField(Point point);
    void pressBench(int x);
    void dragTo(int x, int y);
    void addMarkers();
    void judgeDrop(const Warrior* aim);
    void addComboCounter();
    void showCombo();

    PanelFight& m_screen;
    Ref<Quad> m_area;
    std::optional<int> m_touchId; // The finger that is followed.
    Ref<Animatable> m_heldMove; // Its last move, until a new aim has held long enough.
};
