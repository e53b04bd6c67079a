#pragma once

#include "game/base/ItemBase.h"

// A row of the list of portraits, as ModelSetting gives it: a title, a line of text, or some heads.
class ItemModifyHeadRender final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;

private:
    void addHead(const Value& entry, double x);
};
