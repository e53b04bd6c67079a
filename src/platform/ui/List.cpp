/*
 * Shows the items of a collection as rows, building them only for the lines in view and giving
 * used rows new items. Collection events, new settings and changed sizes mark places as gone or
 * stale, or reset the line extents, and then call update(), which runs fill() in rounds until
 * nothing is due. fill() builds, measures and releases rows against the scroll position; arrange()
 * then puts them in place. Since row code may call back into the list meanwhile, m_isFilling keeps
 * fillings from nesting and m_isDue asks for another round.
 */
#include "platform/ui/List.h"

#include "platform/app/Loop.h"
#include "platform/display/Painter.h"
#include "platform/display/Scheduler.h"

namespace {

constexpr double kSlideMs = 250;
constexpr int kRounds = 16; // Of changes that rows cause while they are built.
constexpr int kMostRows = 1000; // In view, should all rows measure nothing.
constexpr int kSpareRows = 2; // Kept for the next that come into view, besides a line of tiles.

// With a room of 100 and a length of 40, Start gives 0, Center 30 and the remaining case 60. A
// length beyond the room gives a negative offset, except for Start.
double free(RowAlign align, double room, double length)
{
    return align == RowAlign::Start ? 0 : (room - length) * (align == RowAlign::Center ? 0.5 : 1);
}

// NaN, infinite and negative sizes count as 0, so that one odd row does not spoil the sums and
// maxima from which all places are worked out.
double reported(double length) { return std::isfinite(length) ? std::max(length, 0.0) : 0; }

}

// Rows that come for the first time are drawn on their way in while they already stand in their place.
class List::Content final : public Container {
public:
    void slideIn(ListRow& row, double distance)
    {
        m_entrances.push_back({ &row, Scheduler::global().elapsed(), distance });
    }
    // A row that is used again for another item must not go on with the entrance of the one
    // before.
    void forget(const ListRow& row)
    {
        std::erase_if(m_entrances, [&row](const Entrance& entrance) { return entrance.row.get() == &row; });
    }
    void draw(Painter& painter) override
    {
        const double now = Scheduler::global().elapsed();
        std::erase_if(
            m_entrances, [now](const Entrance& entrance) { return now - entrance.startMs >= kSlideMs; });
        if (m_entrances.empty())
            return Container::draw(painter);
        for (const Ref<Node>& child : childrenView()) {
            Matrix place = child->matrix();
            for (const Entrance& entrance : m_entrances)
                if (entrance.row.get() == child.get()) {
                    // The part of the time still left, squared so that the row slows down as it
                    // arrives. With a distance of 400, after 125 ms left is 0.5 and the row is
                    // drawn 100 aside. It stays above 0, as entrances that have run out were
                    // erased above.
                    const double left = 1 - (now - entrance.startMs) / kSlideMs;
                    place.tx += entrance.distance * left * left;
                }
            if (place == child->matrix())
                painter.drawNode(*child);
            else if (child->visible())
                painter.drawNodeAt(*child, place);
        }
    }

private:
    struct Entrance {
        Weak<ListRow> row;
        double startMs;
        double distance;
    };
    std::vector<Entrance> m_entrances;
};

List::List(double width, double height)
    : ScrollContainer(width, height, make<Content>(), ContentWatch::ByOwner)
    , m_rowContent(static_cast<Content*>(&content()))
{
    on("touch", this, &List::onTap);
}

// Collection and rows may outlive the list, so both lose their way back to it.
List::~List()
{
    if (m_collection)
        m_collection->off(Collection::kChanged, this, &List::onCollection);
    for (const Place& place : m_places)
        place.row->setOwner(nullptr);
}

// Selecting by tap depends on the list's own handler, so it is added again whenever listening for
// touches ends.
void List::listeningChanged(std::string_view type, bool isListening)
{
    ScrollContainer::listeningChanged(type, isListening);
    if (type == "touch" && !isListening)
        on("touch", this, &List::onTap);
}

void List::dispose()
{
    // Row code and listeners run in the calls below and could let go of the last reference to the
    // list.
    const Ref<List> self(this);
    setCollection(nullptr);
    disposeRows();
    m_thumb = nullptr;
    ScrollContainer::dispose();
}

// What is listed

