#pragma once

#include "game/base/PanelBase.h"

// The layers that panels stand on, as far as the panel manager knows them. Both place their children by rules
// of their own.

// Carries full screens, pop-ups and side parts, in the main city.
class HostLayer : public PanelBase {
public:
    virtual void empty() = 0; // Brings the city back.
    virtual bool getMenuTag() const = 0;
    virtual C_Button* getMenu() const = 0; // Null without one.
};

// The root of the game; carries top-most panels and message boxes.
class RootLayer : public Component {
public:
    virtual Node* barrageLayer() const = 0; // Player comments; null while there are none.
};
