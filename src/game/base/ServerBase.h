/*
 * Holds the method names of the game server and the interface through which a feature talks to it.
 * A request leaves through sendMessage or ask and goes to the connection; its end comes back
 * through receiveMessage or failMessage and is passed to the command under the action tag. Command
 * and connection have to be set before a reply can be handled in full, while the two models must
 * be registered before a sender is built.
 */
#pragma once

#include "platform/value/Value.h"

// Declared by name alone, which is enough for the pointers and references here and spares the
// senders these headers.
class CommandBase;
class ModelGame;
class ModelUser;
class NetConnect;

// Base of the features' server senders: a sender only adds one-line operations that call sendMessage with a
// fixed method name.
class ServerBase : public Object {
public:
    // Looks up both models once and asserts that they exist, so a sender cannot be built before
    // they are registered.
    ServerBase();
    // Defined in the source file, where CommandBase and NetConnect are complete types and their
    // references can be released.
    ~ServerBase() override;

    // The methods of the game server. A few stand twice, and some have no sender.
    static constexpr std::string_view ACTION_0001 = "sys.get_config";
    // The string is what counts, not the number: it goes into the envelope, and pending calls and
    // dropped questions are looked up by it. TestServer finds its offline answers by the same
    // constants.
    static constexpr std::string_view ACTION_0002 = "user.login";
    static constexpr std::string_view ACTION_0003 = "user.register";
    // Differs from the login method above by one letter, and is a method of its own.
    static constexpr std::string_view ACTION_0004 = "user.llogin";
    // Here "init" stands in front; in the combat methods below it is a suffix.
    static constexpr std::string_view ACTION_0005 = "user.init_user";
    static constexpr std::string_view ACTION_0006 = "user.wager";
    static constexpr std::string_view ACTION_0007 = "user.pk_rank_init";
    static constexpr std::string_view ACTION_0008 = "user.get_msg_info";
    static constexpr std::string_view ACTION_0009 = "user.get_gift_msg";
    // Not the same as "user.equip_up", which has its own constant further down.
    static constexpr std::string_view ACTION_0010 = "user.equip_up_all";
    static constexpr std::string_view ACTION_0011 = "user.check_in";
    static constexpr std::string_view ACTION_0012 = "user.check_in_vip";
    static constexpr std::string_view ACTION_0013 = "user.item_sell";
    static constexpr std::string_view ACTION_0014 = "user.read_msg";
    // The numbering has gaps: 0015 is not used, nor are 0078, 0102, 0103 and 0109. Don't work out
    // a name from its neighbour's number.
    static constexpr std::string_view ACTION_0016 = "user.consumables_use";
    static constexpr std::string_view ACTION_0017 = "user.equip_composition_by_fragment";
    static constexpr std::string_view ACTION_0018 = "user.avatar_unlock";
    static constexpr std::string_view ACTION_0019 = "user.skill_point_info";
    static constexpr std::string_view ACTION_0020 = "user.skill_point_buy";
    static constexpr std::string_view ACTION_0021 = "user.skill_point_use";
    static constexpr std::string_view ACTION_0022 = "user.avatar_star_up";
    static constexpr std::string_view ACTION_0023 = "user.equip_up";
    static constexpr std::string_view ACTION_0024 = "user.rank_up";
    static constexpr std::string_view ACTION_0025 = "user.madman_shop_info";
    // The same string stands again as ACTION_0055. Both names therefore share one pending state
    // and one place among the dropped questions.
    static constexpr std::string_view ACTION_0026 = "user.madman_shop_buy";
    static constexpr std::string_view ACTION_0027 = "user.shop_info";
    static constexpr std::string_view ACTION_0028 = "user.shop_buy";
    static constexpr std::string_view ACTION_0029 = "user.shop_refresh";
    static constexpr std::string_view ACTION_0030 = "user.task_done";
    static constexpr std::string_view ACTION_0031 = "user.task_info";
    static constexpr std::string_view ACTION_0032 = "user.everyday_task_done";
    static constexpr std::string_view ACTION_0033 = "user.everyday_task_info";
    // The combat methods come in pairs, one with "_init" and one without. As the strings differ, a
    // pending call of one does not make ask store a question for the other.
    static constexpr std::string_view ACTION_0034 = "user.pk_combat_main_init";
    static constexpr std::string_view ACTION_0035 = "user.pk_combat_main";
    static constexpr std::string_view ACTION_0036 = "user.energy_buy";
    static constexpr std::string_view ACTION_0037 = "user.pk_combat_advanced_init";
    static constexpr std::string_view ACTION_0038 = "user.pk_combat_advanced";
    static constexpr std::string_view ACTION_0039 = "user.pk_combat_out";
    static constexpr std::string_view ACTION_0040 = "user.horcrux_add_exp";
    static constexpr std::string_view ACTION_0041 = "user.horcrux_phase_up";
    static constexpr std::string_view ACTION_0042 = "user.pk_combat_cycle_init";
    static constexpr std::string_view ACTION_0043 = "user.pk_combat_cycle";
    static constexpr std::string_view ACTION_0044 = "user.horcrux_unlock";
    static constexpr std::string_view ACTION_0045 = "user.change_name";
    static constexpr std::string_view ACTION_0046 = "user.change_border";
    static constexpr std::string_view ACTION_0047 = "user.change_portrait";
    static constexpr std::string_view ACTION_0048 = "user.get_reward_by_code";
    static constexpr std::string_view ACTION_0049 = "user.local_pay_test";
    static constexpr std::string_view ACTION_0050 = "user.get_coin";
    static constexpr std::string_view ACTION_0051 = "user.appstore_pay";
    static constexpr std::string_view ACTION_0052 = "user.default_register";
    static constexpr std::string_view ACTION_0053 = "user.consumables_add_exp";
    static constexpr std::string_view ACTION_0054 = "user.do_guide";
    // Equal to ACTION_0026, so a change to the string has to be made in both places.
    static constexpr std::string_view ACTION_0055 = "user.madman_shop_buy";
    static constexpr std::string_view ACTION_0056 = "user.gold_buy";
    static constexpr std::string_view ACTION_0057 = "user.get_pk_list";
    static constexpr std::string_view ACTION_0058 = "user.pk_combat_pvp_init";
    static constexpr std::string_view ACTION_0059 = "user.pk_combat_pvp";
    static constexpr std::string_view ACTION_0060 = "user.get_rank_list";
    static constexpr std::string_view ACTION_0061 = "user.combat_advanced_buy";
    // The same string as ACTION_0125.
    static constexpr std::string_view ACTION_0062 = "user.horcrux_level_up";
    static constexpr std::string_view ACTION_0063 = "user.combat_sweep";
    static constexpr std::string_view ACTION_0064 = "user.dragon_unlock";
    static constexpr std::string_view ACTION_0065 = "user.dragon_feed";
    static constexpr std::string_view ACTION_0066 = "user.buy_pvp_count";
    static constexpr std::string_view ACTION_0067 = "user.reset_pvp_time";
    static constexpr std::string_view ACTION_0068 = "user.get_pvp_records";
    static constexpr std::string_view ACTION_0069 = "user.get_pvp_gift";
    // Begins with "sys." among methods that begin with "user."; the prefix is part of the name and
    // has to be sent with it.
    static constexpr std::string_view ACTION_0070 = "sys.get_user_zone";
    static constexpr std::string_view ACTION_0071 = "user.pvp_change_team";
    // The same string as ACTION_0077.
    static constexpr std::string_view ACTION_0072 = "user.thief_gift";
    static constexpr std::string_view ACTION_0073 = "user.check_box_info";
    static constexpr std::string_view ACTION_0074 = "user.check_box_use";
    static constexpr std::string_view ACTION_0075 = "user.check_box_reward";
    static constexpr std::string_view ACTION_0076 = "user.check_box_refresh";
    // Repeats ACTION_0072. A question asked under either name replaces one that waits under the
    // other.
    static constexpr std::string_view ACTION_0077 = "user.thief_gift";
    static constexpr std::string_view ACTION_0079 = "user.dragon_lv_up";
    static constexpr std::string_view ACTION_0080 = "user.universe_info";
    static constexpr std::string_view ACTION_0081 = "user.universe_rank";
    static constexpr std::string_view ACTION_0082 = "user.universe_use";
    static constexpr std::string_view ACTION_0083 = "user.universe_use_one";
    static constexpr std::string_view ACTION_0084 = "user.universe_reward";
    static constexpr std::string_view ACTION_0085 = "user.combat_star_reward";
    static constexpr std::string_view ACTION_0086 = "user.gold_buy_reward";
    // Another pair with and without "_init"; the "user.hell_" methods further down are separate
    // names.
    static constexpr std::string_view ACTION_0087 = "user.pk_combat_hell_init";
    static constexpr std::string_view ACTION_0088 = "user.pk_combat_hell";
    static constexpr std::string_view ACTION_0089 = "user.chess";
    static constexpr std::string_view ACTION_0090 = "user.spend_gift";
    static constexpr std::string_view ACTION_0091 = "user.god_wash";
    static constexpr std::string_view ACTION_0092 = "user.amass_login_reward";
    static constexpr std::string_view ACTION_0093 = "user.amass_buy_cost_reward";
    static constexpr std::string_view ACTION_0094 = "user.amass_cost_info";
    static constexpr std::string_view ACTION_0095 = "user.rank_info";
    static constexpr std::string_view ACTION_0096 = "user.hell_jump";
    static constexpr std::string_view ACTION_0097 = "user.hell_reset";
    static constexpr std::string_view ACTION_0098 = "user.hell_info";
    static constexpr std::string_view ACTION_0099 = "user.hell_event_action";
    static constexpr std::string_view ACTION_0100 = "user.hell_change_event";
    static constexpr std::string_view ACTION_0101 = "user.hell_change_stage";
    // The four chat methods are distinct strings, so a question dropped for one of them does not
    // push out one for another.
    static constexpr std::string_view ACTION_0104 = "user.chat_record";
    static constexpr std::string_view ACTION_0105 = "user.chat_zone";
    static constexpr std::string_view ACTION_0106 = "user.chat_private";
    static constexpr std::string_view ACTION_0107 = "user.chat_all_zone";
    static constexpr std::string_view ACTION_0108 = "user.zfb_pay";
    // The barrage methods are split between two prefixes: these two begin with "user.", the next
    // two with "sys.".
    static constexpr std::string_view ACTION_0110 = "user.barrage_get_msg";
    static constexpr std::string_view ACTION_0111 = "user.barrage_set_msg";
    static constexpr std::string_view ACTION_0112 = "sys.barrage_login_msg";
    static constexpr std::string_view ACTION_0113 = "sys.barrage_login_msg_save";
    static constexpr std::string_view ACTION_0114 = "user.god_buy";
    static constexpr std::string_view ACTION_0115 = "user.god_up";
    static constexpr std::string_view ACTION_0116 = "user.god_recast";
    static constexpr std::string_view ACTION_0117 = "user.god_task_info";
    static constexpr std::string_view ACTION_0118 = "user.god_task_done";
    static constexpr std::string_view ACTION_0119 = "user.rank_reward";
    static constexpr std::string_view ACTION_0120 = "user.grave_hang";
    // The four wash methods share a beginning, but lookups compare the whole string, so none of
    // them stands in for another.
    static constexpr std::string_view ACTION_0121 = "user.horcrux_wash";
    static constexpr std::string_view ACTION_0122 = "user.horcrux_wash_vip";
    static constexpr std::string_view ACTION_0123 = "user.horcrux_wash_disagree";
    static constexpr std::string_view ACTION_0124 = "user.horcrux_wash_agree";
    // Repeats ACTION_0062; keep the two alike.
    static constexpr std::string_view ACTION_0125 = "user.horcrux_level_up";
    static constexpr std::string_view ACTION_0126 = "user.grave_hang_over";
    static constexpr std::string_view ACTION_0127 = "user.grave_search";
    static constexpr std::string_view ACTION_0128 = "user.grave_report";
    static constexpr std::string_view ACTION_0129 = "user.pk_combat_grave_init";
    static constexpr std::string_view ACTION_0130 = "user.pk_combat_grave";
    static constexpr std::string_view ACTION_0131 = "user.grave_info";
    static constexpr std::string_view ACTION_0132 = "user.syn_red_point";

