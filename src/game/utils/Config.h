/*
 * Holds the fixed values of the client: colours, resource names, screen sizes, numbers and text
 * patterns, as compile-time constants without state, so no start-up order has to be kept. ColorSet
 * packs up to five colours into a fixed array that can exist at compile time and turns into a
 * Value when it is handed on. Pattern likewise keeps just the text of a regular expression, and
 * its two methods apply that text to an input. Config has no instances and is used through its
 * static members. Many of its strings are lookup names or beginnings of such names, so the exact
 * spelling, case and trailing underscore of a value matter more than the name of its constant.
 */
#pragma once

#include "platform/value/Value.h"
#include "shell/ConfigSys.h"

#include <array>

// A few colours in a fixed order. Goes wherever a list of colours is taken.
struct ColorSet {
    // Five slots are as many as the longest set, COLOR_QUALITY, needs; a longer set needs a larger
    // array first. The braces clear every slot, so one that the list doesn't reach reads 0x000000,
    // which is not COLOR_BLACK (0x030205).
    std::array<uint32_t, 5> colors {};
    // Number of slots filled from the list. It is the one way to tell a colour that was given from
    // a cleared slot, because 0 is a valid colour as well.
    int count = 0;

    // Not explicit, so a plain braced list can stand where a ColorSet is expected. The list may
    // hold at most five colours; in a constexpr set a sixth stops the build, since constant
    // evaluation rejects a write past the array. An empty list is allowed and leaves count at 0.
    constexpr ColorSet(std::initializer_list<uint32_t> list)
    {
        // The position in the list becomes the index. For COLOR_ENERGY, 0xFFFFFF goes to slot 0
        // and 0x8CE6FF to slot 1, count ends at 2, and slots 2 to 4 stay 0.
        for (const uint32_t color : list)
            colors[count++] = color;
    }
    // The index must be from 0 to 4 and is not compared with count. COLOR_ENERGY[2] therefore
    // gives 0x000000, not an error. The colour comes back as a copy, so a set can't be changed
    // through this operator.
    constexpr uint32_t operator[](int index) const { return colors[index]; }
    // Implicit, so a set can be passed directly where a Value is taken. It is not constexpr,
    // unlike the rest of the type: the conversion happens at run time, even for the constant sets
    // in Config.
    operator Value() const;
};

// A regular expression.
struct Pattern {
    // Borrowed, not owned: the text must outlive the Pattern, which string literals do. Keeping
    // only a pointer lets a Pattern be constexpr. For REGEX_NAME and "ui/box.png?v=2", groups
    // gives "box.png?v=2", "box" and "png"; for "ui/box" the last one is "". With "a.b.png" the
    // name is "a.b", because only the last dot can start the extension.
    const char* expression;

    // An expression that has to cover the whole text must bring its own ^ and $, as REGEX_TEL and
    // REGEX_MAIL do. REGEX_PWD has neither, so one listed character at any place is enough. Mind
    // the sense of the result: true means well formed for the first two, but a forbidden character
    // for REGEX_PWD.
    bool matches(std::string_view text) const; // Anywhere in the text.
    // The whole match and its groups; empty without a match. Groups that took no part are "".
    std::vector<String> groups(std::string_view text) const;
};

// The constants that the whole client shares. Not all have a user: a screen that puts a name together, from a
// kind or a number, has the beginning itself.
class Config final {
public:
    // Rules out objects of this class; with final there are no derived ones either. New members
    // have to be static to be reachable.
    Config() = delete;

    // Colours, 0xRRGGBB
    static constexpr uint32_t COLOR_BLACK = 0x030205;
    // The top byte of these numbers is 0 because they carry no opacity. Code that wants opacity
    // has to supply it separately; read as 0xAARRGGBB, this white would be fully transparent.
    static constexpr uint32_t COLOR_WHITE = 0xFFFFFF;
    // Slightly warm, not neutral: red is 204, green 203 and blue 198.
    static constexpr uint32_t COLOR_GRAY = 0xCCCBC6;
    static constexpr uint32_t COLOR_YELLOW = 0xFFFF00;
    static constexpr uint32_t COLOR_ORANGE = 0xC75400;
    // The same value as COLOR_EC3737 further down. The two are independent, so changing one leaves
    // the users of the other as they were.
    static constexpr uint32_t COLOR_RED = 0xEC3737;
    static constexpr uint32_t COLOR_GREEN = 0x499600;
    // Split into bytes, this is red 0x00, green 0x8F = 143 and blue 0xBE = 190. The leading zeros
    // must stay in mind when such a number is turned into text: without padding to six digits it
    // would read "8FBE".
    static constexpr uint32_t COLOR_BLUE = 0x008FBE;
    // Also entry 3 of COLOR_QUALITY, where the number is written out again. To keep both alike,
    // change both.
    static constexpr uint32_t COLOR_Purple = 0xD801C1;
    // Not the same as COLOR_ffcc10 below, nor as the 0xFFCC11 in some of the sets: blue is 0x5E =
    // 94 here, against 16 and 17 there.
    static constexpr uint32_t COLOR_GOLD = 0xFFCC5E;
    // From here on the constant's name spells its value. For another shade, add a constant and
    // move the users to it; a changed value under the old name would make the name false.
    static constexpr uint32_t COLOR_B5884E = 0xB5884E;
    static constexpr uint32_t COLOR_A14C0E = 0xA14C0E;
    static constexpr uint32_t COLOR_EFDFD0 = 0xEFDFD0;
    static constexpr uint32_t COLOR_7E9E2F = 0x7E9E2F;
    static constexpr uint32_t COLOR_A4EC28 = 0xA4EC28;
    static constexpr uint32_t COLOR_C3B3A4 = 0xC3B3A4;
    static constexpr uint32_t COLOR_615C59 = 0x615C59;
    static constexpr uint32_t COLOR_DBC85F = 0xDBC85F;
    static constexpr uint32_t COLOR_D4000A = 0xD4000A;
    static constexpr uint32_t COLOR_E4C97C = 0xE4C97C;
    static constexpr uint32_t COLOR_F8C611 = 0xF8C611;
    static constexpr uint32_t COLOR_5D2800 = 0x5D2800;
    static constexpr uint32_t COLOR_8FEE17 = 0x8FEE17;
    static constexpr uint32_t COLOR_8CE6FF = 0x8CE6FF;
    static constexpr uint32_t COLOR_EFC293 = 0xEFC293;
    static constexpr uint32_t COLOR_164F07 = 0x164F07;
    static constexpr uint32_t COLOR_344BAC = 0x344BAC;
    static constexpr uint32_t COLOR_98590A = 0x98590A;
    static constexpr uint32_t COLOR_982E0A = 0x982E0A;
    static constexpr uint32_t COLOR_FFE63A = 0xFFE63A;
    static constexpr uint32_t COLOR_B31806 = 0xB31806;
    static constexpr uint32_t COLOR_5C5C5C = 0x5C5C5C;
    static constexpr uint32_t COLOR_EC3737 = 0xEC3737;
    static constexpr uint32_t COLOR_3D6609 = 0x3D6609;
    static constexpr uint32_t COLOR_F0E5CE = 0xF0E5CE;
    static constexpr uint32_t COLOR_B19F8D = 0xB19F8D;
    static constexpr uint32_t COLOR_C6FF88 = 0xC6FF88;
    static constexpr uint32_t COLOR_B59F94 = 0xB59F94;
    static constexpr uint32_t COLOR_653920 = 0x653920;
    // Differs by one step of blue from the 0xFFCC11 in COLOR_SERVERNAME, COLOR_SERVERLIST and
    // CLOLOR_FORGE, so a search for one number doesn't find the other.
    static constexpr uint32_t COLOR_ffcc10 = 0xFFCC10;

