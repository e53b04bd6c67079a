/*
 * Builds ready-made buttons into a parent: one with an icon, or a pair of arrows for turning
 * pages. Both functions attach and place the button and tie its press to a callback that the
 * button's handler holds itself.
 */
#include "game/view/control/Buttons.h"

#include "game/utils/Config.h"
#include "game/view/control/C_IconButton.h"
#include "game/view/control/Place.h"
#include "game/view/control/Sway.h"

Ref<C_Button> placeIconButton(
    Container& parent, const IconButtonLook& look, const Rect& box, Callback<void()> onPress)
{
    const auto button = make<C_IconButton>(look.icon, look.text, look.skin);
    parent.addChild(button);
    button->setWidth(box.width);
    if (box.height > 0)
        button->setHeight(box.height);
    button->setPosition(box.x, box.y);
    button->on("triggered", [onPress = std::move(onPress)](Event&) { onPress(); });
    return button;
}

PagingArrows placePagingArrows(
    Container& parent, const PagingLayout& layout, const Callback<void(int)>& onTurn)
{
    const auto add = [&](const char* name, int direction, double x) {
        const auto holder = Place::group(parent, { x, layout.y });
        // Direction 1 makes the scale negative and so mirrors the picture. An arrow that isn't
        // centred then reaches left from x, which makes x its outer corner.
        holder->setScaleX(-direction * layout.scale); // The picture points left.
        holder->setScaleY(layout.scale);
        // With a glide of 10, a left arrow at 100 sways to 90 and a right one at 500 to 510.
        if (layout.glide != 0)
            sway(*holder, "x", x + direction * layout.glide, "linear");
        const auto arrow
            = Place::button(*holder, {}, Config::UI_BG_LEFT0, {}, [onTurn, direction] { onTurn(direction); });
        arrow->name = name;
        if (!layout.isCentred)
            arrow->setPosition(0, 0);
        return arrow;
    };
    return { add("previous", -1, layout.left), add("next", 1, layout.right) };
}
