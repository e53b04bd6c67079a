#pragma once

#include "game/base/Component.h"
#include "platform/text/TextField.h"

#include <optional>

class Quad;

// A text in a fixed box, which is estimated where no size is given. Labels let touches through, but for links
// and the click rectangle. Settings may come before or after it is on the stage. Events, bubbling:
// "triggered" {x, y} for a tap on the click rectangle, "textLink" (the link's target).
class C_TextField : public Component {
public:
    static constexpr double kEstimated = -1;

    C_TextField(const String& text, double w = kEstimated, double h = kEstimated, int size = 25,
        uint32_t color = 0x030205, std::string_view hAlign = "left", std::string_view vAlign = "top",
        bool isLinkText = false);
    ~C_TextField() override;

    const String& text() const { return m_textField->text(); }
    virtual void setText(const String& text) { m_textField->setText(text); }
    void setTextIsFlatten(const String& text, bool isFlatten = false); // The same. Nothing calls it.

    uint32_t fontColor() const { return m_textField->color(); }
    void setFontColor(uint32_t rgb) { m_textField->setColor(rgb); }
    int fontSize() const { return static_cast<int>(m_textField->size()); }
    void setFontSize(int size) { m_textField->setSize(size); }
    void setFontName(std::string_view font) { m_textField->setFont(font); }
    void setFontBold(bool isBold) { m_textField->setBold(isBold); }
    double fontLeading() const { return m_textField->leading(); }
    void setFontLeading(double leading) { m_textField->setLeading(leading); }
    // A gradient over each glyph: its top colour and its bottom colour.
    void setFontVertexColors(uint32_t top, uint32_t bottom) { m_textField->setVertexColors(top, bottom); }
    void setHAlign(std::string_view align) { m_textField->setHAlign(align); } // "left", "center", "right"
    void setVAlign(std::string_view align) { m_textField->setVAlign(align); } // "top", "center"
    void setBorder(bool hasBorder) { m_textField->setBorder(hasBorder); }
    void setUnderline(bool isUnderlined) { m_textField->setUnderline(isUnderlined); }
    void setItalic(bool isItalic);

    void setTouchable(bool isTouchable) override; // Of the text alone, not of the click rectangle.

    // The box as it was made. Setting them changes the box in which the text is laid out, not what they
    // answer.
    double width() const override { return m_width; }
    double height() const override { return m_height; }
    void setWidth(double width) override { m_textField->setWidth(width); }
    void setHeight(double height) override { m_textField->setHeight(height); }
    Rect textBounds() const; // Of the rendered text in the box; empty before the label is on the stage.

    // At most one of the two; the last call wins. Before the label is on the stage the shadow wins, and of a
    // glow only the colour counts.
    void shadowFilter(uint32_t color, double distance = 2, double angle = 45, double alpha = 1,
        double blurX = 4, double blurY = 4, double strength = 1);
    void filterColor(uint32_t color = 0x030205, double alpha = 1, double blurX = 6, double blurY = 6,
        double strength = 5); // A glow that reads as an outline.
    void filterClear();

    void addClickRect(double w, double h); // Around the middle of the box.
    void clearClickRect();

    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "label"; }

protected:
    const Ref<TextField>& textField() const { return m_textField; }

private:
    void onClickRect(Event& event);

    const double m_width, m_height;
    const Ref<TextField> m_textField;
    std::optional<uint32_t> m_glowColor; // Asked for before the label was on the stage.
    std::optional<TextField::Shadow> m_shadow;
    Ref<Quad> m_quad;
};
