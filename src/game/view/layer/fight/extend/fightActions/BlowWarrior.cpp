/*
 * Plays the dead unit's last flight as a chain of steps: a shake, two flights that each end at an
 * edge with a short spin, an approach to the bottom middle, a slide down, and the closing of the
 * battle. The first step moves the skeleton from the unit's sprite into a container on the stage,
 * and the later ones work on it there. Position and radius live in the ball, which the flights
 * move and the approach measures its way from. Without a stage, figure or body only the closing
 * step is queued, so the battle still ends.
 */
#include "game/view/layer/fight/extend/fightActions/BlowWarrior.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Quad.h"
#include "platform/display/Stage.h"
#include "platform/file/Assets.h"

#include <numbers>

namespace {

constexpr double kDegree = std::numbers::pi / 180;
constexpr double kFlightTurn = 40 * kDegree, kSpinTurn = 10 * kDegree; // In a frame.
constexpr int kSpinFrames = 6;
constexpr double kSpeed = 90;
constexpr double kUsualScale = 1.5, kUsualRadius = 60, kBumpScale = 4;
constexpr double kBumpInset = 20;
constexpr double kShakeTime = 1.5, kShakeReach = 20;
constexpr double kApproachSpeed = 15.0 * 1000 / Stage::kFrameRate; // In a second.
constexpr double kFlatWidth = 450, kFlatHeight = 317.5;
constexpr double kSlideDelay = 0.5, kSlideTime = 1.5, kSlideWay = 500;

void quake(Node& screen, int reach)
{
    screen.setPosition(0, 0); // The last one may still be going.
    EffectManager::instance().screenQuake(&screen, Value::record({ { "t", 0.5 }, { "dis", reach } }));
}

}

BlowWarrior::BlowWarrior() = default;

BlowWarrior::~BlowWarrior() = default;

void BlowWarrior::start()
{
    CutScene::start();
    CommandFight& fight = *commandFight();
    fight.rageMS = kHeld;
    fight.waitCamera = false;
    // Held until destroy, because the steps need the unit's sprite and id over many frames.
    _warrior = fight.deadWarrior;
    // The middle of a picture resting on the lower edge: a stage 640 high gives y = 640 - 158.75 =
    // 481.25.
    _downTarget = { gameModel().stageWidth / 2, gameModel().stageHeight - kFlatHeight / 2 };
    _container = make<BaseSprite>();
    const WarriorSprite* const figure = _warrior->warriorSpr();
    if (Stage* const stage = fight.panel().stage(); stage && figure && figure->body()) {
        stage->addChild(_container);
        addStep([this] { shake(); });
        addStep([this] { aim(); });
        for (const double degrees : { -30, -160 }) {
            addStep([this, degrees] { fly(degrees); });
            addStep([this] { spin(); });
        }
        addStep([this] { flyToScreen(); });
        addStep([this] { down(); });
    }
    addStep([this] { end(); });
}

void BlowWarrior::destroy()
{
    CutScene::destroy();
    Tools::clearDisplayObject(std::exchange(_display, nullptr), std::exchange(_container, nullptr));
    _warrior = nullptr;
}

void BlowWarrior::turn(double angle) { _display->setRotation(_display->rotation() + angle); }

void BlowWarrior::blink()
{
    const Ref<Node> white
        = Tools::getQuad(i32(gameModel().stageWidth), i32(gameModel().stageHeight), 0xFFFFFF, 0, 0, 0.5);
    // Hidden at first, shown at 0.3 and cleared at 0.4 seconds, so the flash lasts a tenth of a
    // second.
    white->setVisible(false);
    _container->addChild(white);
    later(0.3, [white] { white->setVisible(true); });
    later(0.4, [white] { Tools::clearDisplayObject(white); });
}

// It keeps its place on the screen, and turns about its middle.
void BlowWarrior::takeFigure()
{
    WarriorSprite& figure = *_warrior->warriorSpr();
    const Ref<Skeleton> body = figure.body();
    // Must be read before the body changes parents, as it describes the place under the old one.
    const Matrix place = body->matrixTo(_container.get());
    // Tweens left on the body would pull against those this scene adds.
    Tools::removeTweens(body.get());
    _display = body;
    _container->addChild(body);
    body->setPosition(place.tx, place.ty);
    // These two entries are the scales only while the matrix holds no rotation. A mirrored unit
    // has a negative one here and stays mirrored.
    body->setScaleX(place.a);
    body->setScaleY(place.d);
    // With a height of 200 the pivot goes to -90; at scale 1.5 the next line then moves y by -135,
    // which cancels the jump.
    body->setPivot(0, -body->unscaledHeight() / 2 + 10);
    body->setY(body->y() + body->pivotY() * body->scaleY());

    const Value stars
        = Value::record({ { "id", "e078" }, { "rid", "ui" }, { "t", 3 }, { "par", _container } });
    // The effect takes the bar's place and size, so its matrix is read while the bar is still
    // there.
    if (WarriorBar* const bar = figure.warriorBar.get()) {
        if (const Ref<Node> effect = EffectManager::instance().addEffectOne(stars))
            effect->setMatrix(bar->matrixTo(_container.get()));
        bar->setVisible(false);
    }
    figure.removeArmatureEvent();
    body->start(WarriorSprite::INJURED, SkeletonRun::Once);
}

