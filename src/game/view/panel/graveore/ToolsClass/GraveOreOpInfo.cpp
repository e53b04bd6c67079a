/*
 * Fills a small plate with the facts about a robbery target. updateShow() can be called again for
 * another target, since it empties the container first and builds every line anew.
 */
#include "game/view/panel/graveore/ToolsClass/GraveOreOpInfo.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/graveore/ModelGraveOre.h"

namespace {

constexpr int kLevelText = 22728, kPowerTexts[] { 35200, 35201, 35202 };
constexpr Rect kLine { 18, 14, 196, 36 };

}

void GraveOreOpInfo::updateShow(const Value& target)
{
    Tools::clearChildren(this);
    Place::stretched(*this, Config::UI_BG_LINE_3, { 0, 0, kSize.x, kSize.y });
    Rect box = kLine;
    const auto addLine = [&](const String& text) {
        Place::label(*this, text, box, { .size = 20 });
        // Moves the box down by 36 after each line. Level, three powers and zone end at 14 + 5 *
        // 36 = 194, within the plate's 210.
        box.y += box.height;
    };
    addLine(msg(kLevelText) + std::to_string(target["lv"].toInt()));
    const Value teams = ModelGraveOre::sortObject(target["team"]);
    // A team without power is skipped and leaves no gap, as the box moves only when a line is
    // added.
    for (int i = 0; i < std::ssize(kPowerTexts); ++i)
        if (const int power = teams[i]["p"].toInt(); power != 0)
            addLine(msg(kPowerTexts[i], { power }));
    addLine(gameModel().getZoneNameByNumber(target["zone"].toText(), /*isAddSign*/ false));
}
