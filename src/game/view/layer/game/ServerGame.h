#pragma once

#include "game/base/ServerBase.h"

// Sends the requests of the central command. The action routes the reply back.
class ServerGame final : public ServerBase {
public:
    using Sender = void (ServerGame::*)(const String& action, const Value& data);

    // Start and login
    void send_Config(const String& action, const Value& data) { sendMessage("sys.get_config", action, data); }
    void send_Login(const String& action, const Value& data) { sendMessage("user.login", action, data); }
    void send_Mail(const String& action, const Value& data)
    {
        sendMessage("user.syn_red_point", action, data);
    }

    // Battles: start and settlement of each mode
    void send_FightNormalInit(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_main_init", action, data);
    }
    void send_FightNormal(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_main", action, data);
    }
    void send_FightAdvanceInit(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_advanced_init", action, data);
    }
    void send_FightAdvance(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_advanced", action, data);
    }
    void send_FightCycleInit(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_cycle_init", action, data);
    }
    void send_FightCycle(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_cycle", action, data);
    }
    void send_RankUpInit(const String& action, const Value& data)
    {
        sendMessage("user.pk_rank_init", action, data);
    }
    void send_RankUp(const String& action, const Value& data) { sendMessage("user.rank_up", action, data); }
    void send_FightPVPInit(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_pvp_init", action, data);
    }
    void send_FightPVP(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_pvp", action, data);
    }
    void send_FightHellInit(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_hell_init", action, data);
    }
    void send_FightHell(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_hell", action, data);
    }
    void send_FightGraveoreInit(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_grave_init", action, data);
    }
    void send_FightGraveore(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_grave", action, data);
    }
    void send_ClearFight(const String& action, const Value& data)
    {
        sendMessage("user.pk_combat_out", action, data);
    }

    // Line-ups and items
    void send_PvpTeam(const String& action, const Value& data)
    {
        sendMessage("user.pvp_change_team", action, data);
    }
    void send_GraveoreSave(const String& action, const Value& data)
    {
        sendMessage("user.grave_hang", action, data);
    }
    void send_CombatAdvanced_buy(const String& action, const Value& data)
    {
        sendMessage("user.combat_advanced_buy", action, data);
    }
    void send_CombatSweep(const String& action, const Value& data)
    {
        sendMessage("user.combat_sweep", action, data);
    }
    void send_ShopBuy(const String& action, const Value& data) { sendMessage("user.shop_buy", action, data); }
    void send_Thief(const String& action, const Value& data) { sendMessage("user.thief_gift", action, data); }
    void send_Sell(const String& action, const Value& data) { sendMessage("user.item_sell", action, data); }
    void get_gift(const String& action, const Value& data)
    {
        sendMessage("user.combat_star_reward", action, data);
    }

    // Purchases
    void send_PayLocal(const String& action, const Value& data)
    {
        sendMessage("user.local_pay_test", action, data);
    }
    void send_PayFinish(const String& action, const Value& data)
    {
        sendMessage("user.get_coin", action, data);
    }
    void send_ApplePay(const String& action, const Value& data)
    {
        sendMessage("user.appstore_pay", action, data);
    }
    void send_QZ88Pay(const String& action, const Value& data) { sendMessage("user.zfb_pay", action, data); }
    void buy_Energy(const String& action, const Value& data) { sendMessage("user.energy_buy", action, data); }
};
