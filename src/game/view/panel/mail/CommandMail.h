/*
 * Listens for the mail events, sends what they ask for and takes the server's replies by action
 * name.
 */
#pragma once

#include "game/base/CommandBase.h"

// Fetches the mails, marks them as read and claims their attachments, while the mailbox is open.
class CommandMail final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    // Each event is put under its action name, so that viewMessage remains the one place that
    // decides what is sent or shown.
    void showAward(const Value& data) { viewMessage("showaward", data); }
    void showText(const Value& data) { viewMessage("showmsg", data); }
    void read(const Value& data) { viewMessage("readmsg", data); }
    void claim(const Value& data) { viewMessage("get_gift", data); }

    void listCame(const Value& data);
    void claimed(const String& id, const Value& data);
    void wasRead(const String& id, const Value& data);
};
