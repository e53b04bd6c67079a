/*
 * Opens a built module file first with an altered interface mark, which must be refused, then
 * unaltered, which must give the same entry twice, and finally runs that entry. The altered copy
 * is signed anew with the build's key, so its refusal comes from the mark and not from the
 * signature.
 */
#include "platform/app/TestApp.h"
#include "platform/file/Files.h"
#include "platform/file/Module.h"
#include "platform/file/WholeFile.h"
#include "platform/native/NativeLayer.h"

namespace {

constexpr std::string_view kInterfaceMark = "lanternward-interface:";

const std::filesystem::path g_module = Files::folder(FileRoot::Application) / "Main.mod";

// Waits for the callback by running the app. A refusal ends the wait too, because an optional that
// holds a null entry still has a value.
ModuleEntry open(TestApp& app, std::string_view address)
{
    std::optional<ModuleEntry> answer;
    Module::open(address, [&](ModuleEntry entry) { answer = entry; });
    app.runUntil([&] { return answer.has_value(); });
    return answer.value_or(nullptr);
}

SigningKey builtKey()
{
    SigningKey key {};
    const auto file = readWholeFile(MODULE_KEY);
    // The size must match exactly, which keeps the copy within the array.
    if (file && file->size() == key.secret.size())
        std::ranges::copy(*file, key.secret.begin());
    return key;
}

}

// This program holds none of the game's code.
TEST(ModuleFile, opensTwiceAndOnlyForItsOwnInterface)
{
    TestApp app;
    const SigningKey key = builtKey();
    Module::trust(key.publicKey());
    Bytes file = readWholeFile(g_module).value();
    ASSERT_TRUE(isSigned(file, key.publicKey()));

    // The signature is the file's tail and is cut off here, so that signModule() starts from the
    // bare content.
    Bytes other(file.begin(), file.end() - kSignatureSize);
    const size_t mark = textOf(other).find(kInterfaceMark);
    ASSERT_NE(mark, String::npos);
    uint8_t& digit = other[mark + kInterfaceMark.size()];
    // Changes the character right after the mark, whichever it was.
    digit = digit == '0' ? '1' : '0';
    ASSERT_TRUE(Files::write("app-storage:/Main.mod", signModule(other, key)));
    EXPECT_FALSE(open(app, "app-storage:/Main.mod"));

    ASSERT_TRUE(Files::write("app-storage:/Main.mod", file));
    const ModuleEntry entry = open(app, "app-storage:/Main.mod");
    ASSERT_TRUE(entry);
    EXPECT_EQ(open(app, "app-storage:/Main.mod"), entry);

    // It runs: without a configuration it asks for another try, and may be entered again.
    NativeSprite& stage = NativeLayer::instance().root();
    int notices = 0;
    stage.on("event_net_error", [&](Event&) { ++notices; });
    const Value none = Value::record();
    const std::array<Value, 9> arguments { none, Value(&stage), none, none, "1.4.0", {}, false, none, {} };
    for (int round = 1; round <= 2; ++round) {
        entry(arguments);
        app.run(0.2);
        EXPECT_EQ(notices, round);
    }
}