void List::setCollection(Ref<Collection> collection)
{
    if (m_collection)
        m_collection->off(Collection::kChanged, this, &List::onCollection);
    m_collection = std::move(collection);
    if (m_collection)
        m_collection->on(Collection::kChanged, this, &List::onCollection);
    // The places are only marked here; update() frees their rows, which can then serve the new
    // items. The marks must come before restart(), which leaves gone places out of the new maxima.
    for (Place& place : m_places)
        place.isGone = true;
    toStart();
    restart();
    setSelectedIndex(-1);
    update(Keep::Position);
    noticeLater();
}

void List::setRowFactory(RowFactory factory)
{
    disposeRows();
    m_factory = std::move(factory);
    restart();
    update(Keep::Position);
    noticeLater();
}

void List::setRows(RowFactory factory, Ref<Collection> collection)
{
    // Without a factory, setting the collection builds nothing, so the old factory never gets to
    // make rows for the new items.
    setRowFactory(nullptr);
    setCollection(std::move(collection));
    setRowFactory(std::move(factory));
}

void List::setLayout(const ListLayout& layout)
{
    if (m_layout == layout)
        return;
    m_layout = layout;
    restart();
    update(Keep::Position);
    noticeLater();
}

// Begins measuring anew. The maxima are taken again from the rows that stay, and so lose what rows
// that have gone had added to them.
void List::restart()
{
    m_columns = 1;
    m_widest = m_tallest = 0;
    for (const Place& place : m_places)
        if (!place.isGone) {
            m_widest = std::max(m_widest, place.width);
            m_tallest = std::max(m_tallest, place.height);
        }
    m_isFirstFill = true;
    // With one column each item is a line. fitColumns() resets the extents once more if it finds
    // room for several.
    m_extents.reset(length());
    if (shown(along()) <= 0) // Further on, the old estimate tells which rows are in view.
        m_extents.setEstimate(0);
    fitColumns();
}

void List::onCollection(Event& event)
{
    const Ref<List> self(this);
    const auto change = static_cast<const Collection::ChangeEvent&>(event).change;
    const int index = static_cast<const Collection::ChangeEvent&>(event).index;
    // Read before the change reaches the extents, so that kHasUpdate carries the end as it was
    // without the new row.
    const double maxPosition = greatest(along());
    switch (change) {
    case Collection::Change::Added:
        itemAdded(index);
        break;
    case Collection::Change::Removed:
        itemRemoved(index);
        break;
    case Collection::Change::Replaced:
        if (const int place = placeOf(index); place >= 0)
            m_places[place].isStale = true;
        break;
    case Collection::Change::Reset:
        for (Place& place : m_places)
            place.isGone = true;
        setSelectedIndex(-1);
        restart();
        break;
    }
    if (change != Collection::Change::Replaced)
        hold(); // A view at the end is no longer there once rows have come.
    update(Keep::End);
    noticeLater();
    if (change == Collection::Change::Added && isAlwaysMaxPosition)
        raise(kHasUpdate, Value::record({ { "addNum", 1 }, { "maxPosition", maxPosition } }));
}

// What comes or goes above the view does not move what it shows. Tiles change their places anyway.

void List::itemAdded(int index)
{
    // Must be judged before the indices move. With rows 5 to 9 in place, an item added at 3 is
    // above and shifts the view; one added at 5 is not, and pushes the old row 5 on within the
    // view.
    const bool isAbove = m_columns == 1 && !m_places.empty() && index < m_places.front().index;
    for (Place& place : m_places)
        place.index += place.index >= index;
    // The same item stays selected under its new number, so no kChange is raised.
    if (m_selectedIndex >= index)
        ++m_selectedIndex;
    // With several columns not each item brings a line: in 3 columns the 7th does, the 8th does
    // not. The line then goes in at the end, since all later tiles move on by one anyway.
    if (m_extents.count() < lineCount())
        m_extents.insert(m_columns == 1 ? std::min(index, m_extents.count()) : m_extents.count());
    if (isAbove)
        shift(along(), m_extents.extent(index) + gapAlong());
}

