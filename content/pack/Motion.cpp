/*
 * Checks a motion written as poses and turns it into an action with a list of keys for each joint
 * and plate involved. The poses are read in order of time and add their keys to two records of
 * tracks, one for moves and one for looks. Only when these are complete are loops closed, and
 * after that the plumb joints are worked out from the tracks of the joints above them. Mistakes in
 * the recipe are reported through the source.
 */
#include "pack/Motion.h"

#include "platform/display/Easing.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

// Gives x, y, the turn in radians, two zeros, wide and tall, rounded and with resting values cut
// from the end. A turn of 90 alone becomes [0, 0, 1.5708], and a placement at rest becomes an
// empty list.
Value transform(const Placement& placement)
{
    const auto rounded = [](double number, double parts) { return std::round(number * parts) / parts; };
    const double turn = placement.turn * std::numbers::pi / 180;
    std::vector<Value> numbers { rounded(placement.x, 1000), rounded(placement.y, 1000), rounded(turn, 1e5),
        0.0, 0.0, rounded(placement.wide, 1e5), rounded(placement.tall, 1e5) };
    // The last two numbers rest at 1, the others at 0. The loop stops at the first that is not at
    // rest, so a wide of 2 keeps the zeros before it and the positions stay right.
    while (!numbers.empty() && numbers.back().toNumber() == (numbers.size() > 5 ? 1 : 0))
        numbers.pop_back();
    return Value::list(std::move(numbers));
}

namespace {

constexpr double kPlumbRate = 20; // Keys a second.

// Serves for one motion. It keeps references, so the source, the motion and the members must
// outlive it. While poses are read, m_time and m_poseEase belong to the current one, and addMove
// and addShow take them from there.
class MotionReader {
public:
    MotionReader(const Source& source, const Value& motion, const PuppetMembers& members)
        : m_source(source)
        , m_motion(motion)
        , m_members(members)
        , m_ease(motion["ease"].toText("easeInOut"))
        , m_isLoop(motion["loop"].toBool())
    {
    }

    Value read(const String& name)
    {
        const double seconds = m_motion["seconds"].toNumber(0);
        // Missing seconds count as 0 and fail here. Later code divides by this length when it
        // spreads keys, and the upper bound limits how many keepPlumb makes.
        if (!(seconds > 0 && seconds < 600))
            m_source.fail("seconds", "a motion lasts from 0 to 600 seconds");
        checkEase(m_ease);
        double last = 0;
        for (const Value& pose : m_motion["poses"].items()) {
            // A pose without a time gets -1 and fails the check below, as last starts at 0. Two
            // poses may share a time.
            m_time = pose.at(0).toNumber(-1);
            if (m_time < last || m_time > seconds)
                m_source.fail(
                    "poses", "the poses of \"" + name + "\" must stand in order, within its seconds");
            last = m_time;
            m_poseEase = pose.at(2).toText(m_ease);
            checkEase(m_poseEase);
            readPose(pose.at(1));
        }
        if (m_isLoop)
            closeLoops(seconds);
        // This has to follow closeLoops, since the tracks above must already lead back to their
        // start. The set goes through the joints by rising index, so a plumb parent with a smaller
        // index has its final track by then.
        for (const int joint : m_members.plumb)
            keepPlumb(joint, seconds);
        const Value act
            = Value::record({ { "id", name }, { "span", seconds }, { "turns", m_isLoop ? 0 : 1 } });
        if (const double fade = m_motion["fade"].toNumber(0))
            act.set("fade", fade);
        if (!m_moves.isEmpty())
            act.set("move", m_moves);
        if (!m_shows.isEmpty())
            act.set("show", m_shows);
        return act;
    }

private:
    void checkEase(std::string_view name) const
    {
        if (!hasEasing(name))
            m_source.fail(name, "there is no such easing");
    }

