/*
 * Lays out the hero's two texts and its stats on one sheet inside a scroll view, then only
 * replaces the text of the three labels. Another hero refreshes all of them through showTexts(),
 * while a change to the same hero goes through ROLE_UPDAEINFO() and renews the stats alone.
 */
#include "game/view/panel/roleinfo/PanelRoleDetail.h"

#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_ScrollContainer.h"
#include "game/view/control/Place.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"

using namespace role;

namespace {

const bool isRegistered = registerPanel<PanelRoleDetail>("PanelRoleDetail");

constexpr int kStoryText = 20129, kStatsText = 20130;
constexpr Rect kFrame { 0, 20, 300, 360 }, kFrameGrid { 90, 70, 20, 20 }, kView { 0, 23, 305, 355 };
constexpr Rect kBand { 5, 15, 290, 34 };
constexpr double kTitleInset = 20, kGap = 10;
constexpr Rect kLine { 15, 59, 270, 55 }, kStory { 15, 114, 270, 85 };
// The paper reaches 2 beyond the story text above and below: 112 to 201 around 114 to 199.
constexpr Rect kPaper { 5, 112, 290, 89 }, kPaperGrid { 95, 36, 16, 8 };
constexpr double kStatsBandY = 209, kStatsX = 5, kStatsWidth = 280, kStatHeight = 25;
constexpr int kTextSize = 20;

}

PanelRoleDetail::PanelRoleDetail() = default;
PanelRoleDetail::~PanelRoleDetail() = default;

void PanelRoleDetail::init()
{
    initTab();
    const auto frame = Tools::getNineSliceImage("ui_bg_0010", kFrameGrid, kFrame.x, kFrame.y);
    frame->setWidth(kFrame.width);
    frame->setHeight(kFrame.height);
    addChild(frame);
    const auto view = make<C_ScrollContainer>(kView.width, kView.height);
    view->setPosition(kView.x, kView.y);
    addChild(view);
    const auto sheet = Place::group(*view);
    addBand(*sheet, kStoryText, kBand.y);
    m_line = Place::label(*sheet, "", kLine, { .size = kTextSize });
    const auto paper = Tools::getNineSliceImage("ui_bg_chat", kPaperGrid, kPaper.x, kPaper.y);
    paper->setWidth(kPaper.width);
    paper->setHeight(kPaper.height);
    sheet->addChild(paper);
    m_story = Place::label(*sheet, "", kStory, { .size = kTextSize, .color = Config::COLOR_BLACK });
    addBand(*sheet, kStatsText, kStatsBandY);
    // Each line break counts as one row of 25, so a text with 8 of them makes the label 200 high.
    // The count is taken from the hero shown at opening.
    const auto lines = static_cast<double>(std::ranges::count(hero().getAttrs(), '\n'));
    m_stats = Place::label(*sheet, "",
        { kStatsX, kStatsBandY + kBand.height + kGap, kStatsWidth, lines * kStatHeight },
        { .size = kTextSize, .vAlign = "top", .isMarkup = true });
    showTexts();
    listen(MainEvent::ROLE_UPDATEDETAIL, { this, [this](const Value&) { showTexts(); } });
    listen(MainEvent::ROLE_UPDAEINFO, { this, &PanelRoleDetail::ROLE_UPDAEINFO });
}

void PanelRoleDetail::ROLE_UPDAEINFO(const Value&)
{
    // Reselecting comes first so that the stats are read from the fresh hero. It also keeps the
    // previous one in selectOld.
    heroes().reselect();
    showStats();
}

void PanelRoleDetail::showTexts()
{
    // Without a config both texts are emptied, so that those of the hero shown before do not
    // remain.
    const WarriorConfig* config = hero().config();
    m_line->setText(config ? config->desc : String());
    m_story->setText(config ? config->info : String());
    showStats();
}

void PanelRoleDetail::showStats()
{
    // formatColor() produces markup, which is why the label was made with isMarkup.
    m_stats->setText(Tools::formatColor(hero().getAttrs(), Config::COLOR_ROLEATTRS, kTextSize));
}

void PanelRoleDetail::addBand(Container& sheet, int title, double top)
{
    Place::stretched(sheet, Config::UI_BG_HALF, { kBand.x, top, kBand.width, kBand.height });
    // The width shrinks by the same 20 as the start moves in, so the title's box still ends with
    // the band, at 295.
    Place::label(sheet, msg(title), { kBand.x + kTitleInset, top, kBand.width - kTitleInset, kBand.height },
        { .size = kTextSize, .color = Config::COLOR_EFC293, .isBold = true });
}
