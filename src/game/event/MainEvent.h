/*
 * Combines two things: an event object for the native stage, which fills an Event with a type, two
 * flags and a data value, and a table of string constants that serve as message names. The bus
 * takes such a name together with a separate Value, so sending through it needs no object of this
 * class. It looks a name up by its complete text, and a dispatch under a name without listeners
 * returns silently. Both ends should therefore use the constant, since a text typed by hand that
 * misses by one letter fails without an error.
 */
#pragma once

#include "platform/value/Event.h"

// An event of the native stage, between game and shell. Also the table of the names that travel over the bus:
// senders and listeners agree on the texts.
class MainEvent final : public Event {
public:
    // Only the type is required: MainEvent(SHOW_WEB) neither bubbles nor can be cancelled, and its
    // data is a default Value. The constructor is explicit, so a bare name handed to a function
    // that expects an event does not silently become one. The data is taken by value and moved on
    // to the base, so the parameter must not be read in the body.
    explicit MainEvent(std::string_view type, bool bubbles = false, bool cancelable = false, Value data = {})
        : Event(type, std::move(data))
    {
        // The flags are fields of the base class, and a derived constructor cannot name inherited
        // fields in its initializer list, so they are assigned here, once Event has been built.
        // The this-> tells the field from the parameter; without it the parameter would be
        // assigned to itself.
        this->bubbles = bubbles;
        this->cancelable = cancelable;
    }

    // Game flow, account and zone
    static constexpr std::string_view ENTER_GAME = "enter_game";
    // Static constexpr members are implicitly inline, so many sources can include the header and
    // no definition is needed elsewhere. The view points at a string literal, which lives as long
    // as the program, so it may be stored without copying the text.
    static constexpr std::string_view EXIT_GAME = "exit_game";
    static constexpr std::string_view CHANGE_SERVICE = "change_service";
    static constexpr std::string_view CHANGE_NAME = "change_name";
    // Independent of change_name: a listener that must hear both registers twice, once under each
    // name.
    static constexpr std::string_view CREATE_NAME = "create_name";

    // Tutorial
    static constexpr std::string_view START_GUIDE = "start_guide";
    static constexpr std::string_view CLOSE_GUIDE = "close_guide";
    static constexpr std::string_view SAVE_GUIDE = "save_guide";

    // Screens opened from anywhere
    static constexpr std::string_view SHOW_AVATAR = "show_avatar";
    static constexpr std::string_view SHOW_WEB = "show_web";
    // Begins with the whole text of show_web, yet a listener of show_web does not hear it, because
    // the bus does not match by beginnings. A dispatch of show_web_close reaches just the
    // listeners registered for show_web_close.
    static constexpr std::string_view SHOW_WEB_CLOSE = "show_web_close";
    static constexpr std::string_view SHOW_BOTTOMMENU = "show_bottommenu";
    static constexpr std::string_view SHOW_SHOPINFO = "show_shopinfo";
    static constexpr std::string_view SHOW_SHOP = "show_shop";
    static constexpr std::string_view SHOW_READ = "show_read";
    static constexpr std::string_view SHOW_TEAMINFO = "show_teaminfo";
    static constexpr std::string_view SHOW_EMBATTLE = "show_embattle";
    static constexpr std::string_view SHOW_REWARD = "show_reward";
    // Here the closing word comes first, while SHOW_WEB_CLOSE has it last. No rule derives a
    // closing name from an opening one, so look the constant up instead of building the text at
    // run time.
    static constexpr std::string_view CLOSE_REWARD = "close_reward";
    static constexpr std::string_view SHOW_REWARD_COMPLETE = "show_reward_complete";
    static constexpr std::string_view SHOW_GIFTS = "show_gifts";

    // Jumps to a purchase or hero screen
    static constexpr std::string_view BREAK_ROLEINFO = "break_roleinfo";
    static constexpr std::string_view BREAK_PVE = "break_pve";
    static constexpr std::string_view BREAK_GOLD = "break_gold";
    static constexpr std::string_view BREAK_PAY = "break_pay";
    static constexpr std::string_view BREAK_ENERGY = "break_energy";

