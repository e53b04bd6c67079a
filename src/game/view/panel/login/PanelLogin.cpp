/*
 * Lets the player log in, register or start at once, with one pair of fields serving both login
 * and registration. showMode decides which buttons show; toRegister and toLogin swap the fields'
 * contents along with it. The buttons only dispatch actions to CommandLogin, which reads the
 * fields back through get_Id and get_Pwd and fills them through the setters. The two inputs live
 * in the native layer and not among the panel's children, so the panel has to place, hide and
 * remove them itself.
 */
#include "game/view/panel/login/PanelLogin.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_NativeText.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/login/CommandLogin.h"
#include "game/view/panel/login/ServerLogin.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "platform/ui/Picker.h"
#include "platform/value/TextUnits.h"

namespace {

const bool isRegistered
    = registerPanel<PanelLogin>("PanelLogin", { .hasInputs = true, .regainsMask = true, .renewsMask = true });

constexpr int kTitleText = 20046, kIdText = 20015, kPasswordText = 20016;
constexpr int kLoginText = 20017, kRegisterText = 20018, kBackText = 20019, kConfirmText = 20020,
              kStartText = 20329;
constexpr int kLoginHint = 20259, kRegisterHint = 20260;
constexpr int kBadIdText = 20304, kBadPasswordText = 20305;
// The unlock that decides whether the button for a quick start is offered.
constexpr int kStartSwitch = 105;

constexpr const char* kIdCharacters = "[a-zA-Z0-9@._]";
constexpr int kLongestId = 32, kShortestPassword = 6, kLongestPassword = 16;

constexpr Point kSize { 580, 420 };
constexpr uint32_t kLabelColor = 0x5D2800, kFieldColor = 0xFFF3D6;
constexpr double kHintY = 82, kIdY = 134, kPasswordY = 214;
constexpr double kLabelX = 46, kFieldX = 140, kFieldWidth = 390, kFieldHeight = 60;
constexpr double kMoreWidth = 84;
constexpr Point kInset { 24, 14 }; // Of the text in its plate.
constexpr int kFieldFont = 26;
constexpr double kButtonY = 308, kLeftX = 40, kMiddleX = 210, kRightX = 380;
constexpr Point kButtonSize { 160, 70 };

}

PanelLogin::PanelLogin() = default;
PanelLogin::~PanelLogin() = default;

void PanelLogin::init()
{
    initPop({ .title = msg(kTitleText), .w = kSize.x, .h = kSize.y });
    m_hint = make<C_TextField>("", kSize.x, 36, 24, kLabelColor, "center", "center");
    m_hint->setPosition(0, kHintY);
    addChild(m_hint);

    bool hasAccounts = false;
    // The picker of earlier accounts is offered only where isWIN holds, and only if the list has a
    // name that is not empty.
    if (_gameModel->isWIN)
        for (const Value& name : LocalStore::getListUID().items())
            hasAccounts |= !name.isEmpty();
    // With the picker the id field shrinks from 390 to 298. It then ends at 438, and the button of
    // 84 begins at 446, which leaves a gap of 8.
    m_id = addField(kIdText, kIdY, kFieldWidth - (hasAccounts ? kMoreWidth + 8 : 0));
    m_id->setRestrict(kIdCharacters);
    m_id->setMaxChars(kLongestId);
    m_password = addField(kPasswordText, kPasswordY, kFieldWidth);
    m_password->setMaskAsPassword(true);
    m_password->setMaxChars(kLongestPassword);
    for (const auto& field : { m_id, m_password })
        field->on(TextInput::kKeyDown, this, &PanelLogin::keyPressed);
    if (hasAccounts)
        addAccounts();

    m_toRegister = addButton(kRegisterText, C_Button::NORMAL2, &PanelLogin::toRegister);
    m_login = addButton(kLoginText, C_Button::NORMAL1, &PanelLogin::login);
    m_start = addButton(kStartText, C_Button::NORMAL3, &PanelLogin::startAtOnce);
    m_toLogin = addButton(kBackText, C_Button::NORMAL2, &PanelLogin::toLogin);
    m_confirm = addButton(kConfirmText, C_Button::NORMAL1, &PanelLogin::registerAccount);
    // Needs the hint and all five buttons, since it places or changes each of them.
    showMode(Mode::Login);

    // Comes after the fields are made, because check_Id has the command write the remembered
    // account into them.
    const auto command = CommandManager::instance().regsiter<CommandLogin, ServerLogin>(*this);
    command->viewDispatch("check_Id", {});
    // Without an account there is no way on but this panel.
    if (get_Id().empty())
        _close->setVisible(false);
}

