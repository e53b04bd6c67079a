#pragma once

#include "platform/value/Value.h"

// What a battle of the current mode costs and needs. A stage is a record as ModelPVE::select holds it, a
// line-up [front ids, back ids].
namespace StageRules {

constexpr const char* kSweepTicket = "I4200";

// Entries of the system constant "combat_advanced"
enum class Elite : uint8_t { Tries = 0, ResetStep = 1, ResetBase = 2, Energy = 3, Exp = 5, Gold = 7 };
double elite(Elite entry);
int scaledIfElite(const Value& amount, Elite factor); // Cut to a whole number.

bool isOnSale(const Value& stage);
int shownEnergy(const Value& stage);
int lowestVipLevelWith(std::string_view privilege);
int countHeroes(const Value& lineUp);
int sumPower(const Value& lineUp);

// Each tells the player why not.
bool checkEnergy(const Value& stage);
bool checkTries(const Value& stage);

}
