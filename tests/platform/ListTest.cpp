/*
 * Drives a List of 200 by 200 through its collection, scroll position, layout and touches, and
 * checks which rows stand where and which were built or emptied. A Row takes its height from its
 * data and notes "+index" in the diary when it gets content and "-index" when it loses it; shown()
 * reads the places back from the list. Tests begin with fill(), mostly with rows 50 high, four of
 * which cover the view, and call putOnStage() where they need frames, touches or pictures. Places
 * are often read right after a change, with no frame between, so the list has to be up to date
 * whenever it is asked.
 */
#include "TestNodes.h"

#include "platform/app/TestApp.h"
#include "platform/display/Quad.h"
#include "platform/ui/List.h"

#include <random>

namespace {

// As high as its data says: a number, or the `h` of a record. It writes down when it is built and emptied.
class Row final : public ListRow {
public:
    explicit Row(EventDiary& diary)
        : m_diary(diary)
    {
    }
    double width() const override { return 100; }
    // Computed from the data at each call, so a record that is changed in place changes the height
    // without the row being told.
    double height() const override { return _data.isRecord() ? _data["h"].toNumber() : _data.toNumber(0); }

    // Static, because the list makes the rows and a test has no hold on them before they are
    // built. The fixture clears it at the end, since it may refer to locals of the test.
    static inline std::function<void(Row&)> onBuild;

protected:
    // Called for new content and for its loss, which shows as data that is none. The old children
    // go first, or a row used again would pile up boxes. The hook comes last, so the diary has its
    // entry even when the hook throws or disposes of the list.
    void commitData() override
    {
        removeChildren(Disposal::Dispose);
        if (_data.isNone())
            return m_diary.write("-" + std::to_string(mIndex));
        // While it is being built, a row already has its owner and hangs two levels below it:
        // list, content, row.
        EXPECT_TRUE(mOwner && parent() && parent()->parent() == mOwner);
        m_diary.write("+" + std::to_string(mIndex));
        addChild(make<Box>(100, height()));
        if (onBuild)
            onBuild(*this);
    }

private:
    EventDiary& m_diary;
};

class Lists : public testing::Test {
protected:
    Lists()
    {
        list->setRowFactory([this] { return make<Row>(diary); });
    }
    ~Lists() override { Row::onBuild = nullptr; }

    // Each filling makes a new collection, so the list also has to let go of the one before.
    void fill(std::vector<Value> heights)
    {
        collection = make<Collection>(Value::list(std::move(heights)));
        list->setCollection(collection);
    }
    void fill(int count, double height = 50) { fill(std::vector<Value>(count, Value(height))); }
    String shown() const // Index and place of each row in view.
    {
        String text;
        for (const auto& row : list->rows())
            text += std::to_string(row->index()) + "@" + numberToText(row->y()) + " ";
        return text;
    }
    void putOnStage()
    {
        app.startStage([this] {
            const auto root = make<Container>();
            root->addChild(list);
            return root;
        });
        app.step();
    }

    EventDiary diary; // Rows write to it until the application ends.
    TestApp app;
    const Ref<List> list = make<List>(200, 200);
    Ref<Collection> collection;
};

}

TEST_F(Lists, standRightAfterFilling)
{
    fill(100);
    EXPECT_EQ(shown(), "0@0 1@50 2@100 3@150 ");
    EXPECT_EQ(diary.take(), "+0 +1 +2 +3");
    // 100 rows of 50 make 5000, less the 200 of the view.
    EXPECT_EQ(list->maxScrollY(), 4800);
    list->setScrollY(75);
    // The view reaches from 75 to 275, so row 1 (50 to 100) and row 5 (250 to 300) are cut but
    // present.
    EXPECT_EQ(shown(), "1@50 2@100 3@150 4@200 5@250 ");
    EXPECT_EQ(list->content().childCount(), 5);
    EXPECT_EQ(list->rowAt(0), nullptr);
    ASSERT_TRUE(list->rowAt(5));
    EXPECT_EQ(list->rowAt(5)->owner(), list.get());
}

