/*
 * Turns values into AMF3 bytes and back. Reader and Writer each walk a value recursively, and both
 * number texts, shared values and traits in the order of the stream. A reference is nothing but
 * such a number, so the two sides must count alike, even for what is never referred to. The
 * numbers start anew with each call of readAmf3 or appendAmf3. A failure in the Reader sticks and
 * is asked for once at the end, while the Writer hands false up through every level and appendAmf3
 * then cuts the bytes back.
 */
#include "platform/value/Amf3.h"

#include "platform/value/ClassRegistry.h"
#include "platform/value/RecordBuilder.h"
#include "platform/value/TextUnits.h"

#include <bit>

namespace {

constexpr int kMaxDepth = 256;
constexpr uint64_t kMostValues = 10'000'000; // Each counts as often as it is referred to.
constexpr uint32_t kMaxCount = (1u << 28) - 1; // What a length with its flag can say.

enum class Marker : uint8_t {
    Undefined = 0,
    Null = 1,
    False = 2,
    True = 3,
    Integer = 4,
    Double = 5,
    String = 6,
    Date = 8,
    Array = 9,
    Object = 10,
    ByteArray = 12,
};

// Gathers all bytes with OR and looks at their top bits once at the end: a single byte of 0x80 or
// more leaves its bit set. The last few bytes all fall into the lowest byte, which the mask covers
// too.
bool isAscii(std::string_view text)
{
    uint64_t bits = 0;
    const char* data = text.data();
    size_t rest = text.size();
    for (; rest >= 8; rest -= 8, data += 8) {
        uint64_t word;
        std::memcpy(&word, data, sizeof word);
        bits |= word;
    }
    for (; rest > 0; --rest, ++data)
        bits |= static_cast<uint8_t>(*data);
    return !(bits & 0x8080808080808080);
}

class Reader {
public:
    explicit Reader(ByteView bytes)
        : m_next(bytes.data())
        , m_end(bytes.data() + bytes.size())
    {
    }

    // After a failure the values read so far are of no use.
    Value read();
    bool hasFailed() const { return m_hasFailed; }
    const uint8_t* position() const { return m_next; }

private:
    struct Traits {
        bool isDynamic = false;
        std::vector<Value> names;
        Value shape; // None if a name comes twice.
    };
    struct Shared {
        Value value; // None while a container is still being read.
        uint64_t size = 1; // In values, when everything below is written out.
        int levels = 0; // Of containers, itself included.
    };

    // Few bytes can stand for more values, or deeper ones, than whoever walks them could bear.
    bool admit(uint64_t values)
    {
        // A list of 1000 numbers has a size of 1001, and each reference to it costs 1002 with the
        // one that read() admits, so ten thousand references pass the limit though they take few
        // bytes.
        m_size += values;
        return m_size <= kMostValues || (fail(), false);
    }
    size_t left() const { return static_cast<size_t>(m_end - m_next); }
    // Moving to the end makes each later readByte fail as well, so loops run out by themselves and
    // few callers need to check. The none it returns can be passed on directly.
    Value fail()
    {
        m_hasFailed = true;
        m_next = m_end;
        return {};
    }
    uint8_t readByte() { return m_next < m_end ? *m_next++ : (fail(), uint8_t(0)); }
    uint32_t readU29();
    double readDouble();
    Value readString();
    // False at the empty name that ends the named entries.
    bool readName(Value& name);

    // For kinds that can be referred to: the length or flags of a new one, or empty with the value referred
    // to.
    std::optional<uint32_t> readHeader(Value& known);
    // The number is taken before the contents are read, because the Writer also numbers a
    // container ahead of what it holds. A reference from inside to the container itself finds none
    // here, so reading makes no cycle. Callers keep the index, as the table may move while it
    // grows.
    size_t beginShared()
    {
        m_shared.emplace_back();
        return m_shared.size() - 1;
    }
    // Expects sizeBefore from after the container's own admit, hence the 1, and m_levels as the
    // deepest of what it holds. For [1, [2]] the inner list gets size 2 and one level, the outer
    // one size 4 and two levels.
    Value finishShared(size_t place, Value container, uint64_t sizeBefore)
    {
        m_shared[place] = { std::move(container), 1 + m_size - sizeBefore, ++m_levels };
        return m_shared[place].value;
    }

