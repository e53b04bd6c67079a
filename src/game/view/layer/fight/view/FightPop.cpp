/*
 * Covers the battlefield with a dim layer, the pause menu or the sign of a result. addBlack puts
 * up the layer with a close function, which onTouch runs once the short deaf time is over. pause
 * stops the battle and opens the menu, or closes it if the battle already stands still. m_showSpr
 * holds one view at a time, and newShow clears the last one before it makes another.
 */
#include "game/view/layer/fight/view/FightPop.h"

#include "game/base/Shorthand.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/fight/view/WarriorViewer.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/setting/ModelSetting.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

namespace {

constexpr int kQuitText = 20921, kSettingsText = 20922, kReplayText = 20924, kContinueText = 20925;
constexpr uint32_t kGrey = 0x808080; // Its blend makes it black or white.
constexpr double kFadeInSeconds = 0.3;
constexpr double kDeafSeconds = 0.6; // So that the touch that opened something cannot close it.
constexpr double kFreeTop = 45; // For the developers' buttons.
constexpr double kMenuHeight = 0.45; // Of the screen.
constexpr Rect kLabel { -64, 50, 128, 40 }; // From the middle of its button.

struct MenuEntry {
    const char* name;
    const char* skin;
    int label;
    Callback<void()> onPress;
};

// Spreads the buttons evenly over the width: two stand at a third and two thirds, four at each
// fifth.
void addMenu(Container& parent, const std::vector<MenuEntry>& entries)
{
    const double y = std::trunc(ModelFight::SCREEN_HEIGHT * kMenuHeight);
    int place = 0;
    for (const MenuEntry& entry : entries) {
        const double x = std::trunc(++place * ModelFight::SCREEN_WIDTH / (entries.size() + 1.0));
        Place::button(parent, {}, entry.skin, { x, y, 0, 0 }, entry.onPress)->name = entry.name;
        Place::label(parent, msg(entry.label), { x + kLabel.x, y + kLabel.y, kLabel.width, kLabel.height },
            { .align = "center" });
    }
}

}

FightPop::FightPop(PanelFight& screen)
    : m_screen(screen)
    , m_viewer(make<WarriorViewer>())
{
}

// Defined here because the header only declares WarriorViewer, and its reference needs the full
// type to let go.
FightPop::~FightPop() = default;

void FightPop::clear()
{
    m_blackFun = {};
    m_allowBlackFun = false;
    clearShow();
    discard(m_black);
}

// The dim layer

void FightPop::addBlack(const Callback<void()>& closeFun, const String& mode, double alpha)
{
    // The layer is made once; clearBlack only fades it, and the next call uses it again.
    if (!m_black) {
        m_black = make<Container>();
        m_black->name = "dim";
        m_black->addChild(make<Quad>(ModelFight::SCREEN_WIDTH, ModelFight::SCREEN_HEIGHT, kGrey));
        m_black->setY(gameModel().isTest ? kFreeTop : 0);
        m_black->on(TouchEvent::kType, this, &FightPop::onTouch);
        m_screen.popSpr->addChild(m_black);
    }
    // A fade that still runs would work against the one started below.
    Tools::removeTweens(m_black.get());
    // At the bottom of popSpr, so that menus and signs lie above it.
    m_screen.popSpr->setChildIndex(*m_black, 0);
    // The permission of an earlier opening must not carry over, or the new layer would react at
    // once.
    m_allowBlackFun = false;
    m_blackFun = closeFun;
    m_black->setTouchable(closeFun.isLive());
    if (closeFun)
        delayedCall(kDeafSeconds, { this, &FightPop::allowBlackFun }, { .owner = m_black.get() });
    m_black->setBlend(mode.empty() ? Tools::getBlendMode({}, 0, 0, 0) : mode);
    m_black->setAlpha(0);
    Tween::to(*m_black, kFadeInSeconds, { { "alpha", alpha } }, { .easing = "easeOut" });
}

// Reacts when a finger lifts, not when it lands, and skips a touch that was broken off. The layer
// fades after the close function has run, whatever that did; if it removed the layer, clearBlack
// does nothing.
void FightPop::onTouch(Event& event)
{
    const Ref<Touch> touch
        = m_black ? static_cast<TouchEvent&>(event).touch(*m_black, TouchPhase::Ended) : nullptr;
    if (!touch || touch->isBrokenOff || !m_allowBlackFun)
        return;
    m_blackFun();
    clearBlack();
}

