/*
 * Adds the developers' buttons to buttonSpr in test mode and carries out their presses. addButtons
 * lays out rows of captions paired with methods, and these methods pass the press on to
 * CommandFight, to newMap or to the pop-ups. The speed level, the visibility of the buttons and
 * the dragon choice are static, so they outlast a battle. Buttons that end a battle first ask
 * checkFightGuide, which may already have closed it.
 */
#include "game/view/layer/fight/view/FightUi.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Place.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/display/Quad.h"
#include "platform/display/Stage.h"

namespace {

constexpr double kTopRowY = 3, kTopRowRightX = 370, kTopButtonWidth = 54;
constexpr Point kEndRow { 305, 100 };
constexpr double kEndButtonWidth = 83, kTeamButtonWidth = 70;
constexpr double kButtonHeight = 42;
constexpr int kButtonFont = 20;
constexpr Point kRate { 220, 20 }; // Below the top band.
constexpr Point kRateSize { 120, 50 };
constexpr double kRateTextY = 5;
constexpr int kDragonChoices = 6;

void tell(const String& text) { EffectManager::instance().showText(text, 0.5, 0.8); }

void endAs(int winner)
{
    // The winner is set first because endFight takes no argument. 1 is the player's own side and 2
    // the enemy, as the captions of the callers show.
    CommandFight::instance->winner = winner;
    CommandFight::instance->endFight();
}

}

// Pairs a caption with the method to run. The captions are string literals, so the bare pointers
// stay valid for as long as the program runs.
struct FightUi::Command {
    const char* caption;
    void (FightUi::*run)();
};

void FightUi::addButtons()
{
    // With SHOW_MAP set, none of the developers' buttons appear, and neither does the speed
    // display.
    if (!ModelFight::SHOW_MAP.empty())
        return;
    addRow({ 0, kTopRowY },
        { { "1v1", &FightUi::newMap1v1 }, { "2v2", &FightUi::newMap2v2 }, { "5v5", &FightUi::newMap5v5 },
            { "车轮", &FightUi::newMap3v3 }, { "三场", &FightUi::newMapScene } },
        kTopButtonWidth);
    addRow({ kTopRowRightX, kTopRowY },
        { { "2路", &FightUi::newMap2 }, { "3路", &FightUi::newMap3 }, { "首战", &FightUi::newMapTest },
            { "重来", &FightUi::rePlay }, { "模式", &FightUi::fightMode } },
        kTopButtonWidth);
    addRow(kEndRow,
        { { "撤退", &FightUi::quit_Click }, { "胜利", &FightUi::end1_Click },
            { "失败", &FightUi::end2_Click }, { "超时", &FightUi::end3_Click } },
        kEndButtonWidth);
    // This row lies directly below the one before, at 100 + 42 = 142.
    addRow({ kEndRow.x, kEndRow.y + kButtonHeight },
        { { "速胜", &FightUi::win_Click }, { "关卡", &FightUi::showCombat },
            { "战士", &FightUi::showWarrior }, { "祖龙", &FightUi::allDragon } },
        kEndButtonWidth);
    addTeamButtons();
    refreshRate(kRate.x, ModelFight::TOP_HEIGHT + kRate.y);
}

// Places the buttons side by side. The point is a copy, so moving it doesn't affect the caller.
// Five buttons of 54 from x = 0 end at 270, clear of the second group at 370.
void FightUi::addRow(Point place, std::initializer_list<Command> commands, double width)
{
    for (const Command& command : commands) {
        Place::button(*buttonSpr, command.caption, C_Button::SMALL,
            { place.x, place.y, width, kButtonHeight }, { this, command.run })
            ->setFontSize(kButtonFont);
        place.x += width;
    }
}

void FightUi::addTeamButtons()
{
    static constexpr Command kRows[][2] {
        { { "我狂", &FightUi::strong1 }, { "敌狂", &FightUi::strong2 } },
        { { "我隐", &FightUi::hide1 }, { "敌隐", &FightUi::hide2 } },
        { { "我伤", &FightUi::injured1 }, { "敌伤", &FightUi::injured2 } },
        { { "我疗", &FightUi::cure1 }, { "敌疗", &FightUi::cure2 } },
    };
    // Own team on the left, enemy on the right. The four rows start at 100, 142, 184 and 226, and
    // two buttons of 70 end at x = 140, before kEndRow begins at 305.
    Point place { 0, kEndRow.y };
    for (const auto& [own, enemy] : kRows) {
        addRow(place, { own, enemy }, kTeamButtonWidth);
        place.y += kButtonHeight;
    }
}

void FightUi::showCombat() { m_screen.fightPop->showCombat(); }

void FightUi::showWarrior() { m_screen.fightPop->showWarrior(); }

void FightUi::strong1() { CommandFight::instance->strongTeam(1); }

