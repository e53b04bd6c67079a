#pragma once

#include "game/base/Component.h"

#include <map>

// Carries things from place to place, each with an effect behind it and one before it.
class C_DisplayAndParticle final : public Component {
public:
    // The effects are ids; unknown ones show nothing. A name stands for one flight at a time.
    void add(const String& name, const String& effectId, const Ref<Node>& display, const String& effectId2);
    void effect(const String& name, double scale, double alpha, double time, Point startPoint, Point endPoint,
        bool isRemove = true, bool isGray = false);
    void removeEffect(const String& name);

    void init() override;
    void clear() override; // Its owner ends what is under way.
    std::string_view typeName() const override { return "carrier"; }

private:
    struct Entry {
        String id;
        Ref<Node> obj;
        String id2;
        Ref<Node> eff, eff2;
        Ref<Container> sb; // Holds the thing during a flight.
    };

    void framePassed(Event& event);

    std::map<String, Entry> m_pool;
};
