/*
 * Reveals a draw's reply card by card and credits each card as it is placed. justInit loads the
 * batch from ModelOpenAward, then either checkAward and showAward take turns until the cards run
 * out, or checkCycle shows a bonus and showRandomReward the card drawn beside it. A hero halts the
 * run: SHOW_AVATAR is announced, and OPENAWARD_SHOW_AVATAR_GOON resumes it. Both ways end in
 * addBtn, whose buttons draw again or confirm. Another draw comes back through
 * OPENAWARD_AGAIN_INITUI to justInit, in the same panel.
 */
#include "game/view/panel/openaward/panelGetReward.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipConfig.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/manager/TimeManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_DisplayAndParticle.h"
#include "game/view/control/C_IconText.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemCell.h"
#include "game/view/control/ItemReward.h"
#include "game/view/control/PanelTopIcon.h"
#include "game/view/control/Place.h"
#include "game/view/control/Shrink.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/openaward/ItemOpenAward.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "platform/app/Random.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Tween.h"

namespace {

const bool isRegistered = registerPanel<panelGetReward>("panelGetReward");

constexpr std::string_view kTick = "wager_timetick";
constexpr int kDrawnText = 20893, kAgainOneText = 21534, kAgainTenText = 21533, kConfirmText = 20045;
constexpr int kFreeText = 20032;
constexpr int kHeroNotice = 2;

constexpr double kVeilAlpha = 0.6, kBarY = 10;
constexpr int kColumns = 5;
constexpr Point kCellGap { 12, 50 }, kGridShift { 46, 50 };
constexpr double kNameReach = 8, kRowHeight = 150, kFlashRise = 10, kLightRise = 30, kHeroLightShift = 5;
// Of a cycle, from the middle of the screen down.
constexpr double kBonusY = -200, kTitleY = -65, kDrawnY = 85, kDrawnFlashY = 100, kNameY = 130;
constexpr double kButtonWidth = 125, kButtonHeight = 60, kButtonInset = 50;
constexpr double kSingleDrop = 130, kCycleBottom = 215, kPlateDrop = 33;

constexpr double kItemSeconds = 0.15, kHeroSeconds = 0.3, kPopSeconds = 0.1, kFlyerSeconds = 3;
constexpr double kPopFrom = 1.5, kPopVia = 0.8;

const char* lightOf(const String& id, const Value& payType)
{
    // Picks the light by quality: 7 gets EFFECT_ITEM7, 12 gets EFFECT_ITEM11. 4 gets EFFECT_ITEM4,
    // but none in a draw paid with coins. Null stands for no light, which showLight accepts.
    const int quality = make<EquipData>(id, 1)->effQuality();
    if (quality >= 10 && quality <= 14)
        return Config::EFFECT_ITEM11;
    if (quality >= 6 && quality <= 9)
        return Config::EFFECT_ITEM7;
    return quality >= 3 && quality <= 5 && payType != "coin" ? Config::EFFECT_ITEM4 : nullptr;
}

// Tells the town of a hero, and readies the hero's show.
Drawn receive(const Drawn& drawn)
{
    ModelOpenAward& summoning = model<ModelOpenAward>();
    // Has to come before update_data credits the card, or a new hero would count as owned.
    const Drawn card = drawn.asReceived();
    // The id changes just when an owned hero turns into fragments. For other cards the flag
    // becomes false.
    summoning.isHas = card.id != drawn.id;
    if (drawn.isHero()) {
        BarrageManager::instance().checkNoticeBarrage(
            kHeroNotice, Value::record({ { "id", drawn.id }, { "count", drawn.num } }));
        // The hero's own id, not that of the fragments, since the show presents the hero in both
        // cases.
        summoning.currentAvatar = drawn.id;
    }
    return card;
}

int sum(int held, int more)
{
    // Adds in 64 bits, so the sum can't overflow before it is clamped: 2147483647 and 10 stay
    // 2147483647, 5 and -9 give 0.
    return static_cast<int>(std::clamp<int64_t>(int64_t { held } + more, 0, std::numeric_limits<int>::max()));
}

}

panelGetReward::panelGetReward() = default;
panelGetReward::~panelGetReward() = default;