    void readPose(const Value& pose)
    {
        if (pose.textView() == "rest") {
            // Only joints and plates that already have a track need a key here. One that is first
            // named later gets its resting key at time 0 from addMove or addShow.
            for (const auto& [joint, keys] : m_moves.entries())
                addMove(joint.toText(), {});
            for (const auto& [plate, keys] : m_shows.entries())
                addShow(plate.toText(), Value::record());
            return;
        }
        if (!pose.isRecord())
            m_source.fail("poses", "a pose is a record of joints and plates, or \"rest\"");
        for (const auto& [key, entry] : pose.entries()) {
            const String id = key.toText();
            const bool isJoint = m_members.joints.contains(id);
            // A plate that only other figures have passes here, so that figures can share a
            // motion; readEntry then leaves out its looks.
            if (!isJoint && !m_members.allPlates.contains(id))
                m_source.fail(id, "there is no joint or plate of this name");
            if (entry.isNumeric() && isJoint) {
                addMove(id, { .turn = entry.toNumber() });
            } else if (entry.isRecord()) {
                readEntry(id, entry, isJoint);
            } else {
                m_source.fail(id, "takes a turn in degrees, or a record");
            }
        }
    }

    void readEntry(const String& id, const Value& entry, bool isJoint)
    {
        // An empty record is the rest.
        bool moves = entry.isEmpty() && isJoint, shows = entry.isEmpty() && (!isJoint || m_shows.has(id));
        // The keys decide which tracks the entry feeds, and one with both kinds, such as "turn"
        // and "alpha", feeds both.
        for (const String& key : entry.keys()) {
            if (key == "alpha" || key == "tint" || key == "face")
                shows = true;
            else if (key == "x" || key == "y" || key == "turn" || key == "scale" || key == "wide"
                || key == "tall")
                moves = true;
            else
                m_source.fail(key, "says nothing about \"" + id + "\"");
        }
        if (moves && !isJoint)
            m_source.fail(id, "is no joint, so it cannot be moved");
        // The scale multiplies both directions: a scale of 2 with a wide of 0.5 gives wide 1 and
        // tall 2.
        const double scale = entry["scale"].toNumber(1);
        if (moves)
            addMove(id,
                { .x = entry["x"].toNumber(0),
                    .y = entry["y"].toNumber(0),
                    .turn = entry["turn"].toNumber(0),
                    .wide = scale * entry["wide"].toNumber(1),
                    .tall = scale * entry["tall"].toNumber(1) });
        if (shows) {
            if (m_members.plates.contains(id))
                addShow(id, entry);
            else if (!m_members.allPlates.contains(id))
                m_source.fail(id, "is no plate, so it has no looks");
        }
    }

    void addMove(const String& joint, const Placement& placement)
    {
        if (!m_moves.has(joint)) {
            m_moves.set(joint, Value::list());
            // A track starts at time 0 in any case. A joint first named at 0.4 gets a resting key
            // at 0 and leaves it with the easing of the whole motion, not that of the pose.
            if (m_time > 0)
                m_moves[joint].push(Value::list({ 0, Value::list(), m_ease }));
        }
        m_moves[joint].push(Value::list({ m_time, transform(placement), m_poseEase }));
    }

    void addShow(const String& plate, const Value& entry)
    {
        if (!m_shows.has(plate)) {
            m_shows.set(plate, Value::list());
            if (m_time > 0)
                m_shows[plate].push(showKey(0, plate, Value::record()));
        }
        m_shows[plate].push(showKey(m_time, plate, entry));
    }

    // A key holds the time, the index of the face (-1 for none), the alpha and, if there is a
    // tint, three parts from 0 to 1.
    Value showKey(double time, const String& plate, const Value& entry) const
    {
        const std::vector<String>& faces = m_members.plates.find(plate)->second;
        // For a hidden plate an empty entry means out of sight, while any content, even just an
        // alpha, brings up its first face.
        int face = m_members.hidden.find(plate)->second && entry.isEmpty() ? -1 : 0;
        if (const String wanted = entry["face"].toText(); wanted == "none") {
            face = -1;
        } else if (!wanted.empty()) {
            const auto found = std::find(faces.begin(), faces.end(), wanted);
            // The whole entry is dropped with the face, its alpha and tint too. The second call
            // has an empty record, so it goes no deeper.
            if (found == faces.end())
                return showKey(time, plate, Value::record()); // A face that only some figures have.
            face = static_cast<int>(found - faces.begin());
        }
        const Value key = Value::list({ time, face, entry["alpha"].toNumber(1) });
        if (const String tint = entry["tint"].toText(); !tint.empty()) {
            unsigned colour = 0;
            if (tint.size() != 7
                || std::from_chars(tint.data() + 1, tint.data() + 7, colour, 16).ptr != tint.data() + 7)
                m_source.fail(tint, "a tint has the form #ff8000");
            // "#ff8000" adds 1, 0.502 and 0.
            for (const int shift : { 16, 8, 0 })
                key.push(std::round((colour >> shift & 255) / 255.0 * 1000) / 1000);
        }
        return key;
    }

