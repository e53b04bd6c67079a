/*
 * Builds the window in which heroes are put into a front and a back row before a fight, for a
 * defence, or for the three teams of a mine. The type and signType of ModelPVE choose the variant,
 * and with it the seats, the labels, the fields and the list of heroes. initTeam has to run first,
 * since the window is laid out by its seat counts; addWindow then makes the labels that
 * updatePower fills. _teamIds is the team on show, and in the mine setup _graveTeams holds all
 * three, with _graveIndex naming the shown one.
 */
#include "game/view/panel/pve/PanelEmbattle.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/pve/MineYield.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/StageParts.h"
#include "game/view/panel/pve/StageRules.h"
#include "game/view/panel/pvp/ArenaParts.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"

using namespace StageParts;

namespace {

// Exists for its initialiser, which registers the name that PanelCombatInfo::openFormation passes
// to showPanel.
const bool isRegistered
    = registerPanel<PanelEmbattle>("PanelEmbattle", { .hidesMenu = true, .keepsLast = true });

constexpr int kTitleText = 20115, kDefenceText = 20698, kStartText = 20045, kRobText = 22710,
              kSaveText = 22723;
// The texts of the three teams follow each other from kFirstTeamText, which is used with the
// team's index added.
constexpr int kPowerText = 21014, kMineLevelText = 35148, kFirstTeamText = 22733, kStandardText = 22790;
constexpr int kRowTexts[] { 21701, 21702 }, kOneSeatTexts[] { 21713, 21714 };
constexpr int kDragFunction = 113;
// kMostSeats is for both rows together.
constexpr int kMostSeats = 5, kMineTeams = 3;
constexpr double kHandSeconds = 0.3;

constexpr double kWidth = 620, kFreeHeight = 180, kMostHeight = 900;
constexpr double kLower = 24; // The back button stays clear of the currencies.
constexpr double kMargin = 25;
constexpr int kTextSize = 22, kPowerSize = 26;
constexpr Rect kScene { 16, 76, 588, 200 };
constexpr double kHeadingY = 82, kHeadingHeight = 30, kHeadingPerSeat = 114;
constexpr double kHeadingEnd = 40, kHeadingMiddle = 100;
constexpr Rect kInfo { kMargin, 278, 570, 34 };
constexpr double kPowerHeight = 44;
constexpr double kGridMargin = 16, kGridPadding = 12, kGridAcross = 20, kGridDown = 10;
constexpr Point kButtonSize { 210, 74 };
constexpr double kFootHeight = 104;

constexpr Point kTabs { 30, 14 }, kTabSize { 142, 60 };
constexpr double kPowersY = 312, kPowersHeight = 72, kPowerColumn = 142, kPowerLabelHeight = 38;
// From the top of the foot
constexpr Point kBadge { 34, 32 }, kGoldIcon { 122, 8 }, kRelicIcon { 122, 48 };
constexpr Rect kAmount { 46, 0, 190, 40 }; // From its icon.

// Three teams of two rows, whatever the store holds.
Value completeTeams(const Value& stored)
{
    // A missing row becomes an empty list. A store with only the team [[7, 9], [4]] gives that
    // team and two more with two empty rows each.
    const auto row = [](const Value& ids) { return ids.isList() ? ids : Value::list(); };
    const Value teams = Value::list();
    for (int team = 0; team < kMineTeams; ++team)
        teams.push(Value::list({ row(stored[team][0]), row(stored[team][1]) }));
    return teams;
}

// Both the info line and the choice of heroes use this, so the level shown is the one asked for.
int mineLevel() { return systemConstant("grave")["avatar_limit_lv"].toInt(); }

}

PanelEmbattle::PanelEmbattle()
    : m_pve(model<ModelPVE>())
{
}

PanelEmbattle::~PanelEmbattle() = default;

// These three are worked out from the model at each call. type and signType must not change while
// the window is open: updatePower would then write to labels that addWindow has not made.
bool PanelEmbattle::isDefence() const { return m_pve.type == ModelPVE::PVP && m_pve.signType == 1; }
bool PanelEmbattle::isMineSetup() const { return m_pve.type == ModelPVE::GRAVEORE && m_pve.signType == 0; }
bool PanelEmbattle::isRobbery() const { return m_pve.type == ModelPVE::GRAVEORE && !isMineSetup(); }