void FightUi::strong2() { CommandFight::instance->strongTeam(2); }

void FightUi::hide1() { CommandFight::instance->hideTeam(1); }

void FightUi::hide2() { CommandFight::instance->hideTeam(2); }

void FightUi::injured1() { CommandFight::instance->injuredTeam(1); }

void FightUi::injured2() { CommandFight::instance->injuredTeam(2); }

void FightUi::cure1() { CommandFight::instance->cureTeam(1); }

void FightUi::cure2() { CommandFight::instance->cureTeam(2); }

// Speed

void FightUi::refreshRate(double x, double y)
{
    // The position counts only in the first call, which makes the group. onRate calls without
    // arguments, and the group stays where it is.
    if (!m_rateSpr) {
        m_rateSpr = make<Container>();
        m_rateSpr->name = "speed";
        m_rateSpr->setPosition(x, y);
        m_rateSpr->on(TouchEvent::kType, this, &FightUi::onRate);
        buttonSpr->addChild(m_rateSpr);
    }
    Tools::clearChildren(m_rateSpr.get());
    // The quad takes touches over the whole area, not just on the digits.
    const auto area = Tools::getQuad(i32(kRateSize.x), i32(kRateSize.y), 0, 0, 0, 0, true);
    area->setTouchable(true);
    m_rateSpr->addChild(area);
    const auto text = Tools::getTextField(
        "×" + numberToText(PanelFight::FPS_LIST[PanelFight::fpsLv]), -1, -1, 35, true, 0xCC7020);
    text->setFontVertexColors(0xFFFF40, 0xFFFFFF);
    text->setFontName(Config::FONT_BITMAP);
    text->setY(kRateTextY);
    m_rateSpr->addChild(text);
    m_rateSpr->flatten();
}

void FightUi::onRate(Event& event)
{
    // Only the beginning of a touch counts, so one press is one step, whatever moves and release
    // follow.
    const Ref<Touch> touch = static_cast<TouchEvent&>(event).touch(*m_rateSpr, TouchPhase::Began);
    if (!touch)
        return;
    // The position is relative to the group: left of its origin goes one level down, anything else
    // one up.
    const int step = touch->position(*m_rateSpr).x < 0 ? -1 : 1;
    // The clamp keeps the level a valid index of FPS_LIST. At level 0 a step down gives -1 and is
    // brought back to 0.
    PanelFight::fpsLv = std::clamp<int>(PanelFight::fpsLv + step, 0, std::ssize(PanelFight::FPS_LIST) - 1);
    refreshRate();
}

void FightUi::showTest(Event& event)
{
    if (!static_cast<TouchEvent&>(event).touch(*flattenSpr, TouchPhase::Began))
        return;
    ModelFight::SHOW_BUTTON = !ModelFight::SHOW_BUTTON;
    // init may have made the group invisible. It is made visible here in both cases, and the alpha
    // tells shown from hidden.
    buttonSpr->setAlpha(ModelFight::SHOW_BUTTON ? 1 : 0);
    buttonSpr->setVisible(true);
    m_screen.stage()->setShowsRate(ModelFight::SHOW_BUTTON);
}

// Ends and rules

void FightUi::end1_Click()
{
    if (!checkFightGuide())
        endAs(1);
}

void FightUi::end2_Click()
{
    if (!checkFightGuide() && !refuseDefeat())
        endAs(2);
}

void FightUi::end3_Click()
{
    // Running out of time is treated like a defeat, so refuseDefeat is asked here too.
    if (!checkFightGuide() && !refuseDefeat())
        CommandFight::instance->sceneMS = 1000; // The countdown still shows its end.
}

void FightUi::win_Click()
{
    // Closes the fight directly with side 1 as the argument, where end1_Click goes through
    // endFight.
    if (!checkFightGuide())
        CommandFight::instance->closeFight(1);
}

void FightUi::allDragon()
{
    // Cycles through 0 to 5 and back to 0. Choice 0 is the default, and choices 1 to 5 are
    // announced as 0 to 4 steps.
    const int choice = ModelFight::ALL_DRAGON = (ModelFight::ALL_DRAGON + 1) % kDragonChoices;
    tell(choice != 0 ? "祖龙全开，需要" + std::to_string(choice - 1) + "步使用" : "默认可用祖龙");
}

void FightUi::fightMode()
{
    // testPVP takes the opposite of the mode now in force, and fightType must be set to match. The
    // message asks isPVE only after both are set.
    CommandFight::testPVP = !CommandFight::isPVP();
    CommandFight::fightType = CommandFight::testPVP ? CommandFight::kTestPVP : ModelPVE::FIGHT;
    tell(CommandFight::isPVE() ? "测试【PVE】模式" : "测试【PVP】模式");
}
