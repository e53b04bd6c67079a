#pragma once

#include "game/view/panel/read/kit/ReleaseSprite.h"
#include "platform/native/PointerEvent.h"

class ComponentEvent final : public Event {
public:
    static constexpr std::string_view BUTTON_DOWN = "buttonDown";
    static constexpr std::string_view SELECT_CHANGE = "selectChange";
    static constexpr std::string_view TRIGGERED = "triggered";
    using Event::Event;

    const PointerEvent* release = nullptr; // Of "triggered".
};

// Wraps a drawn skin and stands in its place. The skin's named children go into the fields that a subclass
// declares in its constructor.
class ComponentBase : public ReleaseSprite {
public:
    struct Field {
        String name, type, metadata;
        std::function<Node*()> read;
        std::function<void(Node* child)> bind; // Null empties it.
    };

    ComponentBase();

    virtual void setSkin(Ref<Node> skin);
    Node* getSkin() const { return m_skin.get(); }
    bool enabled() const { return m_isEnabled; }
    virtual void setEnabled(bool isEnabled);
    Point regPoint() const;
    const std::vector<Field>& fields() const { return m_fields; }

    void destroy() override;

protected:
    template <class T> void declare(String name, Ref<T>& field, String metadata = {})
    {
        m_fields.push_back(
            { std::move(name), typeNameOf(typeid(T)), std::move(metadata), [&field] { return field.get(); },
                [&field](Node* child) {
                    if constexpr (std::is_base_of_v<ComponentBase, T>) {
                        field = child ? make<T>() : nullptr;
                        if (child)
                            field->setSkin(child);
                    } else {
                        field = dynamic_cast<T*>(child);
                    }
                } });
    }

private:
    static String typeNameOf(const std::type_info& type);

    Ref<Node> m_skin;
    bool m_isEnabled = true;
    std::vector<Field> m_fields;
    std::vector<String> m_boundNames;
};

// A component with its skin. Constructors cannot take it, as the fields of subclasses are not there yet.
template <class T> Ref<T> makeSkinned(Ref<Node> skin)
{
    const auto component = make<T>();
    component->setSkin(std::move(skin));
    return component;
}
