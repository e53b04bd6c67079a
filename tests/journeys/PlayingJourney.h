#pragma once

#include "tests/journeys/GuidedJourney.h"

class AvatarData;

// What a player does again and again once the tutorial is over, by touches alone. It reads the client's
// models where a player would read the screen, and changes none.
class PlayingJourney : public GuidedJourney {
protected:
    // Getting about
    void settle(); // Follows a tutorial to its end, and closes rewards and notices.
    void goHome();
    void openFromMenu(std::string_view entry);
    void enterBuilding(int id);
    void tapInList(const String& name); // Scrolls there first.
    void confirm();
    static bool shows(std::string_view panel);

    // Battles. Each ends behind the closed result, and answers whether it was won.
    bool fight(); // The one that has been asked for.
    bool fightFromFormation();
    void fillSeats();
    void openStage(const String& id, int mode);

    // Growing
    void claimQuests();
    void growTeam(); // In every way that bag and purse allow.

    int battles = 0, defeats = 0;

private:
    bool closeNotice();
    void leaveScreen();
    void useSkills();
    void claimOnTab(int tab, const std::function<Value()>& rows, bool (*isClaimable)(const Value& row));
    void feed();
    void equip();
    void addStar();
    void teach();
    void choose(int tab);
};
