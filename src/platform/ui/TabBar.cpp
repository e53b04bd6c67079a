/*
 * Builds a row of toggle buttons from labels and keeps at most one of them selected. Taps and code
 * both change the selection through setSelectedIndex(), which raises "change" once the index and
 * both tabs are up to date.
 */
#include "platform/ui/TabBar.h"

#include "platform/display/Stage.h"

TabBar::TabBar(TabBarStyle style, TabFactory factory)
    : m_style(std::move(style))
    , m_factory(std::move(factory))
{
    on("added", this, &TabBar::onAdded);
}

void TabBar::onAdded(Event&)
{
    if (!m_isCreated)
        stage()->requestLayout(*this, Callback<void()>(this, &TabBar::created));
}

void TabBar::created()
{
    // The flag is set before the event, so several pending layout requests still raise it once.
    if (!std::exchange(m_isCreated, true))
        raise(kCreated);
}

void TabBar::setLabels(const Value& labels)
{
    const Ref<TabBar> self(this);
    // The list is emptied first, so count() starts at 0 again for the new indices.
    for (const Ref<ToggleButton>& tab : std::exchange(m_tabs, {}))
        removeChild(*tab, Disposal::Dispose);
    for (const Value& label : labels.items()) {
        const int index = count();
        Ref<ToggleButton> tab = m_factory ? m_factory(index) : nullptr;
        if (!tab)
            tab = make<ToggleButton>(m_style.tabWidth, m_style.tabHeight);
        const String text = label.isRecord() ? label["label"].toText() : label.toText();
        if (!text.empty()) {
            const auto field = make<TextField>(
                m_style.tabWidth, m_style.tabHeight, text, m_style.font, m_style.fontSize, m_style.fontColor);
            field->setHAlign(HAlign::Center);
            field->setVAlign(VAlign::Center);
            tab->setLabel(field);
        }
        tab->on(ToggleButton::kTriggered, this, &TabBar::onTriggered);
        m_tabs.push_back(tab);
        addChild(tab);
    }
    place();
    // Without the reset, a bar that stood at 0 would take the new first tab for selected already
    // and return early. With no labels, "change" comes only if a tab was selected before.
    const int old = std::exchange(m_selectedIndex, -1);
    if (count() > 0)
        setSelectedIndex(0);
    else if (old >= 0)
        raise(kChange);
}

ToggleButton* TabBar::tabAt(int index) const
{
    return index >= 0 && index < count() ? m_tabs[index].get() : nullptr;
}

void TabBar::setSelectedIndex(int index)
{
    // Any index without a tab means no selection.
    if (!tabAt(index))
        index = -1;
    if (index == m_selectedIndex)
        return;
    if (ToggleButton* const old = tabAt(m_selectedIndex))
        old->setSelected(false);
    m_selectedIndex = index;
    if (ToggleButton* const tab = tabAt(index))
        tab->setSelected(true);
    // Comes last, so a handler that selects another tab starts from a finished state.
    raise(kChange);
}

void TabBar::onTriggered(Event& event)
{
    for (int index = 0; index < count(); ++index)
        if (m_tabs[index] == event.currentTarget)
            return setSelectedIndex(index);
}

void TabBar::place()
{
    double start = 0;
    for (const Ref<ToggleButton>& tab : m_tabs) {
        tab->setWidth(m_style.tabWidth);
        tab->setHeight(m_style.tabHeight);
        tab->setPosition(start, 0);
        // With width 142 and gap 8 the tabs start at 0, 150 and 300.
        start += m_style.tabWidth + m_style.gap;
    }
}

void TabBar::dispose()
{
    m_tabs.clear();
    m_selectedIndex = -1;
    Container::dispose();
    // m_isCreated stays as it is, so a bar that has raised "created" doesn't raise it again when
    // added later.
    on("added", this, &TabBar::onAdded);
}
