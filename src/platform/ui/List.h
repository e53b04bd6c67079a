#pragma once

#include "platform/ui/Collection.h"
#include "platform/ui/ListLayout.h"
#include "platform/ui/ListRow.h"
#include "platform/ui/RowExtents.h"
#include "platform/ui/ScrollContainer.h"

#include <optional>

// A scroll container over a collection. Only the rows in view exist; they follow every change of the
// collection and of the position inside the call, on the stage or off it.
class List final : public ScrollContainer {
public:
    using RowFactory = std::function<Ref<ListRow>()>;

    // Events
    static constexpr std::string_view kChange = "change"; // The selected index has changed.
    static constexpr std::string_view kHasUpdate = "list_has_update"; // See isAlwaysMaxPosition.

    List(double width, double height);
    ~List() override;

    const Ref<Collection>& collection() const { return m_collection; }
    void setCollection(Ref<Collection> collection); // Begins at the top again.
    void setRowFactory(RowFactory factory);
    // Both at once, so that no new row meets an old item.
    void setRows(RowFactory factory, Ref<Collection> collection);
    const ListLayout& layout() const { return m_layout; }
    void setLayout(const ListLayout& layout);

    // Rows
    ListRow* rowAt(int index) const; // Null when it is out of view.
    std::vector<Ref<ListRow>> rows() const; // Those in view, in order.
    void disposeRows(); // The next change builds new ones.
    // Brings the row into view, at the top if the content allows.
    void scrollToIndex(int index, double seconds = 0);

    // Selecting by tap; off from the start.
    void setSelectable(bool isSelectable) { m_isSelectable = isSelectable; }
    int selectedIndex() const { return m_selectedIndex; }
    void setSelectedIndex(int index); // -1 is none.

    // A bar at the right edge, as long as the view is of the content; null takes it away.
    void setScrollThumb(Ref<Node> thumb, double padding = 5);

    // When on, a row whose index is not in the record slides in from the right when it is first shown, and is
    // recorded. Its place and touch area are final at once.
    bool slidesRowsIn = false;
    Value slidRows = Value::record();

    // After rows were added the list raises "list_has_update" with {addNum, maxPosition}: how many, and the
    // greatest position before them. Adding them does not move the view.
    bool isAlwaysMaxPosition = false;

    void dispose() override;
    std::string_view typeName() const override { return "list"; }

protected:
    void listeningChanged(std::string_view type, bool isListening) override;
    Point contentSize() override;
    void readSizes() override;
    void viewMoved(Keep keep) override { update(keep); }
    Point travelGoal() const override;

private:
    class Content;
    struct Place {
        Ref<ListRow> row;
        int index = -1;
        bool isStale = false; // To be built anew.
        bool isGone = false; // Its item has left.
        double width = 0, height = 0; // As the row reports, with its padding.
        std::optional<Point> put = {};
    };

    // Along is the way that the rows follow each other, and the lines of tiles: 0 x, 1 y.
    int along() const { return m_layout.kind == ListLayout::Kind::Horizontal ? 0 : 1; }
    double gapAlong() const { return along() == 0 ? m_layout.gapAcross : m_layout.gapDown; }
    double paddingAlong() const { return along() == 0 ? m_layout.paddingLeft : m_layout.paddingTop; }
    double lineStart(int line) const { return paddingAlong() + m_extents.before(line, gapAlong()); }
    double lineEnd(int line) const { return lineStart(line) + m_extents.extent(line); }
    int lineOf(int index) const { return index / m_columns; }
    int length() const { return m_collection ? m_collection->length() : 0; }
    int lineCount() const { return (length() + m_columns - 1) / m_columns; }
    double scrollOf(int index) const;

    void onCollection(Event& event);
    void itemAdded(int index);
    void itemRemoved(int index);
    void onTap(Event& event);

    void restart(); // Forgets the sizes of all rows.
    void update(Keep keep);
    void fill(Keep keep);
    bool isInterrupted() const { return m_isDue; } // By code of a row that has changed something.
    void followArray();
    void buildChanged();
    int buildLines(int first, double end); // Answers the line after the last one.
    bool buildLine(int line); // False when there are no rows to be had.
    void fitColumns();
    int firstLine(double begin) const;
    int placeOf(int index) const;
    bool build(int index);
    void rebuild(int place);
    void readSize(Place& place) const;
    void measureLine(int line);
    void leave(int place);
    void leaveAll();
    void leaveOutside(int firstLine, int lastLine);
    void leaveEarly(int firstLine, double end);
    void storeFreeRows();
    void arrange();
    Point cellOf(const Place& place) const;
    void placeThumb();

    Ref<Content> m_rowContent;
    Ref<Collection> m_collection;
    RowFactory m_factory;
    ListLayout m_layout;
    std::vector<Place> m_places; // By index.
    std::vector<Ref<ListRow>> m_freeRows; // Still in the content, to be used again at once.
    std::vector<Ref<ListRow>> m_spareRows;
    RowExtents m_extents; // Of the lines.
    int m_columns = 1;
    double m_widest = 0; // The greatest extent across of any row so far.
    double m_tallest = 0;
    bool m_isFirstFill = true;
    bool m_isFilling = false;
    bool m_isDue = false;
    int m_selectedIndex = -1;
    bool m_isSelectable = false;
    Ref<Node> m_thumb;
    double m_thumbPadding = 5;
    double m_thumbLength = 0; // Its least.
};
