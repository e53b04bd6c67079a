#pragma once

#include "platform/ui/ToggleButton.h"

// The tab of a dragon. One that is not enabled still takes taps, so that the screen can tell why.
class Selfbtn final {
public:
    explicit Selfbtn(Ref<ToggleButton> button)
        : m_button(std::move(button))
    {
    }

    bool enable() const { return m_isEnabled; }
    void setEnable(bool isEnabled)
    {
        using Look = ToggleButton::Look;
        if (std::exchange(m_isEnabled, isEnabled) == isEnabled)
            return;
        const Ref<Node> normal = m_button->look(Look::Normal), disabled = m_button->look(Look::Disabled);
        m_button->setLook(Look::Normal, disabled);
        m_button->setLook(Look::Disabled, normal);
    }

private:
    Ref<ToggleButton> m_button;
    bool m_isEnabled = true;
};
