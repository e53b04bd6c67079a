/*
 * Gives tests of the node tree small helpers: nodes with a size but no picture, named groups, a
 * record of events and a fixture with a started stage. Hook the diary to the nodes first, act,
 * then take its text, which also empties it for the next check.
 */
#pragma once

#include "platform/display/Stage.h"

// A node with a size and nothing to draw.
class Box final : public Node {
public:
    explicit Box(double width = 10, double height = 10, std::string_view boxName = {})
        : m_size { 0, 0, width, height }
    {
        name = boxName;
    }
    Rect measure() const override { return m_size; }
    void draw(Painter&) override { }

private:
    Rect m_size;
};

inline Ref<Container> makeGroup(std::string_view name, std::initializer_list<Ref<Node>> children = {})
{
    const auto group = make<Container>();
    group->name = name;
    for (const Ref<Node>& child : children)
        group->addChild(child);
    return group;
}

// Writes down which events reach which nodes, such as "added:list".
class EventDiary {
public:
    void listen(Node& node, std::string_view type)
    {
        // The type is copied, as the view may not last, but diary and node are held by reference
        // and must outlive the listening. The name is read when the event comes.
        node.on(type, [this, type = String(type), &node](Event&) { write(type + ":" + node.name); });
    }
    void listenBelow(Node& node, std::initializer_list<std::string_view> types)
    {
        for (const std::string_view type : types)
            listen(node, type);
        // Reaches the children there are now; those added later are not heard.
        if (const Container* const container = node.asContainer())
            for (const Ref<Node>& child : container->children())
                listenBelow(*child, types);
    }
    void write(std::string_view line) { m_text += (m_text.empty() ? "" : " ") + String(line); }
    String take() { return std::exchange(m_text, {}); }

private:
    String m_text;
};

// A running stage that is taken down with the test.
class StageTest : public testing::Test {
public:
    StageTest()
    {
        stage->name = "stage";
        stage->start();
    }
    // Runs before the members go, so events sent by the disposal still find the diary.
    ~StageTest() override { stage->dispose(); }

    const Ref<Stage> stage = make<Stage>();
    EventDiary diary;
};
