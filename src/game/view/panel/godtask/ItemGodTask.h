#pragma once

#include "game/base/ItemBase.h"

// The current step of an artifact's quest. A tap claims it.
class ItemGodTask final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override;

private:
    String getTaskInfo() const;
    void addReward();
    void createAvatarById();
    bool checkChangeGrayByAId(const String& hero) const; // The hero counts for the step.
    void claim();
};
