/*
 * Plays the actions of a skeleton model and draws the result. advance only moves the time on;
 * poseChanged marks the pose stale, and pose works it out when something asks, joints first and
 * then plates, which are pictures or inner skeletons hung on joints. Each stage starts from the
 * model's rest state, lays the action's keys on top and, during a fade, mixes in the pose kept
 * from before. Nodes may be seated on a joint in place of its pictures. The cursors remember where
 * each track's last key was found, and start must reset them when the action changes.
 */
#include "platform/skeleton/Skeleton.h"

#include "platform/skeleton/SkeletonClock.h"
#include "platform/skeleton/SkeletonModel.h"

#include <numbers>

namespace {

constexpr double kTolerance = 1e-6; // An end missed by less counts as reached.
constexpr double kFar = 1e9; // What stretches beyond is not shown.

size_t s_liveCount = 0;

// The moment of the present pass.
double withinPass(double time, double span)
{
    // For a span of 2, time 5 gives 1. Adding the tolerance first makes 1.9999995 wrap to 0 rather
    // than show the last moment once more. A span of 0 must not reach fmod, which would return
    // NaN.
    return span > 0 ? std::max(std::fmod(time + kTolerance, span) - kTolerance, 0.0) : 0;
}

float between(float from, float to, float part) { return from + (to - from) * part; }

JointPlace between(const JointPlace& from, const JointPlace& to, float part)
{
    return { between(from.x, to.x, part), between(from.y, to.y, part), between(from.skewX, to.skewX, part),
        between(from.skewY, to.skewY, part), between(from.scaleX, to.scaleX, part),
        between(from.scaleY, to.scaleY, part) };
}

Tint between(const Tint& from, const Tint& to, float part)
{
    return { between(from.red, to.red, part), between(from.green, to.green, part),
        between(from.blue, to.blue, part), between(from.alpha, to.alpha, part) };
}

// The last key at or before the time, the first one before all. Time mostly runs on, so the search goes on
// from the key that was found last.
template <class Key> size_t findKey(const std::vector<Key>& keys, float time, uint32_t& cursor)
{
    // Needs at least one key, with times in rising order, and a cursor that lies within this
    // track. If the time has gone back, as at a new pass, the search starts over from the first
    // key.
    size_t found = cursor;
    if (keys[found].time > time)
        found = 0;
    while (found + 1 < keys.size() && keys[found + 1].time <= time)
        ++found;
    cursor = static_cast<uint32_t>(found);
    return found;
}

// Needs a key after index. When the time is past the start, findKey has made sure that the next
// key lies later still, so the divisor is above zero. Before the first key the part is 0.
template <class Key> float partOf(const std::vector<Key>& keys, size_t index, float time)
{
    const float start = keys[index].time;
    return time <= start ? 0 : (time - start) / (keys[index + 1].time - start);
}

JointPlace sample(const Puppet::Move& move, float time, uint32_t& cursor)
{
    const size_t index = findKey(move.keys, time, cursor);
    const Puppet::MoveKey& key = move.keys[index];
    // The last key has nothing to move towards and holds its place.
    if (index + 1 == move.keys.size())
        return key.place;
    float part = partOf(move.keys, index, time);
    // Curves are counted from 1, and 0 means an even pace.
    if (key.curve)
        part = static_cast<float>(move.curves[key.curve - 1](part));
    return between(key.place, move.keys[index + 1].place, part);
}

// An exaggerated scale ends at 0: shrinking further would turn the part inside out.
float weighted(float scale, float weight)
{
    // Scale 0.5 at weight 3 gives 1 - 1.5 = -0.5, which has changed its sign and becomes 0. A
    // mirrored scale of -1 at weight 2 gives -3, which keeps its sign and stays.
    const float result = 1 + (scale - 1) * weight;
    return weight > 1 && result * scale < 0 ? 0 : result;
}

// Shifts and turns add up, scales multiply, and the weight acts only on the moved part: at 0 the
// result is the rest place, at 1 the action as it was made.
JointPlace onTop(const JointPlace& rest, const JointPlace& moved, float weight)
{
    return { rest.x + moved.x * weight, rest.y + moved.y * weight, rest.skewX + moved.skewX * weight,
        rest.skewY + moved.skewY * weight, rest.scaleX * weighted(moved.scaleX, weight),
        rest.scaleY * weighted(moved.scaleY, weight) };
}

bool isNear(const Matrix& matrix)
{
    // NaN and infinity fail the comparison as well, so they are treated like a matrix that
    // stretches too far.
    return std::abs(matrix.a) + std::abs(matrix.b) + std::abs(matrix.c) + std::abs(matrix.d)
        + std::abs(matrix.tx) + std::abs(matrix.ty)
        < kFar;
}

void unite(std::optional<Rect>& all, const Rect& bounds)
{
    // Bounds without any extent are left out, or a lone point would stretch the whole.
    if (bounds.width > 0 || bounds.height > 0)
        all = all ? all->united(bounds) : bounds;
}

}

