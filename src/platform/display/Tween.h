#pragma once

#include "platform/display/Easing.h"
#include "platform/display/Scheduler.h"

struct TweenOptions {
    double delay = 0; // Seconds; a negative delay starts part-way.
    std::string_view easing = "linear";
    int repeatCount = 1; // 0 is endless.
    bool reverses = false; // Each second pass runs back.
    Callback<void()> onStart;
    Callback<void(double progress)> onUpdate; // With the eased progress.
    Callback<void()> onRepeat;
    Callback<void()> onComplete;
};

// Moves numeric properties, by name, of an object or a plain record. Start values are read when the delay has passed.
class Tween final : public Animatable {
public:
    using Goals = std::vector<std::pair<String, double>>;

    // Starts on the given scheduler, the global one if none is given.
    static Ref<Tween> to(Object& target, double seconds, Goals goals, TweenOptions options = {}, Scheduler* scheduler = nullptr);
    static Ref<Tween> to(const Value& record, double seconds, Goals goals, TweenOptions options = {}, Scheduler* scheduler = nullptr);
    // Without a scheduler: advance it by hand.
    static Ref<Tween> unscheduled(Object& target, double seconds, Goals goals, TweenOptions options = {});

    bool advance(double seconds) override;
    const Object* target() const override { return m_target.get(); }
    void cancel() override;
    bool isLive() const override { return m_isLive; }

    double progress() const { return m_progress; } // Eased.
    double totalTime() const { return m_options.delay + m_seconds; }

private:
    struct Track {
        String name;
        const NumberProperty* property;
        double start, end;
    };
    void begin();
    void apply(double ratio);

    Ref<Object> m_target; // Null for records.
    Value m_record;
    double m_seconds = 0;
    double m_time = 0; // Since the delay passed, within the present pass.
    double m_progress = 0;
    int m_pass = 0;
    bool m_hasBegun = false;
    bool m_isLive = true;
    Goals m_goals;
    std::vector<Track> m_tracks;
    TweenOptions m_options;
    Easing m_easing;
    Weak<Scheduler> m_scheduler;
};

struct DelayOptions {
    int repeatCount = 1; // 0 is endless. Repeats carry the remainder over and may fire several times in one advance.
    Object* owner = nullptr; // Ends with the owner's tweens.
    Scheduler* scheduler = nullptr; // The global one if none is given.
};
Ref<Animatable> delayedCall(double seconds, Callback<void()> callback, DelayOptions options = {});
