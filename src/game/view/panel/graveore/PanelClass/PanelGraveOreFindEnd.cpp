/*
 * Lists the duration of a finished mine, what it yielded and its extras, with a button that ends
 * the mine.
 */
#include "game/view/panel/graveore/PanelClass/PanelGraveOreFindEnd.h"

#include "game/base/Shorthand.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"

using namespace MineParts;

namespace {

constexpr int kDurationText = 22717, kHoursText = 20036, kYieldText = 22718, kExtrasText = 22719;
constexpr int kCollectText = 22720;

}

void PanelGraveOreFindEnd::init()
{
    const ModelGraveOre& mines = model<ModelGraveOre>();
    addText(*addRow(*this, 0, kDurationText), std::to_string(mines.hours()) + msg(kHoursText));
    addAmounts(*addRow(*this, 1, kYieldText), mines.getCurGet());
    // Without extras the third row is left out altogether, so that no heading stands alone.
    if (const auto extras = mines.getExtraGet(); !extras.empty())
        addAmounts(*addRow(*this, 2, kExtrasText), extras);
    addButton(*this, kCollectText, &endMine);
}