// Joints

SkeletonJoint::operator bool() const
{
    // dispose empties the places, which turns every joint still held for that skeleton false.
    return m_skeleton && m_index >= 0 && m_index < static_cast<int>(m_skeleton->m_places.size());
}

const String& SkeletonJoint::name() const
{
    static const String none;
    return *this ? m_skeleton->m_model->puppet().joints[m_index].id : none;
}

JointPlace SkeletonJoint::place() const
{
    if (!*this)
        return {};
    // The matrices may be out of date until pose has run. They already include the joints that
    // this one hangs on.
    m_skeleton->pose();
    return JointPlace::of(m_skeleton->m_matrices[m_index]);
}

double SkeletonJoint::ownScaleX() const
{
    // The scales stay empty until the first setOwnScale, so a skeleton that needs none pays
    // nothing.
    return *this && !m_skeleton->m_ownScales.empty() ? m_skeleton->m_ownScales[m_index].x : 1;
}

double SkeletonJoint::ownScaleY() const
{
    return *this && !m_skeleton->m_ownScales.empty() ? m_skeleton->m_ownScales[m_index].y : 1;
}

void SkeletonJoint::setOwnScale(double x, double y)
{
    if (!*this || !std::isfinite(x) || !std::isfinite(y) || (x == ownScaleX() && y == ownScaleY()))
        return;
    // Makes room for all joints at the first call, each with scale 1; later calls leave the size
    // as it is.
    m_skeleton->m_ownScales.resize(m_skeleton->m_places.size(), { 1, 1 });
    m_skeleton->m_ownScales[m_index] = { x, y };
    m_skeleton->poseChanged();
}

Node* SkeletonJoint::picture() const
{
    const Skeleton::Seat* const seat = *this ? m_skeleton->seatAt(m_index) : nullptr;
    return seat ? seat->holder->childAt(0) : nullptr;
}

void SkeletonJoint::setPicture(Ref<Node> picture)
{
    if (*this)
        m_skeleton->seat(m_index, std::move(picture));
}

std::vector<SkeletonJoint> Skeleton::joints()
{
    std::vector<SkeletonJoint> joints;
    for (size_t index = 0; index < m_places.size(); ++index)
        joints.emplace_back(*this, static_cast<int>(index));
    return joints;
}

SkeletonJoint Skeleton::joint(std::string_view name)
{
    const int index = m_model->puppet().jointIndex(name);
    return index < 0 ? SkeletonJoint() : SkeletonJoint(*this, index);
}

// Skeleton

Skeleton::Skeleton(Ref<SkeletonModel> model)
    : m_model(std::move(model))
    , m_places(m_model->puppet().joints.size())
    , m_matrices(m_places.size())
{
    ++s_liveCount;
    m_touchable = false;
    m_plates = m_model->puppet().looks;
    // A cursor for each move, then one for each show, then one for the stack: 5 moves and 3 shows
    // take 0 to 4, 5 to 7 and 8. Sized for the largest action, so start only has to zero them.
    size_t tracks = 0;
    for (const Puppet::Act& act : m_model->acts())
        tracks = std::max(tracks, act.moves.size() + act.shows.size() + 1);
    m_cursors.resize(tracks);

    // Gives each face that is itself a skeleton its own instance, which may in turn hold others.
    // All begin as not shown; the poseChanged below starts those that the rest pose shows.
    const Puppet& puppet = m_model->puppet();
    for (size_t plate = 0; plate < puppet.plates.size(); ++plate)
        for (int face = 0; face < puppet.plates[plate].faceCount; ++face)
            if (const auto& inner = m_model->faces()[puppet.plates[plate].firstFace + face].inner)
                m_inner.push_back({ static_cast<int>(plate), face, make<Skeleton>(inner), false });
    poseChanged();
}

