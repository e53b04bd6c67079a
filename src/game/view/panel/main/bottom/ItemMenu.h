#pragma once

#include "game/base/ItemBase.h"

class C_Button;

// An icon of the menus, with its red dot. Its data is a record {id, type, index, tag}: the function, one of
// the kinds below, the number of its picture, and whether the dot shows. Its name is "menu_" and the id.
class ItemMenu final : public ItemBase {
public:
    static constexpr int MENU_BOTTOM = 0, MENU_SIDE = 1, MENU_SIGN = 2, MENU_GOD = 3, MENU_BOOK = 4,
                         MENU_BOOKDOWN = 5;

    ItemMenu();
    ItemMenu(int type, const Value& id, int index = 0); // Built, without a dot.
    ~ItemMenu() override;

    void init() override;
    void clear() override;

    String id() const { return data()["id"].toText(); }
    bool tag() const { return m_isTagged; }
    void setTag(bool isShown);

    double width() const override; // Of the picture.
    double height() const override;

private:
    int type() const { return data()["type"].toInt(); }
    String picture() const;
    Ref<Node> addGlow(const char* effect, int place);
    void refresh();
    void tapped(Event& event);

    Ref<C_Button> m_button;
    Ref<Node> m_glowBehind, m_glowBefore;
    bool m_isTagged = false;
    bool m_offersFirstPay = false;
};
