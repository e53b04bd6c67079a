#include "platform/value/Object.h"

Object::~Object()
{
    if (!m_anchor)
        return;
    m_anchor->object = nullptr;
    if (--m_anchor->references == 0)
        delete m_anchor;
}

const NumberProperty* Object::numberProperty(std::string_view) const { return nullptr; }

Object::Anchor* Object::anchor() const
{
    if (!m_anchor)
        m_anchor = new Anchor { const_cast<Object*>(this), 1 };
    return m_anchor;
}

void Object::destroy() const noexcept
{
    // Weak references read null from here on, so that nobody revives an object that is being taken apart.
    if (m_anchor)
        m_anchor->object = nullptr;
    // References taken and dropped inside destructors must not destroy a second time.
    m_references = 0x40000000;
    delete this;
}
