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
constexpr double kTextX = 15, kTextWidth = 270, kStoryHeight = 55, kInfoHeight = 30, kTallestText = 600;
constexpr double kStatsWidth = 280, kStatHeight = 25;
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
    m_sheet = Place::group(*view);
    fill();
    listen(MainEvent::ROLE_UPDATEDETAIL, { this, [this](const Value&) { fill(); } });
    listen(MainEvent::ROLE_UPDAEINFO, { this, &PanelRoleDetail::ROLE_UPDAEINFO });
}

void PanelRoleDetail::ROLE_UPDAEINFO(const Value&)
{
    heroes().reselect();
    fill();
}

// Each text takes the room that it needs: stories and the number of stats differ from hero to hero.
void PanelRoleDetail::fill()
{
    m_sheet->removeChildren(Disposal::Dispose);
    double y = addBand(kStoryText, kBand.y) + kGap;
    if (const WarriorConfig* config = hero().config()) {
        y = addParagraph(config->desc, Config::COLOR_WHITE, y, kStoryHeight);
        y = addParagraph(config->info, Config::COLOR_EFC293, y, kInfoHeight);
    }
    y = addBand(kStatsText, y) + kGap;
    const String stats = hero().getAttrs();
    const auto lines = static_cast<double>(std::ranges::count(stats, '\n'));
    Place::label(*m_sheet, Tools::formatColor(stats, Config::COLOR_ROLEATTRS, kTextSize),
        { kTextX, y, kStatsWidth, lines * kStatHeight + kGap },
        { .size = kTextSize, .vAlign = "top", .isMarkup = true });
}

double PanelRoleDetail::addBand(int title, double top)
{
    Place::stretched(*m_sheet, Config::UI_BG_HALF, { kBand.x, top, kBand.width, kBand.height });
    Place::label(*m_sheet, msg(title), { kBand.x + kTitleInset, top, kTextWidth - kTitleInset, kBand.height },
        { .size = kTextSize, .color = Config::COLOR_EFC293, .isBold = true });
    return top + kBand.height;
}

double PanelRoleDetail::addParagraph(const String& text, uint32_t color, double top, double leastHeight)
{
    const LabelStyle look { .size = kTextSize, .color = color, .vAlign = "top" };
    const auto trial = Place::label(*m_sheet, text, { kTextX, top, kTextWidth, kTallestText }, look);
    const double height = std::max(trial->textBounds().bottom() + kGap, leastHeight);
    trial->removeFromParent(Disposal::Dispose);
    Place::label(*m_sheet, text, { kTextX, top, kTextWidth, height }, look);
    return top + height;
}