TEST_F(Lists, emptyRowsAtOnceWhenTheyLeave)
{
    fill(10);
    diary.take();
    list->setScrollY(50);
    EXPECT_EQ(diary.take(), "-0 +4");
    // Rows 3 and 4 move up to 2 and 3 and keep their content; just the row that comes in at the
    // bottom is built, as the new number 4.
    collection->removeAt(2);
    EXPECT_EQ(diary.take(), "-2 +4");
    collection->removeAll();
    EXPECT_EQ(list->rows().size(), 0u);
    EXPECT_EQ(list->scrollY(), 0);
    // Emptied from the last to the first.
    EXPECT_EQ(diary.take(), "-4 -3 -2 -1");
}

TEST_F(Lists, followEachChangeAndLeaveOtherRowsAlone)
{
    // The cases build on each other: the collection is filled before the first one, and each later
    // case starts from what the one before left. Their order is therefore part of the test.
    struct Case {
        const char* name;
        std::function<void(Collection&)> change;
        const char *built, *shown;
    };
    // This one record lies in the collection and is held here too, so that a case can change it in
    // place, find it again and remove it.
    const Value same = Value::record({ { "h", 50 } });
    for (const Case& test : {
             Case { "replace by itself", [&](Collection& items) { items.replace(1, same); }, "-1 +1",
                 "0@0 1@50 2@100 3@150 " },
             Case { "changed in place",
                 [&](Collection& items) {
                     same.set("h", 80);
                     // The height could be read from the record anyway; the notice is what has the
                     // row built anew, "-1 +1".
                     items.itemChanged(items.indexOf(same));
                 },
                 "-1 +1", "0@0 1@50 2@130 3@180 " },
             Case {
                 "insert", [](Collection& items) { items.insert(1, 20); }, "+1 -4", "0@0 1@50 2@70 3@150 " },
             Case { "out of view", [](Collection& items) { items.add(50); }, "", "0@0 1@50 2@70 3@150 " },
             Case { "remove", [&](Collection& items) { items.remove(same); }, "-2 +3 +4",
                 "0@0 1@50 2@70 3@120 4@170 " },
         }) {
        if (!collection) {
            fill({ 50, same, 50, 50, 50, 50, 50 });
            diary.take();
        }
        test.change(*collection);
        EXPECT_EQ(diary.take(), test.built) << test.name;
        EXPECT_EQ(shown(), test.shown) << test.name;
    }
}

TEST_F(Lists, correctEstimatesWithoutMovingTheView)
{
    // The first ten rows are 20 high, the others 40 to 129, such as 40 + 370 % 90 = 50 for row 10.
    // What the list learns at the top is thus a bad estimate for the rest.
    std::vector<Value> heights;
    for (int index = 0; index < 200; ++index)
        heights.push_back(index < 10 ? 20 : 40 + index * 37 % 90);
    double total = 0;
    for (const Value& height : heights)
        total += height.toNumber();
    fill(heights);

    list->setScrollY(
        list->maxScrollY() + 0.5); // The end by estimates, and still the end when they are corrected.
    EXPECT_EQ(list->scrollY(), list->maxScrollY());
    const auto last = list->rowAt(199);
    ASSERT_TRUE(last);
    // The last row ends exactly at the lower edge of the view.
    EXPECT_DOUBLE_EQ(last->y() + last->height(), list->scrollY() + 200);

    // Jumps back and forth land among rows that were not measured yet; the wanted row must still
    // stand at the upper edge.
    for (const int index : { 100, 0, 197, 50 }) {
        list->scrollToIndex(index);
        ASSERT_TRUE(list->rowAt(index)) << index;
        if (index < 197) {
            EXPECT_DOUBLE_EQ(list->rowAt(index)->y(), list->scrollY()) << index;
        }
    }

    // Dragged upwards over rows never seen, what stands in view moves with the finger.
    putOnStage();
    app.touch(0, TouchPhase::Began, { 100, 50 });
    app.step();
    for (double y = 60; y < 190; y += 13) {
        // The reference keeps the row for the comparison after the step, even if the list has
        // taken it out by then. A row emptied meanwhile has no place worth comparing and is passed
        // over.
        const Ref<ListRow> row = list->rows().front();
        const double before = row->y() - list->scrollY();
        app.touch(0, TouchPhase::Moved, { 100, y + 13 });
        app.step();
        if (row->data()) {
            // The finger goes from 50 to 73 at first, which is 23 and not 13, so up to 10 more are
            // allowed there. Later moves are 13 each and must be followed exactly.
            EXPECT_NEAR(row->y() - list->scrollY() - before, 13, y == 60 ? 10.1 : 1e-9);
        }
    }
    list->scrollToIndex(0);
    // Once each row has been in view, no estimate is left and the end is exact.
    for (int index = 0; index < 200; ++index)
        list->scrollToIndex(index);
    EXPECT_DOUBLE_EQ(list->maxScrollY(), total - 200);
}

