#pragma once

#include "game/base/ItemBase.h"
#include "game/manager/BusListeners.h"

// A tab of the hub. Its data is the settings of a kind, with its id.
class ItemActivity final : public ItemBase {
public:
    static constexpr double kWidth = 150, kHeight = 100;

    void init() override;
    void clear() override;
    double width() const override { return kWidth; }
    double height() const override { return kHeight; }

private:
    void addTime(double y);
    void chosen(const Value& tab);
    void checkTag(const Value& = {});
    void tapped();

    Ref<Container> m_selection;
    Ref<Node> m_dot;
    BusListeners m_listeners;
};
