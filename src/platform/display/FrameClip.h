#pragma once

#include "platform/display/Image.h"
#include "platform/display/Scheduler.h"

// A film of textures. It advances only on a scheduler: `scheduler.add(clip->animation())`.
// Events: "complete" at the end of a run that does not loop. One frame is a still picture and never
// completes.
class FrameClip : public Image {
public:
    static constexpr std::string_view kComplete = "complete";

    explicit FrameClip(std::vector<Ref<Texture>> frames, int framesPerSecond = 12);
    ~FrameClip() override;

    const Ref<Animatable>& animation() const { return m_animation; }

    bool loops() const { return m_loops; }
    void setLoops(bool loops) { m_loops = loops; }
    int framesPerSecond() const { return m_framesPerSecond; }

    // Pause and stop hold the frame shown; play goes on from it, after the end of a run from the first frame.
    void play();
    void pause() { m_isPlaying = false; }
    void stop() { m_isPlaying = false; }
    bool isPlaying() const { return m_isPlaying; } // From the start.

    int frameCount() const { return static_cast<int>(m_frames.size()); }
    int currentFrame() const { return m_frame; } // From 0.
    void setCurrentFrame(int frame); // Held to the frames there are.

    void advance(double seconds);

    void dispose() override;
    bool perform(NodeAction action) override;
    std::string_view typeName() const override { return "frameclip"; }

private:
    class Animation;

    std::vector<Ref<Texture>> m_frames;
    Ref<Animatable> m_animation;
    int m_framesPerSecond;
    int m_frame = 0;
    double m_time = 0; // Since the present frame came up.
    bool m_loops = true;
    bool m_isPlaying = true;
    bool m_hasEnded = false;
};
