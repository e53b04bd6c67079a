/*
 * Plays back the result of a sweep as a chain of delayed steps. nextSweep() adds a header, the
 * gains and empty frames, frameGrown() follows, and nextCell() comes back through popIn() until
 * every drop has a cell, then returns to nextSweep(). When no sweep is left, addExtras() sends the
 * extra items through the same cells and the chain ends in addConfirm(). All parts are stacked at
 * m_end, the bottom edge so far, while m_drops and m_shown belong to the block being built, so two
 * blocks must not be built at once.
 */
#include "game/view/panel/pve/PanelSweepReward.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Place.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/StageRules.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

using StageRules::Elite;

namespace {

const bool isRegistered = registerPanel<PanelSweepReward>("PanelSweepReward");

constexpr int kTitleText = 20939, kSweepText = 30221, kNothingText = 20618, kExtrasText = 20636;
constexpr int kConfirmText = 20081;
// It cannot be left while it builds up, so a reply is shown only so far.
constexpr int kMostSweeps = 50;
constexpr size_t kMostDrops = 500, kDropsOneByOne = 30;

constexpr Point kSize { 580, 650 };
constexpr double kListY = 70, kListHeight = kSize.y - 80;
constexpr int kTextSize = 25;
constexpr double kHeaderY = 6, kHeaderHeight = 46, kGainsHeight = 44, kExtrasGap = 10, kBlockGap = 8;
constexpr double kExpX = 130, kGoldX = 330, kAmountX = 48, kAmountWidth = 140;
constexpr size_t kColumns = 5;
constexpr double kCellsX = 20, kColumnStep = ItemCell::kSize + 20, kRowStep = ItemCell::kSize + 30;
constexpr double kFrameHeight = kRowStep - 10;
constexpr Point kConfirmSize { 170, 60 };
constexpr double kConfirmLower = 60, kConfirmRoom = 96;

constexpr double kFrameScale = 1.3, kCellScale = 1.5, kNothingScale = 2;
// The first frame time is a little longer than the tween of a frame, so the frames have settled
// before cells or text appear on them.
constexpr double kFirstFrameSeconds = 0.21, kFrameSeconds = 0.2, kScrollSeconds = 0.2, kStepSeconds = 0.1;
constexpr int kBlocksInView = 2;

void addDrops(std::vector<std::pair<String, int>>& drops, const Value& counts)
{
    if (!counts.isRecord())
        return;
    // The limit counts what is in the vector already, so it holds for a whole block even when a
    // sweep is a list of many records.
    for (const auto& [id, count] : counts.entries())
        if (drops.size() < kMostDrops)
            drops.emplace_back(id.toText(), count.toInt());
}

}

void PanelSweepReward::init()
{
    initPop({ .title = msg(kTitleText), .w = kSize.x, .h = kSize.y, .bgType = 102 });
    // The frame lets through what lies under it, and the stage has drops of its own there.
    setChildIndex(*Place::plate(*this, "ui_bg_0004", { 2, 2, kSize.x - 4, kSize.y - 4 }), 0);
    // The way out is the confirm button, which comes at the end of the chain.
    _close->setVisible(false);
    m_blocks = make<ScrollContainer>(kSize.x, kListHeight);
    m_blocks->setY(kListY);
    m_blocks->setHorizontalPolicy(ScrollPolicy::Off);
    m_blocks->setElasticEdges(false);
    m_blocks->setSnapsToUnits(true);
    m_blocks->setTouchable(false);
    addChild(m_blocks);
    m_extent = make<Quad>(1, 1, 0, 0);
    m_blocks->addChild(m_extent);
    m_sweeps = model<ModelPVE>().sweepReward;
    nextSweep();
}

// The blocks