    void closeLoops(double seconds) const
    {
        for (const Value& tracks : { m_moves, m_shows })
            for (const auto& [id, keys] : tracks.entries()) {
                if (keys.at(keys.size() - 1).at(0).toNumber() >= seconds)
                    continue;
                // The copy keeps the new time out of the first key, which must stay at 0. Tracks
                // that already have a key at the end are skipped above, so a loop may also end on
                // a pose of its own.
                const Value last = keys.at(0).copyValues();
                last.set(0, seconds);
                keys.push(last);
            }
    }

    // Works out where a joint is between two keys, using the easing of the earlier one. The joint
    // must have a track. Behind the last key both ends are the same key, the length is 0 and that
    // key holds.
    Placement placementAt(std::string_view joint, double time) const
    {
        const Value keys = m_moves[joint];
        int next = 0;
        while (next < keys.size() && keys.at(next).at(0).toNumber() <= time)
            ++next;
        const Value from = keys.at(std::max(next - 1, 0)), to = keys.at(std::min(next, keys.size() - 1));
        const double begin = from.at(0).toNumber(0), length = to.at(0).toNumber(0) - begin;
        const double way = length > 0 ? easingByName(from.at(2).textView())((time - begin) / length) : 0;
        // The rest is passed in because transform cuts resting values from the end of a key.
        const auto mixed = [&](int index, double rest) {
            const double start = from.at(1).at(index).toNumber(rest);
            return start + (to.at(1).at(index).toNumber(rest) - start) * way;
        };
        // Keys hold radians but a Placement holds degrees, and transform will convert again.
        return { mixed(0, 0), mixed(1, 0), mixed(2, 0) * 180 / std::numbers::pi, mixed(5, 1), mixed(6, 1) };
    }

    String nameOf(int joint) const
    {
        for (const auto& [name, index] : m_members.joints)
            if (index == joint)
                return name;
        return {};
    }

    // Turns a joint back by what those above it turn.
    void keepPlumb(int joint, double seconds)
    {
        // Joints above without a track never turn, so they are left out; if none is left, the
        // joint keeps the track it has.
        std::vector<String> above;
        for (int parent = m_members.parents[joint]; parent >= 0; parent = m_members.parents[parent])
            if (const String name = nameOf(parent); m_moves.has(name))
                above.push_back(name);
        if (above.empty())
            return;
        const String name = nameOf(joint);
        const Value keys = Value::list();
        // Several easings added up are no easing of their own, so the result is sampled and joined
        // by straight lines: 0.8 seconds give 16 stretches and 17 keys.
        const int count = std::max(static_cast<int>(std::ceil(seconds * kPlumbRate)), 1);
        for (int i = 0; i <= count; ++i) {
            const double time = seconds * i / count;
            Placement placement = m_moves.has(name) ? placementAt(name, time) : Placement();
            // Only turns are taken back; shifts and scales from above still act on the joint.
            for (const String& parent : above)
                placement.turn -= placementAt(parent, time).turn;
            keys.push(Value::list({ std::round(time * 1000) / 1000, transform(placement), "linear" }));
        }
        // The new track is set after the loop, because placementAt reads the old one of this joint
        // for each key.
        m_moves.set(name, keys);
    }

    const Source& m_source;
    const Value& m_motion;
    const PuppetMembers& m_members;
    const String m_ease;
    const bool m_isLoop;
    double m_time = 0;
    String m_poseEase;
    Value m_moves = Value::record(), m_shows = Value::record();
};

}

Value readMotion(const Source& source, const Value& motion, const String& name, const PuppetMembers& members)
{
    return MotionReader(source, motion, members).read(name);
}
