/*
 * Turns taps and holds on a food tile into single-unit steps of the feeding preview in
 * ModelDragon. Both gestures end in select, which asks the model for room and checks the stack
 * before changeSelection applies the step. The badge takes the same path downwards through
 * clearSelect. The model and the tile's own selectNum have to move together, because the tile
 * draws its count from its record while the experience comes from the model.
 */
#include "game/view/panel/dragon/ItemDragonStuffs.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Place.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "platform/ui/ScrollContainer.h"

namespace {

constexpr int kFullText = 20642, kUsedUpText = 20485, kCountText = 30004;
constexpr Rect kTile { 0, 0, ItemCell::kSize, ItemCell::kSize };
constexpr Rect kBadge { 60, -4, 40, 40 };

}

ItemDragonStuffs::ItemDragonStuffs() = default;
ItemDragonStuffs::~ItemDragonStuffs() = default;

double ItemDragonStuffs::width() const { return kTile.width; }

double ItemDragonStuffs::height() const { return kTile.height; }

EquipData& ItemDragonStuffs::stack() const { return *data()["equipData"].as<EquipData>(); }

void ItemDragonStuffs::init()
{
    m_cell = make<ItemEquip>();
    m_cell->name = "food" + stack().id;
    addChild(m_cell);
    m_cell->setData(data()["equipData"]);
    // Take off the cell's touch listeners first, so that the tile's handler decides what a touch
    // does.
    m_cell->off(TouchEvent::kType);
    m_cell->on(TouchEvent::kType, this, &ItemDragonStuffs::cellTouched);

    m_badge = Place::group(*this);
    m_badge->name = "less" + stack().id;
    Place::picture(
        *m_badge, "ui_bg_tag0_0001", { kBadge.x + kBadge.width / 2, kBadge.y + kBadge.height / 2 });
    Place::tapArea(*m_badge, kBadge, { this, &ItemDragonStuffs::clearSelect });
    showCount();
}

void ItemDragonStuffs::clear()
{
    // Stop the repeat before dropping the cell: its callback, select, reaches showCount, which
    // uses m_cell and m_badge unchecked.
    m_repeat.stop();
    m_isPressed = false;
    m_cell = nullptr;
    m_badge = nullptr;
    ItemBase::clear();
}

void ItemDragonStuffs::showCount()
{
    m_cell->setCountText(
        selected() > 0 ? msg(kCountText, { selected(), stack().count }) : std::to_string(stack().count));
    m_badge->setVisible(selected() > 0);
}

void ItemDragonStuffs::cellTouched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_cell);
    if (!touch || touch->phase == TouchPhase::Hover)
        return;
    if (touch->phase == TouchPhase::Began) {
        m_isPressed = true;
        m_repeat.start({ this, &ItemDragonStuffs::select });
    }
    // A cancelled press stays cancelled until the next Began, so sliding back onto the tile
    // neither resumes the repeat nor counts on release.
    if (touch->isBrokenOff || !kTile.contains(touch->position(*this))
        || ScrollContainer::isScrollingAround(*this))
        m_isPressed = false;
    const bool isEnd = touch->phase == TouchPhase::Ended;
    if (isEnd || !m_isPressed)
        m_repeat.stop();
    if (isEnd && std::exchange(m_isPressed, false))
        select();
}

void ItemDragonStuffs::select()
{
    // Room is checked before stock, so a full slot is what gets reported when both limits are
    // reached.
    if (!model<ModelDragon>().canTakeFood()) {
        toast(kFullText);
    } else if (selected() >= stack().count) {
        toast(kUsedUpText);
    } else {
        SoundManager::instance().playSound(Config::SOUND_FORGE_ADD);
        changeSelection(1);
    }
}

void ItemDragonStuffs::clearSelect()
{
    if (selected() > 0)
        changeSelection(-1);
}

void ItemDragonStuffs::changeSelection(int units)
{
    ModelDragon& dragons = model<ModelDragon>();
    const int exp = stack().config->effect[1].toInt();
    // The model steps first because the events below carry the _rate and _add of this very step.
    // The stack's count stays as it is: with 2 of 5 selected, adding one makes selectNum 3 and the
    // label is built from 3 and 5.
    if (units > 0)
        dragons.addFood(exp);
    else
        dragons.removeFood(exp);
    data().set("selectNum", selected() + units);
    showCount();
    announce(MainEvent::DRAGON_UPDATE_LV);
    announce(
        MainEvent::DRAGON_UPDATE_EXP, Value::record({ { "rate", dragons._rate }, { "add", dragons._add } }));
}