Skeleton::~Skeleton()
{
    --s_liveCount;
    // With the fade ended and seats and inner skeletons gone, a call of leftClock on the way out
    // finds no pose to rework.
    m_fadeSeconds = 0;
    m_inner.clear();
    m_seats.clear();
    leaveClock();
}

size_t Skeleton::liveCount() { return s_liveCount; }

void Skeleton::dispose()
{
    // Leaving the clock or the parent may drop the last other reference.
    const Ref<Skeleton> self(this);
    leaveClock();
    Container::dispose();
    // Other methods use m_model without a test, so it is replaced, not cleared. The action
    // belonged to the old model and must go with it.
    m_model = SkeletonModel::empty();
    m_act = nullptr;
    m_isPlaying = m_hasEnded = false;
    m_fadeSeconds = 0;
    m_places.clear();
    m_matrices.clear();
    m_plates.clear();
    m_stack = {};
    m_ownScales.clear();
    m_seats.clear();
    m_inner.clear();
}

// Actions

std::vector<String> Skeleton::actionNames() const
{
    std::vector<String> names;
    for (const Puppet::Act& act : m_model->acts())
        names.push_back(act.id);
    return names;
}

int Skeleton::actionCount() const { return static_cast<int>(m_model->acts().size()); }

bool Skeleton::hasAction(std::string_view name) const { return m_model->act(name); }

const String& Skeleton::actionName() const
{
    static const String none;
    return m_act ? m_act->id : none;
}

bool Skeleton::isEndless() const { return m_act && m_act->turns == 0; }

bool Skeleton::start(std::string_view name, SkeletonRun run)
{
    const Puppet::Act* const act = m_model->act(name);
    if (!act)
        return false;
    // 0 turns mean an endless run.
    const int turns = run == SkeletonRun::Once ? 1 : act->turns;
    // A fade needs a clock to move it on. In a run with an end it lasts no longer than the run: a
    // fade of 0.5 with one turn of 0.2 is cut to 0.2.
    const double fade = m_clock ? (turns ? std::min(act->fade, act->span * turns) : act->fade) : 0;
    // Must come before the new action is set, since it works out the pose of the old one.
    if (fade > 0)
        keepPose();
    m_act = act;
    m_turns = turns;
    m_time = 0;
    m_weight = 1;
    m_isPlaying = true;
    m_hasEnded = false;
    // Ends a fade still under way, so that beginFade sees the new pose unmixed.
    m_fadeSeconds = 0;
    // A cursor left from the old action could lie beyond the end of a shorter track.
    std::fill(m_cursors.begin(), m_cursors.end(), 0);
    if (fade > 0)
        beginFade(fade);
    for (const Inner& inner : m_inner)
        inner.skeleton->resume();
    poseChanged();
    return true;
}

void Skeleton::keepPose()
{
    // In the middle of a fade this is the mixed pose, so one action can break into another's fade
    // without a jump.
    pose();
    m_placesBefore = m_places;
    m_tintsBefore.resize(m_plates.size());
    for (size_t plate = 0; plate < m_plates.size(); ++plate)
        m_tintsBefore[plate] = m_plates[plate].tint;
}

// Parts turn to the new pose by the shorter way, even after an action of many turns.
void Skeleton::beginFade(double seconds)
{
    constexpr float kTurn = 2 * std::numbers::pi_v<float>;
    // The action has changed but poseChanged has not run yet; without the mark, pose would return
    // the old places.
    m_isStale = true;
    pose();
    for (size_t joint = 0; joint < m_places.size(); ++joint) {
        // From 0.1 to 6.2 radians is nearly a full turn. Rounding 6.1 / 6.28 gives one turn, the
        // old angle becomes 6.38, and the part turns back by 0.18 instead of forward by 6.1. Both
        // skews shift alike, which leaves the old shape unchanged.
        const float turns = std::round((m_places[joint].skewY - m_placesBefore[joint].skewY) / kTurn) * kTurn;
        m_placesBefore[joint].skewX += turns;
        m_placesBefore[joint].skewY += turns;
    }
    m_fadeSeconds = seconds;
    m_faded = 0;
}

void Skeleton::stop()
{
    m_isPlaying = false;
    for (const Inner& inner : m_inner)
        inner.skeleton->stop();
}

void Skeleton::resume()
{
    // An action that has run to its end is not taken up again; that needs a start.
    m_isPlaying = m_act && !m_hasEnded;
    for (const Inner& inner : m_inner)
        inner.skeleton->resume();
}