void panelGetReward::init()
{
    initPop({ .w = _gameModel->stageWidth, .h = _gameModel->stageHeight, .bgType = -1 });
    _close->setVisible(false); // Hidden, not left out: a pop-up without one closes at a tap beside it.
    // Brought back after another screen had taken its place: the draw has been shown and credited.
    if (!model<ModelOpenAward>().myAward) {
        closePanel(className());
        return;
    }
    // The order matters: justInit may touch m_bar, which addBackdrop makes, and showEquipEffect
    // needs both m_flyers and the m_kind that justInit sets.
    addBackdrop();
    m_listeners.add(
        MainEvent::OPENAWARD_SHOW_AVATAR_GOON, { this, &panelGetReward::OPENAWARD_SHOW_AVATAR_GOON });
    m_listeners.add(MainEvent::OPENAWARD_AGAIN_INITUI, { this, &panelGetReward::justInit });
    TimeManager::instance().registerTick(kTick, { this, &panelGetReward::timeBegin });
    justInit();
    showEquipEffect();
}

void panelGetReward::clear()
{
    m_listeners.clear();
    TimeManager::instance().unregister(kTick);
    PanelBase::clear();
    // addBtn settles too, but a panel closed before the last card doesn't get that far.
    if (const auto summoning = findModel<ModelOpenAward>())
        summoning->settle();
}

Value panelGetReward::kindRow() const { return _gameModel->cfg_WagerNormal[m_kind]; }

int panelGetReward::checkIsFree(const String& kind) { return ModelOpenAward::checkIsFree(kind); }

void panelGetReward::setTopiconTouch(bool isTouchable) { m_bar->setTouchable(isTouchable); }

// Backdrop

void panelGetReward::addBackdrop()
{
    Place::stretched(*this, Config::UI_BM_CHESSBG, { 0, 0, width(), height() });
    addChild(make<Quad>(width(), height(), 0, kVeilAlpha));
    m_bar = make<PanelTopIcon>(PanelTopIcon::TOPICON_GOLD_COIN_WAGER);
    m_bar->setY(kBarY);
    addChild(m_bar);
    const auto sky = Place::group(*this);
    sky->setTouchable(false);
    Place::effectFrom(*sky, Config::EFFECT_WAGER_RAIN);
    m_flyers = make<C_DisplayAndParticle>();
    m_flyers->setTouchable(false);
    addChild(m_flyers);
}

// Something that could be drawn drifts across the sky.
void panelGetReward::showEquipEffect()
{
    // Books the next flight before anything can return, so an empty pool or a missing icon skips
    // one flight and doesn't end the series. Owned by m_flyers, the series stops with them.
    delayedCall(
        kFlyerSeconds, { m_flyers.get(), [this] { showEquipEffect(); } }, { .owner = m_flyers.get() });
    const Value pool = kindRow()["show_pool"];
    if (!pool.isList() || pool.isEmpty())
        return;
    const String id = pool[numberToInt(randomUnit() * pool.size())].toText();
    const auto offStage = make<Container>(); // Stars end when they leave the stage, so they begin in flight.
    const Ref<Node> icon = Tools::getIcon(*offStage, id, 1, false, false, true);
    if (!icon)
        return;
    // A fresh number for each flight keeps those still under way apart.
    const String flight = std::to_string(++m_flights);
    const bool isSecondKind = m_kind == "w2";
    m_flyers->add(flight, isSecondKind ? "wager_show2" : "wager_show1", icon,
        isSecondKind ? "wager_show4" : "wager_show3");

    const double scale = 0.3 + randomUnit() * 0.3, along = randomUnit() * 300;
    // Half of the flights start above the top edge, at x 500 to 800, the others at x 700 and y 0
    // to 300. They end left of the screen at a height from 600 to 100 below its bottom.
    const Point from = randomUnit() < 0.5 ? Point { 500 + along, -100 } : Point { 700, along };
    const Point to { -100, 600 + randomUnit() * (height() - 500) };
    constexpr bool kIsRemoved = true, kIsGray = true;
    m_flyers->effect(flight, scale, 1, 15 - 15 * scale, from, to, kIsRemoved, kIsGray);
}

// The cards

