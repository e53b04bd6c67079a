#pragma once

#include "platform/ui/ToggleButton.h"

#include <functional>

struct TabBarStyle {
    double tabWidth = 142, tabHeight = 67;
    double gap = 0;
    String font = String(kAppFont);
    double fontSize = 25;
    uint32_t fontColor = 0xFFFFFF;
};

// A row of tabs of which one is selected. The tabs are its children, in order.
class TabBar final : public Container {
public:
    // Events
    static constexpr std::string_view kChange
        = "change"; // At every change of the selection; the handler may set it.
    static constexpr std::string_view kCreated = "created"; // In the first layout pass on the stage.

    // Makes a tab with its looks; the bar gives it size, place and label.
    using TabFactory = std::function<Ref<ToggleButton>(int index)>;

    explicit TabBar(TabBarStyle style = {}, TabFactory factory = {});

    // Texts, or records with a `label`. Selects index 0 and raises "change" inside the call.
    void setLabels(const Value& labels);

    int count() const { return static_cast<int>(m_tabs.size()); }
    ToggleButton* tabAt(int index) const; // Null when there is none.
    int selectedIndex() const { return m_selectedIndex; }
    void setSelectedIndex(int index); // -1 is none.

    void dispose() override;
    std::string_view typeName() const override { return "tabs"; }

private:
    void onAdded(Event&);
    void onTriggered(Event& event);
    void created();
    void place();

    TabBarStyle m_style;
    TabFactory m_factory;
    std::vector<Ref<ToggleButton>> m_tabs;
    int m_selectedIndex = -1;
    bool m_isCreated = false;
};
