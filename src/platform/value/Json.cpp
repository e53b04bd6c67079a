/*
 * Reads JSON by having simdjson build its tree and turning that into values recursively, and
 * writes values by appending to one string. The reader reuses short texts and the key order of
 * earlier records, as lists of like records repeat both. Both directions allow 256 containers
 * inside each other, but reading fails beyond that while writing puts null there. The parser stays
 * with its thread, and the reader and writer are made anew for each call.
 */
#include "platform/value/Json.h"

#include "platform/value/RecordBuilder.h"

#include <charconv>
#include <simdjson.h>

namespace {

constexpr int kMaxDepth = 256;
constexpr size_t kLongestText = 64u << 20;
constexpr size_t kLongestPooled = 40; // Longer texts seldom come twice.

// Serves one document: the depth, the flag and the stored texts carry over from one element to the
// next and are not reset.
class Reader {
public:
    Value read(const simdjson::dom::element& element);
    bool isTooDeep() const { return m_isTooDeep; }

private:
    Value readText(std::string_view text);
    Value readRecord(const simdjson::dom::object& object);

    int m_depth = 0;
    bool m_isTooDeep = false;
    RecordShapes m_shapes;
    std::array<Value, 1024> m_texts; // Met lately, by their hash.
};

// Each hash has one slot in the table, and a newcomer with another text simply takes it over. A
// collision thus costs a new text body but never gives a wrong text.
Value Reader::readText(std::string_view text)
{
    if (text.size() > kLongestPooled)
        return text;
    const uint32_t hash = hashText(text);
    Value& known = m_texts[hash % m_texts.size()];
    // The kind comes first, as a slot not used yet holds none. The hash then rules out most other
    // texts before the characters are compared.
    if (!known.isText() || ValueAccess::textHash(known) != hash || known.textView() != text)
        known = ValueAccess::text(TextBody::make(text, hash));
    return known;
}

Value Reader::readRecord(const simdjson::dom::object& object)
{
    RecordBuilder record(m_shapes);
    for (const auto& field : object) {
        // When records repeat the same keys in the same order, the expected key fits and neither
        // hashing nor the table is needed. A null or a different key goes the longer way.
        const Value* expected = record.expectedKey();
        const Value key = expected && expected->textView() == field.key ? *expected : readText(field.key);
        record.add(key, read(field.value));
    }
    return record.finish();
}

Value Reader::read(const simdjson::dom::element& element)
{
    using Type = simdjson::dom::element_type;
    switch (element.type()) {
    case Type::NULL_VALUE:
        return {};
    case Type::BOOL:
        return element.get_bool().value_unsafe();
    case Type::INT64:
        return element.get_int64().value_unsafe();
    // The parser gives this type just to whole numbers above 9223372036854775807, which don't fit
    // the signed type.
    case Type::UINT64:
        return element.get_uint64().value_unsafe();
    case Type::DOUBLE:
        return element.get_double().value_unsafe();
    case Type::STRING:
        return readText(element.get_string().value_unsafe());
    case Type::ARRAY:
    case Type::OBJECT:
        break;
    }
    // The outermost container finds a depth of 0, so 256 levels pass and the next one sets the
    // flag. The none returned here never reaches a caller, because readJson then drops the whole
    // result.
    if (m_depth == kMaxDepth) {
        m_isTooDeep = true;
        return {};
    }
    ++m_depth;
    Value value;
    if (element.is_object()) {
        value = readRecord(element.get_object().value_unsafe());
    } else {
        const simdjson::dom::array array = element.get_array().value_unsafe();
        std::vector<Value> items;
        // For very long arrays the parser's count stops at 16777215, so it serves as a hint for
        // the memory and not as the number of rounds.
        items.reserve(array.size());
        for (const auto& item : array)
            items.push_back(read(item));
        value = Value::list(std::move(items));
    }
    --m_depth;
    return value;
}

// The parser takes no whole numbers beyond 64 bits unless they look like fractions.
String withLongNumbersPointed(std::string_view text)
{
    constexpr size_t kLongDigits = 19;
    constexpr std::string_view kDigits = "0123456789";
    String result;
    bool isInText = false;
    for (size_t index = 0; index < text.size(); ++index) {
        result += text[index];
        // The character after a backslash is copied along with it, so an escaped quote doesn't end
        // the text.
        if (isInText && text[index] == '\\' && index + 1 < text.size())
            result += text[++index];
        else if (text[index] == '"')
            isInText = !isInText;
        if (isInText || kDigits.find(text[index]) == std::string_view::npos)
            continue;
        const size_t end = std::min(text.find_first_not_of(kDigits, index), text.size());
        // In 1.2345678901234567890 neither run of digits counts as whole: the first has a point
        // after it, the second one before it. A minus in front doesn't matter.
        const bool isWhole
            = (index == 0 || std::string_view(".eE+").find(text[index - 1]) == std::string_view::npos)
            && (end == text.size() || std::string_view(".eE").find(text[end]) == std::string_view::npos);
        result.append(text, index + 1, end - index - 1);
        if (isWhole && end - index >= kLongDigits)
            result += ".0";
        // The loop's own step then goes to the first character after the digits.
        index = end - 1;
    }
    return result;
}

class Writer {
public:
    explicit Writer(JsonLayout layout)
        : m_isIndented(layout == JsonLayout::Indented)
    {
    }

