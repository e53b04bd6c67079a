/*
 * Collects the methods and hooks that Feature constants register on construction, and runs calls
 * through them. call() runs one method, works out what it spent, then shows the finished deed to
 * every share with a notice. changeAll() runs one kind of hook, picked by member pointer, over the
 * same shares.
 */
#include "standin/Feature.h"

namespace {

struct Registry {
    std::map<String, Feature::Method> methods;
    std::vector<Feature::Share> shares;
};

Registry& registry()
{
    // Built on first use, because Feature constants in other files may be constructed before this
    // file's own statics.
    static Registry known;
    return known;
}

}

Feature::Feature(std::initializer_list<std::pair<const char*, Method>> methods, Change begin)
    : Feature(methods, Share { .begin = begin })
{
}

Feature::Feature(std::initializer_list<std::pair<const char*, Method>> methods, Share share)
{
    for (const auto& [name, method] : methods) {
        // Stays outside the assert, which vanishes with NDEBUG and would take the registration
        // along.
        [[maybe_unused]] const bool isNew = registry().methods.emplace(name, method).second;
        assert(isNew);
    }
    registry().shares.push_back(share);
}

Feature::Method Feature::find(const String& method)
{
    const auto place = registry().methods.find(method);
    return place == registry().methods.end() ? nullptr : place->second;
}

std::vector<String> Feature::methods()
{
    std::vector<String> names;
    for (const auto& [name, method] : registry().methods)
        names.push_back(name);
    return names;
}

Value Feature::call(Method run, const String& method, Player& player, const Value& params)
{
    // The player's counters run on over all calls, so a deed holds only the difference.
    const int spent = player.coinsSpent, recharged = player.recharged;
    Deed deed { method, params, run(player, params) };
    if (method != "user.login") { // That may bring another player.
        deed.coinsSpent = player.coinsSpent - spent;
        deed.recharged = player.recharged - recharged;
    }
    for (const Share& share : registry().shares)
        if (share.notice)
            share.notice(player, deed);
    return deed.data;
}

void Feature::changeAll(Player& player, Change Share::*which)
{
    for (const Share& share : registry().shares)
        if (const Change change = share.*which)
            change(player);
}
