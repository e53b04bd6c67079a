#pragma once

#include "game/base/ItemBase.h"

class Quad;

// A zone with its state, or one of the player's roles with its zone. A tap chooses it.
class ItemServiceInfo final : public ItemBase {
public:
    void init() override;
    void clear() override;
    double width() const override;
    double height() const override;

private:
    bool isRole() const { return data()["isRole"].toBool(); }
    void addZone();
    void addRole();
    void addText(const String& text, double x, double y, double width, int size, uint32_t color,
        std::string_view align = "left");
    void touched(Event& event);
    void arm(bool isArmed);
    void choose();

    Ref<Quad> m_light;
    bool m_isArmed = false;
};
