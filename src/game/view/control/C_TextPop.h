#pragma once

#include "game/base/Component.h"
#include "platform/display/Tween.h"

class C_HtmlText;
class Image;
class NineSlice;

// A speech bubble: opens, holds its text for some seconds and closes. It takes no touches.
class C_TextPop final : public Component {
public:
    // Where the tail is.
    static constexpr std::string_view TEXTPOP_LEFT = "textpop_left";
    static constexpr std::string_view TEXTPOP_RIGHT = "textpop_right";
    static constexpr std::string_view TEXTPOP_TOP = "textpop_top";
    static constexpr std::string_view TEXTPOP_1 = "textpop_1"; // Chat
    static constexpr std::string_view TEXTPOP_2 = "textpop_2"; // Guide, without a tail

    explicit C_TextPop(
        double w, std::string_view direction = TEXTPOP_RIGHT, std::string_view type = TEXTPOP_1);

    // Whole seconds; 0 shows it at once and keeps it. Each show replaces the callback of the one before.
    void show(const String& text, int time = 5, Callback<void()> fun = {});
    void reset(); // Hides it at once and calls the callback.
    bool isPlaying() const { return m_isPlaying; }
    void removeTweens();
    void setText(const String& markup); // Without an effect; the bubble keeps its size.
    void setFontColor(uint32_t rgb);
    void setFontSize(int size);

    double width() const override { return m_baseWidth; }
    double height() const override { return m_height; }

    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "bubble"; }

private:
    void initChat();
    void initGuide();
    void placeText(const String& markup, double boxHeight);
    void close();

    const double m_baseWidth;
    const String m_direction;
    const bool m_isGuide;
    Ref<NineSlice> m_skin;
    Ref<Image> m_tail;
    Ref<C_HtmlText> m_text;
    Ref<ClipRect> m_clip;
    double m_width = 0, m_height = 0; // Of the last show.
    int m_holdSeconds = 0;
    bool m_isPlaying = false;
    Callback<void()> m_fun;
};