    Value readDate();
    Value readBytes();
    Value readArray();
    Value readObject();
    size_t readTraits(uint32_t header);

    const uint8_t* m_next;
    const uint8_t* m_end;
    bool m_hasFailed = false;
    int m_depth = 0;
    int m_levels = 0; // Of the deepest container so far in the one that is being read.
    uint64_t m_size = 0; // Of all values so far, written out.
    std::vector<Value> m_strings;
    std::vector<Shared> m_shared;
    std::vector<Traits> m_traits;
    RecordShapes m_shapes;
};

// Up to three bytes give seven bits each, their top bit saying that another follows; a fourth
// gives all eight, which makes 29 bits. The bytes 0x81 0x00 read as 1 << 7 | 0, which is 128.
uint32_t Reader::readU29()
{
    uint32_t number = 0;
    for (int index = 0; index < 3; ++index) {
        const uint8_t byte = readByte();
        number = number << 7 | (byte & 0x7F);
        if (byte < 0x80)
            return number;
    }
    return number << 8 | readByte();
}

double Reader::readDouble()
{
    if (left() < 8) {
        fail();
        return 0;
    }
    uint64_t bits;
    // The address may be unaligned, so the bits are copied; the swap below turns the big-endian
    // stream into the order of a little-endian machine.
    std::memcpy(&bits, m_next, sizeof bits);
    m_next += sizeof bits;
    return std::bit_cast<double>(__builtin_bswap64(bits));
}

Value Reader::readString()
{
    const uint32_t header = readU29();
    const uint32_t length = header >> 1;
    // Without the flag the rest of the header is the number of an earlier text, not a length.
    if (!(header & 1))
        return length < m_strings.size() ? m_strings[length] : fail();
    if (length > left())
        return fail();
    // The empty text gets no number, just as in writeText; with one, all later references would be
    // off by one.
    if (length == 0)
        return m_hasFailed ? Value() : Value("");
    const std::string_view bytes = textOf({ m_next, length });
    m_next += length;
    // ASCII is valid UTF-8 as it stands, so only other texts go through validUtf8.
    m_strings.push_back(isAscii(bytes) ? Value(bytes) : Value(validUtf8(bytes)));
    return m_strings.back();
}

bool Reader::readName(Value& name)
{
    // A 1 is the header of a text of length zero that stands in place.
    if (m_next < m_end && *m_next == 1) { // Ends each record, so it makes no text.
        ++m_next;
        return false;
    }
    name = readString();
    // The empty name can also come in a longer form, such as 0x80 0x01, which reads as the same
    // header. A failure ends the names too.
    return !m_hasFailed && !name.textView().empty();
}

std::optional<uint32_t> Reader::readHeader(Value& known)
{
    const uint32_t header = readU29();
    if (header & 1)
        return header >> 1;
    if (header >> 1 >= m_shared.size()) {
        fail();
        return {};
    }
    const Shared& shared = m_shared[header >> 1];
    // A reference is as deep as what it stands for, so the container around it has to count those
    // levels as its own.
    m_levels = std::max(m_levels, shared.levels);
    // For a container m_depth already includes the reference itself, and so do its levels, hence
    // the one more. At depth 200 a shared value of 57 levels reaches 256 and passes; one of 58
    // fails.
    if (m_depth + shared.levels > kMaxDepth + 1)
        fail();
    else if (admit(shared.size))
        known = shared.value;
    // The callers return known as it is, so after a failure they give none.
    return {};
}

Value Reader::readDate()
{
    Value known;
    // Only the flag of the header matters for a date; its other bits are ignored.
    if (!readHeader(known))
        return known;
    return m_shared.emplace_back(Shared { Value::date(readDouble()) }).value;
}

Value Reader::readBytes()
{
    Value known;
    const auto length = readHeader(known);
    if (!length)
        return known;
    if (*length > left())
        return fail();
    const uint8_t* begin = m_next;
    m_next += *length;
    return m_shared.emplace_back(Shared { Value::bytes(Bytes(begin, m_next)) }).value;
}

Value Reader::readArray()
{
    Value known;
    const auto length = readHeader(known);
    if (!length)
        return known;
    const size_t place = beginShared();
    const uint64_t sizeBefore = m_size;

    std::vector<std::pair<Value, Value>> named;
    for (Value name; readName(name);) {
        Value value = read();
        named.emplace_back(std::move(name), std::move(value));
    }
    // Each item takes at least one byte, so a length beyond the bytes left cannot be true. The
    // check has to come before reserve, or a few bytes could ask for a huge block of memory.
    if (*length > std::min<uint64_t>(left(), kMostValues))
        return fail();
    std::vector<Value> items;
    items.reserve(*length);
    for (uint32_t index = 0; index < *length && !m_hasFailed; ++index)
        items.push_back(read());

    if (named.empty())
        return finishShared(place, Value::list(std::move(items)), sizeBefore);
    // A list has no room for names, so an array with named entries becomes a record. The items go
    // in first, under their index, although the stream has the names ahead of them.
    const Value record = Value::record();
    for (size_t index = 0; index < items.size(); ++index)
        record.set(index, std::move(items[index]));
    for (auto& [name, value] : named)
        ValueAccess::setField(*record.recordBody(), name, std::move(value));
    return finishShared(place, record, sizeBefore);
}

// readHeader has already taken off the lowest bit. The 0x0B that beginRecord writes arrives as 5:
// bit 0 says that the traits follow, bit 2 that fields of any name come after the declared ones,
// and the count above them is 0. With bit 0 clear, the rest is the number of earlier traits.
size_t Reader::readTraits(uint32_t header)
{
    if (!(header & 1)) {
        if (header >> 1 >= m_traits.size())
            fail();
        return header >> 1;
    }
    const uint32_t count = header >> 3;
    if (header & 2 || count > left() || !admit(count)) { // A class that writes itself in a form of its own.
        fail();
        return 0;
    }
    Traits traits { .isDynamic = (header & 4) != 0 };
    // The name is dropped but must still be read, since it may take a number among the texts.
    readString(); // The class: typed objects read as plain records.
    traits.names.reserve(count);
    traits.shape = Value::record();
    for (uint32_t index = 0; index < count && !m_hasFailed; ++index) {
        traits.names.push_back(readString());
        if (!m_hasFailed)
            ValueAccess::setField(*traits.shape.recordBody(), traits.names.back(), {});
    }
    // The names a, b, a make a shape of two fields for three names, so places in the two no longer
    // match and the shape is given up.
    if (static_cast<size_t>(traits.shape.size()) != traits.names.size())
        traits.shape = {};
    m_traits.push_back(std::move(traits));
    return m_traits.size() - 1;
}

Value Reader::readObject()
{
    Value known;
    const auto header = readHeader(known);
    if (!header)
        return known;
    const size_t traits = readTraits(*header);
    // After a failure the number may lie outside the table, so it must not be used below.
    if (m_hasFailed)
        return {};
    const size_t place = beginShared();
    const uint64_t sizeBefore = m_size;
    RecordBuilder record(m_shapes, m_traits[traits].shape);
    // Reading a value may move the table of traits.
    const size_t count = m_traits[traits].names.size();
    for (size_t index = 0; index < count && !m_hasFailed; ++index) {
        Value value = read();
        record.add(m_traits[traits].names[index], std::move(value));
    }
    if (m_traits[traits].isDynamic) {
        for (Value name; readName(name);)
            record.add(name, read());
    }
    return finishShared(place, record.finish(), sizeBefore);
}

Value Reader::read()
{
    if (!admit(1))
        return {};
    const auto marker = static_cast<Marker>(readByte());
    switch (marker) {
    case Marker::Undefined:
    case Marker::Null:
        return {};
    case Marker::False:
        return false;
    case Marker::True:
        return true;
    case Marker::Integer:
        // The left shift brings bit 28 to the place of the sign and the right shift spreads it:
        // 0x1FFFFFFF becomes -8 and then -1.
        return static_cast<int32_t>(readU29() << 3) >> 3;
    case Marker::Double:
        return readDouble();
    case Marker::String:
        return readString();
    case Marker::Date:
        return readDate();
    case Marker::ByteArray:
        return readBytes();
    case Marker::Array:
    case Marker::Object: {
        // Reading recurses for each container, so this bounds the stack that nested input can use
        // up.
        if (m_depth == kMaxDepth)
            return fail();
        ++m_depth;
        // The levels of this container are measured from zero and then joined with those of its
        // neighbours by the larger one. Without this, a flat list after a deep one would be noted
        // as deep.
        const int levelsBeside = std::exchange(m_levels, 0);
        Value value = marker == Marker::Array ? readArray() : readObject();
        m_levels = std::max(m_levels, levelsBeside);
        --m_depth;
        return value;
    }
    }
    // Bytes without a case, such as 7 or 11, count as bad data.
    return fail();
}

// Numbers what was written, by identity or by text.
class Numbering {
public:
    // Looks through neighbouring slots from the place of the hash until it meets a match or a free
    // one. Growing first keeps the table at most half full, so a free slot exists: 64 slots take
    // 32 entries, and the next search doubles them. It also means that add needs no room of its
    // own, but no other search may come between a search and its add.
    template <class Equal> uint32_t* find(uint32_t hash, Equal equal)
    {
        if (m_slots.size() < (m_used + 1) * 2)
            grow();
        size_t index = hash & (m_slots.size() - 1);
        while (m_slots[index].number != kFree && !(m_slots[index].hash == hash && equal(m_slots[index])))
            index = (index + 1) & (m_slots.size() - 1);
        m_found = &m_slots[index];
        return m_found->number == kFree ? nullptr : &m_found->number;
    }
    // In the place that the last search ended at.
    void add(uint32_t hash, const void* key, uint32_t number)
    {
        *m_found = { key, hash, number };
        ++m_used;
    }

