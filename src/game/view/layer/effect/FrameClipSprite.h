#pragma once

#include "platform/display/FrameClip.h"

// The frames whose names begin with the record's id. It ends with its last frame, unless it loops, and when
// it leaves the stage.
class FrameClipSprite final : public FrameClip {
public:
    explicit FrameClipSprite(const Value& attrs);

    void start();
    void autoStart(); // With its first addition to the stage.
    void clear();

    bool perform(NodeAction action) override;

private:
    void added(Event& event);
    void ended(Event& event);

    Scheduler& m_scheduler;
};
