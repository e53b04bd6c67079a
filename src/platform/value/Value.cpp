/*
 * Holds values whose kind is known only at run time. Small kinds lie in the Value itself, while
 * texts, bytes, lists, records and handles lie in counted bodies that several Values can share, so
 * a change to a container through one holder shows in all. Changes keep one order: settle the
 * walks under way, change the elements, and only then let an old value die, since its end may run
 * code that reaches the same container.
 */
#include "platform/value/Value.h"

#include "platform/value/TextUnits.h"
#include "platform/value/ValueBodies.h"

#include <charconv>
#include <random>

struct Value::BytesBody {
    uint32_t count = 1;
    Bytes content;
};

// Serves a weak object, an owned object or a function. The weak reference is set for owned objects
// too, because object() asks it alone.
struct Value::HandleBody {
    uint32_t count = 1;
    Weak<Object> weak;
    Ref<Object> owned;
    ValueFunction function;
};

namespace {

constexpr size_t kSmallRecord = 8; // Up to here a walk is faster than a hash table.
constexpr size_t kLongestListText = 1
    << 24; // Lists that share their parts can read far longer than they are.
constexpr int kDeepestRecursion = 64;
constexpr int64_t kLongestGap = 1 << 20; // Writing further past a list's end is an error of the data.

// The index that a text stands for in a list, or -1.
int64_t listIndex(std::string_view key)
{
    // One spelling for each index: "0" and "12" count, "012" and "-1" do not. Ten digits cannot
    // overflow 64 bits.
    if (key.empty() || key.size() > 10 || (key.size() > 1 && key[0] == '0'))
        return -1;
    int64_t index = 0;
    for (const char digit : key) {
        if (digit < '0' || digit > '9')
            return -1;
        index = index * 10 + (digit - '0');
    }
    return index;
}

// Decimal text of a whole number, without an allocation.
struct IndexText {
    // The view points into this object and must not outlive it; a copy would still point into the
    // original.
    explicit IndexText(int64_t index)
        : end(std::to_chars(digits, digits + sizeof digits, index).ptr)
    {
    }
    std::string_view view() const { return { digits, static_cast<size_t>(end - digits) }; }
    char digits[24];
    char* end;
};

// Differs from run to run, so that no outside data can be made to collide.
uint64_t hashSeed()
{
    static const uint64_t seed = uint64_t(std::random_device()()) << 32 | std::random_device()();
    return seed;
}

uint64_t mix(uint64_t a, uint64_t b)
{
    const auto product = static_cast<unsigned __int128>(a) * b;
    return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
}

template <class Word> uint64_t load(const char* data)
{
    Word word;
    std::memcpy(&word, data, sizeof word);
    return word;
}

}

uint32_t hashText(std::string_view text)
{
    constexpr uint64_t kFactor = 0x9E3779B97F4A7C15;
    const char* data = text.data();
    size_t rest = text.size();
    uint64_t hash = hashSeed() ^ (rest * kFactor);
    for (; rest > 8; rest -= 8, data += 8)
        hash = mix(hash ^ load<uint64_t>(data), kFactor);
    uint64_t last = 0;
    // The two reads overlap below eight bytes: of five, they take bytes 0 to 3 and 1 to 4. Of one
    // to three bytes, first, middle and last miss none. Repeats do no harm, as the length is
    // already in the hash.
    if (rest >= 4)
        last = load<uint32_t>(data) | load<uint32_t>(data + rest - 4) << 32;
    else if (rest > 0)
        last = static_cast<uint8_t>(data[0]) | static_cast<uint8_t>(data[rest / 2]) << 8
            | static_cast<uint8_t>(data[rest - 1]) << 16;
    hash = mix(hash ^ last, kFactor ^ hashSeed());
    return static_cast<uint32_t>(hash ^ (hash >> 32));
}

