#pragma once

#include "platform/display/Container.h"
#include "platform/display/Painter.h"
#include "platform/skeleton/SkeletonData.h"

#include <span>

class Skeleton;
class SkeletonClock;
class SkeletonModel;

// Once: a single pass, whatever the action's own setting.
enum class SkeletonRun { Own, Once };

// A joint of a skeleton, by reference; it reads as empty once the skeleton has gone.
class SkeletonJoint {
public:
    SkeletonJoint() = default;
    SkeletonJoint(Skeleton& skeleton, int index)
        : m_skeleton(&skeleton)
        , m_index(index)
    {
    }
    explicit operator bool() const;
    const String& name() const;

    // In the skeleton's own space, as they stand now. The x axis points to (cos skewY, sin skewY), the y axis
    // to (-sin skewX, cos skewX).
    double x() const { return place().x; }
    double y() const { return place().y; }
    double scaleX() const { return place().scaleX; }
    double scaleY() const { return place().scaleY; }
    double skewX() const { return place().skewX; }
    double skewY() const { return place().skewY; }

    // Factors on top of whatever the actions do.
    double ownScaleX() const;
    double ownScaleY() const;
    void setOwnScale(double x, double y);
    void setOwnScale(double both) { setOwnScale(both, both); }

    // Any node in place of the joint's pictures; null brings those back.
    Node* picture() const; // Null while the joint shows its own.
    void setPicture(Ref<Node> picture);

private:
    JointPlace place() const;

    Weak<Skeleton> m_skeleton;
    int m_index = -1;
};

// A cut-out figure that plays actions; made by a SkeletonFactory. It is a node: blend, alpha, scale and
// filter act on all parts, and it can be measured before it ever plays. It moves only on a SkeletonClock.
// Events: "complete" (data: the action's name) when the last pass of an action ends. The handler may start,
// stop or dispose the skeleton. Children added by hand stand above its pictures.
class Skeleton final : public Container {
public:
    static constexpr std::string_view kComplete = "complete";

    explicit Skeleton(Ref<SkeletonModel> model);
    ~Skeleton() override;

    // Actions
    std::vector<String> actionNames() const; // In order.
    int actionCount() const;
    bool hasAction(std::string_view name) const;
    // From the beginning. Its first pose shows at once; on a clock an action may fade in. False for an
    // unknown action, and nothing changes.
    bool start(std::string_view name, SkeletonRun run = SkeletonRun::Own);
    // The last one started, also after its end or a stop; "" before.
    const String& actionName() const;
    bool isPlaying() const { return m_isPlaying; }
    bool isEndless() const; // The action's own setting, also when it was started once.

    void stop(); // Keeps the pose.
    void resume(); // Goes on from it; an action that has ended stays as it is.
    double timeScale() const { return m_timeScale; }
    void setTimeScale(double factor); // From 0.
    // Of the present action: 1 full, 0 the rest pose, above 1 exaggerated. A newly started one has 1.
    double weight() const { return m_weight; }
    void setWeight(double weight);

    // Joints
    std::vector<SkeletonJoint> joints();
    SkeletonJoint joint(std::string_view name); // Empty for an unknown one.

    SkeletonClock* clock() const { return m_clock; }
    void leaveClock(); // Harmless off a clock.

    void dispose() override; // Shows and plays nothing from then on.
    Node* hit(Point local) override;
    void draw(Painter& painter) override;
    std::string_view typeName() const override { return "skeleton"; }
    String shownTexture() const override; // The skeleton's name.

    static size_t liveCount();

protected:
    Rect boundsThrough(const Matrix& matrix) const override;

private:
    friend class SkeletonClock;
    friend class SkeletonJoint;

    struct Seat { // A node in place of a joint's pictures.
        int joint;
        int plate; // Where it stands among them; -1 above all.
        Ref<Container> holder;
    };
    struct Inner { // Another skeleton as the face of a plate.
        int plate, face;
        Ref<Skeleton> skeleton;
        bool isShown;
    };

    void advance(double seconds);
    void leftClock();
    void poseChanged();
    void pose() const; // Works out what is stale.
    void poseJoints(float time) const;
    void posePlates(float time) const;
    void keepPose();
    void beginFade(double seconds);
    void seat(int joint, Ref<Node> picture);
    const Seat* seatAt(int joint) const;
    Skeleton* innerAt(int plate, int face) const;
    void drawPlate(Painter& painter, size_t index) const;

    Ref<SkeletonModel> m_model;
    const Puppet::Act* m_act = nullptr;
    double m_time = 0; // Since the start; within a pass for endless runs.
    int m_turns = 0; // Passes of this run; 0 is endless.
    bool m_isPlaying = false;
    bool m_hasEnded = false;
    double m_timeScale = 1;
    double m_weight = 1;

    SkeletonClock* m_clock = nullptr;
    size_t m_slot = 0;

    // The pose of a moment, worked out when somebody looks.
    mutable bool m_isStale = true;
    mutable std::vector<JointPlace> m_places; // Joints on those they hang on.
    mutable std::vector<Matrix> m_matrices; // Joints in the skeleton's space.
    mutable std::vector<PlateLook> m_plates;
    mutable std::span<const uint16_t> m_stack; // Empty for the package's own order.
    mutable std::vector<uint32_t> m_cursors; // The last key found, by track of the action.

    // The pose that an action fades in from.
    double m_fadeSeconds = 0; // 0: no fade.
    double m_faded = 0;
    std::vector<JointPlace> m_placesBefore;
    std::vector<Tint> m_tintsBefore;

    std::vector<Point> m_ownScales; // Empty until one is set.
    std::vector<Seat> m_seats;
    std::vector<Inner> m_inner;
};