void PanelSweepReward::nextSweep()
{
    // A missing reply, an empty list and the fiftieth block all end the sweeps here; the extras
    // follow in each case.
    if (!m_sweeps.isList() || m_sweeps.isEmpty() || count == kMostSweeps)
        return after(kStepSeconds, &PanelSweepReward::addExtras);
    const Value sweep = m_sweeps[0];
    m_sweeps.erase(0);
    // Only a missing value counts as empty-handed and gets the text. An empty record gets an empty
    // frame alone.
    m_isEmptyHanded = sweep.isNone();
    m_drops.clear();
    // addDrops() passes over what is not a record, so for a list this call adds nothing and the
    // loop below does the work.
    addDrops(m_drops, sweep); // All in one, or a list with a record for each.
    for (const Value& drop : sweep.items())
        addDrops(m_drops, drop);
    // Otherwise gift_len stays 0, and addConfirm() then leaves m_sweep_one as it is.
    if (model<ModelPVE>().m_sweep_one)
        gift_len = static_cast<int>(m_drops.size());
    addHeader(msg(kSweepText, { ++count }));
    addGains();
    addFrames(kFirstFrameSeconds, &PanelSweepReward::frameGrown);
    // The first two blocks are brought into view at once; from the third on, frameGrown() scrolls
    // after the frames have grown.
    if (count <= kBlocksInView)
        scrollToEnd(0);
}

void PanelSweepReward::addGains()
{
    // The amounts come from the selected stage and not from the reply, so each block shows the
    // same ones.
    const auto add = [this](const char* currency, Elite factor, double x) {
        const int amount = StageRules::scaledIfElite(model<ModelPVE>().select[currency], factor);
        m_blocks->addChild(Tools::getImage(Tools::getCostTypeRes(currency), x, m_end + 2));
        Place::label(*m_blocks, std::to_string(amount), { x + kAmountX, m_end, kAmountWidth, kGainsHeight },
            { .size = kTextSize });
    };
    add("exp", Elite::Exp, kExpX);
    add("gold", Elite::Gold, kGoldX);
    m_end += kGainsHeight;
}

void PanelSweepReward::frameGrown()
{
    if (count > kBlocksInView)
        scrollToEnd(kScrollSeconds);
    // With an empty record m_drops is empty too, and nextCell() goes straight on to the next
    // sweep.
    if (!m_isEmptyHanded)
        return nextCell();
    const auto nothing
        = Tools::getTextField(msg(kNothingText), -1, -1, kTextSize, true, Config::COLOR_YELLOW);
    nothing->setPosition(kSize.x / 2, m_frameY + kFrameHeight / 2);
    popIn(nothing, kNothingScale, 0, &PanelSweepReward::nextCell);
}

void PanelSweepReward::addExtras()
{
    m_drops.clear();
    addDrops(m_drops, model<ModelPVE>().expReward);
    // From here on nextCell() pauses after each cell and ends in addConfirm() instead of another
    // sweep.
    m_isExtra = true;
    if (m_drops.empty()) {
        scrollToEnd(kScrollSeconds);
        return addConfirm();
    }
    addHeader(msg(kExtrasText));
    m_end += kExtrasGap;
    addFrames(kFrameSeconds + kStepSeconds, &PanelSweepReward::nextCell);
    scrollToEnd(kScrollSeconds);
}

void PanelSweepReward::addConfirm()
{
    // The button reaches from m_end + 30 to m_end + 90, within the 96 that kConfirmRoom adds
    // below. That room has to be added before the scroll, or the button would stay out of view.
    const Rect box { (kSize.x - kConfirmSize.x) / 2, m_end + kConfirmLower - kConfirmSize.y / 2,
        kConfirmSize.x, kConfirmSize.y };
    Place::button(*m_blocks, msg(kConfirmText), C_Button::NORMAL1, box, [] {
        ViewManager::instance().closePanel(
            "PanelSweepReward", [] { announce(MainEvent::CHECK_SHOP_ISOPEN); });
    });
    m_end += kConfirmRoom;
    ModelPVE& pve = model<ModelPVE>();
    // A single sweep with six drops or more, which is more than one row, clears the flag.
    if (gift_len > static_cast<int>(kColumns))
        pve.m_sweep_one = false;
    scrollToEnd(kScrollSeconds); // A single short block leaves nothing to scroll.
    // Touches were off so that the player could not scroll against the chain; now nothing more is
    // added.
    m_blocks->setTouchable(true);
}

