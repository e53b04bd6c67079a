#pragma once

#include "platform/display/Node.h"
#include "platform/display/Painter.h"
#include "platform/text/TextLayout.h"

// A text in a fixed box: neither ever adapts to the other. It wraps at the box width; text larger than the
// box is drawn whole. New fields take no touches. Event: "textLink", bubbling (data: the link's target), when
// a link is tapped in link mode.
class TextField : public Node {
public:
    TextField(double width, double height, std::string_view text = {}, std::string_view font = kAppFont,
        double size = 25, uint32_t color = 0x030205);

    const String& text() const { return m_text; } // As it was set, with its markup.
    void setText(std::string_view text);
    void setMarkup(bool isMarkup); // Whether the text is read as markup; see Markup.h.

    const String& font() const { return m_style.font; }
    void setFont(std::string_view alias); // See Fonts.h.
    double size() const { return m_style.size; }
    void setSize(double size);
    uint32_t color() const { return m_style.color; }
    void setColor(uint32_t rgb);
    void setBold(bool isBold);
    bool italic() const { return m_isItalic; }
    void setItalic(bool isItalic); // Slants the glyphs, not the node.
    bool underline() const { return m_style.isUnderlined; }
    void setUnderline(bool isUnderlined);
    bool border() const { return m_hasBorder; }
    void setBorder(bool hasBorder); // A line around the box in the text's colour.
    double leading() const { return m_style.leading; }
    void setLeading(double leading); // On top of the line pitch of 1.2 x size.
    void setKerning(double kerning); // On top of each character's width.
    void setWraps(bool wraps);

    HAlign hAlign() const { return m_style.align; }
    void setHAlign(HAlign align);
    void setHAlign(std::string_view name) { setHAlign(horizontalAlign(name)); }
    VAlign vAlign() const { return m_vAlign; }
    void setVAlign(VAlign align);
    void setVAlign(std::string_view name) { setVAlign(verticalAlign(name)); }

    // A vertical gradient over each glyph, multiplied with the text's colour.
    void setVertexColors(uint32_t top, uint32_t bottom);

    // A text has one of the two; setting one replaces the other. The defaults of the glow read as an outline.
    struct Glow {
        uint32_t color = 0x030205;
        double alpha = 1; // Above 1, up to 10, hardens it.
        double blurX = 6, blurY = 6;
        double strength = 5;
    };
    struct Shadow {
        uint32_t color = 0x030205;
        double distance = 2;
        double angle = 45; // Degrees.
        double alpha = 1;
        double blurX = 4, blurY = 4;
        double strength = 1;
    };
    void setGlow(const Glow& glow);
    void setShadow(const Shadow& shadow);
    void clearEffect();

    // In link mode the text takes touches and raises "textLink".
    void setLinkMode(bool isLinkMode);

    // The rendered text in the field's units, also where it exceeds the box; right at once after any change.
    Rect textBounds() const;
    int lineCount() const;
    // For text input. Positions count UTF-16 units of the shown text.
    Rect caretRect(int position) const;
    int positionAt(Point point) const;

    void dispose() override;
    Rect measure() const override { return { 0, 0, m_width, m_height }; }
    void draw(Painter& painter) override;
    std::string_view typeName() const override { return "text"; }
    String shownText() const; // Without its markup.

protected:
    bool hasBox() const override { return true; }
    void setBox(double width, double height) override;
    // Device pixels of one of the field's units, for the sizes in markup.
    virtual double markupScale() const { return textContentScale(); }

private:
    enum class Effect : uint8_t { None, Glow, Shadow };
    // Quads on one page of glyphs; those of the effect lie below all others.
    struct Batch {
        Ref<Texture> page;
        bool isEffect = false;
        std::vector<MeshVertex> vertices;
    };

    template <class T> void change(T& field, const T& value); // Lays out anew when it differs.
    void looksChanged() { m_isMeshStale = true; }
    const TextLayout& layout() const;
    double offsetY() const; // Of the first line in the box.
    double meshScale(double drawnScale);
    void buildMesh(double scale);
    void addQuad(const Texture& page, bool isEffect, const Rect& pixels, const Rect& region, const Tint& top,
        const Tint& bottom, double baseline, double scale);
    void drawLines(Painter& painter) const;
    void onTouch(Event& event);
    int linkAt(Point point) const;

    String m_text;
    TextStyle m_style;
    double m_width, m_height;
    VAlign m_vAlign = VAlign::Top;
    Effect m_effect = Effect::None;
    bool m_isMarkup = false;
    bool m_isItalic = false;
    bool m_hasBorder = false;
    bool m_wraps = true;
    bool m_isLinkMode = false;
    uint32_t m_topColor = 0xFFFFFF, m_bottomColor = 0xFFFFFF;
    Glow m_glow;
    Shadow m_shadow;

    mutable TextLayout m_layout;
    mutable bool m_isLayoutStale = true;
    mutable bool m_isMeshStale = true;
    mutable uint32_t m_layoutFonts = 0; // The fonts' generation at the last layout.
    mutable double m_layoutScale = 0;

    std::vector<Batch> m_batches;
    double m_meshScale = 0; // Device pixels of a unit for which the glyphs were drawn.
    double m_drawnScale = 0;
    int m_steadyDraws = 0; // Drawings in a row at that scale.

    int m_pressedLink = -1;
    int m_pressedTouch = -1;
    Point m_pressedAt;
};
