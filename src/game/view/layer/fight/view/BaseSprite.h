#pragma once

#include "platform/display/Container.h"

// A layer of the battle screen.
class BaseSprite : public Container {
public:
    enum class Touches : uint8_t { Passed, Taken };

    explicit BaseSprite(Touches touches = Touches::Passed);

    void setFirst(Node& child); // To the top; a stranger is left alone.
    // What stands lower on the screen comes to the front. Nothing calls these: CommandFight sorts the lines.
    void sort();
    static double compareFunction(Node& a, Node& b);
    virtual void init(const Value&) { }
    void popText(const Value& record);
    virtual void clear(); // Drops its listeners and children.

    std::string_view typeName() const override { return "layer"; }
};
