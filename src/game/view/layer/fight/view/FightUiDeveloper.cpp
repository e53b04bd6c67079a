#include "game/view/layer/fight/view/FightUi.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/view/FightParts.h"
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
constexpr int kThreeWaves = -2, kRelay = 3; // Of random battles.

void tell(const String& text) { EffectManager::instance().showText(text, 0.5, 0.8); }

void endAs(int winner)
{
    CommandFight::instance->winner = winner;
    CommandFight::instance->endFight();
}

}

struct FightUi::Command {
    const char* caption;
    std::function<void()> run;
};

void FightUi::addButtons()
{
    if (!ModelFight::SHOW_MAP.empty())
        return;
    addStarters();
    addEndButtons();
    addTeamButtons();
    refreshRate(kRate.x, ModelFight::TOP_HEIGHT + kRate.y);
}

void FightUi::addRow(Point place, std::initializer_list<Command> commands, double width)
{
    for (const Command& command : commands) {
        const auto button
            = addFightButton(*buttonSpr, command.caption, C_Button::SMALL, place, { this, command.run });
        button->setWidth(width);
        button->setHeight(kButtonHeight);
        button->setFontSize(kButtonFont);
        place.x += width;
    }
}

void FightUi::addStarters()
{
    const auto start = [this](int type, int num = 0) { return [this, type, num] { newMap(type, num); }; };
    addRow({ 0, kTopRowY },
        { { "1v1", start(0, 1) }, { "2v2", start(0, 2) }, { "5v5", start(0, 5) },
            { "车轮", start(0, kRelay) }, { "三场", start(kThreeWaves) } },
        kTopButtonWidth);
    addRow({ kTopRowRightX, kTopRowY },
        { { "2路", start(2) }, { "3路", start(3) }, { "首战", start(kTutorialBattle) },
            { "重来", [this] { rePlay(); } }, { "模式", [this] { fightMode(); } } },
        kTopButtonWidth);
}

void FightUi::addEndButtons()
{
    addRow(kEndRow,
        { { "撤退", [this] { quit_Click(); } }, { "胜利", [this] { end1_Click(); } },
            { "失败", [this] { end2_Click(); } }, { "超时", [this] { end3_Click(); } } },
        kEndButtonWidth);
    addRow({ kEndRow.x, kEndRow.y + kButtonHeight },
        { { "速胜", [this] { win_Click(); } }, { "关卡", [this] { m_screen.fightPop->showCombat(); } },
            { "战士", [this] { m_screen.fightPop->showWarrior(); } }, { "祖龙", [this] { allDragon(); } } },
        kEndButtonWidth);
}

void FightUi::addTeamButtons()
{
    struct Tool {
        const char *own, *enemy;
        void (CommandFight::*apply)(int team);
    };
    static constexpr Tool kTools[] {
        { "我狂", "敌狂", &CommandFight::strongTeam },
        { "我隐", "敌隐", &CommandFight::hideTeam },
        { "我伤", "敌伤", &CommandFight::injuredTeam },
        { "我疗", "敌疗", &CommandFight::cureTeam },
    };
    Point place { 0, kEndRow.y };
    for (const Tool& tool : kTools) {
        const auto on
            = [&tool](int team) { return [&tool, team] { (CommandFight::instance->*tool.apply)(team); }; };
        addRow(place, { { tool.own, on(1) }, { tool.enemy, on(2) } }, kTeamButtonWidth);
        place.y += kButtonHeight;
    }
}

// Speed

void FightUi::refreshRate(double x, double y)
{
    if (!m_rateSpr) {
        m_rateSpr = make<Container>();
        m_rateSpr->name = "speed";
        m_rateSpr->setPosition(x, y);
        m_rateSpr->on(TouchEvent::kType, this, &FightUi::onRate);
        buttonSpr->addChild(m_rateSpr);
    }
    Tools::clearChildren(m_rateSpr.get());
    const auto area = Tools::getQuad(i32(kRateSize.x), i32(kRateSize.y), 0, 0, 0, 0, true);
    area->setTouchable(true);
    m_rateSpr->addChild(area);
    const auto text = Tools::getTextField(
        "×" + numberToText(PanelFight::FPS_LIST[PanelFight::fpsLv]), -1, -1, 35, true, 0xCC7020);
    text->setFontVertexColors(0xFFFF40, 0xFFFFFF);
    text->setFontName("Font_numAndtag_1");
    text->setY(kRateTextY);
    m_rateSpr->addChild(text);
    m_rateSpr->flatten();
}

void FightUi::onRate(Event& event)
{
    const Ref<Touch> touch = static_cast<TouchEvent&>(event).touch(*m_rateSpr, TouchPhase::Began);
    if (!touch)
        return;
    const int step = touch->position(*m_rateSpr).x < 0 ? -1 : 1;
    PanelFight::fpsLv = std::clamp<int>(PanelFight::fpsLv + step, 0, std::ssize(PanelFight::FPS_LIST) - 1);
    refreshRate();
}

void FightUi::showTest(Event& event)
{
    if (!static_cast<TouchEvent&>(event).touch(*flattenSpr, TouchPhase::Began))
        return;
    ModelFight::SHOW_BUTTON = !ModelFight::SHOW_BUTTON;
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
    if (!checkFightGuide() && !refuseDefeat())
        CommandFight::instance->sceneMS = 0;
}

void FightUi::win_Click()
{
    if (!checkFightGuide())
        CommandFight::instance->closeFight(1);
}

void FightUi::allDragon()
{
    const int choice = ModelFight::ALL_DRAGON = (ModelFight::ALL_DRAGON + 1) % kDragonChoices;
    tell(choice != 0 ? "祖龙全开，需要" + std::to_string(choice - 1) + "步使用" : "默认可用祖龙");
}

void FightUi::fightMode()
{
    CommandFight::testPVP = !CommandFight::isPVP();
    CommandFight::fightType = CommandFight::testPVP ? CommandFight::kTestPVP : ModelPVE::FIGHT;
    tell(CommandFight::isPVE() ? "测试【PVE】模式" : "测试【PVP】模式");
}
