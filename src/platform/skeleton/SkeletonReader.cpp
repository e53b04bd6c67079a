/*
 * Turns a package of inflated AMF3 bytes into checked puppets, or into the named regions of an
 * atlas. Both kinds have one form that unpacks bytes and passes the result to another that takes a
 * record. Checks throw Malformed from whatever depth they stand at and the record forms catch it,
 * so a malformed record gives nothing rather than half a result. A Reader first collects the ids
 * of all puppets, then fills the puppets in, and last measures how they nest. One allowance of
 * parts runs down over the first two steps.
 */
#include "platform/app/Log.h"
#include "platform/skeleton/SkeletonData.h"
#include "platform/value/Amf3.h"
#include "platform/value/Compression.h"

#include <unordered_map>

namespace {

// The only form number taken, for packages and atlases alike.
constexpr int kForm = 1;
constexpr size_t kMostBytes = 64u << 20; // Of a package, inflated.

// Parts and keys of a package. A few bytes can name the same list again and again, so what is read is
// counted.
constexpr size_t kMostParts = 1'500'000;
constexpr size_t kMostPlates = 4096; // Of a skeleton, those of the skeletons in it included.
constexpr int kMostLevels = 8; // Of skeletons in skeletons.

// Also the limit inside index(), which keeps its conversion to int in range.
constexpr double kFar = 1e6; // Lengths, angles and times.
constexpr double kLarge = 1e3; // Scales and colour factors.

// Thrown by require() and turned into a null or empty result by the functions that take a record.
struct Malformed { };

using Indices = std::unordered_map<std::string_view, int>;

// The keys are views of the parts' ids, so those ids must stay in place while the map is used. Of
// equal ids the first one counts, as emplace leaves an entry that is already there.
template <class Part> Indices indicesOf(const std::vector<Part>& parts)
{
    Indices indices;
    for (size_t i = 0; i < parts.size(); ++i)
        indices.emplace(parts[i].id, static_cast<int>(i));
    return indices;
}

void require(bool isTrue)
{
    if (!isTrue)
        throw Malformed();
}

// What is missing gives the fallback, anything but a sensible number is an error.
double number(const Value& value, double fallback, double limit)
{
    if (value.isNone())
        return fallback;
    require(value.isNumeric());
    const double result = value.toNumber();
    // NaN is refused here too, since it fails the comparison.
    require(std::abs(result) <= limit);
    return result;
}

float real(const Value& value, double fallback, double limit)
{
    return static_cast<float>(number(value, fallback, limit));
}

// Takes whole numbers from `least` up to but not including `end`: with least 0 and end 3, 2 passes
// while 3 and 1.5 are refused. The fallback goes through the same check, so a fallback below
// `least` makes the value obligatory.
int index(const Value& value, int fallback, int least, size_t end)
{
    const double result = number(value, fallback, kFar);
    require(result >= least && result < static_cast<double>(end) && result == std::floor(result));
    return static_cast<int>(result);
}

// Good for one record: read() moves the puppets out and the allowance is not filled up again.
class Reader {
public:
    std::vector<Puppet> read(const Value& record)
    {
        require(record["form"].isNumeric() && record["form"] == Value(kForm));
        const Value puppets = list(record["puppets"]);
        // Only the ids at first. Faces can then name puppets that come later in the list, and
        // m_puppets no longer grows once m_indices holds views of its ids.
        for (const Value& puppet : puppets.items())
            m_puppets.push_back({ .id = text(puppet["id"]) });
        m_indices = indicesOf(m_puppets);
        for (size_t i = 0; i < m_puppets.size(); ++i)
            readPuppet(puppets.at(i), m_puppets[i]);
        // Sized in full beforehand, as measure() keeps references to its elements while it calls
        // itself.
        m_sizes.resize(m_puppets.size());
        for (size_t i = 0; i < m_puppets.size(); ++i)
            measure(static_cast<int>(i), 1);
        return std::move(m_puppets);
    }

private:
    struct Size {
        size_t plates = 0; // 0: not known yet.
        int levels = 0;
    };

    void count(size_t parts)
    {
        // Compared before subtracting, so the unsigned rest can't wrap around.
        require(parts <= m_partsLeft);
        m_partsLeft -= parts;
    }

    // None reads as an empty list.
    Value list(const Value& value)
    {
        require(value.isNone() || value.isList());
        // The extra one makes empty lists cost something as well.
        count(static_cast<size_t>(value.size()) + 1);
        return value.isNone() ? Value::list() : value;
    }

