#include "game/view/panel/activity/PanelAmassLogin.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/panel/activity/ItemActivityAmass.h"
#include "game/view/panel/activity/ModelActivity.h"

namespace {

const bool isRegistered = registerPanel<PanelAmassLogin>("PanelAmassLogin");

constexpr double kWidth = 565, kHeight = 550, kRaised = 40;
constexpr Rect kList { 15, 25, ItemActivityAmass::kWidth, 500 };

}

void PanelAmassLogin::init()
{
    initPop({ .w = kWidth, .h = kHeight, .bgType = 101 });
    setY(y() - kRaised);
    const ModelActivity& rules = model<ModelActivity>();
    setList(kList.x, kList.y, kList.width, kList.height, verticalLayout());
    setTimeList<ItemActivityAmass>(rules.getGiftAll(rules._showGiftId), { .noDataText = false });
    resetClose();
}
