#pragma once

#include "standin/Player.h"

// A won stage of the campaign may bring dragons; the reply then tells.
void callDragons(Player& player, const String& chapter, int stage, const Value& reply);
