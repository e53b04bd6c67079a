/*
 * Base fixture that starts a stage around one root container and gives tests helpers to register
 * plain pictures, place nodes and count events.
 */
#pragma once

#include "platform/file/Assets.h"
#include "tests/game/GameTest.h"

// A stage to put controls on, and plain pictures of known sizes in place of the art.
class ControlTest : public GameTest {
protected:
    ControlTest()
    {
        game.assetManager = make<AssetManager>();
        app.startStage([this] { return root; });
        app.step();
    }

    void addPicture(const String& name, double width, double height)
    {
        const auto texture = Texture::fromColor(0x808080, width, height);
        texture->name = name;
        game.assetManager->addTexture(name, texture);
    }

    template <class T> Ref<T> put(Ref<T> node, double x = 0, double y = 0)
    {
        node->setPosition(x, y);
        root->addChild(node);
        return node;
    }

    static int* count(Node& node, std::string_view type, int& counter)
    {
        // The listener keeps a reference to the counter, so the counter must live as long as the
        // node can send events.
        node.on(type, [&counter](Event&) { ++counter; });
        return &counter;
    }

    const Ref<Container> root = make<Container>();
};
