#include "standin/Feature.h"

namespace {

struct Registry {
    std::map<String, Feature::Method> methods;
    std::vector<Feature::Begin> begins;
};

Registry& registry()
{
    static Registry known;
    return known;
}

}

Feature::Feature(std::initializer_list<std::pair<const char*, Method>> methods, Begin begin)
{
    for (const auto& [name, method] : methods) {
        [[maybe_unused]] const bool isNew = registry().methods.emplace(name, method).second;
        assert(isNew);
    }
    if (begin)
        registry().begins.push_back(begin);
}

Feature::Method Feature::find(const String& method)
{
    const auto place = registry().methods.find(method);
    return place == registry().methods.end() ? nullptr : place->second;
}

void Feature::beginAll(Player& player)
{
    for (const Begin begin : registry().begins)
        begin(player);
}
