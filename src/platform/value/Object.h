#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

// Texts are UTF-8 throughout; what counts characters counts UTF-16 units (see TextUnits.h).
using String = std::string;

class Object;

// How a tween reaches a numeric property of an object by name.
struct NumberProperty {
    double (*read)(const Object&);
    void (*write)(Object&, double);
};

// Base of everything that is shared by counted reference. Counts are not atomic: objects belong to the game
// thread.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    void retain() const noexcept { ++m_references; }
    void release() const noexcept
    {
        if (--m_references == 0)
            destroy();
    }
    uint32_t referenceCount() const noexcept { return m_references; }

    // Null when the object has no numeric property of this name.
    virtual const NumberProperty* numberProperty(std::string_view name) const;

    // Shared by all weak references to one object; outlives it.
    struct Anchor {
        Object* object;
        uint32_t references;
    };
    Anchor* anchor() const;

protected:
    Object() = default;

private:
    void destroy() const noexcept;

    mutable uint32_t m_references = 1; // The maker's own; make() adopts it.
    mutable Anchor* m_anchor = nullptr;
};

// A U can stand where a T is wanted.
template <class U, class T>
concept KindOf = std::is_convertible_v<U*, T*>;

// A counted reference.
template <class T> class Ref {
public:
    Ref() noexcept = default;
    Ref(std::nullptr_t) noexcept { }
    Ref(T* object) noexcept
        : m_object(object)
    {
        if (m_object)
            m_object->retain();
    }
    Ref(const Ref& other) noexcept
        : Ref(other.m_object)
    {
    }
    Ref(Ref&& other) noexcept
        : m_object(std::exchange(other.m_object, nullptr))
    {
    }
    template <KindOf<T> U>
    Ref(const Ref<U>& other) noexcept
        : Ref(other.get())
    {
    }
    template <KindOf<T> U>
    Ref(Ref<U>&& other) noexcept
        : m_object(other.detach())
    {
    }
    ~Ref()
    {
        if (m_object)
            m_object->release(); // Incomplete? Its owner's constructor and destructor belong into the .cpp.
    }
    Ref& operator=(Ref other) noexcept
    {
        std::swap(m_object, other.m_object);
        return *this;
    }

    static Ref adopt(T* object) noexcept
    {
        Ref result;
        result.m_object = object;
        return result;
    }
    [[nodiscard]] T* detach() noexcept { return std::exchange(m_object, nullptr); }

    T* get() const noexcept { return m_object; }
    T* operator->() const noexcept { return m_object; }
    T& operator*() const noexcept { return *m_object; }
    explicit operator bool() const noexcept { return m_object != nullptr; }

    template <class U> bool operator==(const Ref<U>& other) const noexcept { return m_object == other.get(); }
    bool operator==(const T* other) const noexcept { return m_object == other; }
    bool operator==(std::nullptr_t) const noexcept { return !m_object; }

private:
    T* m_object = nullptr;
};

template <class T, class... Arguments> [[nodiscard]] Ref<T> make(Arguments&&... arguments)
{
    return Ref<T>::adopt(new T(std::forward<Arguments>(arguments)...));
}

// Null when the object is not a T.
template <class T, class U> Ref<T> refCast(const Ref<U>& object)
{
    return Ref<T>(dynamic_cast<T*>(object.get()));
}

// Reads as null once its object has gone.
template <class T> class Weak {
public:
    Weak() noexcept = default;
    Weak(std::nullptr_t) noexcept { }
    Weak(T* object)
        : m_object(object)
        , m_anchor(object ? object->anchor() : nullptr)
    {
        hold();
    }
    template <KindOf<T> U>
    Weak(const Ref<U>& object)
        : Weak(static_cast<T*>(object.get()))
    {
    }
    Weak(const Weak& other) noexcept
        : m_object(other.m_object)
        , m_anchor(other.m_anchor)
    {
        hold();
    }
    Weak(Weak&& other) noexcept
        : m_object(std::exchange(other.m_object, nullptr))
        , m_anchor(std::exchange(other.m_anchor, nullptr))
    {
    }
    ~Weak()
    {
        if (m_anchor && --m_anchor->references == 0)
            delete m_anchor;
    }
    Weak& operator=(Weak other) noexcept
    {
        std::swap(m_object, other.m_object);
        std::swap(m_anchor, other.m_anchor);
        return *this;
    }

    T* get() const noexcept { return m_anchor && m_anchor->object ? m_object : nullptr; }
    Ref<T> lock() const noexcept { return Ref<T>(get()); }
    T* operator->() const noexcept { return get(); }
    explicit operator bool() const noexcept { return get() != nullptr; }
    // Set once and gone since: tells a dead reference from one that never pointed anywhere.
    bool expired() const noexcept { return m_anchor && !m_anchor->object; }

private:
    void hold() const noexcept
    {
        if (m_anchor)
            ++m_anchor->references;
    }

    T* m_object = nullptr;
    Object::Anchor* m_anchor = nullptr;
};
