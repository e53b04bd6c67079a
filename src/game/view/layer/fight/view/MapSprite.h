#pragma once

#include "game/view/layer/fight/view/BaseSprite.h"

#include <optional>

// The scenery behind or in front of a line: layers at several depths, which shift against each other as the
// camera pans.
class MapSprite final : public BaseSprite {
public:
    struct Parallax {
        double x; // Where the layer stands while the camera looks at the middle.
        double factor; // 1 - 1 / depth
    };

    void init(const Value& records) override; // Effect records, each with a "depth". It changes them.
    void moveMap(double focus, double time, std::string_view easing);
    void stop(); // It darkens until it plays again.
    void play();
    void addEdge();
    void remove(Event& event);
    void clear() override;

    bool perform(NodeAction action) override;
    std::string_view typeName() const override { return "map"; }

    std::vector<Ref<Node>> disList; // The farthest first.
    std::vector<Parallax> attrsList;
    std::optional<String> lastBlendMode;

private:
    void initMap(const Value& records);
};