TEST_F(Lists, keepTheViewWhenRowsAreAdded)
{
    fill(10);
    collection->insert(0, 90); // At the top it shows.
    EXPECT_EQ(list->scrollY(), 0);
    collection->removeAt(0);
    list->isAlwaysMaxPosition = true;
    list->setScrollY(300);
    std::vector<String> notices;
    // The notice carries the greatest position as it was before the addition. Whoever stood there
    // is moved on to the new end: at 300 of 300, a row of 70 leads to 370. At 100 of 370, the view
    // stays.
    list->on(List::kHasUpdate, [&](Event& event) {
        notices.push_back(event.data["addNum"].toText() + " " + event.data["maxPosition"].toText());
        if (list->scrollY() >= event.data["maxPosition"].toNumber())
            list->setScrollY(list->maxScrollY() + 0.5);
    });
    collection->add(70);
    EXPECT_EQ(list->scrollY(), 370);
    list->setScrollY(100);
    collection->add(50);
    EXPECT_EQ(list->scrollY(), 100);
    collection->insert(0, 50); // Above the view: its picture stands.
    // The row goes in above the view, so the position grows by its 50 and the same rows stay in
    // sight.
    EXPECT_EQ(list->scrollY(), 150);
    EXPECT_EQ(notices, (std::vector<String> { "1 300", "1 370", "1 420" }));
}

TEST_F(Lists, layOutColumnsAndTiles)
{
    // Places are written "x,y". With the padding, 180 of the width remain, so a row of 100 in the
    // centre begins at 20 + 40 = 60; the rows follow at 7, 7 + 50 + 5 = 62 and 62 + 30 + 5 = 97.
    // With a count of 0, as many tiles as fit stand side by side, here two, and the tile of 30 is
    // centred in a line of 50, at 10.
    struct Case {
        ListLayout layout;
        const char* places;
    };
    ListLayout padded = ListLayout::vertical(5, RowAlign::Center);
    padded.paddingTop = 7;
    padded.paddingLeft = 20;
    for (const Case& test : {
             Case { padded, "60,7 60,62 60,97 " },
             Case { ListLayout::horizontal(5, RowAlign::End), "0,150 105,170 " },
             Case { ListLayout::tiledRows(0, 10, RowAlign::Center), "0,0 100,10 0,60 100,60 " },
             Case { ListLayout::tiledRows(1, 10, RowAlign::Start), "0,0 0,60 0,100 0,160 " },
         }) {
        list->setLayout(test.layout);
        fill({ 50, 30, 50, 50 });
        String places;
        for (const auto& row : list->rows())
            places += numberToText(row->x()) + "," + numberToText(row->y()) + " ";
        places.resize(String(test.places).size()); // Without the rows further down.
        EXPECT_EQ(places, test.places);
    }
    list->setLayout(ListLayout::tiledRows(0, 10));
    fill(31);
    // 31 tiles in pairs need 16 lines of 60, the last without its gap of 10. One tile less makes
    // 15 lines, and a width of 310 holds three in a line, which makes 10.
    EXPECT_EQ(list->maxScrollY(), 16 * 60 - 10 - 200);
    collection->removeAt(0);
    EXPECT_EQ(list->maxScrollY(), 15 * 60 - 10 - 200);
    list->setWidth(310);
    EXPECT_EQ(list->maxScrollY(), 10 * 60 - 10 - 200);
    EXPECT_EQ(list->rowAt(2)->y(), 0);
}

