#pragma once

#include "game/base/Component.h"

#include <variant>

class C_HtmlText;
class NineSliceTextures;
class Quad;
class Texture;
class ThreeSliceTextures;

// The push button of every screen. After a tap it ignores touches for half a second.
// Event: "triggered" {x, y}, the touch in stage units, also from a disabled button that still takes touches.
class C_Button : public Component {
public:
    // Skins
    static constexpr const char* SMALL = "ui_bg_small_0000";
    static constexpr const char* SMALL1 = "ui_bg_small_0001";
    static constexpr const char* SMALL2 = "ui_bg_small0";
    static constexpr const char* NORMAL = "ui_bg_normal3_0000";
    static constexpr const char* NORMAL1 = "ui_bg_normal0_0000"; // The most used one.
    static constexpr const char* NORMAL2 = "ui_bg_normal0_0002";
    static constexpr const char* NORMAL3 = "ui_bg_normal3_0001";
    static constexpr const char* NORMAL4 = "ui_bg_normal2";
    static constexpr const char* HELL_CLEAN = "ui_bg_hellclean";
    static constexpr const char* CIRCLE = "ui_bg_circle_0000";

    // Any other texture is shown as a plain picture. Without overShow it has no pressed look.
    explicit C_Button(const String& text = {}, const String& source = {}, bool overShow = true);
    ~C_Button() override;

    String text() const; // "" without a label.
    void setText(const String& text);
    void setFontColor(uint32_t rgb);
    void setFontSize(int size);
    void setFontBold(bool isBold);
    void setHAlign(const String& align);
    void setVAlign(const String& align);
    void textOffset(double x, double y); // Until the next change of size, text or font size.
    const Ref<C_HtmlText>& label() const { return m_textField; } // Null without a text.
    virtual void resize(); // Puts the label back into its place.

    // Of the skin, without the button's own scale. Known before the button is on the stage.
    double width() const override;
    double height() const override;
    void setWidth(double width) override;
    void setHeight(double height) override;

    bool overShow() const { return m_overShow; }
    void setOverShow(bool hasPressedLook) { m_overShow = hasPressedLook; }
    virtual void setHover(bool isPressed);
    // Disabled it is greyed, or with isUseOver shows its pressed skin, as a selected tab does. Only isTouch
    // decides whether it takes touches.
    void setEnabled(bool value, bool isUseOver = false, bool isTouch = true);
    bool getEnabled() const { return m_isEnabled; }

    void setSkin(Ref<Texture> texture); // Of a plain picture; setEnabled(true) puts the first one back.
    void skinNineSlice(const String& name); // For skins that are one.
    void skinNineSliceRect(const String& name, const Rect& rect);
    // Builds the button anew: its listeners are gone, and its owner clears it.
    void setSkin(const String& text, const String& source, bool overShow = true);

    void showGlow(const String& value = "button1", double gap = 0); // Once, until it is cleared.
    void clearGlow();
    void addClickRect(double w, double h); // A larger area that takes touches, around the button's middle.
    void clearClickRect();
    // Until then its touches do nothing, nor do they reach what lies below. A second keeps a player who taps
    // on from buying what came up, or was uncovered, under the finger.
    void rest(double ms = 1000);
    void this_OnTouch(Event& event);

    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "button"; }

private:
    using Look = std::variant<Ref<Texture>, Ref<ThreeSliceTextures>, Ref<NineSliceTextures>>;
    static Ref<Node> makeSkin(const String& source);
    static Look lookOf(const Node& skin);
    static void setLook(Node& skin, const Look& look);

    void build();
    void makeLabel();
    Node& pressedSkin(); // Made at first use; for most buttons the skin itself.
    void sizeChanged();
    void trigger(Point global);

    String m_text, m_source;
    bool m_overShow;
    bool m_isDown = false;
    Point m_pressedAt;
    bool m_isEnabled = true;
    double m_restsUntilMs = 0;
    Ref<Node> m_normal, m_over;
    Look m_look; // That of the enabled button.
    Ref<C_HtmlText> m_textField;
    Ref<Node> m_light;
    Ref<Quad> m_quad;
};
