/*
 * Checks how skeleton packages are loaded, shared, kept and dropped, and how the loader beneath
 * them shares out its places. The tests write tiny packages to the app's storage and list them as
 * assets, or hand finished data straight to the manager. Requests are answered through callbacks,
 * at once for held packages and otherwise after the app has taken a step. Manager and loader are
 * singletons, so the fixtures have to undo what each test leaves in them.
 */
#include "tests/game/GameTest.h"

#include "game/manager/EffectManager.h"
#include "game/manager/LoaderManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/Tools.h"
#include "platform/display/ImageFile.h"
#include "platform/file/Files.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"

using testing::Each;
using testing::Ne;

namespace {

constexpr std::string_view kFolder = "app-storage:/assets/bone/";

// About the least a skeleton needs: one joint, one plate and one act. The plate refers to the cut
// "dot", which atlasRecord supplies, so the two names have to change together.
Value skeletonRecord(std::string_view name)
{
    const Value joint
        = Value::record({ { "id", "root" }, { "on", -1 }, { "rest", Value::list({ 0, 0, 0 }) } });
    const Value face = Value::record({ { "cut", "dot" }, { "put", Value::list({ 0, 0 }) } });
    const Value plate = Value::record({ { "id", "dot" }, { "on", 0 }, { "faces", Value::list({ face }) } });
    const Value act = Value::record({ { "id", "stand" }, { "span", 1 }, { "turns", 1 } });
    return Value::record({ { "id", name }, { "joints", Value::list({ joint }) },
        { "plates", Value::list({ plate }) }, { "acts", Value::list({ act }) } });
}

Value packageRecord(std::initializer_list<std::string_view> names)
{
    const Value puppets = Value::list();
    for (const std::string_view name : names)
        puppets.push(skeletonRecord(name));
    return Value::record({ { "form", 1 }, { "puppets", puppets } });
}

// The single cut covers the whole 8 by 8 sheet, so the textures made for it in this document have
// that size as well.
Value atlasRecord()
{
    return Value::record({ { "form", 1 }, { "w", 8 }, { "h", 8 },
        { "cuts", Value::record({ { "dot", Value::list({ 0, 0, 8, 8 }) } }) } });
}

Ref<SkeletonAtlas> atlas() { return SkeletonAtlas::read(atlasRecord(), *Texture::fromColor(0, 8, 8)); }

}

struct SkeletonManagerTest : GameTest {
    SkeletonManagerTest() { Tools::$assetsData = Value::record(); }
    ~SkeletonManagerTest() override
    {
        // Walks over a copy, because clear() takes entries out of the list that packages() refers
        // to.
        for (const String& name : std::deque<String>(manager.packages()))
            manager.clear(name);
        Tools::$assetsData = {};
    }

    // A file has to be written and also listed, since the manager decides by the list whether a
    // resource exists. If writing fails, the assertion leaves the function before the file is
    // listed.
    static void put(const String& file, ByteView content)
    {
        ASSERT_TRUE(Files::write(String(kFolder) + file, content));
        Tools::$assetsData.set(String(kFolder) + file, 1);
    }
    // Writes the three files that make up a package; loading it therefore takes three loaders.
    static void putPackage(const String& name, std::initializer_list<std::string_view> skeletons)
    {
        put(name + "/skeleton.amf3", deflateBytes(*writeAmf3(packageRecord(skeletons))));
        put(name + "/texture.amf3", deflateBytes(*writeAmf3(atlasRecord())));
        put(name + "/texture.png", encodePng(*make<Bitmap>(8, 8)));
    }
    // Puts a package into the manager without files or loading, so it is held at once.
    void hold(const String& name, std::initializer_list<std::string_view> skeletons)
    {
        manager.addTextureAtlas(SkeletonData::read(packageRecord(skeletons)), atlas(), name);
    }

    SkeletonManager& manager = SkeletonManager::instance();
};

struct SingleFiles : SkeletonManagerTest {
    // Finished files keep their place in the loader until they are removed, and would take places
    // away from the next test.
    ~SingleFiles() override
    {
        for (const String& url : urls) {
            loader.removeLoader(url);
            loader.clear(url);
        }
    }