    String text(const Value& value)
    {
        require(value.isText());
        // Long texts cost more: one of 40 bytes takes 40 / 16 + 1 = 3 parts.
        count(value.textView().size() / 16 + 1);
        return value.toText();
    }

    // The number at 2 is a turn added to both angles at 3 and 4: a turn of 30 with 0 and 10 gives
    // 30 and 40. The sums are made in double and narrowed afterwards. What is missing is 0, but 1
    // for the two scales at the end.
    static JointPlace place(const Value& value)
    {
        require(value.isNone() || value.isList());
        const double turn = number(value.at(2), 0, kFar);
        return { real(value.at(0), 0, kFar), real(value.at(1), 0, kFar),
            static_cast<float>(turn + number(value.at(3), 0, kFar)),
            static_cast<float>(turn + number(value.at(4), 0, kFar)), real(value.at(5), 1, kLarge),
            real(value.at(6), 1, kLarge) };
    }

    // Joints come before plates and plates before acts, as each step checks its indices against
    // what the earlier ones have added.
    void readPuppet(const Value& record, Puppet& puppet)
    {
        for (const Value& joint : list(record["joints"]).items()) {
            const JointPlace rest = place(joint["rest"]);
            // The joint itself is not in the list yet, so it can only hang on an earlier one: the
            // third on 0 or 1, or on none with -1. That puts parents before their children and
            // rules out circles.
            const int on = index(joint["on"], -1, -1, puppet.joints.size());
            puppet.joints.push_back({ text(joint["id"]), on, rest, rest.matrix() });
        }
        const Value plates = list(record["plates"]);
        // This limit also lets plate indices fit the uint16_t of the stack keys.
        require(static_cast<size_t>(plates.size()) <= kMostPlates);
        for (const Value& plate : plates.items())
            readPlate(plate, puppet);
        // Made only now that both lists are complete, as the maps hold views of the ids in them.
        const Indices jointIndices = indicesOf(puppet.joints), plateIndices = indicesOf(puppet.plates);
        for (const Value& act : list(record["acts"]).items())
            readAct(act, puppet, jointIndices, plateIndices);
    }

    // The faces of all plates lie in one list of the puppet, and a plate keeps where its own begin
    // and how many they are. If the first plate has 2 faces and the second 3, the second begins at
    // 2.
    void readPlate(const Value& record, Puppet& puppet)
    {
        const int firstFace = static_cast<int>(puppet.faces.size());
        for (const Value& face : list(record["faces"]).items()) {
            // A name that no puppet has gives -1 and is no error.
            const auto inner = m_indices.find(face["puppet"].textView());
            puppet.faces.push_back({ .cut = face["cut"].isNone() ? String() : text(face["cut"]),
                .puppet = inner == m_indices.end() ? -1 : inner->second,
                .put = place(face["put"]).matrix() });
        }
        const int faceCount = static_cast<int>(puppet.faces.size()) - firstFace;
        const String mix = record["mix"].isNone() ? "auto" : text(record["mix"]);
        // Looks run parallel to plates, one for each, and show() relies on that. Unless the record
        // says otherwise the first face is taken, or -1 on a plate without faces.
        puppet.looks.push_back({ index(record["face"], faceCount ? 0 : -1, -1, faceCount), {} });
        // The joint is obligatory: the fallback of -1 lies below the least value of 0, so a plate
        // without one is refused.
        puppet.plates.push_back({ .id = text(record["id"]),
            .on = index(record["on"], -1, 0, puppet.joints.size()),
            .firstFace = firstFace,
            .faceCount = faceCount,
            .mixText = mix == "auto" ? "" : mix,
            .mix = parseBlend(mix) });
    }