    // Refreshes
    static constexpr std::string_view UPDATE_HEAD = "update_head";
    // The text says data, not bag. In a trace or a search for the raw text this channel appears as
    // update_data, and a sender that writes update_bag by hand does not reach those who registered
    // through this constant.
    static constexpr std::string_view UPDATE_BAG = "update_data";
    static constexpr std::string_view UPDATE_ROLE = "update_role";
    static constexpr std::string_view UPDATE_WAIT = "update_wait";
    static constexpr std::string_view UPDATE_LVUP = "update_lvup";
    static constexpr std::string_view UPDATE_LVUP_CLOSE = "update_lvup_close";
    static constexpr std::string_view UPDATE_TAG = "update_tag";
    static constexpr std::string_view UPDATE_BUILD = "update_build";
    // Not a narrower form of update_tag: raising update_tag does not call the listeners registered
    // here, so a change that concerns both needs two dispatches.
    static constexpr std::string_view UPDATE_CENTER_TAG = "update_center_tag";
    static constexpr std::string_view UPDATE_USER_GOLD = "update_user_gold";
    static constexpr std::string_view UPDATE_BOTTOM_EX = "update_bottom_ex";
    // Differs from UPDATE_BOTTOM_EX in the last two letters alone. Both compile equally well, so
    // check which one is meant when copying a registration.
    static constexpr std::string_view UPDATE_BOTTOM_BA = "update_bottom_ba";
    static constexpr std::string_view UPDATE_BOTTOM_CLICK = "update_bottom_click";
    static constexpr std::string_view UPDATE_BOTTOM_CLOSE = "update_bottom_close";
    static constexpr std::string_view UPDATE_MENU_TAG = "update_menu_tag";
    // The constant reads VIEW and the text viwe. Code that uses the constant at both ends is
    // indifferent to the spelling, but a place that holds the literal is not, so search for the
    // literal before changing the text.
    static constexpr std::string_view UPDATE_VIEW_OPENCLOSE = "update_viwe_openclose";
    static constexpr std::string_view UPDATE_INIT_MENU = "update_init_menu";
    // Written out as levelup, whereas UPDATE_LVUP shortens it; to the bus the two are unrelated
    // keys.
    static constexpr std::string_view UPDATE_VIPLEVELUP = "update_viplevelup";
    static constexpr std::string_view UPDATE_INITHOME = "update_inithome";

    // Battle start and end, formation
    static constexpr std::string_view START_FIGHT = "start_fight";
    // The bus does not link this name to start_fight: neither triggers the other, and the order in
    // which the two are raised is up to the senders.
    static constexpr std::string_view START_FIGHT_SERVER = "start_fight_server";
    static constexpr std::string_view CLOSE_FIGHT = "close_fight";
    static constexpr std::string_view SAVE_TEAM = "save_team";

    // Campaign and arena
    static constexpr std::string_view PVE_CHANGEBATTLE = "pve_changebattle";
    // Mind the middle of the word: this is changeembattle, while the name above is changebattle.
    // This name and the next differ only in their ending, but the ending is part of the key, so
    // one registration does not cover both.
    static constexpr std::string_view PVE_CHANGEEMBATTLE_TOTEAM = "pve_changeembattle_toteam";
    static constexpr std::string_view PVE_CHANGEEMBATTLE_TOAVATAR = "pve_changeembattle_toavatar";
    static constexpr std::string_view PVE_COMBAT_ADVANCED_BUY = "pve_combat_advanced_buy";
    // Raising the buy does not raise this one by itself. Dispatches may nest, so a listener of the
    // buy can raise the update, and the update's listeners then run before the buy's remaining
    // listeners get their turn.
    static constexpr std::string_view PVE_COMBAT_ADVANCED_UPDATE = "pve_combat_advanced_update";
    static constexpr std::string_view PVE_COMBAT_SWEEP = "pve_combat_sweep";
    static constexpr std::string_view PVE_CYCLE_CDTIMEOVER = "pve_cycle_cdtimeover";
    static constexpr std::string_view PVE_CYCLE_CHOOSE = "pve_cycle_choose";
    static constexpr std::string_view PVE_POS_CHANGE = "pve_pos_change";
    static constexpr std::string_view PVE_SCROLL_CHANGE_COMBAT = "pve_scroll_change_combat";
    static constexpr std::string_view PVE_SCROLL_COMBATINFO_SPR = "pve_scroll_combatinfo_spr";
    static constexpr std::string_view PVE_GET_GIFT = "pve_get_gift";
    static constexpr std::string_view PVE_GET_GIFT_STATUS = "pve_get_gift_status";
    // Distinct from show_avatar and openaward_showavatar. The prefix keeps the listeners apart, so
    // a message raised here does not reach those who registered for the general name.
    static constexpr std::string_view PVE_SHOW_AVATAR = "pve_show_avatar";
    static constexpr std::string_view PVP_UPDATE_LIST = "pvp_update_list";
    static constexpr std::string_view PVP_RESET_TIME = "pvp_reset_time";
    static constexpr std::string_view PVP_BUY_COUNT = "pvp_buy_count";

