/*
 * Shows the hero list as a pop-up. init() builds the frame and asks the command for the content,
 * and bind() lays the given rows out in a scrolling list and then moves the tutorial on.
 */
#include "game/view/panel/rolelist/PanelRoleList.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/rolelist/CommandRoleList.h"
#include "game/view/panel/rolelist/ItemBigRoleList.h"
#include "game/view/panel/rolelist/ServerRoleList.h"

namespace {

const bool isRegistered = registerPanel<PanelRoleList>("PanelRoleList", { .keepsStage = true });

constexpr Point kSize { 620, 740 };
constexpr double kRim = 6; // Of the frame, above and below the list.
constexpr double kPadding = 10;
// Here the tutorial waits for the new hero's reveal, not for the list.
constexpr int kRevealId = 13, kRevealStep = 5;

}

void PanelRoleList::init()
{
    const auto command = CommandManager::instance().regsiter<CommandRoleList, ServerRoleList>(*this);
    initPop({ .w = kSize.x, .h = kSize.y, .bgType = 101, .closeType = 1 });
    command->viewDispatch("init", {});
    announce(MainEvent::UPDATE_BAG);
}

void PanelRoleList::bind(const Value& rows)
{
    ListLayout layout = verticalLayout();
    layout.paddingTop = layout.paddingBottom = kPadding;
    // With the rim of 6 taken off at both ends, the list is 740 - 12 = 728 high.
    setList(0, kRim, kSize.x, kSize.y - 2 * kRim, layout);
    setTimeList<ItemBigRoleList>(rows, { .autoMove = false });
    resetClose();
    // The guide is held back only at id 13, step 5. With no guide step at all, nextGuide() is
    // still called.
    if (const auto step = _guideModel->guide; !step || step->id != kRevealId || step->step != kRevealStep)
        _guideModel->nextGuide();
}
