/*
 * Runs the main screen of the three-card draw. Opening it binds the command and server, builds the
 * standing, links, table and foot, and then asks the server for the current state. The big button
 * has two roles, and isget, taken from whether the model's hand is empty, decides its label, its
 * glow and what a press does. Presses send actions through the command, while the public methods
 * bring the screen in line with the model or with values handed to them. A gain in score waits in
 * the model until the reward window closes, and is shown then.
 */
#include "game/view/panel/bingo/PanelBingo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Buttons.h"
#include "game/view/control/ItemCell.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/bingo/CommandBingo.h"
#include "game/view/panel/bingo/ModelBingo.h"
#include "game/view/panel/bingo/PanelBingoPlay.h"
#include "game/view/panel/bingo/ServerBingo.h"
#include "platform/display/Tween.h"

namespace {

// The variable is there for the call that initialises it, which registers the class under this
// name.
const bool isRegistered = registerPanel<PanelBingo>("PanelBingo");

constexpr int kRankText = 30207, kScoreText = 20852, kUnrankedText = 20866, kNoneText = 20874;
constexpr int kRankingText = 20853, kRulesText = 20699, kShopText = 20700;
constexpr int kPlayText = 20857, kCollectText = 21521, kRewardText = 20861;
constexpr int kFreeLeftText = 30275, kPaidLeftText = 30277, kPayText = 30276, kHandLeftText = 20943;
constexpr int kTomorrowText = 20878, kHigherVipText = 20862, kUsedUpText = 20863;

constexpr Point kSize { 635, 777 };
constexpr double kRise = 20;
constexpr Rect kRankLabel { 26, 28, 104, 36 }, kScoreLabel { 26, 67, 104, 36 };
constexpr double kValueX = 116, kValueWidth = 100;
constexpr int kValueSize = 25, kLongValueSize = 22, kLongValue = 1000;
// Level with the middle of the score line: 67 + 36 / 2 = 85.
constexpr Point kRankUp { 172, 85 };
constexpr Rect kRankingButton { 214, 36, 120, 60 }, kRulesButton { 338, 36, 120, 60 },
    kShopButton { 462, 36, 150, 0 };
constexpr Point kTable { 15, 130 };
constexpr Rect kRewardPlate { 162, 550, 310, 100 }, kRewardLabel { 180, 580, 126, 40 };
constexpr double kRewardGap = 35, kRewardScale = 0.65, kMultiplierGap = 80, kPulseSeconds = 0.2;
constexpr Point kMultiplierBox { 110, 44 };
constexpr Rect kButton { 210, 652, 215, 85 }, kPlaysLeft { 117, 736, 401, 28 };
constexpr double kGlowGap = 30;
constexpr uint32_t kLabelColor = 0xEFC293, kButtonColor = 0x982E0A, kPlateTint = 0x6A4038;

// A number, or a word in its place.
void showValue(C_TextField& field, int value, int wordInstead)
{
    // The same field can go from a word to a number and back, so font and size are set again on
    // each call.
    field.setFontName(wordInstead ? Config::FONT_NAME : Config::FONT_BITMAP);
    // 999 is still drawn at size 25, while 1000 and above shrink to 22 to fit the field; words use
    // 22 too.
    field.setFontSize(wordInstead || value >= kLongValue ? kLongValueSize : kValueSize);
    field.setText(wordInstead ? msg(wordInstead) : std::to_string(value));
}

}

PanelBingo::PanelBingo() = default;
PanelBingo::~PanelBingo() = default;

// Static, because the table calls it as well, when the middle card has been redrawn.
void PanelBingo::advanceTutorial() { Tutorial::advance("UNIVERSE"); }

void PanelBingo::init()
{
    // Has to come before the send at the end of this method, which goes through command().
    CommandManager::instance().regsiter<CommandBingo, ServerBingo>(*this);
    advanceTutorial();
    initPop({ .w = kSize.x, .h = kSize.y, .bgType = 201, .closeType = 1 });
    // Reads y() after initPop, so the rise of 20 counts from wherever that call has put the panel.
    setY(y() - kRise);
    addStanding();
    addLinks();
    m_table = make<PanelBingoPlay>();
    m_table->setPosition(kTable.x, kTable.y);
    addChild(m_table);
    addFoot();
    // Needs the table and the foot in place, as it writes to m_table, m_button and m_playsLeft.
    followState();
    DispatchManager::instance().registerListener(MainEvent::CLOSE_REWARD, this, &PanelBingo::rewardClosed);
    send("send_getinfo");
}

void PanelBingo::clear()
{
    PanelBase::clear();
    // Undoes the registration made in init, so that a reward window closing later does not reach a
    // panel that has gone.
    DispatchManager::instance().unregisterListener(MainEvent::CLOSE_REWARD, this, &PanelBingo::rewardClosed);
    if (findModel<ModelBingo>())
        ModelBingo::checkTag();
}

