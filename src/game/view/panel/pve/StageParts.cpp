/*
 * Moves a panel's own close button into place as its back button, turns ids into items for show,
 * and starts the "ADVANCED" tutorial if it is due.
 */
#include "game/view/panel/pve/StageParts.h"

#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/guide/ModelGuide.h"

void StageParts::placeBackButton(PanelBase& panel, Point place)
{
    panel._close->name = "back";
    panel._close->setPosition(place.x, place.y);
    panel.resetClose();
}

Value StageParts::previewItems(const std::vector<String>& ids)
{
    std::vector<Ref<EquipData>> items;
    for (const String& id : ids)
        items.push_back(make<EquipData>(id, 1));
    // The sort is stable, so items of equal quality keep the order of the ids.
    std::ranges::stable_sort(items, {}, [](const auto& item) { return item->quality(); });
    const Value list = Value::list();
    for (const auto& item : items) {
        item->tag = "show_description";
        list.push(Value::owning(item));
    }
    return list;
}

void StageParts::startEliteGuideIfDue()
{
    ModelGuide& tutorial = model<ModelGuide>();
    // Any other answer leaves the tutorial alone, so screens may call this on each opening.
    if (tutorial.checkGuide("ADVANCED") == ModelGuide::kDue)
        tutorial.startGuide(tutorial.newGuide("ADVANCED"));
}