void panelGetReward::justInit(const Value&)
{
    const Value reply = model<ModelOpenAward>().myAward, data = reply["data"];
    m_kind = reply["params"]["wager_id"].toText();
    m_times = reply["params"]["times"].toInt();
    m_delta = data["syn_data"];
    // Kept for again_touch, which compares it with the bonus of that later moment.
    m_bonus = ModelOpenAward::cycleBonus(m_kind);
    _rewardId = _rewardArr = drawnOf(data["reward"]);
    // Judged by what the user owned before the batch. showAward goes through _rewardId instead and
    // asks again for each card, so a hero drawn twice becomes fragments the second time.
    for (Drawn& drawn : _rewardArr)
        drawn = drawn.asReceived();
    _buyArr = drawnOf(data["wager_cycle_reward"]);
    _index = 0;
    _yy = height() / 2;
    _isAvatar = false;

    // Clears away the previous batch. Its price and label are let go as well, so that timeBegin
    // leaves them alone until addPrice has made new ones.
    Tools::clearDisplayObject(m_cards);
    m_price = nullptr;
    m_free = nullptr;
    m_cards = Place::group(*this);
    if (_buyArr.empty())
        checkAward();
    else
        checkCycle();
}

void panelGetReward::later(double seconds, Callback<void()> step)
{
    // m_cards is replaced with each batch, so a step belongs to the batch that booked it.
    delayedCall(seconds, std::move(step), { .owner = m_cards.get() });
}

void panelGetReward::checkAward()
{
    // An empty batch is over at once and goes straight to the buttons. Until the end the top bar
    // takes no touches.
    const bool isOver = _index == std::ssize(_rewardId);
    setTopiconTouch(isOver);
    if (isOver) {
        addBtn();
        return;
    }
    showAward(_rewardId[static_cast<size_t>(_index)]);
    SoundManager::instance().playSound("getcad1");
}

void panelGetReward::showAward(const Drawn& drawn)
{
    const Drawn card = receive(drawn);
    const auto cell = addCell(card);
    // Reads _index, so it has to come before the increment below.
    const Point place = nextPlace(*cell);
    cell->setPosition(place.x, place.y);
    addFlash({ place.x, place.y - kFlashRise });

    if (drawn.isHero()) {
        showLight(Config::EFFECT_ITEM11, { place.x - kHeroLightShift, place.y - kLightRise });
        // Doesn't call checkAward: the next card waits for the hero's show to end. _isAvatar is
        // set before the announcement, so that even an immediate answer finds it.
        later(kHeroSeconds, [this, cell] {
            cell->setVisible(true);
            _isAvatar = true;
            announce(MainEvent::SHOW_AVATAR);
        });
    } else {
        // Runs when the pop has ended; the light goes on and the next card follows.
        const auto next = [this, place, light = lightOf(card.id, kindRow()["pay_type"])] {
            showLight(light, { place.x, place.y - kLightRise });
            checkAward();
        };
        later(kItemSeconds, [this, cell, next] { pop(*cell, { this, next }); });
    }
    // The cell's pivot is its middle, so this lies half a cell below its lower edge: a cell 100
    // high at y 300 ends at 350 and gives 400.
    _yy = place.y + cell->height();
    ++_index;
    // Credits the card now, without waiting for its animation or for the hero's show.
    update_data(card);
}

Point panelGetReward::nextPlace(const Node& cell) const
{
    const int count = static_cast<int>(_rewardId.size());
    // Ten cards make 5 columns and 2 rows. These numbers place the grid; the cards themselves fill
    // rows of five, so index 7 lands in row 1, column 2, both counted from 0.
    const int columns = (count + 1) / 2, rows = (count + kColumns - 1) / kColumns;
    const Point step { ItemCell::kSize + kCellGap.x, cell.height() + kCellGap.y };
    // A row of five that is reckoned as three still ends on the stage.
    const double lastLeft = width() - ItemCell::kSize / 2 - (std::min(count, kColumns) - 1) * step.x;
    const double left = std::min((width() - columns * step.x) / 2 + kGridShift.x, lastLeft);
    return { left + _index % kColumns * step.x,
        (height() - rows * kRowHeight) / 2 + kGridShift.y + _index / kColumns * step.y };
}

void panelGetReward::showLight(const char* effect, Point place)
{
    // Moved to the bottom of m_cards, so that the light shines from behind the cells.
    if (const Ref<Node> light = effect ? Place::effect(*m_cards, effect, place) : nullptr)
        m_cards->setChildIndex(*light, 0);
}

void panelGetReward::checkCycle()
{
    // The bonus goes through receive like any card, so an owned hero is credited as fragments and
    // still gets the show.
    const Drawn bonus = _buyArr.front(), card = receive(bonus);
    const auto cell = addCell(card);
    cell->setPosition(width() / 2, height() / 2 + kBonusY);
    addFlash({ cell->x(), cell->y() });
    // The bonus pops in either case. After a hero, the card beside it waits for
    // OPENAWARD_SHOW_AVATAR_GOON.
    later(kHeroSeconds, [this, cell, isHero = bonus.isHero()] {
        if (!isHero)
            showRandomReward();
        pop(*cell);
    });
    update_data(card);
    // Set before the announcement, as in showAward. The model has been readied by receive above.
    _isAvatar = bonus.isHero();
    if (_isAvatar)
        announce(MainEvent::SHOW_AVATAR);
}

