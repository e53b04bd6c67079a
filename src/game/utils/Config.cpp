#include "game/utils/Config.h"

#include <regex>

namespace {

// The matcher recurses for each character, so a hostile text could use up the stack.
constexpr size_t kLongestText = 4096;

std::cmatch match(std::string_view text, const char* expression)
{
    static std::map<const char*, std::regex> compiled;
    std::cmatch result;
    if (text.size() > kLongestText)
        return result;
    const auto known = compiled.try_emplace(expression, expression).first;
    std::regex_search(text.data(), text.data() + text.size(), result, known->second);
    return result;
}

}

ColorSet::operator Value() const
{
    return Value::list(std::vector<Value>(colors.begin(), colors.begin() + count));
}

bool Pattern::matches(std::string_view text) const { return !match(text, expression).empty(); }

std::vector<String> Pattern::groups(std::string_view text) const
{
    std::vector<String> groups;
    for (const auto& group : match(text, expression))
        groups.push_back(group.str());
    return groups;
}
