#include "game/view/panel/horcrux/RelicParts.h"

#include "game/base/Shorthand.h"
#include "game/data/Attributes.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "platform/display/Tween.h"

namespace {

constexpr std::string_view kTutorial = "HORCRUX";
constexpr int kBusyText = 22550;
constexpr double kArrowInset = 62, kArrowGlide = 6;
constexpr Rect kArrowBox { -28, -36, 56, 72 };

}

String relic::statLabel(const Value& stat)
{
    const auto lines = Attributes(Value::record({ { stat.textView(), 1 } })).getHorcruxTexts();
    return lines.empty() ? String() : lines[0].substr(0, lines[0].find('+'));
}

String relic::pictureOf(const Value& row) { return numbered(Config::UI_BG_HORCRUX_ICON_, row["icon"]); }

bool relic::refuseWhileEffecting()
{
    const bool isEffecting = model<ModelHorcrux>().isEffecting;
    if (isEffecting)
        toast(kBusyText);
    return isEffecting;
}

ModelGuide* relic::runningGuide() { return Tutorial::running(kTutorial); }

void relic::releaseGuide() { Tutorial::release(kTutorial); }

Value relic::neighbour(const Value& ids, const Value& id, int direction)
{
    const int place = ids.indexOf(id), count = ids.size();
    return place == -1 || count < 2 ? Value() : ids[(place + direction + count) % count];
}

relic::Arrows relic::addArrows(Container& panel, double y, const Callback<void(int)>& onTurn)
{
    const auto add = [&](const char* name, int direction, double x) {
        const auto holder = Place::group(panel, { x, y });
        holder->setScaleX(-direction);
        Tween::to(
            *holder, 1, { { "x", x + direction * kArrowGlide } }, { .repeatCount = 0, .reverses = true });
        const auto arrow = Place::button(
            *holder, {}, Config::UI_BG_LEFT0, kArrowBox, [onTurn, direction] { onTurn(direction); });
        arrow->name = name;
        return arrow;
    };
    return { add("previous", -1, kArrowInset), add("next", 1, panel.width() - kArrowInset) };
}

void relic::greyArrowsIfAlone(const Arrows& arrows, const Value& ids)
{
    for (const auto& arrow : arrows)
        arrow->setEnabled(ids.size() > 1);
}
