#pragma once

#include "game/base/ItemBase.h"

class C_Button;
class Image;

// A product of the recharge screen. Its data is a record of ModelGame::getPay.
class ItemPay final : public ItemBase {
public:
    ItemPay();
    ~ItemPay() override;

    void init() override;
    void clear() override;
    double width() const override;
    double height() const override;

private:
    bool isMonthCard() const;
    String description() const;
    void addTexts();
    void showHighlight();
    void highlighted(const Value& choice);
    void highlight();
    void buyPressed();

    Ref<Image> m_plate;
    Ref<C_Button> m_buy;
};
