#pragma once

#include "game/base/ItemBase.h"

// A chapter's marker on the world map. Its data is the chapter's row with `type`, the mode, and `enable`.
class ItemBattle final : public ItemBase {
public:
    void init() override;
    void clear() override;

    double width() const override { return 80; }
    double height() const override { return 200; }

private:
    String battleId() const { return data()["battleId"].toText(); }
    String numberWord() const;
    void addLook(bool isFrontier);
    void onTouch(Event& event);
    void open() const;
    void explainLock() const;
    void updateHand(const Value&);

    Rect m_hitArea;
};
