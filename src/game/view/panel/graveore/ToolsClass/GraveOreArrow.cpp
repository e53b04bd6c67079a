/*
 * Draws a signpost of the tomb screen and opens the dialog behind it. The type given to the
 * constructor fixes whether it serves the mine or robbery, and with that its tilt, picture, press
 * handler and texts. Each kind has a method that reads the state from the model and returns early
 * if m_state already matches, and a second one that redraws the texts without that test. The
 * redraws go through showTitle(), which empties m_texts, so subtitles, counts and prices have to
 * be added after it.
 */
#include "game/view/panel/graveore/ToolsClass/GraveOreArrow.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/TouchArea.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"

namespace {

constexpr int kIdleText = 22704, kIdleHintText = 22705, kMiningText = 22706, kTimeLeftText = 22707;
constexpr int kDoneText = 22708, kDoneHintText = 22709;
constexpr int kRobbingText = 22711, kCountText = 30117, kBattlesLeftText = 35203;

constexpr Rect kSign { 0, 0, 250, 130 };
constexpr double kTilt = 0.05;
constexpr Rect kMiningTitle { 10, 18, 205, 44 }, kSubtitle { 10, 66, 205, 32 };
constexpr Rect kRobTitle { 44, 18, 120, 44 }, kCount { 166, 24, 70, 36 };
constexpr Rect kRobbingTitle { 40, 18, 200, 44 }, kBattlesLeft { 40, 66, 200, 32 };
constexpr Point kCost { 138, 84 };
constexpr int kTitleSize = 30, kCountSize = 20, kCountLineMax = 25;
constexpr double kCostIconScale = 0.7, kCostGap = 4;
constexpr uint32_t kWhite = 0xFFFFFF, kRed = 0xEC3737;

}

GraveOreArrow::GraveOreArrow(std::string_view type)
    : m_mines(model<ModelGraveOre>())
    , m_isMining(type == GRAVE_RIGHT)
{
}

GraveOreArrow::~GraveOreArrow() = default;

void GraveOreArrow::init()
{
    setRotation(m_isMining ? -kTilt : kTilt);
    addChild(Tools::getImage(numbered(m_isMining ? Config::UI_BG_GRAVE_RIGHT : Config::UI_BG_GRAVE_LEFT, 0)));
    // Must exist before the first setFindType() or setRobberyType(), because both end in
    // showTitle(), which clears this group.
    m_texts = Place::group(*this);
    placeTouchArea(
        *this, kSign, { this, m_isMining ? &GraveOreArrow::openMine : &GraveOreArrow::openRobbery })
        ->name
        = m_isMining ? GRAVE_RIGHT : GRAVE_LEFT;
    if (m_isMining)
        setFindType();
    else
        setRobberyType();
}

void GraveOreArrow::clear()
{
    // The countdown's callbacks use this object and its subtitle, so it has to stop before the
    // component is cleared.
    m_countdown.stop();
    Component::clear();
}

void GraveOreArrow::showTitle(int text, const Rect& box)
{
    Tools::clearChildren(m_texts.get());
    Place::label(*m_texts, msg(text), box, { .size = kTitleSize, .align = "center" })
        ->setFontName(Config::FONT_BITMAP);
}

// Mining

void GraveOreArrow::setFindType()
{
    const String state = m_mines.getCurrentFindType();
    // std::exchange stores the new state and returns the old one, so the comparison and the update
    // are one step. Repeated events with the same state leave the texts and a running countdown
    // alone.
    if (std::exchange(m_state, state) == state)
        return;
    m_mines.setProgressType(state);
    updateFindShowStatus();
}

void GraveOreArrow::updateFindShowStatus()
{
    const bool isRunning = m_state == ModelGraveOre::GRAVE_FIND_ING,
               isDone = m_state == ModelGraveOre::GRAVE_FIND_END;
    showTitle(isRunning ? kMiningText : isDone ? kDoneText : kIdleText, kMiningTitle);
    // A running mine gets the idle hint here too, as a stand-by text until the countdown's first
    // show() replaces it with the time left.
    m_subtitle = Place::label(*m_texts, msg(isDone ? kDoneHintText : kIdleHintText), kSubtitle,
        { .size = 18, .align = "center", .isOutlined = true });
    // Without the stop, a countdown from the earlier state would go on writing its time over the
    // new hint.
    if (!isRunning)
        return m_countdown.stop();
    // The seconds are asked from the model through a callback instead of being copied once. The
    // end is only announced: PanelGraveOre answers by calling setFindType(), which then finds the
    // new state.
    m_countdown.start({ .secondsLeft = [this] { return m_mines.secondsLeft(); },
        .show = [this](const String& time) { m_subtitle->setText(msg(kTimeLeftText) + time); },
        .onEnd = [] { announce(MainEvent::GRAVEORE_UPDATE_MAINFIND); } });
}

void GraveOreArrow::openMine()
{
    // For a mine that runs or has ended, EVENT_GRAVE_INFO goes out before the dialog opens. With
    // no mine started, the dialog opens at once.
    if (m_state != ModelGraveOre::GRAVE_FIND_START)
        announce(MainEvent::EVENT_GRAVE_INFO);
    showPanel("PanelGraveOreSelectType");
}

// Robbery

void GraveOreArrow::setRobberyType()
{
    const String state = m_mines.getCurrentRobberyType();
    if (std::exchange(m_state, state) == state)
        return;
    m_mines.robberyType = state;
    updateRobberyShowStatus();
}

int GraveOreArrow::getRobberyLastNum() const { return m_mines.battlesLeft(); }

void GraveOreArrow::updateRobberyShowStatus()
{
    const int left = getRobberyLastNum();
    const String count
        = "(" + msg(kCountText, { left, m_mines.battlesInAll() }) + ")"; // In the second colour.
    // The count is drawn in the second colour of the list, which turns red at zero. With 0 battles
    // left the number is red while any text around it stays white.
    const auto addCount = [&](const String& text, const Rect& box) {
        const Value colors = Value::list({ kWhite, left == 0 ? kRed : kWhite });
        Place::label(*m_texts, Tools::formatColor(text, colors, kCountSize, kCountLineMax), box,
            { .size = kCountSize, .align = "center", .isMarkup = true, .isOutlined = true });
    };
    // During a robbery the count goes into a line below the title and no price is shown. Otherwise
    // it stands beside the title, with the price in gold underneath.
    if (m_state == ModelGraveOre::GRAVE_ROBBERY_ING) {
        showTitle(kRobbingText, kRobbingTitle);
        addCount(msg(kBattlesLeftText, { count }), kBattlesLeft);
        return;
    }
    showTitle(MineParts::kRobText, kRobTitle);
    addCount(count, kCount);
    PlacedLine(*m_texts, kCost)
        .icon(Tools::getCostTypeRes("gold"), kCostIconScale)
        .gap(kCostGap)
        .text(std::to_string(m_mines.getRobberyPayNum()), { .size = kCountSize, .isOutlined = true })
        .centre();
}

void GraveOreArrow::openRobbery()
{
    // A true result means that the robbery is refused: the toast appears and nothing else happens.
    if (m_mines.checkCanRobbery())
        return toast(MineParts::kNoBattlesText);
    if (!userModel().checkCurrency(m_mines.getRobberyPayNum(), "gold"))
        return;
    // Set before the panel is shown, so that the flag is in place when the panel starts.
    m_mines.playFindMc = m_mines.checkRequireServer();
    showPanel("PanelGraveOreRobberyInfo");
}
