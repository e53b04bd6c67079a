#pragma once

#include "platform/display/Container.h"
#include "platform/display/Scheduler.h"

#include <deque>
#include <functional>
#include <map>

class EffectLayer;
class PanelBase;
class Timer;

// Everything that shows for a moment: toasts, notices that scroll across the screen, effects out of records,
// the opening and closing of panels, the numbers of a battle. One source file for each topic.
//
// An effect record says what to show and how to move, sound and end it; see view/layer/effect/README.md.
// Places are units of the parent, times seconds, angles radians. Nodes in it are handles: "par" and "id" must
// outlive the call, "mask" may be owned by the record. Battle units are EffectUnits.
class EffectManager final : public Object {
public:
    static constexpr double FADE_TIME = 0.1; // Half of what an effect fades at the end of its life.
    static constexpr std::string_view MIRROR_ID = "mirror";
    static constexpr int EFFECT_FPS = 15;
    static constexpr int BARRAGE_NUM = 5; // Rows of notices.

    struct Notice {
        String info;
        uint32_t color;
    };

    static EffectManager& instance();

    // The layer: EffectManager.cpp. The first one starts the notices.
    void registerLayer(EffectLayer* stage);
    void unregister();
    EffectLayer* layer() const { return _stage.get(); } // Null before the first login.

    // Notices
    void addBarrage(const String& info, uint32_t color = 0xFFFFFF); // Queues a notice; "" is none.
    const std::deque<Notice>& notices() const { return m_notices; } // Those that wait, the oldest first.
    void checkBarrage();
    void showBarrage(const Notice& attrs);

    // Places between 0 and 1 are parts of the stage, others units. A text that comes again within 1.5 s is
    // dropped unless told otherwise.
    void showText(const String& value, double x = 0.5, double y = 0.5, uint32_t color = 0xFFFFFF,
        bool isAddBg = true, Container* parent = nullptr, const String& fontName = {}, bool isIgnore = false);
    // Such a toast alone: what else stands on the layer stays, and a text that comes again is shown.
    static Ref<Container> addToast(Container& place, const String& value, double x, double y, uint32_t color,
        bool isAddBg, const String& fontName);
    // One after the other, half a second apart.
    void showTexts(const std::vector<String>& value, double x = 0.5, double y = 0.5,
        uint32_t color = 0xFFFFFF, bool isAddBg = true, Container* parent = nullptr,
        const String& fontName = {}, bool isIgnore = false);
    const String& lastText() const { return m_lastText; } // Of the last toast that was let through.

    // Attention: EffectManager.cpp
    void showEffect(Node& value, const Callback<void()>& fun = {}); // Grows twice; ends at scale 1.
    void Flicker(Node& value, double scale = 1.5, int count = 2);
    static Node& toCenter(Node& _do);

    // Opening and closing of panels: EffectManagerPanels.cpp. Type 0 grows and shrinks them; any other slides
    // them in from the left, and has nothing at the end. Neither adds nor removes the panel.
    void showPanel(PanelBase& p, int type = 0, const Callback<void()>& fun = {});
    void closePanel(PanelBase& p, const Callback<void()>& fun = {}, int type = 0);

    // Records and what they become: EffectManagerRecords.cpp
    Value getAttrs(const String& _res) const; // A copy; none for an unknown id.
    static bool needResId(const String& _id);
    static Value autoIsGlobal(const Value& _attrs); // Sets "isg" where the parent tells it.
    static Value formatAttrs(const Value& _attrs); // For addEffects.
    Value bindStage(const Value& attrs) const;
    Ref<Node> newDisplayObject(const Value& _attrs); // Of a record or an id; without parent. May be null.

    // The developers' console
    static inline std::function<Ref<Node>()> makeConsole; // Set by the console itself.
    void showTest(); // Closes it when it is open.
    void hideTest();
    Node* getTest() const { return _test.get(); }

    // Playing: EffectManagerPlay.cpp
    Ref<Node> addEffectOne(const Value& _attrs); // Null when it only sounds, or shows nothing.
    void addEffects(const Value& _attrs); // "n" copies, for battles.
    void addSound(const Value& sound, Scheduler& scheduler = Scheduler::global());
    void screenQuake(Node* _displayObj = nullptr, const Value& _attrs = 0.5); // Null: the whole game.
    void tweenAppear(Node* _do, const Value& _attrs = {});
    void tweenDisappear(Node* _do, const Value& _attrs = {}); // Clears it.
    void tweenSwing(Node* _do, const Value& _attrs = {});
    void tweenCurve(Node& display, const Value& attrs, int index = 0);
    // Ends an effect as its kind needs it: particles and skeletons fade.
    void clearEffect(Node* effect);
    void clearEffect(Event& event); // Its current target.

    // Battles: EffectManagerBattle.cpp
    void popText(const Value& _attrs);
    void drops(const Value& _list, const Value& _attrs); // Loot, 0.2 s apart.
    void dropOne(const Value& _attrs);

private:
    Ref<Node> newOfKind(const Value& attrs);
    Ref<Node> newGroup(const Value& attrs);

    Weak<EffectLayer> _stage;
    Ref<Animatable> m_ticker;
    std::deque<Notice> m_notices;
    int m_row = 0; // Of the next notice.
    String m_lastText;
    double m_lastTimeMs = -1;
    std::map<const Node*, Ref<Timer>> m_flickers;
    Ref<Node> _test;
    int m_groupDepth = 0; // Of groups of effects being built.
};
