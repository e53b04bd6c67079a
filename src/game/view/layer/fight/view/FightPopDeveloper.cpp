/*
 * Gives developers a list of stages to start, a viewer for units, and a damage log with a map
 * chooser on the pause menu. The first two go through toggleView, which closes what is open and
 * then either resumes a standing battle or prepares an empty view to fill. The log and the chooser
 * are instead added to a view that showPause has already opened.
 */
#include "game/view/layer/fight/view/FightPop.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Place.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/fight/view/ProgressBar.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorViewer.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/display/Image.h"
#include "platform/value/Sort.h"

namespace {

constexpr uint32_t kWhite = 0xFFFFFF;
constexpr int kGridFont = 15;

// Buttons in rows.
struct Grid {
    // The middle of the first button, and the distance to the next one, which is also the size of
    // each.
    Point first, step;
    int columns;

    Ref<C_Button> add(Container& parent, int index, const String& id, const char* skin,
        const Callback<void()>& onPress) const
    {
        // The index runs along a row before it starts the next. In kStages, index 12 is column 1
        // of row 1: its middle is (88, 152) and its corner (59, 136).
        const Point place { first.x + index % columns * step.x, first.y + index / columns * step.y };
        const auto button = Place::button(
            parent, id, skin, { place.x - step.x / 2, place.y - step.y / 2, step.x, step.y }, onPress);
        button->setFontSize(kGridFont);
        button->name = id;
        return button;
    }
};

constexpr Grid kStages { { 30, 120 }, { 58, 32 }, 11 };
constexpr Grid kMaps { { 40, 75 }, { 80, 40 }, 8 }; // Below the middle of the screen.

constexpr double kLogScale = 0.7, kLogTitleY = 130;
constexpr Point kLogRow { 220, 220 }; // Of the first one; x is its outer end, from the middle.
constexpr double kLogStep = 65, kLogNameY = -40, kLogNameWidth = 200;
constexpr Point kLogIcon { -5, -3 }, kLogNumber { 50, -25 };
constexpr Point kLogBar { 170, 20 };

// A shorter id yields a zero character, which matches no kind. An id that does match thus has at
// least two characters, and substr(2) in compareStages cannot throw.
char kindOf(const String& stage) { return stage.size() > 1 ? stage[1] : '\0'; }

// The stages of the campaign, small and big, go by their numbers.
double compareStages(const String& a, const String& b)
{
    // Two campaign ids compare by the number after the second character: "c012" against "c13" is
    // 12 - 3 = 9, so "c13" comes first, though as text it would be last. Other pairs compare as
    // text.
    const auto isCampaign = [](const String& id) { return kindOf(id) == '0' || kindOf(id) == '1'; };
    if (isCampaign(a) && isCampaign(b))
        return static_cast<double>(Value(a.substr(2)).toInt()) - Value(b.substr(2)).toInt();
    return a.compare(b);
}

// The running stage gets a tint of its own. For the rest the second character picks the factor to
// be doubled: '1' the first, '2' the second, '8' the third.
String tintOfStage(const String& id)
{
    const FightData* const running = CommandFight::instance->fightData();
    if (running && running->id == id)
        return Tools::getBlendMode({}, 2, 2, 1);
    const char kind = kindOf(id);
    return Tools::getBlendMode({}, kind == '1' ? 2 : 1, kind == '2' ? 2 : 1, kind == '8' ? 2 : 1);
}

// The rows of side 1 run to the right, those of side 2 to the left.
void addLogRow(Container& side, const Warrior& unit, Point start, double direction, int most)
{
    const auto name = make<C_TextField>(
        unit.warriorConfig().name, kLogNameWidth, -1, 20, kWhite, direction > 0 ? "left" : "right");
    // A text field is placed by its left edge, so on the right side it moves back by its whole
    // width to end at start.x.
    name->setPosition(direction > 0 ? start.x : start.x - kLogNameWidth, start.y + kLogNameY);
    side.addChild(name);

    // 300 of a greatest damage of 1200 fills a quarter. If nobody has done damage, the share is 0
    // and nothing is divided by zero.
    const double share = most > 0 ? static_cast<double>(unit.logDamage) / most : 0;
    const auto bar = make<ProgressBar>(ProgressLook { "bar3", "barBg", {}, 0.03, 0.03, 0, share });
    bar->setWidth(kLogBar.x);
    bar->setHeight(kLogBar.y);
    // Multiplying keeps the scale that the width has given and only flips the bar for side 2.
    bar->setScaleX(bar->scaleX() * direction);
    bar->setPosition(start.x + direction * kLogBar.x / 2, start.y);
    side.addChild(bar);

    Place::picture(
        side, WarriorBar::jobTexture(unit), { start.x + direction * kLogIcon.x, start.y + kLogIcon.y }, 0.6);

    // Without damage the row keeps its name, icon and empty bar, but shows no number.
    if (unit.logDamage == 0)
        return;
    const auto number = Tools::getTextField(std::to_string(unit.logDamage), -1, -1, 25, true, kWhite);
    number->setPosition(bar->x() + direction * kLogNumber.x, start.y + kLogNumber.y);
    side.addChild(number);
}

}