    // Sets of colours: for plain text, text in ( ), in [ ] and in { }
    static constexpr ColorSet COLOR_W_G_Y_G { 0xFFFFFF, 0xA0A0A0, 0xFFFF00, 0x499600 };
    // The sets write their numbers out and don't refer to the single colours above. A change to
    // COLOR_A4EC28, for example, doesn't reach slot 1 here.
    static constexpr ColorSet COLOR_SERVERNAME { 0xFFFFFF, 0xA4EC28, 0xFFCC11, 0x871B05 };
    // Order decides the meaning. For a text like "a(b)[c]{d}", a gets 0xFFCC11, b 0x499600, c
    // 0xEFDFD0 and d 0x871B05. In COLOR_SERVERNAME the same 0xFFCC11 belongs to [ ], so the two
    // sets can't be swapped.
    static constexpr ColorSet COLOR_SERVERLIST { 0xFFCC11, 0x499600, 0xEFDFD0, 0x871B05 };
    static constexpr ColorSet COLOR_ROLEATTRS { 0xE4C97C, 0xFFFFFF, 0xA4EC28, 0xFFCC10 };
    // Brackets make no difference in colour here. The four equal entries are still needed: with
    // one entry, slots 1 to 3 would read 0x000000 and the bracketed parts would turn black.
    static constexpr ColorSet COLOR_EQUIPATTRS { 0xFFFFFF, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF };
    // Plain text has the value of COLOR_BLACK, and [ ] and { } share one green, so only ( ) stands
    // apart from them.
    static constexpr ColorSet COLOR_EQUIPCOUNT { 0x030205, 0x344BAC, 0x499600, 0x499600 };
    static constexpr ColorSet COLOR_FORGEEQUIP { 0xFFFFFF, 0xE4C97C, 0xFFFFFF, 0xFFCC10 };
    // Alternates between white for plain text and [ ], and the value of COLOR_BLACK for ( ) and {
    // }. Both extremes occur in one set, so a background has to leave both readable.
    static constexpr ColorSet COLOR_FORGEEQUIP2 { 0xFFFFFF, 0x030205, 0xFFFFFF, 0x030205 };
    // The three kinds of brackets look the same, in the value of COLOR_GOLD; which kind a text
    // uses matters only for other sets.
    static constexpr ColorSet COLOR_SELLPIRCE { 0xC3B3A4, 0xFFCC5E, 0xFFCC5E, 0xFFCC5E };
    static constexpr ColorSet COLOR_BAGTEXT { 0xFFCC10, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF };
    // The second colour is the value of COLOR_GOLD, 0xFFCC5E, not that of COLOR_YELLOW, 0xFFFF00.
    static constexpr ColorSet COLOR_W_Y_W_W { 0xFFFFFF, 0xFFCC5E, 0xFFFFFF, 0xFFFFFF };
    static constexpr ColorSet COLOR_SKILLDESC { 0xDBC85F, 0x008FBE, 0x008FBE, 0x008FBE };
    // Fills slots 0 and 1 only. Texts shown with it should keep to plain parts and ( ), as slots 2
    // and 3 read 0x000000.
    static constexpr ColorSet COLOR_ENERGY { 0xFFFFFF, 0x8CE6FF };
    static constexpr ColorSet COLOR_FIGHT { 0xFFFFFF, 0xC0C0C0, 0x60CCFF, 0xFF8060 };
    static constexpr ColorSet COLOR_GUIDE { 0xF0F0F0, 0xA0A0A0, 0xF06000, 0xFF0000 };
    // Differs from COLOR_GUIDE in the first two slots, which are darker here: 0x333333 against
    // 0xF0F0F0 for plain text. The colours for [ ] and { } are the same in both, so a change to
    // those belongs in both sets.
    static constexpr ColorSet COLOR_GUIDE2 { 0x333333, 0x808080, 0xF06000, 0xFF0000 };
    // Two colours, for plain text and ( ); the other kinds of brackets have no colour of their
    // own.
    static constexpr ColorSet CLOLOR_EXP { 0xFFFFFF, 0x008FBE };
    // Three colours, so { } is the one kind left without an entry: slot 3 reads 0x000000.
    static constexpr ColorSet CLOLOR_FORGE { 0xFFCC11, 0x499600, 0xFFFFFF };
    // Two colours again. The set that follows is indexed by quality instead of by bracket and
    // fills all five slots, from index 0 to 4.
    static constexpr ColorSet COLOR_LVUP { 0xE4C97C, 0xFFFFFF };
    // One for each quality of an item.
    static constexpr ColorSet COLOR_QUALITY { 0xFFFFFF, 0x499600, 0x008FBE, 0xD801C1, 0xFFCC5E };

    // Font sizes
    static constexpr int FONT_SIZE_20 = 20;
    static constexpr int FONT_SIZE_23 = 23;
    static constexpr int FONT_SIZE_25 = 25;
    static constexpr int FONT_SIZE_28 = 28;
    static constexpr int FONT_SIZE_30 = 30;

    // Alignments
    static constexpr const char* LAYOUT_LEFT = "left";
    // These are character pointers, so == between two of them compares addresses. Compare the text
    // instead, for example through std::string_view; equal words from different places need not
    // share an address.
    static constexpr const char* LAYOUT_RIGHT = "right";
    static constexpr const char* LAYOUT_TOP = "top";
    static constexpr const char* LAYOUT_BOTTOM = "bottom";
    // The group has one word for the middle and none that is reserved for the vertical direction.
    static constexpr const char* LAYOUT_CENTER = "center";

    // Music
    static constexpr const char* MUSIC_MAIN = "main";
    static constexpr const char* MUSIC_LOADING = "loading";
    static constexpr const char* MUSIC_HELL = "hell";
    // The fight tracks count from 1 to 4. Code that forms the name from a number must start at 1,
    // as there is no constant for "fight0".
    static constexpr const char* MUSIC_FIGHT_1 = "fight1";
    static constexpr const char* MUSIC_FIGHT_2 = "fight2";
    static constexpr const char* MUSIC_FIGHT_3 = "fight3";
    static constexpr const char* MUSIC_FIGHT_4 = "fight4";

    // Sound effects
    static constexpr const char* SOUND_MOIVE1 = "moive1";
    // The spelling "moive" is part of the value and returns in BONE_MOIVE, EFFECT_MOIVE1 and
    // UI_BG_MOIVE_. Changing it here changes the name that is asked for, so the resource would
    // have to be renamed with it.
    static constexpr const char* SOUND_MOIVE2 = "moive2";
    static constexpr const char* SOUND_MOIVE3 = "moive3";
    // The number in the constant and the one in the value differ: 0 here stands for "btn1". Don't
    // derive one from the other.
    static constexpr const char* SOUND_BTN_0 = "btn1";
    static constexpr const char* SOUND_CHECKBOX = "checkbox";
    static constexpr const char* SOUND_FORGE_ADD = "forgeadd";
    static constexpr const char* SOUND_FORGE_STARUP = "forgestarup";
    static constexpr const char* SOUND_FORGE_LEVELUP = "forgelevelup";
    static constexpr const char* SOUND_ROLE_STARUP = "rolestarup";
    // Plays the same name as SOUND_ROLE_STARUP. Replacing that sound's resource changes both; to
    // part them, give this constant a value of its own.
    static constexpr const char* SOUND_ROLE_RANKUP = "rolestarup";
    static constexpr const char* SOUND_DRAGON_LEVELUP = "dragonlevelup";
    static constexpr const char* SOUND_GET_CAD1 = "getcad1";
    static constexpr const char* SOUND_GET_CAD10 = "getcad10";
    // Shares "getcad1" with SOUND_GET_CAD1, while SOUND_GET_CAD10 has its own name. The value
    // can't be formed from the 11.
    static constexpr const char* SOUND_GET_CAD11 = "getcad1";
    // The value comes from another naming scheme than its neighbours, so a search for "dragon"
    // among the resources won't lead to this sound.
    static constexpr const char* SOUND_DRAGON = "monster4";
    static constexpr const char* SOUND_DRAGON_D01 = "e_9029";
    static constexpr const char* SOUND_REWARD = "rewardsound";
    static constexpr const char* SOUND_MAIL_GET = "getmailsound";
    static constexpr const char* SOUND_BUY_SELL = "buysellsound";
    static constexpr const char* SOUND_BINGO_USE = "bingousesound";
    // Four numbered names, from 1 to 4. The effects EFFECT_HELL_BG1 to EFFECT_HELL_BG7 go further,
    // so an index into those can't be used here unchecked.
    static constexpr const char* SOUND_HELL_BG1 = "hellbg1";
    static constexpr const char* SOUND_HELL_BG2 = "hellbg2";
    static constexpr const char* SOUND_HELL_BG3 = "hellbg3";
    static constexpr const char* SOUND_HELL_BG4 = "hellbg4";
    // The value says "hellmoney", although the constant speaks of a box; look for the resource
    // under the value.
    static constexpr const char* SOUND_HELL_BOXOPEN = "hellmoney";
    static constexpr const char* SOUND_MONEF_FALL = "moneyfall";
    static constexpr const char* SOUND_ROLE_LEVELUP = "rolelevelup";
    static constexpr const char* SOUND_THIEF_APPEAR = "thiefappear";
    static constexpr const char* SOUND_THIEF_FOUND = "thiefbefound";
    static constexpr const char* SOUND_THIEF_OPENBOX = "thiefopenbox";
    static constexpr const char* SOUND_THIEF_TIRED = "thieftired";
    static constexpr const char* SOUND_GOD_WASH = "godwash";
    static constexpr const char* SOUND_GODCALLED = "godcalled";
    static constexpr const char* SOUND_GODUP = "godup";
    static constexpr const char* SOUND_GODRECALLED = "godrecalled";
    static constexpr const char* SOUND_GODTOUCH = "godtouch";

