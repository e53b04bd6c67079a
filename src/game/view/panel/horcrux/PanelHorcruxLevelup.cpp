/*
 * Spends horcrux_money on attempts to raise the relic in row(), one for a tap or one for each tick
 * of a repeating timer. attempt tests money, level limit and the player's own level before it
 * dispatches the command; updateLevelup then shows the luck that came back. isCanLevelup ties the
 * two together: attempt clears it, the end of the gain text's fade sets it, and tick waits for it.
 * updateView rebuilds the whole view and ends automatic mode, so a timer does not outlive the view
 * it was started in. m_timer is the one mark of automatic mode, and showMode has to follow each
 * change of it.
 */
#include "game/view/panel/horcrux/PanelHorcruxLevelup.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/horcrux/CommandHorcruxLevelup.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/horcrux/RelicParts.h"
#include "game/view/panel/horcrux/ServerHorcruxLevelup.h"

namespace {

const bool isRegistered = registerPanel<PanelHorcruxLevelup>("PanelHorcruxLevelup");

constexpr int kTitleText = 22511, kAttemptText = 22512, kAutoText = 22513, kStockText = 22514,
              kLuckText = 22515, kLevelText = 22516, kTipText = 22517, kNoOtherText = 22526,
              kTooEarlyText = 22529, kCostText = 22530, kStopText = 22531, kGainText = 22532,
              kTooPoorText = 22540, kAutoCostText = 22552, kStopFirstText = 22558;
constexpr const char* kCurrency = "horcrux_money";

constexpr double kHeight = 720;
constexpr double kNowX = 140, kArrowX = 340, kNextX = 385;
constexpr Point kBar { 55, 452 };
constexpr Rect kLuck { 55, 480, 470, 30 };
constexpr Rect kGain { 0, 335, 580, 50 };
constexpr double kGainRise = 100, kGainSeconds = 0.5;
constexpr double kShortestPeriod = 0.1; // Of automatic attempts, whatever the table says.

double luckOf(const Value& id) { return ModelHorcrux::stateOf(id)["lv_luck"].toNumber(0); }

// The target is the first number of the last step listed for the relic's present level, so the
// list for that level must hold at least one step.
double fullLuckOf(const Value& id)
{
    const Value steps = systemConstant("hor")["lv_luck"][ModelHorcrux::levelOf(id)];
    return steps[steps.size() - 1][0].toNumber(0);
}

}

PanelHorcruxLevelup::PanelHorcruxLevelup(const Value& row)
    : PanelHorcruxPop(row)
{
}

PanelHorcruxLevelup::~PanelHorcruxLevelup() = default;

void PanelHorcruxLevelup::init()
{
    CommandManager::instance().regsiter<CommandHorcruxLevelup, ServerHorcruxLevelup>(*this);
    // Relics at the level limit are left out of the paging ring. The test runs while the frame is
    // built, so a relic that reaches the limit later stays in the ring until the panel is opened
    // again.
    initFrame(kHeight, { kTitleText, kTipText, kNoOtherText }, [](const Value& relic) {
        return ModelHorcrux::isOpen(relic, ModelHorcrux::Gate::Relic)
            && ModelHorcrux::levelOf(relic["id"]) < ModelHorcrux::levelLimit();
    });
    if (ModelGuide* const tutorial = relic::runningGuide()) {
        tutorial->noWait();
        tutorial->nextGuide();
    }
}

void PanelHorcruxLevelup::clear()
{
    // The timer goes before the base clears the panel, because stopping it calls showMode, which
    // still touches m_controls and m_stop.
    stopAutoLevelup();
    PanelHorcruxPop::clear();
}

void PanelHorcruxLevelup::close_Click(Event& event)
{
    PanelHorcruxPop::close_Click(event);
    if (ModelGuide* const tutorial = relic::runningGuide())
        tutorial->nextGuide();
}

int PanelHorcruxLevelup::cost() const
{
    // The price list starts with the price at level 1: a relic at level 3 reads entry 2. The level
    // must therefore be at least 1.
    return row()["lv_cost"][ModelHorcrux::levelOf(relicId()) - 1].toInt();
}

bool PanelHorcruxLevelup::offersAuto() const
{
    return ModelHorcrux::levelOf(relicId()) >= systemConstant("horcrux_auto_levelup_open").toInt();
}

