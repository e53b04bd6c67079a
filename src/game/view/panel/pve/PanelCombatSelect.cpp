/*
 * Lists a chapter's stages as icons, keeps the card of the selected one under them and slides to
 * another on request. init picks one of three beginnings, depending on whether a battle has just
 * ended and on which kind of stage. ShowCombatArr fills m_showCombatArr with the listed stages,
 * and m_CombatData and m_icons with those that have an icon, so a slot means the same stage in all
 * three. Later changes of the selection go through slideTo, which sets m_isMoved until slideEnded
 * clears it; swipes are ignored meanwhile. The selection itself lives in ModelPVE and must be set
 * before a new card is added.
 */
#include "game/view/panel/pve/PanelCombatSelect.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ItemCombatSelect.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/PanelCombatInfo.h"
#include "game/view/panel/pve/StageParts.h"
#include "game/view/panel/pve/StarChest.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "platform/display/Image.h"

using namespace StageParts;

namespace {

constexpr int kNotOpenText = 20879, kFirstChapterText = 20880, kLastChapterText = 20881;
constexpr int kNoFurtherText = 20888, kNeedsLevelText = 30287;
constexpr int kChestFunction = 109;
// Slots in view. ICON_ARR has one place more, used only while a passed small stage is still shown.
constexpr int kSlots = 5;

constexpr Point kChest { 40, -6 }, kEliteMark { 140, 16 };
constexpr Rect kNumber { 200, 10, 110, 46 }, kTitle { 322, 10, 210, 46 };
constexpr int kNumberSize = 26, kTitleSize = 30;
constexpr double kIconY = 72, kCardY = 236;
constexpr Point kIconMiddle { 52, 53 };

constexpr double kSlideSeconds = 0.5, kGapSeconds = 0.3;
// All three count from the start of func1, not from each other. They must stay in this order,
// since closeGap expects the icon to be gone.
constexpr double kBlowSeconds = 0.5, kGoneSeconds = 0.8, kMoveOnSeconds = 1.5;
constexpr const char* kEasing = "easeInOutBack";

}

PanelCombatSelect::PanelCombatSelect()
    : m_pve(model<ModelPVE>())
{
}

PanelCombatSelect::~PanelCombatSelect() = default;

void PanelCombatSelect::init()
{
    // A shop shown in between cancels the animation of the battle's result.
    if (std::exchange(model<ModelRandomShop>().isShowRandomShop, false))
        m_pve.m_isPlayMc = m_pve.m_isMoved = false;
    addFrame();
    // The exchange comes first, so the mark of a finished battle is used up even if nothing is to
    // be played.
    if (!std::exchange(m_pve.m_backFromBattle, false) || !m_pve.m_isPlayMc)
        func();
    else if (ModelPVE::isCombat_B(m_pve.m_preSelect["id"].toText()))
        func2();
    else
        func1();
    m_pve.m_playStarMc = isCelebrating(); // Nothing else would end it.
    releaseGuide();
    fullStarSpr();

    // Bound last, so that no request reaches a half-built strip.
    m_listeners.add(
        MainEvent::PVE_SCROLL_CHANGE_COMBAT, { this, &PanelCombatSelect::onPVE_SCROLL_CHANGE_COMBAT });
    m_listeners.add(
        MainEvent::PVE_SCROLL_COMBATINFO_SPR, { this, &PanelCombatSelect::onPVE_SCROLL_COMBATINFO_SPR });
    m_listeners.add(MainEvent::PVE_GET_GIFT_STATUS, { this, &PanelCombatSelect::onGiftStatus });
}

void PanelCombatSelect::clear()
{
    m_listeners.clear();
    // Taken before the flags change, because a tutorial step has to be released only if it was
    // waiting for this panel's movement.
    const bool wasAnimating = m_pve.isAnimating();
    // Asks the icons, so it has to come before m_icons is emptied.
    if (isCelebrating()) {
        m_pve.m_playStarMc = false;
        m_pve.select.set(ModelPVE::kNewStars, 1); // If the way back leads here.
    }
    m_pve.m_isMoved = false;
    if (wasAnimating)
        releaseGuide();
    m_pve.currentItem = {};
    removeTweensOf(*this);
    m_icons.clear();
    PanelBase::clear();
}

// Building