void List::itemRemoved(int index)
{
    const bool isAbove = m_columns == 1 && !m_places.empty() && index < m_places.front().index;
    // Comes before the erasing below, as the extent of the removed line is still needed.
    if (isAbove)
        shift(along(), -m_extents.extent(index) - gapAlong());
    // Removing 4 marks the place with index 4 as gone and turns 5 into 4. Both then bear the same
    // index until buildChanged() takes the gone one out, which is why placeOf() passes over gone
    // places. The mark must be set first, or the row that moves down to 4 would get it too.
    for (Place& place : m_places) {
        place.isGone = place.isGone || place.index == index;
        place.index -= place.index > index;
    }
    if (m_extents.count() > lineCount())
        m_extents.erase(m_columns == 1 ? std::min(index, m_extents.count() - 1) : m_extents.count() - 1);
    if (m_selectedIndex == index)
        setSelectedIndex(-1);
    else if (m_selectedIndex > index)
        --m_selectedIndex;
}

// Rows

int List::placeOf(int index) const
{
    for (size_t place = 0; place < m_places.size(); ++place)
        if (m_places[place].index == index && !m_places[place].isGone)
            return static_cast<int>(place);
    return -1;
}

ListRow* List::rowAt(int index) const
{
    const int place = placeOf(index);
    return place < 0 ? nullptr : m_places[place].row.get();
}

std::vector<Ref<ListRow>> List::rows() const
{
    std::vector<Ref<ListRow>> rows;
    for (const Place& place : m_places)
        if (!place.isGone)
            rows.push_back(place.row);
    return rows;
}

void List::disposeRows()
{
    // The row whose code is running must not be disposed of under it, so the places are marked and
    // the running update() takes them out in another round.
    if (m_isFilling) { // Called by a row that is being built.
        for (Place& place : m_places)
            place.isGone = true;
        m_isDue = true;
        return;
    }
    const Ref<List> self(this);
    // While this is set, an update() called by the code of a leaving row returns without filling;
    // its request is dropped at the end.
    m_isFilling = true;
    leaveAll();
    // Moved out of the member first, so the loop runs over a vector that row code cannot reach.
    for (const Ref<ListRow>& row : std::exchange(m_freeRows, {})) {
        m_rowContent->removeChild(*row, Disposal::Dispose);
        row->setOwner(nullptr);
    }
    m_spareRows.clear();
    m_isFilling = m_isDue = false;
}

// All code of rows runs below update(), one call at a time. What it changes in the list is only noted
// meanwhile, and the filling begins anew.
void List::update(Keep keep)
{
    m_isDue = true;
    if (m_isFilling)
        return;
    const Ref<List> self(this);
    m_isFilling = true;
    // Rows that ask for a new round each time, say by changing something whenever they get data,
    // would never come to an end; kRounds stops them.
    for (int round = 0; round < kRounds && m_isDue; ++round) {
        m_isDue = false;
        fill(keep);
        // hold() stands first so that it runs even when another round is already due.
        m_isDue = hold() || m_isDue;
        // As long as rounds follow, free rows stay on the content, where build() can take them
        // without adding them again.
        if (!m_isDue)
            storeFreeRows();
        // Asked a second time, because taking rows out may have run code that made another round
        // due.
        if (!m_isDue)
            arrange();
    }
    m_isFilling = m_isDue = false;
    placeThumb();
}

