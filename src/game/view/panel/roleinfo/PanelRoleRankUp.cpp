#include "game/view/panel/roleinfo/PanelRoleRankUp.h"

#include "game/base/Shorthand.h"
#include "game/data/SkillData.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemSkill.h"
#include "game/view/control/Place.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/roleinfo/RoleParts.h"
#include "platform/display/Image.h"

using namespace role;

namespace {

const bool isRegistered = registerPanel<PanelRoleRankUp>("PanelRoleRankUp");

constexpr int kHpText = 60003, kNewSkillText = 30075;
constexpr double kHeight = 310, kHeightWithSkill = 425;
constexpr Rect kOldRank { 64, 174, 155, 36 }, kNewRank { 281, 174, 155, 36 };
constexpr int kRankSize = 25;
constexpr Rect kHpLine { 85, 220, 330, 42 }, kHpLabel { 60, 220, 160, 42 }, kOldHp { 216, 220, 74, 42 },
    kNewHp { 324, 220, 90, 42 };
constexpr double kHpArrowX = 304;
constexpr Point kSkill { 48, 282 };
constexpr Rect kSkillName { 152, 270, 310, 30 }, kSkillText { 152, 300, 290, 70 };
constexpr int kSkillTextSize = 18, kSkillLine = 15;

}

void PanelRoleRankUp::init()
{
    const auto before = model<ModelRole>().selectOld, after = model<ModelRole>().select;
    if (!before || !after || before->getRankName() == after->getRankName()) {
        // Only the trial's battle opens it on top, and has a result to show instead.
        if (type() == PANEL_TOP)
            delayedCall(0, [] { showPanel("PanelFightEnd"); }, { .owner = this });
        return closeUnbuilt();
    }
    const auto skill = after->getUnlockRankSkill();
    const bool hasSkill = skill && skill->config;
    initResult(Config::UI_BM_RANKUP, hasSkill ? kHeightWithSkill : kHeight, JobBadges::Hidden);

    const LabelStyle rankLook { .size = kRankSize, .align = "center", .isMarkup = true, .isBold = true };
    Place::label(*this, before->getRankName(false, false, true, kRankSize), kOldRank, rankLook);
    addArrow({ kWidth / 2, kOldRank.y + kOldRank.height / 2 });
    Place::label(*this, after->getRankName(false, false, true, kRankSize), kNewRank, rankLook);

    Place::stretched(*this, Config::UI_BG_LEVELUP_LINE, kHpLine);
    Place::label(*this, msg(kHpText) + "：", kHpLabel,
        { .size = 20, .color = Config::COLOR_EFC293, .align = "right" });
    Place::label(*this, std::to_string(Tools::toInt(before->attributes.hp0)), kOldHp,
        { .size = 20, .align = "center" });
    addArrow({ kHpArrowX, kHpLine.y + kHpLine.height / 2 });
    Place::label(*this, std::to_string(Tools::toInt(after->attributes.hp0)), kNewHp, { .size = 20 });
    if (hasSkill)
        addSkill(skill);
}

void PanelRoleRankUp::addSkill(const Ref<SkillData>& skill)
{
    const auto icon = make<ItemSkill>();
    icon->setPosition(kSkill.x, kSkill.y);
    icon->setTouchable(false);
    addChild(icon);
    icon->setData(Value::owning(skill));
    Place::label(*this, msg(kNewSkillText, { skill->config->name }), kSkillName,
        { .size = 22, .color = Config::COLOR_EFDFD0, .isBold = true });
    Place::label(*this,
        Tools::formatColor(skill->getDesc(), Config::COLOR_ROLEATTRS, kSkillTextSize, kSkillLine), kSkillText,
        { .size = kSkillTextSize, .vAlign = "top", .isMarkup = true });
}
