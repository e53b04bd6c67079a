#include "standin/Feature.h"

// What lies in a grown player's bag. Selling is the shop's business, feeding that of the heroes.
namespace {

void grow(Player& player)
{
    constexpr std::pair<const char*, int> kThings[] {
        { "I4001", 30 },
        { "I4002", 12 },
        { "I4101", 5 },
        { "I4102", 2 },
        { "I4103", 1 },
        { "I0001", 8 },
        { "I0002", 6 },
        { "I2001", 4 },
    };
    for (const auto& [id, count] : kThings)
        player.gain(id, count);
}

const Feature kBag { {}, { .grow = grow } };

}
