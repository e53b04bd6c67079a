#include "game/utils/FilterManager.h"

#include "game/utils/Tools.h"
#include "platform/app/Log.h"
#include "platform/file/Files.h"
#include "platform/value/TextUnits.h"

namespace {

std::u16string toUnits(std::string_view text)
{
    std::u16string units;
    for (const char32_t character : toCharacters(text)) {
        if (character < 0x10000) {
            units += static_cast<char16_t>(character);
        } else {
            units += static_cast<char16_t>(0xD7C0 + (character >> 10));
            units += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
        }
    }
    return units;
}

String fromUnits(std::u16string_view units)
{
    String text;
    for (size_t i = 0; i < units.size(); ++i) {
        char32_t character = units[i];
        if (character >= 0xD800 && character < 0xDC00 && i + 1 < units.size())
            character = ((character - 0xD7C0) << 10) + (units[++i] & 0x3FF);
        appendCharacter(text, character);
    }
    return text;
}

}

FilterManager& FilterManager::instance()
{
    static const Ref<FilterManager> manager = make<FilterManager>();
    return *manager;
}

void FilterManager::load(const String& path, Callback<void()> callback)
{
    _fun = std::move(callback);
    const String relative = path.substr(std::min(path.find_first_not_of('/'), path.size()));
    String address = Tools::getAssetsPath(relative); // A downloaded list takes the place of the shipped one.
    if (address.empty())
        address = String(Tools::APP_DIR_STATIC) + relative;
    m_load = Files::loadText(address, { this, &FilterManager::loaded });
}

void FilterManager::loaded(std::optional<String>& text)
{
    if (text) {
        _msg = std::move(*text);
        _isCheck = true;
    } else {
        logLine("filter", "no word list; nothing is masked");
    }
    if (const auto callback = std::exchange(_fun, nullptr))
        callback();
}

void FilterManager::decode()
{
    const std::u16string units = toUnits(std::exchange(_msg, {}));
    for (size_t start = 0; start < units.size();) {
        const size_t end = std::min(units.find(u'\n', start), units.size());
        if (end - start > 0 && end - start <= _checkLen)
            _result[units[start]].insert(units.substr(start, end - start));
        start = end + 1;
    }
}

String FilterManager::check(const String& text) const
{
    if (!_isCheck || _result.empty())
        return text;
    std::u16string units = toUnits(text);
    for (size_t start = 0; start < units.size(); ++start) {
        const auto words = _result.find(units[start]);
        if (words == _result.end())
            continue;
        for (size_t length = 1; length <= std::min(_checkLen, units.size() - start); ++length) {
            if (words->second.contains(units.substr(start, length))) {
                units.replace(start, length, length, _replaceStr);
                break;
            }
        }
    }
    return fromUnits(units);
}
