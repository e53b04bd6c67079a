#pragma once

#include "game/view/panel/read/kit/ComponentBase.h"

#include <climits>

// The data of an item and its view. It bubbles.
class LayoutContainerEvent final : public Event {
public:
    static constexpr std::string_view ITEM_CLICK = "item_click";
    static constexpr std::string_view ITEM_ROLL_OVER = "item_rollOver";
    static constexpr std::string_view ITEM_ROLL_OUT = "item_rollOut";
    static constexpr std::string_view ADD_ITEM = "addItem";
    static constexpr std::string_view REMOVE_ITEM = "removeItem";
    static constexpr std::string_view STAY_ITEM = "stayItem";

    LayoutContainerEvent(std::string_view type, Value data, Ref<Node> renderItem);

    Ref<Node> renderItem;
};

// Rows or a grid of views, one for each value. The child "item" of its skin is the model of every view's skin
// and marks where the first one stands. Events: those above, and "change" after each layout.
class LayoutContainer final : public ComponentBase {
public:
    static constexpr std::string_view CHANGE = "change";
    using ViewMaker = std::function<Ref<Node>()>;

    LayoutContainer();
    void setSkin(Ref<Node> skin) override;

    // A value that is there already moves, and keeps its view. Places before the index may stay empty.
    Ref<Node> addItem(const Value& data) { return addItemAt(data, length() - int { hasItem(data) }); }
    Ref<Node> addItemAt(const Value& data, int index);
    Ref<Node> addItemAt2(const Value& data, int col, int row) { return addItemAt(data, cell(col, row)); }
    Ref<Node> removeItem(const Value& data) { return removeItemAt(getItemIndex(data)); }
    Ref<Node> removeItemAt(int index);
    Ref<Node> replaceAt(const Value& data, int index);
    Ref<Node> replaceAt2(const Value& data, int col, int row) { return replaceAt(data, cell(col, row)); }

    bool hasItem(const Value& data) const { return getItemIndex(data) >= 0; }
    int getItemIndex(const Value& data) const;
    Value getItemAt(int index) const { return itemAt(index).itemData; }
    Value getItemAt2(int col, int row) const { return getItemAt(cell(col, row)); }
    Node* getRenderItemAt(int index) const { return itemAt(index).render.get(); }
    Node* getRenderItem(const Value& data) const { return getRenderItemAt(getItemIndex(data)); }
    int getRenderItemIndex(const Node& view) const;
    int length() const { return static_cast<int>(m_items.size()); }
    Value itemData() const;
    void setItemData(const Value& list);

    const ViewMaker& renderItem() const { return m_renderItem; }
    void setRenderItem(ViewMaker maker);
    int breakLen() const { return m_breakLen; } // Items in a row.
    void setBreakLen(int count);
    double spaceW() const { return m_spaceW; }
    void setSpaceW(double gap);
    double spaceH() const { return m_spaceH; }
    void setSpaceH(double gap);
    void setItemRect(const Rect& rect);
    std::function<double(const Value&, const Value&)> sortFunction;

    void update();
    void destroy() override;

private:
    struct Item {
        Value itemData;
        Ref<Node> render; // Null in an empty place.
    };

    int cell(int col, int row) const;
    Item itemAt(int index) const;
    Item makeItem(const Value& data);
    void dropItem(const Item& item);
    void dropAll();
    void forward(Event& event);
    void send(std::string_view type, const Item& item);

    const Ref<ReleaseSprite> m_content;
    std::vector<Item> m_items;
    ViewMaker m_renderItem;
    String m_prototype; // Its symbol.
    Rect m_itemRect;
    int m_breakLen = INT_MAX;
    double m_spaceW = 10, m_spaceH = 10;
};
