/*
 * Gives a panel one scrolling list, with a shadow at two opposite edges and a text for when it is
 * empty. setList builds list and shadows and has to come first; setTimeList then brings the data
 * in through fillList, at once or after a delay. Scrolling leads by way of a short timer to
 * checkShadows, which sets the shadows' opacity by the distance to either end. clearList takes
 * everything down again, so list and shadows exist together or not at all. The item methods change
 * the list's collection and keep the empty text in step with it.
 */
#include "game/base/PanelBase.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/display/Slices.h"

#include <numbers>

namespace {

constexpr double kFillSeconds = 0.35; // A pop-up has grown by then.
constexpr double kFilledSeconds = 0.3;
constexpr double kShadowSeconds = 0.15;
constexpr double kShadowReach = 150; // Of scrolling, from none to full.
constexpr int kNoDataText = 20855;

// The range has to be above zero; checkShadows returns early unless it is. A distance of 75 over a
// range of 150 gives 0.5, and a distance of zero or less gives no shadow.
double shadowAlpha(double distance, double range) { return distance <= 0 ? 0 : distance / range; }

}

ListLayout PanelBase::verticalLayout() { return ListLayout::vertical(5, RowAlign::Center); }

ListLayout PanelBase::horizontalLayout() { return ListLayout::horizontal(5, RowAlign::Center); }

ListLayout PanelBase::tiledRowsLayout() { return ListLayout::tiledRows(5, 5, RowAlign::Center); }

// Can be called again on a panel that has a list: the old parts are disposed of, and the new
// shadows start with the old opacity instead of jumping until the next check.
void PanelBase::setList(double x, double y, double w, double h, std::optional<ListLayout> layout)
{
    // Read before clearList, which sets both shadow pointers to null.
    const double alphaBefore = _shadow1 ? _shadow1->alpha() : 0;
    const double alphaBehind = _shadow2 ? _shadow2->alpha() : 0;
    clearList(ListData::Keep);

    _list = make<List>(w, h);
    _list->setPosition(x, y);
    _list->setCollection(make<Collection>());
    _list->setSnapsToUnits(true);
    const auto thumb = Tools::getThreeSliceImage(Config::UI_BG_SCROLL, 20, 20, 0, 0, "vertical");
    thumb->setHeight(10);
    _list->setScrollThumb(thumb, 5);
    _list->setLayout(layout.value_or(verticalLayout()));
    const bool isHeld = _guideModel && _guideModel->isGuide();
    // Switches off scrolling across the layout's direction, or both ways while the guide runs.
    // Without a layout argument the list is laid out vertically, yet both directions stay on Auto.
    const auto policy = [&](ListLayout::Kind across) {
        return isHeld || (layout && layout->kind == across) ? ScrollPolicy::Off : ScrollPolicy::Auto;
    };
    _list->setHorizontalPolicy(policy(ListLayout::Kind::Vertical));
    _list->setVerticalPolicy(policy(ListLayout::Kind::Horizontal));
    addChild(_list);

    // For a list at x 20, y 100 that is 300 wide and 400 high, the shadows stand at x 30, 285
    // wide, at y 99 and y 501.
    const auto shadow = [&](double top, double alpha) {
        const auto result = Tools::getThreeSliceImage(Config::UI_BG_SHADOW, 50, 100, x + 10, top);
        result->setWidth(w - 15);
        result->setAlpha(alpha);
        addChild(result);
        return result;
    };
    _shadow1 = shadow(y - 1, alphaBefore);
    _shadow2 = shadow(y + h + 1, alphaBehind);
    // Mirrored, so that the same image fades inwards from the lower edge.
    _shadow2->setScaleY(-1);
}

void PanelBase::setTimeList(const Value& data, List::RowFactory itemRender, ListFill fill)
{
    if (!_list)
        return;
    // A fill that is still waiting would otherwise put its older data over the new.
    if (m_fill)
        m_fill->cancel();
    _list->slidesRowsIn = fill.autoMove;
    _list->slidRows = Value::record();
    if (type() != PANEL_THREE && type() != PANEL_TOP && type() != PANEL_NODE) {
        fillList(data, itemRender, fill);
        return;
    }
    // The arguments are captured by value because the caller's are gone when this runs. If setList
    // or clearList comes first, clearList cancels the call.
    m_fill = delayedCall(kFillSeconds, [this, data, itemRender, fill] { fillList(data, itemRender, fill); },
        { .owner = this });
}

void PanelBase::fillList(const Value& data, const List::RowFactory& itemRender, const ListFill& fill)
{
    hideNoData();
    if (!_list)
        return;
    // Data that is not a list counts as an empty one, so the text for no data can still appear.
    _list->setRows(itemRender, make<Collection>(data.isList() ? data : Value::list()));
    const bool isVertical = _list->verticalPolicy() != ScrollPolicy::Off;
    if (fill.isCheckShaodw && (isVertical || _list->horizontalPolicy() != ScrollPolicy::Off)) {
        _list->on(List::kScrolled, this, &PanelBase::listScrolled);
        if (isVertical) {
            checkShadowsLater();
        } else {
            placeShadowsAtSides();
            checkShadows();
        }
    } else {
        // Also the way taken while the guide holds the list, since both policies are Off then. It
        // clears the opacity that setList carried over.
        _shadow1->setAlpha(0);
        _shadow2->setAlpha(0);
    }
    // Comes before the saved page is restored, so with both requested the saved position is the
    // one set last.
    if (fill.scrollToIndex != -1)
        _list->scrollToIndex(fill.scrollToIndex);
    if (fill.keepsPage)
        setPageIndex();
    // Counted from the fill: on a panel that waits 0.35 seconds first, it runs about 0.65 seconds
    // after setTimeList.
    if (fill.complete)
        delayedCall(kFilledSeconds, fill.complete, { .owner = this });
    if (fill.noDataText && _list->collection()->length() == 0)
        showNoData();
}

