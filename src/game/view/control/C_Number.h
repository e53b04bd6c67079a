#pragma once

#include "game/base/Component.h"
#include "platform/display/Tween.h"

#include <vector>

class Image;
class Texture;

// A whole number of digit pictures that can count up or down.
class C_Number final : public Component {
public:
    static constexpr const char* NUMBER_1 = "ui_bg_number_";
    static constexpr const char* NUMBER_2 = "ui_bg_powernumber_";

    explicit C_Number(const String& type); // The digits' textures without "0000" to "0009".

    void setText(int value);
    // Counts from the number that it last came to rest at, also while it is counting. Nothing happens, and
    // nothing is called, when it rests at that value already.
    void effect(int value, double time = 1000, Callback<void()> fun = {}); // Milliseconds.
    void over(); // Ends a running count at its goal.
    void setStaticText(const String& text, uint32_t color = 0xFFFFFF); // Digits and "+", for good.

    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "number"; }
    String shownText() const override { return m_shown; }

private:
    void show(int value);
    void count();

    const String m_type;
    std::vector<Ref<Texture>> m_textures;
    std::vector<Ref<Image>> m_nums;
    String m_shown;
    int m_settled = 0, m_target = 0;
    double m_startMs = 0, m_durationMs = 0;
    bool m_isCounting = false;
    Ref<Tween> m_tween;
    Callback<void()> m_fun;
};
