/*
 * Holds small helpers used by several hero views: two build cells, one animates level marks, and
 * the others derive fragment and experience facts from a hero. They keep no state of their own.
 */
#include "game/view/panel/roleinfo/RoleParts.h"

#include "game/data/AvatarConfig.h"
#include "game/data/AvatarData.h"
#include "game/utils/Config.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "platform/display/Tween.h"

namespace role {

namespace {

constexpr int kMostMarks = 30;
constexpr double kMarkSeconds = 0.5, kMarkGapSeconds = 0.15;

}

Ref<ItemEquip> addItemCell(Container& parent, const Ref<EquipData>& item, Point corner)
{
    const auto cell = placeCell<ItemEquip>(parent, Value::owning(item), corner);
    cell->countVisible(false);
    return cell;
}

Ref<ItemIcon> addHeroCell(Container& parent, const Ref<AvatarData>& hero, Point corner)
{
    const auto cell = placeCell<ItemIcon>(parent, Value::owning(hero), corner);
    cell->setTouchable(false);
    cell->showStarAndLv();
    return cell;
}

Value looping(int loop) { return Value::record({ { "loop", loop } }); }

void addLevelMarks(Container& parent, int count, Point start, double rise)
{
    // Thirty levels or more give 30 marks, the last of which starts after 29 * 0.15 = 4.35
    // seconds.
    for (int i = 0; i < std::min(count, kMostMarks); ++i) {
        Image* const mark = Place::picture(parent, Config::UI_BG_LVUP_ICON, start).get();
        // All marks are stacked on one spot, so the later ones stay hidden until their own tween
        // starts.
        mark->setVisible(i == 0);
        Tween::to(*mark, kMarkSeconds, { { "y", start.y - rise }, { "alpha", 0 } },
            { .delay = i * kMarkGapSeconds,
                .onStart = { mark, [mark] { mark->setVisible(true); } },
                .onComplete = { mark, [mark] { mark->removeFromParent(Disposal::Dispose); } } });
    }
}

String fragmentOf(const AvatarData& hero)
{
    // The result is empty when the hero has no config or one of another type.
    const auto config = dynamic_cast<const AvatarConfig*>(hero.config());
    return config ? config->starNeed : String();
}

double expShare(const AvatarData& hero)
{
    const int need = hero.getExpMax();
    // A level that needs nothing counts as full, which also avoids a division by zero. Surplus is
    // cut off: 150 of 100 gives 1.
    return need > 0 ? std::clamp(static_cast<double>(hero.exp) / need, 0.0, 1.0) : 1;
}

bool isFullyGrown(const AvatarData& hero) { return hero.lv >= hero.getLvMax() && expShare(hero) >= 1; }

}
