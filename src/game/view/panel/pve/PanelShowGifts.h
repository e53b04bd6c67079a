#pragma once

#include "game/base/PanelBase.h"

// Lists the rewards that wait in ModelGame, of something not claimed yet or just given, and takes them from
// there. The central command opens it on "show_gifts".
class PanelShowGifts final : public PanelBase {
public:
    // Of the next opening: a text, then the icon of a currency and a second text unless they are empty.
    static inline String title, costId, title2;

    std::string_view type() const override { return PANEL_TOP; }
    void init() override;

private:
    void createUI();
    void createGifts(const std::vector<Value>& rows);
};