TextBody* TextBody::make(std::string_view text, uint32_t hash)
{
    // Header and characters share one allocation, without a terminating zero. It comes from the
    // plain operator new, so destroy() must return it through the plain operator delete.
    auto* body = static_cast<TextBody*>(::operator new(sizeof(TextBody) + text.size()));
    body->count = 1;
    body->size = static_cast<uint32_t>(text.size());
    body->hash = hash;
    // An empty view may carry a null pointer, which memcpy must not be given.
    if (!text.empty())
        std::memcpy(body->data(), text.data(), text.size());
    return body;
}

// Walks

// Gives the walks over a container a copy of its elements before they change.
struct ContainerWalks {
    // Must run before the change, while the elements are still whole. All walks under way share
    // one copy and leave the body's chain, so a second change during the same walk costs no
    // further copy.
    template <class Body, class Element> static void settle(Body& body, const std::vector<Element>& elements)
    {
        if (!body.walks)
            return;
        const auto copy = std::make_shared<const std::vector<Element>>(elements);
        for (auto* walk = std::exchange(body.walks, nullptr); walk;) {
            auto* next = std::exchange(walk->m_next, nullptr);
            walk->m_copy = copy;
            walk->m_link = nullptr;
            walk = next;
        }
    }
    static void settle(ListBody& body) { settle(body, body.items); }
    static void settle(RecordBody& body) { settle(body, body.fields); }
};

template <class Element>
ContainerWalk<Element>::ContainerWalk(Value container)
    : m_container(std::move(container))
{
    // What is not a container of the fitting kind is walked as an empty one.
    static const std::vector<Element> none;
    m_live = &none;
    const auto join = [this](auto& body, const std::vector<Element>& elements) {
        // Joins at the head of the body's chain. m_link holds the address of the pointer that
        // leads here, the body's or another walk's, so leaving needs no search. A walk must
        // therefore stay where it was made.
        m_live = &elements;
        m_next = body.walks;
        m_link = &body.walks;
        if (m_next)
            m_next->m_link = &m_next;
        body.walks = this;
    };
    if constexpr (std::is_same_v<Element, Value>) {
        if (ListBody* body = m_container.listBody())
            join(*body, body->items);
    } else {
        if (RecordBody* body = m_container.recordBody())
            join(*body, body->fields);
    }
}

// Runs before m_container is let go, so the body whose chain is mended here is still alive. A
// settled walk has no link and nothing to mend.
template <class Element> ContainerWalk<Element>::~ContainerWalk()
{
    if (!m_link)
        return;
    *m_link = m_next;
    if (m_next)
        m_next->m_link = m_link;
}

template class ContainerWalk<Value>;
template class ContainerWalk<RecordField>;

// Records

const RecordField* RecordBody::find(std::string_view key, uint32_t hash) const
{
    if (fields.size() <= kSmallRecord) {
        for (const RecordField& field : fields)
            if (field.hash == hash && field.key.textView() == key)
                return &field;
        return nullptr;
    }
    if (buckets.empty())
        indexFields();
    const size_t mask = buckets.size() - 1;
    // Buckets hold the position in fields plus one, with 0 for empty. The search steps on from
    // taken buckets and ends at an empty one, so the table must never be full.
    for (size_t bucket = hash & mask; buckets[bucket]; bucket = (bucket + 1) & mask) {
        const RecordField& field = fields[buckets[bucket] - 1];
        if (field.hash == hash && field.key.textView() == key)
            return &field;
    }
    return nullptr;
}

void RecordBody::indexFields() const
{
    // A power of two, so that a mask can replace the division, and more than twice the fields: 9
    // fields get 32 buckets, 16 get 64.
    size_t size = 32;
    while (size < fields.size() * 2 + 2)
        size *= 2;
    buckets.assign(size, 0);
    for (size_t index = 0; index < fields.size(); ++index) {
        size_t bucket = fields[index].hash & (size - 1);
        while (buckets[bucket])
            bucket = (bucket + 1) & (size - 1);
        buckets[bucket] = static_cast<uint32_t>(index + 1);
    }
}

