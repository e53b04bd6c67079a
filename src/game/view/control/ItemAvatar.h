#pragma once

#include "game/base/ItemBase.h"
#include "game/utils/Vector2D.h"
#include "platform/display/Scheduler.h"

#include <array>

class C_TextField;
class C_TextPop;
class Quad;
class Skeleton;
class WarriorConfig;

// The animated figure of a hero, monster or dragon. Its data is a record {config, res}; see
// Tools::getWarrior. A tap plays its next action, and it speaks in bubbles. Settings may come before its
// skeleton is loaded, and outlive a change of data. The figure itself is never scaled, only what stands in
// it.
//
// The walking of figures is in ItemAvatarWalk.cpp: whoever owns the scene gives it a type and a target, then
// calls update() once a frame. Nothing in the game does: the city's people are ItemRole.
class ItemAvatar : public ItemBase {
public:
    // What units do when they are idle; the battle's figures too.
    static constexpr std::array<std::string_view, 5> MOVEMENT_NPC { "cheer0", "a00", "a10", "a20", "a30" };
    static constexpr std::string_view MOVEMENT_DRAGON = "a10";

    ItemAvatar();
    ~ItemAvatar() override;

    void init() override;
    void clear() override;

    WarriorConfig* config() const; // Null for dragons and unknown units.
    Skeleton* getArmatureClip() const { return m_skeleton.get(); } // Null before it is loaded.

    // Actions. An action "…0" is followed by its "…1"; then the figure stands again, and `fun` is called. It
    // is called at once while there is no skeleton, or when that action is the last one started.
    void play(const String& name, Callback<void()> fun = {});
    void action(); // The next idle one.
    void random(
        Callback<void()> fun = {}); // Any idle one; `fun` hears the end of this and of every later action.
    void start();
    void stop();
    const String& animationName() const; // The last one started; "" without a skeleton.
    void setSkin(const String& id); // Of another unit, without building it anew.

    // Touches
    bool isRandom = false; // A tap plays the next idle action ...
    bool isSound = false; // ... and the unit speaks.
    bool isAction() const { return m_isAction; } // Until the action of a tap has ended.
    void setTouch(bool isTouch);
    double width() const override { return m_touchWidth; }
    double height() const override { return m_touchHeight; }
    void clickRectangle(int w, int h);
    std::optional<Rect> getRect() const; // In the parent.

    // Looks
    double scaleX() const override { return m_figureScaleX; }
    double scaleY() const override { return m_figureScaleY; }
    void setScaleX(double scale) override;
    void setScaleY(double scale) override;
    const String& blend() const override { return m_figureBlend; }
    void setBlend(std::string_view text) override;
    void setGray(bool isGray);
    void setFlash(bool isFlash); // Off, it stands still.
    void setRate(double rate); // Of its time.

    // Around it
    void headName(const String& name, uint32_t color = 0xFFFF00);
    void clearName();
    // Text is markup. The width and the look of the first bubble stay.
    void showPop(const String& text, int time, std::string_view direction = "textpop_left",
        Callback<void()> fun = {}, double w = 200, double x = -1, double y = 0);
    static constexpr int kChatBubble = 0, kGuideBubble = 1;
    void showGuidePop(const String& text, int type, int time, std::string_view direction = "textpop_left",
        Callback<void()> fun = {}, double w = 200, double x = 0, double y = 0);
    void showEffect();
    void showMist();
    void setWing();

    Value tag; // Free for the owner.

    // Walking
    static constexpr int SELF = 0, PLAYER = 1, SNEAK = 2; // The thief.
    int type() const { return m_type; }
    void setType(int type); // With its top speed.
    double maxSpeed = 15; // Units a frame.
    Vector2D velocity;
    bool isMove = false; // Taps do nothing meanwhile.
    bool isDead = false;
    const Vector2D& position() const { return m_position; }
    using Node::setPosition;
    void setPosition(const Vector2D& position) { setPosition(position.x, position.y); }
    void setX(double x) override;
    void setY(double y) override;
    bool isTime() const { return m_isTime; } // False while it pauses after a walk.

    void seek(const Vector2D& target);
    void flee(const Vector2D& target);
    void pursue(const ItemAvatar& other); // Flees from where the other one is heading.
    void update();
    double getScale(double y) const; // Of a figure at this height of the scene.
    void moveComplete(bool isRandomPause = true);

    void energyBar(double value); // How far the thief can run.
    void injuredAndRun(const ItemAvatar& finder);
    void showSneakPop(int kind = 0);
    void sneakGift(bool isPlayDead = true);

    std::string_view typeName() const override { return "figure"; }

private:
    String res() const { return data()["res"].toText(); }
    bool isDragon() const { return res().starts_with('D'); }

    void load(const String& package);
    void skeletonBuilt(const Ref<Skeleton>& skeleton);
    void releaseSkeleton();
    void addHitArea(double pivotY);
    void applySettings();
    void startAction(const String& name);
    void actionEnded(Event& event);
    void onTouch(Event& event);
    void speak() const;
    void placeName();
    C_TextPop& bubble(double w, std::string_view direction, std::string_view skin);
    void placeBubble(std::string_view direction, double highest);

    void walk();
    bool checkArrival();
    void checkEdges();
    void collapse();
    void look(double directionX);
    void applyPerspective();

    Ref<Skeleton> m_skeleton;
    Ref<Container> m_back, m_middle, m_front;
    Ref<Quad> m_hitArea;
    int m_touchWidth = 0, m_touchHeight = 0;
    int m_request = 0; // The last skeleton asked for; earlier ones come too late.

    String m_asked; // The last action asked for.
    Callback<void()> m_done;
    Callback<void()> m_idle;
    bool m_isIdleAsked = false;
    size_t m_nextAction = 0;
    bool m_isAction = false;

    bool m_isTouch = true, m_isFlash = true, m_isGray = false;
    double m_rate = 1;
    double m_figureScaleX = 1, m_figureScaleY = 1;
    String m_figureBlend = "normal";

    Ref<C_TextField> m_name;
    Ref<C_TextPop> m_bubble;
    Ref<Node> m_wing, m_power, m_magic;

    int m_type = SELF;
    Vector2D m_position;
    std::optional<Vector2D> m_target;
    bool m_isArrived = false;
    bool m_isTime = true;
    double m_stamina = 0;
    bool m_isRunOver = true;
    Weak<const ItemAvatar> m_finder;
};
