#pragma once

#include "game/base/ItemBase.h"

// A border under its title, as ModelSetting gives it.
class ItemBorderRender final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;

private:
    void tapped();
};