    // City menus and checks
    static constexpr std::string_view MENU_CLICK = "menu_click";
    static constexpr std::string_view TOP_MENU_CLICK = "top_menu_click";
    // Asking over the bus brings no answer back: listeners return void and get the data by const
    // reference. The result of a check has to travel in another message or be read from state that
    // both sides share.
    static constexpr std::string_view CHECK_SHOP_ISOPEN = "check_shop_isopen";
    static constexpr std::string_view CHECK_GET_MSG = "check_get_msg";
    static constexpr std::string_view MASK_TOPICON = "mask_topicon";
    static constexpr std::string_view GET_THIEF = "get_thief";

    // Shops, merchants and gold exchange
    static constexpr std::string_view SHOP_BUY = "shop_buy";
    // Has to be raised on its own. That the dispatch of shop_buy has returned means just that its
    // listeners have returned, and the bus adds no completion message.
    static constexpr std::string_view SHOP_BUY_COMPLETE = "shop_buy_complete";
    static constexpr std::string_view SELL_ITEM = "sell_item";
    // Separate from BAG_SELLITEM_COMPLETE, which has a text of its own. Raising one leaves the
    // listeners of the other idle.
    static constexpr std::string_view SELL_ITEM_COMPLETE = "sell_item_complete";
    // Travels as mysteryshop_buy, while the next two texts start with refleshshop. That word is
    // therefore no common prefix to filter by: a trace narrowed to it would miss this message.
    static constexpr std::string_view REFLESHSHOP_BUY = "mysteryshop_buy";
    static constexpr std::string_view REFLESHSHOP_NO_BUY = "refleshshop_no_buy";
    static constexpr std::string_view REFLESHSHOP_SPEAK = "refleshshop_speak";
    static constexpr std::string_view BUSINESSMENSHOP_BUY = "businessmenshop_buy";
    // The stem is madmangod here and madmanshop in the next two, so a search for either finds just
    // part of the three.
    static constexpr std::string_view MADMANGOD_CLICK = "madmangod_click";
    static constexpr std::string_view MADMANSHOP_ITEM_CLICK = "madmanshop_item_click";
    static constexpr std::string_view MADMANSHOP_SHOWINFO = "madmanshop_showinfo";
    static constexpr std::string_view GOLDBUY_SHOWINFO = "goldbuy_showinfo";
    static constexpr std::string_view GOLDBUY_BUY = "goldbuy_buy";

    // Payment
    static constexpr std::string_view PAY = "pay";
    // The text is longer than the constant suggests: pay_updatevip. PAY_UPDATE_ITEM is not an
    // extension of it, since that text has an underscore after update.
    static constexpr std::string_view PAY_UPDATE = "pay_updatevip";
    static constexpr std::string_view PAY_UPDATE_ITEM = "pay_update_item";
    static constexpr std::string_view PAY_SHOW_INFO = "pay_show_info";
    static constexpr std::string_view PAY_GETCOIN = "pay_getcoin";

