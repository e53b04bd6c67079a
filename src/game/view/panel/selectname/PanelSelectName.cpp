/*
 * Stages the choice between two heroes. init() builds the whole scene hidden and starts a short
 * opening of sparks and a white flash, after which showScene() uncovers it. A tap on a figure or
 * on its button then leads to choose(), which stores the hero in ModelSelectName and opens the
 * name pop-up. The methods share m_choices, where the index is the side: 0 is left and 1 is right.
 */
#include "game/view/panel/selectname/PanelSelectName.h"

#include "game/base/Shorthand.h"
#include "game/data/WarriorConfig.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SkeletonManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Letterbox.h"
#include "game/view/control/Place.h"
#include "game/view/panel/selectname/CommandSelectName.h"
#include "game/view/panel/selectname/ModelSelectName.h"
#include "game/view/panel/selectname/ServerSelectName.h"
#include "platform/display/Quad.h"
#include "platform/display/Touch.h"
#include "platform/display/Tween.h"

namespace {

const bool isRegistered = registerPanel<PanelSelectName>("PanelSelectName");

constexpr double kFigureMargin = 100, kFigureAboveBottom = 300, kButtonBelowFigure = 100;
// Seconds from the start of init(): sparks at 0 and 0.2, white at 0.4, the scene at 0.8.
constexpr double kSecondSparkDelay = 0.2, kFlashDelay = 0.4, kSceneDelay = 0.8;
constexpr double kButtonFromScale = 0.2, kButtonSeconds = 0.4;

}

PanelSelectName::PanelSelectName() = default;
PanelSelectName::~PanelSelectName() = default;

void PanelSelectName::init()
{
    CommandManager::instance().regsiter<CommandSelectName, ServerSelectName>(*this);
    initScreen({}, Config::COLOR_BLACK);
    m_scene = Place::group(*this);
    m_scene->setVisible(false);
    const auto back = Tools::getImage(Config::UI_BM_ROLE);
    back->setY(height() - back->height()); // The figures stand on its ground.
    m_scene->addChild(back);
    // Both figures must exist before the first spark, because addSpark() reads their positions.
    addChoice(0);
    addChoice(1);
    // Lies over the scene but under the sparks and the bands, which therefore stay visible when it
    // turns opaque.
    m_flash = make<Quad>(width(), height(), Config::COLOR_WHITE, 0);
    addChild(m_flash);
    m_sparks = Place::group(*this);
    m_bands = make<Letterbox>();
    addChild(m_bands);

    SoundManager::instance().playSound(Config::SOUND_MOIVE3, 1);
    addSpark(0);
    delayedCall(kSecondSparkDelay, [this] { addSpark(1); }, { .owner = this });
    delayedCall(kFlashDelay, [this] { m_flash->setAlpha(1); }, { .owner = this });
    delayedCall(kSceneDelay, [this] { showScene(); }, { .owner = this });
    Place::effectFrom(*m_sparks, Config::EFFECT_CREATEROLE);
    SkeletonManager::instance().clear(Config::BONE_MOIVE);
}

void PanelSelectName::addChoice(size_t side)
{
    const Value scene = systemConstant("main_scene");
    const bool isLeft = side == 0;
    const Point place { isLeft ? kFigureMargin : width() - kFigureMargin, height() - kFigureAboveBottom };
    // Without an initscale in the constants the figure keeps a scale of 1.
    const double scale = scene["initscale"] ? scene["initscale"].toNumber(1) : 1;
    Choice& choice = m_choices[side];
    choice.id = scene["init"][side].toText();
    choice.sex = isLeft ? 1 : 0;

    choice.figure = Tools::getWarrior(choice.id, place.x, place.y);
    choice.figure->name = "role" + std::to_string(choice.sex);
    // The right figure is mirrored by a negative x scale; the y scale stays positive, or it would
    // stand on its head.
    choice.figure->setScaleX(isLeft ? scale : -scale);
    choice.figure->setScaleY(scale);
    choice.figure->on(TouchEvent::kType, { this, [this, side](Event& event) {
                                              const auto touch = static_cast<TouchEvent&>(event).touch(
                                                  *m_choices[side].figure, TouchPhase::Ended);
                                              // A touch that was broken off also ends, but it is
                                              // no tap and must not choose.
                                              if (touch && !touch->isBrokenOff)
                                                  choose(side);
                                          } });
    m_scene->addChild(choice.figure);

    choice.button = Place::button(
        *m_scene, {}, numbered(Config::UI_BG_SEX_, side), {}, { this, [this, side] { choose(side); } });
    choice.button->name = "sex" + std::to_string(choice.sex);
    // With its pivot in the middle, the button is placed by its centre and grows from there in
    // showScene().
    choice.button->setPivot(choice.button->width() / 2, choice.button->height() / 2);
    choice.button->setPosition(place.x, place.y + kButtonBelowFigure);
}

void PanelSelectName::addSpark(size_t side)
{
    // The figure's place in m_scene also holds in m_sparks, as neither group is moved.
    const ItemAvatar& figure = *m_choices[side].figure;
    Place::effect(*m_sparks, Config::EFFECT_ROLECREATE, { figure.x(), figure.y() });
}

void PanelSelectName::showScene()
{
    m_flash->removeFromParent(Disposal::Dispose);
    m_scene->setVisible(true);
    for (const Choice& choice : m_choices) {
        // Each button starts at a fifth of its size; easeOutBack carries it slightly past 1 before
        // it settles.
        choice.button->setScale(kButtonFromScale);
        Tween::to(*choice.button, kButtonSeconds, { { "scaleX", 1 }, { "scaleY", 1 } },
            { .easing = "easeOutBack" });
    }
    m_bands->slideOff();
}

void PanelSelectName::choose(size_t side)
{
    const Choice& chosen = m_choices[side];
    // The figure is already in the scene; adding it again brings it to the front.
    m_scene->addChild(chosen.figure);
    model<ModelSelectName>().sex = chosen.sex;
    model<ModelSelectName>().selectId = chosen.id;
    // Both sides are set each time, so a new choice also undoes the marks of the former one. The
    // other side's button is disabled, but its figure keeps its touch handler.
    for (const Choice& choice : m_choices) {
        const bool isChosen = &choice == &chosen;
        choice.figure->setFlash(isChosen);
        choice.figure->setGray(!isChosen);
        choice.button->setEnabled(isChosen);
    }
    // The model must be filled by now, because the pop-up draws its figure from selectId and sex.
    showPanel("PanelSelectNameInput");
    if (const WarriorConfig* const hero = chosen.figure->config())
        SoundManager::instance().playAvatarSound(hero->getSound(WarriorConfig::SOUND_TALK));
}
