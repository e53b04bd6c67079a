/*
 * Builds the console's screen and switches it between modes. The settings live in a static and are
 * saved after each change, so a console opened later starts where the last one stopped. init
 * creates boxes and buttons, then buildMode lays them out, loads the mode's texts and shows them;
 * chooseMode takes the same path for another mode. refreshMode sets the places and sizes of the
 * boxes, applyBackground their looks. The text inputs hang on the native layer and not on this
 * component, so clear has to remove them itself.
 */
#include "game/view/layer/effect/EffectTest.h"

#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_NativeText.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/display/Quad.h"

namespace {

// Static initialisation stores the factory through the comma expression; the bool is only its
// carrier.
const bool isRegistered = (
    EffectManager::makeConsole = [] { return make<EffectTest>(); }, true);

struct Mode {
    const char *button, *storageKey;
    int height; // For all its boxes and their gaps.
    double red, green, blue;
};
// Indexed by mode, so the rows must keep the order of the mode constants in TestOverrides.
constexpr Mode kModes[TestOverrides::kModes] {
    { "特效", "testEff", 385, 0.9, 1.2, 0.9 },
    { "战技", "testSkl", 765, 1.2, 0.9, 0.9 },
    { "引导", "testGui", 385, 0.9, 0.9, 1.6 },
    { "关卡", "testFht", 765, 1.1, 1.1, 0.9 },
    { "战杂", "testFcg", 765, 0.9, 1.1, 1.1 },
    { "地图", "testMap", 765, 1.2, 0.8, 1.1 },
    { "文本", "testMsg", 240, 1.1, 1.2, 0.8 },
};
constexpr const char* kRandomButtons[] { "随机粒子", "随机骨骼", "随机战士", "随机位图",
    "随机组" }; // By kind.

constexpr std::string_view kSettingsKey = "testTypeList";
constexpr bool kPerPlayer = false, kDeviceWide = true;
constexpr int kIndented = 4;
constexpr std::string_view kAllowed = "a-z0-9 -]_{-}\n\r\f\v\u4E00-\u9FA5";
constexpr uint32_t kDark = 0x333333, kWhite = 0xFFFFFF, kRed = 0xFF0000;

constexpr double kOriginShare = 0.4; // Of the stage's height.
constexpr int kGap = 10, kBottom = 105, kFontSize = 18, kErrorSize = 15, kErrorHeight = 20, kErrorWidth = 150;
constexpr double kButtonHeight = 48, kTopButtonWidth = 120, kButtonGap = 3;
constexpr double kModeRowY = 52, kToolRowY = 98; // Above the stage's bottom.
constexpr double kToolWidth = 68, kToolHeight = 42;
// Sizes inside the scaled row: a height of 64 * 0.65 gives 41.6 on the stage, level with the 42 of
// the tool buttons.
constexpr double kSmallScale = 0.65, kSmallWidth = 102, kSmallHeight = 64;
constexpr int kButtonFontSize = 21;

Ref<C_Button> addButton(Container& parent, const String& text, const Rect& box, Callback<void()> onPress)
{
    const auto button = Place::button(parent, text, C_Button::SMALL, box, std::move(onPress));
    button->setFontSize(kButtonFontSize);
    return button;
}

void wipeStore()
{
    LocalStore::clear();
    toast("所有本地缓存已经清空");
}

void wipeTutorial()
{
    model<ModelGuide>().clearDoneGuide();
    toast("本账号分区的引导缓存已经清空");
}

}

EffectTest::EffectTest() = default;
EffectTest::~EffectTest() = default;

EffectTest::Settings& EffectTest::settings()
{
    // Read from the store once, on first use, and shared by later consoles. The clamps keep stored
    // numbers within kModes and the enum: a background of 5 becomes 2, Bare. Indentation is
    // reduced to 0 or 4 because switchIndentation can only flip between these two.
    static Settings kept = [] {
        const Value stored = LocalStore::getObject(kSettingsKey, kPerPlayer, kDeviceWide);
        return Settings { std::clamp(stored[0].toInt(), 0, TestOverrides::kModes - 1),
            stored[1] ? kIndented : 0, Background { std::clamp(stored[2].toInt(), 0, 2) } };
    }();
    return kept;
}

void EffectTest::saveSettings()
{
    // settings() reads this list back by index, so the order here must match.
    const auto& [mode, indentation, background] = settings();
    LocalStore::setObject(kSettingsKey, Value::list({ mode, indentation, static_cast<int>(background) }),
        kPerPlayer, kDeviceWide);
}

String EffectTest::storageKey() { return kModes[settings().mode].storageKey; }

String EffectTest::getBlendModeStr(int mode)
{
    return Tools::getBlendMode("normal", kModes[mode].red, kModes[mode].green, kModes[mode].blue);
}