TEST_F(Lists, surviveRowsThatChangeThemWhileTheyAreBuilt)
{
    bool isFirst = true;
    Row::onBuild = [&](Row& row) {
        // Happens once, in the middle of the first filling: the row shifts the items, scrolls, and
        // then fails. The list must still end with rows 1 to 4 for the view from 50 to 250.
        if (row.index() == 1 && std::exchange(isFirst, false)) {
            row.owner()->collection()->removeAt(0);
            row.owner()->collection()->add(50);
            row.owner()->setScrollY(50);
            throw std::runtime_error("a broken row");
        }
    };
    fill(20);
    EXPECT_EQ(list->rows().size(), 4u);
    EXPECT_EQ(list->rows().front()->index(), 1);
    // A list that followed this at once would build without end; setScrollY() has to return all
    // the same.
    Row::onBuild = [](Row& row) { row.owner()->collection()->itemChanged(row.index()); }; // Never content.
    list->setScrollY(200);
    // The list is disposed of by a row that it is just building, and must not go on to place rows.
    Row::onBuild = [](Row& row) { row.owner()->dispose(); };
    list->setScrollY(400);
    EXPECT_EQ(list->rows().size(), 0u);
}

TEST_F(Lists, coverTheViewWithTheRightRowsWhateverHappens)
{
    // A fixed seed repeats the same course, so a failing step can be found again by its number.
    std::mt19937 random(7);
    // A count of 0 gives 0, so removing, replacing and jumping are tried on an empty collection
    // too.
    const auto pick = [&random](int count) { return static_cast<int>(random() % std::max(count, 1)); };
    putOnStage();
    for (const ListLayout& layout :
        { ListLayout::vertical(5), ListLayout::tiledRows(0, 5), ListLayout::horizontal(3) }) {
        list->setLayout(layout);
        fill(30);
        const bool isAcross = layout.kind == ListLayout::Kind::Horizontal;
        for (int step = 0; step < 2000; ++step) {
            // Three of twelve actions insert and two remove, so the list tends to grow. Clearing
            // it is rare, one in forty of action 10; the other thirty-nine scroll, like action 11.
            const int index = pick(collection->length()), action = pick(12);
            if (action < 3)
                collection->insert(index, 1 + pick(120));
            else if (action < 5)
                collection->removeAt(index);
            else if (action == 5)
                collection->replace(index, 1 + pick(120));
            else if (action == 6)
                list->scrollToIndex(index);
            else if (action == 7)
                list->scrollTo(list->maxScrollX(), list->maxScrollY());
            else if (action == 8)
                app.drag({ 100, 100 }, { 100.0 + pick(300) - 150, 100.0 + pick(300) - 150 }, 2);
            else if (action == 9)
                app.run(0.1 * pick(5));
            else if (action == 10 && pick(40) == 0)
                collection->removeAll();
            else
                list->scrollTo(pick(2000), pick(2000));
            if (list->isScrolling()) // Perhaps beyond an edge.
                continue;

            const double begin = isAcross ? list->scrollX() : list->scrollY();
            ASSERT_LE(begin, isAcross ? list->maxScrollX() : list->maxScrollY());
            const auto rows = list->rows();
            // There are no rows exactly when there are no items.
            ASSERT_EQ(rows.empty(), collection->length() == 0) << step;
            // The far edge is the greatest of all rows, not that of the last one, since tiles in
            // one line differ in height.
            double covered = begin;
            int next = rows.empty() ? 0 : rows.front()->index();
            for (const auto& row : rows) {
                // The indexes follow one another without a hole, beginning at the first row in
                // view.
                ASSERT_EQ(row->index(), next++) << step;
                ASSERT_TRUE(row->data().isSame(collection->at(row->index()))) << step;
                covered = std::max(covered, isAcross ? row->x() + row->width() : row->y() + row->height());
            }
            // No row that has left may stay behind as a child of the content.
            ASSERT_EQ(list->content().childCount(), static_cast<int>(rows.size())) << step;
            if (next < collection->length()) {
                // While items follow below, the 200 of the view must be covered, less the widest
                // gap of 5. The same allowance holds at the front when rows lie before the first
                // one.
                ASSERT_GE(covered, begin + 195) << step; // But for a gap.
            }
            if (!rows.empty() && rows.front()->index() > 0) {
                ASSERT_LE(isAcross ? rows.front()->x() : rows.front()->y(), begin + 5) << step;
            }
        }
    }
}

