#pragma once

#include "platform/native/TextInput.h"

// A field to type in above the display tree, placed in the tree's units. It is made, put on the native layer
// and taken off once. Its text events are those of TextInput.
class C_NativeText final : public TextInput {
public:
    C_NativeText(double width, double height, int fontSize, double x, double y, uint32_t color = 0x000000,
        bool multiline = false);

    void setMaskAsPassword(bool isMasked) { setMasked(isMasked); }
    void setFontFamily(std::string_view family) { setFont(family); }
    void setFontWeight(std::string_view weight) { setBold(weight == "bold"); } // Or "normal".
    void setMaxChars(int count) { setMaxLength(count); }
    void setRestrict(std::string_view pattern) { setAllowed(pattern); } // "[a-zA-Z0-9@._]"
    using TextInput::setAlign;
    void setAlign(std::string_view name) { setAlign(horizontalAlign(name)); }
    void refresh() { place(); }

    // For the boxes of the developers' console, which keeps their histories.
    void openUndo(); // Ctrl+Z, Ctrl+Y, and F1 to close the console.
    int getIndex() const; // -1 unless it is a box of the open console.
    void saveUndo();
    void backUndo();
    void nextUndo();

private:
    void undoKey(Event& event);
};
