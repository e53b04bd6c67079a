#pragma once

#include "platform/value/Object.h"

#include <concepts>
#include <functional>
#include <initializer_list>
#include <memory>
#include <span>
#include <vector>

class Value;
struct RecordBody;
struct ListBody;
struct TextBody;

using Bytes = std::vector<uint8_t>;
using ValueFunction = std::function<Value(std::span<const Value> arguments)>;

template <class T>
concept WholeNumber = std::integral<T> && !std::same_as<T, bool>;
template <class T>
concept NoObject = !KindOf<T, Object>;

// The one dynamic value: tables, replies, event payloads and panel arguments are made of it.
// Lists, records and bytes are shared by reference, so changing operations are const: they change what is
// shared. Reading what is not there gives none, never an error; writing into something that cannot hold it
// does nothing.
class Value {
public:
    enum class Kind : uint8_t { None, Bool, Int, Number, Text, Date, Bytes, List, Record, Handle };
    using Field = std::pair<std::string_view, Value>;

    Value() noexcept { }
    Value(std::nullptr_t) noexcept { }
    Value(std::same_as<bool> auto flag) noexcept
        : m_kind(Kind::Bool)
    {
        m_data.flag = flag;
    }
    // Whole numbers beyond 32 bits become numbers.
    Value(WholeNumber auto number) noexcept
    {
        if (std::in_range<int32_t>(number)) {
            m_kind = Kind::Int;
            m_data.integer = static_cast<int32_t>(number);
        } else {
            m_kind = Kind::Number;
            m_data.number = static_cast<double>(number);
        }
    }
    Value(std::floating_point auto number) noexcept
        : m_kind(Kind::Number)
    {
        m_data.number = static_cast<double>(number);
    }
    Value(std::string_view text);
    Value(const char* text);
    Value(const String& text);
    // Handles of objects are weak: a payload never keeps a view alive. owning() keeps it.
    Value(Object* object);
    template <KindOf<Object> T>
    Value(const Ref<T>& object)
        : Value(static_cast<Object*>(object.get()))
    {
    }
    template <NoObject T> Value(T*) = delete; // Would become a bool.

    static Value owning(Ref<Object> object);
    static Value function(ValueFunction function);
    static Value date(double msSince1970);
    static Value bytes(Bytes content = {});
    static Value list(std::initializer_list<Value> items = {});
    static Value list(std::vector<Value> items);
    static Value record(std::initializer_list<Field> fields = {});

    Value(const Value& other) noexcept
        : m_kind(other.m_kind)
        , m_data(other.m_data)
    {
        retain();
    }
    Value(Value&& other) noexcept
        : m_kind(std::exchange(other.m_kind, Kind::None))
        , m_data(other.m_data)
    {
    }
    Value& operator=(const Value& other) noexcept
    {
        Value copy(other);
        swap(copy);
        return *this;
    }
    Value& operator=(Value&& other) noexcept
    {
        Value moved(std::move(other));
        swap(moved);
        return *this;
    }
    ~Value() { release(); }
    void swap(Value& other) noexcept
    {
        std::swap(m_kind, other.m_kind);
        std::swap(m_data, other.m_data);
    }

    // What it is
    Kind kind() const noexcept { return m_kind; }
    bool isNone() const noexcept { return m_kind == Kind::None; }
    bool isBool() const noexcept { return m_kind == Kind::Bool; }
    bool isNumeric() const noexcept { return m_kind == Kind::Int || m_kind == Kind::Number; }
    bool isText() const noexcept { return m_kind == Kind::Text; }
    bool isDate() const noexcept { return m_kind == Kind::Date; }
    bool isBytes() const noexcept { return m_kind == Kind::Bytes; }
    bool isList() const noexcept { return m_kind == Kind::List; }
    bool isRecord() const noexcept { return m_kind == Kind::Record; }
    bool isHandle() const noexcept { return m_kind == Kind::Handle; }
    bool isFunction() const;

    // Conversions. False are none, false, 0, NaN and "".
    explicit operator bool() const noexcept { return toBool(); }
    bool toBool() const noexcept;
    int32_t toInt() const; // Cut toward zero, wrapped into 32 bits; what is no number gives 0.
    double toNumber() const; // None and text that is no number give NaN; a date gives its ms.
    double toNumber(double fallback) const; // The same, with the fallback in place of NaN.
    String toText() const; // None gives "", lists their texts with commas between.
    String toText(std::string_view fallbackForNone) const;
    std::string_view textView() const noexcept; // "" but for text. Valid as long as the value.
    double dateMs() const; // NaN for what is no date.
    Bytes& bytesRef() const; // The shared bytes; only for isBytes().
    Object* object() const noexcept; // Null for gone objects and what is no handle.
    template <class T> T* as() const noexcept { return dynamic_cast<T*>(object()); }
    Value call(std::span<const Value> arguments) const; // None for what is no function.
    template <std::convertible_to<Value>... Arguments> Value call(Arguments&&... arguments) const
    {
        const std::vector<Value> list { Value(std::forward<Arguments>(arguments))... };
        return call(std::span<const Value>(list));
    }

    // Loose equality: 100 equals "100"; lists, records, bytes and handles equal only themselves.
    bool operator==(const Value& other) const;
    // The same list, record, bytes or object; for plain kinds the same kind and content.
    bool isSame(const Value& other) const;

