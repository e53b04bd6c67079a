/*
 * These tests hold the AMF3 writer and reader to exact bytes, given as hex, and feed the reader
 * data that is foreign, damaged or made to swell. Values go through writeAmf3() and readAmf3() and
 * are compared as hex or as JSON, which also shows kinds and order. Shared objects get much of the
 * attention: a value met twice is written as a reference, references must resolve on reading, and
 * a cycle must give an error. cloneValue() is held to the same rules.
 */
#include "platform/value/Amf3.h"

#include "platform/value/ClassRegistry.h"
#include "platform/value/Json.h"

namespace {

// Expects two digits and one separator for each byte, hence the step of three: in "04 7F" the
// bytes start at 0 and 3.
Bytes fromHex(std::string_view hex)
{
    Bytes bytes;
    for (size_t index = 0; index < hex.size(); index += 3)
        bytes.push_back(static_cast<uint8_t>(std::stoi(String(hex.substr(index, 2)), nullptr, 16)));
    return bytes;
}

String toHex(const Bytes& bytes)
{
    String hex;
    // Room for a blank, two digits and the closing zero.
    char digits[4];
    for (const uint8_t byte : bytes) {
        std::snprintf(digits, sizeof digits, "%s%02X", hex.empty() ? "" : " ", byte);
        hex += digits;
    }
    return hex;
}

struct Castle final : Object {
    int level = 7;
    Value flags = Value::list({ true });
    Value home;
};

}

TEST(Amf3, writesAndReadsThePublishedForm)
{
    // One record used several times below, so that the writer meets the same object again and not
    // merely an equal one.
    const Value shared = Value::record({ { "a", 1 } });
    // Integers have 29 bits with a sign, seven to a byte, and a fourth byte gives all its eight:
    // 128 is 81 00. From 268435456 on, and below -268435456, a number becomes a double. In the
    // last case an empty key would end a list of free fields, so the fields are declared in the
    // traits instead.
    const struct {
        Value value;
        const char* hex;
    } cases[] = {
        { {}, "01" },
        { false, "02" },
        { true, "03" },
        { 0, "04 00" },
        { 127, "04 7F" },
        { 128, "04 81 00" },
        { 16383, "04 FF 7F" },
        { 16384, "04 81 80 00" },
        { 2097151, "04 FF FF 7F" },
        { 2097152, "04 80 C0 80 00" },
        { 268435455, "04 BF FF FF FF" },
        { 268435456, "05 41 B0 00 00 00 00 00 00" },
        { -1, "04 FF FF FF FF" },
        { -268435456, "04 C0 80 80 00" },
        { -268435457, "05 C1 B0 00 00 01 00 00 00" },
        { 0.5, "05 3F E0 00 00 00 00 00 00" },
        { "", "06 01" },
        { "灯", "06 07 E7 81 AF" },
        { Value::date(0), "08 01 00 00 00 00 00 00 00 00" },
        { Value::bytes({ 1, 255 }), "0C 05 01 FF" },
        { Value::list({ 1, "ab", "ab" }), "09 07 01 04 01 06 05 61 62 06 00" },
        { Value::record(), "0A 0B 01 01" },
        // The second record refers to the traits and the key of the first, the third is the first again.
        { Value::list({ shared, Value::record({ { "a", 2 } }), shared }),
            "09 07 01 0A 0B 01 03 61 04 01 01 0A 01 00 04 02 01 0A 02" },
        // A date takes a number of its own among the shared ones.
        { Value::list({ Value::date(0), shared, shared }),
            "09 07 01 08 01 00 00 00 00 00 00 00 00 0A 0B 01 03 61 04 01 01 0A 04" },
        { Value::record({ { "b", 1 }, { "", 2 } }), "0A 23 01 03 62 01 04 01 04 02" },
    };
    for (const auto& [value, hex] : cases) {
        const auto bytes = writeAmf3(value);
        ASSERT_TRUE(bytes);
        EXPECT_EQ(toHex(*bytes), hex);
        size_t used = 0;
        const auto back = readAmf3(*bytes, &used);
        ASSERT_TRUE(back) << hex;
        // The reader must have used up the whole form, neither stopping early nor counting too
        // much.
        EXPECT_EQ(used, bytes->size());
        // Writing the result again and comparing bytes also proves that shared records came back
        // shared: copies would be written in full.
        EXPECT_EQ(writeAmf3(*back), bytes) << hex;
    }
}

