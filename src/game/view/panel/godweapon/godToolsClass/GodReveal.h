#pragma once

#include "game/base/Component.h"

// Shows a summoned artifact and its name over the darkened stage, lets it fly to the goal, and leaves. It
// takes every touch meanwhile.
class GodReveal final : public Component {
public:
    GodReveal(String gid, String artifactName, Point goal, Callback<void()> onEnd);

    void init() override;

private:
    void addName();
    void flyAway();
    void end();

    const String m_gid, m_artifactName;
    const Point m_goal;
    const Callback<void()> m_onEnd;
    Ref<Container> m_letters, m_artifact;
};