uint32_t EffectTest::getColor()
{
    // Bare hides the white backing, so the text is white there even with a key.
    if (settings().background == Background::Bare)
        return kWhite;
    return Tools::blendModeToColor(
        Tools::mixedBlendMode(getBlendModeStr(settings().mode), 1.5, -0.8, -0.8, -0.8));
}

uint32_t EffectTest::plainColor() { return settings().background == Background::Bare ? kWhite : kDark; }

void EffectTest::init()
{
    const ModelGame& game = gameModel();
    // Previews are placed relative to the console, so its origin is the middle of the stage at 40%
    // of the height, 400 of 1000. m_screen takes this offset back, which lets boxes and buttons
    // use stage coordinates.
    setPosition(game.stageWidth / 2, game.stageHeight * kOriginShare);
    m_screen = Place::group(*this, { -x(), -y() });
    m_dark = make<Quad>(game.stageHeight, game.stageHeight, kDark, 0.9);
    m_screen->addChild(m_dark);
    for (int i = 0; i < TestOverrides::kSlots; ++i)
        addBox(i);
    addButtons();
    // Needs the boxes, the mode buttons and m_modeRow, so it can only run after they are made.
    buildMode();
    applyBackground();
}

void EffectTest::clear()
{
    // The inputs are children of NativeLayer's root and would stay on the screen without this.
    // They are null afterwards, so a second call skips them.
    for (Box& box : m_boxes)
        if (const Ref<C_NativeText> input = std::exchange(box.input, nullptr))
            input->removeFromParent(Disposal::Dispose);
    Component::clear();
    if (EffectManager::instance().getTest() == this) // Its layer is going.
        EffectManager::instance().hideTest();
}

void EffectTest::addBox(int i)
{
    constexpr bool kSeveralLines = true;
    Box& box = m_boxes[i];
    // The sizes here are placeholders; refreshMode sets the real ones for backing and input and
    // places the error label.
    box.backing = make<Quad>(1, 1, kWhite);
    m_screen->addChild(box.backing);
    box.error = Place::label(*m_screen, "", { 0, 0, kErrorWidth, kErrorHeight },
        { .size = kErrorSize, .color = kRed, .align = "right" });
    box.input = make<C_NativeText>(0, 0, kFontSize, 0, 0, plainColor(), kSeveralLines);
    box.input->setRestrict(kAllowed);
    box.input->openUndo();
    box.input->on(TextInput::kChange, { this, [this, i](Event&) { show(i, m_boxes[i].input->text()); } });
    NativeLayer::instance().root().addChild(box.input);
}

void EffectTest::addButtons()
{
    const double width = gameModel().stageWidth, height = gameModel().stageHeight;
    addButton(*m_screen, "清缓存", { kGap, kGap, kTopButtonWidth, kButtonHeight }, wipeStore);
    addButton(*m_screen, "清引导", { 2 * kGap + kTopButtonWidth, kGap, kTopButtonWidth, kButtonHeight },
        wipeTutorial);

    // The distance from one mode button to the next, gap included. With seven modes on a width of
    // 720 it is (720 - 6) / 7 = 102, which leaves buttons 99 wide.
    const double pitch = (width - 2 * kButtonGap) / TestOverrides::kModes;
    for (int mode = 0; mode < TestOverrides::kModes; ++mode)
        m_modeButtons.push_back(addButton(*m_screen, kModes[mode].button,
            { kButtonGap + mode * pitch, height - kModeRowY, pitch - kButtonGap, kButtonHeight },
            { this, [this, mode] { chooseMode(mode); } }));

    const std::pair<const char*, void (EffectTest::*)()> tools[] {
        { "背景", &EffectTest::nextBackground },
        { "格式", &EffectTest::switchIndentation },
        { "刷新", &EffectTest::showAll },
    };
    double left = kButtonGap;
    for (const auto& [text, action] : tools) {
        addButton(*m_screen, text, { left, height - kToolRowY, kToolWidth, kToolHeight }, { this, action });
        left += kToolWidth + kButtonGap;
    }
    // Starts behind the three tool buttons: left is 3 + 3 * 71 = 216 by now, so the row begins at
    // 219.
    m_modeRow = Place::group(*m_screen, { left + kButtonGap, height - kToolRowY });
    m_modeRow->setScale(kSmallScale);
}

