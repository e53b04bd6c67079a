#pragma once

#include "game/base/PanelBase.h"

class ItemIcon;

// Shows a line-up with its power: a player's {type, name, uid}, or one of the tower {type, name, data}. The
// tower places it by itself and listens to its buttons.
class PanelTeamInfo final : public PanelBase {
public:
    static constexpr std::string_view SHOW_TEAMINFO = "show_teaminfo";
    static constexpr std::string_view TEAM_TYPE_PVP = "team_type_pvp";
    static constexpr std::string_view TEAM_TYPE_HELL = "team_type_hell";

    explicit PanelTeamInfo(Value args);
    ~PanelTeamInfo() override;

    void init() override;
    void clear() override;

    int getBgHeight() const { return numberToInt(_bg->height()); }
    void setBgHeight(int h) { _bg->setHeight(h); }
    C_Button* getBtn() const; // Null but in the tower.

private:
    void showArenaTeam();
    void showTowerTeam();
    void addRows(const Value& team, bool isOwn);
    void addRow(const Value& units, int title, double x, double width, double scale);
    void showPower(const Value& power);

    Value m_args;
    Ref<C_TextField> m_power;
    Ref<C_Button> m_button;
    std::vector<Ref<ItemIcon>> m_icons; // The front row, then the bench.
};
