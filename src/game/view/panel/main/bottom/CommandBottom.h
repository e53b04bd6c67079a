#pragma once

#include "game/base/CommandBase.h"

// Opens the features of the bottom menu, and keeps the dots of its entries.
class CommandBottom final : public CommandBase {
public:
    using CommandBase::CommandBase;

    static bool isChatShown(); // Only over the bare city.

    void init() override;
    void viewMessage(const String& action, const Value& data) override; // "init", or a function's id.

private:
    void checkAllTags();
    void setTag(std::string_view entry, bool isShown);

    void tagChanged(const Value& data);
    void refreshButton(const Value& data);
    void refreshHeroTag(const Value& data);
    void entryTapped(const Value& data);
    void stateAsked(const Value& data);
    void fold(const Value& data);
    void panelsChanged(const Value& data);
    void levelRose(const Value& data);
};
