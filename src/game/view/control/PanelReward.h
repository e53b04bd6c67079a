#pragma once

#include "game/base/PanelBase.h"

class ScrollContainer;

// Lists the rewards that wait in ModelGame, and takes them. Its button closes it and tells the screens behind
// it.
class PanelReward final : public PanelBase {
public:
    PanelReward() { setType(PANEL_THREE); }
    void init() override;
    void clear() override;

private:
    void placeRewards(ScrollContainer& list);
    void confirm();
};
