/*
 * Serves the kit with name binding, listings of declared members, tree searches, releasing and
 * placing on the native layer. A search first gathers nodes with levels, descendants or chain,
 * then tests them by class or, through propertyOf, by property. buildAll uses the same gathering
 * to fill a component's fields from its skin.
 */
#include "game/view/panel/read/kit/KitUtils.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Bitmap.h"
#include "platform/display/Stage.h"
#include "platform/native/NativeLayer.h"

namespace {

using Accessor = ReleaseSprite::Accessor;

// Accessors that the node has declared go before the built-in names, so a component can put its
// own "visible" in place of the plain one. The built-in functions refer to the node without
// holding it, so they must not outlive it. An unknown name gives an empty answer.
std::optional<Accessor> propertyOf(Node& node, const String& name)
{
    if (const auto sprite = dynamic_cast<ReleaseSprite*>(&node))
        for (const Accessor& accessor : sprite->accessors())
            if (accessor.name == name)
                return accessor;
    if (name == "name")
        return Accessor { name, "String", [&node] { return node.name; },
            [&node](const Value& to) { node.name = to.toText(); } };
    if (name == "visible")
        return Accessor { name, "bool", [&node] { return node.visible(); },
            [&node](const Value& to) { node.setVisible(to.toBool()); } };
    if (const NumberProperty* const number = node.numberProperty(name))
        return Accessor { name, "double", [&node, number] { return number->read(node); },
            [&node, number](const Value& to) { number->write(node, to.toNumber(0)); } };
    return {};
}

Node* firstWith(const std::vector<Node*>& nodes, const String& name, const Value& value)
{
    for (Node* const node : nodes) {
        const auto property = propertyOf(*node, name);
        // With a value of none, having the property is enough, even one that can only be written;
        // otherwise it must be readable and equal.
        if (property && (value.isNone() || (property->read && property->read() == value)))
            return node;
    }
    return nullptr;
}

void setOnAll(const std::vector<Node*>& nodes, const String& name, const Value& value)
{
    // A setter may run code that takes nodes out of the tree, so all of them are held until the
    // loop is done.
    for (const Ref<Node>& node : std::vector<Ref<Node>>(nodes.begin(), nodes.end()))
        if (const auto property = propertyOf(*node, name); property && property->write)
            property->write(value);
}

template <class Function>
std::vector<ReflectorInfo> accessorsWith(const ReleaseSprite& object, Function Accessor::*function)
{
    std::vector<ReflectorInfo> found;
    for (const Accessor& accessor : object.accessors())
        if (accessor.*function)
            found.push_back({ accessor.name, accessor.type });
    return found;
}

}

// A depth of 1 offers the skin itself first, then its direct children. A filled field is passed
// over, so with one field "yes" and two children of that name the first child keeps it.
std::vector<String> UIBuilder::buildAll(ComponentBase& target, Node& skin)
{
    std::vector<String> names;
    for (const Ref<Node>& candidate : SearchUtil::findChildrenByClass<Node>(skin, 1)) {
        const auto field = std::ranges::find_if(target.fields(),
            [&](const ComponentBase::Field& one) { return one.name == candidate->name && !one.read(); });
        if (field == target.fields().end())
            continue;
        field->bind(candidate.get());
        // A child of the wrong class leaves the field empty. Its name is then not listed, and
        // destroy will not look for it.
        if (field->read())
            names.push_back(field->name);
    }
    return names;
}

std::vector<ReflectorInfo> Reflector::getVariableNames(const ComponentBase& object, const String& metadata)
{
    std::vector<ReflectorInfo> found;
    for (const ComponentBase::Field& field : object.fields())
        if (metadata.empty() || field.metadata == metadata)
            found.push_back({ field.name, field.type });
    return found;
}

std::vector<ReflectorInfo> Reflector::getSetMethods(const ReleaseSprite& object)
{
    return accessorsWith(object, &Accessor::write);
}

