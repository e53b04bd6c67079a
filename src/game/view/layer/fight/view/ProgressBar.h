#pragma once

#include "platform/display/Container.h"

struct ProgressLook {
    String mid; // Textures of the fill, the background and the glow; the last two may be left out.
    String bid = {};
    String gid = {};
    double sl = 0, sr = 0; // Margins at the ends, as parts of the fill's width.
    int mult = 0; // Layers that drain one after the other; 0 is a plain bar.
    double per = 1;
};

// A bar of a battle, centred on its origin. What was just lost or gained glows for a moment.
class ProgressBar final : public Container {
public:
    static constexpr double TWEEN_TIME = 0.3;
    static constexpr double AUTO_AIM_RATE = 0.3; // Of the remaining way, each frame.

    explicit ProgressBar(const ProgressLook& look);
    ~ProgressBar() override;

    void refresh(double fraction, bool force = false); // Forced, it jumps without a glow.
    double fraction() const { return m_current; } // What it shows now.
    static String getBarBlendMode(int layer);
    void remove(Event& event);
    void clear();

    Rect measure() const override;
    std::string_view typeName() const override { return "progress"; }

    const int multNum;
    int tweenType = 0; // 1 sweeps to the new end.

protected:
    Rect boundsThrough(const Matrix& matrix) const override;

private:
    Ref<Container> addPart(const String& texture);
    Ref<ClipRect> span(double from, double width) const;
    void showGlow(double oldEnd, double newEnd);
    void autoRefresh(Event& event);
    void refreshMult(double value);

    Rect m_box; // Of its pictures.
    Rect m_slot; // What the fill can cover.
    Ref<Container> m_fill, m_glow, m_top;
    double m_current, m_aim, m_trail;
};
