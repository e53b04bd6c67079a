#pragma once

#include "game/base/PanelBase.h"

class Timer;

// Says that the game is busy, and keeps touches from everything below. Only the wait list of the game's model
// opens and closes it.
class PanelWait final : public PanelBase {
public:
    PanelWait();
    ~PanelWait() override;

    std::string_view type() const override { return PANEL_TOP; }
    void init() override;
    void clear() override;

private:
    void update(const Value& data); // The list may have changed.
    void showText();
    void startTimer();

    Ref<C_TextField> m_text;
    Ref<Container> m_box;
    Ref<Timer> m_timer;
    std::vector<String> m_seen; // The list when the timer began.
};
