#pragma once

#include "game/base/PanelBase.h"

class ItemBuildData;
class MapScene;
class RoleScene;

// The city: its far layers, the ground, and the scene of buildings and figures. It scrolls by following the
// player's figure, and is built anew at each return home.
class PanelCenter final : public PanelBase {
public:
    PanelCenter();
    ~PanelCenter() override;

    void init() override;
    void clear() override;

    void initBuild(std::vector<Ref<ItemBuildData>> list);
    void updateBuild(const Ref<ItemBuildData>& record);
    void addSceneGuide();
    void addSneak();
    void addSneakReward();
    void sneakReward(); // Claims what was in the thief's box.
    void updateRole(); // The player's figure follows the portrait.
    void updateRoleName();

private:
    struct FarLayer {
        Ref<Node> picture;
        int distance; // It moves this many times slower than the ground.
    };

    void addFarLayers();
    void addFarLayer(const char* picture, double y, int distance);
    void placeFarLayers();
    void tidyAtRest();
    void step(Event& event);
    void groundTouched(Event& event);
    void placeHand(const Value& data);

    std::vector<FarLayer> m_farLayers;
    Ref<MapScene> m_ground;
    Ref<RoleScene> m_scene;
    double m_steppedMs = 0;
    std::optional<double> m_tidyAtMs;
};
