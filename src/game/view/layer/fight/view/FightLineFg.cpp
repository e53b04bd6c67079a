/*
 * Builds one separator band for each boundary between lines and keeps them in lineFgList, in line
 * order. The bands are made once; clear must run before another number of lines can take effect.
 */
#include "game/view/layer/fight/view/FightLineFg.h"

#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "platform/display/Image.h"

FightLineFg::FightLineFg(PanelFight& screen)
    : m_screen(screen)
{
}

void FightLineFg::init() { addLineFg(CommandFight::line); }

void FightLineFg::addLineFg(int lines)
{
    if (lineFgSpr)
        return;
    lineFgSpr = make<BaseSprite>();
    for (int line = 1; line < lines; ++line) {
        const Ref<Container> separator = getLineFg();
        separator->setY(ModelFight::getLinePixelY(line));
        // Inserted at the bottom, so a band nearer the top of the screen covers those below it.
        lineFgSpr->addChildAt(separator, 0);
        lineFgList.push_back(separator);
    }
    m_screen.mainSpr->addChild(lineFgSpr);
}

Ref<Container> FightLineFg::getLineFg()
{
    const auto band = make<Container>();
    for (const double side : { 1, -1 }) {
        const Ref<Image> half = Tools::getImage("fight_line_fg");
        // With the pivot on the lower edge, the two halves mirror each other around y 0, so a
        // band's y is the boundary itself.
        half->setPivotY(half->height());
        half->setScaleY(side);
        band->addChild(half);
    }
    band->flatten();
    return band;
}

void FightLineFg::clear()
{
    lineFgList.clear();
    discard(lineFgSpr);
}
