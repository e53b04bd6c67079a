#pragma once

#include "game/base/ItemBase.h"
#include "game/utils/HoldRepeat.h"
#include "game/view/panel/roleinfo/RoleParts.h"

class C_Bar;
class C_TextField;
class Touch;

// The cell of a hero. Its data is an AvatarData, whose tag tells what it shows and what a tap does: "self"
// opens the hero, "lock" recruits it or says where its fragments are found, and "bag_use_exp" feeds it the
// bag's selected item, again and again while it is held.
class ItemRoleList final : public ItemBase {
public:
    ItemRoleList();
    ~ItemRoleList() override;

    void init() override;
    void clear() override;
    double width() const override;
    double height() const override;

private:
    bool isPicker() const;
    int fragmentsHeld() const;
    bool isRecruitable() const;

    void addPower();
    void addFragments();
    Ref<C_Bar> addBar(const String& back, const String& fill, double share);
    Ref<Container> addOverlay(int message);
    void maxFramentMask();
    void maxLvUpdate();
    void lvUpUpdate();
    void updateViewState();

    void this_Touch(Event& event);
    void tapped();
    void offerRecruiting();
    void showSources();

    void pickerTouched(const Touch& touch, bool isInside);
    void fastUseExp();
    void useExp();
    void faseExpEnd();
    void BAG_USEITEM_SELF_UPDATE(const Value& data);

    Ref<AvatarData> m_hero;
    int m_level = 0; // As last shown.
    double m_share = 0; // Where the experience bar is heading.
    Ref<ItemIcon> m_portrait;
    Ref<C_Bar> m_bar;
    Ref<Container> m_overlay;
    Ref<C_TextField> m_counter; // During a hold.
    int m_heldUses = 0;
    bool m_isPressed = false;
    HoldRepeat m_hold;
    BusListeners m_listeners;
};