void Skeleton::setTimeScale(double factor)
{
    // A negative factor counts as 0, which halts the skeleton, and one that is not finite changes
    // nothing.
    if (std::isfinite(factor))
        m_timeScale = std::max(factor, 0.0);
}

void Skeleton::setWeight(double weight)
{
    // Without an action there is nothing to weigh, and start sets the weight back to 1, so it has
    // to be set after the start.
    if (!m_act || !std::isfinite(weight) || weight == m_weight)
        return;
    m_weight = std::clamp(weight, 0.0, 1000.0);
    poseChanged();
}

void Skeleton::advance(double seconds)
{
    seconds *= m_timeScale;
    if (!(seconds > 0))
        return;
    // Inner skeletons get the time already scaled here and apply their own scale on top. They run
    // on even when this one's action has ended, but hidden ones stand still.
    for (const Inner& inner : m_inner)
        if (inner.isShown)
            inner.skeleton->advance(seconds);
    if (!m_isPlaying)
        return;
    m_time += seconds;
    m_faded += seconds;
    if (m_faded >= m_fadeSeconds)
        m_fadeSeconds = 0;
    // Sets the end before it raises the event. m_hasEnded makes pose show the moment at span:
    // after two turns of 1 second the time is 2, which withinPass would wrap to the first moment.
    if (m_turns && m_time + kTolerance >= m_turns * m_act->span) {
        m_isPlaying = false;
        m_hasEnded = true;
        m_fadeSeconds = 0;
        poseChanged();
        raise(kComplete, m_act->id); // Last of all: the handler may do anything to this skeleton.
        return;
    }
    // An endless run is wrapped so that its time stays small and exact. A run with an end needs
    // the whole sum for the test above.
    if (!m_turns)
        m_time = withinPass(m_time, m_act->span);
    poseChanged();
}

void Skeleton::leaveClock()
{
    if (m_clock)
        m_clock->remove(*this);
}

void Skeleton::leftClock()
{
    m_clock = nullptr;
    // Off the clock the fade would hang half done, so it ends at once and the new pose stands in
    // full.
    if (std::exchange(m_fadeSeconds, 0) > 0)
        poseChanged();
}

// The pose

void Skeleton::poseChanged()
{
    m_isStale = true;
    // Mostly a pose is worked out when it is drawn. Nodes and skeletons inside must know at once.
    for (const Seat& seat : m_seats) {
        // Only the first call does the work; the others find the pose fresh. Without seats and
        // inner skeletons the loops are empty and the pose waits for drawing.
        pose();
        seat.holder->setMatrix(m_matrices[seat.joint]);
    }
    for (Inner& inner : m_inner) {
        pose();
        // An inner skeleton starts its first action when it comes into view, each time from the
        // beginning. One that was shown before is left to run.
        const bool wasShown = std::exchange(inner.isShown, m_plates[inner.plate].face == inner.face);
        if (inner.isShown && !wasShown && inner.skeleton->actionCount())
            inner.skeleton->start(inner.skeleton->m_model->acts().front().id);
    }
}

void Skeleton::pose() const
{
    if (!std::exchange(m_isStale, false))
        return;
    // After the end the last moment is shown, without wrapping. Without an action the time doesn't
    // matter, as everything stands at rest.
    const double time = !m_act ? 0 : m_hasEnded ? m_act->span : withinPass(m_time, m_act->span);
    poseJoints(static_cast<float>(time));
    posePlates(static_cast<float>(time));
}