double PanelHorcruxLevelup::luckShare() const
{
    const double full = fullLuckOf(relicId());
    // A target of 0 gives an empty bar instead of a division by zero. Luck 30 of 120 gives 0.25,
    // and 150 of 120 is held at 1.
    return full > 0 ? std::clamp(luckOf(relicId()) / full, 0.0, 1.0) : 0;
}

// Building

void PanelHorcruxLevelup::updateView()
{
    // During the first build there is no timer, so this returns before showMode could reach
    // controls that do not exist yet. Later it ends automatic mode before its buttons are thrown
    // away.
    stopAutoLevelup();
    beginView();
    addLevels();
    m_bar = make<C_Bar>("ui_bg_bar_3_0000", "ui_bg_bar_3_0001");
    m_bar->setPosition(kBar.x, kBar.y);
    m_view->addChild(m_bar);
    m_bar->percent(luckShare());
    // The amounts get a group of their own, so that showAmounts can replace them after an attempt
    // while the bar and the buttons stay.
    m_amounts = Place::group(*m_view);
    addControls();
    // Has to follow addControls, which makes the m_costs group that is filled here.
    showAmounts();
    showMode();
}

void PanelHorcruxLevelup::addLevels()
{
    const int lv = ModelHorcrux::levelOf(relicId());
    // The box reaches one row above and one row below start.y, so its middle lies on the row's
    // line: a start at 324 gives a box from 294 to 354.
    const auto addText = [this](const String& text, Point start, const LabelStyle& style) {
        return Place::label(
            *m_view, text, { start.x, start.y - kRowStep, kArrowX - kNowX, 2 * kRowStep }, style);
    };
    const LabelStyle level { .size = 26, .color = relic::kLevelColor };
    addText(msg(kLevelText, { lv }), { kNowX, kHeadingY }, level)->setFontName(Config::FONT_BITMAP);
    Place::picture(*m_view, Config::UI_BG_UP0, { kArrowX, kHeadingY }, 0.8);
    addText(msg(kLevelText, { lv + 1 }), { kNextX, kHeadingY }, level)->setFontName(Config::FONT_BITMAP);

    double y = kFirstRowY;
    for (const Value& stat : row()["attrs_sort"].items()) {
        addText(statLine(stat), { kNowX, y }, { .size = kTextSize });
        Place::picture(*m_view, Config::UI_BG_UP0, { kArrowX, y }, 0.6);
        // statLine gives the value at the present level; this one is scaled for lv + 1, so the two
        // sides of the arrow show what one level brings.
        addText(numberToText(ModelHorcrux::scaled(row()["attrs"][stat].toInt(), lv + 1)), { kNextX, y },
            { .size = kTextSize, .color = relic::kGreen });
        y += kRowStep;
    }
}

void PanelHorcruxLevelup::addControls()
{
    m_controls = Place::group(*m_view);
    // The costs sit inside m_controls, so they vanish together with the buttons in automatic mode,
    // yet can be emptied without touching those buttons.
    m_costs = Place::group(*m_controls);
    // The lambda drops attempt's result, which only tick needs. A tap does not look at
    // isCanLevelup either.
    addButton(*m_controls, offersAuto() ? Side::Left : Side::Middle, kAttemptText, C_Button::NORMAL1,
        "attempt", { this, [this] { attempt(); } });
    if (offersAuto())
        addButton(*m_controls, Side::Right, kAutoText, C_Button::NORMAL, "auto",
            { this, &PanelHorcruxLevelup::startAutoLevelup });
    // Placed in m_view and not in m_controls, since it has to show exactly while m_controls is
    // hidden.
    m_stop = addButton(*m_view, Side::Middle, kStopText, C_Button::NORMAL1, "stop",
        { this, &PanelHorcruxLevelup::stopAutoLevelup });
}

