#pragma once

#include "standin/Player.h"

// Counts a battle or sweep of the campaign. Now and then a merchant arrives with one; the reply then tells.
void callMerchants(Player& player, const Value& reply);
void keepMerchants(Player& player); // Those who never leave a player of this VIP level.
