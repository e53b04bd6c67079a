#pragma once

#include "game/base/Component.h"

// A column of the intro's text, which is wiped in from its top.
class ItemMoiveFont final : public Component {
public:
    ItemMoiveFont(int index, double wipeSeconds);

    void init() override;
    void clear() override;
    void start(Callback<void()> onShown);
    double width() const override { return m_size.x; }

private:
    const int m_index;
    const double m_wipeSeconds;
    Point m_size;
};