TEST_F(Lists, selectByTapUnlessItScrolls)
{
    fill(20);
    putOnStage();
    app.tap({ 50, 75 });
    EXPECT_EQ(list->selectedIndex(), -1);
    list->setSelectable(true);
    app.tap({ 50, 75 });
    EXPECT_EQ(list->selectedIndex(), 1);
    EXPECT_TRUE(list->rowAt(1)->isSelected());
    // A finger that moves 30 scrolls, and the row under it is not chosen. The two seconds let the
    // motion run out.
    app.drag({ 50, 150 }, { 50, 120 });
    app.run(2);
    EXPECT_EQ(list->selectedIndex(), 1);
    collection->insert(0, 50);
    // The selection belongs to the item and moves along with it.
    EXPECT_EQ(list->selectedIndex(), 2);
    list->scrollToIndex(10);
    // The chosen row is out of view now; the rows in view must not carry its mark.
    for (const auto& row : list->rows())
        EXPECT_FALSE(row->isSelected());
}

TEST_F(Lists, followRowsThatGrowAndArraysChangedByTheirOwners)
{
    const Value item = Value::record({ { "h", 50 } });
    fill({ item, 50, 50, 50 });
    item.set("h", 90);
    // Neither this change nor the push into the array below goes through the collection, so the
    // list has to notice by itself: 90 + 3 * 50 - 200 = 40, and 50 more after the push.
    EXPECT_EQ(list->maxScrollY(), 40);
    EXPECT_EQ(shown(), "0@0 1@90 2@140 3@190 ");
    collection->array().push(50);
    EXPECT_EQ(list->maxScrollY(), 90);
}

TEST_F(Lists, slideRowsInOnceAndHoldTheirPlaces)
{
    Row::onBuild = [](Row& row) { row.addChild(make<Quad>(100, 50, 0xFF0000)); };
    list->slidesRowsIn = true;
    list->setSelectable(true);
    fill(20);
    putOnStage();
    const auto isSeen = [&] {
        const Ref<Bitmap> picture = app.capture();
        // A picture has four bytes for a pixel. This reads the first one at x 10, y 75, which is
        // inside row 1 once it has arrived.
        return picture && picture->row(75)[10 * 4] > 200;
    };
    if (!app.capture())
        GTEST_SKIP() << "no renderer";
    EXPECT_FALSE(isSeen());
    // A tap already finds the row at its final place while its picture is still on the way.
    app.tap({ 10, 75 });
    EXPECT_EQ(list->selectedIndex(), 1);
    app.run(0.3);
    EXPECT_TRUE(isSeen());
    list->setScrollY(500);
    list->setScrollY(0);
    // Scrolled away and back, the row stands there at once and does not slide a second time.
    EXPECT_TRUE(isSeen());
}

TEST_F(Lists, leaveNothingBehind)
{
    fill(20);
    putOnStage();
    list->setScrollY(300);
    diary.take();
    // A copy that keeps the rows alive, so that they can be examined after the list is gone.
    const auto rows = list->rows();
    list->removeFromParent(Disposal::Dispose);
    for (const auto& row : rows) {
        EXPECT_TRUE(row->data().isNone());
        EXPECT_EQ(row->owner(), nullptr);
    }
    collection->add(50);
    EXPECT_EQ(list->rows().size(), 0u);
    // The collection outlives the list here; a listener left on it would call into a disposed
    // list.
    EXPECT_FALSE(collection->listensTo(Collection::kChanged));
}
