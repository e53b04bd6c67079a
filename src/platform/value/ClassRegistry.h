#pragma once

#include "platform/value/Value.h"

#include <concepts>
#include <map>
#include <span>
#include <typeindex>
#include <unordered_map>

enum class FieldType : uint8_t { Bool, Int, Number, Text, Value };

// A field that codecs read and write by name.
struct ClassField {
    String name;
    FieldType type;
    Value (*read)(const Object&);
    void (*write)(Object&, const Value&); // Null for a field that can only be read.
};

// Maps names to factories and objects to their names. Only the last segment of a name after "." or ":"
// counts. Classes register themselves with registerClass, mostly in their own .cpp.
class ClassRegistry {
public:
    using Factory = Ref<Object> (*)();

    static ClassRegistry& instance();

    // A class added under a known name replaces the old one. The factory may be null.
    void add(
        std::string_view name, std::type_index type, Factory factory, std::vector<ClassField> fields = {});

    Ref<Object> create(std::string_view name) const; // Null for an unknown name.
    template <class T> Ref<T> create(std::string_view name) const { return refCast<T>(create(name)); }

    String nameOf(const Object& object) const; // "" when its class isn't registered.
    std::span<const ClassField> fieldsOf(const Object& object) const; // Empty when it registered none.

private:
    struct Entry {
        std::type_index type;
        Factory factory;
        std::vector<ClassField> fields;
    };
    using Names = std::map<String, Entry, std::less<>>;
    const Names::value_type* find(const Object& object) const;

    Names m_names;
    std::unordered_map<std::type_index, Names::const_iterator> m_types;
};

// Registers T; the factory exists when T can be made without arguments.
//   static const bool isRegistered = registerClass<PanelBag>("PanelBag");
template <class T> bool registerClass(std::string_view name, std::vector<ClassField> fields = {})
{
    ClassRegistry::Factory factory = nullptr;
    if constexpr (std::default_initializable<T>)
        factory = [] { return Ref<Object>(make<T>()); };
    ClassRegistry::instance().add(name, typeid(T), factory, std::move(fields));
    return true;
}

template <class> struct MemberOf;
template <class Class, class Member> struct MemberOf<Member Class::*> {
    using Owner = Class;
    using Type = Member;
};

// A field that is a plain data member: classField<&Hero::level>("level").
template <auto member> ClassField classField(std::string_view name)
{
    using Owner = typename MemberOf<decltype(member)>::Owner;
    using Type = typename MemberOf<decltype(member)>::Type;
    constexpr FieldType type = std::same_as<Type, bool> ? FieldType::Bool
        : std::integral<Type>                           ? FieldType::Int
        : std::floating_point<Type>                     ? FieldType::Number
        : std::same_as<Type, String>                    ? FieldType::Text
                                                        : FieldType::Value;
    return { String(name), type,
        [](const Object& object) { return Value(static_cast<const Owner&>(object).*member); },
        [](Object& object, const Value& value) {
            Type& target = static_cast<Owner&>(object).*member;
            if constexpr (type == FieldType::Bool)
                target = value.toBool();
            else if constexpr (type == FieldType::Int)
                target = static_cast<Type>(value.toInt());
            else if constexpr (type == FieldType::Number)
                target = static_cast<Type>(value.toNumber());
            else if constexpr (type == FieldType::Text)
                target = value.toText();
            else
                target = value;
        } };
}
