#pragma once

#include "game/base/ItemBase.h"

// A stage's icon in the strip, with its stars. Its data is the stage's record.
class ItemCombatSelect final : public ItemBase {
public:
    static constexpr double kSize = 103;

    void init() override;

    double width() const override { return kSize; }
    double height() const override { return kSize; }
    void setTouchable(bool) override { } // A locked stage tells why.

    String id() const { return data()["id"].toText(); }
    bool isCelebrating() const { return m_isCelebrating; } // Its new stars are still appearing.

private:
    void addPicture();
    Ref<Node> addStar(int position, bool isEarned);
    void star_anmition(int stars);
    void endCelebration();
    void onTouch(Event& event);

    bool m_isOpen = false;
    bool m_isCelebrating = false;
};
