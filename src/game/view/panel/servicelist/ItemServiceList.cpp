/*
 * Draws a row that stands for the player's own roles or for a group of zones. The selection is not
 * kept in the row but in ModelServiceList::bigIndex: select() writes it and sends the events, and
 * showSelected() compares it with the row's index to pick plate and text colour.
 */
#include "game/view/panel/servicelist/ItemServiceList.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Tap.h"
#include "game/view/panel/servicelist/ModelServiceList.h"
#include "platform/display/Slices.h"

namespace {

constexpr double kWidth = 172, kHeight = 62;
constexpr Rect kGrid { 40, 24, 150, 87 };
constexpr uint32_t kTextColor = 0xFFF3D6, kSelectedColor = 0x982E0A;

}

ItemServiceList::ItemServiceList() = default;
ItemServiceList::~ItemServiceList() = default;

double ItemServiceList::width() const { return kWidth; }

double ItemServiceList::height() const { return kHeight; }

void ItemServiceList::init()
{
    // Both plates are made at once, with the same size and place, so a change of selection only
    // switches which one is visible.
    const auto plate = [&](const char* skin) {
        const auto result = Tools::getNineSliceImage(skin, kGrid);
        result->setWidth(kWidth);
        result->setHeight(kHeight);
        result->setTouchable(true);
        addChild(result);
        return result;
    };
    m_plate = plate("ui_bg_0002");
    m_selectedPlate = plate("ui_bg_0018");
    m_name = make<C_TextField>(data()["name"].toText(), kWidth, kHeight, 23, kTextColor, "center", "center");
    m_name->setFontBold(true);
    addChild(m_name);
    showSelected();
    on(TouchEvent::kType, this, &ItemServiceList::touched);
}

void ItemServiceList::clear()
{
    off(TouchEvent::kType, this, &ItemServiceList::touched);
    m_plate = m_selectedPlate = nullptr;
    m_name = nullptr;
    ItemBase::clear();
}

void ItemServiceList::showSelected()
{
    const bool isChosen = model<ModelServiceList>().bigIndex == index();
    // Before init() and after clear() there is nothing to recolour. One test is enough, as plates
    // and name are created and dropped together.
    if (!m_plate)
        return;
    m_plate->setVisible(!isChosen);
    m_selectedPlate->setVisible(isChosen);
    m_name->setFontColor(isChosen ? kSelectedColor : kTextColor);
}

void ItemServiceList::touched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this);
    if (!touch)
        return;
    if (touch->phase == TouchPhase::Began)
        m_touchBegan = touch->global;
    else if (touch->phase == TouchPhase::Ended && !touch->isBrokenOff
        && isWithinTap(touch->global, m_touchBegan))
        select();
}

void ItemServiceList::select()
{
    const auto model = findModel<ModelServiceList>();
    auto& bus = DispatchManager::instance();
    // Comes before the events, because showSelected() reads it.
    model->bigIndex = index();
    const Value group = data()["group"];
    // No group means the player's own roles. They are shown from the last stored reply, without
    // asking the server again.
    if (group.isNone()) {
        bus.dispatch(MainEvent::SERVICE_SHOWMY, model->myService);
        bus.dispatch(MainEvent::SERVICE_CHANGE_ZONES);
    } else {
        model->zoneIndex = group.toInt();
        // Sent as a record even for group 0, since an event without data stands for the player's
        // own roles.
        bus.dispatch(MainEvent::SERVICE_CHANGE_ZONES, Value::record({ { "index", group } }));
    }
}