    // Pieces of server and page addresses
    static constexpr const char* S_GATEWAY = ConfigSys::S_GATEWAY;
    // This and its two neighbours repeat the members of ConfigSys with the same names. Change the
    // text there, not here. They must remain constant expressions in ConfigSys, or these lines
    // stop compiling.
    static constexpr const char* S_TAG = ConfigSys::S_TAG;
    static constexpr const char* S_INTERFACE = ConfigSys::S_INTERFACE;
    // The page addresses are relative: they have no scheme, no host and no leading slash. The part
    // put in front has to end in "/", or the two names run together.
    static constexpr const char* ADDRESS_AGREE = "help/agreement.html";
    static constexpr const char* ADDRESS_PVP = "help/pvp.html";
    static constexpr const char* ADDRESS_UNIVERSE = "help/universe.html";
    static constexpr const char* ADDRESS_HELL = "help/hell.html";
    static constexpr const char* ADDRESS_GRAVEORE = "help/grave.html";
    // Ends in "/" and names no page, unlike the entries above, so the rest has to be appended
    // before use. The installer's address below is the opposite case: it is complete and takes
    // nothing in front.
    static constexpr const char* ADDRESS_NOTICE = "notice/";
    // The reading app's installer.
    static constexpr const char* ADDRESS_BOOKDOWN = "https://books.lanternward.example/reader.apk";

    // Screen sizes
    static constexpr int STAGE_WIDTH_MAX = 640;
    // The stage sizes are for an upright screen, width first. A 9:16 screen that is 640 wide is
    // 640 * 16 / 9 = 1137.8 high, which just fits into 1138; STAGE_HEIGHT_IPHONE5 with 1136 stays
    // two below.
    static constexpr int STAGE_HEIGHT_MAX = 1138;
    static constexpr int STAGE_WIDTH_IPHONE = 320;
    static constexpr int STAGE_HEIGHT_IPHONE = 480;
    static constexpr int STAGE_WIDTH_IPHONE4 = 640;
    // Exactly twice STAGE_WIDTH_IPHONE and STAGE_HEIGHT_IPHONE, so both have the proportion 3:2
    // and a layout for one scales to the other without bars.
    static constexpr int STAGE_HEIGHT_IPHONE4 = 960;
    static constexpr int STAGE_WIDTH_IPHONE5 = 640;
    static constexpr int STAGE_HEIGHT_IPHONE5 = 1136;
    static constexpr int STAGE_WIDTH_IPAD = 768;
    // 1024 to 768 is 4:3, the proportion given in STAGE_PROPORTION_4_3. The iPad 3 values double
    // both sides and keep it.
    static constexpr int STAGE_HEIGHT_IPAD = 1024;
    static constexpr int STAGE_WIDTH_IPAD3 = 1536;
    static constexpr int STAGE_HEIGHT_IPAD3 = 2048;
    static constexpr int STAGE_WIDTH_ANDROID_MIN = 480;
    // 800 / 480 is about 1.67, between the 1.5 of the iPhone 4 and the 1.775 of the iPhone 5. A
    // layout has to cope with heights between those two.
    static constexpr int STAGE_HEIGHT_ANDROID_MIN = 800;
    // Long side first, so for an upright screen the first number goes with the height. Compare by
    // multiplying crosswise: 768 * 4 and 1024 * 3 are both 3072. Integer division would lose the
    // proportion, as 1024 / 768 gives 1.
    static constexpr std::array<int, 2> STAGE_PROPORTION_4_3 { 4, 3 };

    // Numbers of the system
    static constexpr int SYS_MENU_NUM = 5;
    // Several numbers in this group are 5, such as SYS_MENU_NUM, SYS_POINTS_NUM and SYS_TEAM_NUM.
    // None is derived from another, so use the one that fits the purpose; a change to one leaves
    // the others alone.
    static constexpr int SYS_STAR_MAX = 5;
    static constexpr int SYS_SIDE_NUM = 4;
    static constexpr int SYS_SIGN_NUM = 4;
    static constexpr int SYS_POINTS_NUM = 5;
    static constexpr int SYS_EQUIP_NUM = 8;
    static constexpr int SYS_DRAGON_NUM = 20;
    static constexpr int SYS_TEXURE_NUM = 8; // Textures made from built-in pictures that are kept.
    static constexpr int SYS_SMALLSTAR_WH = 15;
    static constexpr int SYS_ICON_WH = 92; // Side of an item's cell.
    static constexpr int SYS_TEAM_NUM = 5;
    static constexpr int SYS_SOUL_NUM = 10;
    static constexpr int SYS_COMBATICON_NUM = 5;
    static constexpr int SYS_COMBATLEQUIP_NUM = 5;
    // As a share from 0 to 1, this lets 35 percent of the picture behind show through: under a
    // black mask, a brightness of 200 becomes 70.
    static constexpr double SYS_MASK_ALPHA = 0.65; // Of the mask behind a pop-up.
    // Lighter than the mask of a pop-up: 55 percent of the picture behind stays visible, so a
    // brightness of 200 under black becomes 110.
    static constexpr double SYS_MASK_HODE_ALPHA = 0.45; // Behind a docked part.
    // A double although the number is whole, so a division by it keeps its fraction: 100 / 30.0 is
    // about 3.33, where two integers would give 3.
    static constexpr double SYS_SCROLL_NUM = 30;
    static constexpr int SYS_SERVICE_SLICE_NUM = 2;
    static constexpr int SYS_DRAGONSKILL_MAX = 4;
    // 40 less than STAGE_WIDTH_MAX, which leaves 20 on each side when the line is centred on a
    // stage of that width. The two are not linked, so check this one when the stage width changes.
    static constexpr int SYS_LOADINGWIDTH = 600; // Width of the tip line on the loading screen.
    // Textures with such names are kept for good.
    static constexpr const char* SYS_BITMAP_IGNORE_PREFIX = "ui_main_";
    // Negative because y grows downwards and the figure is the origin. The highest place is thus
    // the smallest y, and the limit is kept with a maximum, not a minimum: max(-350, -288) gives
    // -288, while -100 stays as it is.
    static constexpr int POPWORD_MAX_HEIGHT = -288; // Highest place of a speech bubble above its figure.
    // With 1, the font path becomes "assets/font/1x" and the texture path "assets/texture/1x".
    // Another number switches both at once, so both folders must exist for it.
    static constexpr int SYS_SCALEFACTOR = 1; // Fills {0} in the paths below.

    // Platform codes
    static constexpr const char* SYS_PF_WIN = "WIN";
    // The codes are in capitals, and a comparison of text is case-sensitive: "ios" is not equal to
    // SYS_PF_IOS.
    static constexpr const char* SYS_PF_MAC = "MAC";
    static constexpr const char* SYS_PF_LNX = "LNX";
    static constexpr const char* SYS_PF_AND = "AND";
    static constexpr const char* SYS_PF_IOS = "IOS";

    // Fonts, packages and folders
    static constexpr const char* FONT_NAME = "AppFont";
    // Independent of FONT_NAME, so a change of the general font doesn't reach text that uses this
    // one.
    static constexpr const char* FONT_LOADING = "SimSong";
    static constexpr const char* FONT_BITMAP = "Font_numAndtag_1";
    static constexpr const char* FONT_BITMAP2 = "Font_numAndtag_2";
    // Ends in "/", so a package name can follow directly: with BONE_UI it becomes
    // "assets/bone/ui". The font and texture paths below have no slash at the end and need one
    // before a file name.
    static constexpr const char* PATH_ASSETS_BONE = "assets/bone/";
    static constexpr const char* BONE_LIB = "lib";
    static constexpr const char* BONE_UI = "ui";
    static constexpr const char* BONE_MOIVE = "moive";
    // {0} is a placeholder for the scale factor and has to be replaced before use; the "x" after
    // it belongs to the folder's name and stays.
    static constexpr const char* PATH_ASSETS_FONT = "assets/font/{0}x";
    static constexpr const char* PATH_ASSETS_TEXTURE = "assets/texture/{0}x";

    // Animations of the package "ui"
    static constexpr const char* DRAGON_WARNING = "warning";
    static constexpr const char* CHESS_LUCKY = "lucky";
    static constexpr const char* UNLOCK = "unlock";
    static constexpr const char* COMBAT1 = "combat1";