    // Mail
    static constexpr std::string_view MAIL_MSG_GIFT = "get_msg_gift";
    // From here to the end of the group the texts begin with mail_, but the name above travels as
    // get_msg_gift. The prefix of a constant cannot be taken for the prefix of its text.
    static constexpr std::string_view MAIL_SHOW_AWARD = "mail_show_award";
    static constexpr std::string_view MAIL_SHOW_MSG = "mail_show_msg";
    static constexpr std::string_view MAIL_READ_MSG = "mail_read_msg";
    static constexpr std::string_view MAIL_AWARD_INFO = "mail_award_info";

    // Check-in
    static constexpr std::string_view SIGN_CHECK_IN = "sign_check_in";
    // The table fixes names, not the shape of the data that goes with them. The data is one
    // loosely typed Value, so the compiler stays silent when a sender changes its layout; change
    // the sender and its listeners together.
    static constexpr std::string_view SIGN_CURRENT_GIFTDATA = "sign_current_giftdata";
    static constexpr std::string_view SIGN_ICON = "sign_icon";

    // Summoning
    static constexpr std::string_view OPENAWARD_AGAIN = "openaward_again";
    static constexpr std::string_view OPENAWARD_SURE = "openaward_sure";
    static constexpr std::string_view OPENAWARD_SHOWAVATAR = "openaward_showavatar";
    // One and ten are told apart by name. A handler registered under both names cannot tell which
    // was raised, because the bus hands over the data and not the name; use two handlers or put
    // the difference into the data.
    static constexpr std::string_view OPENAWARD_ONE = "openaward_one";
    static constexpr std::string_view OPENAWARD_TEN = "openaward_ten";
    // This text and the next have two underscores after openaward, unlike openaward_showavatar.
    // The second one is part of the key: openaward_showavatar_goon would be a different name.
    static constexpr std::string_view OPENAWARD_SHOW_AVATAR_GOON = "openaward__showavatar_goon";
    static constexpr std::string_view OPENAWARD_SHOW_AVATAR_SMALL = "openaward__showavatar_small";
    static constexpr std::string_view OPENAWARD_UPDATE_DATA = "openaward_update_data";
    static constexpr std::string_view OPENAWARD_UPDATE_COUNT = "openaward_update_count";
    static constexpr std::string_view OPENAWARD_AGAIN_INITUI = "openaward_again_initui";

    // Bag
    static constexpr std::string_view BAG_CLICKITEM = "bag_clickitem";
    static constexpr std::string_view BAG_SELLITEM_COMPLETE = "bag_sellitem_complete";
    static constexpr std::string_view BAG_COMPOSITIONITEM = "bag_compositionitem";
    static constexpr std::string_view BAG_COMPOSITIONITEM_COMPLETE = "bag_compositionitem_complete";
    static constexpr std::string_view BAG_USEITEM = "bag_useitem";
    static constexpr std::string_view BAG_USEITEM_COMPLETE = "bag_useitem_complete";
    static constexpr std::string_view BAG_SHOW_BAGINFO = "bag_show_baginfo";
    static constexpr std::string_view BAG_USEITEM_SELF = "bag_useitem_self";
    // The capital E belongs to the text. Besides this one, hell_afOption_select is the other text
    // in the table with a capital, so lowering names before a lookup would lose these two.
    static constexpr std::string_view BAG_USEEXP = "bag_useExp";
    static constexpr std::string_view BAG_USEITEM_SELF_UPDATE = "bag_useitem_self_update";
    static constexpr std::string_view BAG_ROLELIST_EXP = "bag_rolelist_exp";
    static constexpr std::string_view BAG_CLOSE_BAGINFO = "bag_close_baginfo";

