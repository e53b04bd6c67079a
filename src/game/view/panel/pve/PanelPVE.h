#pragma once

#include "game/base/PanelBase.h"

class ItemBattle;
class ModelPVE;

// The world map: a marker for each chapter that the player has reached, and clouds over the rest.
// Arguments: {pve_select_from, pve_select_type}.
class PanelPVE final : public PanelBase {
public:
    explicit PanelPVE(const Value& args);

    void init() override;
    void clear() override;
    std::string_view type() const override { return PANEL_ONE; }
    void setTabBar(double x, double y, const Value& titles, EventCallback onChane = {},
        EventCallback onComplete = {}, double w = -1, double h = -1) override;

    void updateMapSpr(bool animate = false);

private:
    void addMap();
    void selectTab(const char* action, int index);
    void onTab(Event&);

    void addMarker(const Value& chapter, bool isFrontier);
    void addEmbers(Point place, bool isFrontier);
    void unveil(ItemBattle& marker);
    void placeScroll(double targetX, bool animate);
    void placeClouds(std::optional<double> x);
    void onMapTouch(Event& event);

    ModelPVE& m_pve;
    Ref<Container> m_map, m_titleLayer, m_markers;
    std::vector<Ref<Node>> m_clouds;
    double m_mapWidth = 0;
    double m_dragLimit = 0;
    double m_dragged = 0; // Since the touch began, with its sign.
    int m_tab = -1;
};