    // Effects
    static constexpr const char* EFFECT_LIGHT = "light";
    static constexpr const char* EFFECT_LIGHT0 = "light0";
    static constexpr const char* EFFECT_FAILLIGHT = "faillight";
    static constexpr const char* EFFECT_FIRE0 = "fire0";
    static constexpr const char* EFFECT_EDDY0 = "eddy0";
    static constexpr const char* EFFECT_RANK = "rank";
    static constexpr const char* EFFECT_SHOWAVATAR = "show_avatar";
    static constexpr const char* EFFECT_ITEM1 = "item1";
    // The numbers of the item effects have gaps: 1, 2, 4, 7 and 11. A loop over the numbers would
    // ask for names that have no constant here, so pick from the ones that exist.
    static constexpr const char* EFFECT_ITEM2 = "item2";
    static constexpr const char* EFFECT_ITEM4 = "item4";
    static constexpr const char* EFFECT_ITEM7 = "item7";
    static constexpr const char* EFFECT_ITEM11 = "item11";
    static constexpr const char* EFFECT_GOLDDROP1 = "golddrop1";
    static constexpr const char* EFFECT_GOLDDROP2 = "golddrop2";
    static constexpr const char* EFFECT_AVATARSHOW_M = "avatar_show_m";
    static constexpr const char* EFFECT_AVATARSHOW_W = "avatar_show_w";
    static constexpr const char* EFFECT_BUILDGRAVE = "buildgrave";
    static constexpr const char* EFFECT_BUILDGRAVE2 = "buildgrave2";
    // The value is "appear"; the effect with mist in its value is EFFECT_THIEF, "thief_mist".
    static constexpr const char* EFFECT_MIST = "appear";
    static constexpr const char* EFFECT_DRAGON = "dragon_show";
    static constexpr const char* EFFECT_CHECKBOXEGG = "checkboxegg";
    static constexpr const char* EFFECT_EQUIPDRESS = "equip_dress";
    // The 1 doesn't appear in the value, which is the short "equip". Appending a 1 to
    // EFFECT_EQUIPDRESS would give a different name.
    static constexpr const char* EFFECT_EQUIPDRESS1 = "equip";
    static constexpr const char* EFFECT_GOLDDROPONE1 = "golddropone1";
    static constexpr const char* EFFECT_OPENAVATARBEHIND = "openavatarbehind";
    static constexpr const char* EFFECT_OPENAVATARFRONT = "openavatarfront";
    static constexpr const char* EFFECT_CLOUD = "cloud";
    // The plain "rankup" belongs to number 2, while "rankup1" is EFFECT_RANKUP1. Appending the
    // number to a common beginning would work for 1 and miss this one.
    static constexpr const char* EFFECT_RANKUP2 = "rankup";
    static constexpr const char* EFFECT_STARUP = "starup";
    static constexpr const char* EFFECT_RANKUP1 = "rankup1";
    static constexpr const char* EFFECT_ADDONES = "addones";
    static constexpr const char* EFFECT_REWARD = "reward";
    static constexpr const char* EFFECT_THIEF = "thief_mist";
    static constexpr const char* EFFECT_THIEFBOX = "thief_box";
    static constexpr const char* EFFECT_HELL_HP = "hell_hp";
    static constexpr const char* EFFECT_HELL_MP = "hell_mp";
    // In the constant "SELF" comes before "HELL", in the value it comes last: "hell_hpself". The
    // names for the own side are formed by appending "self" to EFFECT_HELL_HP and EFFECT_HELL_MP.
    static constexpr const char* EFFECT_SELF_HELL_HP = "hell_hpself";
    static constexpr const char* EFFECT_SELF_HELL_MP = "hell_mpself";
    static constexpr const char* EFFECT_HELL_HP_ON = "hell_hpon";
    static constexpr const char* EFFECT_HELL_MP_ON = "hell_mpon";
    static constexpr const char* EFFECT_HELL_HERO_ON = "hell_heroon";
    static constexpr const char* EFFECT_HELL_HERO_OFF = "hell_herooff";
    // There is an "on" name for the enemy but no "off" name, unlike for the hero, so code that
    // treats both sides alike needs a separate case when switching off.
    static constexpr const char* EFFECT_HELL_ENEMY_ON = "hell_enemyon";
    static constexpr const char* EFFECT_HELL_DOOR = "hell_door";
    static constexpr const char* EFFECT_HELL_ENTER_FONT = "hell_enter_font";
    static constexpr const char* EFFECT_HELL_ENTER = "hell_enter";
    static constexpr const char* EFFECT_HELL_BOSSBG = "hell_bossbg";
    static constexpr const char* EFFECT_HELL_FENCE = "hell_fence";
    // Seven names, numbered from 1, so a zero-based index i needs i + 1: index 0 gives "hell_bg1"
    // and index 6 "hell_bg7".
    static constexpr const char* EFFECT_HELL_BG1 = "hell_bg1";
    static constexpr const char* EFFECT_HELL_BG2 = "hell_bg2";
    static constexpr const char* EFFECT_HELL_BG3 = "hell_bg3";
    static constexpr const char* EFFECT_HELL_BG4 = "hell_bg4";
    static constexpr const char* EFFECT_HELL_BG5 = "hell_bg5";
    static constexpr const char* EFFECT_HELL_BG6 = "hell_bg6";
    static constexpr const char* EFFECT_HELL_BG7 = "hell_bg7";
    static constexpr const char* EFFECT_BINGO_REWARD1 = "bingo_reward1";
    static constexpr const char* EFFECT_BINGO_REWARD2 = "bingo_reward2";
    static constexpr const char* EFFECT_BINGO_REWARD3 = "bingo_reward3";
    static constexpr const char* EFFECT_PVE_CLOUD1 = "pve_cloud1";
    static constexpr const char* EFFECT_PVE_CLOUD2 = "pve_cloud2";
    static constexpr const char* EFFECT_BINGO_INREWARD1 = "bingo_inreward1";
    static constexpr const char* EFFECT_BINGO_INREWARD2 = "bingo_inreward2";
    static constexpr const char* EFFECT_FORGE_OVEN = "forge_oven";
    static constexpr const char* EFFECT_PVE_BLOW = "pve_blow";
    static constexpr const char* EFFECT_GOLDBUY_LIGHT = "goldbuy_light";
    static constexpr const char* EFFECT_MAIN_WAGER = "main_wager";
    static constexpr const char* EFFECT_PVE_ALL = "pve_all";
    static constexpr const char* EFFECT_PVE_NEWBATTLE = "pve_newbattle";
    static constexpr const char* EFFECT_GODSHOW = "godshow";
    static constexpr const char* EFFECT_MAINENTER1 = "mainenter1";
    static constexpr const char* EFFECT_MAINENTER2 = "mainenter2";
    static constexpr const char* EFFECT_GOLDBUYBOX = "goldbuybox";
    static constexpr const char* EFFECT_ITEM_PVE = "item_pve";
    // Found under "button1", not under a name with "light"; EFFECT_LIGHT and EFFECT_LIGHT0 are
    // separate effects.
    static constexpr const char* EFFECT_BTN_LIGHT = "button1";
    static constexpr const char* EFFECT_DRAGONSKILLOPEN1 = "dragonskillopen1";
    static constexpr const char* EFFECT_DRAGONSKILLOPEN2 = "dragonskillopen2";
    static constexpr const char* EFFECT_WAGER_AVATAR = "wager_avatar";
    static constexpr const char* EFFECT_LOGIN = "login";
    static constexpr const char* EFFECT_ROLESTARUP1 = "role_starup1";
    static constexpr const char* EFFECT_ROLESTARUP2 = "role_starup2";
    static constexpr const char* EFFECT_ROLERANKUP = "role_rankup";
    static constexpr const char* EFFECT_ROLERANKUP_EQUIP = "role_rankup_equip";
    // The value "role_equipup" is easily confused with "role_rankup_equip" directly above; these
    // are two different effects.
    static constexpr const char* EFFECT_ROLEEQUIP = "role_equipup";
    static constexpr const char* EFFECT_WAGER_RAIN = "wager_rain";
    static constexpr const char* EFFECT_WAGER_AVATARSHOW = "wager_avatarshow";
    static constexpr const char* EFFECT_PVE_ADVANCED = "pve_advanced";
    static constexpr const char* EFFECT_PVE_ADVANCED1 = "pve_advanced1";
    static constexpr const char* EFFECT_PVE_ADVANCED_SELECT1 = "pve_advanced_select1";
    static constexpr const char* EFFECT_PVE_ADVANCED_SELECT2 = "pve_advanced_select2";
    // Not the same as EFFECT_CREATEROLE, whose value is "create_role". The words are only swapped,
    // so a slip between the two still compiles and shows up at run time at the earliest.
    static constexpr const char* EFFECT_ROLECREATE = "role_create";
    static constexpr const char* EFFECT_CHESS_CURSOR = "chess_cursor";
    // This name and the next end in "sound" but belong to the effects, so they are looked up as
    // effects and not among the SOUND_ names.
    static constexpr const char* EFFECT_ROLE_EQUIPUPSOUND = "role_equipupsound";
    static constexpr const char* EFFECT_ROLE_RANKUPSOUND = "role_rankupsound";
    // Same text as SOUND_MOIVE1. The string alone doesn't tell whether an effect or a sound is
    // meant; that depends on where it is passed.
    static constexpr const char* EFFECT_MOIVE1 = "moive1";
    static constexpr const char* EFFECT_MOIVE2 = "moive2";
    static constexpr const char* EFFECT_CREATEROLE = "create_role";
    static constexpr const char* EFFECT_DRAGON_UP = "dragon_up";
    // Top is number 2 and bottom number 1, so the numbers run upwards from below. Swapping them to
    // follow the order of the lines would exchange the two layers.
    static constexpr const char* EFFECT_GODSGET_TOP = "godget2";
    static constexpr const char* EFFECT_GODSGET_BOTTOM = "godget1";
    // Counts from 0, unlike most numbered effects here, so a zero-based index or a flag turned
    // into 0 or 1 fits without an offset.
    static constexpr const char* EFFECT_GODHAVE0 = "godhave0";
    static constexpr const char* EFFECT_GODHAVE1 = "godhave1";
    static constexpr const char* EFFECT_GODNAME = "godname";
    static constexpr const char* EFFECT_BOSS_ENTER = "boss_enter";
    static constexpr const char* EFFECT_BOSS_WARNING = "boss_warning";
    static constexpr const char* EFFECT_GODCAST = "godcast";
    static constexpr const char* EFFECT_GODSTARUP = "godstarup";
    static constexpr const char* EFFECT_MAIN_SIGN = "main_sign";
    static constexpr const char* EFFECT_MAIN_ACTIVITY = "main_activity";
    static constexpr const char* EFFECT_MAIN_PAY1 = "main_pay1";
    static constexpr const char* EFFECT_MAIN_PAY2 = "main_pay2";
    static constexpr const char* EFFECT_MAIN_MAIL = "main_mail";
    static constexpr const char* EFFECT_VIP_UP = "vip_up";
    static constexpr const char* EFFECT_ROLE_STARUPKEY = "role_starupkey";
    static constexpr const char* EFFECT_CONSUME_COST1 = "consume_cost1";
    static constexpr const char* EFFECT_CONSUME_COST2 = "consume_cost2";
    static constexpr const char* EFFECT_CONSUME_COST3 = "consume_cost3";
    static constexpr const char* EFFECT_EQUIPUP2 = "equipup2";
    static constexpr const char* EFFECT_GODCHANGE = "godchange";
    static constexpr const char* EFFECT_HORCRUX_WASHUP = "horcrux_washup";
    static constexpr const char* EFFECT_HORCRUX_LEVELOVER = "horcrux_levelover";
    static constexpr const char* EFFECT_GRAVE_SCENE = "grave_scene";
    static constexpr const char* EFFECT_GRAVE_SCENE2 = "grave_scene2";
    static constexpr const char* EFFECT_BOOK = "book";
    static constexpr const char* EFFECT_TOMBDOUBLE = "tombdouble";