    // Heroes and equipment
    static constexpr std::string_view ROLE_UPDAEINFO = "role_updateinfo";
    // The text has a T that the constant lacks: role_updatelist. ROLE_UPDAEINFO is formed the same
    // way. When a constant is renamed the compiler finds the places that use it, but a changed
    // text is checked by nobody.
    static constexpr std::string_view ROLE_UPDAELIST = "role_updatelist";
    static constexpr std::string_view ROLE_UPDATESKIN = "role_updateskin";
    static constexpr std::string_view ROLE_SKILLINFO = "role_skillinfo";
    static constexpr std::string_view ROLE_SKILLINFO_COMPLETE = "role_skillinfo_complete";
    static constexpr std::string_view ROLE_SKILLUSE = "role_skilluse";
    static constexpr std::string_view ROLE_SKILLBUY = "role_skillbuy";
    static constexpr std::string_view ROLE_UNLOCKAVATAR = "role_unlockavatar";
    static constexpr std::string_view ROLE_SKILLCLICK = "role_skillclick";
    static constexpr std::string_view ROLE_EFFECT_ATT = "role_effect_att";
    static constexpr std::string_view ROLE_RANKUP = "role_rankup";
    static constexpr std::string_view ROLE_RANKUPEFFECT_COMPLETE = "role_rankupeffect_complete";
    static constexpr std::string_view ROLE_DRESSUNLOCK = "role_dressunlock";
    static constexpr std::string_view ROLE_UPDATE_GODTAG = "role_update_godtag";
    static constexpr std::string_view ROLE_EXP_USE = "role_exp_use";
    // EXPUSE is one word here, while role_exp_use splits it. The completion name therefore cannot
    // be made by appending _complete to the text of ROLE_EXP_USE.
    static constexpr std::string_view ROLE_EXPUSE_COMPLETE = "role_expuse_complete";
    static constexpr std::string_view ROLE_EXPUSE_ONMYSELF = "role_expuse_onmyself";
    // The text ends in leavelup, while ROLE_UPDATELEVELUP ends in levelup, so a search for levelup
    // among the raw texts passes over this one.
    static constexpr std::string_view ROLE_EXPUSE_LEVELUP = "role_expuse_leavelup";
    static constexpr std::string_view ROLE_UPDATEEQUIP = "role_updateequip";
    static constexpr std::string_view ROLE_UPDATEDETAIL = "role_updatedetail";
    static constexpr std::string_view ROLE_UPDATESKILL = "role_updateskill";
    static constexpr std::string_view ROLE_UPDATELEVELUP = "role_updatelevelup";
    static constexpr std::string_view ROLE_EQUIPUPALL = "role_equipupall";
    // Not raised along with role_equipupall. A listener that must act on both registers for both.
    static constexpr std::string_view ROLE_EQUIPUP = "role_equipup";
    static constexpr std::string_view ROLE_STARUP_ENTER = "role_starup_enter";
    static constexpr std::string_view ROLE_RANKUP_ENTER = "role_rankup_enter";
    static constexpr std::string_view EQUIP_UPDATE = "equip_update";
    // Constant and text share little beyond the first word: on the bus this is equip_show_from.
    // Someone who starts from a traced text has to come to this table to find the constant.
    static constexpr std::string_view EQUIP_DETAIL_SHOW = "equip_show_from";

    // Quests
    static constexpr std::string_view TASK_DONE = "task_done";
    // Spelled evenydaytask in the text, with an n, unlike the everydaytask texts that follow.
    static constexpr std::string_view EVERYDAYTASK_GET = "evenydaytask_get";
    static constexpr std::string_view EVERYDAYTASK_TOSKILL = "everydaytask_toskill";
    // The text ends in adcanced, whereas pve_combat_advanced_buy has advanced. The more familiar
    // spelling typed by hand would compile and then name a channel other than this one.
    static constexpr std::string_view EVERYDAYTASK_TO_COMBAT_ADVANCED = "everydaytask_to_combat_adcanced";
    static constexpr std::string_view EVERYDAYTASK_TO_PVE_NORMAL = "everydaytask_to_pve_normal";
    // The constant says EVERYDAYTASK but the text says everytask, the stem it shares with
    // EVERYTASK_UPDATE. Grouping by constant and grouping by text thus give different sets.
    static constexpr std::string_view EVERYDAYTASK_CHECK_TAG = "everytask_check_tag";
    static constexpr std::string_view EVERYTASK_UPDATE = "everytask_update";