void PanelCombatSelect::addFrame()
{
    const bool isElite = m_pve.type == ModelPVE::ADVANCED;
    if (isElite)
        Place::effectFrom(*this, Config::EFFECT_PVE_ADVANCED_SELECT1);
    addChild(Tools::getImage(Config::UI_BG_PVE_TOP));
    if (isElite) {
        Place::effectFrom(*this, Config::EFFECT_PVE_ADVANCED_SELECT2);
        addChild(Tools::getImage(Config::UI_BG_PVE_MARK, kEliteMark.x, kEliteMark.y));
    }
    m_number = Place::label(*this, "", kNumber, { .size = kNumberSize, .color = kCream, .align = "right" });
    m_title = Place::label(*this, "", kTitle, { .size = kTitleSize });
    m_title->setFontBold(true);
    showTitle();
    m_cardLayer = make<Container>();
    m_iconLayer = make<Container>();
    // The icons lie above the cards, and so does the effect that func1 puts into their layer.
    addChild(m_cardLayer);
    addChild(m_iconLayer);
}

void PanelCombatSelect::showTitle()
{
    const String words = m_pve.m_selectBattle["name"].toText();
    // The part before the first blank is the number and the second word the title: "12 Old
    // Harbour" gives "12" and "Old". A name without a blank goes wholly into the number and leaves
    // the title empty.
    const size_t blank = words.find(' ');
    const String rest = blank == String::npos ? String() : words.substr(blank + 1);
    m_number->setText(words.substr(0, blank));
    m_title->setText(rest.substr(0, rest.find(' ')));
}

void PanelCombatSelect::fullStarSpr()
{
    // The old chest goes first, as this also runs on a change of chapter. m_chest stays null when
    // the configured value is 0.
    Tools::clearDisplayObject(std::exchange(m_chest, nullptr));
    if (systemConstant("unlock")[kChestFunction][0] == 0)
        return;
    m_chest = make<StarChest>();
    m_chest->setPosition(kChest.x, kChest.y);
    addChild(m_chest);
}

// Small stages are listed until they are passed, and only in the normal campaign.
void PanelCombatSelect::ShowCombatArr(const String& leavingId)
{
    m_iconLayer->removeChildren(Disposal::Dispose);
    m_icons.clear();
    m_pve.m_showCombatArr = Value::list();
    m_pve.m_CombatData = Value::list();
    // A chapter beyond the player's own stays empty, and showFirstCard then adds no card.
    if (ModelPVE::battleId2Int(m_pve.battleId) > m_pve.getUserBattleId(m_pve.type)["battle_Index"].toInt())
        return;
    const size_t slots = leavingId.empty() ? kSlots : ICON_ARR.size();
    for (const Value& entry : m_pve.m_selectBattle["combat"].items()) {
        const String id = entry.toText();
        const bool isAhead = m_pve.type == ModelPVE::NORMAL && !m_pve.checkCombatIdIsPass(id, m_pve.type);
        if (!ModelPVE::isCombat_B(id) && !isAhead && id != leavingId)
            continue;
        m_pve.m_showCombatArr.push(id);
        // Listed without an icon: of seven stages that qualify, m_showCombatArr gets seven, but
        // m_CombatData and m_icons only five.
        if (m_icons.size() == slots)
            continue;
        m_pve.m_CombatData.push(id);
        const auto icon = make<ItemCombatSelect>();
        // The number of icons so far is the next free slot, so this must come before push_back.
        icon->setPosition(ICON_ARR[m_icons.size()], kIconY);
        m_iconLayer->addChild(icon);
        icon->setData(m_pve.getCombatInfoByID(id, m_pve.type));
        m_icons.push_back(icon);
    }
    if (m_icons.size() < kSlots)
        Tools::debug({ "too few stages in chapter", m_pve.battleId });
}

bool PanelCombatSelect::isCelebrating() const
{
    return std::ranges::any_of(m_icons, [](const auto& icon) { return icon->isCelebrating(); });
}

// The three ways to begin

void PanelCombatSelect::func()
{
    ShowCombatArr();
    // A small stage that has been passed leaves its slot to the next one.
    if (const int slot = m_pve.m_CombatData.indexOf(m_pve.select["id"]); slot >= 0)
        m_pve.m_combat_selectIndex = slot;
    else if (m_pve.pveFrom == ModelPVE::FROM_DROP)
        Tools::debug({ "no icon for stage", m_pve.select["id"] });
    // If the stage was not found, the old index stays and selectSlot brings it into range.
    showFirstCard();
}

