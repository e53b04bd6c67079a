#pragma once

#include "platform/display/Container.h"

// The city's ground: its picture, and the area in which the figures walk. Only that takes touches.
class MapScene final : public Container {
public:
    static bool isTallStage();

    MapScene();
    Node& getGrids() const { return *m_grids; }

private:
    Ref<Node> m_grids;
};
