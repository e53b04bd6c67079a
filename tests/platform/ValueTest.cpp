/*
 * Pins down how values share, compare and convert, how text is measured in UTF-16 units and how
 * event targets call their listeners. Lists and records are handles to shared contents, so a const
 * Value can still be written through, while objects are held weakly unless owning() is used. The
 * event tests change listeners, or drop the target itself, in the middle of a raise.
 */
#include "platform/value/Division.h"
#include "platform/value/TextUnits.h"

TEST(Value, sharesListsAndRecordsByReference)
{
    const Value hero = Value::record({ { "lv", 3 } });
    const Value team = Value::list({ hero, hero });
    // Both entries are the record that hero names. Records are equal by identity, so another one
    // with the same field is not equal.
    team[1].set("lv", 4);
    EXPECT_EQ(hero["lv"].toInt(), 4);
    EXPECT_TRUE(team[0].isSame(team[1]));
    EXPECT_FALSE(hero == Value::record({ { "lv", 4 } }));
}

TEST(Value, readsNoneWhereNothingStands)
{
    const Value record = Value::record({ { "none", nullptr }, { "2", "two" } });
    EXPECT_TRUE(record["a"]["b"][7].isNone());
    EXPECT_TRUE(record.has("none"));
    EXPECT_FALSE(record.has("a"));
    EXPECT_EQ(record[2].toText(), "two");
    const Value list = Value::list({ 5 });
    // Writing past the end fills the gap with none: 5, none, none, 8.
    list.set("3", 8);
    EXPECT_EQ(list.size(), 4);
    EXPECT_TRUE(list[2].isNone());
    EXPECT_EQ(list["3"].toInt(), 8);
    EXPECT_TRUE(list[-1].isNone());
}

TEST(Value, keepsTheOrderOfItsFieldsWhateverTheirNumber)
{
    const Value record = Value::record();
    for (int index = 0; index < 500; ++index)
        record.set("k" + std::to_string(index), index);
    record.set("k7", -7);
    EXPECT_TRUE(record.erase("k3"));
    EXPECT_FALSE(record.erase("k3"));
    int place = 0;
    for (const auto& [key, value] : record.entries()) {
        // With k3 gone, the index is one ahead from place 3 on, which holds k4. Writing k7 again
        // did not move it.
        const int index = place < 3 ? place : place + 1;
        ASSERT_EQ(key.toText(), "k" + std::to_string(index));
        ASSERT_EQ(value.toInt(), index == 7 ? -7 : index);
        ASSERT_EQ(record[key].toInt(), value.toInt());
        ++place;
    }
    EXPECT_EQ(place, 499);
}

TEST(Value, walksWhatStoodThereWhenTheWalkBegan)
{
    const Value list = Value::list({ 1, 2, 3 });
    int sum = 0;
    // The outer walk keeps the three items it began with, 1 + 2 + 3 = 6, while each inner walk
    // sees the refilled list, 3 * 100 = 300.
    for (const Value& item : list.items()) {
        list.clear();
        list.push(100);
        for (const Value& inner : list.items())
            sum += inner.toInt();
        sum += item.toInt();
    }
    EXPECT_EQ(sum, 306);
    EXPECT_EQ(list.size(), 1);
}

TEST(Value, dropsDeepTreesWithoutRecursion)
{
    Value deep = Value::list();
    for (int depth = 0; depth < 1'000'000; ++depth)
        deep = Value::list({ deep });
    // Releasing a million levels by one nested call each would use up the stack.
    deep = nullptr;
    EXPECT_TRUE(deep.isNone());
}

TEST(Value, convertsByItsRules)
{
    const double nan = std::numeric_limits<double>::quiet_NaN();
    const struct {
        Value value;
        bool truth;
        int32_t whole;
        String text;
    } cases[] = {
        { nullptr, false, 0, "" },
        { 0, false, 0, "0" },
        { nan, false, 0, "NaN" },
        { "", false, 0, "" },
        { "0x10", true, 16, "0x10" },
        { " 12.9 ", true, 12, " 12.9 " },
        { "12a", true, 0, "12a" },
        { "inf", true, 0, "inf" },
        { 0xFFFFFFFFu, true, -1, "4294967295" },
        { -7.9, true, -7, "-7.9" },
        { 1e5, true, 100000, "100000" },
        { 1e21, true, -559939584, "1e+21" },
        { 1.5e-7, true, 0, "1.5e-7" },
        { Value::list(), true, 0, "" },
        { Value::list({ 1, "b", Value::list({ true }) }), true, 0, "1,b,true" },
    };
    // Whole numbers wrap modulo 2^32 into the signed range: 4294967295 becomes -1 and 1e21 becomes
    // -559939584. Text that is not a number as a whole, such as "12a", gives 0 but is still true;
    // of the texts here only the empty one is false.
    for (const auto& test : cases) {
        EXPECT_EQ(test.value.toBool(), test.truth) << test.text;
        EXPECT_EQ(test.value.toInt(), test.whole) << test.text;
        EXPECT_EQ(test.value.toText(), test.text);
    }
    EXPECT_TRUE(Value(100) == Value("100"));
    EXPECT_FALSE(Value(nan) == Value(nan));
    EXPECT_FALSE(Value(nullptr) == Value(0));
    EXPECT_EQ(Value::list({ "7", 8 }).indexOf(7), 0);
    // The plain operators are undefined both for a divisor of zero and for INT32_MIN / -1.
    EXPECT_EQ(wholeQuotient(7, 0) + wholeRemainder(7, 0), 0);
    EXPECT_EQ(wholeQuotient(INT32_MIN, -1), INT32_MIN);
}