    // Settings
    static constexpr std::string_view SETTING_ITEMBORDER_CLICK = "setting_itemborder_click";
    static constexpr std::string_view SETTING_ITEMHEAD_CLICK = "setting_itemhead_click";

    // Dragons
    static constexpr std::string_view DRAGON_ACTION_COMPLETE = "dragon_action_complete";
    static constexpr std::string_view DRAGON_SHOW_INFO = "dragon_show_info";
    static constexpr std::string_view DRAGON_CLOSE_INFO = "dragon_close_info";
    static constexpr std::string_view DRAGON_UPDATE_INFO = "dragon_update_info";
    static constexpr std::string_view DRAGON_OPEN = "dragon_open";
    static constexpr std::string_view DRAGON_FEED = "dragon_feed";
    static constexpr std::string_view DRAGON_LV_UP = "dragon_lv_up";
    static constexpr std::string_view DRAGON_REFRESH_SKILLITEM = "dragon_refresh_skillitem";
    // Level and experience have their own names beside dragon_update_info. A listener of that one
    // hears neither, so a sender that changed several things raises several messages.
    static constexpr std::string_view DRAGON_UPDATE_LV = "dragon_update_lv";
    static constexpr std::string_view DRAGON_UPDATE_EXP = "dragon_update_exp";
    // LVUP is one word here and two in DRAGON_LV_UP, so the texts dragon_lvup_mc and dragon_lv_up
    // already part after dragon_lv.
    static constexpr std::string_view DRAGON_LVUP_MC = "dragon_lvup_mc";
    static constexpr std::string_view DRAGON_CHANGE_TABBAR = "dragon_change_tabbar";

    // Relics
    static constexpr std::string_view HORCRUX_TURN_PAGE_EVENT = "horcrux_turn_page_event";
    static constexpr std::string_view HORCRUX_LEVEL_UP = "horcrux_level_up";
    static constexpr std::string_view HORCRUX_WASH_CHANGE = "horcrux_wash_change";

    // Artifacts
    static constexpr std::string_view ARTIFACT_CLICKINFO = "artifact_clickinfo";
    static constexpr std::string_view ARTIFACT_CHECK_ALL = "artifact_check_all";
    // The constant has UPTATE where the text has update. A search for UPDATE_INFO misses the
    // constant, while one for artifact_update_info finds the line.
    static constexpr std::string_view ARTIFACT_UPTATE_INFO = "artifact_update_info";
    static constexpr std::string_view ARTIFACT_BUY = "artifact_buy";
    // The texts from here to the end of the group begin with god_, save that of GOD_GET_NEW_INFO.
    static constexpr std::string_view GOD_WASH = "god_wash";
    static constexpr std::string_view GOD_WASH_UPDATE_BTN = "god_wash_update_btn";
    static constexpr std::string_view GOD_IS_TOUCH = "god_is_touch";
    static constexpr std::string_view GOD_UPDATE = "god_update";
    static constexpr std::string_view GOD_STAR_UPDATE = "god_star_update";
    static constexpr std::string_view GOD_RECAST_UPDATE = "god_recast_update";
    static constexpr std::string_view GOD_GET_UPDATE_AFTER_SERVER = "god_get_update_after_server";
    // Differs from GOD_STAR_UPDATE by its ending. Nothing in the bus makes one follow the other;
    // listeners of both are reached by raising both.
    static constexpr std::string_view GOD_STAR_UPDATE_AFTER_SERVER = "god_star_update_after_server";
    static constexpr std::string_view GOD_RECAST_UPDATE_AFTER_SERVER = "god_recast_update_after_server";
    static constexpr std::string_view GOD_CHANGE_TABBAR = "god_change_tabbar";
    // UPDATA stands in the constant and in the text alike, so here the two agree letter by letter.
    static constexpr std::string_view GOD_UPDATA_TABBAR_STATUS = "god_updata_tabbar_status";
    static constexpr std::string_view GOD_BUY = "god_buy";
    static constexpr std::string_view GOD_UP = "god_up";
    static constexpr std::string_view GOD_CAST = "god_cast";
    static constexpr std::string_view GOD_GETAWARD = "god_getaward";
    static constexpr std::string_view GOD_GETAWARD_UPDATE_AFTER_SERVER = "god_getaward_update_after_server";
    static constexpr std::string_view GOD_BAG_SHOWTAG = "god_bag_showtag";
    static constexpr std::string_view GOD_UPDATE_STONE = "god_update_stone";
    static constexpr std::string_view GOD_TASK_SHOWTAG = "god_task_showtag";
    static constexpr std::string_view GOD_UPSTAR = "god_upstar";
    // The text has no god_ in front. So general a text is easily chosen again for something else,
    // and two constants with equal texts would share one list of listeners, each waking the
    // other's.
    static constexpr std::string_view GOD_GET_NEW_INFO = "get_new_info";

