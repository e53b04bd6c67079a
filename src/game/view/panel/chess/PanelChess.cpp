/*
 * Shows the dice board and plays a roll on it. A tap on the roll button passes the checks in
 * roll() and goes out through the command; the reply comes back as showEffect(), which shows the
 * dice, then walks the piece one cell at a time through setStatus() and step() until arrive(). The
 * player's record is already ahead during the walk, so m_walked holds how far the screen has got.
 * The rewards wait in m_delta, and receive() hands them over once, at the end of the walk, at the
 * next roll's reply or on closing.
 */
#include "game/view/panel/chess/PanelChess.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/TimeManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/Buttons.h"
#include "game/view/control/ItemCell.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "game/view/panel/chess/CommandChess.h"
#include "game/view/panel/chess/ModelChess.h"
#include "game/view/panel/chess/ServerChess.h"
#include "platform/display/Quad.h"

namespace {

const bool isRegistered = registerPanel<PanelChess>("PanelChess");

constexpr int kTitleText = 21519, kRollText = 21511, kObtainedText = 21617, kObtainedTitleText = 21618;
constexpr int kPauseText = 35116, kOverText = 21520, kTooSoonText = 21518, kFinishedText = 21513;
constexpr std::string_view kTick = "chess_time_tick";
constexpr double kDiceSeconds = 2, kStepSeconds = 0.5, kHopSeconds = 0.2, kVeilAlpha = 0.65;
constexpr int kMostPips = 6;

constexpr double kWidth = 634, kHeight = 876, kInset = 7;
constexpr Rect kRoll { 222, 776, 190, 0 }, kObtained { 40, 782, 150, 62 };
constexpr Rect kPauseLine { 424, 796, 196, 34 }, kPauseLabel { 434, 796, 186, 34 };
constexpr double kGiftSize = 68, kCircleScale = 0.62, kHoleScale = 0.66, kRoadAlpha = 0.22, kMarkScale = 0.65;
constexpr double kMarkOffset = 36; // To the lower right, beside the count.
constexpr double kBeforeStart = 5, kPieceScale = 1.4;
constexpr int kCircleKinds = 3;

// Point 0 is the start; cell k stands on point k + 1.
constexpr Point kBoard { 35, 95 };
constexpr Point kTrack[] { { 6, 26 }, { 58, 36 }, { 94, 46 }, { 170, 53 }, { 237, 55 }, { 277, 53 },
    { 313, 45 }, { 394, 46 }, { 460, 36 }, { 496, 32 }, { 531, 41 }, { 542, 107 }, { 540, 179 }, { 520, 200 },
    { 483, 214 }, { 408, 213 }, { 342, 209 }, { 301, 196 }, { 257, 178 }, { 186, 174 }, { 114, 170 },
    { 82, 183 }, { 58, 250 }, { 62, 326 }, { 100, 349 }, { 144, 353 }, { 224, 336 }, { 297, 331 },
    { 343, 332 }, { 382, 336 }, { 464, 349 }, { 539, 351 }, { 567, 395 }, { 553, 441 }, { 486, 476 },
    { 405, 473 }, { 366, 470 }, { 323, 464 }, { 253, 460 }, { 179, 457 }, { 136, 467 }, { 66, 476 },
    { 65, 545 }, { 94, 590 }, { 181, 608 }, { 264, 611 }, { 313, 617 }, { 415, 613 } };
// One fewer than the points: 48 points carry at most 47 cells. A longer track allows more without
// a change here.
constexpr int kMostCells = std::size(kTrack) - 1;

ModelChess& rules() { return model<ModelChess>(); }

}

void PanelChess::init()
{
    m_command = CommandManager::instance().regsiter<CommandChess, ServerChess>(*this);
    initPop({ .title = msg(kTitleText), .w = kWidth, .h = kHeight, .bgType = 101 });
    const auto felt = Place::group(*_bg->asContainer());
    _bg->asContainer()->setChildIndex(*felt, 1); // Under the frame.
    felt->setClip(make<ClipRect>(kInset, kInset, kWidth - 2 * kInset, kHeight - 2 * kInset));
    Place::picture(*felt, Config::UI_BM_CHESSBG, { kWidth / 2, kHeight / 2 });

    // The settings may list more cells than the track has room for. The rest are not drawn, though
    // they still count for rewards and for the finish.
    m_cellCount = std::min(ModelChess::cells().size(), kMostCells);
    // Counts all cells of the settings, so it can exceed m_cellCount; whatever indexes the track
    // has to cap it first.
    m_walked = ModelChess::walked();
    // The buttons come before checkObtained() and updateTimes(), which use what is made here.
    addButtons();
    addBoard();
    resetClose();
    checkObtained();
    updateTimes();
    TimeManager::instance().registerTick(kTick, { this, [this](int) { updateTimes(); } });
}

