#pragma once

#include "game/view/panel/task/ItemQuest.h"

// A daily quest, with the way to where it is done. Its data is a row of ModelTask.
class ItemEverydayTask final : public ItemQuest {
public:
    void init() override;

private:
    bool isClaimable() const override;
    std::string_view claimEvent() const override;
    bool addGiftIcon(Container& line, const String& id) override;

    int shownAmount(const Value& amount) const;
    String goalText() const;
};
