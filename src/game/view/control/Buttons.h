#pragma once

#include "game/view/control/C_Button.h"

#include <array>

struct IconButtonLook {
    String icon, text;
    String skin = C_Button::NORMAL1;
};

// A box without a height leaves the skin its own.
Ref<C_Button> placeIconButton(
    Container& parent, const IconButtonLook& look, const Rect& box, Callback<void()> onPress);

struct PagingLayout {
    double left = 0, right = 0, y = 0; // Of the outer top corners, or of the middles if they are centred.
    bool isCentred = false;
    double scale = 1;
    double glide = 0; // How far they sway outwards.
};

// Named "previous" and "next", in this order. They tell -1 and 1, even while they are greyed.
using PagingArrows = std::array<Ref<C_Button>, 2>;
PagingArrows placePagingArrows(
    Container& parent, const PagingLayout& layout, const Callback<void(int direction)>& onTurn);
