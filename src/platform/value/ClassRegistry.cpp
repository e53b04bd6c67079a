/*
 * Keeps classes under the last part of their name and finds them by that name, to create an
 * object, or by an object's type, to give its name and fields. The table of types points to
 * entries in the table of names, so add has to change both together.
 */
#include "platform/value/ClassRegistry.h"

namespace {

std::string_view lastSegment(std::string_view name)
{
    // Both "ui.Panel" and "ui::Panel" give "Panel", so classes that differ only in what stands
    // before share one entry.
    const size_t separator = name.find_last_of(".:");
    return separator == std::string_view::npos ? name : name.substr(separator + 1);
}

}

ClassRegistry& ClassRegistry::instance()
{
    static ClassRegistry registry;
    return registry;
}

void ClassRegistry::add(
    std::string_view name, std::type_index type, Factory factory, std::vector<ClassField> fields)
{
    const auto [place, isNew]
        = m_names.insert_or_assign(String(lastSegment(name)), Entry { type, factory, std::move(fields) });
    // A name added again keeps its entry with new contents. A type that led there before would now
    // get another class's fields, so it is taken out first.
    if (!isNew)
        std::erase_if(m_types,
            [&, known = Names::const_iterator(place)](const auto& entry) { return entry.second == known; });
    m_types.insert_or_assign(type, place);
}

Ref<Object> ClassRegistry::create(std::string_view name) const
{
    const auto place = m_names.find(lastSegment(name));
    return place != m_names.end() && place->second.factory ? place->second.factory() : nullptr;
}

const ClassRegistry::Names::value_type* ClassRegistry::find(const Object& object) const
{
    // The exact type is looked up; a class derived from a registered one is not found through it.
    const auto place = m_types.find(typeid(object));
    return place == m_types.end() ? nullptr : &*place->second;
}

String ClassRegistry::nameOf(const Object& object) const
{
    const auto* entry = find(object);
    return entry ? entry->first : String();
}

std::span<const ClassField> ClassRegistry::fieldsOf(const Object& object) const
{
    const auto* entry = find(object);
    return entry ? std::span<const ClassField>(entry->second.fields) : std::span<const ClassField>();
}