void PanelEmbattle::init()
{
    Tutorial::advanceAny();
    // The order is needed: the headings use the seat counts from initTeam, and updatePower writes
    // to labels made in addWindow.
    initTeam();
    addWindow();
    m_seats = make<Container>();
    addChild(m_seats);
    showTeam();
    bind();
    updatePower();
    if (!isDefence())
        showHand();
    if (userModel().getUnlock(kDragFunction))
        m_seats->on(TouchEvent::kType, this, &PanelEmbattle::item_Touch);

    m_listeners.add(
        MainEvent::PVE_CHANGEEMBATTLE_TOTEAM, { this, &PanelEmbattle::PVE_CHANGEEMBATTLE_TOTEAM });
    m_listeners.add(
        MainEvent::PVE_CHANGEEMBATTLE_TOAVATAR, { this, &PanelEmbattle::PVE_CHANGEEMBATTLE_TOAVATAR });
}

void PanelEmbattle::clear()
{
    m_listeners.clear();
    // Pending calls go before the parts they use; that of showHand reads m_enter.
    removeTweensOf(*this);
    Tools::clearDisplayObject(m_seats);
    _teams = {};
    m_dragged = nullptr;
    PanelBase::clear();
}

void PanelEmbattle::initTeam()
{
    ModelUser& user = userModel();
    // Before the test below, so that the standard 3 and 2 fill in only where no seats are known.
    if (isDefence())
        m_pve.teamDisn = ArenaParts::seats();
    if (!m_pve.teamDisn.isList())
        m_pve.teamDisn = Value::list({ 3, 2 });
    // The front row is served first and the back row gets what is left of five: 4 and 3 become 4
    // and 1. Only m_seatCounts is limited, the model keeps its values.
    const int front = std::clamp(m_pve.teamDisn[0].toInt(), 0, kMostSeats);
    m_seatCounts = { static_cast<size_t>(front),
        static_cast<size_t>(std::clamp(m_pve.teamDisn[1].toInt(), 0, kMostSeats - front)) };

    if (isMineSetup()) {
        // Completed first, so that a player with fewer stored teams can still open each tab.
        _graveTeams = completeTeams(user.getEmbattleId());
        _teamIds = _graveTeams[_graveIndex];
    } else {
        _teamIds = m_pve.isCampaign() ? user.getCurrentTeamIds(m_pve.type) : user.getEmbattleId();
    }
}

// The window

void PanelEmbattle::addWindow()
{
    // The height follows the stage: 960 gives 780, while 1136 would give 956 and is cut to 900.
    // The mine setup has no title, as its tabs stand at the top.
    initPop({ .title = isMineSetup() ? String() : msg(isDefence() ? kDefenceText : kTitleText),
        .w = kWidth,
        .h = std::min(_gameModel->stageHeight - kFreeHeight, kMostHeight),
        .bgType = 1,
        .closeType = 1 });
    setY(y() + kLower);
    _close->name = "back";
    _close->setVisible(!isDefence());
    addChild(Tools::getImage("ui_bg_em_scene", kScene.x, kScene.y));
    addHeadings();
    addInfoLine();

    // Measured from the bottom, so it needs the height set by initPop. With a height of 780 the
    // foot begins at 676.
    const double footY = height() - kFootHeight;
    // Room for the info line is kept only in these two variants. With the power line below it the
    // list starts at 312 + 44 = 356, otherwise at 278 + 44 = 322.
    double gridY = m_pve.type == ModelPVE::GRAVE || isRobbery() ? kInfo.bottom() : kInfo.y;
    Rect button { (kWidth - kButtonSize.x) / 2, footY + (kFootHeight - kButtonSize.y) / 2 - 4, kButtonSize.x,
        kButtonSize.y };
    if (isMineSetup()) {
        addMineFields();
        gridY = kPowersY + kPowersHeight;
        // Moved from the middle to the right edge, since the badge and the two amounts take the
        // left of the foot.
        button.x = kWidth - kMargin - kButtonSize.x;
    } else {
        m_power = Place::label(*this, "", { 0, gridY, kWidth, kPowerHeight },
            { .size = kPowerSize, .color = Config::COLOR_5D2800, .align = "center" });
        m_power->setFontBold(true);
        gridY += kPowerHeight;
    }
    // The list gets whatever height remains between the fields and the foot, so on a low stage it
    // alone shrinks.
    const Rect grid { kGridMargin, gridY, kWidth - 2 * kGridMargin, footY - gridY };
    Place::plate(*this, Config::UI_BG_EMBG, grid);
    ListLayout tiles = tiledRowsLayout();
    tiles.gapAcross = kGridAcross;
    tiles.gapDown = kGridDown;
    tiles.verticalAlign = RowAlign::Start;
    setList(grid.x, grid.y + kGridPadding, grid.width, grid.height - 2 * kGridPadding, tiles);

    const int label = isMineSetup() ? kSaveText : isRobbery() ? kRobText : kStartText;
    m_enter
        = Place::button(*this, msg(label), C_Button::NORMAL, button, { this, &PanelEmbattle::enter_Click });
    m_enter->name = "enter";
    ignoreSecondTap(*m_enter);
}