void PanelBingo::send(const char* action, const Value& data) { command()->viewDispatch(action, data); }

void PanelBingo::addStanding()
{
    const auto line = [this](const String& text, const Rect& box) {
        Place::label(*this, text, box, { .size = 20, .color = kLabelColor });
        const auto value = Place::label(*this, "", { 0, 0, kValueWidth, box.height }, { .align = "center" });
        // The position becomes the middle of the field. For the score that is x = 116 + 100 / 2 =
        // 166 and y = 67 + 36 / 2 = 85.
        value->setPivot(kValueWidth / 2, box.height / 2);
        value->setPosition(kValueX + kValueWidth / 2, box.y + box.height / 2);
        return value;
    };
    m_rank = line(msg(kRankText, { "" }), kRankLabel);
    m_score = line(msg(kScoreText), kScoreLabel);
}

void PanelBingo::addLinks()
{
    const auto link = [this](int text, const Rect& box, const char* action) {
        Place::button(*this, msg(text), C_Button::NORMAL1, box, { this, [this, action] { send(action); } });
    };
    link(kRankingText, kRankingButton, "send_getrank");
    link(kRulesText, kRulesButton, "bingo_show_rule");

    const auto shop
        = placeIconButton(*this, { .icon = Tools::getCostTypeRes("soul"), .text = msg(kShopText) },
            kShopButton, { this, [this] { send("bingo_show_shop"); } });
    shop->name = "shop";
}

void PanelBingo::addFoot()
{
    const auto plate = Tools::getThreeSliceImage("ui_bg_skill_0001", 30, 20, kRewardPlate.x, kRewardPlate.y);
    plate->setWidth(kRewardPlate.width);
    plate->setHeight(kRewardPlate.height);
    plate->setColor(kPlateTint);
    addChild(plate);
    Place::label(*this, msg(kRewardText), kRewardLabel, { .color = 0xFFFF00 });
    // The origin of this group is the centre of the icon: x = 180 + 126 + 35 = 341 and y = 580 +
    // 40 / 2 = 600, halfway down the plate.
    m_reward = Place::group(
        *this, { kRewardLabel.right() + kRewardGap, kRewardLabel.y + kRewardLabel.height / 2 });
    updateRewardName();

    m_button
        = Place::button(*this, msg(kPlayText), C_Button::NORMAL3, kButton, { this, &PanelBingo::pressed });
    m_button->setFontSize(30);
    m_button->setFontColor(kButtonColor);
    m_playsLeft
        = Place::label(*this, "", kPlaysLeft, { .size = 20, .color = kLabelColor, .align = "center" });
}

// What it shows

void PanelBingo::setRankAndJifen(int rank, int jifen)
{
    ModelBingo& bingo = model<ModelBingo>();
    // Zero and negative places are stored alike as -1, which the ranking panel also takes for
    // none.
    bingo.rank = rank > 0 ? rank : -1;
    // A message number of 0 tells showValue to print the number. With 50 ranked places, 50 is
    // printed, 51 gives the unranked word and 0 the word for none.
    showValue(*m_rank, rank, rank <= 0 ? kNoneText : rank > ModelBingo::rankedPlaces() ? kUnrankedText : 0);
    showValue(*m_score, jifen, jifen <= 0 ? kNoneText : 0);
    // The rank has been stored by now, but without a score the model keeps its earlier one and no
    // effect plays.
    if (jifen <= 0)
        return;
    bingo.score = jifen;
    // The flag is still false at the first score, which therefore appears quietly; later calls
    // with a score play the effect, even if the number is the same.
    if (std::exchange(isShowScore, true))
        EffectManager::instance().showEffect(*m_score);
}

// Empties the group and builds it again, so the icon and multiplier of the previous reward cannot
// stay behind.
void PanelBingo::updateRewardName(const Value& reward, Pulse pulse, int mul)
{
    Tools::clearChildren(m_reward.get());
    const BingoHand::Card card = BingoHand::cardOf(reward);
    const Ref<Node> icon = Tools::getIcon(*m_reward, card.id, card.count, false, true);
    // With no icon for the reward, a placeholder picture stands alone, without multiplier or
    // pulse.
    if (!icon) {
        Place::picture(*m_reward, Config::UI_BG_UNKNOWN, {}, kRewardScale);
        return;
    }
    icon->setScale(kRewardScale);
    icon->setPosition(-icon->width() / 2, -icon->height() / 2);

    const auto times = Place::label(*m_reward, " × " + std::to_string(mul),
        { kMultiplierGap, 0, kMultiplierBox.x, kMultiplierBox.y }, { .size = 30, .align = "center" });
    times->setFontName(Config::FONT_BITMAP);
    // Makes (80, 0) the middle of the text, so that the pulse swells from its centre and not from
    // a corner.
    times->setPivot(kMultiplierBox.x / 2, kMultiplierBox.y / 2);
    if (pulse == Pulse::On)
        Tween::to(*times, kPulseSeconds, { { "scaleX", 2 }, { "scaleY", 2 } },
            { .repeatCount = 2, .reverses = true });
}