void PanelHorcruxLevelup::showAmounts()
{
    // Both groups are emptied before they are filled, or the new numbers would be drawn over the
    // old ones.
    m_amounts->removeChildren(Disposal::Dispose);
    addStock(*m_amounts, msg(kStockText, { userModel().horcrux_money }), kCurrency);
    Place::label(*m_amounts, msg(kLuckText, { luckOf(relicId()), fullLuckOf(relicId()) }), kLuck,
        { .size = 20, .color = relic::kYellow, .align = "center" });

    m_costs->removeChildren(Disposal::Dispose);
    addCost(*m_costs, offersAuto() ? Side::Left : Side::Middle, msg(kCostText, { cost() }), kCurrency);
    if (offersAuto())
        addCost(*m_costs, Side::Right, msg(kAutoCostText, { cost() }), kCurrency);
}

void PanelHorcruxLevelup::showMode()
{
    m_controls->setVisible(!m_timer);
    m_stop->setVisible(m_timer != nullptr);
}

// Attempts

bool PanelHorcruxLevelup::attempt()
{
    const int lv = ModelHorcrux::levelOf(relicId());
    // The relic may rise by one level for every step levels of the player. With a step of 5 and a
    // player at 23, allowed is 4, so a relic at 4 is refused and the message names 5 * (4 + 1) =
    // 25. The lower bound of 1 keeps a missing or zero step from dividing by zero.
    const int step = std::max(systemConstant("hor")["lv_up"].toInt(), 1), allowed = userModel().lv / step;
    if (userModel().horcrux_money < cost()) {
        toast(msg(kTooPoorText, { cost() }));
    } else if (lv >= ModelHorcrux::levelLimit()) {
        toast(msg(relic::kAtLimitText, { ModelHorcrux::levelLimit() }));
    } else if (lv >= allowed) {
        toast(msg(kTooEarlyText, { step * (allowed + 1.0) }));
    } else {
        // Cleared before the dispatch, so that whatever the dispatch sets off already finds an
        // attempt under way.
        isCanLevelup = false;
        command()->viewDispatch(CommandHorcruxLevelup::HORCRUX_LEVEL_UP, row());
        return true;
    }
    return false;
}

void PanelHorcruxLevelup::updateLevelup(double addLuckValue)
{
    showAmounts();
    // Only growth is animated: from 0.25 to 0.3 the bar runs, while from 0.8 to 0.1 it is set at
    // once.
    if (luckShare() < m_bar->shownPercent() || addLuckValue == 0)
        m_bar->percent(luckShare()); // It would run a whole lap to get there.
    else
        m_bar->update(luckShare());
    // Added to the panel and not to m_view, so a rebuild of the view in the meantime does not
    // dispose of a text that is still moving.
    const auto gain = Place::label(*this, msg(kGainText, { addLuckValue }), kGain,
        { .color = relic::kGreen, .align = "center", .isBold = true, .isOutlined = true });
    // The next automatic attempt waits for this fade, so attempts are at least the fade's half
    // second apart even when the timer's period is shorter.
    const auto faded = [this, text = gain.get()] {
        isCanLevelup = true;
        text->removeFromParent(Disposal::Dispose);
    };
    Tween::to(*gain, kGainSeconds, { { "y", kGain.y - kGainRise }, { "alpha", 0 } },
        { .easing = "easeIn", .onComplete = { this, faded } });
}

// Automatic mode

void PanelHorcruxLevelup::startAutoLevelup()
{
    // A second start would otherwise overwrite m_timer and leave the earlier timer running with
    // nothing to cancel it by.
    stopAutoLevelup();
    const double period = std::max(systemConstant("horcrux_auto_levelup_time").toNumber(1), kShortestPeriod);
    m_timer = delayedCall(period, { this, &PanelHorcruxLevelup::tick }, { .repeatCount = 0, .owner = this });
    showMode();
}

void PanelHorcruxLevelup::stopAutoLevelup()
{
    if (!m_timer)
        return;
    // The member is emptied first, so showMode, which reads m_timer, brings the ordinary buttons
    // back.
    std::exchange(m_timer, nullptr)->cancel();
    showMode();
}

void PanelHorcruxLevelup::tick()
{
    // While an attempt is pending the tick is merely skipped. A refused attempt ends the mode, so
    // its message appears once and not at every tick.
    if (isCanLevelup && !attempt())
        stopAutoLevelup();
}

bool PanelHorcruxLevelup::mayTurn()
{
    // The base asks this before it changes m_row, so the timer cannot go on spending on a relic
    // the player did not start it for.
    if (m_timer)
        toast(kStopFirstText);
    return !m_timer;
}
