#pragma once

#include "platform/value/Value.h"

// The configuration tables of the offline answer to "sys.get_config". Those of the offline mode itself come
// with the game.
struct TestConfig {
    Value wager_festival = Value::record({ { "w3", Value::list() } });
    Value warrior, system_simple, wager_cycle, task, zone_config, pay_config, client_config, avatar_fragment,
        return_msg_config, skill, avatar, advanced_combat, turn_fragment, wager_normal, equip, check_in, vip,
        consumables, ploy_system_simple, shop;
};
