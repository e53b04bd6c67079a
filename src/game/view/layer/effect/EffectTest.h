#pragma once

#include "game/base/Component.h"
#include "game/utils/TestOverrides.h"

#include <array>
#include <optional>

class C_Button;
class C_NativeText;
class C_TextField;
class Quad;

// The developers' console: three boxes of lenient JSON over the game. What a box holds shows at once where it
// can, and with a key in front it stands in for that row of the configuration. One source file for each
// topic.
class EffectTest final : public Component {
public:
    static constexpr int kEffects = TestOverrides::Effects;
    static constexpr int kSkills = TestOverrides::Skills;
    static constexpr int kFightConfig = TestOverrides::FightConfig;

    EffectTest();
    ~EffectTest() override;

    // What the console holds in place of the configuration's row; none outside test mode.
    static Value getTestObject(int mode, const String& key) { return TestOverrides::find(mode, key); }
    static int getShowLen(int mode) { return TestOverrides::shownSlots(mode); }

    // Lenient JSON: EffectTestText.cpp
    struct Cleaned {
        String str; // Strict JSON, if the text was sound.
        String key; // Empty without one.
    };
    static Cleaned formateStr(String text);

    // Random effect records: EffectTestRandom.cpp. With a box they are placed beside those of the others.
    static constexpr int kAnyKind = -1, kParticles = 0, kSkeleton = 1, kFigure = 2, kImage = 3, kGroup = 4;
    static Value getRndAttrs(int kind = kAnyKind, int i = -1);
    static void autoXY(const Value& attrs, int i);

    // What the boxes hold: EffectTestBoxes.cpp
    int getIndex(const C_NativeText* box) const; // -1 for a stranger.
    bool show(int i, const String& text); // Answers whether the text was accepted.
    void saveUndo(int i);
    void backUndo(int i) { moveInHistory(i, 1); }
    void nextUndo(int i) { moveInHistory(i, -1); }

    // Looks and buttons: EffectTest.cpp
    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "console"; }

private:
    enum class Background { Dark, Open, Bare };
    struct Settings {
        int mode = kEffects;
        int indentation = 0;
        Background background = Background::Dark;
    };
    struct Box {
        Ref<Quad> backing;
        Ref<C_NativeText> input;
        Ref<C_TextField> error;
        Weak<Node> preview;
        String accepted; // Last.
        std::vector<String> history; // Newest first.
        int position = 0; // In the history.
    };
    enum class Source { Any, RunningBattle };

    static Settings& settings();
    static void saveSettings();
    static String storageKey();
    static String getBlendModeStr(int mode);
    static uint32_t getColor(); // Of a text with a key.
    static uint32_t plainColor();

    void addBox(int i);
    void addButtons();
    void addModeButtons();
    void chooseMode(int mode);
    void buildMode();
    void refreshMode();
    void applyBackground();
    void nextBackground();
    void switchIndentation();

    void readStore();
    void writeStore() const;
    bool reject(int i, const char* error);
    void preview(int i, const Value& value);
    void removePreview(int i);
    void moveInHistory(int i, int step);
    void write(int i, const String& text); // And shows it.
    void showAll();
    void rewrite(int i);
    void loadConfig(Source source);
    void loadRandom(int kind);
    static String toText(const Value& value);

    Ref<Container> m_screen; // Its units are those of the stage.
    Ref<Quad> m_dark;
    Ref<Container> m_modeRow; // The buttons that only this mode has.
    std::vector<Ref<C_Button>> m_modeButtons;
    std::array<Box, TestOverrides::kSlots> m_boxes;
};