void PanelCombatSelect::func2()
{
    ShowCombatArr();
    showFirstCard();
    // The drops of this card stay untouchable until a swipe is handled or another card takes its
    // place.
    if (m_card)
        m_card->setGetSpriteTouchable(false);
}

void PanelCombatSelect::func1()
{
    const String fought = m_pve.m_preSelect["id"].toText();
    ShowCombatArr(fought);
    showFirstCard();
    const int slot = m_pve.m_CombatData.indexOf(fought);
    // The stage has no icon in this chapter, so there is nothing to remove and the panel stays as
    // func left it would.
    if (slot < 0)
        return;
    // Held from here until slideEnded, so no swipe can change the slots that the delayed calls
    // rely on.
    m_pve.m_isMoved = true;
    m_card->setGetSpriteTouchable(false);
    // For slot 1 this is 147 + 52 = 199 across and 72 + 53 = 125 down.
    const Point middle { ICON_ARR[static_cast<size_t>(slot)] + kIconMiddle.x, kIconY + kIconMiddle.y };
    delayedCall(kBlowSeconds,
        [this, middle] { Place::effect(*m_iconLayer, Config::EFFECT_PVE_BLOW, middle); }, { .owner = this });
    delayedCall(kGoneSeconds, [this, slot] { removeIcon(slot); }, { .owner = this });
    delayedCall(kMoveOnSeconds, [this] { closeGap(); }, { .owner = this });
}

void PanelCombatSelect::removeIcon(int slot)
{
    // The same slot goes from the icons and both lists, or later slots would name different
    // stages. The other icons keep their places until closeGap.
    Tools::clearDisplayObject(m_icons[static_cast<size_t>(slot)]);
    m_icons.erase(m_icons.begin() + slot);
    m_pve.m_showCombatArr.erase(slot);
    m_pve.m_CombatData.erase(slot);
}

void PanelCombatSelect::closeGap()
{
    // Looked up after the removal, when the slots are final. Without a frontier the index stays
    // and now means the stage that stood one slot further right, so the card still changes.
    const int frontier = frontierSlot();
    m_pve.m_change_type = false;
    slideTo(frontier >= 0 ? frontier : m_pve.m_combat_selectIndex);
    for (size_t slot = 0; slot < m_icons.size(); ++slot)
        Tween::to(*m_icons[slot], kGapSeconds, { { "x", ICON_ARR[slot] } }, { .easing = kEasing });
}

// Cards

int PanelCombatSelect::frontierSlot() const
{
    const bool isFromMap = m_pve.pveFrom == ModelPVE::FROM_PVE || m_pve.pveFrom == ModelPVE::FROM_TASK;
    if (!isFromMap || !m_pve.isCombatFirst)
        return -1;
    return m_pve.m_CombatData.indexOf(m_pve.getUserBattleId(m_pve.type)["combat_ID"]);
}

void PanelCombatSelect::selectSlot(int slot)
{
    // Slot 4 in a strip of three icons becomes 2.
    m_pve.m_combat_selectIndex = std::max(0, std::min(slot, m_pve.m_CombatData.size() - 1));
    m_pve.combatId = m_pve.m_showCombatArr[m_pve.m_combat_selectIndex].toText();
}

Ref<PanelCombatInfo> PanelCombatSelect::addCard()
{
    const auto card = make<PanelCombatInfo>();
    card->setY(kCardY);
    m_cardLayer->addChild(card);
    return card;
}

void PanelCombatSelect::showFirstCard()
{
    if (m_icons.empty())
        return;
    // The card reads the model when it is added, so the slot is chosen first. The avatar event
    // comes last, when the card is there.
    selectSlot(m_pve.m_combat_selectIndex);
    m_card = addCard();
    announce(MainEvent::PVE_SHOW_AVATAR, Value::record());
}