void EffectTest::addModeButtons()
{
    const int mode = settings().mode;
    // Must be emptied first, because add derives a button's place from the number of children: the
    // first stands at 0, the second at 105.
    m_modeRow->removeChildren(Disposal::Dispose);
    m_modeRow->setBlend(getBlendModeStr(mode));
    const auto add = [this](const char* text, auto action) {
        const double left = m_modeRow->childCount() * (kSmallWidth + kButtonGap);
        addButton(*m_modeRow, text, { left, 0, kSmallWidth, kSmallHeight }, { this, action });
    };
    // Only one row can be loaded for the fight configuration, so its button does not speak of a
    // random one.
    if (mode != TestOverrides::Guide)
        add(mode == kFightConfig ? "读取" : "随机读取", [this] { loadConfig(Source::Any); });
    if (mode == TestOverrides::Fights || mode == TestOverrides::Maps)
        add("读取当前", [this] { loadConfig(Source::RunningBattle); });
    if (mode == kEffects)
        for (int kind = kParticles; kind <= kGroup; ++kind)
            add(kRandomButtons[kind], [this, kind] { loadRandom(kind); });
}

void EffectTest::chooseMode(int mode)
{
    // The new mode is stored before anything is rebuilt, since buildMode and storageKey read it
    // from the settings. Pressing the current mode's button ends here.
    if (std::exchange(settings().mode, mode) == mode)
        return;
    saveSettings();
    buildMode();
}

void EffectTest::buildMode()
{
    refreshMode();
    addModeButtons();
    // Has to precede the showing: an accepted text can make saveUndo write all boxes under the
    // current mode's key, and until this call they still hold the texts of the previous mode.
    readStore();
    for (int i = 0; i < TestOverrides::kSlots; ++i) {
        removePreview(i);
        m_boxes[i].error->setText("");
        m_boxes[i].input->setText(m_boxes[i].accepted);
    }
    showAll();
}

void EffectTest::refreshMode()
{
    // Compact text gets boxes stacked over the full width, indented text gets tall boxes side by
    // side. With three boxes, a budget of 385 and a stage 720 wide, the gaps take 40: stacked
    // boxes are 700 by 115, the others 226 by 365.
    const int mode = settings().mode, count = getShowLen(mode), budget = kModes[mode].height;
    const int stageWidth = numberToInt(gameModel().stageWidth), gaps = (count + 1) * kGap;
    const bool isStacked = settings().indentation == 0;
    const int width = isStacked ? stageWidth - 2 * kGap : (stageWidth - gaps) / count;
    const int height = isStacked ? (budget - gaps) / count : budget - 2 * kGap;
    for (int i = 0; i < TestOverrides::kSlots; ++i) {
        const Box& box = m_boxes[i];
        const bool isShown = i < count;
        // Box 0 is the lowest of a stack and the rightmost of a row, where autoXY also puts its
        // effect.
        const double left = isStacked ? kGap : stageWidth - (i + 1) * (width + kGap);
        const double top = gameModel().stageHeight - kBottom - height - (isStacked ? i * (height + kGap) : 0);
        // Boxes beyond the mode's count stay alive at zero size, so loops over all slots need no
        // check for missing parts.
        for (Node* const part : std::initializer_list<Node*> { box.backing.get(), box.input.get() }) {
            part->setPosition(left, top);
            part->setWidth(isShown ? width : 0);
            part->setHeight(isShown ? height : 0);
        }
        box.backing->setVisible(isShown);
        box.input->setEditable(isShown);
        box.error->setPosition(left + width - kErrorWidth, top + height - kErrorHeight);
    }
    for (int other = 0; other < TestOverrides::kModes; ++other) {
        m_modeButtons[other]->setBlend(
            other == mode ? getBlendModeStr(mode) : Tools::getBlendMode("normal", 0.5, 0.5, 0.5));
        m_modeButtons[other]->setAlpha(other == mode ? 1 : 0.8);
    }
}

void EffectTest::applyBackground()
{
    const bool isBare = settings().background == Background::Bare;
    // Dark shows the backdrop and white boxes, Open only the boxes, and Bare neither, with bold
    // white text straight over the game.
    m_dark->setVisible(settings().background == Background::Dark);
    for (const Box& box : m_boxes) {
        box.backing->setAlpha(isBare ? 0 : 1);
        box.input->setBold(isBare);
        // Outside Bare only white text is recoloured, as it would vanish on the white backing.
        // Other colours stay, so a text with a key keeps its tint.
        if (isBare || box.input->color() == kWhite)
            box.input->setColor(plainColor());
    }
}

void EffectTest::nextBackground()
{
    Background& background = settings().background;
    background = Background { (static_cast<int>(background) + 1) % 3 };
    saveSettings();
    applyBackground();
}

void EffectTest::switchIndentation()
{
    // Flips between 0 and 4. It must happen before the rewriting, because toText takes the layout
    // from the settings, and before refreshMode, which arranges the boxes by it.
    settings().indentation = kIndented - settings().indentation;
    for (int i = 0; i < TestOverrides::kSlots; ++i)
        rewrite(i);
    saveSettings();
    refreshMode();
}
