/*
 * These tests pin down the exact output of the text and byte formats: JSON, XML, deflate, digests,
 * address and form encoding, and the sorting of value lists. Most of them compare whole strings,
 * so order, number format and escapes are all fixed. The readers are also given input they must
 * refuse, such as broken syntax, nesting without end or data cut short. Sorting is held to its
 * order among equals and even to the sequence of its comparisons.
 */
#include "platform/value/Compression.h"
#include "platform/value/Digest.h"
#include "platform/value/Encoding.h"
#include "platform/value/Json.h"
#include "platform/value/Sort.h"
#include "platform/value/Xml.h"

TEST(Json, keepsKindsAndOrder)
{
    constexpr const char* text
        = R"({"b":[1,-2147483648,2147483648,0.1,1e+21,true,null,"é\n\"\u0001灯"],"a":{},"c":[]})";
    const auto value = readJson(text);
    ASSERT_TRUE(value);
    EXPECT_EQ(writeJson(*value), text);
    // -2147483648 still fits a 32-bit integer and is kept as one, while 2147483648 is one too
    // large and becomes a Number.
    EXPECT_TRUE((*value)["b"][1].isSame(INT32_MIN));
    EXPECT_EQ((*value)["b"][2].kind(), Value::Kind::Number);
    EXPECT_EQ(writeJson(*readJson(R"({"a":[1,{"b":2}],"c":{}})"), JsonLayout::Indented),
        "{\n    \"a\": [\n        1,\n        {\n            \"b\": 2\n        }\n    ],\n    \"c\": {}\n}");
    // A key given twice keeps its first place but takes the last value.
    EXPECT_EQ(writeJson(*readJson(R"({"a":1,"b":2,"a":3})")), R"({"a":3,"b":2})");
}

TEST(Json, isStrict)
{
    for (const char* text : { "", " ", "{", "[1,]", "[1 2]", "{\"a\":1,}", "{a:1}", "{'a':1}", "[01]", "[+1]",
             "[.5]", "[1]x", "[\"\t\"]", "[\"\\x\"]", "nul", "NaN", "[\"\xC3\x28\"]", "// a\n1" })
        EXPECT_FALSE(readJson(text)) << text;
    EXPECT_FALSE(readJson(String(100000, '[')));
    // Properly closed, and refused for its depth alone.
    EXPECT_FALSE(readJson(String(500, '[') + String(500, ']')));
    EXPECT_EQ(readJson(" 5 ")->toInt(), 5);
    // Long digits go to the nearest double: the integer ending in 809 comes back ending in 808.
    // Inside a string, digits after an escaped quote must stay untouched.
    EXPECT_EQ(writeJson(*readJson(R"([18e19,-9223372036854775809,"\"12345678901234567890123",1e-20])")),
        R"([180000000000000000000,-9223372036854775808,"\"12345678901234567890123",1e-20])");
    EXPECT_FALSE(readJson("[012345678901234567890123]"));
}

TEST(Json, writesNullForWhatItCannotSay)
{
    const Value ring = Value::record(
        { { "nan", std::nan("") }, { "node", Value::function([](auto) { return Value(); }) } });
    // The record now holds itself. The writer gives null for the inner one instead of going round
    // for ever.
    ring.set("self", ring);
    EXPECT_EQ(writeJson(ring), R"({"nan":null,"node":null,"self":null})");
    // Undoes the cycle, so that the record can be freed.
    ring.clear();
}

TEST(Xml, givesElementsInDocumentOrder)
{
    // The document declares an entity that points to a file. It must not be followed: `&file;`
    // stays as plain text, while the built-in `&amp;` is resolved.
    const auto root = readXml(R"(<?xml version="1.0"?>
        <!DOCTYPE data [<!ENTITY file SYSTEM "file:///etc/hostname">]>
        <data><!-- note --><game pf="a&amp;b" empty=""/> hello <![CDATA[<x>]]>
        <texture t="1"/><game pf="2">&file;</game></data>)");
    ASSERT_TRUE(root);
    EXPECT_EQ(root->name, "data");
    // The text around the children is joined, CDATA included, and trimmed at its ends.
    EXPECT_EQ(root->text, "hello <x>");
    ASSERT_EQ(root->children.size(), 3u);
    EXPECT_EQ(root->children[1].name, "texture");
    EXPECT_EQ(root->childrenNamed("game").at(1)->text, "&file;");
    EXPECT_EQ(root->child("game").attribute("pf"), "a&b");
    // A child that is not there gives an empty element instead of nothing, so lookups can be
    // chained without checks.
    EXPECT_EQ(root->child("loader").child("item").attribute("id"), "");
    EXPECT_EQ(root->child("game").attributes.back(), std::pair(String("empty"), String()));

    String deep;
    for (int index = 0; index < 100000; ++index)
        deep += "<a>";
    for (const String& text :
        { String(), String("text"), String("<a>"), String("<a></b>"), String("<a b=c/>"), deep })
        EXPECT_FALSE(readXml(text));
}