std::vector<ReflectorInfo> Reflector::getGetMethods(const ReleaseSprite& object)
{
    return accessorsWith(object, &Accessor::read);
}

// One list serves as queue and result: next walks it while children are appended, and end marks
// where the current level stops. A root A with children B and C, and D below B, gives A, B, C, D.
// With a depth of 1 it stops after C, with 0 after A.
SearchUtil::Nodes SearchUtil::levels(Node& root, int depth)
{
    Nodes nodes { &root };
    for (size_t next = 0; depth > 0 && next < nodes.size(); --depth)
        for (const size_t end = nodes.size(); next < end; ++next)
            if (const Container* const container = nodes[next]->asContainer())
                for (const Ref<Node>& child : container->childrenView())
                    nodes.push_back(child.get());
    return nodes;
}

// Puts the whole branch of a child before its next sibling: the tree A with B and C, and D below
// B, gives B, D, C.
SearchUtil::Nodes SearchUtil::descendants(Node& root, int depth)
{
    Nodes nodes;
    if (depth <= 0 || !root.asContainer())
        return nodes;
    for (const Ref<Node>& child : root.asContainer()->childrenView()) {
        nodes.push_back(child.get());
        std::ranges::copy(descendants(*child, depth - 1), std::back_inserter(nodes));
    }
    return nodes;
}

// Starts with the root itself and climbs until the depth is used up or a node has no parent.
SearchUtil::Nodes SearchUtil::chain(Node& root, int depth)
{
    Nodes nodes { &root };
    for (; depth > 0 && nodes.back()->parent(); --depth)
        nodes.push_back(nodes.back()->parent());
    return nodes;
}

Node* SearchUtil::findChildByProperty(Node& root, const String& property, const Value& value, int depth)
{
    return firstWith(levels(root, depth), property, value);
}

Node* SearchUtil::findParentByProperty(Node& root, const String& property, const Value& value, int depth)
{
    return firstWith(chain(root, depth), property, value);
}

void SearchUtil::setPropertyByChild(Node& root, const String& property, const Value& value, int depth)
{
    setOnAll(levels(root, depth), property, value);
}

void SearchUtil::setPropertyByParent(Node& root, const String& property, const Value& value, int depth)
{
    setOnAll(chain(root, depth), property, value);
}

void ReleaseUtils::releaseObj(Object* object)
{
    // Null fails the cast and is passed over, as is an object that cannot be destroyed.
    if (const auto destroyable = dynamic_cast<IDestroy*>(object); destroyable && !destroyable->destroyed())
        destroyable->destroy();
}

void ReleaseUtils::releaseArray(const Value& list)
{
    for (const auto& [key, value] : list.entries())
        releaseObj(value.object());
    list.clear();
}

void ReleaseUtils::releaseBitmap(Ref<Bitmap>& bitmap) { bitmap = nullptr; }

void Util::removeEvent(const Event* event, const EventCallback& listener)
{
    if (event && event->currentTarget)
        event->currentTarget->off(event->type, listener);
}

void Util::placeOnStage(Node& node, Point place)
{
    const Stage* const stage = Stage::current();
    const double scale = stage ? stage->contentScale() : 1;
    const Rect viewport = stage ? stage->viewport() : Rect {};
    node.setScale(scale);
    // At a scale of 2 and with the viewport at x 30, a place of x 100 lands at 30 + 100 * 2 = 230.
    node.setPosition(viewport.x + place.x * scale, viewport.y + place.y * scale);
}

void Util::centerStage(Node& clip)
{
    const ModelGame& game = gameModel();
    // Both sizes are unscaled, as placeOnStage applies the scale itself: a clip 200 wide on a
    // stage of 800 gets x 300.
    placeOnStage(clip,
        { (game.stageWidth - clip.unscaledWidth()) / 2, (game.stageHeight - clip.unscaledHeight()) / 2 });
    NativeLayer::instance().root().addChild(&clip);
    clip.setVisible(true);
}
