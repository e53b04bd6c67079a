#pragma once

#include "game/base/ItemBase.h"

// A row of the mailbox; its data is a mail of ModelMail.
class ItemMail final : public ItemBase {
public:
    void init() override;

private:
    void addPicture();
    void open() const;
};
