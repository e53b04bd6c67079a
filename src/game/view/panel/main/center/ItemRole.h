#pragma once

#include "game/base/ItemBase.h"

#include <optional>

class C_TextField;
class C_TextPop;
class Skeleton;

// A figure that walks through the city in straight lines, with a name above it. Its data is a record
// {config, res}; its origin is its foot.
class ItemRole final : public ItemBase {
public:
    static constexpr std::string_view kSelf = "self", kPlayer = "player", kSneak = "sneak"; // The thief.
    static constexpr int kAppears = 0, kHurt = 1, kCaught = 3; // The thief's kinds of lines.

    static String speech(const Value& message); // As markup that fits a bubble.

    ItemRole(std::string_view type, const String& unit);
    ~ItemRole() override;

    void init() override;
    void clear() override;
    void setSkin(const String& unit);
    void setTouch(bool isTouch);

    // One that the skeleton lacks is "stand"; the one that plays goes on.
    void play(const String& animation);
    bool checkAnimationName(std::string_view animation) const;
    const String& animationName() const;

    // Walking
    void setPosition(double x, double y);
    void moveTo(double x, double y);
    void update(); // One step.
    int direction() const { return m_direction; }
    void setDirection(int direction); // -1 faces left, 1 right.
    std::optional<Point> target; // None while it stands.

    // Around it
    void headName(const String& text, int lv = 0, uint32_t color = 0xFFFF00);
    void clearName();
    void showPop(const String& text, int seconds, std::string_view direction = "textpop_left",
        Callback<void()> fun = {}, double w = 200, double x = -1, double y = 0);

    // The thief
    void showSneakPop(int kind);
    void showMist();
    void sneakGift(bool isPlayDead);
    int energy = -1; // How far to the sides he can still run.
    bool isDead = false; // Caught.

    const std::string_view type;
    std::string_view typeName() const override { return "walker"; }

private:
    void skeletonBuilt(const Ref<Skeleton>& skeleton);
    void animationEnded(Event& event);
    void touched(Event& event);
    bool isDragon() const { return data()["res"].toText().find('D') != String::npos; }
    void checkDirection();
    void checkSneakPoint();
    void tire(int way);
    void applyPerspective();

    Ref<Skeleton> m_skeleton;
    Ref<Node> m_touchBox;
    Point m_size;
    int m_request = 0; // The last skeleton asked for; earlier ones come too late.
    String actionName = "stand"; // Asked for before the skeleton was there.
    int m_direction = -1;
    double m_topScale = 1, m_bottomScale = 1, m_sceneHeight = 1;
    size_t m_tapAction = 0;
    bool m_isTouch = false;
    Ref<C_TextField> m_plate;
    std::optional<String> m_nameText;
    uint32_t m_nameColor = 0;
    Ref<C_TextPop> m_bubble;
};
