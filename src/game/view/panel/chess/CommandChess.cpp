/*
 * Carries a roll from the board to the server and turns the reply into a walk. The reply's "chess"
 * record replaces the stored one, and the board gets the difference in place as its steps. With no
 * board open the rewards are handed over at once.
 */
#include "game/view/panel/chess/CommandChess.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/control/Rewards.h"
#include "game/view/panel/chess/PanelChess.h"
#include "game/view/panel/chess/ServerChess.h"

void CommandChess::clear()
{
    CommandBase::clear();
    announce(MainEvent::ACTIVITY_UPDATE_TAG);
}

void CommandChess::viewMessage(const String& action, const Value& data)
{
    if (action == "play")
        server<ServerChess>()->send_chess(action, data);
}

void CommandChess::serverMessage(const String&, const Value& reply)
{
    const Value data = reply["data"], attrs = userModel().attrs;
    // Read before the new record goes in: from 7 to 11 the piece walks 4.
    const double before = attrs["chess"]["i"].toNumber(0);
    if (data["chess"].isRecord())
        attrs.set("chess", data["chess"]);
    const auto board = view<PanelChess>();
    if (!board) {
        Rewards::receive(data["syn_data"]);
        return;
    }
    board->showEffect(numberToInt(attrs["chess"]["i"].toNumber(0) - before), data["syn_data"]);
    board->updateTimes();
}