// Their parts

void PanelSweepReward::addHeader(const String& text)
{
    m_end += kHeaderY;
    m_blocks->addChild(Tools::getImage(Config::UI_BG_TITLE_7, kSize.x / 2, m_end + kHeaderHeight / 2, true));
    Place::label(
        *m_blocks, text, { 0, m_end, kSize.x, kHeaderHeight }, { .size = kTextSize, .align = "center" })
        ->shadowFilter(Config::COLOR_BLACK);
    m_end += kHeaderHeight;
}

// One for each row of cells.
void PanelSweepReward::addFrames(double seconds, Step grown)
{
    // Keeps the top of the first frame, since m_end moves on below while newCell() still has to
    // place cells from here.
    m_frameY = m_end;
    m_shown = 0;
    // The test for 0 gives a block without drops one frame as well. Twelve drops start frames at
    // 0, 5 and 10, which makes three.
    for (size_t first = 0; first == 0 || first < m_drops.size(); first += kColumns) {
        const auto frame
            = Tools::getImage(Config::UI_BG_OPENLINE, kSize.x / 2, m_end + kFrameHeight / 2, true);
        frame->setScale(kFrameScale);
        m_blocks->addChild(frame);
        Tween::to(
            *frame, kFrameSeconds, { { "scaleX", 1 }, { "scaleY", kFrameHeight / frame->unscaledHeight() } });
        m_end += kRowStep;
    }
    // The last step went 10 past the bottom of its frame. Taking that back leaves just kBlockGap,
    // 8, before the next block.
    m_end += kBlockGap - (kRowStep - kFrameHeight);
    after(seconds, grown);
}

void PanelSweepReward::nextCell()
{
    if (m_shown == m_drops.size())
        return m_isExtra ? addConfirm() : after(kStepSeconds, &PanelSweepReward::nextSweep);
    // The end of a long list comes at once.
    while (m_shown >= kDropsOneByOne && m_shown + 1 < m_drops.size())
        m_blocks->addChild(newCell());
    // This cell carries the chain on, so the loop above has to leave one over. With 100 drops the
    // first 30 pop in singly, the 31st to the 99th come together, and the 100th pops in here.
    popIn(newCell(), kCellScale, m_isExtra ? kStepSeconds : 0, &PanelSweepReward::nextCell);
}

Ref<Node> PanelSweepReward::newCell()
{
    const auto& [id, amount] = m_drops[m_shown];
    const auto item = make<EquipData>(id, amount);
    item->tag = "show_description";
    const auto cell = make<ItemEquip>();
    cell->setData(Value::owning(item));
    // The pivot in the middle lets popIn() shrink the cell around its centre, which is why half a
    // cell is added to the position. Drop 7, counted from 0, lands in column 2 of row 1.
    cell->setPivot(ItemCell::kSize / 2, ItemCell::kSize / 2);
    cell->setPosition(kCellsX + static_cast<double>(m_shown % kColumns) * kColumnStep + ItemCell::kSize / 2,
        m_frameY + static_cast<double>(m_shown / kColumns) * kRowStep + kFrameHeight / 2);
    ++m_shown;
    return cell;
}

void PanelSweepReward::popIn(const Ref<Node>& node, double scale, double pauseSeconds, Step next)
{
    node->setScale(scale);
    m_blocks->addChild(node);
    Tween::to(*node, kStepSeconds, { { "scaleX", 1 }, { "scaleY", 1 } });
    after(kStepSeconds + pauseSeconds, next);
}

void PanelSweepReward::after(double seconds, Step next)
{
    delayedCall(seconds, { this, next }, { .owner = this });
}

void PanelSweepReward::scrollToEnd(double seconds)
{
    // The extent has to grow first, as the target lies within the new height. With m_end at 900
    // and a list 570 high it is 330; shorter content stays at 0.
    m_extent->setHeight(m_end);
    m_blocks->scrollTo(0, std::max(0.0, m_end - kListHeight), seconds);
}
