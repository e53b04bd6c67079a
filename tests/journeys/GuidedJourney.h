#pragma once

#include "tests/journeys/Journey.h"

// A journey in the sample world with its tutorials, by a player who taps where they point.
class GuidedJourney : public Journey {
protected:
    explicit GuidedJourney(double height = usualHeight());

    // From an empty storage: agreement, quick start, intro, role. Sex 0 is the girl, 1 the boy.
    void startAsNewcomer(int sex);
    void restartToGame(); // As restart(), and on through the login screen.

    // Does what the steps ask for, and what anybody would between them: leaves results, closes notices. Each
    // step leaves a picture. Fails when nothing has moved for long.
    [[nodiscard]] bool followUntil(const std::function<bool()>& isThere);
    [[nodiscard]] bool followTo(const String& step); // Until it waits for the player.
    [[nodiscard]] bool followToEnd(); // Of the running tutorial.

    static String step(); // "A-3-0": group, id and step. Empty while no tutorial runs.
    bool isStepWaiting() const; // It shows, and takes touches.
    bool isBlocked() const; // The tutorial keeps touches from some place.

    std::vector<String> stepsDone;

private:
    Node* drawing() const;
    void doStep();
    void doWhatIsLeft();
    void dragReserve(Point from, const String& hero);
    void slash();
};
