#pragma once

#include "game/base/Component.h"
#include "platform/display/Tween.h"

#include <deque>
#include <optional>

class C_HtmlText;

// A progress bar. Its fill can run over several full laps: a hero that gains two levels and ends at 30 % is
// update(2.3), a negative value runs down the same way.
class C_Bar final : public Component {
public:
    // With a rectangle a picture has three parts: x wide the first, y the middle one, and it is stretched to
    // the width if that isn't 0. time: seconds of a lap. With isCheckToEmpty a bar that ends on a full lap
    // shows empty.
    C_Bar(const String& bg1, const String& bg2, std::optional<Rect> rect1 = {},
        std::optional<Rect> rect2 = {}, double time = 0.5, bool isCheckToEmpty = false);

    // fun comes delayTime seconds after the whole animation; the next update replaces it.
    void update(double percent, Callback<void()> fun = {}, double delayTime = 0.5);
    void percent(double value, bool isCheck = true); // At once, 0 to 1.
    double shownPercent() const; // Of the fill, as it stands now.
    void setSkin(const String& source); // Of the fill; during an animation at its end.
    void setText(const String& markup);
    const Ref<C_HtmlText>& label() const { return m_text; }
    void offset(double x, double y); // Of the fill.
    void offsetText(double x, double y);
    void setBarScale(double scale); // Of background and fill, not of the label.

    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "bar"; }

private:
    struct Step {
        double value;
        bool isInstant;
    };
    static Ref<Node> makePart(const String& source, const std::optional<Rect>& rect);
    void queue(double percent);
    void next();
    void finish();
    void show(double value);
    void applySkin(const String& source);

    const String m_backName;
    String m_fillName;
    const std::optional<Rect> m_backRect, m_fillRect;
    const bool m_isEmptiedWhenFull;
    Ref<Node> m_back, m_fill;
    Ref<Container> m_fillHolder; // Carries the clip.
    Ref<ClipRect> m_clip;
    Ref<C_HtmlText> m_text;
    double m_fullWidth = 0;
    std::deque<Step> m_steps;
    bool m_isAnimating = false;
    double m_lastValue = 0; // At the end of what is queued.
    double m_stepSeconds; // Falls with each step, for good.
    double m_delaySeconds = 0.5;
    Ref<Tween> m_tween;
    String m_waitingSkin;
    Callback<void()> m_fun;
};
