/*
 * Maps each request of the game to its fixed command. A method hands its action and data unchanged
 * to sendMessage of the base class and adds only the command number, so the class keeps no state,
 * checks no payload and knows no order of calls. A caller that must open a battle before settling
 * it has to see to that itself. All methods share one signature, which lets a Sender point to
 * whichever of them is wanted; a request with other parameters would not fit that type.
 */
#pragma once

#include "game/base/ServerBase.h"

// Sends the requests of the central command. The action routes the reply back.
class ServerGame final : public ServerBase {
public:
    using Sender = void (ServerGame::*)(const String& action, const Value& data);

    // Start and login
    void send_Config(const String& action, const Value& data) { sendMessage(ACTION_0001, action, data); }
    void send_Login(const String& action, const Value& data) { sendMessage(ACTION_0002, action, data); }
    void send_Mail(const String& action, const Value& data) { sendMessage(ACTION_0132, action, data); }

    // Battles: start and settlement of each mode
    void send_FightNormalInit(const String& action, const Value& data)
    {
        // The start and the settlement of a mode are separate commands. Nothing here links the
        // two, so what the settlement needs to know about the start must be in its data.
        sendMessage(ACTION_0034, action, data);
    }
    void send_FightNormal(const String& action, const Value& data) { sendMessage(ACTION_0035, action, data); }
    void send_FightAdvanceInit(const String& action, const Value& data)
    {
        sendMessage(ACTION_0037, action, data);
    }
    void send_FightAdvance(const String& action, const Value& data)
    {
        sendMessage(ACTION_0038, action, data);
    }
    void send_FightCycleInit(const String& action, const Value& data)
    {
        sendMessage(ACTION_0042, action, data);
    }
    void send_FightCycle(const String& action, const Value& data) { sendMessage(ACTION_0043, action, data); }
    void send_RankUpInit(const String& action, const Value& data) { sendMessage(ACTION_0007, action, data); }
    // The numbers of a pair need not be neighbours: the start is 0007 and the settlement 0024.
    // Look a number up instead of adding one to that of the start.
    void send_RankUp(const String& action, const Value& data) { sendMessage(ACTION_0024, action, data); }
    void send_FightPVPInit(const String& action, const Value& data)
    {
        sendMessage(ACTION_0058, action, data);
    }
    void send_FightPVP(const String& action, const Value& data) { sendMessage(ACTION_0059, action, data); }
    void send_FightHellInit(const String& action, const Value& data)
    {
        sendMessage(ACTION_0087, action, data);
    }
    void send_FightHell(const String& action, const Value& data) { sendMessage(ACTION_0088, action, data); }
    void send_FightGraveoreInit(const String& action, const Value& data)
    {
        sendMessage(ACTION_0129, action, data);
    }
    void send_FightGraveore(const String& action, const Value& data)
    {
        sendMessage(ACTION_0130, action, data);
    }
    // Unlike the modes above, this request has no Init partner.
    void send_ClearFight(const String& action, const Value& data) { sendMessage(ACTION_0039, action, data); }

    // Line-ups and items
    void send_PvpTeam(const String& action, const Value& data) { sendMessage(ACTION_0071, action, data); }
    void send_GraveoreSave(const String& action, const Value& data)
    {
        sendMessage(ACTION_0120, action, data);
    }
    void send_CombatAdvanced_buy(const String& action, const Value& data)
    {
        sendMessage(ACTION_0061, action, data);
    }
    void send_CombatSweep(const String& action, const Value& data) { sendMessage(ACTION_0063, action, data); }
    void send_ShopBuy(const String& action, const Value& data) { sendMessage(ACTION_0028, action, data); }
    void send_Thief(const String& action, const Value& data) { sendMessage(ACTION_0072, action, data); }
    void send_Sell(const String& action, const Value& data) { sendMessage(ACTION_0013, action, data); }
    // The name lacks the usual prefix, but the method has the signature of Sender and goes out
    // like the rest.
    void get_gift(const String& action, const Value& data) { sendMessage(ACTION_0085, action, data); }

    // Purchases
    void send_PayLocal(const String& action, const Value& data) { sendMessage(ACTION_0049, action, data); }
    void send_PayFinish(const String& action, const Value& data) { sendMessage(ACTION_0050, action, data); }
    void send_ApplePay(const String& action, const Value& data) { sendMessage(ACTION_0051, action, data); }
    void send_QZ88Pay(const String& action, const Value& data) { sendMessage(ACTION_0108, action, data); }
    // Numbers do not follow the grouping here: 0036 lies between the settlement of the normal
    // battle, 0035, and the start of the advanced one, 0037.
    void buy_Energy(const String& action, const Value& data) { sendMessage(ACTION_0036, action, data); }
};
