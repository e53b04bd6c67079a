#pragma once

#include "game/base/PanelBase.h"

// The mailbox.
class PanelMail final : public PanelBase {
public:
    PanelMail() { setType(PANEL_THREE); }

    void init() override;

    void bind(const Value& list);
    void removeMail(const Value& mail);
    static bool check_data(const Value& gifts); // There are attachments.
    void buysellSound();

private:
    Value m_rows = Value::list(); // The list works on it, once it is filled.
};
