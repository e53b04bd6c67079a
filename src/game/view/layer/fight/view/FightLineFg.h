#pragma once

#include "game/view/layer/fight/view/BaseSprite.h"

class PanelFight;

// The bands between the lines of a battle.
class FightLineFg final : public Object {
public:
    explicit FightLineFg(PanelFight& screen);

    void init();
    void addLineFg(int lines);
    static Ref<Container> getLineFg();
    void clear();

    std::vector<Ref<Container>> lineFgList; // Entry i - 1 lies above line i.
    Ref<BaseSprite> lineFgSpr;

private:
    PanelFight& m_screen;
};
