#pragma once

#include "platform/value/Event.h"

// Codes of the keys that games and text fields ask for. Letters and digits are their upper-case ASCII codes,
// F1 to F12 follow one another.
namespace KeyCode {
enum : int {
    Backspace = 8,
    Tab = 9,
    Enter = 13,
    Shift = 16,
    Control = 17,
    Alt = 18,
    Escape = 27,
    Space = 32,
    PageUp = 33,
    PageDown = 34,
    End = 35,
    Home = 36,
    Left = 37,
    Up = 38,
    Right = 39,
    Down = 40,
    Insert = 45,
    Delete = 46,
    NumpadPlus = 107,
    NumpadMinus = 109,
    F1 = 112,
    Equals = 187,
    Minus = 189,
    Backquote = 192,
    Back = 16777238, // Of phones and some keyboards. Cancelling the event keeps the game in front.
};
}

class KeyEvent final : public Event {
public:
    KeyEvent(std::string_view type, int code)
        : Event(type)
        , code(code)
    {
        cancelable = true;
    }

    int code;
    bool control = false;
    bool alt = false;
    bool shift = false;
};
