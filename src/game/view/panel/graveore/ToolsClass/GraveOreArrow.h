#pragma once

#include "game/base/Component.h"
#include "game/utils/Countdown.h"

class C_TextField;
class ModelGraveOre;

// A signpost of the tomb screen. The right one tells of the player's mine, the left one of robbery.
class GraveOreArrow final : public Component {
public:
    static constexpr const char *GRAVE_RIGHT = "grave_right", *GRAVE_LEFT = "grave_left";

    explicit GraveOreArrow(std::string_view type);
    ~GraveOreArrow() override;

    void init() override;
    void clear() override;

    // They read the state again.
    void setFindType();
    void setRobberyType();
    int getRobberyLastNum() const;
    void updateRobberyShowStatus(); // Also when only its counts have changed.

private:
    void showTitle(int text, const Rect& box);
    void updateFindShowStatus();
    void openMine();
    void openRobbery();

    ModelGraveOre& m_mines;
    const bool m_isMining;
    String m_state;
    Ref<Container> m_texts;
    Ref<C_TextField> m_subtitle;
    Countdown m_countdown { "find_timetick" };
};
