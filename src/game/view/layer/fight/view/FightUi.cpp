/*
 * Builds the head-up display of a battle on the screen's uiSpr and keeps it current. init creates
 * two groups there, flattenSpr for still pictures and buttonSpr for buttons, and must run before
 * anything is refreshed. The countdown, wave bar and dragon button are made only when the first
 * call needs them. Presses go on to CommandFight, most after a check of the tutorial or of the
 * state of the fight. clear gives up all these parts, and the null checks elsewhere let calls that
 * come before init or after clear pass without effect.
 */
#include "game/view/layer/fight/view/FightUi.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/Place.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/layer/fight/view/SceneSprite.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"
#include "platform/text/Markup.h"

namespace {

constexpr int kReplayText = 20924, kNoAutoText = 35100, kNoDragonText = 35101;
constexpr uint32_t kWhite = 0xFFFFFF, kHurry = 0xFFFF00, kOver = 0xFF0000, kShadow = 0x030205;
constexpr int kFontSize = 25;
constexpr int kLastSeconds = 10;

constexpr double kTitleY = 22, kTitleHeight = 36, kBannerY = 2, kBannerMargin = 80, kBannerEnds = 0.4;
// Below the top band
constexpr Point kPlate { 75, 20 }; // From the nearer side.
constexpr double kPlateScale = 1.1;
constexpr Point kCountdown { 73, 5 };
// In the tutorial init adds no pause button, so the countdown moves 15 to the left, from 73 to 58.
constexpr double kCountdownWithoutPause = 58;
constexpr double kPauseX = 25, kPauseArea = 100;
constexpr Point kBagIcon { -36, 13 }, kBagCount { -5, -15 }; // From the middle of the plate.
constexpr double kTextWidth = 110;
// Around the line of the bench
constexpr double kAutoSlot = 3.5, kAutoY = -55;
constexpr double kDragonY = -58, kLoneDragonY = -50;
// The button starts 50 beyond the right edge, out of sight, and slides to 70 inside it.
constexpr double kDragonStart = 50, kDragonEnd = -70; // From the right side.
constexpr double kWaveBarY = 35;
constexpr double kLowToast = 0.8, kMiddleToast = 0.6;

bool isTutorialMode() { return model<ModelPVE>().type == ModelPVE::GUIDE; }

void refuse(int text) { EffectManager::instance().showText(msg(text), 0.5, kLowToast); }

Ref<Image> newPlate(double x)
{
    const Ref<Image> plate = Tools::getImage("sideBg", x, ModelFight::TOP_HEIGHT + kPlate.y, true);
    plate->setScale(kPlateScale);
    return plate;
}

Ref<C_TextField> newCounter(Point place)
{
    const auto text = Tools::getTextField({}, kTextWidth, -1, kFontSize, false, kWhite);
    text->setPosition(place.x, place.y);
    return text;
}

}

FightUi::FightUi(PanelFight& screen)
    : m_screen(screen)
{
}

FightUi::~FightUi() = default;

void FightUi::init()
{
    BaseSprite& layer = *m_screen.uiSpr;
    flattenSpr = Place::group(layer);
    buttonSpr = Place::group(layer);
    // Without the icon autoSpr stays null, which showAuto and showBtns both check for.
    if (CommandFight::showIcon())
        addAutoButton();
    if (!isTutorialMode())
        addPauseButton();
    if (gameModel().isTest)
        addButtons();
    else
        buttonSpr->flatten();
    layer.setFirst(*buttonSpr);
    // The flag is static, so what showTest last chose also holds for the next battle.
    buttonSpr->setVisible(ModelFight::SHOW_BUTTON);
    addBag();
    addNameBg();
}

void FightUi::clear()
{
    // These two hang inside buttonSpr and leave the screen with it, so dropping the references is
    // enough.
    m_autoOn = nullptr;
    autoSpr = nullptr;
    discard(m_rateSpr);
    discard(m_roundTF);
    discard(m_bagTF);
    discard(m_sceneSpr);
    discard(m_dragonSpr);
    discard(flattenSpr);
    discard(buttonSpr);
}

