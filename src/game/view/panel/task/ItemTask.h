#pragma once

#include "game/view/panel/task/ItemQuest.h"

// The current step of a main quest. Its data is a row of ModelTask.
class ItemTask final : public ItemQuest {
public:
    void init() override;

private:
    bool isClaimable() const override;
    std::string_view claimEvent() const override;
};
