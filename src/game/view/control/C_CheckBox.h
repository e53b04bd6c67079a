#pragma once

#include "game/base/Component.h"

class C_Button;
class C_TextField;
class Image;

// A box to tick with a text beside it; it starts unticked. Event: "triggered", after each change.
class C_CheckBox final : public Component {
public:
    static constexpr const char* SKIN0 = "ui_bg_check_";

    explicit C_CheckBox(const String& text, const String& skin = SKIN0);

    bool isSelect() const { return m_isSelect; }
    void setText(const String& text);
    void setFontSize(int size);
    void setFontColor(uint32_t rgb);

    void init() override;

private:
    void onBox(Event& event);

    const Ref<C_Button> m_box;
    const Ref<Image> m_tick;
    const Ref<C_TextField> m_label;
    bool m_isSelect = false;
};
