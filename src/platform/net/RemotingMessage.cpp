/*
 * Reads and writes AMF messages: an envelope in the older form, AMF0, around values that may
 * switch to AMF3. Reader walks once through the bytes, from readMessages() down through
 * readValue() and its containers, and notes any failure in m_hasFailed, which spoils the whole
 * result. write() does the reverse for requests and answers, with bodies in the newer form. The
 * number of a stored reference counts the containers of one message, so m_shared must be kept in
 * step with the order in which they begin.
 */
#include "platform/net/RemotingMessage.h"

#include "platform/value/Amf3.h"
#include "platform/value/TextUnits.h"

#include <bit>

namespace {

constexpr int kMaxDepth = 256;
constexpr uint8_t kStrictList = 0x0A;
constexpr uint8_t kNewerForm = 0x11;

// The envelope and the older form of values.
class Reader {
public:
    explicit Reader(ByteView bytes)
        : m_rest(bytes)
    {
    }

    std::optional<std::vector<RemotingMessage>> readMessages();

private:
    template <class Number> Number readNumber()
    {
        if (m_rest.size() < sizeof(Number)) {
            fail();
            return 0;
        }
        Number number = 0;
        // The highest byte comes first: 1 and 2 give 1 * 256 + 2 = 258.
        for (size_t index = 0; index < sizeof number; ++index)
            number = static_cast<Number>(number << 8 | m_rest[index]);
        m_rest = m_rest.subspan(sizeof number);
        return number;
    }
    uint8_t readByte() { return readNumber<uint8_t>(); }
    double readDouble() { return std::bit_cast<double>(readNumber<uint64_t>()); }
    Value fail()
    {
        m_hasFailed = true;
        // With nothing left, later reads of numbers fail too and the loops soon end, so callers
        // need not check after each step.
        m_rest = {};
        return {};
    }

    String readText(size_t size)
    {
        if (size > m_rest.size()) {
            fail();
            return {};
        }
        const ByteView bytes = m_rest.first(size);
        m_rest = m_rest.subspan(size);
        return validUtf8(textOf(bytes));
    }
    String readShortText() { return readText(readNumber<uint16_t>()); }

    Value readValue();
    Value readContainer(uint8_t marker);
    Value readRecord();
    Value readStrictList();
    Value readNewerForm();

