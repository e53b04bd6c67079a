#pragma once

#include "platform/native/NativeNodes.h"
#include "platform/value/Value.h"

// A drawing with numbered frames, made from a symbol of the resource library. Its parts are its children
// while their frames last; each is one object for the life of the clip. It stands on frame 1 until it is
// played, then goes on by one at each frame event, and from the last frame to the first.
class NativeClip final : public NativeSprite {
public:
    // A new one each time; null when no loaded library has the symbol.
    static Ref<NativeClip> make(std::string_view symbolName);

    const String& symbolName() const { return m_symbolName; }

    int currentFrame() const { return m_frame; } // From 1.
    int lastFrame() const { return m_lastFrame; }
    bool isPlaying() const { return m_isPlaying; }
    void play();
    void stop();
    void goTo(int frame); // Held to the frames there are; playing or not stays as it is.
    void playFrom(int frame);
    void stopAt(int frame);

    // Called whenever the clip comes to the frame; null takes it away.
    void setFrameCallback(int frame, Callback<void()> callback);

    // By name, also while its frames are not on.
    Node* part(std::string_view name) const;
    template <class T> T* part(std::string_view name) const { return dynamic_cast<T*>(part(name)); }

    void dispose() override;
    bool perform(NodeAction action) override;
    std::string_view typeName() const override { return "clip"; }
    String shownTexture() const override { return m_symbolName; }

    explicit NativeClip(String symbolName); // Empty; for make().

private:
    struct Placement {
        int frame; // From this one on.
        double x, y, turn, skewX, skewY, scaleX, scaleY, alpha;
    };
    struct Budget;
    struct Part {
        Ref<Node> node;
        int from = 1, to = 1;
        std::vector<Placement> placements; // By frame.
        int placement = -1; // The one in force; what code has changed since stays.
        bool isOn = false;
    };

    static Ref<NativeClip> make(std::string_view symbolName, Budget& budget);
    static Ref<Node> makeContent(const Value& record, Budget& budget);
    void build(const Value& symbol, Budget& budget);
    void showFrame();
    int indexAbove(size_t part) const;
    void place(Part& part) const;
    void advance(Event&);

    String m_symbolName;
    std::vector<Part> m_parts; // Bottom to top.
    int m_lastFrame = 1;
    int m_frame = 1;
    bool m_isPlaying = false;
    std::map<int, Callback<void()>> m_callbacks;
};
