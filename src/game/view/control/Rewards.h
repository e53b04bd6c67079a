#pragma once

#include "platform/display/Container.h"

#include <functional>

struct Reward {
    String id;
    int count;
};

// What tables write as {id: count}, on the screen.
class Rewards final {
public:
    Rewards() = delete;

    // By rising rank of their ids; those of one rank as they stand.
    using Rank = std::function<int(const String& id)>;
    static std::vector<Reward> sorted(const Value& counts, const Rank& rank);

    // It describes itself while pressed. What the client does not know is a question mark with its count.
    static Ref<Node> cell(Container& parent, const String& id, int count);
    // Such cells in centred lines of five below the point.
    static std::vector<Ref<Node>> place(Container& parent, const std::vector<Reward>& rewards, Point top);
    static double heightOf(size_t cells);

    // Shows what a reply's delta brings, then gives it to the player.
    static void receive(const Value& delta);
};
