#pragma once

#include "game/base/Component.h"

// A hero in an artifact's info box, of a record {aid, lv, own, txt, hei}. One that is lacking leads to
// summoning.
class ItemGodAvt final : public Component {
public:
    static constexpr int kLacked = 0, kOwned = 1, kViewed = 2; // Its "own".

    explicit ItemGodAvt(Value row)
        : m_row(std::move(row))
    {
    }

    void init() override;

private:
    const Value m_row;
};