// Does not look for the key: the caller must know that it is new, or the record would hold it
// twice.
void RecordBody::append(Value key, uint32_t hash, Value value)
{
    fields.push_back({ std::move(key), hash, std::move(value) });
    // With 32 buckets the 20th field still goes in, as 20 * 3 / 2 + 2 is 32; the 21st asks for 33
    // and drops the table.
    if (buckets.size() < fields.size() * 3 / 2 + 2) {
        buckets.clear(); // The next search makes new ones.
        return;
    }
    const size_t mask = buckets.size() - 1;
    size_t bucket = hash & mask;
    while (buckets[bucket])
        bucket = (bucket + 1) & mask;
    buckets[bucket] = static_cast<uint32_t>(fields.size());
}

// A known key keeps its position and gets the new value; a new one goes to the end.
void ValueAccess::setField(RecordBody& record, const Value& key, Value value)
{
    ContainerWalks::settle(record);
    const uint32_t hash = textHash(key);
    if (const RecordField* field = record.find(key.textView(), hash))
        std::swap(const_cast<RecordField*>(field)->value, value); // The old value dies after the change.
    else
        record.append(key, hash, std::move(value));
}

// Making

Value::Value(std::string_view text)
    : m_kind(Kind::Text)
{
    m_data.text = TextBody::make(text, hashText(text));
}

Value::Value(const char* text)
{
    if (text)
        *this = Value(std::string_view(text));
}

Value::Value(const String& text)
    : Value(std::string_view(text))
{
}

// Does not keep the object alive: once it is gone, object() reads null though the kind stays
// Handle. A null object makes no handle at all.
Value::Value(Object* object)
{
    if (!object)
        return;
    m_kind = Kind::Handle;
    m_data.handle = new HandleBody;
    m_data.handle->weak = object;
}

Value Value::owning(Ref<Object> object)
{
    Value value(object.get());
    if (value.isHandle())
        value.m_data.handle->owned = std::move(object);
    return value;
}

Value Value::function(ValueFunction function)
{
    Value value;
    value.m_kind = Kind::Handle;
    value.m_data.handle = new HandleBody;
    value.m_data.handle->function = std::move(function);
    return value;
}

Value Value::date(double msSince1970)
{
    Value value;
    value.m_kind = Kind::Date;
    value.m_data.number = msSince1970;
    return value;
}

Value Value::bytes(Bytes content)
{
    Value value;
    value.m_kind = Kind::Bytes;
    value.m_data.bytes = new BytesBody { 1, std::move(content) };
    return value;
}

Value Value::list(std::initializer_list<Value> items) { return list(std::vector<Value>(items)); }

Value Value::list(std::vector<Value> items)
{
    Value value;
    value.m_kind = Kind::List;
    value.m_data.list = new ListBody;
    value.m_data.list->items = std::move(items);
    return value;
}

Value Value::record(std::initializer_list<Field> fields)
{
    Value value;
    value.m_kind = Kind::Record;
    value.m_data.record = new RecordBody;
    value.m_data.record->fields.reserve(fields.size());
    // A key given twice keeps its first place and takes the later value.
    for (const Field& field : fields)
        ValueAccess::setField(*value.m_data.record, Value(field.first), field.second);
    return value;
}

