/*
 * Keeps one look node as the lowest child with an optional label above it, and turns a touch that
 * ends inside the box into a "triggered" event. The setters for looks and state end in showLook,
 * which picks the node for the current state and swaps children only when the choice has changed.
 * A tap just raises the event; the selected state changes through setSelected alone.
 */
#include "platform/ui/ToggleButton.h"

#include "platform/ui/ScrollContainer.h"

ToggleButton::ToggleButton(double width, double height)
    : m_width(width)
    , m_height(height)
{
    on(TouchEvent::kType, this, &ToggleButton::onTouch);
}

// Its own hearing survives when all listeners are dropped.
void ToggleButton::listeningChanged(std::string_view type, bool isListening)
{
    Container::listeningChanged(type, isListening);
    if (type == TouchEvent::kType && !isListening)
        on(type, this, &ToggleButton::onTouch);
}

void ToggleButton::dispose()
{
    m_looks = {};
    m_shown = nullptr;
    m_label = nullptr;
    Container::dispose();
}

void ToggleButton::setLook(Look look, Ref<Node> node)
{
    m_looks[static_cast<size_t>(look)] = std::move(node);
    showLook();
}

void ToggleButton::setSelected(bool isSelected)
{
    m_isSelected = isSelected;
    showLook();
}

void ToggleButton::setLooksDisabled(bool looksDisabled)
{
    m_looksDisabled = looksDisabled;
    showLook();
}

void ToggleButton::showLook()
{
    Ref<Node> shown;
    // With only a normal look set, a selected button that looks disabled finds null twice here and
    // ends at the normal one.
    if (m_looksDisabled && m_isSelected)
        shown = look(Look::SelectedDisabled);
    if (m_looksDisabled && !shown)
        shown = look(Look::Disabled);
    if (!m_looksDisabled && m_isSelected)
        shown = look(Look::Selected);
    if (!shown)
        shown = look(Look::Normal);
    if (shown == m_shown)
        return;
    if (m_shown)
        removeChild(*m_shown);
    m_shown = shown;
    if (!m_shown)
        return;
    fit(*m_shown);
    // Index 0 keeps the look below the label, whichever of them came first.
    addChildAt(m_shown, 0);
}

void ToggleButton::setLabel(Ref<TextField> label)
{
    // An old label is disposed of, while a look is only taken out, since a later state may show it
    // again.
    if (m_label)
        removeChild(*m_label, Disposal::Dispose);
    m_label = std::move(label);
    if (!m_label)
        return;
    fit(*m_label);
    addChild(m_label);
}

void ToggleButton::fit(Node& node) const
{
    node.setWidth(m_width);
    node.setHeight(m_height);
}

void ToggleButton::setBox(double width, double height)
{
    m_width = width;
    m_height = height;
    for (const Ref<Node>& part : { m_shown, Ref<Node>(m_label) })
        if (part)
            fit(*part);
}

Node* ToggleButton::hit(Point local)
{
    // The button answers for its whole box, so its children are never the node that is hit.
    return m_visible && m_touchable && measure().contains(local) ? this : nullptr;
}

void ToggleButton::onTouch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this, TouchPhase::Ended);
    if (touch && !touch->isBrokenOff && measure().contains(touch->position(*this))
        && !ScrollContainer::isScrollingAround(*this))
        raise(kTriggered);
}