    struct Slot {
        const void* key = nullptr;
        uint32_t hash = 0;
        uint32_t number = kFree;
    };

private:
    static constexpr uint32_t kFree = UINT32_MAX;

    void grow()
    {
        // Sizes start at 64 and double, so they stay powers of two, which the masks rely on. The
        // entries differ from each other, so moving them needs only free slots and no comparison.
        std::vector<Slot> old(std::max<size_t>(64, m_slots.size() * 2));
        std::swap(old, m_slots);
        for (const Slot& slot : old) {
            if (slot.number == kFree)
                continue;
            size_t index = slot.hash & (m_slots.size() - 1);
            while (m_slots[index].number != kFree)
                index = (index + 1) & (m_slots.size() - 1);
            m_slots[index] = slot;
        }
    }

    std::vector<Slot> m_slots;
    size_t m_used = 0;
    Slot* m_found = nullptr;
};

class Writer {
public:
    explicit Writer(Bytes& bytes)
        : m_bytes(bytes)
    {
    }

    bool write(const Value& value);

private:
    void writeMarker(Marker marker) { m_bytes.push_back(static_cast<uint8_t>(marker)); }
    void writeU29(uint32_t number);
    void writeDouble(double number);
    bool writeText(const Value& text);

    // Writes a reference if this was written before. An open container is a cycle.
    enum class Known { No, Yes, Open };
    Known writeReference(const void* identity, uint32_t holders);

