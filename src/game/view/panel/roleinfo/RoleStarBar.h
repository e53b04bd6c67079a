#pragma once

#include "game/base/Component.h"

class AvatarData;
class C_Bar;
class C_Star;

// A hero's stars, and under them the bar of the fragments for the next one.
class RoleStarBar final : public Component {
public:
    explicit RoleStarBar(Callback<void()> onTap);
    ~RoleStarBar() override;

    void init() override;
    void show(const AvatarData& hero);
    void lightUp(const AvatarData& hero); // Its newest star.

private:
    void showStars(const AvatarData& hero);
    void addCount(const String& fragment, int held, int need);

    const Callback<void()> m_onTap;
    Ref<C_Star> m_stars;
    Ref<C_Bar> m_bar;
    Ref<Container> m_label; // What stands on the bar.
};
