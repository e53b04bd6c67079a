#pragma once

#include "game/base/ItemBase.h"

class C_Bar;
class ItemIcon;

// A hero after a battle, with a bar of experience. Its data is {data: the hero}; after a victory in the
// campaign also {exp, up, preexp, premaxexp, addExp, isdelay, isPve}, and the bar starts where it stood
// before.
class ItemIconExp final : public ItemBase {
public:
    static double share(double exp, double need); // From 0 to 1, whatever the two are.

    ItemIconExp();
    ~ItemIconExp() override;

    void init() override;
    void layout() override;
    void clear() override;
    double width() const override;
    double height() const override;

    void isShow(bool isShown); // The text line.
    void isShowexpProgress(bool isShown);
    void ShowHpMp();
    void playUpLV(); // The gain rises, and the bar moves on.

private:
    double shareNow() const;
    double shareBefore() const;

    Ref<ItemIcon> m_portrait;
    Ref<C_Bar> m_bar;
    Ref<Node> m_text, m_levelMark;
};
