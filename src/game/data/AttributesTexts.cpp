/*
 * Turns stats into lines of text for three kinds of screen. Each of the three methods rounds a
 * copy with toInt, which leaves out the bonus sets, then goes through its own list kShown, which
 * sets the order of the lines. The messages come from kLabels, so a stat has to be there before a
 * list may name it.
 */
#include "game/data/Attributes.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"

namespace {

using A = Attributes;

constexpr int kPlainValue = 60041;
constexpr int kColoredValue = 60042;
constexpr int kGrowingValue = 30291; // What follows a value that comes with a percentage.
constexpr int kRelicValue = 22641;

struct Labels {
    A::Stat stat;
    int label;
    int relic; // 0 where relics have none.
};

// mp3, hpp and mpp have no row, so they can't go into a kShown list or to labelId.
constexpr Labels kLabels[] = {
    { &A::p1, 60000, 22226 },
    { &A::p2, 60001, 22601 },
    { &A::p3, 60002, 22602 },
    { &A::hp0, 60003, 22603 },
    { &A::hp1, 60004, 22604 },
    { &A::hp2, 60005, 22605 },
    { &A::mp0, 60006, 22606 },
    { &A::mp1, 60007, 22607 },
    { &A::mp2, 60008, 0 },
    { &A::cure, 60009, 22609 },
    { &A::ap0, 60010, 22610 },
    { &A::ap1, 60011, 22611 },
    { &A::dp0, 60012, 22612 },
    { &A::dp1, 60013, 22613 },
    { &A::cp1, 60014, 22614 },
    { &A::cp2, 60015, 22615 },
    { &A::cp3, 60016, 22616 },
    { &A::cp4, 60017, 22617 },
    { &A::cp5, 60046, 22646 },
    { &A::anti0, 60018, 22618 },
    { &A::anti1, 60019, 22619 },
    { &A::suck0, 60020, 22620 },
    { &A::suck1, 60021, 22621 },
    { &A::idp0, 60047, 22647 },
    { &A::idp1, 60048, 22648 },
    { &A::sk0, 30048, 0 },
    { &A::sk1, 30049, 0 },
    { &A::sk2, 30050, 0 },
    { &A::sk3, 30051, 0 },
    { &A::sk4, 30052, 0 },
};

// Expects a stat from kLabels; the assert stops a debug build on one that isn't there.
const Labels& labelsOf(A::Stat stat)
{
    const auto found = std::ranges::find(kLabels, stat, &Labels::stat);
    assert(found != std::end(kLabels));
    return *found;
}

}

int Attributes::labelId(Stat stat) { return labelsOf(stat).label; }

String Attributes::getAttrs(bool isHtmlText, double percent) const
{
    constexpr Stat kShown[]
        = { &A::p1, &A::p2, &A::p3, &A::hp0, &A::hp1, &A::mp0, &A::mp1, &A::ap0, &A::ap1, &A::dp0, &A::dp1,
              &A::cp1, &A::cp2, &A::cp3, &A::cp4, &A::cp5, &A::idp0, &A::idp1, &A::anti0, &A::anti1,
              &A::suck0, &A::suck1, &A::sk0, &A::sk1, &A::sk2, &A::sk3, &A::sk4, &A::mp2, &A::cure, &A::hp2 };
    const Attributes whole = toInt();
    String text;
    for (const Stat stat : kShown) {
        const double value = whole.*stat;
        // Negative stats are dropped here, unlike in the other two methods.
        if (value <= 0)
            continue;
        // mp2 has the colored form even in plain text.
        const bool isColored = isHtmlText || stat == &A::mp2;
        text += msg(labelId(stat));
        text += msg(isColored ? kColoredValue : kPlainValue, { value });
        if (percent > 0) {
            const bool isExact = stat == &A::mp2 || stat == &A::cure || stat == &A::hp2;
            // percent is a fraction of the value: 200 with 0.15 gives 30. For mp2, cure and hp2
            // the part is shown as it is; for the others it goes through Tools::toNumber.
            const double part = value * percent;
            text += "    " + msg(kGrowingValue, { isExact ? part : Tools::toNumber(part) });
        }
        text += '\n';
    }
    return text;
}

std::vector<String> Attributes::getTexts() const
{
    // mp2 and the skill levels aren't listed, so an item with nothing else gives an empty vector.
    constexpr Stat kShown[] = { &A::p1, &A::p2, &A::p3, &A::hp0, &A::cp1, &A::cp2, &A::cp3, &A::cp4, &A::hp1,
        &A::mp0, &A::mp1, &A::ap0, &A::ap1, &A::dp0, &A::dp1, &A::cp5, &A::idp0, &A::idp1, &A::anti0,
        &A::anti1, &A::suck0, &A::suck1, &A::cure, &A::hp2 };
    const Attributes whole = toInt();
    std::vector<String> texts;
    for (const Stat stat : kShown) {
        // Skips nothing but 0, so a stat of -5 gets a text.
        if (whole.*stat == 0)
            continue;
        const bool isColored = stat == &A::cp5 || stat == &A::idp0 || stat == &A::idp1;
        texts.push_back(msg(labelId(stat)) + msg(isColored ? kColoredValue : kPlainValue, { whole.*stat }));
    }
    return texts;
}

std::vector<String> Attributes::getHorcruxTexts() const
{
    // mp2 and sk0 to sk4 must stay out: their relic label is 0, which would go to msg as an id.
    constexpr Stat kShown[] = { &A::p1, &A::p2, &A::p3, &A::ap0, &A::ap1, &A::dp0, &A::dp1, &A::hp0, &A::cp5,
        &A::cp1, &A::cp2, &A::cp3, &A::cp4, &A::hp1, &A::mp0, &A::mp1, &A::idp0, &A::idp1, &A::anti0,
        &A::anti1, &A::suck0, &A::suck1, &A::cure, &A::hp2 };
    const Attributes whole = toInt();
    std::vector<String> texts;
    for (const Stat stat : kShown) {
        if (whole.*stat != 0)
            texts.push_back(msg(labelsOf(stat).relic) + msg(kRelicValue, { whole.*stat }));
    }
    return texts;
}
