#pragma once

#include "platform/display/Container.h"

class Image;
class ProgressBar;
class Warrior;

// A unit's hit points, energy and job, over its figure or on its bench icon.
class WarriorBar final : public Container {
public:
    explicit WarriorBar(Warrior& warrior, int width = 0); // 0: as the unit's width has it.
    ~WarriorBar() override;

    static String jobTexture(const Warrior& warrior, const String& prefix = "ui_bg_roletype_");

    void refreshHp(double fraction, bool force = false);
    void refreshMp(double fraction, bool force = false);
    void showSuper(int type); // A Warrior::MpWarn.
    void hide(double delay = 0.5);
    void dead();
    void clear();

    std::string_view typeName() const override { return "unitbar"; }

    Weak<Warrior> warrior;
    Ref<ProgressBar> hpBar, mpBar; // Made on first use.
    Ref<Node> superShow;
    Ref<Image> jobIcon;
    bool jobRight = false; // Nothing reads it.
    int widthBase;

private:
    void addJobIcon();
    void addHpBar();
    void addMpBar();
    void addBar(const Ref<ProgressBar>& bar, const Rect& place);
};