void List::fill(Keep keep)
{
    const int axis = along();
    buildChanged();
    fitColumns();
    // Row code may have changed the list, which makes indices and extents read so far out of date.
    // The round is therefore given up here and at the later checks, and a new one starts from
    // fresh values.
    if (isInterrupted())
        return;
    if (!m_factory || length() == 0 || viewLength(axis) <= 0)
        return leaveAll();

    // These values and the anchor's start are read before new lines are measured; fill() compares
    // them with the state afterwards to find how far the view has to move.
    const double begin = shown(axis), end = begin + viewLength(axis);
    const double oldMax = greatest(axis);
    const bool staysAtEnd = keep != Keep::Position && isAtEnd(axis);
    int anchor = -1; // The line that keeps its place when those above turn out to have another size.
    // Places are in order of index, so the first match is the topmost line of which something is
    // still in view.
    for (const Place& place : m_places)
        if (keep == Keep::Picture && anchor < 0 && lineOf(place.index) < m_extents.count()
            && lineEnd(lineOf(place.index)) > begin)
            anchor = lineOf(place.index);
    const double anchorStart = anchor < 0 ? 0 : lineStart(anchor);

    const int first = firstLine(begin);
    leaveEarly(first, end);
    const int next = buildLines(first, end);
    if (isInterrupted())
        return;
    // next is the line after the last one built. If none was built it equals first, the range is
    // empty and all rows leave.
    leaveOutside(first, next - 1);
    if (isInterrupted())
        return;
    // Until now the estimate may rest on a single line. After the first filling the average is the
    // better guess for lines not yet measured.
    if (std::exchange(m_isFirstFill, false))
        m_extents.setEstimate(m_extents.average());

    measureContent();
    // A view at the end follows it: if the end goes from 500 to 560, the view moves by 60.
    // Otherwise the anchor line is held: if its start goes from 300 to 280, the distance is -20.
    // Other lines may be in view after the move, so it makes another round due.
    const double distance = staysAtEnd ? greatest(axis) - oldMax
        : anchor < 0                   ? 0
                                       : lineStart(anchor) - anchorStart;
    if (distance != 0) {
        shift(axis, distance);
        m_isDue = true;
    }
}

// The array may have been changed past the collection.
void List::followArray()
{
    // Only a different line count is noticed. An item exchanged past the collection, with the
    // count unchanged, needs Collection::itemChanged() to be shown.
    if (m_extents.count() == lineCount())
        return;
    while (m_extents.count() < lineCount())
        m_extents.insert(m_extents.count());
    while (m_extents.count() > lineCount())
        m_extents.erase(m_extents.count() - 1);
    for (Place& place : m_places) {
        place.isGone = place.isGone || place.index >= length();
        place.isStale
            = place.isStale || (!place.isGone && !place.row->data().isSame(m_collection->at(place.index)));
    }
}

void List::buildChanged()
{
    followArray();
    // Runs backwards because leave() erases from m_places. Gone places go first, so that no two of
    // them share an index when the rest are renumbered and rebuilt.
    for (int place = static_cast<int>(m_places.size()) - 1; place >= 0; --place)
        if (m_places[place].isGone)
            leave(place);
    for (size_t place = 0; place < m_places.size(); ++place) {
        if (m_places[place].row->index() != m_places[place].index)
            m_places[place].row->setIndex(m_places[place].index);
        if (m_places[place].isStale)
            rebuild(static_cast<int>(place));
    }
}

int List::firstLine(double begin) const
{
    if (m_extents.estimate() <= 0) // Nothing is known yet.
        return 0;
    const int line = m_extents.lineAt(begin - paddingAlong(), gapAlong());
    // The view may begin in the gap after it.
    return line + 1 < m_extents.count() && lineEnd(line) <= begin ? line + 1 : line;
}

int List::buildLines(int first, double end)
{
    int line = first;
    // The start is asked for anew each time, since measuring a line moves those after it. With
    // lines of 50, gaps of 10 and an end of 200, the lines at 0, 60, 120 and 180 are built, and
    // the one at 240 ends the loop.
    for (; line < m_extents.count() && line - first < kMostRows && lineStart(line) < end; ++line) {
        if (!buildLine(line) || isInterrupted())
            break;
    }
    return line;
}

// Answers false only when no row could be had for an index, which ends the building. The last line
// may be short: 8 items in 3 columns leave it the indices 6 and 7.
bool List::buildLine(int line)
{
    const int begin = line * m_columns, end = std::min(begin + m_columns, length());
    for (int index = begin; index < end && !isInterrupted(); ++index)
        if (placeOf(index) < 0 && !build(index))
            return false;
    if (isInterrupted())
        return true;
    measureLine(line);
    const int columns = m_columns;
    fitColumns();
    // A row wider than those before can lower the number of columns. Lines then hold other items,
    // so the round has to start over.
    m_isDue = m_columns != columns;
    return true;
}

void List::fitColumns()
{
    if (m_layout.kind != ListLayout::Kind::TiledRows || m_widest <= 0)
        return;
    // Each tile is counted with a gap, so the room gets one more for the last tile, which needs
    // none. A view of 320 with paddings of 10, a gap of 10 and a widest row of 90 gives 310 / 100,
    // so 3 columns. The small addition keeps an exact fit from being lost to rounding.
    const double room = viewLength(0) - m_layout.paddingLeft - m_layout.paddingRight + m_layout.gapAcross;
    const int columns
        = std::max(static_cast<int>((room + 1e-6) / std::max(m_widest + m_layout.gapAcross, 1.0)), 1);
    if (columns == m_columns)
        return;
    m_columns = columns;
    m_extents.reset(lineCount());
}

