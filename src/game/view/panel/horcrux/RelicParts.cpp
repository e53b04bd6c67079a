/*
 * Holds small helpers for the relic panels: texts and pictures of a relic, paging round a ring of
 * ids, and access to the relic tutorial.
 */
#include "game/view/panel/horcrux/RelicParts.h"

#include "game/base/Shorthand.h"
#include "game/data/Attributes.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"

namespace {

constexpr std::string_view kTutorial = "HORCRUX";
constexpr int kBusyText = 22550;
constexpr double kArrowInset = 62, kArrowGlide = 6;

}

String relic::statLabel(const Value& stat)
{
    // The label is cut out of a finished bonus text made with a dummy value of 1: "Attack+1" would
    // give "Attack". A text without a plus is returned whole, and a stat without any text gives an
    // empty string.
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
    // Adding count keeps the index from going negative: in a ring of 3, going back from place 0
    // gives (0 - 1 + 3) % 3 = 2.
    return place == -1 || count < 2 ? Value() : ids[(place + direction + count) % count];
}

PagingArrows relic::addArrows(Container& panel, double y, const Callback<void(int)>& onTurn)
{
    return placePagingArrows(panel,
        { .left = kArrowInset,
            .right = panel.width() - kArrowInset,
            .y = y,
            .isCentred = true,
            .glide = kArrowGlide },
        onTurn);
}

void relic::greyArrowsIfAlone(const PagingArrows& arrows, const Value& ids)
{
    // One id has no neighbour to turn to, so two are needed.
    for (const auto& arrow : arrows)
        arrow->setEnabled(ids.size() > 1);
}
