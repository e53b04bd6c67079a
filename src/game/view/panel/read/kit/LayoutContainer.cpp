/*
 * Lays out views for a list of data in a grid, row by row. An item pairs its data with a view from
 * m_renderItem; changes to the list or the spacing end in update, which sorts, names, places and
 * attaches the views and raises CHANGE. A skin may hold a clip named "item" as the pattern, whose
 * symbol makes the views and whose bounds give the cell. Without it, a view maker must be set
 * before data comes in.
 */
#include "game/view/panel/read/kit/LayoutContainer.h"

#include "game/view/panel/read/kit/KitUtils.h"
#include "platform/native/NativeClip.h"

namespace {

constexpr std::pair<std::string_view, std::string_view> kForwarded[] {
    { PointerEvent::kClick, LayoutContainerEvent::ITEM_CLICK },
    { PointerEvent::kEnter, LayoutContainerEvent::ITEM_ROLL_OVER },
    { PointerEvent::kLeave, LayoutContainerEvent::ITEM_ROLL_OUT },
};

}

LayoutContainerEvent::LayoutContainerEvent(std::string_view type, Value data, Ref<Node> renderItem)
    : Event(type, std::move(data))
    , renderItem(std::move(renderItem))
{
    bubbles = cancelable = true;
}

LayoutContainer::LayoutContainer()
    : m_content(make<ReleaseSprite>())
{
    addChild(m_content);
}

void LayoutContainer::setSkin(Ref<Node> skin)
{
    ComponentBase::setSkin(skin);
    Container* const holder = skin ? skin->asContainer() : nullptr;
    const Ref<NativeClip> model = holder ? holder->childByName<NativeClip>("item") : nullptr;
    if (!model)
        return addChild(m_content);
    m_content->setPosition(model->x(), model->y());
    // The content takes the pattern's place among its siblings, so this has to come before the
    // pattern is removed.
    holder->addChildAt(m_content, holder->childIndex(*model));
    m_prototype = model->symbolName();
    m_renderItem = [symbol = m_prototype] { return NativeClip::make(symbol); };
    m_itemRect = model->bounds(nullptr);
    model->removeFromParent();
}

// With 4 to a row, column 1 of row 2 is 1 + 4 * 2 = 9. The sum is made in 64 bits, as a far row
// could overflow an int; too large a result gives -1, for which itemAt answers an empty item.
int LayoutContainer::cell(int col, int row) const
{
    const int64_t index = col + int64_t { m_breakLen } * row;
    return index < INT_MAX ? static_cast<int>(index) : -1;
}

LayoutContainer::Item LayoutContainer::itemAt(int index) const
{
    return index >= 0 && index < length() ? m_items[index] : Item {};
}

LayoutContainer::Item LayoutContainer::makeItem(const Value& data)
{
    assert(m_renderItem);
    const Ref<Node> view = m_renderItem();
    // A maker may give a bare component of the kit; it gets a fresh clip of the pattern as its
    // skin.
    if (const auto component = refCast<ComponentBase>(view); component && !m_prototype.empty())
        component->setSkin(NativeClip::make(m_prototype));
    // The cell follows the view made last, so a size from setItemRect holds only until the next
    // view is made.
    m_itemRect = view->bounds(nullptr);
    for (const auto& [heard, sent] : kForwarded)
        view->on(heard, this, &LayoutContainer::forward);
    return { data, view };
}

// The listeners come off first, so a dropped view forwards nothing more. REMOVE_ITEM goes out
// before the view is destroyed, while a listener can still use it.
void LayoutContainer::dropItem(const Item& item)
{
    if (!item.render)
        return;
    for (const auto& [heard, sent] : kForwarded)
        item.render->off(heard, this, &LayoutContainer::forward);
    send(LayoutContainerEvent::REMOVE_ITEM, item);
    item.render->removeFromParent();
    ReleaseUtils::releaseObj(item.render.get());
}

void LayoutContainer::dropAll()
{
    // The list is emptied before the first event, so a listener never meets an item that is about
    // to be dropped.
    for (const Item& item : std::exchange(m_items, {}))
        dropItem(item);
}

void LayoutContainer::forward(Event& event)
{
    const Item item = itemAt(getRenderItemIndex(static_cast<Node&>(*event.currentTarget)));
    for (const auto& [heard, sent] : kForwarded)
        if (event.type == heard)
            send(sent, item);
}

void LayoutContainer::send(std::string_view type, const Item& item)
{
    LayoutContainerEvent event(type, item.itemData, item.render);
    raise(event);
}