// What a cycle's draw has brought beside its bonus.
void panelGetReward::showRandomReward()
{
    if (_rewardArr.empty()) {
        addBtn();
        return;
    }
    // Taken from _rewardArr, where an owned hero is already fragments. receive isn't called, so
    // this card starts no show.
    const Drawn card = _rewardArr.front();
    const Point middle { width() / 2, height() / 2 };
    SoundManager::instance().playSound("getcad1");
    Place::label(*m_cards, msg(kDrawnText), { 0, middle.y + kTitleY, width(), 40 },
        { .size = 30, .align = "center", .isOutlined = true });
    const auto caption = Place::label(*m_cards, Tools::getName(card.id),
        { 0, middle.y + kNameY, width(), 30 }, { .size = 20, .align = "center", .isOutlined = true });
    caption->setVisible(false);

    const auto holder = Place::group(*m_cards, { middle.x, middle.y + kDrawnY });
    Tools::getIcon(*holder, card.id, card.num, false, true);
    // Puts the pivot in the middle of the icon, so that pop scales it about its centre.
    holder->setPivot(ItemCell::kSize / 2, ItemCell::kSize / 2);
    holder->setVisible(false);
    addFlash({ middle.x, middle.y + kDrawnFlashY });
    later(kHeroSeconds, [this, caption, holder] {
        caption->setVisible(true);
        pop(*holder, { this, &panelGetReward::addBtn });
    });
    update_data(card);
}

void panelGetReward::OPENAWARD_SHOW_AVATAR_GOON(const Value&)
{
    // Takes the flag down as it reads it: a repeated announcement, or one this panel isn't waiting
    // for, doesn't move the cards on.
    if (!std::exchange(_isAvatar, false))
        return;
    if (_buyArr.empty())
        later(kHeroSeconds, { this, &panelGetReward::checkAward });
    else
        showRandomReward();
}

// Hidden, with its pivot in the middle.
Ref<ItemReward> panelGetReward::addCell(const Drawn& card)
{
    const auto cell = placeCell<ItemReward>(*m_cards,
        Value::record({ { "id", card.id }, { "count", card.num }, { "style", ItemReward::kNameBelow },
            { "index", Tools::getCostIndex(card.id) }, { "color", 0xFFFFFF } }));
    for (const Ref<Node>& part : cell->children())
        if (const auto caption = refCast<C_TextField>(part)) {
            caption->filterColor(); // It stands in the card's light.
            shrinkTo(*caption, ItemCell::kSize + kNameReach); // And beside its neighbours.
        }
    // Measured after the captions have been shrunk. The middle as pivot lets pop scale the cell in
    // place.
    cell->setPivot(cell->width() / 2, cell->height() / 2);
    cell->setVisible(false);
    return cell;
}

void panelGetReward::addFlash(Point place)
{
    // Handed the panel itself rather than m_cards, so the flash isn't part of the batch's group.
    EffectManager::instance().addEffectOne(Value::record(
        { { "id", "card" }, { "rid", "ui" }, { "par", this }, { "x", place.x }, { "y", place.y } }));
}

void panelGetReward::pop(Node& node, Callback<void()> then)
{
    node.setVisible(true);
    node.setScale(kPopFrom);
    // Shrinks from 1.5 to 0.8 and then swells to 1. The second tween is delayed by the length of
    // the first, so they don't overlap, and then is called after 0.2 s.
    Tween::to(node, kPopSeconds, { { "scaleX", kPopVia }, { "scaleY", kPopVia } });
    Tween::to(node, kPopSeconds, { { "scaleX", 1 }, { "scaleY", 1 } },
        { .delay = kPopSeconds, .onComplete = std::move(then) });
}