TEST(Compression, bringsBytesBackWithinTheLimit)
{
    const Bytes zeros(1'000'000);
    const Bytes packed = deflateBytes(zeros);
    EXPECT_LT(packed.size(), 2000u);
    EXPECT_EQ(inflateBytes(packed), zeros);
    EXPECT_EQ(inflateBytes(packed, zeros.size()), zeros);
    // The limit is the largest size allowed: exactly the length passes, one byte less fails
    // instead of giving a part.
    EXPECT_FALSE(inflateBytes(packed, zeros.size() - 1));
    EXPECT_FALSE(inflateBytes(ByteView(packed).first(packed.size() - 1)));
    // No bytes at all are not a packed form, whereas the packed form of nothing comes back as
    // empty bytes.
    EXPECT_FALSE(inflateBytes({}));
    EXPECT_EQ(inflateBytes(deflateBytes({}))->size(), 0u);
}

TEST(Digest, givesLowerCaseHex)
{
    EXPECT_EQ(md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(sha256(""), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
}

TEST(Encoding, encodesAddressesAndForms)
{
    // A whole address keeps the signs that divide it, such as ?, & and =. In a component these are
    // escaped as well.
    EXPECT_EQ(encodeUri("http://a/灯 b%?x=1&y=[2]#z"), "http://a/%E7%81%AF%20b%25?x=1&y=%5B2%5D#z");
    EXPECT_EQ(encodeComponent("a/b&c=d 灯~*"), "a%2Fb%26c%3Dd%20%E7%81%AF~*");
    // Escapes that are broken or cut off stay as they are, instead of failing the whole text.
    EXPECT_EQ(decodeComponent("%E7%81%AF%2f%zz%4"), "灯/%zz%4");
    const Value fields = Value::record(
        { { "a b", "x&=+ y" }, { "n", 5 }, { "none", nullptr }, { "l", Value::list({ 1, "灯" }) } });
    const String form = encodeForm(fields);
    // A null field is left out, and a list repeats its key for each item.
    EXPECT_EQ(form, "a%20b=x%26%3D%2B%20y&n=5&l=1&l=%E7%81%AF");
    // Kinds are lost on the way, so 5 comes back as "5". A repeated key becomes a list again,
    // empty pieces are skipped, a name without = has empty text, and + means a blank.
    EXPECT_EQ(writeJson(decodeForm(form + "&&flag&p=a+b")),
        R"({"a b":"x&=+ y","n":"5","l":["1","灯"],"flag":"","p":"a b"})");
}

TEST(Sort, ordersBySeveralKeysAndIsStable)
{
    const auto list
        = readJson(R"([{"i":0,"n":"10","t":"b"},{"i":1,"n":9,"t":"B"},{"i":2,"t":"a"},{"i":3,"n":9,"t":"a"},
        {"i":4,"n":10,"t":"B"}])");
    // The order is read from `i`, the place in the source list. By number, "10" equals 10, equals
    // keep their order, and the item without `n` comes last in both directions. As text, "10"
    // stands before "9" and the item without `n` comes first.
    const struct {
        std::vector<SortKey> keys;
        const char* order;
    } cases[] = {
        { { { "n", SortAs::Number } }, "13042" },
        { { { "n", SortAs::Number, SortOrder::Descending } }, "04132" },
        { { { "n", SortAs::Text } }, "20413" },
        { { { "t", SortAs::TextWithoutCase }, { "n", SortAs::Number, SortOrder::Descending } }, "32041" },
        { { { "t" }, { "i", SortAs::Number, SortOrder::Descending } }, "41320" },
    };
    for (const auto& [keys, order] : cases) {
        // sortBy() changes the list it is given, so each case needs a fresh copy.
        const Value copy = list->copyValues();
        sortBy(copy, keys);
        String found;
        for (const Value& item : copy.items())
            found += item["i"].toText();
        EXPECT_EQ(found, order);
    }
}

TEST(Sort, losesNothingToAContradictingComparator)
{
    for (int size = 0; size < 70; ++size) {
        const Value list = Value::list();
        for (int index = 0; index < size; ++index)
            list.push(index);
        // A small generator with a fixed seed, wrapping at 32 bits, whose top bit decides. The
        // answers contradict each other but are the same in each run.
        uint32_t chance = 12345;
        int comparisons = 0;
        sortWith(list, [&](const Value&, const Value&) {
            ++comparisons;
            list.set(0, -1); // Has no effect on the result.
            chance = chance * 1664525 + 1013904223;
            return chance >> 31 ? 1.0 : -1.0;
        });
        std::set<int> found;
        for (const Value& item : list.items())
            found.insert(item.toInt());
        // Each number must still be there exactly once, however senseless the answers were.
        EXPECT_EQ(found.size(), static_cast<size_t>(size));
        EXPECT_EQ(found.count(-1), 0u);
        EXPECT_TRUE(size > 1 || comparisons == 0);
    }
    // The comparisons themselves are part of what replays rely on.
    String asked;
    sortWith(Value::list({ 3, 1, 2, 0, 4 }), [&](const Value& a, const Value& b) {
        asked += a.toText() + b.toText() + " ";
        return a.toNumber() - b.toNumber();
    });
    // Shows a merge sort: the pairs 3 1 and 2 0 are ordered first, then merged by asking 1 0, 1 2
    // and 3 2, and at last 0 1 2 3 is merged with the lone 4.
    EXPECT_EQ(asked, "31 20 10 12 32 04 14 24 34 ");
}