void Value::destroy() noexcept
{
    if (m_kind == Kind::Text) {
        ::operator delete(m_data.text);
        return;
    }
    // Deep below, trees are taken apart with a list of what is still to do, not by recursion.
    static thread_local int depth = 0; // Servers of tests have values on a thread of their own.
    std::vector<Value> inner;
    // Elements are moved out without settling walks: a walk holds its container, so one that is
    // dying has none.
    const auto takeOutContainers = [&inner](const Value& container) {
        const auto take = [&inner](Value& value) {
            if (value.isList() || value.isRecord())
                inner.push_back(std::move(value));
        };
        if (container.m_kind == Kind::List) {
            for (Value& item : container.m_data.list->items)
                take(item);
        } else {
            for (RecordField& field : container.m_data.record->fields)
                take(field.value);
        }
    };
    // The outer levels die by plain recursion. From a depth of 64 on, nested containers are taken
    // out first, so that deleting the body meets none: of 1000 lists inside each other, the
    // recursion stops at the 65th and the others pass through the loop below.
    if (depth >= kDeepestRecursion && (isList() || isRecord()))
        takeOutContainers(*this);
    ++depth;
    switch (m_kind) {
    case Kind::Bytes:
        delete m_data.bytes;
        break;
    case Kind::Handle:
        delete m_data.handle;
        break;
    case Kind::List:
        delete m_data.list;
        break;
    case Kind::Record:
        delete m_data.record;
        break;
    default:
        break;
    }
    while (!inner.empty()) {
        const Value next = std::move(inner.back());
        inner.pop_back();
        // With other holders left, the container lives on and must keep its elements; just this
        // one reference falls away.
        if (*next.m_data.count == 1)
            takeOutContainers(next); // What dies with it now holds no container any more.
    }
    --depth;
}

// Conversions

bool Value::isFunction() const { return isHandle() && m_data.handle->function; }

// A text is false only when empty, so "0" is true. Empty containers and handles whose object has
// gone are true as well.
bool Value::toBool() const noexcept
{
    switch (m_kind) {
    case Kind::None:
        return false;
    case Kind::Bool:
        return m_data.flag;
    case Kind::Int:
        return m_data.integer != 0;
    case Kind::Number:
        return m_data.number != 0 && !std::isnan(m_data.number);
    case Kind::Text:
        return m_data.text->size != 0;
    default:
        return true;
    }
}

int32_t Value::toInt() const { return m_kind == Kind::Int ? m_data.integer : numberToInt(toNumber()); }

// What has no number of its own, the empty value included, gives NaN rather than 0;
// toNumber(fallback) builds on that.
double Value::toNumber() const
{
    switch (m_kind) {
    case Kind::Bool:
        return m_data.flag;
    case Kind::Int:
        return m_data.integer;
    case Kind::Number:
    case Kind::Date:
        return m_data.number;
    case Kind::Text:
        return textToNumber(m_data.text->view());
    default:
        return std::numeric_limits<double>::quiet_NaN();
    }
}

double Value::toNumber(double fallback) const
{
    const double number = toNumber();
    return std::isnan(number) ? fallback : number;
}

String Value::toText() const
{
    switch (m_kind) {
    case Kind::Bool:
        return m_data.flag ? "true" : "false";
    case Kind::Int:
        return String(IndexText(m_data.integer).view());
    case Kind::Number:
    case Kind::Date:
        return numberToText(m_data.number);
    case Kind::Text:
        return String(m_data.text->view());
    case Kind::List: {
        String text;
        int depth = 0; // Lists in lists may hold themselves; their inner texts end here.
        // Nested lists run into one flat text, and an item without text still gets its comma: 1,
        // [2, 3], none reads "1,2,3,". The length limit is asked only on entering an inner list.
        const std::function<void(const Value&)> add = [&](const Value& list) {
            bool isFirst = true;
            for (const Value& item : list.items()) {
                if (!std::exchange(isFirst, false))
                    text += ',';
                if (!item.isList())
                    text += item.toText();
                else if (depth < 16 && text.size() < kLongestListText) {
                    ++depth;
                    add(item);
                    --depth;
                }
            }
        };
        add(*this);
        return text;
    }
    default:
        return {};
    }
}

String Value::toText(std::string_view fallbackForNone) const
{
    return isNone() ? String(fallbackForNone) : toText();
}

// The view points into the shared body and lasts only while some Value holds it. Other kinds are
// not converted.
std::string_view Value::textView() const noexcept
{
    return m_kind == Kind::Text ? m_data.text->view() : std::string_view();
}

double Value::dateMs() const
{
    return m_kind == Kind::Date ? m_data.number : std::numeric_limits<double>::quiet_NaN();
}

Bytes& Value::bytesRef() const
{
    assert(isBytes());
    return m_data.bytes->content;
}

Object* Value::object() const noexcept
{
    return m_kind == Kind::Handle ? m_data.handle->weak.get() : nullptr;
}