void Skeleton::poseJoints(float time) const
{
    static const std::vector<std::pair<int, std::shared_ptr<const Puppet::Move>>> kNone;
    const auto& moves = m_act ? m_act->moves : kNone;
    // Moves are matched in step with the joints, so they must be sorted by joint index. A move out
    // of order would stop the walk, and all after it would go unused.
    auto move = moves.begin();
    uint32_t* cursor = m_cursors.data();
    const auto weight = static_cast<float>(m_weight);
    const bool isFading = m_fadeSeconds > 0;
    const float faded = isFading ? static_cast<float>(m_faded / m_fadeSeconds) : 1;

    const auto& joints = m_model->puppet().joints;
    for (size_t i = 0; i < joints.size(); ++i) {
        const Puppet::Joint& joint = joints[i];
        JointPlace& place = m_places[i];
        place = joint.rest;
        bool isAtRest = true;
        if (move != moves.end() && move->first == static_cast<int>(i)) {
            place = onTop(joint.rest, sample(*move->second, time, *cursor++), weight);
            ++move;
            isAtRest = false;
        }
        if (isFading) {
            place = between(m_placesBefore[i], place, faded);
            isAtRest = false;
        }
        Matrix& matrix = m_matrices[i];
        // A joint that nothing moves takes the matrix worked out beforehand.
        matrix = isAtRest ? joint.restMatrix : place.matrix();
        // Scales the joint's own axes and leaves its position alone. As this happens before the
        // parent is applied, joints that hang on this one are scaled along.
        if (!m_ownScales.empty()) {
            matrix.a *= m_ownScales[i].x;
            matrix.b *= m_ownScales[i].x;
            matrix.c *= m_ownScales[i].y;
            matrix.d *= m_ownScales[i].y;
        }
        // The parent's matrix must already belong to this pose, so a joint has to come after the
        // one it hangs on.
        if (joint.on >= 0)
            matrix = matrix.then(m_matrices[joint.on]);
        if (!isNear(matrix))
            matrix = { 0, 0, 0, 0, 0, 0 };
    }
}

void Skeleton::posePlates(float time) const
{
    m_plates = m_model->puppet().looks;
    m_stack = {};
    if (m_act && m_weight > 0) {
        // The cursors of the shows begin behind those of the moves, as the constructor counted
        // them.
        uint32_t* cursor = m_cursors.data() + m_act->moves.size();
        // Tints stop at the full weight: an action exaggerated to 3 moves its joints further but
        // doesn't push colours past their keys.
        const auto weight = static_cast<float>(std::min(m_weight, 1.0));
        for (const auto& [plate, show] : m_act->shows) {
            const size_t index = findKey(*show, time, *cursor++);
            // The face changes at once at its key, while the tint glides towards the next one.
            PlateLook look = (*show)[index].look;
            if (index + 1 < show->size())
                look.tint = between(look.tint, (*show)[index + 1].look.tint, partOf(*show, index, time));
            m_plates[plate] = { look.face, between({}, look.tint, weight) };
        }
        if (!m_act->stack.empty()) {
            const size_t index = findKey(m_act->stack, time, *cursor);
            // Before the first key the stack stays empty, and draw then keeps to the order of the
            // plates.
            if (m_act->stack[index].time <= time)
                m_stack = m_act->stack[index].plates;
        }
    }
    if (m_fadeSeconds > 0) {
        const auto faded = static_cast<float>(m_faded / m_fadeSeconds);
        // Only tints fade; a face switches at the start of the new action.
        for (size_t plate = 0; plate < m_plates.size(); ++plate)
            m_plates[plate].tint = between(m_tintsBefore[plate], m_plates[plate].tint, faded);
    }
}

// Nodes in place of pictures

const Skeleton::Seat* Skeleton::seatAt(int joint) const
{
    // A holder that has been taken out of the skeleton no longer counts, and the joint's own
    // pictures show again.
    for (const Seat& seat : m_seats)
        if (seat.joint == joint && seat.holder->parent() == this)
            return &seat;
    return nullptr;
}

void Skeleton::seat(int joint, Ref<Node> picture)
{
    const Ref<Skeleton> self(this); // Nodes that come and go may do anything.
    const auto known = std::find_if(
        m_seats.begin(), m_seats.end(), [joint](const Seat& seat) { return seat.joint == joint; });
    if (known != m_seats.end()) {
        // Keeps the holder alive past the erase. The seat goes first, so whatever the removal sets
        // off no longer finds it.
        const Ref<Container> holder = known->holder;
        m_seats.erase(known);
        holder->removeChildren();
        removeChild(*holder);
    }
    // Comes after the removal, so a null picture just clears the seat. The joint is checked
    // against the places now, since a node on its way out may have disposed of the skeleton.
    if (!picture || joint >= static_cast<int>(m_places.size()))
        return;
    const auto& plates = m_model->puppet().plates;
    // The seat takes the first plate on its joint as its turn in the drawing order; -1 stands for
    // a joint without plates.
    const auto plate = std::find_if(
        plates.begin(), plates.end(), [joint](const Puppet::Plate& plate) { return plate.on == joint; });
    const auto holder = make<Container>();
    m_seats.push_back(
        { joint, plate == plates.end() ? -1 : static_cast<int>(plate - plates.begin()), holder });
    // Gives the holder its matrix before it and the picture join the tree.
    poseChanged();
    addChild(holder);
    holder->addChild(std::move(picture));
}