// Touches are turned off before the fade, so a second tap cannot run the close function again.
void FightPop::clearBlack(double time)
{
    if (!m_black)
        return;
    m_black->setTouchable(false);
    m_allowBlackFun = false;
    Tools::removeTweens(m_black.get());
    Tween::to(*m_black, time, { { "alpha", 0 } }, { .easing = "easeOut" });
}

// The pause menu

bool FightPop::canPause()
{
    const CommandFight* const fight = CommandFight::instance;
    if (!fight)
        return true;
    return fight->isSceneEnd() ? gameModel().isTest : fight->rageMS == 0 && fight->isFight;
}

void FightPop::pause()
{
    if (!PanelFight::isPlay) {
        closePause();
    } else if (canPause()) {
        PanelFight::stop();
        // The close function is pause itself: by then isPlay is false, so the touch takes the
        // first branch and resumes.
        addBlack({ this, &FightPop::pause });
        showPause();
    }
}

void FightPop::showPause()
{
    newShow();
    FightUi* const ui = m_screen.fightUi.get();
    const MenuEntry quit { "quit", "ui_bg_return_0004", kQuitText, { ui, &FightUi::quit_Click } };
    const MenuEntry settings { "settings", "ui_bg_return_0005", kSettingsText,
        { this, &FightPop::showSetting } };
    const MenuEntry replay { "replay", "ui_bg_return_0001", kReplayText, { ui, &FightUi::rePlay } };
    const MenuEntry goOn { "continue", "ui_bg_return_0006", kContinueText, { this, &FightPop::closePause } };
    // In PvP or during a tutorial the player can neither quit nor replay from here.
    if (CommandFight::isPVP() || model<ModelGuide>().hasAGuide())
        addMenu(*m_showSpr, { settings, goOn });
    else
        addMenu(*m_showSpr, { quit, settings, replay, goOn });
    if (gameModel().isTest)
        showLogDamageAndMap();
}

void FightPop::showSetting()
{
    model<ModelSetting>().isFight = true;
    ViewManager::instance().showPanel("PanelSysSetting", { .isIgore = String(PanelBase::PANEL_TOP) });
}

// The menu goes first, then the battle plays on.
void FightPop::closePause()
{
    clearPause();
    PanelFight::autoPlay();
}

void FightPop::clearPause(double time)
{
    clearShow();
    clearBlack(time);
}

void FightPop::newShow()
{
    clearShow();
    m_screen.switchDelete(); // A curtain that is still opening would stand still above it.
    m_showSpr = Place::group(*m_screen.popSpr);
}

void FightPop::clearShow()
{
    // The viewer is emptied before the view that it may have been opened in goes.
    m_viewer->clear();
    discard(m_showSpr);
}

// The result

void FightPop::addCombatSign(int winner)
{
    addBlack({ m_screen.fightUi.get(), &FightUi::reFight });
    const int x = i32(ModelFight::FIGHT_WIDTH / 2), y = i32(ModelFight::FIGHT_HEIGHT / 3);
    if (winner == 1)
        sign1(x, y);
    else if (winner == 2)
        sign2(x, y);
    else if (winner == CommandFight::kTimeOut)
        sign3(x, y);
}

// Drops the sign in and lets it bounce to rest. With time 1.2 it appears within 0.24 seconds at
// scale 0.9; four steps of 0.12 seconds follow from 0.24, 0.36, 0.48 and 0.6, ending at scale 1
// after 0.72 seconds.
void FightPop::popSign(const String& imageName, int x, int y, double time)
{
    const Ref<Image> sign = Place::picture(*m_screen.popSpr, imageName, { 1.0 * x, 1.0 * y }, 1.5);
    sign->setAlpha(0);
    PanelFight::addTween(*sign, 0.2 * time, { { "alpha", 1 }, { "scale", 0.9 } });
    double start = 0.2;
    for (const double scale : { 1.1, 0.95, 1.05, 1.0 }) {
        // The delays must follow on from each other, as overlapping tweens would fight over the
        // scale.
        PanelFight::addTween(*sign, 0.1 * time, { { "scale", scale } }, { .delay = start * time });
        start += 0.1;
    }
}