TEST(Value, roundsTheExactValueAwayFromZero)
{
    const struct {
        double number;
        int decimals;
        String text;
    } cases[] = { { 0.125, 2, "0.13" }, { 1.005, 2, "1.00" }, { -0.125, 2, "-0.13" }, { 2.5, 0, "3" },
        { 0.05, 1, "0.1" }, { 12.004, 2, "12.00" }, { 1e17, 1, "100000000000000000.0" },
        { -0.001, 2, "0.00" }, { 0.07 * 100, 0, "7" }, { 1.115, 2, "1.11" }, { 1.45, 1, "1.4" } };
    // 0.125 is exact in binary, a true half, and goes to 0.13. 1.005 is stored slightly below its
    // decimal form and gives 1.00; 0.05 is stored slightly above and gives 0.1. A result of zero
    // loses its minus.
    for (const auto& test : cases)
        EXPECT_EQ(fixedText(test.number, test.decimals), test.text);
}

TEST(Value, holdsObjectsWeaklyUnlessAskedToOwn)
{
    Ref<EventTarget> target = make<EventTarget>();
    const Value weak(target);
    Value owning = Value::owning(target);
    target = nullptr;
    EXPECT_NE(weak.as<EventTarget>(), nullptr);
    owning = nullptr;
    // With the last owner gone the weak value finds no object, yet it still counts as a handle.
    EXPECT_EQ(weak.object(), nullptr);
    EXPECT_TRUE(weak.isHandle());
}

TEST(TextUnits, countsAndCutsUtf16Units)
{
    EXPECT_EQ(textUnits("灯城a😀"), 5);
    EXPECT_EQ(cutUnits("灯城a😀b", 1, 3), "城a"); // Half a character is left out.
    EXPECT_EQ(findUnits("灯😀城灯", "灯", 1), 4);
    // E7 81 opens a character of three bytes that the g cuts short, and each of the two bytes gets
    // its own replacement mark.
    EXPECT_EQ(validUtf8("a\xE7\x81g\xFF"), "a\uFFFD\uFFFDg\uFFFD");
}

namespace {
struct Listener : Object {
    void hear(Event&) { ++heard; }
    int heard = 0;
};
// Always stands at the same address.
struct Successor final : Listener {
    static void* operator new(size_t)
    {
        // One static place serves all instances, so no two of them may live at the same time.
        alignas(std::max_align_t) static std::byte place[128];
        return place;
    }
    static void operator delete(void*) { }
};
}

TEST(EventTarget, callsEachStandingListenerOnceInOrder)
{
    const auto target = make<EventTarget>();
    const auto listener = make<Listener>();
    target->on("x", listener.get(), &Listener::hear);
    target->on("x", listener.get(), &Listener::hear);
    String order;
    const EventCallback second([&](Event&) { order += "b"; });
    // Taking second off works at once, although the round has begun; the listener added here waits
    // for the next raise.
    target->on("x", [&](Event&) {
        order += "a";
        target->off("x", second);
        target->on("x", [&](Event&) { order += "new"; });
    });
    target->on("x", second);
    target->on("x", [&](Event&) { order += "c"; });
    target->raise("x");
    EXPECT_EQ(order, "ac");
    EXPECT_EQ(listener->heard, 1);
    target->offAll();
    target->raise("x");
    EXPECT_EQ(listener->heard, 1);
}

TEST(EventTarget, outlivesADispatchThatDropsItsLastHolder)
{
    Ref<EventTarget> target = make<EventTarget>();
    Ref<Listener> listener = make<Listener>();
    EventTarget* raw = target.get();
    target->on("x", [&](Event&) {
        target = nullptr;
        listener = nullptr;
    });
    target->on("x", listener.get(), &Listener::hear);
    // Called through a plain pointer, as the first handler empties both handles. The round must
    // outlast the target, and the listener may be gone before its turn.
    raw->raise("x");
    EXPECT_FALSE(target);
}

TEST(EventTarget, tellsAListenerFromOneThatStoodAtItsAddress)
{
    const auto target = make<EventTarget>();
    for (int number = 0; number < 3; ++number) {
        const auto listener = make<Successor>();
        // Address and method are the same in each round. If this were taken for the earlier
        // registration and dropped as a double, heard would stay 0; if the old one were still
        // called too, it would be 2.
        target->on("x", listener.get(), &Listener::hear);
        target->raise("x");
        EXPECT_EQ(listener->heard, 1);
    }
}
