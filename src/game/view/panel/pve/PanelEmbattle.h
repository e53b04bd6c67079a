#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

class AvatarData;
class Image;
class ItemIcon;
class ModelPVE;

// The formation screen of every battle mode: the seats of the line-up above the player's heroes. Taps seat
// and unseat, drags swap. Each change is stored as the mode's line-up.
class PanelEmbattle final : public PanelBase {
public:
    static constexpr const char *EM_INTEAM = "em_inteam", *EM_OUTTEAM = "em_outteam", *EM_NULL = "em_null";

    PanelEmbattle();
    ~PanelEmbattle() override;

    void init() override;
    void clear() override;
    std::string_view type() const override { return PANEL_TWO; }

private:
    static constexpr size_t kFront = 0, kBack = 1;
    struct Seat {
        size_t row, index;
        bool operator==(const Seat&) const = default;
    };
    using Row = std::vector<Ref<ItemIcon>>; // Heroes and placeholders, one for each seat.

    bool isDefence() const;
    bool isMineSetup() const;
    bool isRobbery() const;

    // Window, heroes and numbers: PanelEmbattle.cpp
    void initTeam();
    void addWindow();
    void addHeadings();
    void addInfoLine();
    void addMineFields();
    void showHand();
    std::vector<Ref<AvatarData>> eligibleHeroes() const;
    void bind();
    std::optional<Point> markTile(const String& id, bool isSeated); // Its place, if it is in view.
    void updatePower();
    int getPowerAll() const;
    void updatePercent();
    void tab_Change(Event&);

    // Seats: PanelEmbattleSeats.cpp
    void showTeam();
    Ref<ItemIcon> addFigure(const Ref<AvatarData>& hero, Seat seat); // Null gives a placeholder.
    Point getTeamPosition(Seat seat) const;
    Ref<ItemIcon>& at(Seat seat) { return _teams[seat.row][seat.index]; }
    std::optional<Seat> findSeat(const std::function<bool(ItemIcon&, Seat)>& isWanted) const;
    std::optional<Seat> getEmptyIndex() const;
    std::optional<Seat> getIndexById(const String& id) const;
    void PVE_CHANGEEMBATTLE_TOTEAM(const Value& move);
    void PVE_CHANGEEMBATTLE_TOAVATAR(const Value& move);
    void beginChange();
    void endChange();
    void updateTeam(size_t row);
    void bubbleSort(size_t row);
    void sortTeam(size_t row);
    void effectTeam(size_t row);
    void setEmbattle();
    void item_Touch(Event& event);
    void pickUp(const Touch& touch);
    void drag(const Touch& touch);
    void drop(const Touch& touch);
    std::optional<Seat> checkSelect(const ItemIcon& dragged) const;
    void highlight(std::optional<Seat> seat);
    void comback(ItemIcon& figure, Seat home);
    void exchange(Seat source, Seat target);

    // The button: PanelEmbattleStart.cpp
    void enter_Click();
    bool checkEnergyIsFill() const;
    bool checkTeam(bool mayBeEmpty = false) const;
    bool checkRobberyTime() const;
    bool couldSeatMore() const;
    void startFight();
    void startCampaign();

    ModelPVE& m_pve;
    std::array<size_t, 2> m_seatCounts {};
    Value _teamIds; // In the mine setup the same list as the shown one of the three teams.
    std::array<Row, 2> _teams;
    Value _graveTeams;
    int _graveIndex = 0;
    bool _isComplete = true; // No figure is on its way.

    Ref<ItemIcon> m_dragged;
    int m_dragTouch = 0;
    Point m_dragStart;

    Ref<Container> m_seats;
    Ref<C_Button> m_enter;
    Ref<C_TextField> m_power, m_standard, m_gold, m_relicMoney;
    std::array<Ref<C_TextField>, 3> m_teamPowers;
    Ref<Image> m_rewardBadge;
    BusListeners m_listeners;
};
