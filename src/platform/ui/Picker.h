#pragma once

#include "platform/ui/List.h"

// A button that drops a list to pick from. Nothing is picked from the start, nor when the list opens.
class Picker final : public Container {
public:
    // Events
    static constexpr std::string_view kChange = "change"; // An item was picked.
    static constexpr std::string_view kOpened = "opened";
    static constexpr std::string_view kClosed = "closed";

    // The button is any node; a tap on it opens and closes the list.
    explicit Picker(Ref<Node> button);
    ~Picker() override;

    const Ref<Node>& button() const { return m_button; }
    const Value& items() const { return m_items; }
    void setItems(const Value& items); // Texts, or records with a `label`. Nothing is picked then.
    int selectedIndex() const { return m_selectedIndex; } // -1 is none.
    Value selectedItem() const { return m_items.at(m_selectedIndex); }

    // The list lies on top of everything and closes with a tap beside it.
    void open();
    void close();
    bool isOpen() const { return static_cast<bool>(m_drop); }
    void setListSize(double width, double greatestHeight);

    void dispose() override;
    std::string_view typeName() const override { return "picker"; }

private:
    void listen();
    void onButton(Event& event);
    void onBeside(Event& event);
    void onPicked(Event& event);
    void onRemoved(Event&);

    Ref<Node> m_button;
    Value m_items = Value::list();
    int m_selectedIndex = -1;
    double m_listWidth = 0, m_listHeight = 300;
    Ref<Container> m_drop; // With all that belongs to the open list.
    Ref<List> m_list;
};
