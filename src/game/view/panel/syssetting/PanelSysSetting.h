#pragma once

#include "game/base/PanelBase.h"

// The switches of this device, the way to gift codes and to the store channel's user centre. A battle opens
// it in the top-most slot.
class PanelSysSetting final : public PanelBase {
public:
    PanelSysSetting() { setType(PANEL_THREE); }

    void init() override;
    void clear() override;
    void showSwitch(std::string_view action, bool isOn); // "sound", "music" or "god".

private:
    void addButton(const char* action, const char* icon, const String& text, const char* skin);

    double m_nextY = 0;
};
