/*
 * Writes module files into the application's storage and opens them with Module::open(), which
 * answers through the Loop with an entry, or with an empty one when it refuses. The fixture trusts
 * a key made for the test, and the tests sign the built test module with it, spoil it, or sign it
 * with another key. Captured log text tells whether code of the module has run.
 */
#include "platform/file/Module.h"
#include "TestFolders.h"
#include "platform/app/Log.h"
#include "platform/app/Loop.h"
#include "platform/file/WholeFile.h"

namespace {

const std::filesystem::path g_builtModule = Files::folder(FileRoot::Application) / "libTestModule.so";

struct ModuleTest : testing::Test {
    ModuleTest()
    {
        LogCapture::begin();
        Module::trust(key.publicKey());
    }
    ~ModuleTest() override { LogCapture::end(); }

    // The answer must not come inside the call, so it is tested for absence before the loop
    // delivers. Without an answer, value() throws.
    static ModuleEntry open(std::string_view address)
    {
        std::optional<ModuleEntry> answer;
        Module::open(address, [&](ModuleEntry entry) { answer = entry; });
        EXPECT_FALSE(answer);
        EXPECT_TRUE(Loop::instance().settle(10'000));
        Loop::instance().deliver();
        return answer.value();
    }
    static bool hasRun() { return LogCapture::text().find("begins") != std::string_view::npos; }

    TestFolders folders;
    const SigningKey key = SigningKey::create();
    const Bytes code = readWholeFile(g_builtModule).value();
};

TEST_F(ModuleTest, refusesWhatIsNotSignedOrMadeForAnotherInterface)
{
    Bytes changed = signModule(code, key);
    // A single bit in the middle is enough to break the signature.
    changed[changed.size() / 2] ^= 1;
    Bytes other = code;
    const size_t mark = textOf(other).find("lanternward-interface:");
    ASSERT_NE(mark, String::npos);
    // The mark has 22 characters, so this is the one right after its colon. The changed code is
    // then signed with the trusted key, which leaves the interface as the reason to refuse it.
    uint8_t& digit = other[mark + 22];
    digit = digit == '0' ? '1' : '0';
    const std::pair<const char*, Bytes> files[] {
        { "unsigned", code },
        { "changed", changed },
        { "signed by somebody else", signModule(code, SigningKey::create()) },
        { "made for another interface", signModule(other, key) },
        { "no module", signModule(bytesOf("text"), key) },
        { "empty", {} },
    };
    for (const auto& [name, file] : files) {
        ASSERT_TRUE(Files::write("app-storage:/Bad.mod", file));
        EXPECT_FALSE(open("app-storage:/Bad.mod")) << name;
    }
    EXPECT_FALSE(open("app-storage:/Missing.mod"));
    // Refusal has to come before the code gets a chance to run.
    EXPECT_FALSE(hasRun());
}

TEST_F(ModuleTest, openingAgainGivesTheSameModule)
{
    ASSERT_TRUE(Files::write("app-storage:/Main.mod", signModule(code, key)));
    const ModuleEntry entry = open("app-storage:/Main.mod");
    ASSERT_TRUE(entry);
    const Value calls = Value::list();
    entry(std::array { calls });

    // An update lies elsewhere.
    ASSERT_TRUE(Files::write("app-storage:/new/Main.mod", signModule(code, key)));
    const ModuleEntry again = open("app-storage:/new/Main.mod");
    // The same code from another path gives the entry that is already there.
    EXPECT_EQ(again, entry);
    again(std::array { calls });
    EXPECT_EQ(calls.at(1), 2);

    // The file is tested all the same.
    ASSERT_TRUE(Files::write("app-storage:/Main.mod", code));
    // That this path was accepted before does not help: the file now has no signature.
    EXPECT_FALSE(open("app-storage:/Main.mod"));
}

TEST_F(ModuleTest, aFileCanSelectLinkedInCode)
{
    const ModuleEntry own = [](std::span<const Value>) {};
    Module::linkIn("Linked.mod", own);
    // The signed file is empty; its name alone leads to the linked-in entry. An unsigned file of
    // that name is refused, although the code is at hand.
    ASSERT_TRUE(Files::write("app-storage:/Linked.mod", signModule({}, key)));
    EXPECT_EQ(open("app-storage:/Linked.mod"), own);
    ASSERT_TRUE(Files::write("app-storage:/Linked.mod", bytesOf("unsigned")));
    EXPECT_FALSE(open("app-storage:/Linked.mod"));
}

}
