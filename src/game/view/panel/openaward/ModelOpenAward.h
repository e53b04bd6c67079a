#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// Summoning: the rules of its kinds of draws, and what its screens hand each other.
class ModelOpenAward final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelOpenAward";
    static constexpr int kNormal = 0, kCycle = 1, kFestival = 2; // Types of a kind.

    Value myAward; // The whole last reply, while the summon screen is open.
    std::vector<String> reward; // Its heroes.
    String action; // Its tag. Nothing here reads it.
    String paramsType; // Its kind.
    int index = 0; // Of the kind whose button was pressed last. Nothing here reads it.
    String currentAvatar; // Hero that the full-screen reveal shows.
    bool isHas = false; // That hero came as fragments.

    // Free draws
    bool checkAllTag() const; // The building shows its red dot.
    static int usedCount(const String& id);
    static bool hasFreeDraws(const String& id); // At any time.
    static int checkIsFree(const String& id); // The flag of a single draw: 1 or 0.
    static bool isShownFree(const String& id);

    // The rows of the kinds that the player sees, in order, with "id", "type", "time", "iscan" and "isfree"
    // written into them.
    static Value listKinds();
    static Value cycleBonus(const String& id); // {item: count} of the running period, or none.
    // The parameters of a draw; none, after a prompt, when the player cannot pay.
    static Value order(const String& id, int times);
    static Value cycleOrder(const String& id); // Always single and paid.

    // The reveal credits a draw card by card. However it ends, settle() leaves the player as the server has
    // it.
    void owe(const Value& delta);
    void settle();

private:
    Value m_owed;
};