    bool writeBytes(const Value& value);
    bool writeList(const ListBody& list);
    bool writeRecord(const RecordBody& record);
    bool writeObject(const Object& object);
    bool writeField(const Value& name, const Value& value);
    bool writeDeclared(const RecordBody& record);
    static bool isWritten(const Value& value);
    void beginRecord();

    Bytes& m_bytes;
    int m_depth = 0;
    uint32_t m_sharedCount = 0;
    uint32_t m_textCount = 0;
    uint32_t m_traitsCount = 0;
    std::optional<uint32_t> m_recordTraits; // Their number, once written.
    Numbering m_shared;
    Numbering m_texts;
    std::vector<const void*> m_open; // Containers being written that somebody else holds too.
    std::vector<Value> m_kept; // What objects gave, so that no address comes twice.
};

// The counterpart of readU29, for numbers below 1 << 29. 128 becomes 0x81 0x00, and 0x200000, the
// first to need four bytes, becomes 0x80 0xC0 0x80 0x00; the last byte then holds eight bits, so
// the other shifts are 8, 15 and 22.
void Writer::writeU29(uint32_t number)
{
    if (number >= 0x200000) {
        const std::array<uint8_t, 4> bytes { static_cast<uint8_t>(number >> 22 | 0x80),
            static_cast<uint8_t>(number >> 15 | 0x80), static_cast<uint8_t>(number >> 8 | 0x80),
            static_cast<uint8_t>(number) };
        m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
        return;
    }
    if (number >= 0x4000)
        m_bytes.push_back(static_cast<uint8_t>(number >> 14 | 0x80));
    if (number >= 0x80)
        m_bytes.push_back(static_cast<uint8_t>(number >> 7 | 0x80));
    m_bytes.push_back(static_cast<uint8_t>(number & 0x7F));
}

void Writer::writeDouble(double number)
{
    const uint64_t bits = __builtin_bswap64(std::bit_cast<uint64_t>(number));
    const auto* first = reinterpret_cast<const uint8_t*>(&bits);
    m_bytes.insert(m_bytes.end(), first, first + sizeof bits);
}

bool Writer::writeText(const Value& text)
{
    const std::string_view view = text.textView();
    if (view.size() > kMaxCount)
        return false;
    if (view.empty()) {
        m_bytes.push_back(1);
        return true;
    }
    const uint32_t hash = ValueAccess::textHash(text);
    const void* body = ValueAccess::identity(text);
    // Equal texts share a number even when they are separate bodies; comparing addresses first
    // saves comparing characters. The table holds bare addresses, so each text passed in must live
    // as long as the Writer.
    const uint32_t* number = m_texts.find(hash, [&](const Numbering::Slot& slot) {
        return slot.key == body || static_cast<const TextBody*>(slot.key)->view() == view;
    });
    if (number) {
        writeU29(*number << 1);
        return true;
    }
    m_texts.add(hash, body, m_textCount++);
    writeU29(static_cast<uint32_t>(view.size()) << 1 | 1);
    const ByteView bytes = bytesOf(view);
    m_bytes.insert(m_bytes.end(), bytes.begin(), bytes.end());
    return true;
}

Writer::Known Writer::writeReference(const void* identity, uint32_t holders)
{
    const uint32_t number = m_sharedCount;
    if (holders > 1) { // What has one holder cannot come twice.
        const auto address = reinterpret_cast<uintptr_t>(identity);
        // find uses the low bits of the hash, and those of addresses are much alike through
        // alignment. The upper half of the product spreads them.
        const auto hash = static_cast<uint32_t>((address * 0x9E3779B97F4A7C15u) >> 32);
        const auto isSame = [&](const Numbering::Slot& slot) { return slot.key == identity; };
        if (const uint32_t* known = m_shared.find(hash, isSame)) {
            // The Reader would give none for a reference to a container that is still open, so the
            // write is refused instead of losing the cycle silently.
            if (std::find(m_open.begin(), m_open.end(), identity) != m_open.end())
                return Known::Open;
            writeU29(*known << 1);
            return Known::Yes;
        }
        m_shared.add(hash, identity, number);
    }
    // Counts also what was not noted in the table, because the Reader numbers it all the same: if
    // the second of three lists has one holder, the third is still number 2.
    ++m_sharedCount;
    return Known::No;
}

bool Writer::writeBytes(const Value& value)
{
    const Bytes& content = value.bytesRef();
    if (content.size() > kMaxCount)
        return false;
    writeMarker(Marker::ByteArray);
    if (writeReference(ValueAccess::identity(value), ValueAccess::holders(value)) == Known::No) {
        writeU29(static_cast<uint32_t>(content.size()) << 1 | 1);
        m_bytes.insert(m_bytes.end(), content.begin(), content.end());
    }
    return true;
}

bool Writer::writeList(const ListBody& list)
{
    if (list.items.size() > kMaxCount)
        return false;
    writeU29(static_cast<uint32_t>(list.items.size()) << 1 | 1);
    m_bytes.push_back(1); // No named entries.
    for (const Value& item : list.items)
        if (!write(item))
            return false;
    return true;
}

void Writer::beginRecord()
{
    if (m_recordTraits) {
        // Bit 0 says that the object itself follows, and the clear bit 1 that its traits are a
        // reference.
        writeU29(*m_recordTraits << 2 | 1);
        return;
    }
    // No fields are declared, so one set of traits serves all records and objects that come this
    // way.
    m_recordTraits = m_traitsCount++;
    writeU29(0x0B); // Fields of any name, none declared.
    m_bytes.push_back(1); // No class name.
}

// Objects that registered no fields are left out.
bool Writer::isWritten(const Value& value)
{
    return !value.isHandle()
        || (value.object() && !ClassRegistry::instance().fieldsOf(*value.object()).empty());
}

bool Writer::writeField(const Value& name, const Value& value)
{
    // Leaving a field out counts as success; only a field that could not be written gives false.
    return !isWritten(value) || (writeText(name) && write(value));
}

// A field named "" would end the record, so here all fields are declared ahead.
bool Writer::writeDeclared(const RecordBody& record)
{
    // The count stands ahead of the fields, so those to be written are picked first. Names and
    // values then go out in two passes over the same order, by which the Reader pairs them.
    std::vector<const RecordField*> fields;
    for (const RecordField& field : record.fields)
        if (isWritten(field.value))
            fields.push_back(&field);
    // These traits are not referred to again, but they take a number, and the one beginRecord
    // notes later depends on it.
    ++m_traitsCount;
    // Two fields give 2 << 4 | 3, which is 0x23: object and traits both follow, and there are no
    // fields beyond the declared ones.
    writeU29(static_cast<uint32_t>(fields.size()) << 4 | 3);
    m_bytes.push_back(1); // No class name.
    return std::all_of(fields.begin(), fields.end(), [this](auto* field) { return writeText(field->key); })
        && std::all_of(fields.begin(), fields.end(), [this](auto* field) { return write(field->value); });
}

bool Writer::writeRecord(const RecordBody& record)
{
    const uint32_t emptyHash = hashText("");
    // Comparing the hash first avoids looking at the text of nearly every field.
    const auto isNameless
        = [&](const RecordField& field) { return field.hash == emptyHash && field.key.textView().empty(); };
    if (std::any_of(record.fields.begin(), record.fields.end(), isNameless))
        return writeDeclared(record);
    beginRecord();
    for (const RecordField& field : record.fields)
        if (!writeField(field.key, field.value))
            return false;
    m_bytes.push_back(1);
    return true;
}

bool Writer::writeObject(const Object& object)
{
    beginRecord();
    for (const ClassField& field : ClassRegistry::instance().fieldsOf(object)) {
        // These are copies and not references into m_kept, which may move when objects further
        // down add to it.
        const Value name = m_kept.emplace_back(field.name);
        const Value value = m_kept.emplace_back(field.read(object));
        if (!writeField(name, value))
            return false;
    }
    m_bytes.push_back(1);
    return true;
}

bool Writer::write(const Value& value)
{
    switch (value.kind()) {
    case Value::Kind::None:
        writeMarker(Marker::Null);
        return true;
    case Value::Kind::Bool:
        writeMarker(value.toBool() ? Marker::True : Marker::False);
        return true;
    case Value::Kind::Int: {
        const int32_t number = value.toInt();
        // An integer has 29 bits with its sign, from -268435456 to 268435455; others go out as
        // doubles, which hold any int32_t exactly. The mask drops the upper copies of the sign, so
        // -1 becomes 0x1FFFFFFF.
        if (number < -(1 << 28) || number >= 1 << 28) {
            writeMarker(Marker::Double);
            writeDouble(number);
        } else {
            writeMarker(Marker::Integer);
            writeU29(static_cast<uint32_t>(number) & 0x1FFFFFFF);
        }
        return true;
    }
    case Value::Kind::Number:
        writeMarker(Marker::Double);
        writeDouble(value.toNumber());
        return true;
    case Value::Kind::Text:
        writeMarker(Marker::String);
        return writeText(value);
    case Value::Kind::Date:
        writeMarker(Marker::Date);
        m_bytes.push_back(1);
        writeDouble(value.dateMs());
        // A date is written in full each time, yet the Reader gives it a number, so it must be
        // counted here.
        ++m_sharedCount;
        return true;
    case Value::Kind::Bytes:
        return writeBytes(value);
    case Value::Kind::List:
    case Value::Kind::Record:
    case Value::Kind::Handle:
        break;
    }

    const Object* object = value.object();
    if (!isWritten(value)) {
        writeMarker(Marker::Null); // In a list it keeps its place.
        return true;
    }
    const void* identity = object ? object : ValueAccess::identity(value);
    // The holders of an object are not asked for: it is taken as held by many, so it is looked up
    // each time and noted as open while its fields are written.
    const uint32_t holders = object ? UINT32_MAX : ValueAccess::holders(value);
    writeMarker(value.isList() ? Marker::Array : Marker::Object);
    switch (writeReference(identity, holders)) {
    case Known::Yes:
        return true;
    case Known::Open:
        return false;
    case Known::No:
        break;
    }
    // Checked after the reference, so a container that was written before can still be referred to
    // at this depth.
    if (m_depth == kMaxDepth)
        return false;
    ++m_depth;
    if (holders > 1)
        m_open.push_back(identity);
    const bool isDone = value.isList() ? writeList(*value.listBody())
        : value.isRecord()             ? writeRecord(*value.recordBody())
                                       : writeObject(*object);
    if (holders > 1)
        m_open.pop_back();
    --m_depth;
    return isDone;
}

}

