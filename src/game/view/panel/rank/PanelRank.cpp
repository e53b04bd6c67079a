/*
 * Requests the ranking that current_rank names and lists the reply. init registers the command
 * with its server and sends getrank; CommandRank stores the rows in ModelRank and calls check(),
 * which binds them at once or, for spending, first adds two tabs. bind rebuilds the list on each
 * call.
 */
#include "game/view/panel/rank/PanelRank.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/rank/CommandRank.h"
#include "game/view/panel/rank/ItemRank.h"
#include "game/view/panel/rank/ModelRank.h"
#include "game/view/panel/rank/ServerRank.h"

namespace {

const bool isRegistered = registerPanel<PanelRank>("PanelRank");

constexpr int kRewardsText = 21629, kRankingText = 21630, kNobodyText = 20958;
constexpr double kWidth = 565, kHeight = 550;
constexpr Rect kTab { 24, -62, 170, 64 }, kList { 16, 20, 533, 510 };

}

void PanelRank::init()
{
    // Comes before the request, which is sent through this command.
    const auto command = CommandManager::instance().regsiter<CommandRank, ServerRank>(*this);
    initPop({ .w = kWidth, .h = kHeight, .bgType = 201 }); // Opaque, as the hub lies below.
    command->viewDispatch("getrank", Value::record({ { "rank_type", _gameModel->current_rank } }));
}

void PanelRank::check()
{
    if (_gameModel->current_rank != ModelRank::RANK_CONSUME_COST) {
        bind(model<ModelRank>().currentRankData);
        return;
    }
    setTabBar(kTab.x, kTab.y, Value::list({ msg(kRewardsText), msg(kRankingText) }),
        { this, [this](Event&) { showTab(_tabBar->selectedIndex()); } }, {}, kTab.width, kTab.height);
    // Fills the list for the first tab without waiting for a tap.
    showTab(ModelRank::kRewardsTab);
}

void PanelRank::showTab(int tab)
{
    ModelRank& ranking = model<ModelRank>();
    // Set before bind, since ItemRank reads currentSelect to choose between rewards and player.
    ranking.currentSelect = tab;
    bind(tab == ModelRank::kRewardsTab ? ranking.placeRewards() : ranking.currentRankData);
}

void PanelRank::bind(const Value& rows)
{
    clearList(ListData::Keep);
    // Emptying m_nobody here keeps the next bind from removing the same label twice.
    Tools::clearDisplayObject(std::exchange(m_nobody, nullptr));
    if (rows.isEmpty()) {
        m_nobody = Place::label(*this, msg(kNobodyText), kList, { .align = "center" });
        return;
    }
    setList(kList.x, kList.y, kList.width, kList.height, verticalLayout());
    setTimeList<ItemRank>(rows);
    resetClose();
}