void PanelChess::clear()
{
    // The tick calls into this panel, so it has to stop before the panel is taken apart.
    TimeManager::instance().unregister(kTick);
    removeTweensOf(*this);
    // Closing in the middle of a walk still hands over the reward. On leaving the game, or with
    // the model gone, it is skipped.
    if (findModel<ModelChess>() && !_gameModel->isExitGame)
        receive();
    PanelBase::clear();
}

void PanelChess::addButtons()
{
    m_roll = placeIconButton(*this,
        { .icon = "ui_bg_random", .text = msg(kRollText), .skin = C_Button::NORMAL3 }, kRoll,
        { this, [this] { roll(); } });
    m_roll->name = "roll";
    m_obtained = Place::button(
        *this, msg(kObtainedText), C_Button::NORMAL1, kObtained, { this, [this] { showObtained(); } });
    m_pause = Place::group(*this);
    Place::stretched(*m_pause, Config::UI_BG_LINELEFT, kPauseLine);
    m_pauseText = Place::label(*m_pause, "", kPauseLabel, { .size = 21 });
}

void PanelChess::addBoard()
{
    // The layers are added from back to front: road, cells, marks, piece. Walked segments join the
    // faint ones in this layer and so stay below the cells.
    m_trail = Place::group(*this, kBoard);
    for (int cell = 0; cell < m_cellCount; ++cell)
        addSegment(cell, *m_trail)->setAlpha(kRoadAlpha);
    addCells();
    m_marks = Place::group(*this, kBoard);
    for (int cell = 0; cell < std::min(m_walked, m_cellCount); ++cell)
        markWalked(cell);
    // The outer group carries the board's offset, so the piece itself moves in the coordinates of
    // the track.
    m_piece = Place::group(*Place::group(*this, kBoard));
    m_piece->name = "piece";
    m_piece->setScale(kPieceScale);
    m_piece->setTouchable(false);
    Place::effect(*m_piece, Config::EFFECT_CHESS_CURSOR, {});
    // With m_walked cells behind it the piece stands on the point of that number: after 3 cells on
    // point 3, where cell 2 is. At 0 it waits a little to the left of the start.
    const Point place = kTrack[std::min(m_walked, m_cellCount)];
    m_piece->setPosition(place.x - (m_walked == 0 ? kBeforeStart : 0), place.y);
}

void PanelChess::addCells()
{
    const auto cells = Place::group(*this, kBoard);
    Place::picture(*cells, "ui_bm_chess_hole", kTrack[0], kHoleScale);
    int circles = 0; // Since the last reward.
    for (int cell = 0; cell < m_cellCount; ++cell) {
        const Point place = kTrack[cell + 1];
        const auto gifts = Rewards::sorted(ModelChess::cells()[cell], Tools::getCostIndex);
        const auto icon = gifts.empty()
            ? nullptr
            : Tools::getIcon(*cells, gifts[0].id, gifts[0].count, /*isSmall*/ false, /*isTouch*/ true);
        // Only the first gift in sorted order is drawn, even if the cell holds several. Pictures
        // are placed by their centre, but the icon by its corner, hence the half size taken off.
        if (icon) {
            icon->setScale(kGiftSize / ItemCell::kSize);
            icon->setPosition(place.x - kGiftSize / 2, place.y - kGiftSize / 2);
            circles = 0;
        } else {
            // Cells without an icon take the circle pictures in turn, 0, 1, 2, 0, and a gift
            // starts the turn again.
            const String circle = numbered(Config::UI_BG_CHESS_CIRCLE_, circles++ % kCircleKinds);
            Place::picture(*cells, circle, place, kCircleScale);
        }
    }
}

Ref<Node> PanelChess::addSegment(int cell, Container& layer)
{
    const auto [length, angle] = rules().getAngleAndLength(kTrack[cell], kTrack[cell + 1]);
    const auto segment = Tools::getImage(Config::UI_BG_CHESS_LINE, kTrack[cell].x, kTrack[cell].y);
    // With the pivot at half its height the line turns about the middle of its left end, which
    // lies on the first point. Its width is the distance between the points, so it ends on the
    // second.
    segment->setPivotY(segment->height() / 2);
    segment->setWidth(length);
    segment->setRotation(angle);
    layer.addChild(segment);
    return segment;
}

