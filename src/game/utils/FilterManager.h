#pragma once

#include "platform/value/Callback.h"
#include "platform/value/Scope.h"

#include <optional>
#include <unordered_map>
#include <unordered_set>

// Masks forbidden words in what players say.
class FilterManager final : public Object {
public:
    static FilterManager& instance();

    // Calls back in any case: without a word list the game goes on, and nothing is masked.
    void load(const String& path, Callback<void()> callback);
    void decode(); // Makes the loaded list count.
    String check(const String& text) const; // One "*" for each character of a found word.

private:
    void loaded(std::optional<String>& text);

    static constexpr size_t _checkLen = 7; // Longest word that is found, in UTF-16 units.
    static constexpr char16_t _replaceStr = u'*';

    Ref<Cancelable> m_load;
    Callback<void()> _fun;
    bool _isCheck = false;
    String _msg;
    std::unordered_map<char16_t, std::unordered_set<std::u16string>> _result; // Words by their first unit.
};
