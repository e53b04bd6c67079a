#pragma once

#include "platform/display/Container.h"

// A picture of another node as it looked when this was made, in its place.
class MirrorSprite final : public Container {
public:
    explicit MirrorSprite(const Value& attrs); // Its id is the node.

    Value attrs;

    void clear();

    bool perform(NodeAction action) override;
    std::string_view typeName() const override { return "mirror"; }
};
