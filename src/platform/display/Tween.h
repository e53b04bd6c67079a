#pragma once

#include "platform/display/Easing.h"
#include "platform/display/Scheduler.h"

struct TweenOptions {
    double delay = 0; // Seconds; a negative delay starts part-way.
    std::string_view easing = "linear";
    int repeatCount = 1; // 0 is endless.
    bool reverses = false; // Each second pass runs back.
    Callback<void()> onStart = {};
    Callback<void(double progress)> onUpdate = {}; // With the eased progress.
    Callback<void()> onRepeat = {};
    Callback<void()> onComplete = {};
    Easing ownEasing = nullptr; // In place of a named one.
};

// Moves numeric properties, by name, of an object or a plain record. Start values are read when the delay has
// passed. While it is on a scheduler it keeps its target alive. Taken off without an end it can be added
// again and goes on.
class Tween final : public Animatable {
public:
    using Goals = std::vector<std::pair<String, double>>;

    // Starts on the given scheduler, the global one if none is given.
    static Ref<Tween> to(Object& target, double seconds, Goals goals, TweenOptions options = {},
        Scheduler* scheduler = nullptr);
    static Ref<Tween> to(const Value& record, double seconds, Goals goals, TweenOptions options = {},
        Scheduler* scheduler = nullptr);
    // Without a scheduler: advance it by hand.
    static Ref<Tween> unscheduled(Object& target, double seconds, Goals goals, TweenOptions options = {});

    bool advance(double seconds) override;
    const Object* target() const override { return m_target.get(); } // Null for records.
    void joinedScheduler() override;
    void leftScheduler() override;
    void cancel() override;
    bool isLive() const override { return !m_isDone && (m_isByHand || scheduler()); }

    double progress() const { return m_progress; } // Eased.
    double totalTime() const { return m_delay + m_seconds; } // As given.

private:
    struct Track {
        Value name;
        const NumberProperty* property; // Null for a field of a record.
        double start, end;
    };
    Tween(Object* target, Value record, double seconds, Goals goals, TweenOptions options);
    void begin();
    void show(double ratio);
    void finish();
    bool runsBack() const { return m_options.reverses && m_pass % 2 == 1; }

    Weak<Object> m_target;
    Ref<Object> m_heldTarget;
    Value m_record;
    double m_seconds;
    double m_delay;
    double m_time; // Since the delay passed, within the present pass.
    double m_progress = 0;
    int m_pass = 0;
    bool m_hasBegun = false;
    bool m_isDone = false;
    bool m_isByHand = false;
    std::vector<Track> m_tracks;
    TweenOptions m_options;
    Easing m_easing;
};

struct DelayOptions {
    int repeatCount
        = 1; // 0 is endless. Repeats carry the remainder over and may fire several times in one advance.
    Object* owner = nullptr; // Ends with the owner's tweens, and with the owner.
    Scheduler* scheduler = nullptr; // The global one if none is given.
};
Ref<Animatable> delayedCall(double seconds, Callback<void()> callback, DelayOptions options = {});
