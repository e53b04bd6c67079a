/*
 * Draws one hero cell and reacts to its taps, in a form chosen by the hero's tag. An owned hero
 * shows its power and opens the hero screen; a locked one shows its fragments and offers
 * recruiting or the fragment's details; the picker form shows an experience bar and feeds the
 * hero. Feeding is a loop over the bus: a tap or a held press calls useExp, which announces the
 * use of one item, and the answering update event moves the bar and the level. m_share and m_level
 * remember what was last shown.
 */
#include "game/view/panel/rolelist/ItemRoleList.h"

#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/control/Shrink.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "platform/display/Image.h"
#include "platform/display/Touch.h"
#include "platform/text/Markup.h"

using namespace role;

namespace {

constexpr int kPowerText = 21014, kRecruitableText = 20142, kTopLevelText = 20196, kPriceText = 30076,
              kUsedUpText = 10043;
const char *const kOwn = "self", *const kMissing = "lock", *const kPicker = "bag_use_exp";

constexpr Rect kCell { 0, 0, 295, 118 };
constexpr Point kPortrait { 13, 13 };
constexpr Rect kNameStrip { 113, 17, 160, 32 }, kName { 120, 17, 126, 32 };
constexpr int kLongName = 5, kNameSize = 20, kLongNameSize = 15;
constexpr Point kJob { 264, 33 };
constexpr double kJobScale = 0.8;
constexpr Rect kPowerStrip { 113, 64, 170, 34 }, kPower { 120, 64, 160, 34 };
constexpr Rect kBar { 113, 70, 168, 26 };
constexpr double kBarEnd = 14;
constexpr Rect kCounter { 180, 42, 100, 32 };
constexpr Point kDot { 284, 11 };
constexpr double kOverlayAlpha = 0.65, kMissingShade = 0.5;

}

ItemRoleList::ItemRoleList() = default;
ItemRoleList::~ItemRoleList() = default;

double ItemRoleList::width() const { return kCell.width; }
double ItemRoleList::height() const { return kCell.height; }

bool ItemRoleList::isPicker() const { return m_hero->tag == kPicker; }
int ItemRoleList::fragmentsHeld() const { return userModel().getItemCountById(fragmentOf(*m_hero)); }

// A need of -1 stands for no requirement to meet and must be ruled out first, as every held count
// would pass it.
bool ItemRoleList::isRecruitable() const
{
    const int need = m_hero->getAvatarFragmentMax(true);
    return need != -1 && fragmentsHeld() >= need;
}

// Building

void ItemRoleList::init()
{
    m_hero = Ref<AvatarData>(data().as<AvatarData>());
    // Without a hero the cell stays empty and gets no touch handler, so the handlers can use
    // m_hero unchecked.
    if (!m_hero)
        return;
    name = "hero" + m_hero->id;
    Place::stretched(*this, Config::UI_BG_ROLELIST, kCell)->setTouchable(true);
    Place::stretched(*this, Config::UI_BG_TEAMNAME, kNameStrip);
    const String heroName = m_hero->getName();
    // Names longer than five start with the small font, and shrinkTo then fits whatever is still
    // wider than the strip.
    const int nameSize = Tools::getStringLength(heroName) <= kLongName ? kNameSize : kLongNameSize;
    shrinkTo(*Place::label(*this, heroName, kName, { .size = nameSize, .isBold = true }), kName.width);
    m_portrait = addHeroCell(*this, m_hero, kPortrait);
    m_portrait->clearType();
    Place::picture(*this, numbered(Config::UI_BG_ROLETYPE_, m_hero->getType()), kJob, kJobScale);

    if (isPicker()) {
        m_share = expShare(*m_hero);
        m_bar = addBar("ui_bg_bar_2_0000", "ui_bg_bar_2_0001", m_share);
        maxLvUpdate();
        // Only the picker form listens; the other forms are rebuilt with the list.
        m_listeners.add(MainEvent::BAG_USEITEM_SELF_UPDATE, { this, &ItemRoleList::BAG_USEITEM_SELF_UPDATE });
    } else if (m_hero->tag == kMissing) {
        addFragments();
    } else {
        addPower();
    }
    updateViewState();
    // The starting point for lvUpUpdate, which shows marks only for levels gained after this.
    m_level = m_hero->lv;
    on(TouchEvent::kType, this, &ItemRoleList::this_Touch);
}

void ItemRoleList::clear()
{
    // The hold calls back into this cell, so it has to stop before the members are dropped.
    faseExpEnd();
    m_listeners.clear();
    ItemBase::clear();
    m_hero = nullptr;
    m_portrait = nullptr;
    m_bar = nullptr;
    m_overlay = nullptr;
}