// Drawing

void Skeleton::draw(Painter& painter)
{
    pose();
    if (m_stack.empty()) {
        for (size_t plate = 0; plate < m_plates.size(); ++plate)
            drawPlate(painter, plate);
    } else {
        for (const uint16_t plate : m_stack)
            drawPlate(painter, plate);
    }
    // Seats with a plate have had their turn in drawPlate. Other children, such as seats on joints
    // without plates, come last and so lie on top.
    for (const Ref<Node>& child : childrenView()) {
        const bool isDrawn = std::any_of(m_seats.begin(), m_seats.end(),
            [&child](const Seat& seat) { return seat.plate >= 0 && seat.holder == child; });
        if (!isDrawn)
            painter.drawNode(*child);
    }
}

void Skeleton::drawPlate(Painter& painter, size_t index) const
{
    const Puppet::Plate& plate = m_model->puppet().plates[index];
    const PlateLook& look = m_plates[index];
    if (!m_seats.empty()) {
        if (const Seat* const seat = seatAt(plate.on)) {
            // A seat hides all plates of its joint but is drawn once, at the turn of its own
            // plate.
            if (seat->plate == static_cast<int>(index))
                painter.drawNode(*seat->holder);
            return;
        }
    }
    if (look.face < 0 || look.tint.alpha <= 0)
        return;
    const SkeletonModel::Face& face = m_model->faces()[plate.firstFace + look.face];
    const Matrix place = face.put.then(m_matrices[plate.on]);
    // The usual case, a picture without a blend of its own, is spared the save and restore.
    if (face.texture && plate.mixText.empty()) {
        painter.image(*face.texture, place, look.tint);
        return;
    }
    painter.save();
    if (!plate.mixText.empty())
        painter.applyBlend(plate.mixText, plate.mix);
    if (face.texture) {
        painter.image(*face.texture, place, look.tint);
    } else if (Skeleton* const inner = innerAt(static_cast<int>(index), look.face)) {
        // An inner skeleton takes no tint of its own, so alpha and colour go through the painter's
        // state, which restore puts back.
        painter.applyAlpha(look.tint.alpha);
        painter.applyFactors(look.tint.red, look.tint.green, look.tint.blue);
        painter.drawNodeAt(*inner, place);
    }
    painter.restore();
}

Skeleton* Skeleton::innerAt(int plate, int face) const
{
    for (const Inner& inner : m_inner)
        if (inner.plate == plate && inner.face == face)
            return inner.skeleton.get();
    return nullptr;
}

Rect Skeleton::boundsThrough(const Matrix& matrix) const
{
    pose();
    std::optional<Rect> all;
    const auto& plates = m_model->puppet().plates;
    for (size_t i = 0; i < plates.size(); ++i) {
        // Seated joints are skipped because their holders are children and are counted by the
        // Container below.
        if (m_plates[i].face < 0 || (!m_seats.empty() && seatAt(plates[i].on)))
            continue;
        const SkeletonModel::Face& face = m_model->faces()[plates[i].firstFace + m_plates[i].face];
        const Matrix place = face.put.then(m_matrices[plates[i].on]).then(matrix);
        if (face.texture)
            unite(all, place.applyToBounds({ 0, 0, face.texture->width(), face.texture->height() }));
        else if (const Skeleton* const inner = innerAt(static_cast<int>(i), m_plates[i].face))
            unite(all, inner->boundsThrough(place));
    }
    unite(all, Container::boundsThrough(matrix));
    // With nothing to show, the result is an empty rectangle at the skeleton's origin.
    if (!all)
        return { matrix.tx, matrix.ty, 0, 0 };
    return clip() ? all->intersection(matrix.applyToBounds(clip()->rect())) : *all;
}

Node* Skeleton::hit(Point local)
{
    // Children answer first. The constructor turns touches off for the skeleton itself, so its own
    // area counts only once somebody has turned them on.
    if (Node* const child = Container::hit(local))
        return child;
    const bool isInClip = !clip() || clip()->rect().contains(local);
    return m_visible && m_touchable && isInClip && measure().contains(local) ? this : nullptr;
}

String Skeleton::shownTexture() const { return m_model->puppet().id; }
