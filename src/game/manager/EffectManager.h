#pragma once

#include "platform/display/Container.h"

#include <deque>

// Short feedback for the player: toasts, and notices that scroll across the screen one at a time.
class EffectManager final : public Object {
public:
    struct Notice {
        String info;
        uint32_t color;
    };

    static EffectManager& instance();

    void addBarrage(const String& info, uint32_t color = 0xFFFFFF); // Queues a notice; "" is none.
    const std::deque<Notice>& notices() const { return m_notices; } // Those that wait, the oldest first.

    // Places between 0 and 1 are parts of the stage, others units. A text that comes again within 1.5 s is
    // dropped unless told otherwise.
    void showText(const String& value, double x = 0.5, double y = 0.5, uint32_t color = 0xFFFFFF,
        bool isAddBg = true, Container* parent = nullptr, const String& fontName = {}, bool isIgnore = false);
    // One after the other, half a second apart.
    void showTexts(const std::vector<String>& value, double x = 0.5, double y = 0.5,
        uint32_t color = 0xFFFFFF, bool isAddBg = true, Container* parent = nullptr,
        const String& fontName = {}, bool isIgnore = false);
    const String& lastText() const { return m_lastText; } // Of the last toast that was let through.

private:
    std::deque<Notice> m_notices;
    String m_lastText;
    double m_lastTimeMs = -1;
};
