/*
 * Checks the texts that describe a blend, a mode followed by three factors, then the colours made
 * from them, and lookups in the asset manifest. The last test has to fill the static manifest
 * before its table is built, since the table's rows already call Tools, and it empties the
 * manifest at the end.
 */
#include "game/utils/Tools.h"

TEST(ToolsColors, mixesBlendTexts)
{
    // The last number of a merge is the weight of the second text: from 2 to 1 at 0.75 gives 1.25.
    // At 0.5 the first mode is still kept. Missing factors count as 1. In mixedBlendMode a 2
    // raises the factors to the third power, 0.5 to 0.125, and an offset cannot push them below 0.
    const std::pair<String, String> cases[] {
        { Tools::getBlendMode({}, 1, 1, 1), "normal" },
        { Tools::getBlendMode("add", 0.5, 1, 1), "add|0.5,1,1" },
        { Tools::mergeBlendMode("add|2,2,2", "normal", 0.5), "add|1.50,1.50,1.50" },
        { Tools::mergeBlendMode("add|2,2,2", "normal", 0.75), "normal|1.25,1.25,1.25" },
        { Tools::mergeBlendMode("strange|1,2", "normal|0,0,0", 0), "normal|1.00,2.00,1.00" },
        { Tools::mixedBlendMode("normal|0.5,1,1", 1, -0.8, 0, 0), "normal|0.00,1.00,1.00" },
        { Tools::mixedBlendMode("add|0.5,2,1", 2), "add|0.13,8.00,1.00" },
        { Tools::getQulityBlendModel(1), "normal|0.6431372549019608,0.9254901960784314,0.1568627450980392" },
        { Tools::getQulityBlendModel(2), "normal|0.207843137254902,0.7686274509803922,1" },
        { Tools::getQulityBlendModel(4), "normal|1,0.8,0.06274509803921569" },
        { Tools::getQulityBlendModel(9), "normal|1,1,1" },
    };
    for (const auto& [mixed, expected] : cases)
        EXPECT_EQ(mixed, expected);
}

TEST(ToolsColors, mixesColors)
{
    // A factor of 1 is worth 200, and the result stops at 255: 2 gives FF, 0.5 gives 100, which is
    // 64 in hex.
    EXPECT_EQ(Tools::blendModeToColor("normal|2,0.5,0"), 0xFF6400u);
    EXPECT_EQ(Tools::blendModeToColor("normal"), 0xC8C8C8u);
    EXPECT_EQ(Tools::mixedColor(0xFF0000, 1, 0x888833, 1), 0xFF8833u);
    EXPECT_EQ(Tools::getQulityColor(4), 0xFFCC10u);
    EXPECT_EQ(Tools::getQulityColor(-1), 0u);
}

TEST(ToolsPaths, findsAssetsInTheManifest)
{
    Tools::$assetsData = Value::record(
        { { "app:/assets/a/A900.png", 0 }, { "app-storage:/assets/audio/x.mp3", 1'785'000'000'000.0 },
            { "app-storage:/assets/b.jpg", -1 }, { "version", "1.4.0" } });
    const std::pair<String, String> cases[] {
        { Tools::getAssetsPath("assets/audio/x.mp3"), "app-storage:/assets/audio/x.mp3" },
        { Tools::getAssetsPath("audio/x.mp3"), "" },
        { Tools::getAssetsPath("assets/y.mp3"), "" },
        { Tools::getAssetsPathByBitmap("assets/b"), "app-storage:/assets/b.jpg" },
        { Tools::getAssetsPathBySrc("A900"), "app:/assets/a/A900.png" },
        { Tools::getBasenameFromUrl("assets/bone/A900.png?v=3"), "A900" },
        { Tools::getExtensionFromUrl("assets/bone/A900.png?v=3"), "png" },
        { Tools::getBasenameFromUrl("assets/bone/ui.index"), "ui" },
        { Tools::getBasenameFromUrl("bone/skeleton"), "skeleton" },
        { Tools::getExtensionFromUrl("bone/skeleton"), "" },
    };
    for (const auto& [found, expected] : cases)
        EXPECT_EQ(found, expected);
    // x.mp3 fits both filters and so comes twice. b.jpg is left out for its -1, though the bitmap
    // lookup above still finds it.
    EXPECT_EQ(Tools::getAssetsArr(Tools::$assetsData, { "assets/", "x." }),
        (std::vector<String> { "app:/assets/a/A900.png", "app-storage:/assets/audio/x.mp3",
            "app-storage:/assets/audio/x.mp3" }));
    Tools::$assetsData = {};
}