void PanelChess::markWalked(int cell)
{
    addSegment(cell, cell == 0 ? *m_marks : *m_trail); // The first one comes out of the hole.
    if (rules().checkHasGift(cell)) {
        const Point place = kTrack[cell + 1];
        Place::picture(
            *m_marks, Config::UI_BG_SELECT, { place.x + kMarkOffset, place.y + kMarkOffset }, kMarkScale);
    }
}

void PanelChess::roll()
{
    // All cells of the settings count here, not just those drawn, or the last rewards could not be
    // reached on a short track.
    const int cells = ModelChess::cells().size();
    if (model<ModelActivity>().getOverTime(ModelActivity::kChess) < 0)
        toast(kOverText);
    else if (rules().checkIsCD())
        toast(kTooSoonText);
    else if (std::max(m_walked, ModelChess::walked()) >= cells)
        toast(kFinishedText);
    else
        m_command->viewDispatch("play", Value::record());
}

void PanelChess::showEffect(int steps, const Value& delta)
{
    receive(); // What the roll before has brought, if that is still waiting.
    // The place has not grown, so there is no walk to wait for.
    if (steps <= 0) {
        Rewards::receive(delta);
        return;
    }
    // From here until receive() the reward exists only in this field.
    m_delta = delta;
    // Neither a new roll nor the close button may cut into the walk; arrive() frees both again.
    setBtnTouchable(false);
    const auto veil = Place::group(*this, { kWidth / 2, kHeight / 2 });
    // The veil's origin is the middle of the panel, so the black sheet is moved back by half the
    // stage to cover all of it.
    const auto black = make<Quad>(_gameModel->stageWidth, _gameModel->stageHeight, 0, kVeilAlpha);
    black->setPosition(-_gameModel->stageWidth / 2, -_gameModel->stageHeight / 2);
    veil->addChild(black);
    // There are pictures for up to six pips: 9 steps show "lucky6", and the piece still walks all
    // 9.
    EffectManager::instance().addEffectOne(
        Value::record({ { "id", "lucky" + std::to_string(std::min(steps, kMostPips)) }, { "rid", "ui" },
            { "loop", -2 }, { "par", veil }, { "isg", 1 } }));
    delayedCall(kDiceSeconds,
        [this, veil, steps] {
            veil->removeFromParent(Disposal::Dispose);
            setStatus(steps);
        },
        { .owner = this });
}

void PanelChess::setStatus(int steps)
{
    m_stepsLeft = steps;
    // Each step waits first, so the piece rests between hops: 0.5 s of waiting against a hop of
    // 0.2 s.
    delayedCall(kStepSeconds, [this] { step(); }, { .owner = this });
}

void PanelChess::step()
{
    // The drawn road has ended. What the roll still adds lies on cells that are not shown, so the
    // count jumps to the record and the walk ends early.
    if (m_walked >= m_cellCount) {
        m_walked = std::max(m_walked, ModelChess::walked());
        arrive();
        return;
    }
    // The cell is marked by its old number, then the count moves on: at 4, cell 4 is marked and
    // the piece hops to point 5, where that cell lies.
    markWalked(m_walked++);
    const Point place = kTrack[m_walked];
    Tween::to(*m_piece, kHopSeconds, { { "x", place.x }, { "y", place.y } }, { .easing = "easeOut" });
    if (m_stepsLeft > 1)
        setStatus(m_stepsLeft - 1);
    else
        arrive();
}

void PanelChess::arrive()
{
    checkObtained();
    setBtnTouchable(true);
    delayedCall(kStepSeconds, { this, &PanelChess::receive }, { .owner = this });
}

void PanelChess::receive()
{
    // The field is emptied before the reward is handed over, so a later call finds nothing and
    // cannot pay twice.
    if (const Value delta = std::exchange(m_delta, {}))
        Rewards::receive(delta);
}

void PanelChess::updateTimes()
{
    // Before the first roll this is 0, which hides the line just as a pause that has passed does.
    const double left = rules().getCDTime();
    m_pause->setVisible(left > 0);
    m_pauseText->setText(left > 0 ? msg(kPauseText, { Tools::formatTime(left) }) : "");
}

void PanelChess::setBtnTouchable(bool isTouchable)
{
    m_roll->setTouchable(isTouchable);
    _close->setTouchable(isTouchable);
}

// Goes by the cells walked on screen, so the button does not give away a reward before the piece
// gets there.
void PanelChess::checkObtained() { m_obtained->setVisible(!rules().giftsOfFirst(m_walked).isEmpty()); }

void PanelChess::showObtained()
{
    announce(MainEvent::SHOW_GIFTS,
        Value::record({ { "title", msg(kObtainedTitleText) }, { "data", rules().giftsOfFirst(m_walked) } }));
}
