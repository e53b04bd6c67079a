/*
 * Puts a component in the place of a drawn skin and ties its declared fields to the skin's named
 * nodes. setSkin takes over the name, matrix, visibility and place among siblings, then keeps the
 * skin as a child. destroy releases and empties the fields that were bound.
 */
#include "game/view/panel/read/kit/ComponentBase.h"

#include "game/view/panel/read/kit/KitUtils.h"

#include <cxxabi.h>

ComponentBase::ComponentBase()
{
    declareAccessor({ "enabled", "bool", [this] { return enabled(); },
        [this](const Value& to) { setEnabled(to.toBool()); } });
}

String ComponentBase::typeNameOf(const std::type_info& type)
{
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : type.name();
}

void ComponentBase::setSkin(Ref<Node> skin)
{
    if (!skin)
        return;
    m_skin = skin;
    m_boundNames = UIBuilder::buildAll(*this, *skin);
    setMatrix(skin->matrix());
    // The component carries the matrix now; left on both, a scale of 2 would show as 4.
    skin->setMatrix({});
    setVisible(skin->visible());
    skin->setVisible(true);
    name = skin->name;

    Container* const holder = skin->parent();
    // Read before addChild takes the skin out of its holder.
    const int index = holder ? holder->childIndex(*skin) : 0;
    addChild(skin);
    if (holder && holder != this)
        holder->addChildAt(this, index);
}

void ComponentBase::setEnabled(bool isEnabled)
{
    if (std::exchange(m_isEnabled, isEnabled) != isEnabled)
        setTouchable(isEnabled);
}

Point ComponentBase::regPoint() const
{
    const Rect box = bounds(nullptr);
    return { box.x, box.y };
}

void ComponentBase::destroy()
{
    const Ref<Object> self(this);
    ReleaseSprite::destroy();
    // Fields that buildAll did not fill are not released here.
    for (const String& bound : std::exchange(m_boundNames, {})) {
        const Field& field = *std::ranges::find(m_fields, bound, &Field::name);
        ReleaseUtils::releaseObj(field.read());
        field.bind(nullptr);
    }
    m_skin = nullptr;
}