// True when the view is to be built; it then closes by the same function.
bool FightPop::toggleView(void (FightPop::*toggle)())
{
    // Whatever is open closes first, so that one view never lies on another.
    clearPause();
    // A battle that stood still means the call was meant to close: it resumes, and the caller must
    // build nothing.
    if (!PanelFight::isPlay) {
        PanelFight::autoPlay();
        return false;
    }
    PanelFight::stop();
    newShow();
    m_showSpr->setY(-ModelFight::TOP_HEIGHT);
    // Outside the fighting nothing pauses, and a toggle would open the view again.
    addBlack({ this, PanelFight::isPlay ? &FightPop::closePause : toggle });
    return true;
}

void FightPop::showCombat()
{
    if (!toggleView(&FightPop::showCombat))
        return;
    std::vector<String> stages = gameModel().cfg_Combat.keys();
    sortWith(stages, compareStages);
    int index = 0;
    for (const String& id : stages) {
        // The id is captured by value, because the list of stages is gone by the time the button
        // is pressed.
        const auto start = [this, id] {
            m_screen.fightUi->startCombat(Value::record({ { "id", id }, { "type", ModelPVE::FIGHT } }));
        };
        kStages.add(*m_showSpr, index++, id, C_Button::SMALL2, { this, start })->setBlend(tintOfStage(id));
    }
}

void FightPop::showWarrior()
{
    if (toggleView(&FightPop::showWarrior))
        m_viewer->open(*m_showSpr);
}

// Needs an open view to add to and a battle to read from; without either it does nothing.
void FightPop::showLogDamageAndMap()
{
    if (!m_showSpr || !CommandFight::instance)
        return;
    addDamageLog();
    addMapChooser();
}

void FightPop::addDamageLog()
{
    const CommandFight& fight = *CommandFight::instance;
    const auto log = make<Container>();
    log->setTouchable(false);
    log->setX(ModelFight::FIGHT_WIDTH / 2);
    log->setScale(kLogScale);
    m_showSpr->addChild(log);
    const auto title = Tools::getTextField("伤害统计", -1, -1, 20, true, kWhite);
    title->setY(kLogTitleY);
    log->addChild(title);

    // One maximum serves both sides, so the lengths of their bars can be compared.
    int most = 0;
    for (const Ref<Warrior>& unit : fight.getTeamList())
        most = std::max(most, unit->logDamage);
    for (const int team : { 1, 2 }) {
        const auto side = make<Container>();
        side->setBlend(
            team == 1 ? Tools::getBlendMode({}, 1.1, 1.1, 0.9) : Tools::getBlendMode({}, 0.9, 1.1, 1.1));
        log->addChild(side);
        const double direction = team == 1 ? 1 : -1;
        // x is the outer end: -220 for side 1 and 220 for side 2, from the middle. The rows follow
        // at y 220, 285, 350 and so on, before the log is scaled.
        Point start { -direction * kLogRow.x, kLogRow.y };
        for (const Ref<Warrior>& unit : fight.getInitTeamList(team)) {
            addLogRow(*side, *unit, start, direction, most);
            start.y += kLogStep;
        }
    }
}

void FightPop::addMapChooser()
{
    const auto chooser = Place::group(*m_showSpr, { 0, ModelFight::SCREEN_HEIGHT / 2.0 });
    std::vector<String> maps = gameModel().cfg_Map.keys();
    std::ranges::sort(maps);
    int index = 0;
    // The first button passes an empty id, so the maps themselves begin at index 1.
    kMaps.add(*chooser, index++, "还原", C_Button::NORMAL, { this, [this] { chooseMap({}); } });
    for (const String& id : maps)
        kMaps.add(*chooser, index++, id, C_Button::NORMAL, { this, [this, id] { chooseMap(id); } });
}

// The choice is stored before the replay starts, so that the new run can find it. Closing the
// pause comes last: it removes the view and sets the battle going.
void FightPop::chooseMap(const String& id)
{
    ModelFight::SHOW_MAP = id;
    CommandFight::instance->replay();
    closePause();
}
