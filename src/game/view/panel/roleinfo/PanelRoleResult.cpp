#include "game/view/panel/roleinfo/PanelRoleResult.h"

#include "game/base/Shorthand.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/roleinfo/RoleParts.h"
#include "platform/display/Image.h"
#include "platform/display/Touch.h"

using namespace role;

namespace {

constexpr int kTapText = 21536;
constexpr int kFrameType = 2, kTipType = 1, kTipSize = 20;
constexpr uint32_t kTipColor = 0xB37E4D;
constexpr double kTipMoreWidth = 80, kTipAboveBottom = 4;
constexpr double kArrowY = 115, kCellY = 66, kCellFromMiddle = 62, kSmallArrowScale = 0.6;

}

void PanelRoleResult::initResult(const String& titlePicture, double height, JobBadges badges)
{
    m_isBuilt = true;
    SoundManager::instance().playSound(Config::SOUND_REWARD);
    Place::effectFrom(*this, "light", { kWidth / 2, 0 });
    initPop({ .w = kWidth, .h = height, .bgType = kFrameType, .isClose = false });
    _bg->on(TouchEvent::kType, this, &PanelRoleResult::touched);
    Place::picture(*this, titlePicture, { kWidth / 2, 0 });

    const ModelRole& heroes = model<ModelRole>();
    Place::picture(*this, Config::UI_BG_UP0, { kWidth / 2, kArrowY });
    for (const auto& cell :
        { addHeroCell(*this, heroes.selectOld, { kWidth / 2 - kCellFromMiddle - ItemCell::kSize, kCellY }),
            addHeroCell(*this, heroes.select, { kWidth / 2 + kCellFromMiddle, kCellY }) })
        if (badges == JobBadges::Hidden)
            cell->clearType();

    const auto tip = getTitle(msg(kTapText), kTipType, kTipMoreWidth, kTipColor, true, {}, kTipSize);
    tip->setPosition(kWidth / 2, height - kTipAboveBottom);
    tip->setTouchable(false);
    addChild(tip);
}

void PanelRoleResult::closeUnbuilt()
{
    initPop({ .bgType = -1, .isClose = false });
    // The panel manager is still opening it.
    delayedCall(0, [name = className()] { closePanel(name); }, { .owner = this });
}

void PanelRoleResult::addArrow(Point middle)
{
    Place::picture(*this, Config::UI_BG_UP0, middle, kSmallArrowScale);
}

void PanelRoleResult::touched(Event& event)
{
    if (static_cast<TouchEvent&>(event).touch(*this, TouchPhase::Began))
        closePanel(className());
}

void PanelRoleResult::clear()
{
    PanelBase::clear();
    if (std::exchange(m_isBuilt, false))
        Tutorial::advanceAny();
}
