/*
 * Merges, counts, lists and randomly picks from plain Values, and measures run times by name.
 * Merging walks the patch recursively and writes into the source's own containers, so callers
 * holding the same list or record see the change. The random helpers draw from randomUnit() and
 * not from the seeded streams of battles. The timings are the only state kept between calls.
 */
#include "game/utils/Tools.h"

#include "game/utils/Config.h"
#include "platform/app/Clock.h"
#include "platform/app/Log.h"
#include "platform/app/Random.h"
#include "platform/display/Stage.h"
#include "platform/value/Amf3.h"
#include "platform/value/Sort.h"

namespace {

constexpr int kDeepestMerge = 100; // Tables may hold themselves.

bool isContainer(const Value& value) { return value.isList() || value.isRecord(); }

bool isSameElement(const Value& a, const Value& b)
{
    return a.isNumeric() && b.isNumeric() ? a.toNumber() == b.toNumber() : a.isSame(b);
}

Value mergedNumber(const Value& source, const Value& patch, double rate, int decimals)
{
    // A missing old number counts as 0, so a patch of -5 with kKeepLarger gives 0.
    const double old = source.toNumber(0);
    Value merged = patch;
    if (rate == Tools::kKeepLarger)
        merged = std::max(old, patch.toNumber());
    else if (rate == Tools::kKeepSmaller)
        merged = std::min(old, patch.toNumber());
    else if (rate != 0)
        merged = old + patch.toNumber() * rate;
    // With a number of decimals the result is stored as text, no longer as a number.
    return decimals == -1 ? merged : Value(Tools::toNumberString(merged.toNumber(), decimals));
}

struct Merge {
    double rate;
    bool mustExist;
    int decimals;

    Value apply(const Value& source, const Value& patch, int depth) const
    {
        // Past the depth limit the source is returned unmerged, which ends the descent into a
        // patch that contains itself.
        if (depth > kDeepestMerge || (patch.isNone() && source.isNone()))
            return source;
        // A container source is kept and changed in place. A plain source yields only to a
        // container patch, which begins a new list or record: at rate 0, 5 patched with { a: 1 }
        // becomes { a: 1 }.
        const bool keepsSource = isContainer(source) || (!source.isNone() && !isContainer(patch));
        const Value target = keepsSource ? source : patch.isList() ? Value::list() : Value::record();
        for (const auto& [key, value] : patch.entries()) {
            const Value old = target[key];
            if (mustExist && old.isNone())
                continue;
            // The rate applies to numeric values alone. The text "del" erases a record's key but
            // only empties a list's place, so the later indices do not shift. A none in the patch
            // keeps the old value.
            if (value.isNumeric())
                target.set(key, mergedNumber(old, value, rate, decimals));
            else if (value.isText() && value.textView() == "del")
                target.isList() ? target.set(key, {}) : void(target.erase(key));
            else if (isContainer(value) || value.isNone())
                target.set(key, apply(old, value, depth + 1));
            else
                target.set(key, value);
        }
        return target;
    }
};

struct Timing {
    double startMs = 0;
    double runMs = 0;
};
std::map<String, Timing> timings;

}

Value Tools::clone(const Value& value) { return cloneValue(value); }

Value Tools::coverObj(
    const Value& _srcObj, const Value& _patchObj, double _coverRate, bool _mustExist, int _numberExt)
{
    return Merge { _coverRate, _mustExist, _numberExt }.apply(_srcObj, _patchObj, 0);
}

Value Tools::coverArray(const Value& _srcArr, const Value& _patchArr)
{
    // The source is read afresh for each item, so duplicates in the patch are added once: [1] with
    // [2, 2] becomes [1, 2].
    for (const Value& item : _patchArr.items()) {
        bool isThere = false;
        for (const Value& own : _srcArr.items())
            isThere = isThere || isSameElement(own, item);
        if (!isThere)
            _srcArr.push(item);
    }
    return _srcArr;
}

// A text counts as 0, whatever its length.
int Tools::getElementNum(const Value& value) { return isContainer(value) ? value.size() : 0; }

Value Tools::ObjectToArray(const Value& obj, bool isValue)
{
    std::vector<Value> parts;
    parts.reserve(getElementNum(obj));
    for (const auto& [key, value] : obj.entries())
        parts.push_back(isValue ? value : key);
    return Value::list(std::move(parts));
}

String Tools::getMaxKeyFromObject(const Value& _obj)
{
    // Starting empty instead of at 0 lets negative keys win: a lone "-3" gives "-3".
    std::optional<int> largest;
    for (const auto& [key, value] : _obj.entries())
        largest = std::max(largest.value_or(key.toInt()), key.toInt());
    return std::to_string(largest.value_or(0));
}

int Tools::getRandom(int min, int max)
{
    if (min > max)
        std::swap(min, max);
    // For 1 to 3 the sum runs from 1 to just under 4, and floor gives each number an equal share.
    // Widening max to double keeps the difference from overflowing an int.
    return static_cast<int>(std::floor(min + randomUnit() * (double(max) - min + 1)));
}

Point Tools::getRandomPos(Point pos, int radii)
{
    // Each axis moves on its own, so the points fill a square: with radii 10 a corner is about 14
    // away.
    const auto shift = [radii] { return (randomUnit() * 2 - 1) * radii; };
    const double x = pos.x + shift();
    return { x, pos.y + shift() };
}

Value Tools::getRandomElement(const Value& obj, bool isValue)
{
    const int count = getElementNum(obj);
    if (count == 0)
        return {};
    const auto [key, value] = obj.entries()[static_cast<size_t>(randomUnit() * count)];
    return isValue ? value : key;
}

Value Tools::randomArray(const Value& value)
{
    sortWith(value, [](const Value&, const Value&) { return randomUnit() < 0.5 ? -1.0 : 1.0; });
    return value;
}

void Tools::debug(const std::vector<Value>& values) { logLine("debug", Value::list(values).toText()); }

void Tools::gc() { } // Objects are counted: nothing waits to be collected.

void Tools::timeStart(const String& obj) { timings[obj] = { Clock::sinceStart(), 0 }; }

double Tools::getRumTime(const String& obj)
{
    const auto stage = Stage::current();
    if (!stage || !stage->showsRate())
        return 0;
    // A name that was never started is created here with a start of 0, so its time is the whole of
    // Clock::sinceStart().
    Timing& timing = timings[obj];
    timing.runMs = Clock::sinceStart() - timing.startMs;
    for (const auto& [name, each] : timings)
        logLine("timing", name + ":" + numberToText(each.runMs) + "ms");
    return timing.runMs;
}

bool Tools::checkIPad(double w, double h)
{
    const auto [longPart, shortPart] = Config::STAGE_PROPORTION_4_3;
    // Multiplying crosswise avoids comparing fractions: with a proportion of 4 to 3, 1024 by 768
    // gives 3072 on both sides. The sides are cut to whole numbers first.
    return int64_t(std::max(w, h)) * shortPart == int64_t(std::min(w, h)) * longPart;
}

int Tools::checkFontSize(double w, double h)
{
    // A short side above 0 and up to STAGE_WIDTH_MAX gives 24, and each further width begun adds
    // 8: one and a half widths give 32.
    return 24 + 8 * static_cast<int>(std::ceil(std::min(w, h) / Config::STAGE_WIDTH_MAX - 1));
}