    // The number makes the address, so asking twice with the same one makes two requests for one
    // file.
    void ask(int number)
    {
        const String file = "text/" + std::to_string(number) + ".xml";
        put(file, bytesOf("<a/>"));
        urls.push_back(String(kFolder) + file);
        loader.load(urls.back(), LoaderManager::LOADER_XML, [this](LoaderManager::Source& source) {
            EXPECT_EQ(source.text, "<a/>");
            ++answers;
        });
    }

    LoaderManager& loader = LoaderManager::instance();
    std::vector<String> urls;
    int answers = 0;
};

TEST_F(SkeletonManagerTest, loadsAPackageOnceForAllWhoAsk)
{
    putPackage("A900", { "A900", "card" });
    std::vector<Ref<Skeleton>> built;
    const SkeletonManager::Built keep = [&](Ref<Skeleton> skeleton) { built.push_back(skeleton); };
    EXPECT_TRUE(manager.getArmature("A900", {}, [&](Ref<Skeleton> skeleton) { keep(skeleton); }));
    EXPECT_TRUE(manager.getArmature("A900", "card", [&](Ref<Skeleton> skeleton) { keep(skeleton); }));
    // A check answers false while the package is still on its way, but its callback is kept and
    // called later.
    EXPECT_FALSE(manager.check("A900", {}, true, [&](Ref<Skeleton> skeleton) { keep(skeleton); }));
    EXPECT_TRUE(built.empty());
    // Three requests share one load: these are the three files of the package, not three times
    // three.
    EXPECT_EQ(LoaderManager::instance().liveLoaders(), 3);

    app.step();
    ASSERT_EQ(built.size(), 3);
    EXPECT_THAT(built, Each(Ne(nullptr)));
    // The second request named a skeleton within the package; an empty name stands for the one
    // called like the package.
    EXPECT_EQ(built[1]->shownTexture(), "card");
    EXPECT_EQ(LoaderManager::instance().liveLoaders(), 0);

    // Held now: it answers at once, and a check answers without a skeleton.
    manager.getArmature("A900", {}, keep);
    EXPECT_TRUE(manager.check("A900", {}, false, keep));
    ASSERT_EQ(built.size(), 5);
    EXPECT_TRUE(built[3]);
    EXPECT_FALSE(built[4]);
}

TEST_F(SkeletonManagerTest, answersForPackagesThatAreMissingOrSpoilt)
{
    const size_t notices = EffectManager::instance().notices().size();
    int answers = 0;
    const SkeletonManager::Built none = [&](Ref<Skeleton> skeleton) {
        EXPECT_FALSE(skeleton);
        ++answers;
    };
    // For a package that is not listed, neither call uses its callback, and each adds one notice.
    EXPECT_FALSE(manager.getArmature("test_A", {}, none));
    EXPECT_TRUE(manager.check("test_A", {}, true, none)); // Nobody needs to wait for it.
    EXPECT_EQ(answers, 0);
    EXPECT_EQ(EffectManager::instance().notices().size(), notices + 2);
    EXPECT_EQ(EffectManager::instance().notices().back().info, "没有骨骼文件test_A");

    putPackage("A902", { "A902" });
    // A902 has a file that cannot be read, and A903 one that is listed but gone. Both look
    // available, so the requests are accepted, and the failure arrives later as a null skeleton.
    put("A902/texture.amf3", bytesOf("spoilt"));
    putPackage("A903", { "A903" });
    ASSERT_TRUE(Files::remove(String(kFolder) + "A903/texture.png"));
    EXPECT_TRUE(manager.getArmature("A902", {}, none));
    EXPECT_TRUE(manager.getArmature("A903", {}, none));
    app.step();
    EXPECT_EQ(answers, 2);
    EXPECT_EQ(EffectManager::instance().notices().size(), notices + 2)
        << "A spoilt file is no news for players.";

    // The next request tries again.
    putPackage("A903", { "A903" });
    bool isBuilt = false;
    // An earlier failure must not be remembered as the answer for this name.
    manager.getArmature("A903", {}, [&](Ref<Skeleton> skeleton) { isBuilt = skeleton != nullptr; });
    app.step();
    EXPECT_TRUE(isBuilt);
}

