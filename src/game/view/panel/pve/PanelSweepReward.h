#pragma once

#include "game/base/PanelBase.h"

// What a sweep has brought: a block for each run and one of extra items, built up one after the other. It can
// be closed only at the end.
class PanelSweepReward final : public PanelBase {
public:
    void init() override;
    std::string_view type() const override { return PANEL_THREE; }

private:
    using Step = void (PanelSweepReward::*)();

    void nextSweep();
    void addGains();
    void frameGrown();
    void addExtras();
    void addConfirm();

    void addHeader(const String& text);
    void addFrames(double seconds, Step grown);
    void nextCell();
    Ref<Node> newCell(); // For the next drop, in its place.
    void popIn(const Ref<Node>& node, double scale, double pauseSeconds, Step next);
    void after(double seconds, Step next);
    void scrollToEnd(double seconds);

    Ref<ScrollContainer> m_blocks;
    Ref<Quad> m_extent; // Frames and cells stick out while they appear; this is what counts.
    Value m_sweeps; // Those not shown yet.
    int count = 0; // Of the block that is being built, from 1.
    int gift_len = 0; // Drops of a single sweep.
    bool m_isEmptyHanded = false, m_isExtra = false;
    std::vector<std::pair<String, int>> m_drops; // Of that block,
    size_t m_shown = 0; // and how many have a cell.
    double m_frameY = 0, m_end = 0;
};
