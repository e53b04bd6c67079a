/*
 * Declares one class of static helpers, so callers need no object; the shared state is in
 * $assetsData and $configShell. Display types are only declared ahead, and a file that works with
 * a returned object includes that type's own header. Colours travel either as 0xRRGGBB numbers or
 * as blend strings, a mode followed by three factors. Plain data travels as Value, whose lists and
 * records are shared, so some of the data helpers change what they are given.
 */
#pragma once

#include "platform/display/Container.h"
#include "platform/value/Value.h"

#include <limits>

// The names are enough for the Ref return types and pointers below. Calling a member or converting
// to Node needs the full type.
class Bitmap;
class C_Button;
class C_CheckBox;
class C_HtmlText;
class C_TextField;
class FrameClip;
class Image;
class ItemAvatar;
class NineSlice;
class Quad;
class Scheduler;
class Skeleton;
class Texture;
class ThreeSlice;
struct XmlNode;

// What every screen uses: texts, formatting, display factories, colours, asset paths, currencies and
// operations on plain data. Only static members; one source file for each topic.
class Tools final {
public:
    Tools() = delete;

    // Texts: ToolsTexts.cpp
    static String getLanguageStr(const Value& value, std::initializer_list<Value> arguments = {});
    // For arguments gathered at run time. A braced list in the call prefers the overload above.
    static String getLanguageStr(const Value& value, const std::vector<Value>& arguments);
    static String replaceString(const String& value, const Value& args);
    static String subReplaceColorArr(const String& input, const Value& args, const Value& colorArr = {});
    static String formatString(const String& value, const Value& data);
    static std::vector<String> getStringMsgs(const String& value);
    static Value getValueByObject(const String& key, const Value& data);
    static String formatColor(const String& value, const Value& colors = {}, int size = 25, int lineMax = 21);
    static String formatLineMax(const String& value, int lineMax = 21);
    // Shares its default colour and size with getTextField and getHtmlText, so formatted and plain
    // text match unless the caller passes others. Change the defaults together.
    static String formatFontColor(const String& value, uint32_t color = 0x030205, int size = 25);
    static int getStringLength(const String& value); // Display width.
    static int searchString(const String& msg, std::initializer_list<std::string_view> parts);
    // By default the filling goes in front: 2 with a length of 4 gives "0002", on which numbered()
    // builds picture names.
    static String fillString(
        const Value& value, int fillLength, const String& fillCode = "0", bool isFront = true);
    static String trim(const String& value);
    static String getSpaceString(int count);

    // Times and numbers: ToolsFormats.cpp
    static String formatTime(double value, bool style = true, bool isSecond = true, bool ceilDay = false);
    static String formatTimes(
        double value = 0, bool hasYear = true, bool hasMonth = true, bool hasDay = true, bool hasHour = true);
    static String formatTimeNow();
    static Value getDate(double ms, bool isSub = false);
    // Every ordered comparison with NaN is false, so a missing date is neither before nor after
    // another. Test with std::isnan where that matters.
    static double instantOf(const Value& tableDate); // Tables have dates 8 hours ahead. NaN for none.
    static String getWeekWord(int index);
    static int getTimeByHours(const Value& times);
    static String toPercentage(double num, int ext = 1);
    static int toInt(double num, int ext = 2);
    static int toCeil(double num, int ext = 2);
    static String toNumberString(double num, int ext = 1);
    // A number, whereas toNumberString gives text; coverObj stores the text form when it is told
    // how many decimals to keep.
    static double toNumber(double num, int ext = 1);

    // Textures and display factories: ToolsDisplay.cpp
    static Ref<Texture> getTexture(const String& source); // A red box when missing; never null.
    static std::vector<Ref<Texture>> getTextures(const String& souce);
    // A missing source gives null here but a red box in getTexture, so this result has to be
    // tested before use.
    static const XmlNode* getXml(const String& source); // Null when missing.
    static Ref<Image> getImage(
        const String& source, double _x = 0, double _y = 0, bool isCenter = false, const Value& attrs = {});
    static void tint(Image& picture, const Value& attrs); // By the colours and alphas of an effect record.
    static Ref<ThreeSlice> getThreeSliceImage(const String& source, double firstRegionSize,
        double secondRegionSize = 0, double _x = 0, double _y = 0, const String& direction = "horizontal");
    static constexpr Rect kDefaultGrid { 65, 55, 100, 25 };
    static Ref<NineSlice> getNineSliceImage(
        const String& source, const Rect& rect = kDefaultGrid, double _x = 0, double _y = 0);
    static Ref<Quad> getQuad(int w, int h, uint32_t color = 0, double x = 0, double y = 0, double alpha = 1,
        bool isCenter = false);
    static Ref<Image> getRoundRect(double w_, double h_, double rad = 22, uint32_t color = 0);
    static Ref<Image> getRepeatBitmapTexture(const String& res, double w, double h, double rad = 18);
    static Ref<Image> cloneImage(Node& value); // A picture of any node, as it looks now.
    static Ref<C_TextField> getTextField(const String& value, double _width = -1, double _height = -1,
        int size = 25, bool isCenter = false, uint32_t color = 0x030205);
    static Ref<C_HtmlText> getHtmlText(const String& text, double w = -1, double h = -1, int size = 25,
        bool isCenter = false, uint32_t color = 0x030205, bool isLinkText = false);
    static Ref<C_Button> getButton(const String& text, const String& source = "", bool overShow = true);
    static Ref<C_CheckBox> getCheckBox(const String& text, const String& skin = "ui_bg_check_", double x_ = 0,
        double y_ = 0, bool isCenter = false);
    static Ref<ItemAvatar> getWarrior(
        const String& id, double x_ = 0, double y_ = 0, int turn = 0, const Value& act = {});
    static Ref<Skeleton> getArmature(
        const String& fileName, const String& elementName = {}, const String& animationName = {});
    // A red dot, or the removed one. Null where there is nothing to add or to remove.
    static Ref<Node> setTag(Container* parent, bool isRemove = false, double x_ = 0, double y_ = 0,
        const String& name = "mirel_tag");

