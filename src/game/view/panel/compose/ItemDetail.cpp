/*
 * Draws one row for a stage that drops an item and, on a tap, opens that stage. Whether the player
 * has come that far decides the colours, the mark and the text, and is asked again on the tap. The
 * way to the stage panel leads through the shared campaign model, which is filled before the panel
 * opens.
 */
#include "game/view/panel/compose/ItemDetail.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/TouchArea.h"
#include "game/view/panel/pve/ModelPVE.h"

namespace {

constexpr int kEliteText = 20110, kClosedText = 20829, kNotReachedText = 20545;

constexpr Point kSize { 250, 50 };
constexpr Rect kChapter { 50, 0, 180, 24 }, kStage { 50, 23, 180, 24 }, kDivider { 0, 50, 250, 8 };
constexpr Point kMark { 26, 24 };
constexpr double kMarkScale = 0.6;
constexpr int kFontSize = 20;

}

double ItemDetail::width() const { return kSize.x; }
double ItemDetail::height() const { return kSize.y; }

bool ItemDetail::isReachable() const
{
    return model<ModelPVE>().checkCombatIdIsOpen(data()["c"]["id"].toText(), data()["type"].toInt());
}

void ItemDetail::init()
{
    const bool isOpen = isReachable();
    const LabelStyle style {
        .size = kFontSize, .color = isOpen ? Config::COLOR_982E0A : Config::COLOR_5C5C5C, .isMarkup = true
    };
    String chapter = data()["b"]["name"].toText();
    // Keeps what stands before the first space; a name without one stays whole, as the search then
    // gives the largest possible length.
    chapter = chapter.substr(0, chapter.find(' '));
    // The addition has a red of its own on an open stage, and on a closed one the row's grey.
    if (data()["type"] == ModelPVE::ADVANCED)
        chapter += Tools::formatFontColor(
            " (" + msg(kEliteText) + ")", isOpen ? Config::COLOR_EC3737 : style.color, kFontSize);
    const String stage = data()["c"]["name"].toText();

    Place::picture(*this, isOpen ? Config::UI_BG_UP0 : "ui_bg_setting_0006", kMark, kMarkScale);
    Place::label(*this, chapter, kChapter, style);
    Place::label(*this, isOpen ? stage : stage + "  " + msg(kClosedText), kStage, style);
    Place::stretched(*this, Config::UI_BG_LINE_2, kDivider);
    placeTouchArea(*this, { 0, 0, kSize.x, kSize.y }, { this, &ItemDetail::tapped });
}

void ItemDetail::tapped()
{
    if (!isReachable()) {
        toast(kNotReachedText);
        return;
    }
    // The order matters: the chapter is looked up by the id and type set just above, and the stage
    // by the id set last.
    ModelPVE& campaign = model<ModelPVE>();
    campaign.m_playStarMc = false;
    campaign.type = data()["type"].toInt();
    campaign.pveFrom = ModelPVE::FROM_DROP;
    campaign.battleId = data()["b"]["id"].toText();
    campaign.m_selectBattle = campaign.getBattleInfoByID(campaign.battleId, campaign.type);
    campaign.m_drop_combat = data()["c"]["id"].toText();
    showPanel("PanelPVECombat", campaign.getCombatInfoByID(campaign.m_drop_combat, campaign.type));
}
