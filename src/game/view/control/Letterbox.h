#pragma once

#include "game/base/Component.h"

// Two black bands that give a tall screen the form of a film. On a low screen they lie just outside it.
class Letterbox final : public Component {
public:
    void init() override;
    static double depth(); // How far they reach into the screen.
    void slideOff();

private:
    Ref<Node> m_upper, m_lower;
};