    // Hell tower
    static constexpr std::string_view HELL_GO_LEFTUP = "hell_go_leftup";
    // The text ends in rihgtup. Of the four directions this is the one whose text cannot be
    // composed from hell_go_ and the direction, so pick among the four constants instead of
    // building the string.
    static constexpr std::string_view HELL_GO_RIGHTUP = "hell_go_rihgtup";
    static constexpr std::string_view HELL_GO_RIGHTDOWN = "hell_go_rightdown";
    static constexpr std::string_view HELL_GO_LEFTDOWN = "hell_go_leftdown";
    static constexpr std::string_view HELL_OPTION_SELECT = "hell_option_select";
    // AF comes after OPTION in the constant and before it in the text, joined to a capital O.
    static constexpr std::string_view HELL_OPTION_AF_SELECT = "hell_afOption_select";
    static constexpr std::string_view HELL_BATTLE_COMPLETE = "hell_battle_complete";
    static constexpr std::string_view HELL_CLEAN_COST = "hell_clean_cost";
    static constexpr std::string_view HELL_CLEAN_GO = "hell_clean_go";
    static constexpr std::string_view HELL_PASS = "hell_pass";

    // Tomb mining
    static constexpr std::string_view GRAVEORE_UPDATE_MAINFIND = "graveore_update_mainfind";
    static constexpr std::string_view GRAVEORE_UPDATE_MAINROBBERY = "graveore_update_mainrobbery";
    // The event_ prefix is not tied to one feature: names of this group carry it, and so do those
    // of the native stage at the end of the table.
    static constexpr std::string_view EVENT_HANG_OVER = "event_hang_over";
    static constexpr std::string_view EVENT_FINDING_TO_FINDEND = "event_finding_to_findend";
    static constexpr std::string_view GRAVE_GET_BATTLEINFO = "grave_get_battleinfo";
    static constexpr std::string_view GRAVE_GET_BATTLEINFO_OVER = "grave_get_battleinfo_over";
    static constexpr std::string_view GRAVEORE_SEARCH = "graveore_search";
    static constexpr std::string_view GRAVEORE_FINDED_UPDATE = "graveore_finded_update";
    static constexpr std::string_view GRAVEORE_STOPFINDINGMC = "graveore_stopfindingmc";
    static constexpr std::string_view EVENT_GRAVE_INFO = "event_grave_info";

    // Chat, lists and player comments
    static constexpr std::string_view CHAT_SEND_PRIVATE = "chat_send_private";
    // The text names no feature, and the bus does not tell a listener who raised a message. A
    // listener that cares whose list changed has to learn it from the data.
    static constexpr std::string_view LIST_HAS_UPDATE = "list_has_update";
    static constexpr std::string_view BARRAGE_END_EVENT = "barrage_end_event";

    // Zone list
    static constexpr std::string_view SERVICE_CHANGE_ZONES = "service_change_zones";
    static constexpr std::string_view SERVICE_UPDATE_ZONES = "service_update_zones";
    static constexpr std::string_view SERVICE_GETMYSERVICE = "service_getmyservice";
    static constexpr std::string_view SERVICE_MYUPDATE = "service_myupdate";
    static constexpr std::string_view SERVICE_SHOWMY = "service_showmy";