// The sums that the reply tells count over the client's own. Heroes join one by one, so that a second copy in
// the same batch finds the first.
void panelGetReward::update_data(const Drawn& card)
{
    ModelUser& user = userModel();
    const Value sums = Value::record();
    // The client's own reckoning, for replies that carry no totals. With 100 coins, a card of 50
    // and a reply that says 130, the user ends with 130.
    if (card.id == "coin")
        user.coin = sum(user.coin, card.num);
    else if (card.id == "gold")
        user.gold = sum(user.gold, card.num);
    else if (EquipData::getType(card.id) >= EquipConfig::EQUIP)
        user.setBagItem(card.id, sum(user.getItemCountById(card.id), card.num));
    else if (const Value hero = m_delta["avatars"][card.id]; hero.isRecord() && !user.avatars[card.id])
        sums.set("avatars", Value::record({ { card.id, hero } }));

    // A missing total reads as -1 and is left out; a total of 0 is valid and is taken over.
    for (const char* currency : { "coin", "gold" })
        if (m_delta[currency].toNumber(-1) >= 0)
            sums.set(currency, m_delta[currency]);
    if (const Value bag = m_delta["bag"])
        sums.set("bag", bag);
    user.setData(sums);
    announce(MainEvent::UPDATE_HEAD);
}

// The end

void panelGetReward::addBtn()
{
    model<ModelOpenAward>().settle();
    _guideModel->nextGuide();

    // Under the cards, with 130 more for a single one, but no lower than two button heights above
    // the bottom edge. A cycle's buttons have a fixed place: 861 on a height of 1136.
    const double belowCards = _yy + (_rewardArr.size() == 1 ? kSingleDrop : 0);
    const double y = _buyArr.empty() ? std::min(belowCards, height() - 2 * kButtonHeight)
                                     : height() - kButtonHeight - kCycleBottom;
    // Centres each button in its half, then moves it 50 towards the middle. On a width of 640 the
    // margin is 97.5, and the buttons begin at 147.5 and 367.5.
    const double margin = (width() / 2 - kButtonWidth) / 2;
    const Rect again { margin + kButtonInset, y, kButtonWidth, kButtonHeight };
    const Rect confirm { width() / 2 + margin - kButtonInset, y, kButtonWidth, kButtonHeight };
    const auto more = Place::button(*m_cards, msg(isSingle() ? kAgainOneText : kAgainTenText),
        C_Button::NORMAL2, again, { this, &panelGetReward::again_touch });
    more->setFontColor(0xFFFF00);
    const auto sure = Place::button(
        *m_cards, msg(kConfirmText), C_Button::NORMAL1, confirm, { this, &panelGetReward::sure_touch });
    for (const auto& button : { more, sure })
        button->rest(); // They come up where the heroes were tapped away.
    addPrice({ again.x + kButtonWidth / 2, y + kButtonHeight / 2 });
}

void panelGetReward::addPrice(Point buttonMiddle)
{
    const auto plate = Place::picture(*m_cards, Config::UI_BG_TEXT_2, buttonMiddle);
    // Placed again once the picture exists, because its height is needed to hang it below the
    // button.
    plate->setY(buttonMiddle.y + plate->height() / 2 + kPlateDrop);
    m_price = ItemOpenAward::addPrice(*m_cards, kindRow(), m_times);
    m_price->setPosition(plate->x() - m_price->width() / 2, plate->y() - m_price->height() / 2);
    // Lies over the same plate as the price; showPrice lets one of the two be seen, so both must
    // exist before it is called.
    m_free = Place::label(*m_cards, msg(kFreeText), plate->bounds(m_cards.get()), { .align = "center" });
    showPrice();
}

void panelGetReward::showPrice()
{
    // Ten draws and cycles are never shown as free, whatever checkIsFree says.
    const bool isFree = isSingle() && !_gameModel->cfg_WagerCycle[m_kind] && checkIsFree(m_kind) != 0;
    m_price->setVisible(!isFree);
    m_free->setVisible(isFree);
}

void panelGetReward::again_touch()
{
    if (!m_bonus.isSame(ModelOpenAward::cycleBonus(m_kind)))
        return sure_touch(); // The next period has begun. The kind's card tells what it brings.
    // An empty order announces nothing, and the panel stays as it is.
    if (const Value params = _gameModel->cfg_WagerCycle[m_kind] ? ModelOpenAward::cycleOrder(m_kind)
                                                                : ModelOpenAward::order(m_kind, m_times))
        announce(MainEvent::OPENAWARD_AGAIN, params);
}

void panelGetReward::sure_touch()
{
    _guideModel->nextGuide();
    announce(MainEvent::OPENAWARD_SURE);
}

void panelGetReward::timeBegin(int)
{
    // Null from justInit until the buttons appear. m_free is made in the same call as m_price, so
    // one test covers both. The repeated check lets the price give way once a draw becomes free.
    if (m_price)
        showPrice();
}