void PanelCombatSelect::slideTo(int slot)
{
    // A second slide would overwrite m_leavingCard while the first card is still on its way out.
    if (!m_card || m_leavingCard) {
        Tools::debug({ "no card in place to slide" });
        return;
    }
    // Compared with the old index, so this must precede selectSlot. Across chapters the slot
    // decides alone: slot 0 is entered going forward, the last one going back.
    const bool isForward = m_pve.m_change_type ? slot == 0 : slot >= m_pve.m_combat_selectIndex;
    selectSlot(slot);
    m_pve.m_isMoved = true;
    m_leavingCard = std::exchange(m_card, addCard());
    m_leavingCard->setTouchable(false);
    const double home = m_leavingCard->x(), width = PanelCombatInfo::panelWidth;
    // With home at 0 the new card starts at 630 going forward and at -630 going back, and the old
    // one leaves to the other side.
    m_card->setX(isForward ? width : home - width);
    Tween::to(*m_card, kSlideSeconds, { { "x", home } }, { .easing = kEasing });
    Tween::to(*m_leavingCard, kSlideSeconds, { { "x", isForward ? -width : width } },
        { .easing = kEasing, .onComplete = { this, &PanelCombatSelect::slideEnded } });
}

void PanelCombatSelect::slideEnded()
{
    // The flags go first, because releaseGuide does nothing while the model counts as animating.
    m_pve.m_isMoved = m_pve.m_playStarMc = false;
    releaseGuide();
    Tools::clearDisplayObject(std::exchange(m_leavingCard, nullptr));
    announce(MainEvent::PVE_SHOW_AVATAR, Value::record());
}

// A tutorial step waits for the strip only as long as that moves.
void PanelCombatSelect::releaseGuide()
{
    if (!m_pve.isAnimating() && _guideModel->isGuide())
        _guideModel->noWait();
}

// Moving the selection

void PanelCombatSelect::onPVE_SCROLL_COMBATINFO_SPR(const Value& data)
{
    slideTo(data["selectIndex"].toInt());
}

void PanelCombatSelect::onPVE_SCROLL_CHANGE_COMBAT(const Value& data)
{
    if (m_pve.m_isMoved)
        return;
    // A swipe to the left brings add = -1, so slot 2 leads to 3, and slot 4 to 5, which means the
    // next chapter.
    const int target = m_pve.m_combat_selectIndex - data["add"].toInt();
    m_pve.m_playStarMc = false;
    m_pve.m_change_type = target < 0 || target >= kSlots;
    if (target < 0)
        stepIntoPreviousChapter();
    else if (target >= kSlots)
        stepIntoNextChapter();
    else if (m_pve.checkCombatIsPassByCombatId(m_pve.m_showCombatArr[target].toText(), m_pve.type))
        slideTo(target);
    else
        toast(kNotOpenText);
    if (m_card)
        m_card->setGetSpriteTouchable(true); // It may stay after its stars.
    // If a slide has begun, the tutorial goes on waiting and slideEnded releases it.
    releaseGuide();
}

void PanelCombatSelect::stepIntoPreviousChapter()
{
    const String previous = ModelPVE::getPreBattleId(m_pve.battleId);
    if (m_pve.checkBattleIdIsFirst(m_pve.battleId))
        toast(kFirstChapterText);
    else if (m_pve.checkBattleCanChange(previous, m_pve.type))
        updateByScrollScreen(previous, kSlots - 1);
}

void PanelCombatSelect::stepIntoNextChapter()
{
    const String next = m_pve.getAfterBattleId(m_pve.battleId);
    if (m_pve.checkBattleIdIsEnd(m_pve.battleId))
        toast(kLastChapterText);
    else if (m_pve.checkBattleIdIsMax(m_pve.battleId))
        toast(m_pve.type == ModelPVE::NORMAL
                ? msg(kNeedsLevelText, { _gameModel->cfg_Battle[next]["unlock_lv"] })
                : msg(kNoFurtherText));
    else if (m_pve.checkBattleCanChange(next, m_pve.type))
        updateByScrollScreen(next, 0);
    else
        toast(m_pve.m_combat_selectIndex < m_pve.m_showCombatArr.size() - 1 ? kNotOpenText : kNoFurtherText);
}

void PanelCombatSelect::updateByScrollScreen(const String& battleId, int slot)
{
    // The title and the icons are built from these two fields, so both are set before anything is
    // redrawn. slideTo comes last because it needs the new lists.
    m_pve.m_selectBattle = m_pve.getBattleInfoByID(battleId, m_pve.type);
    m_pve.battleId = battleId;
    showTitle();
    fullStarSpr();
    ShowCombatArr();
    slideTo(slot);
}

void PanelCombatSelect::onGiftStatus(const Value&)
{
    if (m_chest)
        m_chest->changeGiftStatus();
}