    // Set by CommandManager. The sender keeps its command, so that replies reach it after its view has gone.
    CommandBase* command() const { return m_command.get(); }
    // Takes a share in the command. Passing null is possible: replies then still update the server
    // time and release dropped questions, but go no further.
    void setCommand(Ref<CommandBase> command);
    NetConnect* server() const { return m_server.get(); }
    // While this is null, sendMessage reports a failure for whatever is sent.
    void setServer(Ref<NetConnect> server);

    // Writes the action tag into the caller's record; the server echoes it and so routes the reply.
    void sendMessage(std::string_view method, const String& action, const Value& data);
    // For what a screen asks as it opens. The channel drops it while another screen's call of that method is
    // under way, and that one's answer goes elsewhere; so it is sent again as soon as that call has ended.
    void ask(std::string_view method, const String& action, const Value& data);
    // Ends the call first, so that a dropped question is queued before the command's handler runs,
    // then takes over the server's time and dispatches by the action tag.
    void receiveMessage(const Value& reply);
    // The call with this envelope ended for good without success.
    void failMessage(const Value& envelope);

private:
    // Both ways a call can end lead here. A question from another sender is posted to the loop
    // instead of being sent directly; one from this same sender is discarded, as the call that
    // ended has served it.
    void callEnded(const String& method);

    // Plain pointers: the sender does not own the models, so they have to outlive it.
    ModelGame* m_modelGame;
    ModelUser* m_modelUser;
    // Shared ownership. It can be null, and is tested before use.
    Ref<CommandBase> m_command;
    Ref<NetConnect> m_server;
};
