/*
 * Prepares the rows of the dungeon list. For each known id it writes the state of the moment into
 * the row, sorts the rows by that state and hands them to the panel. ItemGrave later reads these
 * same fields, so their meaning must stay in step with it.
 */
#include "game/view/panel/grave/CommandGrave.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/grave/PanelGrave.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/value/Sort.h"

namespace {

void addState(const Value& row)
{
    ModelPVE& pve = model<ModelPVE>();
    // The time queries below take no row; the selected one is set here first so that they answer
    // for it.
    pve.cycleSel = row;
    row.set(
        "unlock", row["week_day"][ModelPVE::getWeekday()].toInt()); // First: the opening day depends on it.
    const double coolDownMs = pve.getCDTime();
    // 1 means the cooldown has run out, so sorting in descending order puts those dungeons first.
    row.set("iscd", coolDownMs < 0 ? 1 : 0);
    row.set("timer", coolDownMs);
    if (row["unlock"] == 0)
        row.set("opentime", pve.getOPenTime());
    // 1 while runs are left: with 3 allowed, 2 used gives 1 and 3 used gives 0.
    row.set("usecount", row["max_count"].toInt() > userModel().getCycleCountById(row["id"].toText()) ? 1 : 0);
    row.set("nexttime", pve.getOPenTimeInt());
    row.set("islvok", userModel().lv >= row["battle"][0][1].toInt() ? 1 : 0);
}

}

void CommandGrave::init() { model<ModelPVE>().type = ModelPVE::GRAVE; }

void CommandGrave::viewMessage(const String& action, const Value&)
{
    const auto panel = view<PanelGrave>();
    if (!panel || action != "init")
        return;
    const Value rows = Value::list();
    for (const Value& id : ModelPVE::getCycleIds().items())
        if (const Value row = gameModel().getCycle(id.toText()); row.isRecord()) {
            addState(row);
            rows.push(row);
        }
    sortBy(rows,
        {
            { "unlock", SortAs::Number, SortOrder::Descending },
            { "islvok", SortAs::Number, SortOrder::Descending },
            { "usecount", SortAs::Number, SortOrder::Descending },
            { "nexttime", SortAs::Number },
            { "iscd", SortAs::Number, SortOrder::Descending },
            { "timer", SortAs::Number },
            { "id", SortAs::TextWithoutCase },
        });
    panel->bind(rows);
}
