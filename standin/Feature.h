#pragma once

#include "standin/Player.h"

// A call that has succeeded, for the features that count what the player does in others.
struct Deed {
    String method;
    Value params, data; // What is added to the data goes out with the reply.
    int coinsSpent = 0;
    int recharged = 0; // Money.
};

// What one feature adds to the stand-in: its methods, and what a new player has of it. A feature is one file
// in features/ with one constant of this class; nothing else names it.
class Feature {
public:
    // Changes the player and gives the "data" of the reply; throws a Refusal to answer with its code.
    using Method = Value (*)(Player& player, const Value& params);
    using Change = void (*)(Player& player);
    // The features are asked in no particular order.
    struct Share {
        Change begin = nullptr; // What a new player has.
        Change grow = nullptr; // What a grown one has on top of that.
        Change newDay = nullptr; // Daily counts start again.
        void (*notice)(Player& player, const Deed& deed) = nullptr; // After each call, of any feature.
    };

    Feature(std::initializer_list<std::pair<const char*, Method>> methods, Share share);
    Feature(std::initializer_list<std::pair<const char*, Method>> methods, Change begin = nullptr);

    static Method find(const String& method); // Null for one that nobody added.
    static std::vector<String> methods();
    static Value call(Method run, const String& method, Player& player, const Value& params);
    static void changeAll(Player& player, Change Share::*which);
};
