/*
 * Draws one row of the portrait list, whose form follows from the data: a list becomes heads side
 * by side, a record with "txt" a title, and any other a line of hint text. A tapped head announces
 * its id and res for CommandModifyHead to pick up.
 */
#include "game/view/panel/setting/modifyhead/ItemModifyHeadRender.h"

#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemHead.h"
#include "game/view/control/Place.h"
#include "game/view/panel/setting/ModelSetting.h"

namespace {

constexpr double kHeadPitch = 124, kHeadsHeight = 120, kTitleHeight = 62, kTextHeight = 32;
// Four heads of 124 make 496, the width of every row, even one with fewer heads.
constexpr double kWidth = kHeadPitch * ModelSetting::kHeadsOfARow;

}

double ItemModifyHeadRender::width() const { return kWidth; }

// Must tell the three forms apart just as init() does, or a row would get the height of another
// form.
double ItemModifyHeadRender::height() const
{
    return data().isList() ? kHeadsHeight : data().has("txt") ? kTitleHeight : kTextHeight;
}

void ItemModifyHeadRender::init()
{
    if (data().isList()) {
        for (int i = 0; i < data().size(); ++i)
            addHead(data()[i], kHeadPitch * i);
    } else if (data().has("txt")) {
        const auto title
            = PanelBase::getTitle(data()["txt"].toText(), 1, 0, Config::COLOR_WHITE, /*isCenter*/ true);
        title->setPosition(kWidth / 2, kTitleHeight / 2);
        addChild(title);
    } else {
        Place::label(*this, data()["herodesc"].toText(), { 0, 0, kWidth, kTextHeight },
            { .size = 20, .color = Config::COLOR_E4C97C, .align = "center" });
    }
}

// Centres the head in a cell of 124 by 120 that starts at x; the third head of a row has x = 248.
// The whole cell takes the tap, not only the picture.
void ItemModifyHeadRender::addHead(const Value& entry, double x)
{
    const auto head = placeCell<ItemHead>(*this, entry);
    head->setPosition(x + (kHeadPitch - head->width()) / 2, (kHeadsHeight - head->height()) / 2);
    // Captures the entry by value, since the tap comes long after this call has returned.
    const auto choose = [entry] {
        SoundManager::instance().clickSound();
        announce(MainEvent::SETTING_ITEMHEAD_CLICK,
            Value::record({ { "id", entry["id"] }, { "res", entry["res"] } }));
    };
    Place::tapArea(*this, { x, 0, kHeadPitch, kHeadsHeight }, choose)->name = entry["id"].toText();
}
