#pragma once

#include "platform/native/NativeLayer.h"
#include "platform/native/TextEdit.h"

// A field to type in, laid over the display tree. Place and size are design units of the tree: x content
// scale + viewport corner gives window pixels. It shows while it is on the native layer, above all but
// alerts. Events: those named below; keys come as KeyEvent, before the field acts on them.
class TextInput : public FocusNode {
public:
    static constexpr std::string_view kChange = "change"; // By the player, not by setText().
    static constexpr std::string_view kFocusIn = "focusIn";
    static constexpr std::string_view kFocusOut = "focusOut";
    static constexpr std::string_view kKeyDown = "keyDown";
    static constexpr std::string_view kKeyUp = "keyUp";
    // Never raised where the keyboard is a real one.
    static constexpr std::string_view kSoftKeyboardActivate = "softKeyboardActivate";
    static constexpr std::string_view kSoftKeyboardActivating = "softKeyboardActivating";
    static constexpr std::string_view kSoftKeyboardDeactivate = "softKeyboardDeactivate";

    enum class Lines { One, Several };

    TextInput(double width, double height, double fontSize, double x, double y, uint32_t color = 0,
        Lines lines = Lines::One);
    ~TextInput() override;

    String text() const { return m_edit.text(); }
    void setText(std::string_view text); // The limits below don't hold for it.
    uint32_t color() const { return m_field->color(); }
    void setColor(uint32_t rgb) { m_field->setColor(rgb); }
    void setMasked(bool isMasked);
    void setEditable(bool isEditable);
    const String& font() const { return m_field->font(); }
    void setFont(std::string_view alias);
    double fontSize() const { return m_fontSize; } // Design units.
    void setFontSize(double size);
    void setBold(bool isBold);
    HAlign align() const { return m_field->hAlign(); }
    void setAlign(HAlign align);
    void setMaxLength(int utf16Units) { m_edit.setMaxLength(utf16Units); } // 0: no limit.
    void setAllowed(std::string_view pattern) { m_edit.setAllowed(pattern); } // See AllowedCharacters.

    void select(int from, int to); // UTF-16 units; the caret stands at `to`.

    void place(); // Anew, after the tree's viewport has changed.
    Rect pixelRect() const { return { Node::x(), Node::y(), m_pixelWidth, m_pixelHeight }; }

    // Of all inputs that are on the layer.
    static std::vector<Ref<TextInput>> shown();
    static void setAllVisible(bool isVisible);
    static void placeAll();

    double x() const override { return m_designX; }
    double y() const override { return m_designY; }
    double width() const override { return m_designWidth; }
    double height() const override { return m_designHeight; }
    void setX(double x) override;
    void setY(double y) override;
    void setWidth(double width) override;
    void setHeight(double height) override;
    void setVisible(bool isVisible) override;

    Rect measure() const override { return { 0, 0, m_pixelWidth, m_pixelHeight }; }
    Node* hit(Point) override { return nullptr; } // The layer asks for inputs before all else.
    void draw(Painter&) override { } // They are drawn above the layer's other nodes.
    void drawOnTop(Painter& painter);
    std::string_view typeName() const override { return "input"; }
    String shownText() const override;

protected:
    bool hasBox() const override { return true; }
    void focusChanged(bool hasFocus) override;
    void pointed(TouchPhase phase, Point point) override;
    void key(KeyEvent& event) override;
    void typed(const String& text) override;
    void composing(const String& text, int caret) override;
    bool scrolled(Point point, double notchesRight, double notchesDown) override;
    std::optional<Rect> caret() const override;

private:
    void added(Event&);
    void removed(Event&);
    void updateField();
    double caretWidth() const;
    Rect caretInField() const;
    void keepCaretInView();
    template <class Draw> void walkLines(int from, int to, const Draw& draw) const;
    void drawSelection(Painter& painter) const;
    void drawCompositionLine(Painter& painter) const;
    int positionAt(Point point) const;
    int lineEdge(double x) const;
    int lineAway(int lines) const;
    void useClipboard(int code);
    void edit(const KeyEvent& key);
    void edited(bool isChanged);

    double m_designX, m_designY, m_designWidth, m_designHeight;
    double m_fontSize;
    double m_pixelWidth = 0, m_pixelHeight = 0;
    const Lines m_lines;
    Ref<TextField> m_field;
    TextEdit m_edit;
    String m_composition;
    int m_compositionCaret = 0; // UTF-16 units.
    bool m_isMasked = false;
    bool m_isEditable = true;
    Point m_scroll; // Of the field in the box, in pixels.
    double m_caretSinceMs = 0; // It blinks from the last change on.
    double m_pressedMs = -1e9;
    int m_pressedPosition = -1;
};
