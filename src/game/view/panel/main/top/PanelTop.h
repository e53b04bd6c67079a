#pragma once

#include "game/base/PanelBase.h"

class Image;
class ItemHead;
class ItemMenu;

// The upper frame of the city: who the player is, the currencies, and the icons of the daily things.
class PanelTop final : public PanelBase {
public:
    static constexpr int kBook = 18, kSign = 30, kRecharge = 31, kMail = 32, kActivities = 33; // Functions

    PanelTop();
    ~PanelTop() override;

    void init() override;
    void clear() override;

    void updateName();
    void updateLv();
    void updateHead();
    void updateVip();

    ItemMenu* getTopMenu(std::string_view id) const; // Null without such a daily icon.
    void update(); // The recharge icon's look may have changed.
    void checkMailIcon();
    void checkSignIcon();
    void checkActivityIcon();

private:
    void addPlayer();
    void addDailyIcons();
    void addBook();
    void centreName();
    void tick(int seconds);
    void headTouched(Event& event);

    Ref<ItemHead> m_head;
    Ref<Node> m_namePlate;
    Ref<C_TextField> m_level, m_name;
    Ref<Image> m_vip;
    std::vector<Ref<ItemMenu>> m_icons;
    bool m_isMealServed = false; // At the last tick.
};
