#pragma once

#include "platform/display/Container.h"

// Shows how far a battle of several waves has come.
class SceneSprite final : public Container {
public:
    explicit SceneSprite(int num);

    void nextScene();
    void finishScene();

    std::string_view typeName() const override { return "waves"; }

private:
    double placeOf(int wave) const;

    const int m_num;
    const int m_length;
    int m_curr = 0; // From 1.
    Ref<Node> m_bg, m_arrow;
};