void ItemRoleList::addPower()
{
    Place::stretched(*this, Config::UI_BG_HALF, kPowerStrip);
    Place::label(
        *this, msg(kPowerText, { m_hero->power() }), kPower, { .size = 20, .color = Config::COLOR_GOLD });
}

void ItemRoleList::addFragments()
{
    m_portrait->showStar(false);
    const int held = fragmentsHeld(), need = m_hero->getAvatarFragmentMax(true);
    // 30 of 50 fragments give 0.6; a need below 1 is raised to 1 so that the division stays valid.
    addBar("ui_bg_bar_0000", "ui_bg_bar_0002", std::max(held, 0) / std::max<double>(need, 1));
    Place::label(*this, std::to_string(held) + "/" + std::to_string(need), kBar,
        { .size = 15, .align = "center", .isBold = true, .isOutlined = true });
    Tools::setGrayFilter(*m_portrait, kMissingShade, kMissingShade, kMissingShade);
    if (isRecruitable())
        maxFramentMask();
}

Ref<C_Bar> ItemRoleList::addBar(const String& back, const String& fill, double share)
{
    const Rect slices { kBarEnd, kBarEnd, kBar.width, 0 };
    const auto bar = make<C_Bar>(back, fill, slices, slices);
    bar->setPosition(kBar.x, kBar.y);
    bar->setTouchable(false);
    addChild(bar);
    bar->percent(share);
    return bar;
}

Ref<Container> ItemRoleList::addOverlay(int message)
{
    const auto overlay = Place::group(*this);
    Place::plate(*overlay, "ui_bg_0011", kCell)->setAlpha(kOverlayAlpha);
    Place::label(*overlay, msg(message), kCell,
        { .size = 30, .color = Config::COLOR_YELLOW, .align = "center", .isBold = true, .isOutlined = true });
    return overlay;
}

// The overlay covers the whole cell, so it must let touches through for the tap that recruits.
void ItemRoleList::maxFramentMask() { addOverlay(kRecruitableText)->setTouchable(false); }

void ItemRoleList::maxLvUpdate()
{
    // An existing overlay means the hero was already marked as full; without this test later
    // updates would stack another one on top.
    if (m_overlay || !isFullyGrown(*m_hero))
        return;
    m_bar->setSkin("ui_bg_bar_2_0002");
    m_overlay = addOverlay(kTopLevelText);
}

void ItemRoleList::lvUpUpdate()
{
    // Going from level 10 to 13 raises three marks. The caller must store the new level only after
    // this, or the difference would be zero.
    if (m_level <= 0 || m_hero->lv <= m_level)
        return;
    addLevelMarks(*this, m_hero->lv - m_level,
        { kPortrait.x + ItemCell::kSize / 2, kPortrait.y + ItemCell::kSize }, ItemCell::kSize);
    SoundManager::instance().playSound(Config::SOUND_ROLE_LEVELUP);
}

void ItemRoleList::updateViewState()
{
    const auto canTrain
        = [this] { return model<ModelRole>().checkSkillTag(m_hero->id) || m_hero->getRankUpIsOk(); };
    const auto canGrow = [this] {
        const int need = m_hero->getAvatarFragmentMax();
        return (need != -1 && fragmentsHeld() >= need)
            || std::ranges::any_of(
                m_hero->getEquips(), [](const auto& slot) { return slot->state == EquipData::kCanBeMade; });
    };
    // A locked hero gets the dot when it can be recruited. An owned one gets it for a possible
    // star, a piece of equipment that can be made, a skill or a rank; the picker form never gets
    // it.
    if (m_hero->tag == kMissing ? isRecruitable() : m_hero->tag == kOwn && (canGrow() || canTrain()))
        Tools::setTag(this, false, kDot.x, kDot.y);
}

// Taps

void ItemRoleList::this_Touch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this);
    if (!touch || touch->phase == TouchPhase::Hover)
        return;
    // A press that turns into scrolling must neither count as a tap nor go on feeding.
    if (touch->isBrokenOff || ScrollContainer::isScrollingAround(*this)) {
        faseExpEnd();
        return;
    }
    const Ref<Node> self(this); // The list may close.
    const bool isInside = kCell.contains(touch->position(*this));
    if (isPicker())
        pickerTouched(*touch, isInside);
    else if (touch->phase == TouchPhase::Ended && isInside)
        tapped();
}

void ItemRoleList::tapped()
{
    SoundManager::instance().clickSound();
    if (m_hero->tag == kOwn) {
        model<ModelRole>().select = m_hero;
        showPanel("PanelRoleInfo");
    } else if (m_hero->tag == kMissing && isRecruitable()) {
        offerRecruiting();
    } else if (m_hero->tag == kMissing) {
        showSources();
    }
}