bool List::build(int index)
{
    Ref<ListRow> row;
    // Free rows come before spare ones, as they are still children of the content.
    for (auto* const rows : { &m_freeRows, &m_spareRows })
        if (!row && !rows->empty()) {
            row = std::move(rows->back());
            rows->pop_back();
        }
    if (!row)
        guarded("list", [&] { row = m_factory(); });
    if (!row)
        return false;
    // Keeps m_places in order of index, which fill(), itemAdded() and itemRemoved() count on when
    // they look at the front.
    const auto after = std::find_if(
        m_places.begin(), m_places.end(), [index](const Place& place) { return place.index > index; });
    const auto place = static_cast<int>(after - m_places.begin());
    // Entered before any code of the row runs with its item, so that rowAt() already finds it if
    // that code asks.
    m_places.insert(after, Place { .row = row, .index = index });
    guarded("list", [&] {
        if (row->parent() != m_rowContent.get())
            m_rowContent->addChild(row);
        row->setIndex(index);
        row->setOwner(this);
        row->setSelected(index == m_selectedIndex);
        // Comes last, so that the row knows its index, owner and selection when it is handed the
        // item.
        row->setData(m_collection ? m_collection->at(index) : Value());
    });
    readSize(m_places[place]);
    // Remembered by index, so a row that scrolls out and is built again does not slide in a second
    // time.
    if (slidesRowsIn && !slidRows.has(index)) {
        slidRows.set(index, true);
        m_rowContent->slideIn(*row, viewLength(0));
    }
    return true;
}

void List::rebuild(int index)
{
    Place& place = m_places[index]; // Stays: only this function's callers move places.
    // Cleared before row code runs, so that a change this code reports marks the place again.
    place.isStale = false;
    const Ref<ListRow> row = place.row;
    // The empty value in between lets the row see a change even when the item is the same object.
    guarded("list", [&] { row->setData({}); });
    guarded("list", [&] { row->setData(m_collection ? m_collection->at(place.index) : Value()); });
    readSize(place);
    if (lineOf(place.index) < m_extents.count())
        measureLine(lineOf(place.index));
}

// The place is erased before setData() runs, so row code that looks into the list no longer finds
// this row. The row itself stays on the content for build() or storeFreeRows() to pick up.
void List::leave(int index)
{
    const Ref<ListRow> row = m_places[index].row;
    m_places.erase(m_places.begin() + index);
    m_freeRows.push_back(row);
    m_rowContent->forget(*row);
    guarded("list", [&] { row->setData({}); });
}

void List::leaveAll()
{
    while (!m_places.empty())
        leave(static_cast<int>(m_places.size()) - 1);
}

void List::leaveOutside(int first, int last)
{
    for (int place = static_cast<int>(m_places.size()) - 1; place >= 0; --place)
        if (const int line = lineOf(m_places[place].index); line < first || line > last)
            leave(place);
}

// Rows that have left serve those that come. Those below may still be needed if what comes above them turns
// out shorter, so they go early only after a leap.
void List::leaveEarly(int first, double end)
{
    constexpr int kLeap = 3;
    for (int place = static_cast<int>(m_places.size()) - 1; place >= 0; --place) {
        const int line = lineOf(m_places[place].index);
        const int unbuilt = (line - first) - place / m_columns;
        if (line < first || (unbuilt >= kLeap && line < m_extents.count() && lineStart(line) >= end))
            leave(place);
    }
}

void List::storeFreeRows()
{
    while (!m_freeRows.empty()) {
        const Ref<ListRow> row = std::move(m_freeRows.back());
        m_freeRows.pop_back();
        // With 3 columns up to 5 rows are kept for later; what exceeds that is disposed of.
        const bool isKept = static_cast<int>(m_spareRows.size()) < m_columns + kSpareRows;
        guarded("list", [&] {
            m_rowContent->removeChild(*row, isKept ? Disposal::Keep : Disposal::Dispose);
            row->setOwner(nullptr);
        });
        if (isKept)
            m_spareRows.push_back(row);
    }
}