    // Reading lists and records. A number stands for its decimal text: 2 and "2" find the same entry, in
    // lists too.
    Value operator[](std::string_view key) const;
    Value operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    Value operator[](const String& key) const { return (*this)[std::string_view(key)]; }
    Value operator[](std::integral auto index) const { return at(static_cast<int64_t>(index)); }
    Value operator[](const Value& key) const;
    Value at(int64_t index) const;
    bool has(const Value& key) const; // The key is there, even if it holds none.
    int size() const noexcept; // Entries of a list or record, bytes, UTF-16 units of a text; else 0.
    bool isEmpty() const noexcept { return size() == 0; }

    // Changing lists and records. Writing past a list's end lengthens it; the gap reads none.
    void set(const Value& key, Value value) const;
    bool erase(const Value& key) const; // In a list the later entries move up.
    void push(Value value) const;
    void insert(int index, Value value) const; // The index is held to 0..size.
    void clear() const;
    int indexOf(const Value& item) const; // By loose equality; -1 when missing.
    bool holds(const Value& item) const { return indexOf(item) >= 0; }

    // Walks the entries as they stand when the walk begins; the container may change meanwhile.
    // for (const auto& [key, value] : table.entries()) ...  The key of a list entry is its index.
    // for (const auto& item : list.items()) ...
    struct Entry;
    class Entries;
    class Items;
    Entries entries() const;
    Items items() const;
    std::vector<String> keys() const;

    // A deep copy of lists and records, with objects shared. See Amf3.h for clone(), which turns objects into
    // records.
    Value copyValues() const;

    ListBody* listBody() const noexcept { return m_kind == Kind::List ? m_data.list : nullptr; }
    RecordBody* recordBody() const noexcept { return m_kind == Kind::Record ? m_data.record : nullptr; }

private:
    friend class ValueAccess; // The codecs build containers in place.

    struct BytesBody;
    struct HandleBody;

    bool isShared() const noexcept { return m_kind >= Kind::Text && m_kind != Kind::Date; }
    void retain() const noexcept
    {
        if (isShared())
            ++*m_data.count;
    }
    void release() noexcept
    {
        if (isShared() && --*m_data.count == 0)
            destroy();
    }
    void destroy() noexcept;

    Kind m_kind = Kind::None;
    union Data {
        bool flag;
        int32_t integer;
        double number;
        uint32_t* count; // Every shared body begins with its reference count.
        TextBody* text;
        BytesBody* bytes;
        ListBody* list;
        RecordBody* record;
        HandleBody* handle;
    } m_data {};
};

struct Value::Entry {
    Value key;
    Value value;
};

// A walk reads the container itself until somebody changes it; then it goes on with a copy of what stood
// there.
template <class Element> class ContainerWalk {
public:
    explicit ContainerWalk(Value container);
    ~ContainerWalk();
    ContainerWalk(const ContainerWalk&) = delete;
    ContainerWalk& operator=(const ContainerWalk&) = delete;

protected:
    friend struct ContainerWalks;
    const std::vector<Element>& elements() const { return m_copy ? *m_copy : *m_live; }

    Value m_container;
    const std::vector<Element>* m_live = nullptr;
    std::shared_ptr<const std::vector<Element>> m_copy;
    ContainerWalk* m_next = nullptr;
    ContainerWalk** m_link = nullptr; // What points at this one.
};

// A field of a record; the key's text is shared by all records that were read together.
struct RecordField {
    Value key;
    uint32_t hash;
    Value value;
};

class Value::Entries : ContainerWalk<RecordField>, ContainerWalk<Value> {
public:
    explicit Entries(const Value& container)
        : ContainerWalk<RecordField>(container.isRecord() ? container : Value())
        , ContainerWalk<Value>(container.isList() ? container : Value())
        , m_isList(container.isList())
    {
    }
    size_t size() const
    {
        return m_isList ? ContainerWalk<Value>::elements().size()
                        : ContainerWalk<RecordField>::elements().size();
    }
    Entry operator[](size_t index) const
    {
        if (m_isList)
            return { Value(index), ContainerWalk<Value>::elements()[index] };
        const RecordField& field = ContainerWalk<RecordField>::elements()[index];
        return { field.key, field.value };
    }
    struct Iterator {
        const Entries* walk;
        size_t index;
        Entry operator*() const { return (*walk)[index]; }
        Iterator& operator++()
        {
            ++index;
            return *this;
        }
        bool operator!=(const Iterator& other) const { return index != other.index; }
    };
    Iterator begin() const { return { this, 0 }; }
    Iterator end() const { return { this, size() }; }

private:
    bool m_isList;
};

class Value::Items : ContainerWalk<Value> {
public:
    explicit Items(const Value& list)
        : ContainerWalk(list.isList() ? list : Value())
    {
    }
    size_t size() const { return elements().size(); }
    struct Iterator {
        const Items* walk;
        size_t index;
        Value operator*() const { return walk->elements()[index]; }
        Iterator& operator++()
        {
            ++index;
            return *this;
        }
        bool operator!=(const Iterator& other) const { return index != other.index; }
    };
    Iterator begin() const { return { this, 0 }; }
    Iterator end() const { return { this, size() }; }
};

inline Value::Entries Value::entries() const { return Entries(*this); }
inline Value::Items Value::items() const { return Items(*this); }

// Shortest decimal that reads back equal, whole numbers without a point: 7, 0.5.
String numberToText(double number);
// Fixed decimals, halves away from zero on the exact value of the double: (0.125, 2) gives "0.13", (1.005, 2)
// "1.00".
String fixedText(double number, int decimals);
// The same rounding as a number.
double roundTo(double number, int decimals);
// NaN for what is no number; blanks around are allowed, "0x10" is 16, "" is NaN.
double textToNumber(std::string_view text);
// Cut toward zero, then wrapped into 32 bits; NaN and infinities give 0.
int32_t numberToInt(double number);
