/*
 * Shows the result of a star-up as three rows, one for each primary stat, with the growth before
 * and after it. The numbers come from two heroes kept in the model, selectOld and select, so both
 * must be set before the panel opens.
 */
#include "game/view/panel/roleinfo/PanelRoleStarUp.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/roleinfo/RoleParts.h"
#include "platform/display/Image.h"

using namespace role;

namespace {

const bool isRegistered = registerPanel<PanelRoleStarUp>("PanelRoleStarUp");

constexpr int kFirstGrowthText = 30038, kFirstStatText = 20491, kGainText = 30138;
constexpr double kHeight = 390;
constexpr Rect kFirstRow { 20, 188, 460, 42 };
constexpr double kRowPitch = 52, kBesideArrow = 26;

String growthText(double growth)
{
    const double rounded = roundTo(growth, 2);
    return fixedText(rounded, rounded == std::trunc(rounded) ? 0 : 2);
}

}

void PanelRoleStarUp::init()
{
    const auto before = model<ModelRole>().selectOld, after = model<ModelRole>().select;
    // A comparison needs both heroes, so the panel closes before anything is built if one is
    // missing.
    if (!before || !after)
        return closeUnbuilt();
    initResult(Config::UI_BM_STARUP, kHeight, JobBadges::Shown);
    addGrowth(0, before->p1(), after->p1());
    addGrowth(1, before->p2(), after->p2());
    addGrowth(2, before->p3(), after->p3());
}

void PanelRoleStarUp::addGrowth(int stat, double before, double after)
{
    const double y = kFirstRow.y + stat * kRowPitch, h = kFirstRow.height;
    const double half = kFirstRow.width / 2 - kBesideArrow;
    // Growth counts per level, so the gain is the difference times the current level: from 2.5 to
    // 3 at level 40 it is 20.
    const int gain = Tools::toInt((after - before) * model<ModelRole>().select->lv);
    Place::stretched(*this, Config::UI_BG_LEVELUP_LINE, { kFirstRow.x, y, kFirstRow.width, h });
    Place::label(*this, msg(kFirstGrowthText + stat, { growthText(before) }), { kFirstRow.x, y, half, h },
        { .size = 20, .align = "right" });
    addArrow({ kWidth / 2, y + h / 2 });
    Place::label(*this, growthText(after) + msg(kGainText, { msg(kFirstStatText + stat), gain }),
        { kWidth / 2 + kBesideArrow, y, half, h }, { .size = 20 });
}