void PanelBingo::showrank(const Value& rows)
{
    // Stored before the panel opens, because PanelBingoRank reads the rows from the model in its
    // init. A reply that is no list leaves an empty ranking.
    model<ModelBingo>().myRank = rows.isList() ? rows : Value::list();
    showPanel("PanelBingoRank");
}

void PanelBingo::showButtonState()
{
    isget = ModelBingo::hand().isEmpty();
    m_button->name = isget ? "play" : "get";
    m_button->setText(msg(isget ? kPlayText : kCollectText));
}

void PanelBingo::setPlaybtn()
{
    showButtonState();
    // The guide moves on only when a hand now lies on the table; followState refreshes the same
    // button without touching the guide.
    if (!isget)
        _guideModel->nextGuide();
}

void PanelBingo::followState()
{
    // The order matters: showButtonState sets isget, and the glow chosen within updateOnPay
    // depends on it.
    m_table->followState();
    showButtonState();
    updateOnPay();
}

void PanelBingo::updateFreeTimes()
{
    const int uses = ModelBingo::uses();
    // Both limits count from the same number of plays. With 2 free, a limit of 10 and 3 used, free
    // is -1 and paid is 7, so the paid text shows 7.
    const int free = ModelBingo::freeCount() - uses, paid = ModelBingo::dailyLimit() - uses;
    m_playsLeft->setText(free > 0 ? msg(kFreeLeftText, { free })
            : paid > 0            ? msg(kPaidLeftText, { paid })
                                  : "");
}

void PanelBingo::updateOnPay()
{
    updateFreeTimes();
    updateBtnEff();
}

void PanelBingo::updateBtnEff()
{
    // As a play button it glows while plays are left today; as a collect button it glows when the
    // three cards match.
    if (isget ? ModelBingo::uses() < ModelBingo::dailyLimit() : ModelBingo::checkIsSame())
        m_button->showGlow(Config::EFFECT_BTN_LIGHT, kGlowGap);
    else
        m_button->clearGlow();
}

void PanelBingo::updateBtn(bool isTouchable) { m_button->setTouchable(isTouchable); }

void PanelBingo::rewardClosed(const Value&)
{
    // The previous effect is removed first, even if this window brought no score, and the member
    // is left null.
    Tools::clearDisplayObject(std::exchange(m_rankUp, nullptr));
    ModelBingo& bingo = model<ModelBingo>();
    // Takes the gain and zeroes it in one step, so another reward window closing later does not
    // celebrate it again.
    if (std::exchange(bingo.addScore, 0) <= 0)
        return;
    m_rankUp = EffectManager::instance().addEffectOne(Value::record(
        { { "id", "rankup" }, { "rid", "ui" }, { "par", this }, { "x", kRankUp.x }, { "y", kRankUp.y } }));
    setRankAndJifen(bingo.user_rank, bingo.user_score);
}

// The main button

void PanelBingo::pressed()
{
    if (isget)
        play();
    else
        send("send_getreward");
}

// With 2 free plays and a limit of 10, uses 0 and 1 are free, 2 to 9 ask for coins first, and 10
// is refused. The limit is tested first because a count at the limit would also pass the test for
// paid plays.
void PanelBingo::play()
{
    const int uses = ModelBingo::uses();
    if (uses >= ModelBingo::dailyLimit())
        refusePlay();
    else if (uses >= ModelBingo::freeCount())
        showQuestion(msg(kPayText, { ModelBingo::playPrice() }), { this, &PanelBingo::playForCoins });
    else if (!ModelBingo::hand().isEmpty())
        toast(kHandLeftText);
    else
        send("send_getuse", Value::record({ { "iscoin", false } }));
}

void PanelBingo::refusePlay()
{
    // No entry for the next level means the player is at the top of the table, so a higher level
    // is not suggested.
    if (!_gameModel->cfg_Vip[int64_t { userModel().vip_Lv } + 1])
        toast(kTomorrowText);
    else if (_gameModel->getIsVip())
        offerRecharge(msg(kHigherVipText));
    else
        toast(kUsedUpText);
}

void PanelBingo::playForCoins()
{
    // Runs when the question is answered. The panel may have left the stage by then and the coins
    // may have been spent, so both are checked here and not when asking.
    if (stage() && userModel().checkCurrency(ModelBingo::playPrice(), "coin"))
        send("send_getuse", Value::record({ { "iscoin", true } }));
}
