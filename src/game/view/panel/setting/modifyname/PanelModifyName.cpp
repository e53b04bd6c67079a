/*
 * Builds the pop-up that asks for a new name and hands the result to its command. Setup registers
 * the command, opens the frame, then adds the field, the cost line and the buttons. The
 * placeholder is ordinary text in the field, so the focus handler and the confirm step both
 * compare against it. Whether the change is free is read anew from the player's rename count
 * wherever it matters.
 */
#include "game/view/panel/setting/modifyname/PanelModifyName.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_InputBox.h"
#include "game/view/control/Place.h"
#include "game/view/panel/setting/modifyname/CommandModifyName.h"
#include "game/view/panel/setting/modifyname/ServerModifyName.h"

namespace {

const bool isRegistered = registerPanel<PanelModifyName>("PanelModifyName", { .hasInputs = true });

constexpr int kPlaceholderText = 20300, kFreeText = 21540, kCostText = 21509;
constexpr int kConfirmText = 20045, kCancelText = 20060;

// The question that follows covers all of it, with its close button.
constexpr Point kSize { 424, 216 }, kField { 240, 36 }, kCost { 212, 112 };
constexpr double kLowered = 17;
constexpr Rect kFrame { 34, 31, 296, 58 }, kDice { 334, 32, 56, 56 };
constexpr Rect kConfirm { 34, 138, 165, 56 }, kCancel { 225, 138, 165, 56 };
constexpr LabelStyle kCostStyle { .size = 22, .color = Config::COLOR_E4C97C };

bool isFree() { return userModel().attrs["change_name_count"].toInt() == 0; }

}

PanelModifyName::PanelModifyName() = default;
PanelModifyName::~PanelModifyName() = default;

void PanelModifyName::init()
{
    CommandManager::instance().regsiter<CommandModifyName, ServerModifyName>(*this);
    initPop({ .w = kSize.x, .h = kSize.y, .bgType = 2 });
    setY(y() + kLowered);
    addField();
    addCost();
    Place::button(*this, msg(kConfirmText), C_Button::NORMAL1, kConfirm, { this, &PanelModifyName::confirm });
    Place::button(
        *this, msg(kCancelText), C_Button::NORMAL2, kCancel, { this, [this] { closePanel(className()); } });
}

void PanelModifyName::addField()
{
    m_input = make<C_InputBox>(kFrame, kField, 25);
    addChild(m_input);
    m_input->allowNamesOnly();
    C_NativeText& field = m_input->field();
    field.setText(msg(kPlaceholderText));
    field.setVisible(false); // Until the pop-up has grown.
    field.on(TextInput::kFocusIn, this, &PanelModifyName::focusChanged);
    field.on(TextInput::kFocusOut, this, &PanelModifyName::focusChanged);
    const auto suggest = [this] { m_input->field().setText(userModel().getRandomName()); };
    Place::button(*this, {}, Config::UI_BG_RANDOM, kDice, { this, suggest })->name = "dice";
}

void PanelModifyName::addCost()
{
    PlacedLine line(*this, kCost);
    line.text(msg(isFree() ? kFreeText : kCostText), kCostStyle);
    if (!isFree())
        line.gap(6)
            .icon(Tools::getCostTypeRes("coin"), 0.8)
            .gap(4)
            .text(systemConstant("rename").toText(), kCostStyle);
    // Centring comes last, once the line has all its pieces and so its full width. kCost.x is 212,
    // half of the pop-up's 424.
    line.centre();
}

void PanelModifyName::focusChanged(Event& event)
{
    // The placeholder goes only while the text still equals it, so focusing again keeps a typed
    // name. A field left empty gets it back.
    C_NativeText& field = m_input->field();
    if (event.type == TextInput::kFocusIn && field.text() == msg(kPlaceholderText))
        field.setText("");
    else if (event.type == TextInput::kFocusOut && field.text().empty())
        field.setText(msg(kPlaceholderText));
}

void PanelModifyName::confirm()
{
    C_NativeText& field = m_input->field();
    // The placeholder counts as no name, so it is not sent as one. An empty name still goes on to
    // the command; nothing here rejects it.
    const String name = field.text() == msg(kPlaceholderText) ? String() : Tools::trim(field.text());
    field.setText(name);
    const int price = isFree() ? 0 : systemConstant("rename").toInt();
    // A free change skips the currency check and carries a price of 0.
    if (isFree() || userModel().checkCurrency(price, "coin"))
        command()->viewDispatch("modifyname", Value::record({ { "name", name }, { "coin", price } }));
}
