#pragma once

#include "game/base/Component.h"

class EquipData;

// A treasure box of the result screen, out of which an item jumps and stays. It lies left of its own zero.
class ItemFightEndGiftSprite final : public Component {
public:
    static constexpr double kWidth = 98;

    explicit ItemFightEndGiftSprite(Ref<EquipData> item); // Null leaves it empty.
    ~ItemFightEndGiftSprite() override;

    void init() override;
    void playBoxOpenMC();
    bool isOpened() const { return !m_closed->visible(); }

private:
    void newItem();

    const Ref<EquipData> m_item;
    Ref<Node> m_closed, m_opened;
};