void PanelEmbattle::addHeadings()
{
    for (const size_t row : { kFront, kBack }) {
        if (m_seatCounts[row] == 0)
            continue;
        // Five seats of 114 fill the 570 between the margins. With 3 and 2 the front heading
        // covers 253 to 595 and the back one 25 to 253, so they meet without a gap.
        const double span = kHeadingPerSeat * static_cast<double>(m_seatCounts[row]);
        const Rect box { row == kFront ? kWidth - kMargin - span : kMargin, kHeadingY, span, kHeadingHeight };
        const auto band = Tools::getThreeSliceImage(
            numbered(Config::UI_BG_LINE_5_, row == kFront), kHeadingEnd, kHeadingMiddle, box.x, box.y);
        band->setWidth(span);
        addChild(band);
        Place::label(*this, msg((m_seatCounts[row] == 1 ? kOneSeatTexts : kRowTexts)[row]), box,
            { .size = kTextSize, .align = "center" });
    }
}

void PanelEmbattle::addInfoLine()
{
    // The mine's level is shown both for its setup and for a robbery. In the setup the line lies
    // just above the power columns.
    if (m_pve.type == ModelPVE::GRAVEORE)
        Place::label(*this, msg(kMineLevelText, { mineLevel() }), kInfo,
            { .size = kTextSize, .color = Config::COLOR_B31806, .align = "center" });
    else if (m_pve.type == ModelPVE::GRAVE && m_pve.cycleSel["desc"])
        Place::label(*this, msg(m_pve.cycleSel["desc"]), kInfo,
            { .size = kTextSize, .color = Config::COLOR_B31806, .align = "center" });
}

void PanelEmbattle::addMineFields()
{
    const Value names = Value::list();
    const auto addColumn = [this](int column, const String& heading) {
        // Column 0 is the standard and the teams take 1 to 3, at x 167, 309 and 451.
        Rect box { kMargin + column * kPowerColumn, kPowersY, kPowerColumn,
            kPowersHeight - kPowerLabelHeight };
        Place::label(
            *this, heading, box, { .size = kTextSize, .color = Config::COLOR_BLACK, .align = "center" });
        // The number's box keeps the size of the heading's and begins 4 above its lower edge, at
        // 342.
        box.y = box.bottom() - 4;
        const auto number = Place::label(
            *this, "", box, { .size = kPowerSize, .color = Config::COLOR_5D2800, .align = "center" });
        number->setFontBold(true);
        return number;
    };
    m_standard = addColumn(0, msg(kStandardText));
    for (int team = 0; team < kMineTeams; ++team) {
        names.push(msg(kFirstTeamText + team));
        m_teamPowers[static_cast<size_t>(team)] = addColumn(team + 1, msg(kFirstTeamText + team));
    }
    setTabBar(kTabs.x, kTabs.y, names, { this, &PanelEmbattle::tab_Change }, {}, kTabSize.x, kTabSize.y);
    _tabBar->name = "teams";

    const double footY = height() - kFootHeight;
    // A first picture only; updatePercent sets the one that fits the yield.
    m_rewardBadge = Tools::getImage(numbered(Config::UI_BG_DOUBLE_REWARD, 0), kBadge.x, footY + kBadge.y);
    addChild(m_rewardBadge);
    const auto addAmount = [&](const char* currency, Point icon) {
        addChild(Tools::getImage(Tools::getCostTypeRes(currency), icon.x, footY + icon.y));
        return Place::label(*this, "", { icon.x + kAmount.x, footY + icon.y, kAmount.width, kAmount.height },
            { .size = kPowerSize, .color = Config::COLOR_5D2800 });
    };
    m_gold = addAmount("gold", kGoldIcon);
    m_relicMoney = addAmount("horcrux_money", kRelicIcon);
}

