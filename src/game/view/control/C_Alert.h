#pragma once

#include "game/base/PanelBase.h"

// The message box, with up to two buttons. It keeps every touch from what lies under it. Only the panel
// manager makes it.
class C_Alert final : public PanelBase {
public:
    bool isSystem = false; // Its buttons don't move a tutorial on.

    std::string_view type() const override { return PANEL_TOP; }
    void init() override;
    void clear() override;

    // Each button is {text, fun, args}; without a button a tap on the box closes it. `fun` comes after any
    // close. False while there are no message texts: the shell shows the message then, and this box stays
    // empty.
    [[nodiscard]] bool show(const String& title, const String& content, const Value& btns = {},
        const Value& fun = {}, const String& align = "center", int lineMax = 15);

    void alert_Click(Event& event) override;

    void setScaleX(double scale) override;
    void setScaleY(double scale) override;
    std::string_view typeName() const override { return "alert"; }

private:
    void showInShell(const String& title, const String& content, const Value& btns) const;
    void addButtons(const Value& btns);
    void pressed(const Value& button);

    Value m_fun;
    bool m_isAnswered = false;
};