void ItemRoleList::offerRecruiting()
{
    const int price = m_hero->getUpPrice(true);
    // Price and id are copied because the answer may come after this cell is gone. The gold is
    // checked at that moment, not when the question is shown.
    const auto recruit = [price, id = m_hero->id] {
        if (userModel().checkCurrency(price, "gold"))
            announce(MainEvent::ROLE_UNLOCKAVATAR, Value::record({ { "aid", id } }));
    };
    Tutorial::advanceAny();
    showQuestion(msg(kPriceText, { price }), recruit);
}

void ItemRoleList::showSources()
{
    ModelBag& bag = model<ModelBag>();
    // Hero, fragment and item are put into the models before the panel opens, since it receives
    // none of them as arguments.
    model<ModelRole>().select = m_hero;
    bag.framentId = fragmentOf(*m_hero);
    bag.select = userModel().getItem(bag.framentId);
    ViewManager::instance().showPanel("PanelEquipDetail", { .isIgore = String(PanelBase::PANEL_THREE) });
}

// Feeding

void ItemRoleList::pickerTouched(const Touch& touch, bool isInside)
{
    if (touch.phase == TouchPhase::Began) {
        faseExpEnd();
        // A hero at the top level has an overlay and takes no new press.
        m_isPressed = !m_overlay;
        if (m_isPressed)
            m_hold.start({ this, &ItemRoleList::useExp }, { this, &ItemRoleList::fastUseExp });
    } else if (touch.phase == TouchPhase::Ended) {
        const bool isTap = m_isPressed && isInside;
        // This has to be read before faseExpEnd stops the hold. A short tap feeds once on release,
        // while a hold that has repeated already did its feeding and must not add one more.
        const bool hasRepeated = m_hold.isRepeating();
        faseExpEnd();
        if (isTap)
            SoundManager::instance().clickSound();
        if (isTap && !hasRepeated)
            useExp();
    } else if (!isInside && !m_hold.isRepeating()) {
        // Leaving the cell cancels a hold that has not begun to repeat; one that is repeating goes
        // on until release. m_isPressed stays set, so coming back and releasing inside still
        // counts as a tap.
        m_hold.stop();
    }
}

void ItemRoleList::fastUseExp()
{
    // The counter is created here rather than at the press, so a single tap shows none.
    m_counter = Place::label(*this, "", kCounter,
        { .color = Config::COLOR_YELLOW, .align = "right", .isBold = true, .isOutlined = true });
}

void ItemRoleList::useExp()
{
    const ModelBag& bag = model<ModelBag>();
    // Feeding needs a selected item and more of it than batchSize: with a batchSize of 5, 6 held
    // items allow another use and 5 do not.
    if (!bag.select || userModel().getItemCountById(bag.select->id) <= bag.batchSize) {
        m_hold.stop();
        toast(kUsedUpText);
        announce(MainEvent::BAG_CLOSE_BAGINFO);
        return;
    }
    // The overlay blocks only new presses. A hold that is already running ends here once the hero
    // is at the cap and its experience has passed what the level needs.
    if (m_hero->lv >= m_hero->getLvMax() && m_hero->exp > m_hero->getExpMax()) {
        faseExpEnd();
        return;
    }
    if (m_counter)
        m_counter->setText("x" + std::to_string(++m_heldUses));
    // Nothing on the cell changes yet; bar and level follow when BAG_USEITEM_SELF_UPDATE arrives.
    announce(MainEvent::BAG_USEITEM_SELF,
        Value::record({ { "type", kPicker }, { "cid", bag.select->id }, { "num", 1 }, { "aid", m_hero->id },
            { "avatar", Value::owning(m_hero) } }));
}

// Brings all state of a press back to rest. It is also called when no press is running, for
// example at the start of each new one, so that the count begins at zero.
void ItemRoleList::faseExpEnd()
{
    m_hold.stop();
    m_isPressed = false;
    m_heldUses = 0;
    Tools::clearDisplayObject(std::exchange(m_counter, nullptr));
}

void ItemRoleList::BAG_USEITEM_SELF_UPDATE(const Value& data)
{
    const auto hero = data[0].as<AvatarData>();
    // Every picker cell hears this event, so updates for other heroes are dropped.
    if (!hero || hero->id != m_hero->id)
        return;
    m_hero = Ref<AvatarData>(hero);
    const int laps = data[2].toInt();
    const double before = std::exchange(m_share, expShare(*hero));
    // Each level gained is a full lap of the bar: two levels and a new share of 0.3 pass 2.3 to
    // it. Without a level or a changed share the bar is left alone.
    if (laps > 0 || m_share != before)
        m_bar->update(laps + m_share);
    m_portrait->setLevel(hero->lv);
    maxLvUpdate();
    lvUpUpdate();
    m_level = hero->lv;
}
