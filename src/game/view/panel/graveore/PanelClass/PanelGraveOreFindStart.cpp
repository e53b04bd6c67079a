/*
 * Lays out one icon for each configured duration in a centred row, and moves the tutorial on when
 * it opens and, at one step, when it closes.
 */
#include "game/view/panel/graveore/PanelClass/PanelGraveOreFindStart.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/graveore/ToolsClass/GraveOreFindSelectIcon.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"

namespace {

constexpr double kWidth = 560, kStep = 185;
constexpr int kChoiceGuideId = 2;

}

void PanelGraveOreFindStart::init()
{
    std::vector<String> durations = model<ModelGraveOre>().getGraveCfg()["detail"].keys();
    // The keys are text, and compared as such "1440" would come before "240".
    std::ranges::sort(durations, {}, [](const String& minutes) { return Value(minutes).toInt(); });
    // Three icons span two steps and one icon's width; what remains of kWidth is split evenly
    // between the sides.
    const double rowWidth
        = static_cast<double>(std::ssize(durations) - 1) * kStep + GraveOreFindSelectIcon::kWidth;
    for (int position = 0; const String& minutes : durations) {
        const auto icon = make<GraveOreFindSelectIcon>(minutes, position);
        icon->setX((kWidth - rowWidth) / 2 + position++ * kStep);
        addChild(icon);
    }
    MineParts::advanceTutorial();
}

void PanelGraveOreFindStart::clear()
{
    const auto tutorial = findModel<ModelGuide>();
    // Closing during this step moves the tutorial on as well; there may be no guide at all.
    if (tutorial && tutorial->guide && tutorial->guide->id == kChoiceGuideId)
        MineParts::advanceTutorial();
    Component::clear();
}
