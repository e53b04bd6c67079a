#pragma once

#include "game/base/Component.h"

class C_Button;
class Image;

// Chooses among a dungeon's steps of difficulty, as far as the player's level goes. Its origin is the middle
// of the left arrow.
class PanelCombatChange final : public Component {
public:
    explicit PanelCombatChange(const Value& dungeon);
    ~PanelCombatChange() override;

    // The stages of a dungeon's steps in order, each with `unlock`, `index` and `bigid`.
    static std::vector<Value> getSteps(const Value& dungeon);

    void init() override;
    void clear() override;

private:
    Ref<C_Button> addArrow(const char* side, double x, double direction);
    void show(size_t step);
    void stepDown(Event&);
    void stepUp(Event&);
    void choose(const Value& dungeon);

    const Value m_dungeon;
    const std::vector<Value> m_steps;
    size_t m_step = 0, m_highest = 0;
    Ref<C_Button> m_left, m_right;
    Ref<Image> m_picture;
};
