#pragma once

#include "game/view/panel/read/kit/ComponentBase.h"

#include <climits>

class Bitmap;

class UIBuilder final {
public:
    UIBuilder() = delete;
    // Fills the empty fields that are named like the skin or one of its children, and answers their names.
    static std::vector<String> buildAll(ComponentBase& target, Node& skin);
};

struct ReflectorInfo {
    String name, type;
    String toString() const { return "[name:" + name + " type:" + type + "]"; }
};

// What a class of the kit has declared of itself.
class Reflector final {
public:
    Reflector() = delete;
    static std::vector<ReflectorInfo> getVariableNames(
        const ComponentBase& object, const String& metadata = {});
    static std::vector<ReflectorInfo> getSetMethods(const ReleaseSprite& object);
    static std::vector<ReflectorInfo> getGetMethods(const ReleaseSprite& object);
};

// Searches of a display tree. The depth counts the levels below the root, or above it. Properties are "name",
// "visible", the numbers that tweens know, and the accessors of the kit; a value of none matches any.
class SearchUtil final {
public:
    SearchUtil() = delete;

    template <class T> static std::vector<Ref<T>> findChildrenByClass(Node& root, int depth = INT_MAX)
    {
        std::vector<Ref<T>> found;
        for (Node* const node : levels(root, depth))
            if (const auto match = dynamic_cast<T*>(node))
                found.emplace_back(match);
        return found;
    }
    template <class T> static T* findChildByClass(Node& root, int depth = INT_MAX) // Level by level.
    {
        return first<T>(levels(root, depth));
    }
    template <class T> static T* findChildByClass_v1(Node& root, int depth = INT_MAX) // Depth first.
    {
        return first<T>(descendants(root, depth));
    }
    template <class T> static T* findParentByClass(Node& root, int depth = INT_MAX)
    {
        return first<T>(chain(root, depth));
    }
    static Node* findChildByProperty(
        Node& root, const String& property, const Value& value = {}, int depth = INT_MAX);
    static Node* findParentByProperty(
        Node& root, const String& property, const Value& value = {}, int depth = INT_MAX);
    static void setPropertyByChild(
        Node& root, const String& property, const Value& value, int depth = INT_MAX);
    static void setPropertyByParent(
        Node& root, const String& property, const Value& value, int depth = INT_MAX);

private:
    using Nodes = std::vector<Node*>;
    static Nodes levels(Node& root, int depth);
    static Nodes descendants(Node& root, int depth); // Without the root.
    static Nodes chain(Node& root, int depth);
    template <class T> static T* first(const Nodes& nodes)
    {
        for (Node* const node : nodes)
            if (const auto match = dynamic_cast<T*>(node))
                return match;
        return nullptr;
    }
};

class ReleaseUtils final {
public:
    ReleaseUtils() = delete;
    static void releaseObj(Object* object); // Destroys what can be destroyed and is not yet.
    static void releaseArray(const Value& list); // A list or record of objects; it is left empty.
    static void releaseContainer(Container& container) { container.removeChildren(); }
    static void releaseBitmap(Ref<Bitmap>& bitmap); // Its pixels go with the last holder.
};

class Util final {
public:
    Util() = delete;
    // Inside a listener: it hears no more of this event's type from this target.
    static void removeEvent(const Event* event, const EventCallback& listener);
    // On top of the native layer, in the middle of the game's screen and at its scale.
    static void centerStage(Node& clip);
    // Gives a node of the native layer the game's scale, and a place in the game's units.
    static void placeOnStage(Node& node, Point place);
};