Value Value::call(std::span<const Value> arguments) const
{
    if (!isFunction())
        return {};
    const Value alive = *this; // The function may drop its last holder.
    return m_data.handle->function(arguments);
}

bool Value::isSame(const Value& other) const
{
    if (m_kind != other.m_kind)
        return false;
    switch (m_kind) {
    case Kind::Bytes:
    case Kind::List:
    case Kind::Record:
        return m_data.count == other.m_data.count;
    case Kind::Handle:
        // Handles made apart are the same if they lead to one living object; functions and dead
        // handles must share the body.
        return m_data.handle == other.m_data.handle || (object() && object() == other.object());
    default:
        // No endless circle with ==, which settles the kinds that arrive here without calling
        // back.
        return *this == other;
    }
}

bool Value::operator==(const Value& other) const
{
    const auto isPlain
        = [](const Value& value) { return value.isBool() || value.isNumeric() || value.isText(); };
    // Two texts compare as texts, so "1" and "1.0" differ; other pairs of plain values compare as
    // numbers, so true equals 1.
    if (isText() && other.isText())
        return m_data.text == other.m_data.text
            || (m_data.text->hash == other.m_data.text->hash && textView() == other.textView());
    if (isPlain(*this) && isPlain(other))
        return toNumber() == other.toNumber();
    if (m_kind != other.m_kind)
        return false;
    if (isNone())
        return true;
    return isDate() ? m_data.number == other.m_data.number : isSame(other);
}

// Containers

Value Value::operator[](std::string_view key) const
{
    if (isRecord()) {
        // A missing key and a stored empty value read alike; has() tells them apart.
        const RecordField* field = m_data.record->find(key, hashText(key));
        return field ? field->value : Value();
    }
    return isList() ? at(listIndex(key)) : Value();
}

Value Value::operator[](const Value& key) const
{
    if (isRecord() && key.isText()) {
        const RecordField* field = m_data.record->find(key.textView(), ValueAccess::textHash(key));
        return field ? field->value : Value();
    }
    if (key.m_kind == Kind::Int)
        return at(key.m_data.integer);
    return key.isNone() ? Value() : (*this)[key.toText()];
}

Value Value::at(int64_t index) const
{
    if (isList()) {
        const auto& items = m_data.list->items;
        return index >= 0 && index < static_cast<int64_t>(items.size()) ? items[static_cast<size_t>(index)]
                                                                        : Value();
    }
    return isRecord() ? (*this)[IndexText(index).view()] : Value();
}

bool Value::has(const Value& key) const
{
    if (isRecord()) {
        const String text = key.toText();
        return !key.isNone() && m_data.record->find(text, hashText(text));
    }
    const int64_t index = isList() ? listIndex(key.toText()) : -1;
    return index >= 0 && index < size();
}

int Value::size() const noexcept
{
    switch (m_kind) {
    case Kind::Text:
        // Steps through the whole text on each call, so its cost grows with the length.
        return textUnits(m_data.text->view());
    case Kind::Bytes:
        return static_cast<int>(m_data.bytes->content.size());
    case Kind::List:
        return static_cast<int>(m_data.list->items.size());
    case Kind::Record:
        return static_cast<int>(m_data.record->fields.size());
    default:
        return 0;
    }
}

void Value::set(const Value& key, Value value) const
{
    if (isRecord() && !key.isNone()) {
        ValueAccess::setField(*m_data.record, key.isText() ? key : Value(key.toText()), std::move(value));
        return;
    }
    const int64_t index = isList() ? listIndex(key.toText()) : -1;
    // Keys that are no index, and values that are neither list nor record, end here without a
    // word. On a list of 3, index 5 is accepted and leaves 3 and 4 empty.
    if (index < 0 || index > size() + kLongestGap)
        return;
    ContainerWalks::settle(*m_data.list);
    auto& items = m_data.list->items;
    if (index >= static_cast<int64_t>(items.size()))
        items.resize(static_cast<size_t>(index) + 1);
    // The old value passes to the parameter and dies once the list is whole again.
    std::swap(items[static_cast<size_t>(index)], value);
}