    // Textures of the battle
    static constexpr const char* BAR_BG = "barBg";
    // The names of the battle textures don't begin with SYS_BITMAP_IGNORE_PREFIX, so the rule that
    // keeps textures for good doesn't apply to them.
    static constexpr const char* BAR1 = "bar1";
    static constexpr const char* BAR2 = "bar2";
    static constexpr const char* BAR3 = "bar3";
    static constexpr const char* BAR_MP_BG = "barMpBg";
    static constexpr const char* BAR_MP = "barMp";
    // The value is in capitals and distinct from BAR_MP, which is "barMp". A lookup that ignores
    // case and underscores would mix them up.
    static constexpr const char* MP_BAR = "MP_BAR";
    static constexpr const char* AVATAR_FG = "avatarFg";
    static constexpr const char* AVATAR_VOID = "avatarVoid";
    static constexpr const char* COMBAT_TOP = "combatTop";
    static constexpr const char* NEXT_BTN = "nextBtn";
    static constexpr const char* SIDE_BG = "sideBg";
    static constexpr const char* BOX = "box";
    static constexpr const char* PAUSE = "pause";
    static constexpr const char* AUTO_BTN0 = "autoBtn0";
    static constexpr const char* AUTO_BTN1 = "autoBtn1";
    static constexpr const char* AUTO_BTN2 = "autoBtn2";
    static constexpr const char* MP_WARN = "mpWarn";
    // The three zeros belong to the name; this is a complete texture name, not a beginning to
    // which a number is added.
    static constexpr const char* DRAGON_BTN = "dragonBtn000";
    static constexpr const char* LV_BG = "lvBg";
    static constexpr const char* MAPBG = "mapBg";
    static constexpr const char* MAPFRAME = "mapFrame";

    // Textures of the main and loading screens
    static constexpr const char* UI_MAIN_ = "ui_main_";
    // These names all begin with "ui_main_", the value of SYS_BITMAP_IGNORE_PREFIX, so their
    // textures stay in memory. Giving another texture such a name makes it permanent too, and
    // renaming one of these lets it go.
    static constexpr const char* UI_MAIN_FG = "ui_main_fg";
    static constexpr const char* UI_MAIN_LG = "ui_main_lg";
    static constexpr const char* UI_MAIN_MG = "ui_main_mg";
    static constexpr const char* UI_MAIN_TG = "ui_main_tg";
    static constexpr const char* UI_MAIN_BG = "ui_main_bg";
    static constexpr const char* UI_MAIN_MASK = "ui_main_mask";
    static constexpr const char* UI_MAIN_INDEX = "ui_main_index";
    static constexpr const char* UI_MAIN_LOAD = "ui_main_load";
    static constexpr const char* UI_MAIN_LOGO = "ui_main_logo";
    static constexpr const char* UI_MAIN_SIDE = "ui_main_side";
    static constexpr const char* UI_MAIN_GG = "ui_main_gg";

    // Pictures that stand alone
    static constexpr const char* UI_BM_GRAIN = "ui_bm_grain";
    // "ui_bm_" is not the prefix that keeps textures for good, so don't count on one of these
    // staying loaded after its screen is gone.
    static constexpr const char* UI_BM_LIGHT = "ui_bm_light";
    static constexpr const char* UI_BM_OPEN = "ui_bm_open";
    static constexpr const char* UI_BM_AGREE = "ui_bm_agree";
    static constexpr const char* UI_BM_ROLE = "ui_bm_role";
    static constexpr const char* UI_BM_SKIN = "ui_bm_skin";
    static constexpr const char* UI_BM_NAMEBG = "ui_bm_namebg";
    static constexpr const char* UI_BM_FAIL = "ui_bm_fail";
    static constexpr const char* UI_BM_MASK = "ui_bm_mask";
    static constexpr const char* UI_BM_CYCLEBG = "ui_bm_cyclebg";
    static constexpr const char* UI_BM_BINGOBG = "ui_bm_bingobg";
    static constexpr const char* UI_BM_FIRSTPAY_GIFT = "ui_bm_firstpay_gift";
    static constexpr const char* UI_BM_GOLDBUY = "ui_bm_goldbuy";
    static constexpr const char* UI_BM_ACTIVITY = "ui_bm_activity";
    static constexpr const char* UI_BM_ROLE1 = "ui_bm_role1";
    static constexpr const char* UI_BM_ROLE2 = "ui_bm_role2";
    static constexpr const char* UI_BM_WAGERBG = "ui_bm_wagerbg";
    static constexpr const char* UI_BM_CHESSBG = "ui_bm_chessbg";
    static constexpr const char* UI_BM_HELL_BG1 = "ui_bm_hell_bg1";
    static constexpr const char* UI_BM_HELL_ORNAMENT = "ui_bm_hell_ornament";
    static constexpr const char* UI_BM_HELL_CIRCLE_BOSS = "ui_bm_hell_circle_boss";
    static constexpr const char* UI_BM_HELL_CIRCLE = "ui_bm_hell_circle";
    static constexpr const char* UI_BM_HELL_ROAD_UP = "ui_bm_hell_road_up";
    static constexpr const char* UI_BM_HELL_ROAD_DOWN = "ui_bm_hell_road_down";
    static constexpr const char* UI_BM_HELL_ROAD_NEXTUP = "ui_bm_hell_road_nextup";
    static constexpr const char* UI_BM_HELL_ROAD_NEXTDOWN = "ui_bm_hell_road_nextdown";
    static constexpr const char* UI_BM_HELL_ENTER_BG = "ui_bm_hell_enterbg";
    static constexpr const char* UI_BM_BOTTOMBG = "ui_bm_bottombg";
    static constexpr const char* UI_BM_STARUP = "ui_bm_starup";
    static constexpr const char* UI_BM_LEVELUP = "ui_bm_levelup";
    static constexpr const char* UI_BM_RANKUP = "ui_bm_rankup";
    static constexpr const char* UI_BM_GODLEFT = "ui_bm_godleft";
    static constexpr const char* UI_BM_VIPLEVELUP = "ui_bm_viplevelup";
    static constexpr const char* UI_BM_GODBG = "ui_bm_godbg";
    static constexpr const char* UI_BM_LOADING = "ui_bm_loading";
    static constexpr const char* UI_BM_HORCRUX_MAINBG = "ui_bm_horcrux_mainbg";
    static constexpr const char* UI_BM_HORCRUX_ICON = "ui_bm_horcrux_icon";
    static constexpr const char* UI_BM_GRAVE = "ui_bm_grave";
    static constexpr const char* UI_BM_GRAVE_INFO = "ui_bm_grave_info";
    static constexpr const char* UI_BM_TEAM = "ui_bm_team";
    // Only the beginning of a name, and the same one that the whole group shares. The rest must be
    // appended; by itself it names no single picture.
    static constexpr const char* UI_START_BG = "ui_bm_";
    static constexpr const char* UI_FIGHT_END_BG = "ui_bm_yellow_bg";