void FightUi::showBtns(bool isShow)
{
    if (buttonSpr)
        buttonSpr->setVisible(isShow);
    if (autoSpr)
        autoSpr->setAlpha(isShow ? 1 : 0);
}

void FightUi::addWarriorIcon() { m_screen.fightDrag->addWarriorIcon(); }

// Along the top

void FightUi::addNameBg()
{
    const double middle = ModelFight::FIGHT_WIDTH / 2;
    // The title of an arena battle holds the names of players.
    const String name = escapeMarkup(CommandFight::instance->getName());
    // The name is escaped before the colour is added. The other way round, the markup of the
    // colour would be escaped too.
    const auto title = Tools::getHtmlText(Tools::formatColor(name, Config::COLOR_FIGHT, kFontSize, 1000),
        ModelFight::FIGHT_WIDTH, kTitleHeight, 20, true, kWhite);
    title->setPosition(middle, kTitleY);
    title->shadowFilter(kShadow);
    flattenSpr->addChild(title);

    const auto banner = Tools::getThreeSliceImage("combatTop", kBannerEnds);
    // The banner grows with the title but never shrinks below its own width. A title 400 wide asks
    // for 480. The text must therefore be set before this line measures it.
    banner->setWidth(std::max(banner->width(), title->textBounds().width + kBannerMargin));
    banner->setPosition(middle - banner->width() / 2, kBannerY);
    banner->name = "title";
    banner->setTouchable(gameModel().isTest);
    if (gameModel().isTest)
        banner->on(TouchEvent::kType, this, &FightUi::showTest);
    // Index 0 puts the banner beneath the title, which is already in the group.
    flattenSpr->addChildAt(banner, 0);
}

// The button hangs on uiSpr itself, not in buttonSpr, so showBtns(false) leaves it on the screen.
void FightUi::addPauseButton()
{
    const auto button
        = Place::button(*m_screen.uiSpr, {}, "pause", {}, { m_screen.fightPop.get(), &FightPop::pause });
    button->setPosition(kPauseX, ModelFight::TOP_HEIGHT);
    button->name = "pause";
    button->addClickRect(kPauseArea, kPauseArea);
}

// Runs once, from the first refreshCountdown. The plate is a still picture and goes to the bottom
// of flattenSpr, while the digits change and so stay outside that group.
void FightUi::addCountdown()
{
    flattenSpr->addChildAt(newPlate(kPlate.x), 0);
    m_roundTF = newCounter(
        { isTutorialMode() ? kCountdownWithoutPause : kCountdown.x, ModelFight::TOP_HEIGHT + kCountdown.y });
    m_roundTF->name = "countdown";
    m_screen.uiSpr->addChild(m_roundTF);
}

void FightUi::refreshCountdown(int seconds)
{
    if (!flattenSpr)
        return;
    if (!m_roundTF)
        addCountdown();
    m_screen.uiSpr->setFirst(*m_roundTF);
    m_roundTF->setText(Tools::formatTime(std::max(0, seconds)));
    // Ten seconds and more are white, 9 to 1 yellow, 0 and below red. A negative value is shown as
    // zero.
    m_roundTF->setFontColor(seconds <= 0 ? kOver : seconds < kLastSeconds ? kHurry : kWhite);
    if (seconds >= kLastSeconds)
        return;
    // From 9 downwards each call makes the digits jump to 1.5 and shrink back within 0.4 seconds.
    // The tween of the last call has to go first, or two of them would pull at the same scale.
    PanelFight::scheduler().removeTarget(*m_roundTF);
    m_roundTF->setScale(1.5);
    PanelFight::addTween(*m_roundTF, 0.4, { { "scale", 1 } }, { .easing = "easeInOut" });
}

void FightUi::addBag()
{
    // Reset before the check, so that a battle without drops also starts from zero.
    bagNum = 0;
    if (!CommandFight::canDrop())
        return;
    const Ref<Image> plate = newPlate(ModelFight::FIGHT_WIDTH - kPlate.x);
    // The negative scale mirrors the picture, since the same plate serves the left and the right
    // side.
    plate->setScaleX(-kPlateScale);
    flattenSpr->addChild(plate);
    EffectManager::instance().addEffectOne(
        Value::record({ { "id", "box" }, { "rid", "ui" }, { "loop", -2 }, { "isg", 1 }, { "par", flattenSpr },
            { "x", plate->x() + kBagIcon.x }, { "y", plate->y() + kBagIcon.y } }));
    m_bagTF = newCounter({ plate->x() + kBagCount.x, plate->y() + kBagCount.y });
    m_bagTF->setText("× 0");
    m_screen.uiSpr->addChild(m_bagTF);
}