void PanelBase::clearList(ListData removeData)
{
    // Has to happen before the pointers are cleared, because checkShadows uses the list and both
    // shadows without testing them.
    for (const auto pending : { &m_fill, &m_shadowCheck })
        if (const auto call = std::exchange(*pending, nullptr))
            call->cancel();
    hideNoData();
    if (removeData == ListData::Remove && _list && _list->collection())
        _list->collection()->removeAll();
    for (const Ref<Node>& part : { Ref<Node>(_list), Ref<Node>(_shadow1), Ref<Node>(_shadow2) })
        if (part)
            part->removeFromParent(Disposal::Dispose);
    _list = nullptr;
    _shadow1 = _shadow2 = nullptr;
}

// Empty list

void PanelBase::showNoData()
{
    // Removes an earlier text first, so that two calls in a row leave one on the panel. The list
    // must exist, as its box gives the position.
    hideNoData();
    _info = Tools::getTextField(msg(kNoDataText), -1, -1, 25, true, 0xFFFFFF);
    _info->filterColor(0x98590A);
    _info->setPosition(_list->x() + _list->width() / 2, _list->y() + _list->height() / 2);
    addChild(_info);
}

void PanelBase::hideNoData()
{
    if (const auto info = std::exchange(_info, nullptr))
        info->removeFromParent(Disposal::Dispose);
}

// Items

void PanelBase::addItem(const Value& item, int index)
{
    if (!_list || !_list->collection())
        return;
    hideNoData();
    // An index of -1 appends: with three items in the collection, the new one goes in at 3.
    _list->collection()->insert(index == -1 ? _list->collection()->length() : index, item);
}

void PanelBase::removeItem(const Value& item, int index, bool isAll)
{
    const auto items = _list ? _list->collection() : nullptr;
    if (!items)
        return;
    // The first argument that is given decides: an item wins over an index, and an index over
    // isAll.
    if (!item.isNone())
        items->remove(item);
    else if (index != -1)
        items->removeAt(index);
    else if (isAll)
        items->removeAll();
    if (items->length() == 0)
        showNoData();
}

void PanelBase::updateItem(const Value& item, int index)
{
    if (_list && _list->collection())
        _list->collection()->replace(index, item);
}

Value PanelBase::getItem(int index) const
{
    // Without a list this gives an empty value, just as getItemIndex gives -1.
    return _list && _list->collection() ? _list->collection()->at(index) : Value();
}

int PanelBase::getItemIndex(const Value& item) const
{
    return _list && _list->collection() ? _list->collection()->indexOf(item) : -1;
}

void PanelBase::getPageIndex()
{
    if (!_list)
        return;
    m_listV = _list->scrollY();
    m_listH = _list->scrollX();
}

void PanelBase::setPageIndex()
{
    // A stored vertical position of -1 stands for nothing saved, and the list then stays where it
    // is.
    if (_list && m_listV != -1)
        _list->scrollTo(m_listH, m_listV);
}

// Shadows tell on which side there is more. They follow once scrolling pauses.

void PanelBase::listScrolled(Event&) { checkShadowsLater(); }

void PanelBase::checkShadowsLater()
{
    // Restarts the wait, so a run of scroll events less than 0.15 seconds apart ends in a single
    // check.
    if (m_shadowCheck)
        m_shadowCheck->cancel();
    m_shadowCheck = delayedCall(kShadowSeconds, { this, [this] { checkShadows(); } }, { .owner = this });
}

void PanelBase::checkShadows()
{
    const bool isHorizontal = _list->layout().kind == ListLayout::Kind::Horizontal;
    const double position = std::trunc(isHorizontal ? _list->scrollX() : _list->scrollY());
    const double greatest = std::trunc(isHorizontal ? _list->maxScrollX() : _list->maxScrollY());
    // Leaves a few units of tolerance at both ends. With a greatest position of 5 or less there is
    // no room between them; the list counts as not scrolling and listening stops until fillList
    // starts it again.
    const double first = 3, last = greatest - 2;
    if (first >= last) {
        _list->off(List::kScrolled, this, &PanelBase::listScrolled);
        _shadow1->setAlpha(0);
        _shadow2->setAlpha(0);
        return;
    }
    // Short lists fade over their own length. With a greatest position of 100, last and range are
    // 98: at position 50 the shadows get 47/98 and 48/98, at position 0 they get 0 and 1.
    const double range = std::min(kShadowReach, last);
    _shadow1->setAlpha(shadowAlpha(position - first, range));
    _shadow2->setAlpha(shadowAlpha(last - position, range));
}

void PanelBase::placeShadowsAtSides()
{
    const double quarter = std::numbers::pi / 2;
    const double x = _list->x(), y = _list->y(), w = _list->width(), h = _list->height();
    for (const auto& shadow : { _shadow1, _shadow2 }) {
        // Undoes the turn of an earlier fill, so that a repeated call starts from the same state
        // as the first.
        shadow->setRotation(0);
        shadow->setScale(1);
        shadow->setWidth(h);
        shadow->setScaleY(-1);
    }
    // The first shadow hangs from the top left corner down the left edge; the second starts at the
    // bottom right corner, turned the other way, and runs up the right edge.
    _shadow1->setPosition(x - 5, y);
    _shadow1->setRotation(quarter);
    _shadow2->setPosition(x + w + 5, y + h);
    _shadow2->setRotation(-quarter);
}
