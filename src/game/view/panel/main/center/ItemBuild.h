#pragma once

#include "game/base/ItemBase.h"

class Image;
class ItemAvatar;
class ItemBuildData;

// What the player taps in the city to reach a feature: a figure or an effect under a title. Its data holds an
// ItemBuildData; its origin is its foot.
class ItemBuild final : public ItemBase {
public:
    static constexpr int kGate = 1;

    ItemBuild();
    ~ItemBuild() override;

    void init() override;
    void clear() override;

    double getTitleY() const { return m_titleY; } // Without a title the top of the touch box.
    std::string_view typeName() const override { return "building"; }

private:
    const ItemBuildData& record() const;
    Ref<Image> addTitle();
    void addBody();
    void addFigure();
    void addOwnEffects();
    void actLater();
    void act();
    void speakLater();
    void speak();
    void touched(Event& event);

    Value m_row; // Of the table of buildings.
    Ref<ItemAvatar> m_figure;
    Ref<Node> m_touchBox;
    double m_titleY = 0;
    Point m_pressedAt;
};