// Known data moves with its view instead of getting a second one: in A, B, C, adding A at 2 first
// leaves B, C and then gives B, C, A. An index past the end leaves empty items between: adding at
// 3 to a list of one makes 1 and 2 empty.
Ref<Node> LayoutContainer::addItemAt(const Value& data, int index)
{
    assert(index >= 0);
    const int known = getItemIndex(data);
    const Item item = known >= 0 ? m_items[known] : makeItem(data);
    if (known >= 0)
        m_items.erase(m_items.begin() + known);
    m_items.resize(std::max(length(), index));
    m_items.insert(m_items.begin() + index, item);
    update();
    send(LayoutContainerEvent::ADD_ITEM, item);
    return item.render;
}

// The view given back has left the tree and, if it can be destroyed, already is.
Ref<Node> LayoutContainer::removeItemAt(int index)
{
    const Item item = itemAt(index);
    if (!item.render)
        return nullptr;
    m_items.erase(m_items.begin() + index);
    dropItem(item);
    update();
    return item.render;
}

// Makes a new view even for known data, and shifts no other item before update sorts.
Ref<Node> LayoutContainer::replaceAt(const Value& data, int index)
{
    assert(index >= 0);
    dropItem(itemAt(index));
    const Item item = makeItem(data);
    m_items.resize(std::max(length(), index + 1));
    m_items[index] = item;
    send(LayoutContainerEvent::ADD_ITEM, item);
    update();
    return item.render;
}

int LayoutContainer::getItemIndex(const Value& data) const
{
    const auto place = std::ranges::find_if(
        m_items, [&](const Item& item) { return item.render && item.itemData == data; });
    return place == m_items.end() ? -1 : static_cast<int>(place - m_items.begin());
}

int LayoutContainer::getRenderItemIndex(const Node& view) const
{
    const auto place = std::ranges::find_if(m_items, [&](const Item& item) { return item.render == &view; });
    return place == m_items.end() ? -1 : static_cast<int>(place - m_items.begin());
}

Value LayoutContainer::itemData() const
{
    const Value list = Value::list();
    for (const Item& item : m_items)
        if (item.render)
            list.push(item.itemData);
    return list;
}

void LayoutContainer::setItemData(const Value& list)
{
    dropAll();
    for (const Value& data : list.items())
        m_items.push_back(makeItem(data));
    update();
    // The events wait until all views are in place, and run over a copy, as a listener may change
    // the list.
    for (const Item& item : std::vector(m_items))
        send(LayoutContainerEvent::ADD_ITEM, item);
}

void LayoutContainer::setRenderItem(ViewMaker maker)
{
    m_renderItem = std::move(maker);
    // The data is gathered into a new list before the old items are dropped. Empty items are left
    // out of it, so gaps close.
    setItemData(itemData());
}

void LayoutContainer::setBreakLen(int count)
{
    assert(count > 0);
    m_breakLen = count;
    update();
}

void LayoutContainer::setSpaceW(double gap)
{
    m_spaceW = gap;
    update();
}

void LayoutContainer::setSpaceH(double gap)
{
    m_spaceH = gap;
    update();
}

void LayoutContainer::setItemRect(const Rect& rect)
{
    m_itemRect = rect;
    update();
}

void LayoutContainer::update()
{
    // Stable, so items that compare equal keep their order from one update to the next.
    if (sortFunction)
        std::ranges::stable_sort(m_items,
            [this](const Item& a, const Item& b) { return sortFunction(a.itemData, b.itemData) < 0; });
    for (int index = 0; index < length(); ++index) {
        const auto [data, view] = m_items[index];
        if (!view)
            continue;
        view->name = "item_" + std::to_string(index);
        // A view that already holds this data is not given it again when it only moves.
        if (const auto carrier = dynamic_cast<IData*>(view.get()); carrier && !carrier->data().isSame(data))
            carrier->setData(data);
        // With 3 to a row, index 7 is column 1 of row 2. Cells of 50 by 20 with gaps of 10 and 5
        // put it at x 60, y 50.
        const int column = index % m_breakLen, row = index / m_breakLen;
        view->setPosition(column * (m_itemRect.width + m_spaceW), row * (m_itemRect.height + m_spaceH));
        m_content->addChild(view);
    }
    raise(CHANGE);
}

void LayoutContainer::destroy()
{
    const Ref<Object> self(this);
    ReleaseUtils::releaseContainer(*m_content);
    // Comes before the base call, so REMOVE_ITEM is sent while the container is not yet torn down.
    dropAll();
    ComponentBase::destroy();
}