    void readAct(
        const Value& record, Puppet& puppet, const Indices& jointIndices, const Indices& plateIndices)
    {
        Puppet::Act act { .id = text(record["id"]),
            .span = number(record["span"], 0, kFar),
            .turns = index(record["turns"], 1, 0, static_cast<size_t>(kFar)),
            .fade = number(record["fade"], 0, kFar),
            .moves = {},
            .shows = {},
            .stack = {} };
        // number() limits only the magnitude, so the sign needs a check of its own.
        require(act.span >= 0 && act.fade >= 0);
        readTracks(record["move"], jointIndices, act.moves, [this](const Value& keys) { return move(keys); });
        readTracks(record["show"], plateIndices, act.shows,
            [&](const Value& keys, int plate) { return show(keys, puppet, plate); });
        for (const Value& key : list(record["stack"]).items()) {
            Puppet::StackKey& stack = act.stack.emplace_back();
            stack.time = time(key, act.stack);
            // The flags take a place for each plate even when the key lists none, so many short
            // keys on a large skeleton must be paid for too.
            count(puppet.plates.size());
            std::vector<bool> isThere(puppet.plates.size());
            for (const Value& item : list(key.at(1)).items()) {
                const int plate = index(item, -1, 0, puppet.plates.size());
                // A plate may stand only once in the order of a key.
                require(!isThere[plate]);
                isThere[plate] = true;
                stack.plates.push_back(static_cast<uint16_t>(plate));
            }
            puppet.completeStack(stack.plates);
        }
        puppet.acts.push_back(std::move(act));
    }

    // Tracks of joints or plates that the skeleton doesn't have are passed over.
    template <class Track, class Read>
    void readTracks(const Value& record, const Indices& indices,
        std::vector<std::pair<int, std::shared_ptr<const Track>>>& tracks, const Read& read)
    {
        // An empty list is let through in place of an empty record.
        require(record.isNone() || record.isRecord() || (record.isList() && record.isEmpty()));
        count(static_cast<size_t>(record.size()) + 1);
        for (const auto& [id, keys] : record.entries()) {
            const auto found = indices.find(id.textView());
            if (found == indices.end() || keys.isEmpty())
                continue;
            // show() needs to know the plate to check faces against it, while move() needs the
            // keys alone. The parameters of `read` decide which call is made.
            if constexpr (std::is_invocable_v<Read, const Value&, int>)
                tracks.emplace_back(found->second, std::make_shared<const Track>(read(keys, found->second)));
            else
                tracks.emplace_back(found->second, std::make_shared<const Track>(read(keys)));
        }
        // Leaves the tracks ordered by the index of their joint or plate, whatever order the
        // record had.
        std::sort(tracks.begin(), tracks.end(),
            [](const auto& left, const auto& right) { return left.first < right.first; });
    }

    // Of the key that was just added; keys stand in order.
    template <class Key> static float time(const Value& key, const std::vector<Key>& keys)
    {
        require(key.isList());
        // The new key is already the last in the list, so the one before it stands at size - 2.
        // Equal times are allowed: 0, 100, 100 passes and 0, 100, 50 is refused.
        const float time = real(key.at(0), 0, kFar);
        require(time >= 0 && (keys.size() < 2 || time >= keys[keys.size() - 2].time));
        return time;
    }

    // `names` lives as long as this track is read and runs parallel to track.curves, so curve()
    // can find an easing that the track already has.
    Puppet::Move move(const Value& keys)
    {
        Puppet::Move track;
        std::vector<String> names;
        for (const Value& item : list(keys).items()) {
            Puppet::MoveKey& key = track.keys.emplace_back();
            key.time = time(item, track.keys);
            key.place = place(item.at(1));
            key.curve = curve(item.at(2).textView(), track, names);
        }
        return track;
    }

    // Gives 0 for linear, otherwise the place in track.curves plus one. Each easing is stored once
    // in a track: the first name gives 1, a second one 2, and the first again 1.
    uint8_t curve(std::string_view name, Puppet::Move& track, std::vector<String>& names)
    {
        if (name.empty() || name == "linear")
            return 0;
        const auto known = std::find(names.begin(), names.end(), name);
        if (known != names.end())
            return static_cast<uint8_t>(known - names.begin() + 1);
        if (!hasEasing(name)) {
            // An unknown easing becomes linear. Only the first in a package is logged, cut to 64
            // characters.
            if (!std::exchange(m_hasUnknownEasing, true))
                logLine("skeleton", "unknown easing: " + String(name.substr(0, 64)));
            return 0;
        }
        // With 0 taken by linear, a uint8_t has 255 numbers left for the curves of a track.
        require(names.size() < 255);
        names.emplace_back(name);
        track.curves.push_back(easingByName(name));
        return static_cast<uint8_t>(names.size());
    }