    void write(const Value& value);
    String take() { return std::move(m_text); }

private:
    void writeText(std::string_view text);
    void writeNumber(double number);
    void writeBytes(const Bytes& bytes);
    void writeContainer(const Value& value);
    void beginLine()
    {
        if (m_isIndented)
            m_text.append(1, '\n').append(4 * m_open.size(), ' ');
    }

    String m_text;
    bool m_isIndented;
    // Its length is also the depth for the indentation, so an entry must be pushed before the
    // members are written and popped before the closing bracket.
    std::vector<const void*> m_open; // Containers being written.
};

// Copies stretches that need no escape in one go; begin marks where the current one starts. For
// a"b the quote first brings out the a, then its escape, and the b follows after the loop.
void Writer::writeText(std::string_view text)
{
    constexpr const char* kHex = "0123456789abcdef";
    m_text += '"';
    size_t begin = 0;
    for (size_t index = 0; index < text.size(); ++index) {
        // Unsigned, as bytes of UTF-8 from 0x80 up could otherwise be negative and pass for
        // control characters.
        const auto character = static_cast<unsigned char>(text[index]);
        if (character >= 0x20 && character != '"' && character != '\\')
            continue;
        m_text.append(text, begin, index - begin);
        begin = index + 1;
        m_text += '\\';
        switch (character) {
        case '\n':
            m_text += 'n';
            break;
        case '\r':
            m_text += 'r';
            break;
        case '\t':
            m_text += 't';
            break;
        case '"':
        case '\\':
            m_text += text[index];
            break;
        default:
            m_text.append("u00").append(1, kHex[character >> 4]).append(1, kHex[character & 15]);
        }
    }
    m_text.append(text, begin);
    m_text += '"';
}

void Writer::writeNumber(double number) { m_text += std::isfinite(number) ? numberToText(number) : "null"; }

// Doesn't use beginLine, so bytes stay on one line in the indented layout too.
void Writer::writeBytes(const Bytes& bytes)
{
    m_text += '[';
    for (size_t index = 0; index < bytes.size(); ++index)
        m_text.append(index ? "," : "").append(std::to_string(bytes[index]));
    m_text += ']';
}

void Writer::writeContainer(const Value& value)
{
    const void* identity = ValueAccess::identity(value);
    // What shares its parts can be written far longer than it is.
    if (m_open.size() == kMaxDepth || m_text.size() > kLongestText
        || std::find(m_open.begin(), m_open.end(), identity) != m_open.end()) {
        m_text += "null";
        return;
    }
    m_text += value.isList() ? '[' : '{';
    m_open.push_back(identity);
    bool isFirst = true;
    const auto separate = [&] {
        if (!std::exchange(isFirst, false))
            m_text += ',';
        beginLine();
    };
    if (value.isList()) {
        for (const Value& item : value.listBody()->items) {
            separate();
            write(item);
        }
    } else {
        for (const RecordField& field : value.recordBody()->fields) {
            separate();
            writeText(field.key.textView());
            m_text += m_isIndented ? ": " : ":";
            write(field.value);
        }
    }
    m_open.pop_back();
    // An empty container gets no line break and is written as [] or {}.
    if (!isFirst)
        beginLine();
    m_text += value.isList() ? ']' : '}';
}

void Writer::write(const Value& value)
{
    switch (value.kind()) {
    case Value::Kind::None:
    case Value::Kind::Handle:
        m_text += "null";
        break;
    case Value::Kind::Bool:
        m_text += value.toBool() ? "true" : "false";
        break;
    case Value::Kind::Int: {
        char digits[16];
        m_text.append(digits, std::to_chars(digits, digits + sizeof digits, value.toInt()).ptr);
        break;
    }
    case Value::Kind::Number:
    case Value::Kind::Date:
        writeNumber(value.toNumber());
        break;
    case Value::Kind::Text:
        writeText(value.textView());
        break;
    case Value::Kind::Bytes:
        writeBytes(value.bytesRef());
        break;
    case Value::Kind::List:
    case Value::Kind::Record:
        writeContainer(value);
        break;
    }
}

}

std::optional<Value> readJson(std::string_view text)
{
    // A byte order mark is not part of JSON. Text that holds nothing else is empty after this and
    // fails below.
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);
    if (text.empty()) // Its data may be null, which the parser must not get.
        return {};
    // Kept, as fresh memory costs several times what the parsing does.
    static thread_local simdjson::dom::parser parser(kLongestText);
    // Refers to memory of the parser, which the next parse on this thread uses again, so it must
    // be read before that.
    simdjson::dom::element root;
    auto error = parser.parse(text.data(), text.size()).get(root);
    // The copy with changed numbers is made just after the parser has refused a number, so usual
    // text doesn't pay for it.
    if (error == simdjson::NUMBER_ERROR)
        error = parser.parse(withLongNumbersPointed(text)).get(root);
    if (error != simdjson::SUCCESS)
        return {};
    Reader reader;
    Value value = reader.read(root);
    if (reader.isTooDeep())
        return {};
    return value;
}

String writeJson(const Value& value, JsonLayout layout)
{
    Writer writer(layout);
    writer.write(value);
    return writer.take();
}