std::optional<Value> readAmf3(ByteView bytes, size_t* usedBytes)
{
    Reader reader(bytes);
    Value value = reader.read();
    if (reader.hasFailed())
        return {};
    // Set on success only, and reaching just behind the first value, so that a caller can go on
    // reading from there.
    if (usedBytes)
        *usedBytes = static_cast<size_t>(reader.position() - bytes.data());
    return value;
}

bool appendAmf3(Bytes& bytes, const Value& value)
{
    const size_t size = bytes.size();
    const Value alive = value; // So is the outermost container counted like the others.
    if (Writer(bytes).write(alive))
        return true;
    // A failed write may have left half a value behind.
    bytes.resize(size);
    return false;
}

std::optional<Bytes> writeAmf3(const Value& value)
{
    Bytes bytes;
    if (!appendAmf3(bytes, value))
        return {};
    return bytes;
}

Value cloneValue(const Value& value)
{
    // Other kinds, texts and dates among them, are returned as they are, without a round trip.
    if (!value.isList() && !value.isRecord() && !value.isHandle() && !value.isBytes())
        return value;
    const auto bytes = writeAmf3(value);
    // None also comes back for what can be written but not read again, such as a list of more than
    // kMostValues entries.
    return bytes ? readAmf3(*bytes).value_or(Value()) : Value();
}
