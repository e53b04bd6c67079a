/*
 * These tests register small classes and check how the registry names, creates and fills their
 * objects. A class is known by the last segment of its name, whatever package stands before it,
 * and its fields are read and written as values through the list given at registration.
 */
#include "platform/value/ClassRegistry.h"

namespace {

struct Lamp final : Object {
    int oil = 3;
    String owner = "Wei";
    bool isLit = false;
};

// Without a default constructor it can be registered and named, but not created by name.
struct Wick final : Object {
    explicit Wick(int length)
        : length(length)
    {
    }
    int length;
};

// Never registered, so its name is empty.
struct Unknown final : Object { };

TEST(ClassRegistry, findsClassesByTheLastSegmentOfTheirName)
{
    registerClass<Lamp>("city.things::Lamp",
        { classField<&Lamp::oil>("oil"), classField<&Lamp::owner>("owner"),
            classField<&Lamp::isLit>("lit") });
    registerClass<Wick>("Wick");
    for (const std::string_view name : { "Lamp", "other.place.Lamp", "things::Lamp", ":Lamp" })
        EXPECT_TRUE(ClassRegistry::instance().create<Lamp>(name)) << name;
    for (const std::string_view name : { "lamp", "Lamp.", "", "Wick" }) // A wick needs its length.
        EXPECT_FALSE(ClassRegistry::instance().create(name)) << name;
    EXPECT_EQ(ClassRegistry::instance().nameOf(Wick(2)), "Wick");
    EXPECT_EQ(ClassRegistry::instance().nameOf(Unknown()), "");
}

TEST(ClassRegistry, readsAndWritesRegisteredFields)
{
    registerClass<Lamp>("Lamp",
        { classField<&Lamp::oil>("oil"), classField<&Lamp::owner>("owner"),
            classField<&Lamp::isLit>("lit") });
    Lamp lamp;
    // Each value is of another kind than its field, so writing has to convert: "12" to 12, 7 to
    // "7" and 1 to true.
    const Value news = Value::record({ { "oil", "12" }, { "owner", 7 }, { "lit", 1 } });
    for (const ClassField& field : ClassRegistry::instance().fieldsOf(lamp)) {
        field.write(lamp, news[field.name]);
        // Holds although the kinds differ, 12 against "12", because values are compared loosely
        // here; isSame() is the strict way.
        EXPECT_EQ(field.read(lamp), news[field.name]) << field.name;
    }
    EXPECT_EQ(lamp.oil, 12);
    EXPECT_EQ(lamp.owner, "7");
    EXPECT_TRUE(lamp.isLit);
}

}
