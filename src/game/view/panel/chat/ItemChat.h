#pragma once

#include "game/base/ItemBase.h"

class ChatVo;

// A message in its bubble, with the sender's head; its data is a ChatVo.
class ItemChat final : public ItemBase {
public:
    void init() override;
    double width() const override;
    double height() const override { return m_height; }

private:
    void addHead(const ChatVo& message);
    void addName(const ChatVo& message);
    void offerWhisper() const;

    double m_height = 0;
};
