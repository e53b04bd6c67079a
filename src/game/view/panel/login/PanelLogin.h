#pragma once

#include "game/base/PanelBase.h"

class C_NativeText;
class Picker;

// Where a player of the game's own accounts logs in, registers or starts at once.
class PanelLogin final : public PanelBase {
public:
    PanelLogin();
    ~PanelLogin() override;

    std::string_view type() const override { return PANEL_TOP; }
    void init() override;
    void clear() override;

    String get_Id() const; // In lower case.
    String get_Pwd() const;
    void set_Id(const String& id);
    void set_Pwd(const String& password);

private:
    enum class Mode : uint8_t { Login, Register };

    Ref<C_NativeText> addField(int label, double y, double width);
    Ref<C_Button> addButton(int label, const char* skin, void (PanelLogin::*pressed)(Event&));
    void addAccounts();
    void showMode(Mode mode);

    void keyPressed(Event& event);
    void toRegister(Event& event);
    void toLogin(Event& event);
    void login(Event& event);
    void registerAccount(Event& event);
    void startAtOnce(Event& event);
    void accountPicked(Event& event);
    void accountsOpened(Event& event);
    void accountsClosed(Event& event);
    void showFields(bool isShown);

    Ref<C_NativeText> m_id, m_password;
    Ref<C_TextField> m_hint;
    Ref<C_Button> m_toRegister, m_login, m_start, m_toLogin, m_confirm;
    Ref<Picker> m_accounts; // Only on the desktop.
    String m_keptId, m_keptPassword; // What the fields held before the registration.
};