void PanelLogin::clear()
{
    // Clearing the panel's own children would not reach the inputs, so they are taken out of the
    // native layer here. The list holds addresses so that the members themselves become null;
    // get_Id and get_Pwd then give empty strings, and a second clear finds nothing to remove.
    for (auto* const field : { &m_id, &m_password })
        if (const auto input = std::exchange(*field, nullptr))
            input->removeFromParent(Disposal::Dispose);
    PanelBase::clear();
}

// Parts

Ref<C_NativeText> PanelLogin::addField(int label, double y, double width)
{
    const auto text
        = make<C_TextField>(msg(label), kFieldX - kLabelX, kFieldHeight, 25, kLabelColor, "left", "center");
    text->setPosition(kLabelX, y);
    addChild(text);
    const auto plate = Tools::getNineSliceImage("ui_bg_0002", { 40, 24, 150, 87 }, kFieldX, y);
    plate->setWidth(width);
    plate->setHeight(kFieldHeight);
    addChild(plate);

    // The input is placed in the native layer's coordinates, so the panel's origin is added to the
    // position of its plate. The insets come off on both sides: a plate of 390 by 60 holds an
    // input of 342 by 32.
    const Point origin = getOriginPoint();
    const auto field = make<C_NativeText>(width - 2 * kInset.x, kFieldHeight - 2 * kInset.y, kFieldFont,
        origin.x + kFieldX + kInset.x, origin.y + y + kInset.y, kFieldColor);
    NativeLayer::instance().root().addChild(field);
    return field;
}

Ref<C_Button> PanelLogin::addButton(int label, const char* skin, void (PanelLogin::*pressed)(Event&))
{
    const auto button = Tools::getButton(msg(label), skin);
    button->setWidth(kButtonSize.x);
    button->setHeight(kButtonSize.y);
    button->on("triggered", this, pressed);
    addChild(button);
    return button;
}

void PanelLogin::addAccounts()
{
    const auto more = Tools::getButton("More", C_Button::SMALL);
    more->setWidth(kMoreWidth);
    more->setHeight(kFieldHeight);
    m_accounts = make<Picker>(more);
    m_accounts->setListSize(kFieldWidth, 260);
    const Value names = Value::list();
    // Leaves out empty names by the same test as init, so the list has at least one entry whenever
    // the picker is built.
    for (const Value& name : LocalStore::getListUID().items())
        if (!name.isEmpty())
            names.push(name);
    m_accounts->setItems(names);
    // Lines the button up with the right end of a full-width field: 140 + 390 - 84 = 446.
    m_accounts->setPosition(kFieldX + kFieldWidth - kMoreWidth, kIdY);
    m_accounts->on(Picker::kChange, this, &PanelLogin::accountPicked);
    m_accounts->on(Picker::kOpened, this, &PanelLogin::accountsOpened);
    m_accounts->on(Picker::kClosed, this, &PanelLogin::accountsClosed);
    addChild(m_accounts);
}

