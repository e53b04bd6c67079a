/*
 * Reads an item's table row and turns its stats into texts. The bag and role texts come from
 * allStats and differ in what follows each entry, while getAttrs goes through
 * Attributes::getTexts. All three leave out stats of 0 and the bonus sets.
 */
#include "game/data/EquipConfig.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"

namespace {

using A = Attributes;

String label(A::Stat stat) { return msg(A::labelId(stat)); }

String allStats(const Attributes& attributes, const String& end)
{
    const Attributes whole = attributes.toInt();
    String text;
    const auto add = [&](std::initializer_list<A::Stat> stats, double value) {
        String names;
        for (const A::Stat stat : stats)
            names += (names.empty() ? "" : ",") + label(stat);
        text += names + msg(60042, { value }) + end;
    };

    // Primary stats that share a value share an entry.
    const double p1 = whole.p1, p2 = whole.p2, p3 = whole.p3;
    // With 5, 5 and 3 the first two share one entry and the third is added by the single checks
    // below; a value of 0 gets no entry.
    if (p1 != 0 && p1 == p2 && p2 == p3)
        add({ &A::p1, &A::p2, &A::p3 }, p1);
    else if (p1 != 0 && p1 == p2)
        add({ &A::p1, &A::p2 }, p1);
    else if (p2 != 0 && p2 == p3)
        add({ &A::p2, &A::p3 }, p2);
    else if (p1 != 0 && p1 == p3)
        add({ &A::p1, &A::p3 }, p1);
    if (p1 != 0 && p1 != p2 && p1 != p3)
        add({ &A::p1 }, p1);
    if (p2 != 0 && p2 != p1 && p2 != p3)
        add({ &A::p2 }, p2);
    if (p3 != 0 && p3 != p1 && p3 != p2)
        add({ &A::p3 }, p3);

    for (const A::Stat stat : { &A::hp0, &A::cp1, &A::cp2, &A::cp3, &A::cp4, &A::hp1, &A::mp0, &A::mp1,
             &A::ap0, &A::ap1, &A::dp0, &A::dp1, &A::cp5, &A::idp0, &A::idp1, &A::anti0, &A::anti1, &A::suck0,
             &A::suck1, &A::cure, &A::hp2 }) {
        if (whole.*stat != 0)
            add({ stat }, whole.*stat);
    }
    return text;
}

}

// attributes is built from the member attrs, so attrs has to be declared before it in the class.
EquipConfig::EquipConfig(const Value& row)
    : BaseConfig(row)
    , quality(intOr(row["tl"], 0))
    , need_cid(textOr(row["need_cid"], {}))
    , gold(intOr(row["gold"], 0))
    , need(row["need"])
    , effect(row["effect"])
    , equip(row["equip"])
    , attrs(row["attrs"])
    , avatarId(textOr(row["avatarid"], {}))
    , attributes(attrs)
{
    if (EquipData::getType(id) != EQUIP)
        return;
    // Replaces the "tl" value read above, and has to come before res, which picks its "equip_show"
    // row by it.
    quality = EquipData::tierOf(id);
    res = id.substr(0, EquipData::kLineLength) + systemConstant("equip_show")[quality][0].toText();
}

String EquipConfig::getAttrsBag() const { return allStats(attributes, "    "); }
String EquipConfig::getAttrsRole() const { return allStats(attributes, "\n"); }

std::vector<String> EquipConfig::getAttrs() const
{
    // A copy, so that hiding mp0 and mp1 leaves the config's own stats alone.
    Attributes shown = attributes.clone();
    shown.mp0 = shown.mp1 = 0;
    return shown.getTexts();
}
