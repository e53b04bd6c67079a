#pragma once

#include "platform/ui/Collection.h"
#include "platform/ui/ListLayout.h"
#include "platform/ui/ListRow.h"
#include "platform/ui/RowExtents.h"
#include "platform/ui/ScrollContainer.h"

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
    const ListLayout& layout() const { return m_layout; }
    void setLayout(const ListLayout& layout);

    // Rows
    ListRow* rowAt(int index) const; // Null when it is out of view.
    std::vector<Ref<ListRow>> rows() const; // Those in view, in order.
    void disposeRows(); // The next change builds new ones.
    // Places the rows anew after one in view has changed its size by itself.
    void rowsResized();
    // Brings the row into view, at the top if the content allows.
    void scrollToIndex(int index, double seconds = 0);

    // Selecting by tap; off from the start.
    bool isSelectable() const { return m_isSelectable; }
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
    void setBox(double width, double height) override;
    Point contentSize() override;
    void viewMoved() override;
    Point travelGoal() override;

private:
    class Content;
    struct Place {
        Ref<ListRow> row;
        int index;
        bool isStale = false; // To be built anew.
        Point put { kUnplaced, kUnplaced };
        static constexpr double kUnplaced = -1e12;
    };

    void onCollection(Event& event);
    void onTouch(Event& event);

    Ref<Collection> m_collection;
    RowFactory m_factory;
    ListLayout m_layout;
    std::vector<Place> m_places; // By index.
    std::vector<Ref<ListRow>> m_spareRows;
    RowExtents m_extents;
    int m_selectedIndex = -1;
    bool m_isSelectable = false;
};