void FightUi::refreshBag()
{
    // The count rises by one per call, and only where addBag made the text. In a battle without
    // drops bagNum stays 0.
    if (m_bagTF)
        m_bagTF->setText("× " + std::to_string(++bagNum));
}

// Auto-fight

int FightUi::getAutoType()
{
    // Watching overrides what the battle's own data says. Without data the answer is 0, for which
    // addAutoButton makes no button.
    if (CommandFight::autoMode == CommandFight::kWatched)
        return CommandFight::kWatched;
    const Ref<FightData>& battle = model<ModelFight>().fightData;
    return battle ? battle->autoFight : 0;
}

void FightUi::addAutoButton()
{
    autoSpr = Place::group(*buttonSpr);
    if (const int type = getAutoType(); type == 0 || type == CommandFight::kWatched)
        return;
    autoSpr->setPosition(
        ModelFight::FIGHT_SIDE + kAutoSlot * ModelFight::BOTTOM_BENCH_WIDTH, ModelFight::ICON_Y + kAutoY);
    Place::button(*autoSpr, {}, "autoBtn0", {}, { this, &FightUi::autoFight })->name = "auto";
    // autoMode is static and may already be on when the button is made, so the picture has to
    // follow it at once.
    showAuto();
}

void FightUi::autoFight()
{
    if (CommandFight::autoMode == CommandFight::kWatched) {
        refuse(kNoAutoText);
        return;
    }
    // Subtracting swaps 0 and kAutoFight. This works for these two values alone, which is why
    // kWatched is turned away above.
    CommandFight::autoMode = CommandFight::kAutoFight - CommandFight::autoMode;
    showAuto();
    const CommandFight* const fight = CommandFight::instance;
    // If the fight is waiting when auto-fight is switched on, it is sent forward here, without
    // another press.
    if (CommandFight::autoMode == CommandFight::kAutoFight && fight
        && fight->sceneType == CommandFight::kWaiting)
        forwardScene();
}

void FightUi::showAuto()
{
    if (CommandFight::autoMode == CommandFight::kWatched || !autoSpr)
        return;
    // The old picture goes first, so repeated calls don't stack several over the button.
    discard(m_autoOn);
    if (CommandFight::autoMode == CommandFight::kAutoFight)
        m_autoOn = Place::picture(*autoSpr, "autoBtn1", {});
}

// Dragons

void FightUi::refreshDragonButton(const Value& value)
{
    // The type is tested first because the value may also be the text of an id. Only the number -1
    // removes the group.
    if (value.isNumeric() && value == -1) {
        discard(m_dragonSpr);
        return;
    }
    if (!m_dragonSpr) {
        m_dragonSpr = Place::group(*m_screen.uiSpr);
        m_dragonSpr->setY(ModelFight::ICON_Y + (CommandFight::showIcon() ? kDragonY : kLoneDragonY));
    }
    // The group is reused from dragon to dragon. The old button must go, and so must a slide still
    // running, which would otherwise work against the new one.
    Tools::clearChildren(m_dragonSpr.get());
    Tools::removeTweens(m_dragonSpr.get());
    m_dragonSpr->setX(ModelFight::SCREEN_WIDTH + kDragonStart);
    Tween::to(
        *m_dragonSpr, 0.6, { { "x", ModelFight::SCREEN_WIDTH + kDragonEnd } }, { .easing = "easeOutBack" });
    if (!value.isText())
        return;

    const String id = value.toText();
    // The id is captured by value, as the press comes long after this method and its locals are
    // gone.
    const auto press = [this, id] { dragonSkill(id); };
    const String skin = model<ModelDragon>().getDragonTagName(id);
    Place::button(*m_dragonSpr, {}, skin, {}, { this, press })->name = id;
    const Value shine = EffectManager::instance().getAttrs("DRAGEN_SKILL");
    shine.set("t", 1);
    shine.set("par", m_dragonSpr);
    EffectManager::instance().addEffectOne(shine);
}

