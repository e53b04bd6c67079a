#pragma once

#include "game/base/ItemBase.h"

class Image;
class Texture;

// A player's portrait in a border. Its data is a record {id or res, border, islock, tag}, and for the tag
// "show_teaminfo", which shows the player's line-up, {name, team, power, uid}.
class ItemHead : public ItemBase {
public:
    static constexpr const char *DATA_BORDER = "border", *DATA_RES = "res", *DATA_ISLOCK = "islock";

    void init() override;
    void clear() override;

    void setHead(
        const Ref<Texture>& texture); // Null changes nothing. The border becomes that of the data again.
    void setBorder(const Ref<Texture>& texture);

    double width() const override;
    double height() const override;
    std::string_view typeName() const override { return "head"; }

private:
    void placeHead();
    void onTouch(Event& event);

    Ref<Image> m_head, m_border;
    Point m_pressedAt;
};