TEST(Amf3, readsWhatOtherWritersMake)
{
    // References count lists, dates and records alike from 0. In the case with two dates the outer
    // list is number 0 and the first date number 1, so 08 02 means that date. In the last case C3
    // lacks its second byte and becomes the replacement character, while 28 stays a bracket.
    const struct {
        const char* hex;
        const char* json;
    } cases[] = {
        { "00", "null" },
        // A typed object with two declared fields; the second one is of the same class.
        { "09 05 01 0A 23 07 50 2E 51 03 78 03 79 04 01 04 02 0A 01 04 03 04 04",
            R"([{"x":1,"y":2},{"x":3,"y":4}])" },
        { "0A 1B 01 03 78 04 01 03 7A 03 01", R"({"x":1,"z":true})" },
        // A list with named entries.
        { "09 05 03 61 04 09 01 04 07 04 08", R"({"0":7,"1":8,"a":9})" },
        { "09 01 03 35 04 09 01", R"({"5":9})" },
        // A field declared twice keeps the last value.
        { "0A 23 01 03 78 00 04 01 04 02", R"({"x":2})" },
        // A reference to the list that is being read.
        { "09 05 01 09 00 04 01", "[null,1]" },
        { "09 05 01 08 01 00 00 00 00 00 00 00 00 08 02", "[0,0]" },
        { "06 05 C3 28", "\"\xEF\xBF\xBD(\"" },
    };
    for (const auto& [hex, json] : cases) {
        const auto value = readAmf3(fromHex(hex));
        ASSERT_TRUE(value) << hex;
        EXPECT_EQ(writeJson(*value), json) << hex;
    }
}

TEST(Amf3, refusesDamagedData)
{
    // Each three bytes open a list of one item, whose item is the next list. A reader that
    // followed them all the way down would run out of stack.
    Bytes deep;
    for (int index = 0; index < 100000; ++index)
        deep.insert(deep.end(), { 0x09, 0x03, 0x01 });
    EXPECT_FALSE(readAmf3(deep));
    // Some end too early, as 06 0B 61, which promises five bytes of text and has one. Others refer
    // to something not yet read, as 09 02, or begin with an unknown marker, as FF.
    for (const char* hex :
        { "04", "04 FF FF", "05 00", "06 00", "06 0B 61", "08 01 00", "09 02", "09 FF FF FF FF 01", "0A 02",
            "0A 05", "0A 07 01", "0A FF FF FF F3 01", "0A 0B 01 03 61", "0C 0B 00", "0D 01", "FF" })
        EXPECT_FALSE(readAmf3(fromHex(hex))) << hex;
}

TEST(Amf3, refusesWhatFewBytesBlowUp)
{
    // A list of lists, each of which holds the one before so many times.
    const auto nested = [](int lists, int times) {
        Bytes bytes;
        // Writes a number in one or two bytes, high bits first: 401 becomes 83 11. That is enough
        // up to 16383.
        const auto put = [&bytes](int number) {
            if (number > 127)
                bytes.push_back(static_cast<uint8_t>(number >> 7 | 128));
            bytes.push_back(number & 127);
        };
        bytes.push_back(9), put(lists * 2 + 1), put(1);
        for (int list = 0; list < lists; ++list) {
            bytes.push_back(9), put((list > 0 ? times : 0) * 2 + 1), put(1);
            // The outer list is number 0 and the inner ones follow from 1, so `list` is the number
            // of the inner list just before this one. The first inner list has none before it and
            // stays empty.
            for (int time = 0; list > 0 && time < times; ++time)
                bytes.push_back(9), put(list * 2);
        }
        return bytes;
    };
    // With one reference each, the depth grows by one per list, and 300 is too deep. With two
    // each, the work doubles: the last of 15 lists leads to the empty one by 2^14 ways, the last
    // of 30 by 2^29, from hardly any more bytes.
    EXPECT_TRUE(readAmf3(nested(200, 1)));
    EXPECT_FALSE(readAmf3(nested(300, 1)));
    EXPECT_TRUE(readAmf3(nested(15, 2)));
    EXPECT_FALSE(readAmf3(nested(30, 2)));

    // The byte 1 stands for null, so there is truly an item for each one promised. The list is
    // refused for its size and not because the data ends.
    Bytes nulls(12'000'000, 1);
    const Bytes head { 9, 0x85, 0x9F, 0xB1, 0x81, 1 }; // A list of 11 million items.
    std::copy(head.begin(), head.end(), nulls.begin());
    EXPECT_FALSE(readAmf3(nulls));
}