    // Release and placement: ToolsDisplay.cpp
    static void clearDisplayObject(Node* value);
    // Forwards the plain pointer. The Ref is const here, so the caller's own hold on the object
    // remains until the caller resets it.
    template <class T> static void clearDisplayObject(const Ref<T>& value)
    {
        // The cast compiles only where T is complete, as a forward declaration does not show that
        // T derives from Node.
        clearDisplayObject(static_cast<Node*>(value.get()));
    }
    // Clears any mixture of pointers and Refs from left to right. The two named parameters keep
    // this overload out of calls with a single argument, which belong to the versions above.
    template <class First, class Second, class... More>
    static void clearDisplayObject(const First& first, const Second& second, const More&... more)
    {
        clearDisplayObject(first);
        clearDisplayObject(second);
        (clearDisplayObject(more), ...);
    }
    static void clearChildren(Container* displayObject);
    static void removeTweens(Node* displayObj);
    static void clearEffect(Node* effect);
    // Taking the Ref by value holds the node throughout the call, even if a former parent lets go
    // of it meanwhile.
    static void addDisplay(Ref<Node> dis, Container* parent, int index = 0); // The index counts from the top.
    static void setPivotCenter(Node& value, double pivotX = 0.5, double pivotY = 0.5);
    static void tryFunction(Node* obj, NodeAction action);
    static Scheduler& getScheduler(int isg = 1);

    // Blend strings, colours, filters: ToolsColors.cpp
    static String getBlendMode(const String& _mode = {}, double _r = 1, double _g = 1, double _b = 1);
    // Works through the blend string, by default "normal|0.4,0.4,0.4", and leaves the node's
    // filter alone. setGrayColorMatrixFilter goes the other way and sets a filter.
    static void setGrayFilter(Node& display, double r = 0.4, double g = 0.4, double b = 0.4);
    // Ends with the normal mode and neutral factors, whatever blend the node had before
    // setGrayFilter.
    static void clearGrayFilter(Node& display);
    // The rate is the share of mode2: at 0 the factors are those of mode1, at 1 those of mode2.
    static String mergeBlendMode(const String& mode1, const String& mode2, double rate = 0.5);
    // With the default rate the factors stay and _r, _g and _b are added to them: "normal|1,1,1"
    // with 0.5 for _r has a red factor of 1.5.
    static String mixedBlendMode(
        const String& _mode, double _rate = 1, double _r = 0, double _g = 0, double _b = 0);
    // Only the factors count; the mode has no influence on the colour.
    static uint32_t blendModeToColor(const String& _mode);
    static String getRandomMode();
    // Values 1 to 4 give a tint, other values neutral factors, so the result can go to a node
    // without a check.
    static String getQulityBlendModel(int value);
    // The alphas are plain weights and need not add up to 1.
    static uint32_t mixedColor(uint32_t _c1, double _a1, uint32_t _c2 = 0, double _a2 = 0);
    static uint32_t fomateColor(double c); // One channel, cut and capped at 255.
    // Reads "rsl", "mx", "b", "c", "h", "s" and "cache" from the record. It also changes the
    // node's blend string, which setMatrixFilter does not.
    static void addColorMatrixFilter(Node& display, const Value& attrs);
    // isCache matters only while isFilter is true.
    static void setGrayColorMatrixFilter(Node& display, bool isFilter, bool isCache = false);
    // Sets a filter even when all four amounts are 0. To take a filter off, call
    // setGrayColorMatrixFilter with false.
    static void setMatrixFilter(Node& display, double brightness = 0, double contrast = 0,
        double saturation = 0, double hue = 0, bool isCache = false);

