/*
 * Builds the pop-up with the hero from ModelSelectName, a name field that starts with a random
 * name, and a line for notices. The dice fills the field anew through suggest(), while confirm()
 * shows a notice or announces CREATE_NAME. The panel neither talks to the server nor closes
 * itself; CommandSelectName does both.
 */
#include "game/view/panel/selectname/PanelSelectNameInput.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_InputBox.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Place.h"
#include "game/view/panel/selectname/ModelSelectName.h"

namespace {

const bool isRegistered = registerPanel<PanelSelectNameInput>(
    "PanelSelectNameInput", { .hasInputs = true, .hasClearMask = true });

constexpr int kPromptText = 20481, kConfirmText = 20045, kNoNameText = 20302;

constexpr Point kSize { 450, 430 }, kFeet { 225, 192 }, kField { 250, 42 };
constexpr double kFigureScale = 0.8;
constexpr Rect kFigureArea { 150, 30, 150, 160 }, kPrompt { 0, 198, 450, 34 };
constexpr Rect kFrame { 55, 240, 290, 60 }, kDice { 348, 242, 56, 56 };
constexpr Rect kNotice { 0, 306, 450, 34 }, kConfirm { 135, 346, 180, 62 };
const char* const kShowOff = "a10";

}

PanelSelectNameInput::PanelSelectNameInput() = default;
PanelSelectNameInput::~PanelSelectNameInput() = default;

void PanelSelectNameInput::init()
{
    initPop({ .w = kSize.x, .h = kSize.y, .bgType = 2 });
    addFigure();
    Place::label(*this, msg(kPromptText), kPrompt, { .align = "center" });
    m_input = make<C_InputBox>(kFrame, kField, 30);
    addChild(m_input);
    m_input->allowNamesOnly();
    m_notice = Place::label(*this, {}, kNotice, { .color = Config::COLOR_RED, .align = "center" });
    Place::button(*this, {}, Config::UI_BG_RANDOM, kDice, { this, &PanelSelectNameInput::suggest })->name
        = "dice";
    Place::button(
        *this, msg(kConfirmText), C_Button::NORMAL1, kConfirm, { this, &PanelSelectNameInput::confirm });
    // Has to follow the creation of m_input and m_notice, as it writes to both.
    suggest();
}

void PanelSelectNameInput::addFigure()
{
    const ModelSelectName& choice = model<ModelSelectName>();
    const auto figure = Tools::getWarrior(choice.selectId, kFeet.x, kFeet.y);
    // Sex 0 is the right-hand hero, mirrored on the choice screen too, so the figure faces the
    // same way in both places.
    figure->setScaleX(choice.sex == 0 ? -kFigureScale : kFigureScale);
    figure->setScaleY(kFigureScale);
    addChild(figure);
    figure->play(kShowOff);
    // The area runs from x = 150 to 300, so its middle is 225, where the feet stand. A tap repeats
    // the motion played on opening.
    Place::tapArea(*this, kFigureArea, { figure.get(), [figure = figure.get()] { figure->play(kShowOff); } });
}

void PanelSelectNameInput::suggest()
{
    // A notice about an empty name no longer applies once the field is refilled.
    m_notice->setText({});
    m_input->field().setText(userModel().getRandomName());
}

void PanelSelectNameInput::confirm()
{
    const String name = m_input->field().text();
    if (name.empty())
        m_notice->setText(msg(kNoNameText));
    else
        announce(MainEvent::CREATE_NAME, Value::record({ { "name", name } }));
}