TEST(Amf3, answersACycleWithAnError)
{
    const Value ring = Value::list();
    ring.push(Value::record({ { "up", ring } }));
    EXPECT_FALSE(writeAmf3(ring));
    Bytes bytes { 1, 2 };
    EXPECT_FALSE(appendAmf3(bytes, ring));
    // A failed append leaves the bytes as they were, without half a value at the end.
    EXPECT_EQ(bytes, (Bytes { 1, 2 }));
    // The list holds a record that holds the list. Emptying it undoes the cycle, so that both can
    // be freed.
    ring.clear();
}

TEST(Amf3, clonesObjectsToRecordsAndKeepsWhatIsShared)
{
    // Castle is registered and can be cloned by its fields. EventTarget is not: it drops out of a
    // record, and in a list it leaves a null, so that the items after it keep their places.
    registerClass<Castle>("Castle",
        { classField<&Castle::level>("level"), classField<&Castle::flags>("flags"),
            classField<&Castle::home>("home") });
    const auto castle = make<Castle>();
    const auto plain = make<EventTarget>();
    const Value row = Value::record({ { "id", "H01" } });
    const Value source = Value::record({ { "castle", castle }, { "again", castle }, { "plain", plain },
        { "row", row }, { "sameRow", row }, { "none", nullptr }, { "list", Value::list({ plain, 2 }) } });
    const Value copy = cloneValue(source);
    EXPECT_EQ(writeJson(copy),
        R"({"castle":{"level":7,"flags":[true],"home":null},"again":{"level":7,"flags":[true],"home":null},)"
        R"("row":{"id":"H01"},"sameRow":{"id":"H01"},"none":null,"list":[null,2]})");
    // A castle found under two names is cloned once, and the copy shares it in the same way.
    EXPECT_TRUE(copy["castle"].isSame(copy["again"]));
    EXPECT_TRUE(copy["row"].isSame(copy["sameRow"]));
    // Changing the copy must not reach the source.
    copy["row"].set("id", "H02");
    EXPECT_EQ(row["id"].toText(), "H01");

    // Now the castle is its own home. This cycle runs through a field of an object and not through
    // a record, and the clone must give none for it too.
    castle->home = Value(castle);
    EXPECT_TRUE(cloneValue(source).isNone());
}

TEST(Amf3, readsRecordsOfManyShapes)
{
    // Rows that begin alike and then differ, short and long ones in turn.
    const Value rows = Value::list();
    for (int row = 0; row < 60; ++row) {
        const Value record = Value::record();
        // Gives 1 to 23 fields. One key in five is moved up by 100, at a place that depends on the
        // row: row 1 has eight fields, k0, k101, k2 to k5, k106 and k7.
        for (int field = 0; field < 1 + row * 7 % 23; ++field)
            record.set("k" + std::to_string(field % 5 == row % 5 ? field + 100 : field), row * field);
        rows.push(record);
    }
    const String expected = writeJson(rows);
    EXPECT_EQ(writeJson(cloneValue(rows)), expected);
    const auto fromJson = readJson(expected);
    ASSERT_TRUE(fromJson);
    EXPECT_EQ(writeJson(*fromJson), expected);
    // Looking a key up must find the very value that stepping through the entries gives, however
    // the shapes of the rows differ.
    for (const Value& record : fromJson->items())
        for (const auto& [key, value] : record.entries())
            ASSERT_TRUE(record[key].isSame(value));
}