void PanelEmbattle::showHand()
{
    if (!_guideModel->isHandGuide())
        return _guideModel->hideHandGuide();
    const auto point = [this] {
        // The position is read when the call runs. In the centred case it is 205 + 105 = 310, the
        // middle of the window.
        _guideModel->showHandGuide(this, m_enter->x() + kButtonSize.x / 2, m_enter->y() + kButtonSize.y / 2);
    };
    delayedCall(kHandSeconds, point, { .owner = this });
}

// The heroes to choose from

std::vector<Ref<AvatarData>> PanelEmbattle::eligibleHeroes() const
{
    ModelUser& user = userModel();
    // Hell, robbery and mine setup pass a level from the configuration and do not look at
    // m_pve.sex; the other variants pass that and level 0.
    if (m_pve.type == ModelPVE::HELL)
        return user.getAvatarsEmbattleHpMp(_gameModel->cfg_Hell["avatar_min_lv"].toInt(), EM_OUTTEAM);
    if (isRobbery())
        return user.getAvatarsEmbattleHpMp(mineLevel(), EM_OUTTEAM);
    if (isMineSetup())
        return user.getAvatarsEmbattle(ModelPVE::kAnySex, true, mineLevel(), EM_OUTTEAM);
    return user.getAvatarsEmbattle(m_pve.sex, true, 0, EM_OUTTEAM);
}

void PanelEmbattle::bind()
{
    const Value tiles = Value::list();
    // The tiles hold the hero objects themselves, which is why markTile can change a hero through
    // getItem.
    for (const auto& hero : eligibleHeroes())
        tiles.push(Value::owning(hero));
    setTimeList<ItemIcon>(tiles, { .autoMove = false });
}

std::optional<Point> PanelEmbattle::markTile(const String& id, bool isSeated)
{
    // The list has no count here: the first index that yields no hero ends the search.
    for (int index = 0; AvatarData* const hero = getItem(index).as<AvatarData>(); ++index) {
        if (hero->id != id)
            continue;
        // The hero is changed even if no tile shows it at the moment; the caller then gets no
        // point.
        hero->select = isSeated;
        hero->teamIndex = _graveIndex;
        hero->tag = isSeated ? EM_INTEAM : EM_OUTTEAM;
        if (const auto tile = dynamic_cast<ItemIcon*>(_list->rowAt(index))) {
            tile->initUI();
            // In the window's coordinates: a list at y 334, a tile at 260 and a scroll of 100 give
            // 494.
            return Point { _list->x() + tile->x(), _list->y() + tile->y() - _list->scrollY() };
        }
    }
    return {};
}

// Numbers

int PanelEmbattle::getPowerAll() const { return StageRules::sumPower(_teamIds); }

void PanelEmbattle::updatePower()
{
    // The mine setup has no m_power, only the columns of addMineFields.
    if (isMineSetup())
        updatePercent();
    else
        m_power->setText(msg(kPowerText, { getPowerAll() }));
}

void PanelEmbattle::updatePercent()
{
    // Counts all three teams from _graveTeams, so a changed seat must be in there before this
    // runs.
    const MineYield yield = MineYield::of(_graveTeams);
    m_standard->setText(std::to_string(yield.standard));
    // yield.powers must not be longer than the three labels that addMineFields makes.
    for (size_t team = 0; team < yield.powers.size(); ++team) {
        m_teamPowers[team]->setText(std::to_string(yield.powers[team]));
        // A team that just reaches the standard already has the normal colour; only less than that
        // is marked.
        m_teamPowers[team]->setFontColor(
            yield.powers[team] >= yield.standard ? Config::COLOR_5D2800 : Config::COLOR_B31806);
    }
    m_gold->setText(std::to_string(yield.gold));
    m_relicMoney->setText(std::to_string(yield.relicMoney));
    m_rewardBadge->setTexture(Tools::getTexture(numbered(Config::UI_BG_DOUBLE_REWARD, !yield.isDoubled)));
}

void PanelEmbattle::tab_Change(Event&)
{
    const int chosen = _tabBar->selectedIndex();
    // Also ends the call if putting the tab back below should report a change again.
    if (chosen == _graveIndex)
        return;
    // The team being left has to pass checkTeam first. If it fails, the tab returns to it and its
    // seats stay on show.
    if (!_isComplete || !checkTeam(_graveIndex > 0))
        return _tabBar->setSelectedIndex(_graveIndex);
    // The index changes before the team is fetched by it, and both before showTeam. The numbers
    // need no update, as they cover all three teams.
    _graveIndex = chosen;
    _teamIds = _graveTeams[_graveIndex];
    showTeam();
}
