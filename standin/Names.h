#pragma once

#include "standin/Player.h"

// Refuses a name with a word that the chat masks.
void checkName(const String& name);
