/*
 * Plays a row of textures by adding up the time it is given and swapping the image's texture when
 * a frame is due. A scheduler drives it through a small Animation object, which the clip owns and
 * which points back without owning. The clip must cancel that object before it goes away.
 */
#include "platform/display/FrameClip.h"

class FrameClip::Animation final : public Animatable {
public:
    explicit Animation(FrameClip* clip)
        : m_clip(clip)
    {
    }
    bool advance(double seconds) override
    {
        const Ref<FrameClip> clip = m_clip; // Its listeners may drop it.
        if (clip)
            clip->advance(seconds);
        // Read again after the call, since a listener may have disposed of the clip and so
        // cancelled this.
        return m_clip;
    }
    void cancel() override { m_clip = nullptr; }
    bool isLive() const override { return m_clip; }

private:
    FrameClip* m_clip;
};

FrameClip::FrameClip(std::vector<Ref<Texture>> frames, int framesPerSecond)
    : Image(frames.empty() ? nullptr : frames.front())
    , m_frames(std::move(frames))
    , m_animation(make<Animation>(this))
    , m_framesPerSecond(std::max(framesPerSecond, 1))
{
}

FrameClip::~FrameClip() { m_animation->cancel(); }

void FrameClip::play()
{
    if (m_hasEnded)
        setCurrentFrame(0);
    m_isPlaying = true;
}

void FrameClip::setCurrentFrame(int frame)
{
    m_hasEnded = false;
    m_time = 0;
    if (m_frames.empty())
        return;
    m_frame = std::clamp(frame, 0, frameCount() - 1);
    setTexture(m_frames[m_frame]);
}

void FrameClip::advance(double seconds)
{
    if (!m_isPlaying || m_frames.size() < 2 || !(seconds > 0))
        return;
    constexpr double kTolerance = 1e-6; // A time missed by less counts as reached.
    m_time += seconds;
    const double steps = std::floor((m_time + kTolerance) * m_framesPerSecond);
    if (steps < 1)
        return;
    // The tolerance can count a step slightly early, which would leave a negative rest.
    const double rest = std::max(m_time - steps / m_framesPerSecond, 0.0);
    // With 5 frames at 12 a second, frame 3 held for 0.05 s and 0.2 s more make 3 steps: 6, so
    // frame 1 in a loop.
    const double frame = m_frame + steps;
    if (m_loops || frame < frameCount()) {
        setCurrentFrame(static_cast<int>(std::fmod(frame, frameCount())));
        m_time = rest;
        return;
    }
    setCurrentFrame(frameCount() - 1);
    // Set after setCurrentFrame, which clears it, and before the event, so that a listener can
    // call play to start over.
    m_hasEnded = true;
    m_isPlaying = false;
    raise(kComplete);
}

void FrameClip::dispose()
{
    m_animation->cancel();
    m_frames.clear();
    Image::dispose();
}

bool FrameClip::perform(NodeAction action)
{
    if (action == NodeAction::Clear)
        return Image::perform(action);
    if (action == NodeAction::Play)
        play();
    else
        stop();
    return true;
}
