#include "game/view/panel/graveore/PanelClass/PanelGraveOreFinding.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/TimeManager.h"
#include "game/utils/Tools.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"

using namespace MineParts;

namespace {

constexpr int kTimeLeftText = 22712, kYieldText = 22713, kHourlyText = 22714, kPerHourText = 22721;
constexpr int kGiveUpText = 22715, kAskText = 22716, kTooEarlyText = 22722, kKnowText = 22740;
constexpr std::string_view kTick = "PanelGraveOreFinding_timetick";

}

void PanelGraveOreFinding::init()
{
    ModelGraveOre& mines = model<ModelGraveOre>();
    m_timeLeft = addRow(*this, 0, kTimeLeftText);
    m_yield = addRow(*this, 1, kYieldText);
    addAmounts(*addRow(*this, 2, kHourlyText), mines.getCreateSpeed(), 0xFFFFFF, msg(kPerHourText));
    showProgress();
    if (std::exchange(mines.openFindingPanelBtnStatus, false))
        addButton(*this, kKnowText, [] { closePanel("PanelGraveOreSelectType"); })->name = "btn_name_know";
    else
        addButton(*this, kGiveUpText, { this, &PanelGraveOreFinding::giveUp })->name = "btn_name_giveup";
    TimeManager::instance().registerTick(kTick, { this, &PanelGraveOreFinding::tick });
}

void PanelGraveOreFinding::clear()
{
    TimeManager::instance().unregister(kTick);
    Component::clear();
}

void PanelGraveOreFinding::showProgress()
{
    const ModelGraveOre& mines = model<ModelGraveOre>();
    Tools::clearChildren(m_timeLeft.get());
    Tools::clearChildren(m_yield.get());
    addText(*m_timeLeft, mines.getLastTimeNum());
    addAmounts(*m_yield, mines.getCurGet());
}

void PanelGraveOreFinding::tick(int)
{
    if (!model<ModelGraveOre>().findIsFinish())
        return showProgress();
    announce(MainEvent::GRAVEORE_UPDATE_MAINFIND);
    announce(MainEvent::EVENT_FINDING_TO_FINDEND);
}

void PanelGraveOreFinding::giveUp()
{
    if (!model<ModelGraveOre>().getUserIsCanBackFromFind())
        return toast(kTooEarlyText);
    const auto confirm = [] {
        TimeManager::instance().unregister(kTick);
        endMine();
    };
    showQuestion(msg(kAskText), { .onYes = confirm });
}