    // Textures of the interface. A name that ends in _ begins those of a numbered family: "ui_bg_tab_0001"
    static constexpr const char* UI_BG_ = "ui_bg_";
    // With the four digits of the example above, number 1 becomes "ui_bg_bar_0001". This text also
    // begins UI_BG_BAR0_ to UI_BG_BAR4_, so a test for the prefix alone catches those five
    // families as well.
    static constexpr const char* UI_BG_BAR_ = "ui_bg_bar_";
    static constexpr const char* UI_BG_MASK_ = "ui_bg_mask_";
    // The 0 selects the family and the number comes after it: "ui_bg_bar_0_0001".
    static constexpr const char* UI_BG_BAR0_ = "ui_bg_bar_0_";
    static constexpr const char* UI_BG_BAR1_ = "ui_bg_bar_1_";
    static constexpr const char* UI_BG_BAR2_ = "ui_bg_bar_2_";
    static constexpr const char* UI_BG_BAR3_ = "ui_bg_bar_3_";
    static constexpr const char* UI_BG_BAR4_ = "ui_bg_bar_4_";
    static constexpr const char* UI_BG_RANKMASK = "ui_bg_rankmask";
    static constexpr const char* UI_BG_NAME = "ui_bg_name";
    static constexpr const char* UI_BG_EQUIP_ = "ui_bg_equip_";
    static constexpr const char* UI_BG_TITLE_ = "ui_bg_title_";
    static constexpr const char* UI_BG_MAILTITLE = "ui_bg_mailtitle";
    static constexpr const char* UI_BG_EFFECT_ = "ui_bg_effect_";
    static constexpr const char* UI_BG_TEXT = "ui_bg_text";
    // Ends in an underscore and so begins a family, with the same text as UI_BG_TEXT1_ below.
    // UI_BG_TEXT_2, in spite of its similar name, is a complete name.
    static constexpr const char* UI_BG_TEXT_1 = "ui_bg_text1_";
    static constexpr const char* UI_BG_TEXT_2 = "ui_bg_text_2";
    static constexpr const char* UI_BG_ENERGY = "ui_bg_energy";
    static constexpr const char* UI_BG_HEAD_ = "ui_bg_head_";
    static constexpr const char* UI_BG_HEADMASK = "ui_bg_headmask";
    static constexpr const char* UI_BG_GOD_ = "ui_bg_god_";
    static constexpr const char* UI_BG_LINE_SMALL_ = "ui_bg_line_small_";
    static constexpr const char* UI_BG_LINE_NORMAL_ = "ui_bg_line_normal_";
    static constexpr const char* UI_BG_ROUND = "ui_bg_round";
    static constexpr const char* UI_BG_SKILL_ = "ui_bg_skill_";
    static constexpr const char* UI_BG_LINE = "ui_bg_line";
    static constexpr const char* UI_BG_SIGN = "ui_bg_sign";
    static constexpr const char* UI_BG_SIGNGET = "ui_bg_signget";
    static constexpr const char* UI_BG_SIGNTITLE_ = "ui_bg_signtitle_";
    static constexpr const char* UI_BG_TEAMNAME = "ui_bg_teamname";
    static constexpr const char* UI_BG_TEAMTYPE = "ui_bg_teamtype";
    static constexpr const char* UI_BG_TEAMEQUIP = "ui_bg_teamequip";
    static constexpr const char* UI_BG_ROLELEVEL = "ui_bg_rolelevel";
    static constexpr const char* UI_BG_OPENLINE = "ui_bg_openline";
    static constexpr const char* UI_BG_PVE = "ui_bg_pve";
    static constexpr const char* UI_BG_STAR = "ui_bg_star";
    static constexpr const char* UI_BG_SHADOW = "ui_bg_shadow";
    static constexpr const char* UI_BG_LINELEFT = "ui_bg_lineleft";
    static constexpr const char* UI_BG_TITLETEXT = "ui_bg_titletext";
    static constexpr const char* UI_BG_TEAMBIG = "ui_bg_teambig";
    static constexpr const char* UI_BG_UINT = "ui_bg_uint";
    static constexpr const char* UI_BG_CYCLEITEM0 = "ui_bg_cycleitem0";
    static constexpr const char* UI_BG_CYCLEITEM1 = "ui_bg_cycleitem1";
    static constexpr const char* UI_BG_SCROLL = "ui_bg_scroll";
    static constexpr const char* UI_BG_LEVEL = "ui_bg_level";
    static constexpr const char* UI_BG_UNLOCK = "ui_bg_unlock";
    static constexpr const char* UI_BG_RANKUP = "ui_bg_rankup";
    static constexpr const char* UI_BG_CHAT = "ui_bg_chat";
    static constexpr const char* UI_BG_CHATBAR = "ui_bg_chatbar";
    static constexpr const char* UI_BG_CHAT0 = "ui_bg_chat0";
    static constexpr const char* UI_BG_CHAT1 = "ui_bg_chat1";
    static constexpr const char* UI_BG_CHAT_UNREAD = "ui_bg_chat_unread";
    static constexpr const char* UI_BG_GUIDE = "ui_bg_guide";
    static constexpr const char* UI_BG_GUIDE1 = "ui_bg_guide1";
    static constexpr const char* UI_BG_ROLE_ = "ui_bg_role_";
    static constexpr const char* UI_BG_HALF = "ui_bg_half";
    static constexpr const char* UI_BG_GOD_LINE = "ui_bg_god_line";
    static constexpr const char* UI_BG_TIMEOUT = "ui_bg_timeout";
    static constexpr const char* UI_BG_HEADLIGHT = "ui_bg_headlight";
    static constexpr const char* UI_BG_LINE_2 = "ui_bg_line_2";
    static constexpr const char* UI_BG_LINE_5_ = "ui_bg_line_5_";
    static constexpr const char* UI_BG_LINE_GRAY = "ui_bg_line_gray";
    static constexpr const char* UI_BG_RANK_ = "ui_bg_rank_";
    static constexpr const char* UI_BG_NUMBER_ = "ui_bg_number_";
    static constexpr const char* UI_BG_SWEEP = "ui_bg_sweep";
    static constexpr const char* UI_BG_HIGHT = "ui_bg_hight";
    // A complete name with a single digit. UI_BG_TITLE_ with a four-digit 7 would give
    // "ui_bg_title_0007", which is another texture.
    static constexpr const char* UI_BG_TITLE_7 = "ui_bg_title_7";
    static constexpr const char* UI_BG_SIGN_ = "ui_bg_sign_";
    static constexpr const char* UI_BG_VS = "ui_bg_vs";
    static constexpr const char* UI_BG_OPEN = "ui_bg_open";
    static constexpr const char* UI_BG_LINE_3 = "ui_bg_line_3";
    static constexpr const char* UI_BG_TEAMSEAT_ = "ui_bg_teamseat_";
    static constexpr const char* UI_BG_TITLE_8 = "ui_bg_title_8";
    static constexpr const char* UI_BG_BAMBOO = "ui_bg_bamboo";
    static constexpr const char* UI_BG_PVE_ = "ui_bg_pve_";
    static constexpr const char* UI_BG_LEVEL1 = "ui_bg_level1";
    static constexpr const char* UI_BG_CHANGEID = "ui_bg_changeid";
    static constexpr const char* UI_BG_CYCLEINFO = "ui_bg_cycleinfo";
    static constexpr const char* UI_BG_LINE_4 = "ui_bg_line_4";
    static constexpr const char* UI_BG_CURSOR = "ui_bg_cursor";
    static constexpr const char* UI_BG_SELLLINE = "ui_bg_sellline";
    static constexpr const char* UI_BG_EQUIPSEL = "ui_bg_equipsel";
    // The value begins with "ui_bm_", so it belongs with the pictures that stand alone and not
    // with the "ui_bg_" textures around it.
    static constexpr const char* UI_BG_PVEMAP = "ui_bm_pve1";
    static constexpr const char* UI_BG_PVETITLE = "ui_bg_pve_title";
    static constexpr const char* UI_BG_PVE_TOP = "ui_bg_pve_top";
    static constexpr const char* UI_BG_BINGOCARD_ = "ui_bg_bingocard_";
    static constexpr const char* UI_BG_TEXT1_ = "ui_bg_text1_";
    static constexpr const char* UI_BG_BINGOMASK = "ui_bg_bingomask";
    static constexpr const char* UI_BG_YELLOLINE = "ui_bg_yelloline";
    static constexpr const char* UI_BG_PVESTAR = "ui_bg_pvestar";
    static constexpr const char* UI_BG_COUNT = "ui_bg_count";
    static constexpr const char* UI_BG_HALF2 = "ui_bg_half2";
    static constexpr const char* UI_BG_CHAT_ = "ui_bg_chat_";
    static constexpr const char* UI_BG_BARRAGE = "ui_bg_barrage";
    static constexpr const char* UI_BG_EQUIPMASK = "ui_bg_equipmask";
    static constexpr const char* UI_BG_CURSOR2 = "ui_bg_cursor2";
    static constexpr const char* UI_BG_BARRAGE_ = "ui_bg_barrage_";
    static constexpr const char* UI_BG_PAY_ = "ui_bg_pay_";
    static constexpr const char* UI_BG_MOIVE_ = "ui_bg_moive_";
    static constexpr const char* UI_BG_CLOSE_ = "ui_bg_close_";
    static constexpr const char* UI_BG_LEFT0 = "ui_bg_left0";
    static constexpr const char* UI_BG_LEFT4 = "ui_bg_left4";
    // The 0 follows without an underscore, so this name can't be formed from UI_BG_SMALL_, which
    // gives "ui_bg_small_" and a number.
    static constexpr const char* UI_BG_SMALL_0 = "ui_bg_small0";
    static constexpr const char* UI_BG_SMALL_ = "ui_bg_small_";
    static constexpr const char* UI_BG_NORMAL_ = "ui_bg_normal_";
    static constexpr const char* UI_BG_NORMAL0_ = "ui_bg_normal0_";
    static constexpr const char* UI_BG_NORMAL1_ = "ui_bg_normal1_";
    static constexpr const char* UI_BG_ADD_ = "ui_bg_add_";
    static constexpr const char* UI_BG_GOD = "ui_bg_god";
    static constexpr const char* UI_BG_MENU_ = "ui_bg_menu_";
    static constexpr const char* UI_BG_TAB_ = "ui_bg_tab_";
    static constexpr const char* UI_BG_RETURN_ = "ui_bg_return_";
    static constexpr const char* UI_BG_CHECK_ = "ui_bg_check_";
    static constexpr const char* UI_BG_RANDOM = "ui_bg_random";
    static constexpr const char* UI_BG_SMALL = "ui_bg_small";
    static constexpr const char* UI_BG_CIRCLE_ = "ui_bg_circle_";
    static constexpr const char* UI_BG_BACK = "ui_bg_back";
    static constexpr const char* UI_BG_SEX_ = "ui_bg_sex_";
    static constexpr const char* UI_BG_ADVANCED_ = "ui_bg_advanced_";
    // A complete name, while UI_BG_NORMAL0_, UI_BG_NORMAL1_ and UI_BG_NORMAL3_ begin families.
    // Code that goes through the kinds by number has to treat 2 separately.
    static constexpr const char* UI_BG_NORMAL2 = "ui_bg_normal2";
    static constexpr const char* UI_BG_BARRAGE_ONOFF = "ui_bg_barrage_onoff";
    static constexpr const char* UI_BG_NORMAL3_ = "ui_bg_normal3_";
    static constexpr const char* UI_BG_ICON_ = "ui_bg_icon_";
    // The underscore is in the constant only. The value is the same text as UI_BG_RANDOM, and by
    // the rule for this group it counts as a complete name; the value decides, not the constant.
    static constexpr const char* UI_BG_RANDOM_ = "ui_bg_random";
    static constexpr const char* UI_BG_SIGN_ICON_ = "ui_bg_sign_icon";
    static constexpr const char* UI_BG_FROMTO = "ui_bg_fromto";
    static constexpr const char* UI_BG_NOHAVE = "ui_bg_nohave";
    static constexpr const char* UI_BG_HAVEEQUIP_ = "ui_bg_haveequip";
    static constexpr const char* UI_BG_UP0 = "ui_bg_up0";
    static constexpr const char* UI_BG_UP1 = "ui_bg_up1";
    static constexpr const char* UI_BG_STAR_ = "ui_bg_star_";
    static constexpr const char* UI_BG_STAR2_ = "ui_bg_star2_";
    static constexpr const char* UI_BG_STARBIG = "ui_bg_starbig";
    static constexpr const char* UI_BG_BUILD_ = "ui_bg_build_";
    static constexpr const char* UI_BG_MENU_ICON_ = "ui_bg_menu_icon_";
    static constexpr const char* UI_BG_ROLETYPE_ = "ui_bg_roletype_";
    // Begins with the text of UI_BG_ROLETYPE_. When names are sorted by prefix, test for this
    // longer one first, or its textures land in the family with the shorter name.
    static constexpr const char* UI_BG_ROLETYPE_NOBORDER_ = "ui_bg_roletype_noborder_";
    static constexpr const char* UI_BG_GODBTN = "ui_bg_godbtn";
    static constexpr const char* UI_BG_ADD = "ui_bg_add";
    static constexpr const char* UI_BG_CHATSMALL = "ui_bg_chatsmall";
    static constexpr const char* UI_BG_EQUIPCOUNTBG = "ui_bg_equipcountbg";
    static constexpr const char* UI_BG_COM = "ui_bg_com";
    static constexpr const char* UI_BG_OPENLOGO_ = "ui_bg_openlogo_";
    static constexpr const char* UI_BG_GET_ = "ui_bg_get_";
    static constexpr const char* UI_BG_POINT_ = "ui_bg_point_";
    static constexpr const char* UI_BG_SELECT = "ui_bg_select";
    static constexpr const char* UI_BG_TAG0_ = "ui_bg_tag0_";
    static constexpr const char* UI_BG_TAG1_ = "ui_bg_tag1_";
    static constexpr const char* UI_BG_BOSS = "ui_bg_boss";
    static constexpr const char* UI_BG_TEAMBG = "ui_bg_teambg";
    static constexpr const char* UI_BG_TEAMEXP = "ui_bg_teamexp";
    static constexpr const char* UI_BG_ITEM_ = "ui_bg_item_";
    static constexpr const char* UI_BG_LEVELUP = "ui_bg_levelup";
    static constexpr const char* UI_BG_TAG = "ui_bg_tag";
    static constexpr const char* UI_BG_EMBG = "ui_bg_embg";
    static constexpr const char* UI_BG_ROLE_ICON_ = "ui_bg_role_icon_";
    static constexpr const char* UI_BG_LVUP_ICON = "ui_bg_lvup_icon";
    static constexpr const char* UI_BG_VIP = "ui_bg_vip";
    static constexpr const char* UI_BG_TASK_ = "ui_bg_task_";
    static constexpr const char* UI_BG_SETTING_ = "ui_bg_setting_";
    static constexpr const char* UI_BG_SIDE_ = "ui_bg_side_";
    static constexpr const char* UI_BG_LOGIN = "ui_bg_login";
    static constexpr const char* UI_BG_ISWIN_ = "ui_bg_iswin_";
    static constexpr const char* UI_BG_SELL = "ui_bg_sell";
    static constexpr const char* UI_BG_RANKNAME_ = "ui_bg_rankname_";
    static constexpr const char* UI_BG_NEXT = "ui_bg_next";
    // The reverse of UI_BG_RANDOM_: the constant has no underscore at its end, but the value has,
    // so a number must be appended.
    static constexpr const char* UI_BG_DRAGON = "ui_bg_dragon_";
    static constexpr const char* UI_BG_ARROW_ = "ui_bg_arrow_";
    static constexpr const char* UI_BG_BOX = "ui_bg_box";
    static constexpr const char* UI_BG_RANKNUMBER_ = "ui_bg_ranknumber_";
    static constexpr const char* UI_BG_BOX_OPEN = "ui_bg_box_open";
    static constexpr const char* UI_BG_DSKILL_BOTTOM_ = "ui_bg_dskill_bottom_";
    static constexpr const char* UI_BG_UNKNOWN = "ui_bg_unknown";
    static constexpr const char* UI_BG_ADD2 = "ui_bg_add2";
    static constexpr const char* UI_BG_CYCLERANK_ = "ui_bg_cyclerank_";
    static constexpr const char* UI_BG_UNKNOWN2 = "ui_bg_unknown2";
    static constexpr const char* UI_BG_PVE_COMBAT_ = "ui_bg_pve_combat_";
    static constexpr const char* UI_BG_SWEEP_ICON = "ui_bg_sweep_icon";
    static constexpr const char* UI_BG_ZB = "ui_bg_zb";
    static constexpr const char* UI_BG_HELL_BOSS = "ui_bg_hell_boss";
    static constexpr const char* UI_BG_HELL_CLEAN = "ui_bg_hellclean";
    static constexpr const char* UI_BG_KILLED = "ui_bg_killed";
    static constexpr const char* UI_BG_GOLDBUYBOX_ = "ui_bg_goldbuybox_";
    static constexpr const char* UI_BG_GOLDBUYOPENBOX_ = "ui_bg_goldbuyopenbox_";
    static constexpr const char* UI_BG_COIN_ = "ui_bg_coin_";
    static constexpr const char* UI_BG_VIPLV = "ui_bg_viplv";
    static constexpr const char* UI_BG_PVE_ADVANCED = "ui_bg_pve_advanced";
    static constexpr const char* UI_BG_UNKNOWAF = "ui_bg_unknowaf";
    static constexpr const char* UI_BG_PVE_MARK = "ui_bg_pve_mark";
    static constexpr const char* UI_BG_GODONE = "ui_bg_godone";
    static constexpr const char* UI_BG_WAGER = "ui_bg_wager";
    static constexpr const char* UI_BG_HEADSHADOW = "ui_bg_headshadow";
    static constexpr const char* UI_BG_BARRAGE_SEND = "ui_bg_barrage_send";
    static constexpr const char* UI_BG_BARRAGE2 = "ui_bg_barrage2";
    static constexpr const char* UI_BG_ACTIVITY_ = "ui_bg_activity_";
    static constexpr const char* UI_BG_BARRAGE_COLOR_ = "ui_bg_barrage_color_";
    static constexpr const char* UI_BG_EQUIPSTATE_ = "ui_bg_equipstate_";
    static constexpr const char* UI_BG_ROLETYPEBG = "ui_bg_roletypebg";
    static constexpr const char* UI_BG_ROLESTARUP_ = "ui_bg_rolestarup_";
    // A complete name next to the beginning UI_BG_ROLESTARUP_. One character separates them, and
    // both are plain strings, so the compiler doesn't notice a mix-up.
    static constexpr const char* UI_BG_ROLESTARUP = "ui_bg_rolestarup";
    static constexpr const char* UI_BG_ROLEGOD = "ui_bg_rolegod";
    static constexpr const char* UI_BG_ROLEUP_ = "ui_bg_roleup_";
    static constexpr const char* UI_BG_OPENINFO_ = "ui_bg_openinfo_";
    static constexpr const char* UI_BG_WAGER_BG_ = "ui_bg_wager_bg_";
    static constexpr const char* UI_BG_WAGER_LINE = "ui_bg_wager_line";
    static constexpr const char* UI_BG_CHESS_CIRCLE_ = "ui_bg_chess_circle_";
    static constexpr const char* UI_BG_CHESS_LINE = "ui_bg_chess_line";
    static constexpr const char* UI_BG_PVE_MAYBEGET = "ui_bg_pve_maybeget";
    static constexpr const char* UI_BG_ROLESTARFULL = "ui_bg_rolestarfull";
    static constexpr const char* UI_BG_POWER = "ui_bg_power";
    static constexpr const char* UI_BG_POWERNUMBER_ = "ui_bg_powernumber_";
    static constexpr const char* UI_BG_PVE_ARROWS = "ui_bg_pve_arrows";
    static constexpr const char* UI_BG_TEAMEXP_ICON = "ui_bg_teamexp_icon";
    static constexpr const char* UI_BG_EXP_ICON = "ui_bg_exp_icon";
    static constexpr const char* UI_BG_GUIDE_POP = "ui_bg_guidepop";
    static constexpr const char* UI_BG_WAGER_BTN = "ui_bg_wager_btn";
    static constexpr const char* UI_BG_EQUIPARROW = "ui_bg_equiparrow";
    static constexpr const char* UI_BG_ROLELIST = "ui_bg_rolelist";
    static constexpr const char* UI_BG_PVE_OPEN_ = "ui_bg_pve_open_";
    static constexpr const char* UI_BG_PVE_SHUT_ = "ui_bg_pve_shut_";
    static constexpr const char* UI_BG_PVE_BLACK = "ui_bg_pve_black";
    static constexpr const char* UI_BG_WAGER_STAR = "ui_bg_wager_star";
    static constexpr const char* UI_BG_NEW = "ui_bg_new";
    static constexpr const char* UI_BG_SALE2 = "ui_bg_sale2";
    static constexpr const char* UI_BG_PVP = "ui_bg_pvp";
    static constexpr const char* UI_BG_PVP_SMALL = "ui_bg_pvp_small";
    static constexpr const char* UI_BG_DARE = "ui_bg_dare";
    static constexpr const char* UI_BG_HELL_TITLE = "ui_bg_hell_title";
    static constexpr const char* UI_BG_ACTIVITY_LINE_ = "ui_bg_activity_line_";
    static constexpr const char* UI_BG_LEVELUP_LINE = "ui_bg_levelup_line";
    static constexpr const char* UI_BG_ACTIVITY_COMPLETE = "ui_bg_activity_complete";
    static constexpr const char* UI_BG_ACTIVITY_GET = "ui_bg_activity_get";
    static constexpr const char* UI_BG_SALEALL_ = "ui_bg_saleall_";
    static constexpr const char* UI_BG_NEW2 = "ui_bg_new2";
    static constexpr const char* UI_BG_VIPUP = "ui_bg_vipup";
    static constexpr const char* UI_BG_HORCRUX_ICON_ = "ui_bg_horcrux_icon_";
    // Four complete names with a single digit from 1 to 4 and no underscore before it; the
    // four-digit form of the families doesn't apply.
    static constexpr const char* UI_BG_COST_RANK1 = "ui_bg_cost_rank1";
    static constexpr const char* UI_BG_COST_RANK2 = "ui_bg_cost_rank2";
    static constexpr const char* UI_BG_COST_RANK3 = "ui_bg_cost_rank3";
    static constexpr const char* UI_BG_COST_RANK4 = "ui_bg_cost_rank4";
    static constexpr const char* UI_BG_RANK_TITLE = "ui_bg_rank_title";
    static constexpr const char* UI_BG_CURRENTRANK = "ui_bg_currentrank";
    static constexpr const char* UI_BG_GRAVE_NORMAL = "ui_bg_grave_normal";
    static constexpr const char* UI_BG_GRAVE_RIGHT = "ui_bg_grave_right";
    static constexpr const char* UI_BG_GRAVE_LEFT = "ui_bg_grave_left";
    static constexpr const char* UI_BG_GRAVE_CLOCK = "ui_bg_grave_clock";
    static constexpr const char* UI_BG_GRAVE_TIME_ = "ui_bg_grave_time_";
    static constexpr const char* UI_BG_TIPS = "ui_bg_tips";
    static constexpr const char* UI_BG_TIPSTAG = "ui_bg_tipstag";
    static constexpr const char* UI_BG_GRAVE_SHEEP = "ui_bg_grave_sheep";
    static constexpr const char* UI_BG_GRAVE_STATUS_ = "ui_bg_grave_status_";
    static constexpr const char* UI_BG_DOUBLE_REWARD = "ui_bg_double_reward";
    static constexpr const char* UI_BG_GRAVE_WIN = "ui_bg_grave_win";
    static constexpr const char* UI_BG_TEAMPOWER_ = "ui_bg_teampower_";
    static constexpr const char* UI_BG_GRAVE_REWARD_ = "ui_bg_grave_reward_";
    static constexpr const char* UI_BG_BOOKDOWN = "ui_bg_bookdown";
    static constexpr const char* UI_BG_BOOKDOWN_BTN = "ui_bg_bookdown_btn";
    static constexpr const char* UI_BG_BOOKDOWN_ICON = "ui_bg_bookdown_icon";

    // Patterns
    // Of a path: the last name without extension and query, and the extension.
    static constexpr Pattern REGEX_NAME { R"(([^\?\/\\]+?)(?:\.([\w\-]+))?(?:\?.*)?$)" };
    // Exactly eleven digits and nothing else: "12345678901" passes, while "+12345678901" and "123
    // 4567 8901" fail. Remove spaces and a country prefix before the test. The anchors matter,
    // because without them a longer number would pass too.
    static constexpr Pattern REGEX_TEL { R"(^[\d]{11}$)" };
    static constexpr Pattern REGEX_MAIL { R"(^[\w\d]+[\d\w\_\.]+@([\d\w]+)\.([\d\w]+)(?:\.[\d\w]+)?$)" };
    // What a password must not hold.
    static constexpr Pattern REGEX_PWD { R"([/~!@#$%^&*()_+{}:<>?\[\],.;'\-=` \\|])" };
};