void BlowWarrior::shake()
{
    // The step is called again each frame, but its tween and timers must be set up once; the timer
    // completes it.
    if (!isFirstCall())
        return;
    blink();
    takeFigure();
    PanelFight::addTween(*_display, 0.1, { { "pivotX", kShakeReach }, { "rotation", -0.05 } },
        { .easing = "easeOutIn", .repeatCount = 14 });
    later(kShakeTime, [this] {
        // The swing can stop off centre, and the turns that follow need the pivot back in the
        // middle.
        _display->setPivotX(0);
        completeStep();
    });
}

void BlowWarrior::aim()
{
    // The radius follows the figure's size: 60 at scale 1.5, 30 at 0.75. From here the flights
    // move the ball and copy it to the figure.
    _ball = { _display->x(), _display->y(), _display->scaleY() / kUsualScale * kUsualRadius };
    completeStep();
}

Ref<Node> BlowWarrior::addBump(double x, double y, const char* key, double value)
{
    const Value bump = EffectManager::instance().getAttrs("e080");
    for (const auto& [name, setting] : std::initializer_list<Value::Field> {
             { "par", _container }, { "t", 1 }, { "isg", 0 }, { "x", x }, { "y", y } })
        bump.set(name, setting);
    if (key)
        bump.set(key, value);
    return EffectManager::instance().addEffectOne(bump);
}

// Until it hits an edge.
void BlowWarrior::fly(double degrees)
{
    if (isFirstCall()) {
        _fouce.setLength(kSpeed);
        _fouce.setAngle(degrees * kDegree);
    }
    const double width = gameModel().stageWidth, height = gameModel().stageHeight;
    auto& [x, y, r] = _ball;
    x += _fouce.x;
    y += _fouce.y;
    // What is no number counts as outside, so that every flight ends.
    const bool hitsSide = !(x >= r && x + r <= width), hitsTopOrBottom = y < r || y + r > height;
    Ref<Node> bump;
    if (hitsSide) {
        _fouce.x = -_fouce.x;
        // Unturned, the effect suits the bottom edge. The sides turn it by a quarter or three
        // quarters, in radians, and the top flips it.
        bump = x < r ? addBump(kBumpInset, y, "rota", 1.57) : addBump(width - kBumpInset, y, "rota", 4.71);
        // Puts the ball back against the edge: with r = 60 and a width of 1000, an x of 970
        // becomes 940.
        x = x < r ? r : width - r;
    }
    if (hitsTopOrBottom) {
        _fouce.y = -_fouce.y;
        bump = y < r ? addBump(x, kBumpInset, "scy", -1) : addBump(x, height - kBumpInset);
        y = y < r ? r : height - r;
    }
    if (bump) {
        // At figure scale 1.5 the effect grows fourfold, at 0.75 twofold. The absolute value keeps
        // a mirrored figure from mirroring it too.
        bump->setScaleX(bump->scaleX() * std::abs(_display->scaleX()) / kUsualScale * kBumpScale);
        bump->setScaleY(bump->scaleY() * _display->scaleY() / kUsualScale * kBumpScale);
    }
    if (hitsSide || hitsTopOrBottom) {
        quake(commandFight()->panel(), 30);
        completeStep();
    }
    // Also done in the call that hits, so the figure is seen touching the edge.
    _display->setPosition(x, y);
    turn(kFlightTurn);
}

void BlowWarrior::spin()
{
    turn(kSpinTurn);
    // Six calls of 10 degrees turn it by 60 while it stays at the edge.
    if (callsOfStep() == kSpinFrames)
        completeStep();
}

void BlowWarrior::flyToScreen()
{
    if (isFirstCall()) {
        // A figure 150 wide grows threefold. The lower bound of 1 avoids dividing by zero, and
        // using one factor for both scales keeps proportions and mirroring.
        const double growth = kFlatWidth / std::max(1.0, _display->width());
        const double seconds = _downTarget.dist({ _ball.x, _ball.y }) / kApproachSpeed;
        PanelFight::addTween(*_display, seconds,
            { { "x", _downTarget.x }, { "y", _downTarget.y }, { "scaleX", _display->scaleX() * growth },
                { "scaleY", _display->scaleY() * growth } });
        later(seconds, [this] { completeStep(); });
    }
    // The tween leaves rotation alone, so the figure can go on turning while it approaches.
    turn(kFlightTurn);
}

// Its picture slides down the glass. A unit without one does it in person.
void BlowWarrior::down()
{
    if (!isFirstCall())
        return;
    _display->setRotation(0);
    quake(commandFight()->panel(), 40);
    Ref<Node> flat = _display;
    if (const String picture = "Dead_" + _warrior->id(); gameModel().assetManager->hasTexture(picture)) {
        flat = EffectManager::instance().addEffectOne(Value::record({ { "id", picture }, { "img", 1 },
            { "t", 4 }, { "x", _downTarget.x }, { "y", _downTarget.y }, { "par", _container } }));
        // Brings the picture to the figure's final width: one 900 wide gets scale 0.5.
        flat->setScale(kFlatWidth / flat->unscaledWidth());
        // From here there is no figure to turn, and only the picture moves on.
        Tools::clearDisplayObject(std::exchange(_display, nullptr));
    }
    PanelFight::addTween(*flat, kSlideTime, { { "y", _downTarget.y + kSlideWay } },
        { .delay = kSlideDelay, .easing = "easeIn" });
    later(kSlideTime, [this] { completeStep(); });
}

void BlowWarrior::end()
{
    completeStep();
    // The root pointer still holds here, since the list drops this scene only after its update
    // returns.
    commandFight()->closeFight();
}