TEST_F(SkeletonManagerTest, refusesNamesThatCouldLeaveTheFolder)
{
    putPackage("A900", { "A900" });
    // The paths outside the folder are listed on purpose: the refusal must come from the name
    // itself, not from a missing entry.
    Tools::$assetsData.set("app-storage:/assets/bone/../secret/skeleton.amf3", 1);
    Tools::$assetsData.set("app-storage:/assets/bone/../secret.png", 1);
    EXPECT_TRUE(SkeletonManager::hasRes("A900"));
    EXPECT_TRUE(SkeletonManager::hasRes("A900/texture.png"));
    for (const char* name : { "../secret", "../secret.png", "", "A900/", "A900/../A900/texture.png" })
        EXPECT_FALSE(SkeletonManager::hasRes(name)) << name;
}

TEST_F(SkeletonManagerTest, keepsTwentyPackagesAndThePinnedOnes)
{
    for (int number = 22; number >= 1; --number) // The first one is the last used.
        hold("test_" + std::to_string(number), { "a" });
    // From front to back the list is test_1 to test_22. The last one is pinned, so it moves to the
    // front instead of being dropped; then test_21 and test_20 go, which leaves 20 with test_19 at
    // the end.
    game.mTextureNoDispose = { "test_22" };
    manager.clearDargon();
    EXPECT_EQ(manager.packages().size(), 20);
    EXPECT_EQ(manager.packages().front(), "test_22");
    EXPECT_EQ(manager.packages().back(), "test_19");

    // More pinned ones than are kept: it ends all the same.
    game.mTextureNoDispose.assign(manager.packages().begin(), manager.packages().end());
    // All 22 are pinned now. Moving pinned ones to the front could go round forever, so the pass
    // has to stop with more than 20 left.
    hold("X1", { "a" });
    hold("X2", { "a" });
    game.mTextureNoDispose.insert(game.mTextureNoDispose.end(), { "X1", "X2" });
    manager.clearDargon();
    EXPECT_EQ(manager.packages().size(), 22);

    // A check with true moves the package to the front, while a plain getArmature leaves the order
    // as it is.
    manager.check("test_5", {}, true);
    EXPECT_EQ(manager.packages().front(), "test_5");
    manager.getArmature("test_6");
    EXPECT_EQ(manager.packages().front(), "test_5");
}

TEST_F(SkeletonManagerTest, findsEffectsInWhicheverLibraryHasThem)
{
    EXPECT_EQ(manager.getRandomLibRes(), "");
    hold("lib", { "frame", "effect/e701" });
    hold("lib1", { "effect/e702" });
    // Without a package name, the libraries are searched for the one that has the effect.
    EXPECT_EQ(manager.buildArmature({}, "effect/e702")->shownTexture(), "effect/e702");
    EXPECT_FALSE(manager.buildArmature({}, "effect/e703"));
    // The draw takes effects of "lib" alone: "frame" is not an effect and e702 lies in "lib1", so
    // each chance ends at e701, given without its "effect/".
    for (const double chance : { 0.0, 0.4, 0.6, 0.99 }) {
        chances = { chance };
        EXPECT_EQ(manager.getRandomLibRes(), "e701");
    }
    manager.clear("lib1");
    EXPECT_FALSE(manager.buildArmature({}, "effect/e702"));
}

TEST_F(SingleFiles, loadFifteenAtOnce)
{
    for (int number = 0; number < 17; ++number)
        ask(number);
    app.step();
    // Fifteen files have been answered but still hold their places, so the other two wait until
    // places are given up. Removing their own addresses as well does not cancel them.
    EXPECT_EQ(answers, 15);
    for (const String& url : urls)
        loader.removeLoader(url);
    app.step();
    EXPECT_EQ(answers, 17);
}

TEST_F(SingleFiles, waitForNoneThatIsThereAlready)
{
    for (int number = 0; number < 16; ++number)
        ask(number);
    // Files 0 to 14 hold the fifteen places. Three requests wait, two of them for file 15.
    ask(15);
    ask(16);
    app.step();
    // Two places become free for three waiting requests. The second request for 15 must be served
    // by the file already there; if it took a place of its own, 16 would go unanswered and the
    // count would stop at 17.
    for (const int done : { 0, 1 }) {
        loader.removeLoader(urls[done]);
        app.step();
    }
    EXPECT_EQ(answers, 18);
}
