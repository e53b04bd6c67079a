#pragma once

#include "tests/journeys/Tour.h"

#include <random>

// A player who taps, holds, drags, types and waits by chance, against a server that refuses, delays, cuts and
// spoils its replies. The same seed plays the same game.
class RandomPlayer {
public:
    RandomPlayer(TestApp& app, Standin& server);

    static int setting(const char* name, int usual); // A number from the environment.
    void seed(unsigned number);
    void play(int actions); // With the misbehaving server. Prints how many, for who counts a long run.
    void lookForWayOut(); // One tap, mostly on something that closes.
    int below(int count) { return static_cast<int>(m_chance() % static_cast<unsigned>(count)); }

private:
    struct Target {
        Node* node;
        Point point;
    };
    Point anywhere(const Rect& area);
    std::vector<Target> targets(); // What would take a touch now.
    void act();
    void type();
    void answerWebPages();
    void troubleTheLine();

    TestApp& app;
    Standin& server;
    std::mt19937 m_chance;
};

class RandomPlay : public Tour {
protected:
    void seed(unsigned number) { player.seed(number); }
    void play(int actions) { player.play(actions); }
    // With a calm server, by taps alone. False when they lead neither to the city nor to the login screen.
    [[nodiscard]] bool findWayHome();

    RandomPlayer player { app, server };
};
