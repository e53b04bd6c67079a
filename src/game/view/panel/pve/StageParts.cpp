#include "game/view/panel/pve/StageParts.h"

#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/display/Slices.h"

namespace {

constexpr int kButtonTextSize = 24;

}

String StageParts::numbered(std::string_view picture, int number)
{
    return String(picture) + Tools::fillString(number, 4);
}

Ref<NineSlice> StageParts::addPlate(Container& parent, const String& picture, const Rect& box)
{
    const auto plate = Tools::getNineSliceImage(picture, Tools::kDefaultGrid, box.x, box.y);
    plate->setWidth(box.width);
    plate->setHeight(box.height);
    parent.addChild(plate);
    return plate;
}

Ref<C_TextField> StageParts::addLabel(
    Container& parent, const String& text, const Rect& box, int size, uint32_t color, std::string_view align)
{
    const auto label = make<C_TextField>(text, box.width, box.height, size, color, align, "center");
    label->setPosition(box.x, box.y);
    parent.addChild(label);
    return label;
}

Ref<C_Button> StageParts::addButton(
    Container& parent, int text, const String& skin, const Rect& box, Callback<void()> onTap)
{
    const auto button = Tools::getButton(msg(text), skin);
    button->setWidth(box.width);
    button->setHeight(box.height);
    button->setFontSize(kButtonTextSize);
    button->setPosition(box.x, box.y);
    button->on("triggered", [onTap](Event&) { onTap(); });
    parent.addChild(button);
    return button;
}

Ref<Node> StageParts::addEffect(Container& parent, const String& id, Point place, double scale)
{
    const Value attrs = EffectManager::instance().getAttrs(id);
    if (!attrs.isRecord())
        return nullptr;
    attrs.set("par", &parent);
    attrs.set("x", place.x + attrs["x"].toNumber(0));
    attrs.set("y", place.y + attrs["y"].toNumber(0));
    if (scale != 1)
        attrs.set("sc", scale);
    return EffectManager::instance().addEffectOne(attrs);
}

void StageParts::placeBackButton(PanelBase& panel, Point place)
{
    panel._close->name = "back";
    panel._close->setPosition(place.x, place.y);
    panel.resetClose();
}

void StageParts::bob(Object& target, const char* property, double from, double lift, std::string_view easing)
{
    Tween::to(
        target, 1, { { property, from - lift } }, { .easing = easing, .repeatCount = 0, .reverses = true });
}

Value StageParts::previewItems(const std::vector<String>& ids)
{
    std::vector<Ref<EquipData>> items;
    for (const String& id : ids)
        items.push_back(make<EquipData>(id, 1));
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
    if (tutorial.checkGuide("ADVANCED") == ModelGuide::kDue)
        tutorial.startGuide(tutorial.newGuide("ADVANCED"));
}