    ByteView m_rest;
    bool m_hasFailed = false;
    int m_depth = 0;
    std::vector<Value> m_shared; // None while a container is still being read.
};

Value Reader::readRecord()
{
    // The place is taken before the entries are read, because containers are numbered by where
    // they begin: an outer record gets 0 and the one inside it 1. It is kept as an index, since
    // m_shared may grow and move meanwhile.
    const size_t place = m_shared.size();
    m_shared.emplace_back();
    const Value record = Value::record();
    while (!m_hasFailed) {
        const String key = readShortText();
        // Only an empty key followed by 9 ends the record; an empty key before another marker is
        // an entry like the rest.
        if (key.empty() && !m_rest.empty() && m_rest[0] == 9) { // The end.
            readByte();
            break;
        }
        record.set(Value(key), readValue());
    }
    return m_shared[place] = record;
}

Value Reader::readStrictList()
{
    const size_t place = m_shared.size();
    m_shared.emplace_back();
    const uint32_t count = readNumber<uint32_t>();
    // Each entry takes at least its marker byte, so a count above the bytes left cannot be true.
    // Refusing it here avoids a long loop for a few bytes of input.
    if (count > m_rest.size())
        return fail();
    const Value list = Value::list();
    for (uint32_t index = 0; index < count && !m_hasFailed; ++index)
        list.push(readValue());
    return m_shared[place] = list;
}

Value Reader::readNewerForm()
{
    size_t used = 0;
    const auto value = readAmf3(m_rest, &used);
    if (!value)
        return fail();
    // Only readAmf3() knows where its value ends; the older form goes on right after the bytes it
    // used.
    m_rest = m_rest.subspan(used);
    return *value;
}

Value Reader::readContainer(uint8_t marker)
{
    // Each level of nesting uses the stack, so input nested deeper than 256 containers is refused.
    if (m_depth == kMaxDepth)
        return fail();
    ++m_depth;
    if (marker == 0x10)
        readShortText(); // The class: typed objects read as plain records.
    if (marker == 0x08)
        readNumber<uint32_t>(); // A count that nobody keeps to.
    const Value value = marker == kStrictList ? readStrictList() : readRecord();
    --m_depth;
    return value;
}

Value Reader::readValue()
{
    const uint8_t marker = readByte();
    switch (marker) {
    case 0x00:
        return readDouble();
    case 0x01:
        return readByte() != 0;
    case 0x02:
        return readShortText();
    case 0x03: // Object
    case 0x08: // List with named entries
    case kStrictList:
    case 0x10: // Typed object
        return readContainer(marker);
    case 0x05: // Null
    case 0x06: // Undefined
    case 0x0D: // Unsupported
        return {};
    case 0x07: {
        const uint16_t number = readNumber<uint16_t>();
        // A reference to a container read before. A number that has not been given out yet is a
        // failure.
        return number < m_shared.size() ? m_shared[number] : fail();
    }
    case 0x0B: {
        const double ms = readDouble();
        readNumber<uint16_t>(); // Time zone, always 0.
        return Value::date(ms);
    }
    case 0x0C: // Long text
    case 0x0F: // Document
        return readText(readNumber<uint32_t>());
    case kNewerForm:
        return readNewerForm();
    default:
        return fail();
    }
}

std::optional<std::vector<RemotingMessage>> Reader::readMessages()
{
    const uint16_t version = readNumber<uint16_t>();
    if (version != 0 && version != 3)
        return {};
    for (uint16_t left = readNumber<uint16_t>(); left > 0 && !m_hasFailed; --left) {
        readShortText(); // Headers say nothing that we use.
        readByte();
        readNumber<uint32_t>();
        // References count from 0 again in each header and each body.
        m_shared.clear();
        // The value is of no use, but it must be read to find where the next header begins.
        readValue();
    }
    std::vector<RemotingMessage> messages;
    for (uint16_t left = readNumber<uint16_t>(); left > 0 && !m_hasFailed; --left) {
        RemotingMessage& message = messages.emplace_back();
        message.target = readShortText();
        message.answerTarget = readShortText();
        readNumber<uint32_t>(); // The length; unknown (all bits set) from some servers.
        m_shared.clear();
        message.body = readValue();
    }
    // One broken message discards them all, even those read well before it.
    if (m_hasFailed)
        return {};
    return messages;
}

void append(Bytes& bytes, uint32_t number, int size)
{
    // Writes the highest byte first, as readNumber() expects: 258 in two bytes becomes 1 and 2.
    for (int shift = 8 * (size - 1); shift >= 0; shift -= 8)
        bytes.push_back(static_cast<uint8_t>(number >> shift));
}

void append(Bytes& bytes, std::string_view text)
{
    // The length has two bytes, so a longer text is cut to 65535 bytes.
    text = text.substr(0, UINT16_MAX);
    append(bytes, static_cast<uint32_t>(text.size()), 2);
    bytes.insert(bytes.end(), text.begin(), text.end());
}

std::optional<Bytes> write(const RemotingMessage& message, bool isRequest)
{
    Bytes bytes { 0, 3, 0, 0, 0, 1 }; // Version 3, no headers, one message.
    append(bytes, message.target);
    append(bytes, message.answerTarget);
    const size_t lengthPlace = bytes.size();
    // Four bytes are held free for the length, which is known only when the body has been written.
    append(bytes, 0, 4);
    if (isRequest) {
        // A request carries its arguments as a list, here with one entry, which
        // readRemotingRequests() unpacks again.
        bytes.push_back(kStrictList);
        append(bytes, 1, 4);
    }
    bytes.push_back(kNewerForm);
    if (!appendAmf3(bytes, message.body))
        return {};
    Bytes length;
    // The length leaves out its own four bytes: if it starts at 20 and the message ends at 50, it
    // is 26.
    append(length, static_cast<uint32_t>(bytes.size() - lengthPlace - 4), 4);
    std::copy(length.begin(), length.end(), bytes.begin() + static_cast<ptrdiff_t>(lengthPlace));
    return bytes;
}

}

std::optional<Bytes> writeRemotingRequest(const RemotingMessage& message) { return write(message, true); }

std::optional<Bytes> writeRemotingAnswer(const RemotingMessage& message) { return write(message, false); }

std::optional<std::vector<RemotingMessage>> readRemotingRequests(ByteView bytes)
{
    auto messages = Reader(bytes).readMessages();
    if (messages) {
        for (RemotingMessage& message : *messages) {
            if (!message.body.isList())
                return {};
            message.body = message.body[0];
        }
    }
    return messages;
}

std::optional<std::vector<RemotingMessage>> readRemotingAnswers(ByteView bytes)
{
    return Reader(bytes).readMessages();
}
