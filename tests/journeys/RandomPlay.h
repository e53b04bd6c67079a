#pragma once

#include "tests/journeys/Journey.h"

#include <random>

// A player who taps, holds, drags, types and waits by chance, against a server that refuses, delays, cuts and
// spoils its replies. The same seed plays the same game.
class RandomPlay : public Journey {
protected:
    void seed(unsigned number);
    void play(int actions); // With the misbehaving server.
    // With a calm server, by taps alone. False when they lead neither to the city nor to the login screen.
    [[nodiscard]] bool findWayHome();

private:
    struct Target {
        Node* node;
        Point point;
    };
    int below(int count) { return static_cast<int>(m_chance() % static_cast<unsigned>(count)); }
    Point anywhere(const Rect& area);
    std::vector<Target> targets(); // What would take a touch now.
    void act();
    void type();
    void answerWebPages();
    void troubleTheLine();
    bool isHome() const;

    std::mt19937 m_chance;
};
