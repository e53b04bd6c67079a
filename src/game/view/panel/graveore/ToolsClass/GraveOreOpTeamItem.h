#pragma once

#include "game/base/Component.h"

// One of the teams that guard a robbery target's mine, with the wounds that it has taken.
class GraveOreOpTeamItem final : public Component {
public:
    static constexpr Point kSize { 565, 180 };
    static constexpr int kMostTeams = 3;

    explicit GraveOreOpTeamItem(Value team); // With its "index".

    void init() override;

private:
    void addUnit(const Value& unit, double x);

    const Value m_team;
};
