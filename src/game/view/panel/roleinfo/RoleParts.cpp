#include "game/view/panel/roleinfo/RoleParts.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarConfig.h"
#include "game/data/AvatarData.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"
#include "platform/display/Tween.h"

namespace role {

namespace {

constexpr Rect kPlateGrid { 30, 30, 170, 45 };
constexpr int kButtonTextSize = 24;
constexpr int kMostMarks = 30;
constexpr double kMarkSeconds = 0.5, kMarkGapSeconds = 0.15;

Ref<Node> play(const Value& effect, Container& parent, Point place)
{
    effect.set("par", &parent);
    effect.set("x", place.x);
    effect.set("y", place.y);
    const Ref<Node> shown = EffectManager::instance().addEffectOne(effect);
    if (shown)
        shown->setTouchable(false);
    return shown;
}

void fit(Node& node, const Rect& box)
{
    node.setPosition(box.x, box.y);
    node.setWidth(box.width);
    node.setHeight(box.height);
}

}

String numbered(std::string_view prefix, int number) { return String(prefix) + Tools::fillString(number, 4); }

Ref<C_HtmlText> addText(Container& parent, const String& markup, const Rect& box, const TextLook& look)
{
    const auto text = make<C_HtmlText>(
        markup, box.width, box.height, look.size, look.color, look.align, look.isAtTop ? "top" : "center");
    text->setPosition(box.x, box.y);
    text->setFontBold(look.isBold);
    parent.addChild(text);
    if (look.hasOutline)
        text->filterColor();
    return text;
}

Ref<Image> addPicture(Container& parent, const String& name, Point middle, double scale)
{
    const auto picture = Tools::getImage(name, middle.x, middle.y, true);
    picture->setScale(scale);
    parent.addChild(picture);
    return picture;
}

Ref<Image> addStrip(Container& parent, const String& name, const Rect& box)
{
    const auto strip = Tools::getImage(name);
    fit(*strip, box);
    parent.addChild(strip);
    return strip;
}

Ref<Node> addPlate(Container& parent, const String& name, const Rect& box)
{
    const auto plate = Tools::getNineSliceImage(name, kPlateGrid);
    fit(*plate, box);
    parent.addChild(plate);
    return plate;
}

Ref<C_Button> addButton(Container& parent, const String& text, const char* skin, const Rect& box)
{
    const auto button = make<C_Button>(text, skin);
    parent.addChild(button);
    fit(*button, box);
    button->setFontSize(kButtonTextSize);
    button->setFontBold(true);
    return button;
}

Ref<ItemEquip> addItemCell(Container& parent, const Ref<EquipData>& item, Point corner)
{
    const auto cell = make<ItemEquip>();
    cell->setPosition(corner.x, corner.y);
    parent.addChild(cell);
    cell->setData(Value::owning(item));
    cell->countVisible(false);
    return cell;
}

Ref<ItemIcon> addHeroCell(Container& parent, const Ref<AvatarData>& hero, Point corner)
{
    const auto cell = make<ItemIcon>();
    cell->setPosition(corner.x, corner.y);
    cell->setTouchable(false);
    parent.addChild(cell);
    cell->setData(Value::owning(hero));
    cell->showStarAndLv();
    return cell;
}

Ref<Node> addEffect(Container& parent, const String& id, Point place, std::optional<int> loop)
{
    const Value effect = EffectManager::instance().getAttrs(id);
    if (!effect.isRecord())
        return nullptr;
    if (loop)
        effect.set("loop", *loop);
    return play(effect, parent, place);
}

Ref<Node> addUiEffect(Container& parent, const String& id, Point place, int loop, const String& blend)
{
    return play(
        Value::record({ { "id", id }, { "rid", "ui" }, { "loop", loop }, { "m", blend } }), parent, place);
}

void addLevelMarks(Container& parent, int count, Point start, double rise)
{
    for (int i = 0; i < std::min(count, kMostMarks); ++i) {
        Image* const mark = addPicture(parent, "ui_bg_lvup_icon", start).get();
        mark->setVisible(i == 0);
        Tween::to(*mark, kMarkSeconds, { { "y", start.y - rise }, { "alpha", 0 } },
            { .delay = i * kMarkGapSeconds,
                .onStart = { mark, [mark] { mark->setVisible(true); } },
                .onComplete = { mark, [mark] { mark->removeFromParent(Disposal::Dispose); } } });
    }
}

String fragmentOf(const AvatarData& hero)
{
    const auto config = dynamic_cast<const AvatarConfig*>(hero.config());
    return config ? config->starNeed : String();
}

double expShare(const AvatarData& hero)
{
    const int need = hero.getExpMax();
    return need > 0 ? std::clamp(static_cast<double>(hero.exp) / need, 0.0, 1.0) : 1;
}

bool isFullyGrown(const AvatarData& hero) { return hero.lv >= hero.getLvMax() && expShare(hero) >= 1; }

bool isNear(Point finger, Point pressedAt)
{
    return std::abs(finger.x - pressedAt.x) <= ItemCell::kTapReach
        && std::abs(finger.y - pressedAt.y) <= ItemCell::kTapReach;
}

void advanceGuide()
{
    if (const auto guide = findModel<ModelGuide>(); guide && guide->isGuide())
        guide->nextGuide();
}

}