    // Three-card draw and activities
    static constexpr std::string_view BINGO_SHOWREWARD = "bingo_showrewar";
    static constexpr std::string_view BINGO_RESET = "bingo_reset";
    // The texts bingo_reset, bingo_reset_one and bingo_reset_oneui each begin with the one before,
    // but the widest does not include the others: each has its own listeners and needs its own
    // dispatch.
    static constexpr std::string_view BINGO_RESET_ONE = "bingo_reset_one";
    static constexpr std::string_view BINGO_RESET_ONEUI = "bingo_reset_oneui";
    static constexpr std::string_view BINGO_UPDATE_TOPREWARD = "bingo_update_topreward";
    static constexpr std::string_view BINGO_UPDATE_EFFECT = "bingo_update_effect";
    static constexpr std::string_view BINGO_UPDATE_BTN = "bingo_update_btn";
    static constexpr std::string_view CHESS_TOPLAY = "chess_toplay";
    static constexpr std::string_view ACTIVITY_CHANGE = "activity_change";
    static constexpr std::string_view ACTIVITY_UPDATE_TAG = "activity_update_tag";

    // Forge, hunter, skin and turn names; nothing raises or hears them
    static constexpr std::string_view FORGE_SHOW_INFO = "forge_show_info";
    static constexpr std::string_view FORGE_LV_UP = "forge_lv_up";
    static constexpr std::string_view FORGE_STAR_UP = "forge_star_up";
    static constexpr std::string_view FORGE_UPDATE_RANK = "forge_update_rank";
    static constexpr std::string_view FORGE_UPDATE_LVUP = "forge_update_lvup";
    static constexpr std::string_view FORGE_UPDATE_EXP = "forge_update_exp";
    static constexpr std::string_view FORGE_UNLOCK = "forge_unlock";
    static constexpr std::string_view FORGE_SHOW_LVUP = "forge_show_lvup";
    static constexpr std::string_view FORGE_SHOW_RANKUP = "forge_show_rankup";
    static constexpr std::string_view FORGE_TOLEFT = "forge_toleft";
    static constexpr std::string_view FORGE_UPDATE_LV = "forge_update_lv";
    static constexpr std::string_view FORGE_SHOW_ADDATTRS = "forge_show_addattrs";
    static constexpr std::string_view FORGE_GHOOST = "forge_ghoost";
    static constexpr std::string_view HUNTER_EXTRACT = "hunter_extract";
    static constexpr std::string_view HUNTER_REFRESH = "hunter_refresh";
    static constexpr std::string_view HUNTER_SHOWEFF_EGG = "hunter_showeff_egg";
    static constexpr std::string_view HUNTER_EFF_NOCLICK = "hunter_eff_noclick";
    static constexpr std::string_view HUNTER_UPDATE_COUNT = "hunter_update_count";
    static constexpr std::string_view HUNTER_UPDATE_MAIN_COUNT = "hunter_update_main_count";
    static constexpr std::string_view HUNTER_UPDATE_UI = "hunter_update_ui";
    static constexpr std::string_view HUNTER_STOP_EFF = "hunter_stop_eff";
    static constexpr std::string_view SKIN_UPDATE = "skin_update";
    static constexpr std::string_view TURN_CHANGE = "turn_change";
    static constexpr std::string_view TURN_UPDATEINFO = "turn_updateinfo";

    // Native stage, shell and game
    static constexpr std::string_view EVENT_STAGE_UPDATE_JSON_ASSETS = "event_stage_update_json_assets";
    static constexpr std::string_view EVENT_CHECK_UPDATE_SERVER_CFG = "event_check_update_server_cfg";
    static constexpr std::string_view EVENT_SHOW_UPDATE = "event_show_update";
    static constexpr std::string_view EVENT_SHOW_UPDATE_APP_DOWNLOAD = "event_show_update_app_download";
    // The bus keeps no past messages. A listener that registers after some of these were raised
    // gets just the later ones, so it must read its starting state elsewhere.
    static constexpr std::string_view EVENT_SHOW_UPDATE_PROGRESS = "event_show_update_progress";
    static constexpr std::string_view EVENT_NET_ERROR = "event_net_error";
};
