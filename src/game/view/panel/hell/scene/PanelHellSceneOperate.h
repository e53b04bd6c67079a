#pragma once

#include "game/event/MainEvent.h"
#include "platform/display/Container.h"

#include <array>

// The controls over a room of the tower: arrows, dialogs and the look at the enemy. What the player picks
// goes out on the bus.
class PanelHellSceneOperate final : public Container {
public:
    static constexpr const char* EVENT_GOLD = "gold";
    static constexpr const char* EVENT_RECOVER = "recover";
    static constexpr const char* EVENT_ITEM = "item";
    static constexpr const char* EVENT_AF = "af";
    static constexpr const char* EVENT_BATTLE = "battle";

    // What the arrows raise, from corner 1 on.
    static constexpr std::array<std::string_view, 4> kWaysOut { MainEvent::HELL_GO_LEFTUP,
        MainEvent::HELL_GO_RIGHTUP, MainEvent::HELL_GO_RIGHTDOWN, MainEvent::HELL_GO_LEFTDOWN };

    PanelHellSceneOperate();

    static void advanceTutorial(); // If it is the tower's.

    void showArrow(const std::vector<int>& showArrowArr); // Of these corners; none is the end of the tower.
    // The entries are labels, or for a quiz hero ids.
    void showOptionDialog(const String& type, const String& titleStr, const Value& btnLabelArr);
    void hideOptionDialog();
    void showBossDialog(const String& titleStr, const std::array<String, 2>& btnLabelArr); // Look, and fight.
    void hideAll();
    void destroy();

private:
    void addArrows();
    void hideArrows();
    Ref<Container> addDialog(const String& title);
    void addHeroTile(const String& heroId, double middle);
    void pick(std::string_view event, const Value& answer);

    void look();
    void addBossCard();
    void addTeamCard();
    void closeLook();
    static void fight();

    std::vector<Ref<Node>> m_arrows;
    Ref<Container> m_options, m_battle, m_look;
};