// Sizes

void List::readSize(Place& place) const
{
    place.width = reported(place.row->width()) + 2 * place.row->padding();
    place.height = reported(place.row->height()) + 2 * place.row->padding();
}

void List::measureLine(int line)
{
    double extent = 0;
    for (const Place& place : m_places)
        if (lineOf(place.index) == line && !place.isGone) {
            extent = std::max(extent, along() == 0 ? place.width : place.height);
            // Between restarts the maxima only grow, so tiles do not change their width when the
            // widest row leaves the view.
            m_widest = std::max(m_widest, place.width);
            m_tallest = std::max(m_tallest, place.height);
        }
    m_extents.measure(line, extent);
    // An estimate of 0 means that nothing is known, so the first line with a size stands in for
    // all others.
    if (m_extents.estimate() <= 0 && extent > 0)
        m_extents.setEstimate(extent);
}

void List::readSizes()
{
    if (m_isFilling)
        return;
    // A line count that no longer fits is a change too, even if all rows in place kept their
    // sizes.
    bool hasChanged = m_extents.count() != lineCount();
    for (Place& place : m_places) {
        const double width = place.width, height = place.height;
        readSize(place);
        if (width == place.width && height == place.height)
            continue;
        hasChanged = true;
        if (lineOf(place.index) < m_extents.count())
            measureLine(lineOf(place.index));
    }
    if (hasChanged)
        update(Keep::End);
}

Point List::contentSize()
{
    if (m_extents.count() == 0)
        return {};
    const ListLayout& layout = m_layout;
    const double length = m_extents.total(gapAlong());
    double across = along() == 0 ? m_tallest : m_widest;
    // The last tile has no gap behind it: 3 tiles of 90 with gaps of 10 take 3 * 100 - 10 = 290.
    if (layout.kind == ListLayout::Kind::TiledRows)
        across = m_columns * (across + layout.gapAcross) - layout.gapAcross;
    return { (along() == 0 ? length : across) + layout.paddingLeft + layout.paddingRight,
        (along() == 0 ? across : length) + layout.paddingTop + layout.paddingBottom };
}

// Places

Point List::cellOf(const Place& place) const
{
    const ListLayout& layout = m_layout;
    const int line = lineOf(place.index);
    // Never less than the widest row, so that in a narrower view rows align with one another
    // instead of getting negative offsets.
    const double roomX = std::max(viewLength(0) - layout.paddingLeft - layout.paddingRight, m_widest);
    const double roomY = std::max(viewLength(1) - layout.paddingTop - layout.paddingBottom, m_tallest);
    switch (layout.kind) {
    case ListLayout::Kind::Vertical:
        return { layout.paddingLeft + free(layout.horizontalAlign, roomX, place.width), lineStart(line) };
    case ListLayout::Kind::Horizontal:
        return { lineStart(line), layout.paddingTop + free(layout.verticalAlign, roomY, place.height) };
    case ListLayout::Kind::TiledRows:
        break;
    }
    // Aligned twice, the grid in the room and the row in its tile. Centered in a room of 300 with
    // 3 columns of 90 and gaps of 10, the grid begins at 5; index 4 is in column 1, which adds
    // 100, and a row 70 wide adds 10, so 115 plus the left padding.
    const double grid = m_columns * (m_widest + layout.gapAcross) - layout.gapAcross;
    return { layout.paddingLeft + free(layout.horizontalAlign, std::max(roomX, grid), grid)
            + place.index % m_columns * (m_widest + layout.gapAcross)
            + free(layout.horizontalAlign, m_widest, place.width),
        lineStart(line) + free(layout.verticalAlign, m_extents.extent(line), place.height) };
}

// Only what has another place than before is moved, so that a row may move itself meanwhile.
void List::arrange()
{
    for (Place& place : m_places) {
        if (lineOf(place.index) >= m_extents.count())
            continue;
        ListRow& row = *place.row;
        Point put = cellOf(place);
        // A row's position is that of its pivot, so the corner of the cell is moved on by padding
        // and scaled pivot: padding 5 and pivot 20 at scale 0.5 add 15. A mirrored row gets the
        // same offset.
        put.x += row.padding() + row.pivotX() * std::abs(row.scaleX());
        put.y += row.padding() + row.pivotY() * std::abs(row.scaleY());
        if (place.put == put)
            continue;
        place.put = put;
        row.setPosition(put.x, put.y);
    }
}