void PanelLogin::showMode(Mode mode)
{
    const bool isLogin = mode == Mode::Login;
    // Read again at each change of mode, so an unlock that has come in the meantime takes effect
    // then.
    const bool hasStart = userModel().getUnlock(kStartSwitch);
    const auto place = [](C_Button& button, double x, bool isShown) {
        button.setPosition(x, kButtonY);
        button.setVisible(isShown);
    };
    place(*m_toRegister, kLeftX, isLogin);
    // Login moves to the middle only when the quick start needs the right-hand place.
    place(*m_login, hasStart ? kMiddleX : kRightX, isLogin);
    place(*m_start, kRightX, isLogin && hasStart);
    place(*m_toLogin, kLeftX, !isLogin);
    place(*m_confirm, kRightX, !isLogin);
    m_hint->setText(msg(isLogin ? kLoginHint : kRegisterHint));
}

// Fields

String PanelLogin::get_Id() const
{
    String id = m_id ? m_id->text() : String();
    // Only the letters A to Z are changed, 32 codes up, so "A" (65) becomes "a" (97); digits and
    // signs stay. Ids are therefore sent in lower case however they were typed.
    std::transform(id.begin(), id.end(), id.begin(),
        [](char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter; });
    return id;
}

String PanelLogin::get_Pwd() const { return m_password ? m_password->text() : String(); }

void PanelLogin::set_Id(const String& id) { m_id->setText(id); }

void PanelLogin::set_Pwd(const String& password) { m_password->setText(password); }

void PanelLogin::showFields(bool isShown)
{
    // clear may have taken the fields away already, so each is tested first.
    for (const auto& field : { m_id, m_password })
        if (field)
            field->setVisible(isShown);
}

void PanelLogin::keyPressed(Event& event)
{
    if (static_cast<KeyEvent&>(event).code != KeyCode::Tab)
        return;
    // Tab goes round the two fields: from the id to the password, and from anywhere else to the
    // id.
    const auto& next = m_id->hasFocus() ? m_password : m_id;
    next->takeFocus();
    // The whole text is selected, so typing replaces it. The end is counted in text units, not in
    // the bytes of the string.
    next->select(0, textUnits(next->text()));
}

// Buttons

void PanelLogin::toRegister(Event&)
{
    // What stood in the login fields is put aside, because registration uses the same two fields
    // and should start empty.
    m_keptId = m_id->text();
    m_keptPassword = m_password->text();
    set_Id("");
    set_Pwd("");
    showMode(Mode::Register);
}

void PanelLogin::toLogin(Event&)
{
    // The back button shows only in register mode, so toRegister has filled these two before.
    // Whatever was typed for the registration is dropped.
    set_Id(m_keptId);
    set_Pwd(m_keptPassword);
    showMode(Mode::Login);
}

void PanelLogin::login(Event&) { command()->viewDispatch("llogin", {}); }

void PanelLogin::registerAccount(Event&)
{
    const String id = m_id->text(), password = m_password->text();
    const int length = textUnits(password);
    // The id must match one of the two patterns, telephone or mail. It is tested as typed, while
    // the command sends the form from get_Id.
    if (!Config::REGEX_TEL.matches(id) && !Config::REGEX_MAIL.matches(id))
        showNotice(msg(kBadIdText));
    else if (length < kShortestPassword || length > kLongestPassword || Config::REGEX_PWD.matches(password))
        showNotice(msg(kBadPasswordText));
    else
        command()->viewDispatch("register", {});
}

// The fields play no part here; the command sends only the channel.
void PanelLogin::startAtOnce(Event&) { command()->viewDispatch("noname", {}); }

// Accounts used before

void PanelLogin::accountPicked(Event&)
{
    const String name = m_accounts->selectedItem().toText();
    set_Id(name);
    // The password is looked up by the name under which CommandLogin stored it.
    set_Pwd(LocalStore::getListPWDvalue(name).toText());
}

// The list opens inside the panel while the inputs lie in the native layer, so they are hidden for
// as long as it is open and do not lie across it.
void PanelLogin::accountsOpened(Event&) { showFields(false); }

void PanelLogin::accountsClosed(Event&) { showFields(true); }