    // Asset paths: ToolsPaths.cpp
    static Value $assetsData; // The asset manifest: address to version.
    static Value $configShell; // The shell configuration, see ConfigFile.h.
    static constexpr std::string_view APP_DIR_STATIC = "app:/";
    static constexpr std::string_view APP_DIR_STORAGE = "app-storage:/";
    static constexpr std::array<std::string_view, 4> ASSETS_TYPE_BITMAP { ".png", ".atf", ".jpg", ".atf3" };
    static String getAssetsPath(const String& _src); // Empty when the asset is not available.
    static String getAssetsPathByBitmap(const String& _src);
    static std::vector<String> getAssetsArr(const Value& _assets, const std::vector<String>& _checkArr);
    static String getBasenameFromUrl(const String& url);
    static String getExtensionFromUrl(const String& url);

    // Currencies and icons: ToolsItems.cpp
    static String getCostTypeStr(const String& value);
    static String getCostTypeInfo(const String& value);
    static String getCostTypeRes(const String& value, bool isSmall = true); // Empty for unknown words.
    static int getCostIndex(const String& id);
    static String getName(const String& id);
    static Ref<Node> getIcon(Container& parent, const String& id, int count = 1, bool isSmall = false,
        bool isTouch = false, bool isStar = false);
    static Ref<Image> getVipIcon(int n);
    static String formatWarriorId(const String& id);

    // Plain data: ToolsData.cpp
    static constexpr double kKeepLarger = std::numeric_limits<int32_t>::max();
    // Both constants are marks for the _coverRate of coverObj, compared for equality and never
    // multiplied. With an old 10 and a patch of 4, kKeepLarger gives 10 and kKeepSmaller gives 4.
    static constexpr double kKeepSmaller = std::numeric_limits<int32_t>::min();
    // Needed before coverObj, coverArray or randomArray wherever the original must stay as it is.
    static Value clone(const Value& value);
    // Use the returned value: a list or record in _srcObj is changed in place, but a plain or
    // missing source is replaced by a new container. A _coverRate of 0 overwrites numbers, while
    // another rate adds that share of the patch: 10 with a patch of 4 at 0.5 gives 12. _mustExist
    // skips keys that the source lacks.
    static Value coverObj(const Value& _srcObj, const Value& _patchObj, double _coverRate = 0,
        bool _mustExist = false, int _numberExt = -1);
    static int getElementNum(const Value& value);
    // Gives the keys unless isValue is set, as getRandomElement does too.
    static Value ObjectToArray(const Value& obj, bool isValue = false);
    // Both ends can come up, and the bounds may be given in either order. Draws from randomUnit(),
    // so it leaves the seeded streams of battles untouched.
    static int getRandom(int min, int max);
    // None for an empty container or a plain value.
    static Value getRandomElement(const Value& obj, bool isValue = false);

    // For developers: ToolsData.cpp
    static void debug(const std::vector<Value>& values);
    static void gc();

    // Nothing in the game calls these. Each stands in the file of its topic.
    static String formatLine(const std::vector<String>& arr, const String& align = "left");
    static String replaceColor(const String& value, uint32_t color = 0x030205);
    static String replaceReg(const String& input, const String& replace, const String& replaceWith = "");
    static std::vector<int> getValueByString(const String& value, const String& tag, int len);
    static String toString(const Value& obj, int _step = 0, bool _isTranslate = false);
    static int formatTimeSingle(double value, int type = 0);
    static Value formatDate(double time);
    static Ref<Image> getCircle(double rad, uint32_t color = 0);
    static Ref<FrameClip> getFrameClip(
        const String& source, double _x = 0, double _y = 0, int fps = 30, bool removeSelf = false);
    static Ref<Bitmap> takeScreenshot(double scl = 1);
    static Ref<Bitmap> copyToBitmap(Node& disp, double scl = 1);
    static uint32_t getQulityColor(int value);
    static void setFilter(Node* value, uint32_t color = 0, double alpha = 5, double blur = 10);
    static String getAssetsPathBySrc(const String& _src);
    // Adds to _srcArr itself what it lacks, and does not pair the items by index.
    static Value coverArray(const Value& _srcArr, const Value& _patchArr);
    // Keys count as whole numbers, so "10" beats "9". Without keys the answer is "0".
    static String getMaxKeyFromObject(const Value& _obj);
    static Point getRandomPos(Point pos, int radii);
    // Reorders the given list itself and returns it.
    static Value randomArray(const Value& value);
    // Starting a name again overwrites its start and sets its last result to 0.
    static void timeStart(const String& obj = {});
    // Milliseconds since timeStart was called with the same name, or 0 without a stage that shows
    // its rate.
    static double getRumTime(const String& obj = {});
    // The sides may come in either order, so landscape and portrait give the same answer.
    static bool checkIPad(double w, double h);
    static int checkFontSize(double w, double h);
};
