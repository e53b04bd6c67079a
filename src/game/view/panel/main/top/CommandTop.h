#pragma once

#include "game/base/CommandBase.h"

// Keeps the top bar current, and opens what its icons stand for.
class CommandTop final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;

private:
    void nameChanged(const Value& data);
    void playerChanged(const Value& data);
    void iconTapped(const Value& data);
    void tagChanged(const Value& data);
    void paid(const Value& data);
    void refreshTags(const Value& data);
};
