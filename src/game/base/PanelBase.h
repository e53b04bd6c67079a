#pragma once

#include "game/base/Component.h"
#include "platform/display/Tween.h"
#include "platform/ui/List.h"
#include "platform/ui/TabBar.h"

#include <optional>

class C_Button;
class C_TextField;
class ModelGame;
class ModelGuide;
class Quad;
class ThreeSlice;

// The frame of a pop-up.
struct PopFrame {
    String title = {};
    double w = 620, h = 740; // -1: as wide as the stage, as high as the part between the menus.
    int bgType = 0; // A plate by number, from 100 on a special background; -1 is none.
    bool isClose = true;
    String source = {}; // A picture as the background; it gives the size when it has no grid.
    std::optional<Rect> rect = {};
    int closeType = 0; // 0 a cross in the corner, 1 a way back above the plate, 2 a way back in the corner.
    int titleType = 0;
    double addTitleWidth = 0;
    String panelClass = {}; // What the close button closes; empty: this panel.
};

// How a panel's list is filled.
struct ListFill {
    int scrollToIndex = -1;
    bool keepsPage = false; // Goes back to the position that getPageIndex() has remembered.
    bool autoMove = true; // Rows slide in when they first show.
    bool isCheckShaodw = true; // Shadows at the edges tell that there is more.
    Callback<void()> complete = {};
    bool noDataText = true;
};

// Base of every screen, pop-up, side part and message box: a logical size with its pivot in the middle,
// frames, one list with shadows at its edges, a tab bar, and a side node docked beside the panel. Panels
// register themselves by name, see PanelRegistry.h, and open and close through the ViewManager.
class PanelBase : public Component {
public:
    // Slots: where a panel goes and what closing it brings back.
    static constexpr std::string_view PANEL_ONE = "panel_one"; // A full screen, opened from the city.
    static constexpr std::string_view PANEL_TWO = "panel_two"; // A full screen, opened from another.
    static constexpr std::string_view PANEL_THREE = "panel_three"; // A pop-up.
    static constexpr std::string_view PANEL_TOP = "panel_top"; // Above everything.
    static constexpr std::string_view PANEL_NODE = "panel_node"; // A side part.

    PanelBase();
    ~PanelBase() override;

    const String& className() const { return m_className; } // The name it was registered and created under.

    // Takes the frame, the list and the panel's command down. A panel's own clear() releases what it built
    // itself and calls this one.
    void clear() override;

    virtual std::string_view type() const { return m_type; }
    virtual void setType(std::string_view type) { m_type = type; } // Without effect where the panel fixes it.

    // The logical size, whatever sticks out; not a number before a frame is built.
    double width() const override { return m_width; }
    double height() const override { return m_height; }

    // Frames. Each sets the logical size and puts the panel into the middle of the stage.
    static constexpr int kNoColor = -1;
    // Swallows every touch on the screen.
    void initScreen(const String& bgSource = {}, int color = kNoColor);
    void initPop(const PopFrame& frame = {});
    void initNode(double w = 305, double h = 300, int bgType = 4);
    enum class FrameTap : uint8_t { Ignored, Closes };
    void initAlert(FrameTap tap = FrameTap::Ignored);
    void resetClose(); // Above all other children.

    static Ref<Container> getTitle(const String& title, int type = 0, double addWidth = 0,
        uint32_t color = 0xFFFFFF, bool isCenter = false, std::optional<Point> offsetText = {},
        int fontSize = 25);
    static Ref<Container> getSpecialBg(
        int bgType, double w, double h, double rad = 18, std::string_view type = {});
    static Ref<Node> setLight(Container& display);

    // List
    void setList(double x, double y, double w, double h, std::optional<ListLayout> layout = {});
    // Pop-ups are filled once their opening effect is over.
    template <class Row> void setTimeList(const Value& data, ListFill fill = {})
    {
        setTimeList(
            data, [] { return Ref<ListRow>(make<Row>()); }, std::move(fill));
    }
    void setTimeList(const Value& data, List::RowFactory itemRender, ListFill fill = {});
    enum class ListData : uint8_t { Remove, Keep }; // Of the array that the list was filled with.
    void clearList(ListData removeData = ListData::Remove);
    void addItem(const Value& item, int index = -1); // -1: at the end.
    void removeItem(const Value& item = {}, int index = -1, bool isAll = false);
    void updateItem(const Value& item, int index);
    Value getItem(int index) const;
    int getItemIndex(const Value& item) const;
    void getPageIndex(); // Remembers the scroll position.
    void setPageIndex(); // Restores it.
    static ListLayout verticalLayout();
    static ListLayout horizontalLayout();
    static ListLayout tiledRowsLayout();

    // Tabs. The first selection is only remembered; onChane hears the later ones.
    virtual void setTabBar(double x, double y, const Value& titles, EventCallback onChane = {},
        EventCallback onComplete = {}, double w = -1, double h = -1);
    void selectFirstTab(int index); // Another one than the leftmost, which nobody hears of either.
    void setTabBarEnableByIndex(int index, bool isEnabled = true); // Looks only.

    // A side part that slides out from under the panel, which moves "left", "top" or "bottom".
    virtual void showNode(std::string_view cl, std::string_view direct = "left", bool isEffect = true,
        std::optional<Point> self = {});
    virtual void closeNode();

    Point getOriginPoint() const { return { x() - width() / 2, y() - height() / 2 }; }

    virtual void close_Click(Event& event);
    virtual void alert_Click(Event& event);

    std::string_view typeName() const override
    {
        return m_className.empty() ? std::string_view("panel") : m_className;
    }

    ModelGame* const _gameModel;
    ModelGuide* const _guideModel; // Null before the tutorial model is registered.
    Ref<Container> _title;
    Ref<List> _list;
    Ref<C_Button> _close;
    Ref<Quad> _mask;
    Ref<Node> _bg;
    Ref<TabBar> _tabBar;
    Ref<PanelBase> _node;
    Ref<ThreeSlice> _shadow1, _shadow2;
    Ref<Node> _light;
    Ref<C_TextField> _info; // Says that the list is empty.

private:
    friend class PanelRegistry;

    void setSize(double w, double h);
    void addCloseButton(int closeType);
    void fillList(const Value& data, const List::RowFactory& itemRender, const ListFill& fill);
    void showNoData();
    void hideNoData();
    void placeShadowsAtSides();
    void listScrolled(Event& event);
    void checkShadowsLater();
    void checkShadows();
    void tabChanged(Event& event);
    void nodeClosed();

    String m_className;
    String m_type;
    String m_closes;
    double m_width, m_height;
    double m_listV = -1, m_listH = -1;
    int m_tabSelectIndex = -1;
    EventCallback m_tabChanged;
    Ref<Animatable> m_fill, m_shadowCheck;
};
