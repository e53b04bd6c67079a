#pragma once

#include "game/base/ItemBase.h"

class C_TextField;

// A weekday dungeon in the list. Its data is the dungeon's row with what CommandGrave has found out.
class ItemGrave final : public ItemBase {
public:
    ItemGrave();
    ~ItemGrave() override;

    void init() override;

    void timeBegin(); // A second has passed.

private:
    int entryLevel() const { return data()["battle"][0][1].toInt(); }
    bool isLocked() const;
    void addScene();
    void addEntry();
    void addLock(const String& reason);
    void showCoolDown();
    void showInfo() const;
    void enter();

    Ref<C_TextField> m_coolDown;
    int m_coolDownSeconds = 0;
};
