/*
 * Opens a list over the whole stage next to a button and turns a choice in it into a selected
 * index. open() builds a fresh layer each time: a stage-sized catcher for taps beside, a frame and
 * the list, in this order from the bottom up. The layer hangs on the stage and not on the picker,
 * so it has to be taken away by close() or the destructor. Picking closes first and raises the
 * change afterwards.
 */
#include "platform/ui/Picker.h"

#include "platform/display/Quad.h"
#include "platform/display/Stage.h"
#include "platform/text/TextField.h"

namespace {

constexpr double kLabelHeight = 44;
constexpr double kLabelInset = 12;
constexpr double kLabelSize = 22;
constexpr uint32_t kPaper = 0xF3E6C8, kChosenPaper = 0xE2C88C, kInk = 0x030205, kFrame = 0x6B4A24;
constexpr double kFrameWidth = 2;

String labelOf(const Value& item) { return item.isRecord() ? item["label"].toText() : item.toText(); }

class LabelRow final : public ListRow {
protected:
    void commitData() override
    {
        removeChildren(Disposal::Dispose);
        // The width comes from the owner, so without one nothing can be built.
        if (_data.isNone() || !mOwner)
            return;
        const double width = mOwner->width();
        addChild(make<Quad>(width, kLabelHeight, mIsSelected ? kChosenPaper : kPaper));
        const auto text = make<TextField>(
            width - 2 * kLabelInset, kLabelHeight, labelOf(_data), kAppFont, kLabelSize, kInk);
        text->setX(kLabelInset);
        text->setVAlign(VAlign::Center);
        text->setWraps(false);
        addChild(text);
    }
};

}

Picker::Picker(Ref<Node> button)
    : m_button(std::move(button))
{
    if (m_button)
        addChild(m_button);
    listen();
}

Picker::~Picker()
{
    if (m_drop)
        m_drop->removeFromParent(Disposal::Dispose);
}

void Picker::listen()
{
    on("removed", this, &Picker::onRemoved);
    if (m_button)
        m_button->on(TouchEvent::kType, this, &Picker::onButton);
}

void Picker::dispose()
{
    close();
    m_button = nullptr;
    m_items = Value::list();
    m_selectedIndex = -1;
    Container::dispose();
    listen();
}

void Picker::setItems(const Value& items)
{
    close();
    m_items = items.isList() ? items : Value::list();
    m_selectedIndex = -1;
}

void Picker::setListSize(double width, double greatestHeight)
{
    m_listWidth = width;
    m_listHeight = greatestHeight;
}

void Picker::onRemoved(Event&) { close(); }

void Picker::onButton(Event& event)
{
    // A tap counts when the finger lifts inside the button and no container around it is
    // scrolling, so a drag of the page that ends on the button opens nothing.
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_button, TouchPhase::Ended);
    if (!touch || touch->isBrokenOff || !m_button->bounds(nullptr).contains(touch->position(*m_button))
        || ScrollContainer::isScrollingAround(*this))
        return;
    isOpen() ? close() : open();
}

void Picker::open()
{
    Stage* const stage = this->stage();
    if (isOpen() || !stage)
        return;
    m_drop = make<Container>();
    const auto beside = make<Quad>(stage->stageWidth(), stage->stageHeight(), 0, 0);
    beside->on(TouchEvent::kType, this, &Picker::onBeside);
    m_drop->addChild(beside);

    const Rect button = m_button ? m_button->bounds(stage) : bounds(stage);
    const double width = m_listWidth > 0 ? m_listWidth : button.width;
    // Made with the greatest height first; its content is measured before the real height is
    // chosen.
    m_list = make<List>(width, m_listHeight);
    m_list->setHorizontalPolicy(ScrollPolicy::Off);
    m_list->setSelectable(true);
    m_list->setRows([] { return make<LabelRow>(); }, make<Collection>(m_items));
    // Below the button, or above it where there is more room.
    const double below = stage->stageHeight() - button.bottom();
    const double contentHeight = m_list->contentHeight();
    // With 40 units below, 516 above and 200 of content the list goes above, at button.y - 200;
    // with 40 of content it fits below.
    const bool isBelow = contentHeight <= below || below >= button.y;
    const double height = std::min({ contentHeight, m_listHeight, isBelow ? below : button.y });
    m_list->setHeight(height);
    // At the button's left edge, or at its right one when the list would stick out there.
    const double room = std::max(stage->stageWidth() - width, 0.0);
    // On a stage 400 wide, a list of 200 at a button from 250 to 350 begins at 350 - 200 = 150.
    m_list->setPosition(std::clamp(button.x <= room ? button.x : button.x + button.width - width, 0.0, room),
        isBelow ? button.bottom() : button.y - height);
    m_list->on(List::kChange, this, &Picker::onPicked);
    if (height > 0) {
        const auto frame = make<Quad>(width + 2 * kFrameWidth, height + 2 * kFrameWidth, kFrame);
        frame->setPosition(m_list->x() - kFrameWidth, m_list->y() - kFrameWidth);
        m_drop->addChild(frame);
    }
    m_drop->addChild(m_list);
    stage->addChild(m_drop);
    raise(kOpened);
}

void Picker::close()
{
    if (!isOpen())
        return;
    const Ref<Picker> self(this);
    // Both members are emptied before the layer is taken down and kClosed is raised, so isOpen()
    // is already false for handlers, which may open it again.
    m_list = nullptr;
    std::exchange(m_drop, nullptr)->removeFromParent(Disposal::Dispose);
    raise(kClosed);
}

void Picker::onBeside(Event& event)
{
    if (static_cast<TouchEvent&>(event).touch(static_cast<Node&>(*event.currentTarget), TouchPhase::Ended))
        close();
}

void Picker::onPicked(Event&)
{
    // close() drops the list, so its index is read first.
    const int index = m_list ? m_list->selectedIndex() : -1;
    if (index < 0)
        return;
    const Ref<Picker> self(this);
    close();
    m_selectedIndex = index;
    raise(kChange);
}