void FightUi::dragonSkill(const String& id)
{
    CommandFight* const fight = CommandFight::instance;
    // A press outside a running scene is answered with a message. The two checks further down
    // ignore the press silently.
    if (!PanelFight::isStart || !fight || fight->isSceneEnd()) {
        refuse(kNoDragonText);
        return;
    }
    ModelGuide& tutorial = model<ModelGuide>();
    if (fight->fightData()->id == FightData::kTutorial && !tutorial.guide)
        return;
    if (!fight->dragonReadyList.empty()) // Pressed again before a tick could take the button away.
        return;
    fight->readyDragon(id);
    // The tutorial moves on only after the dragon has been made ready, so a refused press doesn't
    // use up its step.
    tutorial.nextGuide();
}

// Waves

void FightUi::nextScene()
{
    // The first call builds the bar, and only for more than one wave; later calls advance it. With
    // a single wave m_sceneSpr stays null and finishScene has nothing to do.
    const int waves = CommandFight::instance ? CommandFight::instance->scene() : 0;
    if (m_sceneSpr) {
        m_sceneSpr->nextScene();
    } else if (waves > 1) {
        m_sceneSpr = make<SceneSprite>(waves);
        m_sceneSpr->setPosition(ModelFight::SCREEN_WIDTH / 2.0, ModelFight::ICON_Y + kWaveBarY);
        m_screen.uiSpr->addChild(m_sceneSpr);
    }
}

void FightUi::finishScene()
{
    if (m_sceneSpr)
        m_sceneSpr->finishScene();
}

void FightUi::forwardScene()
{
    // Drops are collected first, while the fight is still in its old scene.
    m_screen.fightDrag->getAllDrop();
    model<ModelGuide>().nextGuide(false);
    if (CommandFight::instance)
        CommandFight::instance->forwardScene();
}

// Leaving and starting again

bool FightUi::checkFightGuide()
{
    // On true the caller must do nothing more, since the events that save the step and close the
    // fight have already been sent.
    if (!model<ModelGuide>().hasFightGuide())
        return false;
    announce(MainEvent::SAVE_GUIDE, Value::record({ { "gid", "A" }, { "code", 1 } }));
    announce(MainEvent::CLOSE_FIGHT, Value::record({ { "fight", 0 } }));
    return true;
}

// True means that the defeat is forbidden and the player has been told. Only the ways to lose or
// leave ask this, not the ways to win.
bool FightUi::refuseDefeat()
{
    if (!model<ModelGuide>().hasAGuide())
        return false;
    EffectManager::instance().showText("此战不可败退！", 0.5, kMiddleToast);
    return true;
}

void FightUi::quit_Click()
{
    if (!checkFightGuide() && !refuseDefeat())
        CommandFight::exit();
}

void FightUi::rePlay()
{
    if (CommandFight* const fight = CommandFight::instance; fight && !fight->isClear)
        fight->replay();
    toast(kReplayText);
}

void FightUi::reFight() { newMap(kLastRequest); }

// Turns the two special values into their own requests and any other type into a sign with a
// number. newMap(0, 5) sends sign 0 and num 5, while kLastRequest sends an empty value.
void FightUi::newMap(int type, int num)
{
    if (type == kTutorialBattle)
        startCombat(Value::record({ { "id", FightData::kTutorial }, { "type", ModelPVE::GUIDE } }));
    else
        startCombat(type == kLastRequest ? Value() : Value::record({ { "sign", type }, { "num", num } }));
}

void FightUi::startCombat(const Value& data)
{
    // A counted reference keeps the fight alive through clearFight, even if that gives up the
    // instance, because viewDispatch still needs it afterwards.
    const Ref<CommandFight> fight(CommandFight::instance);
    // A fight that is already cleared is left alone, so a second press doesn't start another
    // battle.
    if (!fight || fight->isClear)
        return;
    fight->clearFight();
    fight->viewDispatch("startfight", data);
}
