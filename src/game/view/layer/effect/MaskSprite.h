/*
 * A container whose adding methods lead to an inner one, which keeps the mask's offset away from
 * the children.
 */
#pragma once

#include "platform/display/Container.h"

// Shows its children only where the record's mask has pixels.
class MaskSprite final : public Container {
public:
    explicit MaskSprite(const Value& attrs);

    // Both overrides forward to content(), so an index counts among its children.
    void addChild(Ref<Node> child) override;
    void addChildAt(Ref<Node> child, int index) override;
    const Ref<Container>& content() const { return m_content; }

    void clear();

    bool perform(NodeAction action) override;
    std::string_view typeName() const override { return "masked"; }

private:
    const Ref<Container> m_content = make<Container>();
};
