/*
 * Fills a pop-up with one row per tier of an activity, once, as it opens. The kind comes from the
 * shared model rather than a parameter, so the opener has to set it before showing the panel.
 */
#include "game/view/panel/activity/PanelAmassLogin.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Tools.h"
#include "game/view/panel/activity/ItemActivityAmass.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "platform/display/Quad.h"

namespace {

// Runs at program start; the name must match the one that openers pass to showPanel.
const bool isRegistered = registerPanel<PanelAmassLogin>("PanelAmassLogin");

constexpr int kWidth = 565, kHeight = 550, kRaised = 40;
constexpr int kRim = 4; // Of the frame, which covers the ground's edge.
constexpr uint32_t kGround = 0x4A3430;
constexpr Rect kList { 15, 25, ItemActivityAmass::kWidth, 500 };

}

void PanelAmassLogin::init()
{
    initPop({ .w = kWidth, .h = kHeight, .bgType = 101 });
    setY(y() - kRaised);
    // The frame's own ground lets the hub's texts show through.
    addChildAt(Tools::getQuad(kWidth - 2 * kRim, kHeight - 2 * kRim, kGround, kRim, kRim), 0);
    const ModelActivity& rules = model<ModelActivity>();
    setList(kList.x, kList.y, kList.width, kList.height, verticalLayout());
    setTimeList<ItemActivityAmass>(rules.getGiftAll(rules._showGiftId), { .noDataText = false });
    resetClose();
}