// An index out of range is held to the nearest item. The first line answers 0 instead of its
// start, so that the padding before it is shown as well.
double List::scrollOf(int index) const
{
    const int line = lineOf(std::clamp(index, 0, std::max(length() - 1, 0)));
    return line == 0 || line >= m_extents.count() ? 0 : lineStart(line);
}

void List::scrollToIndex(int index, double seconds)
{
    refresh();
    const auto scroll = [this, seconds](double place) {
        along() == 0 ? scrollTo(place, scrollY(), seconds) : scrollTo(scrollX(), place, seconds);
    };
    // What comes into view may move it on.
    for (int round = 0; round < kRounds; ++round) {
        // The place rests on estimates until the rows there are built. A jump is therefore
        // repeated until the place stays the same; an animated scroll is started only once.
        const double place = scrollOf(index);
        scroll(place);
        if (seconds > 0 || scrollOf(index) == place)
            break;
    }
    // Keeps the item rather than the distance as the aim: travelGoal() works out the place anew,
    // as rows measured on the way can move it.
    if (seconds > 0)
        m_aimedIndex = index;
}

Point List::travelGoal() const
{
    const Point goal = ScrollContainer::travelGoal();
    if (m_aimedIndex < 0)
        return goal;
    return along() == 0 ? Point { scrollOf(m_aimedIndex), goal.y } : Point { goal.x, scrollOf(m_aimedIndex) };
}

// Selecting

void List::setSelectedIndex(int index)
{
    if (index < 0 || index >= length())
        index = -1;
    if (index == m_selectedIndex)
        return;
    const Ref<ListRow> old(rowAt(m_selectedIndex));
    // Set before the rows are told, so their code reads the new selection. kChange comes last,
    // when both rows are up to date. A row out of view gets its state in build().
    m_selectedIndex = index;
    if (old)
        old->setSelected(false);
    if (const Ref<ListRow> row { rowAt(m_selectedIndex) })
        row->setSelected(true);
    raise(kChange);
}

void List::onTap(Event& event)
{
    if (!m_isSelectable || isScrolling())
        return;
    for (const Ref<Touch>& touch : static_cast<TouchEvent&>(event).touches(*this, TouchPhase::Ended))
        for (const Place& place : m_places)
            if (!touch->isBrokenOff && touch->isOn(*place.row)
                && place.row->bounds(nullptr).contains(touch->position(*place.row)))
                return setSelectedIndex(place.index);
}

// Scroll bar

void List::setScrollThumb(Ref<Node> thumb, double padding)
{
    if (m_thumb)
        m_thumb->removeFromParent(Disposal::Dispose);
    m_thumb = std::move(thumb);
    m_thumbPadding = padding;
    if (!m_thumb)
        return;
    m_thumb->setTouchable(false);
    // The height the thumb came with is kept as its least length, because placeThumb() overwrites
    // the height.
    m_thumbLength = m_thumb->height();
    attach(m_thumb);
    placeThumb();
}

void List::placeThumb()
{
    if (!m_thumb)
        return;
    const double max = greatest(1), view = viewLength(1);
    m_thumb->setVisible(max > 0);
    if (max <= 0)
        return;
    const double way = std::max(view - 2 * m_thumbPadding, 0.0);
    // The thumb takes the share of the way that the view has of the whole, but no less than its
    // own length and no more than the way. With padding 5, a view of 200 and a max of 600, the way
    // is 190 and the length 47.5; scrolled halfway, it stands at 5 + 142.5 * 0.5 = 76.25. The
    // clamp keeps it on the way when the view is pulled past an end.
    const double length = std::min(std::max(way * view / (view + max), m_thumbLength), way);
    m_thumb->setHeight(length);
    m_thumb->setPosition(viewLength(0) - m_thumbPadding - m_thumb->width(),
        m_thumbPadding + (way - length) * std::clamp(shown(1) / max, 0.0, 1.0));
}