    std::vector<Puppet::ShowKey> show(const Value& keys, const Puppet& puppet, int plate)
    {
        std::vector<Puppet::ShowKey> track;
        for (const Value& item : list(keys).items()) {
            Puppet::ShowKey& key = track.emplace_back();
            key.time = time(item, track);
            // A key without a face takes the one from the plate's own look; -1 is allowed.
            key.look.face = index(item.at(1), puppet.looks[plate].face, -1, puppet.plates[plate].faceCount);
            // The number at 2 may be 1 at most, while the three after it may go up to 1000.
            key.look.tint = { real(item.at(3), 1, kLarge), real(item.at(4), 1, kLarge),
                real(item.at(5), 1, kLarge), real(item.at(2), 1, 1) };
            const Tint& tint = key.look.tint;
            require(tint.alpha >= 0 && tint.red >= 0 && tint.green >= 0 && tint.blue >= 0);
        }
        return track;
    }

    // Refuses skeletons that hold themselves, and those that grow too large with what they hold.
    const Size& measure(int puppet, int level)
    {
        // Ends the descent into a puppet that holds itself: its size is still unknown when it is
        // met again, so nothing else would stop the calls.
        require(level <= kMostLevels);
        Size& size = m_sizes[puppet];
        if (size.plates)
            return size;
        // One more than the plates there are, so that a measured size is never 0, which stands for
        // unknown. A puppet of 3 plates that holds one of 2 plates twice comes to 4 + 3 + 3 = 10,
        // with 2 levels.
        Size whole { m_puppets[puppet].plates.size() + 1, 1 };
        for (const Puppet::Face& face : m_puppets[puppet].faces) {
            if (face.puppet < 0)
                continue;
            const Size& inner = measure(face.puppet, level + 1);
            whole.plates += inner.plates;
            whole.levels = std::max(whole.levels, inner.levels + 1);
            // Levels are checked here as well, because a size already known cuts the descent short
            // and `level` then never sees what lies below. Checking after each face keeps the sum
            // small.
            require(whole.plates <= kMostPlates + 1 && whole.levels <= kMostLevels);
        }
        return size = whole;
    }

    std::vector<Puppet> m_puppets;
    Indices m_indices;
    std::vector<Size> m_sizes;
    size_t m_partsLeft = kMostParts;
    bool m_hasUnknownEasing = false;
};

std::optional<Value> unpack(ByteView packed)
{
    const auto bytes = inflateBytes(packed, kMostBytes);
    return bytes ? readAmf3(*bytes) : std::nullopt;
}

}

Ref<SkeletonData> SkeletonData::read(ByteView packed)
{
    const auto record = unpack(packed);
    return record ? read(*record) : nullptr;
}

Ref<SkeletonData> SkeletonData::read(const Value& record)
{
    try {
        return make<SkeletonData>(Reader().read(record));
    } catch (const Malformed&) {
        return nullptr;
    }
}

std::optional<SkeletonCuts> readSkeletonCuts(ByteView packed)
{
    const auto record = unpack(packed);
    return record ? readSkeletonCuts(*record) : std::nullopt;
}

// Regions are measured against the width and height stated in the record, and a single one that
// reaches outside refuses the whole atlas.
std::optional<SkeletonCuts> readSkeletonCuts(const Value& record)
{
    try {
        require(record["form"].isNumeric() && record["form"] == Value(kForm));
        SkeletonCuts result { number(record["w"], 0, kFar), number(record["h"], 0, kFar), {} };
        const Rect image { 0, 0, result.width, result.height };
        const Value cuts = record["cuts"];
        require(cuts.isNone() || cuts.isRecord() || (cuts.isList() && cuts.isEmpty()));
        for (const auto& [name, cut] : cuts.entries()) {
            const Rect region { number(cut.at(0), 0, kFar), number(cut.at(1), 0, kFar),
                number(cut.at(2), 0, kFar), number(cut.at(3), 0, kFar) };
            require(region.width >= 0 && region.height >= 0 && region.x >= 0 && region.y >= 0
                && region.right() <= image.width && region.bottom() <= image.height);
            // The last four numbers may be missing and then follow from the region: a cut of 10,
            // 20, 30, 40 gets 0, 0, 30, 40.
            result.cuts.push_back({ name.toText(), region,
                { number(cut.at(4), 0, kFar), number(cut.at(5), 0, kFar),
                    number(cut.at(6), region.width, kFar), number(cut.at(7), region.height, kFar) } });
        }
        return result;
    } catch (const Malformed&) {
        return std::nullopt;
    }
}
