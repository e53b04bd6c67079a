/*
 * Receives the progress that ModelGuide announces and decides where it is kept. Only the opening's
 * progress goes on to the server, through saveOpening and send, while other groups are marked done
 * by ModelGuide. One call runs at a time, and its reply or failure leads through callEnded to
 * sendUnsent, which frees the channel.
 */
#include "game/view/layer/guide/CommandGuide.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/guide/GuideBattle.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/ServerGuide.h"
#include "platform/display/Tween.h"

void CommandGuide::init() { m_listeners.add(MainEvent::SAVE_GUIDE, { this, &CommandGuide::save }); }

void CommandGuide::save(const Value& data)
{
    const String group = data["gid"].toText();
    // This group stands for the opening's first battle. Its record is rewritten to the opening
    // with code 1 and saved before the battle is left.
    if (group == "CGUIDE") {
        data.set("gid", ModelGuide::kOpening);
        data.set("code", 1);
        saveOpening(data);
        GuideBattle::exit();
    } else if (group == ModelGuide::kOpening) {
        saveOpening(data);
    } else {
        // The code is not looked at here: whatever save comes for such a group marks the whole
        // group as done.
        model<ModelGuide>().doneGuide(group);
    }
}

void CommandGuide::saveOpening(const Value& data)
{
    const Value codes = userModel().attrs["guide"];
    const Value code = data["code"];
    // A code that is already recorded costs no request.
    if (codes[ModelGuide::kOpening] == code)
        return;
    if (code == ModelGuide::kFinished)
        codes.erase(ModelGuide::kOpening);
    else
        codes.set(ModelGuide::kOpening, code);
    send(data);
}

void CommandGuide::send(const Value& data)
{
    if (m_isCalling) {
        // A later save replaces a waiting one: if codes 2 and 3 come during a call, only 3 is sent
        // afterwards.
        m_unsent = data;
    } else if (const auto sender = server<ServerGuide>()) {
        m_isCalling = true;
        sender->send_SaveGuide("", data);
    }
}

// The channel is busy with a method until its reply has been handled.
void CommandGuide::callEnded() { delayedCall(0, { this, &CommandGuide::sendUnsent }, { .owner = this }); }

void CommandGuide::sendUnsent()
{
    // The flag must fall first, or send would only store the value again.
    m_isCalling = false;
    if (const Value data = std::exchange(m_unsent, {}); !data.isNone())
        send(data);
}
