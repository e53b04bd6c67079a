#pragma once

#include "game/base/PanelBase.h"

// Base of the tower's pop-ups that offer two wide buttons above a note.
class HellChoice : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }

protected:
    enum class Row : uint8_t { Upper, Lower };

    void initChoice(int title, int note, int noteLineMax);
    Ref<C_Button> addChoice(Row row, const String& markup, Callback<void()> onPress);
};
