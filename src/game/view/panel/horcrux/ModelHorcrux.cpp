/*
 * Works out what the relics add to the heroes' stats, from the table rows, the player's saved
 * states and the player's level. Both attribute getters start with an empty record and let
 * addRelic fill it, so single and total figures follow the same rules. The states live in the user
 * model, and this class keeps only the sorted tab rows.
 */
#include "game/view/panel/horcrux/ModelHorcrux.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/Sort.h"

namespace {

constexpr std::string_view kRelics[] = { "H01", "H11", "H21", "H31", "H41" };

// Rounds each bonus up before adding it: 10.2 and 10.2 give 22, not 21. The const handle still
// writes to the caller's record.
void addTo(const Value& sum, const Value& stat, double bonus)
{
    sum.set(stat, sum[stat].toNumber(0) + std::ceil(bonus));
}

void addRelic(const Value& sum, std::string_view id, const String& washLabel)
{
    const Value row = gameModel().cfg_Horcrux[id], state = ModelHorcrux::stateOf(id);
    if (row.isNone() || state.isNone())
        return;
    const int lv = ModelHorcrux::levelOf(id);
    const Value base = row["attrs"];
    if (ModelHorcrux::isOpen(row, ModelHorcrux::Gate::Relic))
        for (const auto& [stat, value] : base.entries())
            addTo(sum, stat, ModelHorcrux::scaled(value.toNumber(0), lv));
    // A washed bonus counts up to the relic's own scaled stat: with 110 from the relic, a saved
    // 120 adds 110. With an empty label it joins the same stat, making 220.
    if (ModelHorcrux::isOpen(row, ModelHorcrux::Gate::Wash))
        for (const auto& [stat, value] : state["wash_add"].entries())
            addTo(sum, washLabel + stat.toText(),
                std::min(value.toNumber(0), ModelHorcrux::scaled(base[stat].toNumber(0), lv)));
}

}

Value ModelHorcrux::stateOf(const Value& id) { return userModel().attrs["horcrux"][id]; }

void ModelHorcrux::setState(const Value& id, const Value& state)
{
    // Ids without a table row are ignored, and so is a state that is no record, so the old one
    // survives.
    if (!state.isRecord() || !gameModel().cfg_Horcrux.has(id))
        return;
    const Value attrs = userModel().attrs;
    if (!attrs["horcrux"].isRecord())
        attrs.set("horcrux", Value::record());
    attrs["horcrux"].set(id, state);
}

// Clamped, so that the levels above and below it cannot overflow.
int ModelHorcrux::levelOf(const Value& id) { return std::clamp(stateOf(id)["lv"].toInt(), 0, INT32_MAX - 1); }

int ModelHorcrux::levelLimit() { return systemConstant("hor")["lv_limit"].toInt(); }

bool ModelHorcrux::isOpen(const Value& row, Gate gate)
{
    return userModel().lv >= row["unlock_lv"][static_cast<int>(gate)].toInt();
}

// The table starts at level 1, hence the index lv - 1. Rounding to 6 places first keeps that 110
// from being raised to 111.
double ModelHorcrux::scaled(double base, int lv)
{
    // 100 × 1.1 is a little more than 110.
    return std::ceil(roundTo(base * systemConstant("hor")["lv_attr"][lv - 1].toNumber(0), 6));
}

Value ModelHorcrux::getTitleArr()
{
    // An empty list is not taken as cached, so it is built again on the next call.
    if (!m_tabs.isEmpty())
        return m_tabs;
    m_tabs = Value::list();
    for (const std::string_view id : kRelics)
        if (const Value row = gameModel().getHorcrux(String(id)); row.isRecord())
            m_tabs.push(row);
    sortBy(m_tabs, { { "index", SortAs::Number } });
    return m_tabs;
}

Value ModelHorcrux::getAttributesById(const String& id, const String& washLabel) const
{
    const Value sum = Value::record();
    addRelic(sum, id, washLabel);
    return sum;
}

Value ModelHorcrux::getTotalAttributes() const
{
    const Value sum = Value::record();
    for (const std::string_view id : kRelics)
        addRelic(sum, id, {});
    return sum;
}