bool Value::erase(const Value& key) const
{
    Value old; // Dies after the change.
    if (isList() && has(key)) {
        ContainerWalks::settle(*m_data.list);
        auto& items = m_data.list->items;
        const auto place = items.begin() + listIndex(key.toText());
        old = std::move(*place);
        items.erase(place);
        return true;
    }
    if (!isRecord() || key.isNone())
        return false;
    RecordBody& record = *m_data.record;
    const String text = key.toText();
    const uint32_t hash = hashText(text);
    // Not by the buckets: the change ends them, and making them anew costs more than this walk.
    const auto place = std::find_if(record.fields.begin(), record.fields.end(),
        [&](const RecordField& field) { return field.hash == hash && field.key.textView() == text; });
    if (place == record.fields.end())
        return false;
    // Settling only copies, so place stays valid; doing it after the search spares the copy on a
    // miss.
    ContainerWalks::settle(record);
    old = std::move(place->value);
    record.fields.erase(place);
    // Buckets hold positions, and the fields behind the erased one have moved up.
    record.buckets.clear();
    return true;
}

void Value::push(Value value) const
{
    if (!isList())
        return;
    ContainerWalks::settle(*m_data.list);
    m_data.list->items.push_back(std::move(value));
}

void Value::insert(int index, Value value) const
{
    if (!isList())
        return;
    ContainerWalks::settle(*m_data.list);
    auto& items = m_data.list->items;
    // A negative index inserts in front, one past the end appends.
    items.insert(items.begin() + std::clamp(index, 0, size()), std::move(value));
}

void Value::clear() const
{
    if (isList()) {
        ContainerWalks::settle(*m_data.list);
        // The list is empty before its elements die, so code run by their destructors finds it in
        // order.
        const auto old = std::exchange(m_data.list->items, {});
    } else if (isRecord()) {
        ContainerWalks::settle(*m_data.record);
        m_data.record->buckets.clear();
        const auto old = std::exchange(m_data.record->fields, {});
    }
}

int Value::indexOf(const Value& item) const
{
    if (!isList())
        return -1;
    const auto& items = m_data.list->items;
    // Compares with ==, so a plain value is found across kinds, say 1 where the list holds true,
    // while containers are found by identity.
    const auto place = std::find(items.begin(), items.end(), item);
    return place == items.end() ? -1 : static_cast<int>(place - items.begin());
}

std::vector<String> Value::keys() const
{
    std::vector<String> keys;
    for (const auto& entry : entries())
        keys.push_back(entry.key.toText());
    return keys;
}

// Copies lists and records all the way down; texts, bytes and handles stay shared with the
// original.
Value Value::copyValues() const
{
    std::unordered_map<const void*, Value> copies; // Of containers with several holders; each is copied once.
    const auto copy = [&copies](const auto& self, const Value& value) -> Value {
        const ListBody* const list = value.listBody();
        const RecordBody* const record = value.recordBody();
        if (!list && !record)
            return value;
        const Value result = list ? Value::list() : Value::record();
        // The copy is entered before its elements are made, so a container that holds itself finds
        // its own copy and the descent ends. A list held under two keys likewise stays one list in
        // the result. With a single holder there is one way to reach it, so the map is skipped.
        if (*value.m_data.count > 1)
            if (const auto [known, isNew] = copies.emplace(value.m_data.count, result); !isNew)
                return known->second;
        if (list) {
            result.listBody()->items.reserve(list->items.size());
            for (const Value& item : list->items)
                result.listBody()->items.push_back(self(self, item));
        } else {
            result.recordBody()->fields.reserve(record->fields.size());
            // The keys are unique already and bring their hashes, so append() can go without a
            // search.
            for (const RecordField& field : record->fields)
                result.recordBody()->append(field.key, field.hash, self(self, field.value));
        }
        return result;
    };
    return copy(copy, *this);
}
