#pragma once

#include "platform/value/Object.h"

#include <array>
#include <concepts>
#include <cstring>
#include <functional>

// Tells one callback from another: object and method, or a number of its own.
struct CallbackIdentity {
    const void* object = nullptr;
    std::array<std::uintptr_t, 2> method {};

    bool operator==(const CallbackIdentity&) const = default;
    static CallbackIdentity unique();
};

template <class Signature> class Callback;

template <class Function, class Result, class... Arguments>
concept Calls = std::is_invocable_r_v<Result, Function&, Arguments...>;
// A callback itself is copied.
template <class Function, class Made, class Result, class... Arguments>
concept MakesCallback
    = Calls<Function, Result, Arguments...> && !std::same_as<std::remove_cvref_t<Function>, Made>;

// A function that knows who it is, so that the same listener can be added once and taken out again.
// Made from a method of an object, it holds the object weakly and is silent once that has gone.
template <class Result, class... Arguments> class Callback<Result(Arguments...)> {
public:
    Callback() = default;
    Callback(std::nullptr_t) { }

    template <class U, std::derived_from<U> T>
    Callback(T* object, Result (U::*method)(Arguments...))
        : m_owner(object)
        , m_isOwned(true)
        , m_function([object, method](Arguments... arguments) -> Result {
            return (object->*method)(std::forward<Arguments>(arguments)...);
        })
    {
        static_assert(sizeof method <= sizeof m_identity.method);
        m_identity.object = object;
        std::memcpy(m_identity.method.data(), &method, sizeof method);
    }

    // Each made callback is a listener of its own; keep a copy to take it out again.
    template <MakesCallback<Callback, Result, Arguments...> Function>
    Callback(Function&& function)
        : m_identity(CallbackIdentity::unique())
        , m_function(std::forward<Function>(function))
    {
    }

    // The same with an owner: silent once the owner has gone.
    template <Calls<Result, Arguments...> Function>
    Callback(Object* owner, Function&& function)
        : m_identity(CallbackIdentity::unique())
        , m_owner(owner)
        , m_isOwned(true)
        , m_function(std::forward<Function>(function))
    {
    }

    bool isLive() const { return m_function && (!m_isOwned || m_owner); }
    explicit operator bool() const { return isLive(); }
    bool operator==(const Callback& other) const { return m_identity == other.m_identity; }
    const CallbackIdentity& identity() const { return m_identity; }

    Result operator()(Arguments... arguments) const
    {
        const Ref<Object> owner = m_owner.lock(); // The callee may drop the last reference to itself.
        if (!m_function || (m_isOwned && !owner))
            return Result();
        const auto function = m_function; // The callee may remove this callback.
        return function(std::forward<Arguments>(arguments)...);
    }

private:
    CallbackIdentity m_identity;
    Weak<Object> m_owner;
    bool m_isOwned = false;
    std::function<Result(Arguments...)> m_function;
};
