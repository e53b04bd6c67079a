/*
 * Shows a running mine and keeps its time left and yield up to date. init builds the rows and
 * starts the countdown, which redraws two of them through showProgress and calls mineFinished at
 * the end. Giving up asks first and stops the countdown before the mine is ended.
 */
#include "game/view/panel/graveore/PanelClass/PanelGraveOreFinding.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/utils/Tools.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"

using namespace MineParts;

namespace {

constexpr int kTimeLeftText = 22712, kYieldText = 22713, kHourlyText = 22714, kPerHourText = 22721;
constexpr int kGiveUpText = 22715, kAskText = 22716, kTooEarlyText = 22722, kKnowText = 22740;

void mineFinished()
{
    announce(MainEvent::GRAVEORE_UPDATE_MAINFIND);
    announce(MainEvent::EVENT_FINDING_TO_FINDEND);
}

}

void PanelGraveOreFinding::init()
{
    ModelGraveOre& mines = model<ModelGraveOre>();
    m_timeLeft = addRow(*this, 0, kTimeLeftText);
    m_yield = addRow(*this, 1, kYieldText);
    addAmounts(*addRow(*this, 2, kHourlyText), mines.getCreateSpeed(), 0xFFFFFF, msg(kPerHourText));
    // Reading the flag also resets it. Right after the start the button only closes the window;
    // when the panel is built again later, it offers to give up.
    if (std::exchange(mines.openFindingPanelBtnStatus, false))
        addButton(*this, kKnowText, [] { closePanel("PanelGraveOreSelectType"); })->name = "btn_name_know";
    else
        addButton(*this, kGiveUpText, { this, &PanelGraveOreFinding::giveUp })->name = "btn_name_giveup";
    m_countdown.start({ .secondsLeft = [&mines] { return mines.secondsLeft(); },
        .show = [this](const String&) { showProgress(); },
        .onEnd = &mineFinished });
}

void PanelGraveOreFinding::clear()
{
    // The countdown's callbacks use this component, so it has to stop before the component is
    // cleared.
    m_countdown.stop();
    Component::clear();
}

void PanelGraveOreFinding::showProgress()
{
    // Both rows are emptied first, or each redraw would lie on top of the last.
    Tools::clearChildren(m_timeLeft.get());
    Tools::clearChildren(m_yield.get());
    addText(*m_timeLeft, model<ModelGraveOre>().getLastTimeNum());
    addAmounts(*m_yield, model<ModelGraveOre>().getCurGet());
}

void PanelGraveOreFinding::giveUp()
{
    if (!model<ModelGraveOre>().getUserIsCanBackFromFind())
        return toast(kTooEarlyText);
    const auto confirm = [this] {
        // Stopped first, so that the countdown cannot report the mine as finished while it is
        // being ended.
        m_countdown.stop();
        endMine();
    };
    showQuestion(msg(kAskText), { this, confirm });
}
