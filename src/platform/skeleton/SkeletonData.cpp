/*
 * Looks up, matches and converts the records of a skeleton package: placements to matrices and
 * back, partial plate stacks to whole ones, and one skeleton's actions to another's indices.
 * Borrowing translates the lender's joint and plate indices by name, drops tracks that have no
 * counterpart, and completes each stacking order for the borrower's plates. Indices are taken as
 * valid throughout, so whoever fills a Puppet has to see to that.
 */
#include "platform/skeleton/SkeletonData.h"

#include <unordered_map>

namespace {

template <class Part> int findId(const std::vector<Part>& parts, std::string_view id)
{
    for (size_t i = 0; i < parts.size(); ++i)
        if (parts[i].id == id)
            return static_cast<int>(i);
    return -1;
}

// For each of the lender's parts the own one of the same name, or -1.
template <class Part> std::vector<int> matchIds(const std::vector<Part>& lent, const std::vector<Part>& own)
{
    // The keys are views into the own ids, good while that vector stands unchanged. For a repeated
    // id emplace keeps the first index, as findId does.
    std::unordered_map<std::string_view, int> indices;
    for (size_t i = 0; i < own.size(); ++i)
        indices.emplace(own[i].id, static_cast<int>(i));
    std::vector<int> matches;
    for (const Part& part : lent) {
        const auto found = indices.find(part.id);
        matches.push_back(found == indices.end() ? -1 : found->second);
    }
    return matches;
}

template <class Track>
std::vector<std::pair<int, Track>> matchTracks(
    const std::vector<std::pair<int, Track>>& tracks, const std::vector<int>& matches)
{
    std::vector<std::pair<int, Track>> result;
    for (const auto& [index, track] : tracks)
        if (matches[index] >= 0)
            result.emplace_back(matches[index], track);
    const auto byIndex = [](const auto& left, const auto& right) { return left.first < right.first; };
    // Several lender parts of one name lead to the same own index. The stable sort keeps their
    // order, so unique leaves the first track of each; it also gives the ascending order that
    // Act::moves promises.
    std::stable_sort(result.begin(), result.end(), byIndex);
    const auto isSame = [](const auto& left, const auto& right) { return left.first == right.first; };
    result.erase(std::unique(result.begin(), result.end(), isSame), result.end());
    return result;
}

}

Matrix JointPlace::matrix() const
{
    const float cos = std::cos(skewY), sin = std::sin(skewY);
    const bool isSkewed = skewX != skewY;
    const float downCos = isSkewed ? std::cos(skewX) : cos, downSin = isSkewed ? std::sin(skewX) : sin;
    return { cos * scaleX, sin * scaleX, -downSin * scaleY, downCos * scaleY, x, y };
}

JointPlace JointPlace::of(const Matrix& matrix)
{
    double scaleX = std::hypot(matrix.a, matrix.b), scaleY = std::hypot(matrix.c, matrix.d);
    if (matrix.determinant() < 0) // Mirrored: along the axis that needs no turn.
        (matrix.a < 0 ? scaleX : scaleY) *= -1;
    // With a negative scale, sine and cosine change sign too, so that matrix() gives the same axis
    // back. For a = -1, d = 1 and b = c = 0, scaleX is -1 and atan2 sees a cosine of 1: mirrored,
    // but not turned.
    const auto angle = [](double sin, double cos, double sign) {
        return static_cast<float>(std::atan2(std::copysign(1.0, sign) * sin, std::copysign(1.0, sign) * cos));
    };
    return { static_cast<float>(matrix.tx), static_cast<float>(matrix.ty), angle(-matrix.c, matrix.d, scaleY),
        angle(matrix.b, matrix.a, scaleX), static_cast<float>(scaleX), static_cast<float>(scaleY) };
}

int Puppet::jointIndex(std::string_view jointId) const { return findId(joints, jointId); }

void Puppet::completeStack(std::vector<uint16_t>& stack) const
{
    // Counts on each plate standing in the stack at most once; then a full size means that none is
    // missing.
    if (stack.size() == plates.size())
        return;
    std::vector<bool> isThere(plates.size());
    for (const uint16_t plate : stack)
        isThere[plate] = true;
    // Walks the package's order and hangs each missing plate behind its predecessor.
    std::vector<std::vector<uint16_t>> followers(plates.size() + 1);
    size_t place = 0; // 0 is the bottom, else the plate + 1.
    for (size_t plate = 0; plate < plates.size(); ++plate) {
        if (isThere[plate])
            place = plate + 1;
        else
            followers[place].push_back(static_cast<uint16_t>(plate));
    }
    // Plates missing before the first present one go to the bottom, so an empty stack becomes the
    // package's order. With four plates and a stack of 2, 0, plate 1 hangs behind 0 and 3 behind
    // 2, which gives 2, 3, 0, 1.
    std::vector<uint16_t> whole = followers[0];
    for (const uint16_t plate : stack) {
        whole.push_back(plate);
        whole.insert(whole.end(), followers[plate + 1].begin(), followers[plate + 1].end());
    }
    stack = std::move(whole);
}

std::vector<Puppet::Act> Puppet::borrowActs(const Puppet& lender) const
{
    const std::vector<int> ownJoints = matchIds(lender.joints, joints);
    const std::vector<int> ownPlates = matchIds(lender.plates, plates);
    std::vector<Act> result;
    for (const Act& act : lender.acts) {
        Act& own = result.emplace_back(Act { act.id, act.span, act.turns, act.fade, {}, {}, {} });
        own.moves = matchTracks(act.moves, ownJoints);
        own.shows = matchTracks(act.shows, ownPlates);
        for (const StackKey& key : act.stack) {
            StackKey& ownKey = own.stack.emplace_back(StackKey { key.time, {} });
            std::vector<bool> isThere(plates.size());
            for (const uint16_t plate : key.plates) {
                const int match = ownPlates[plate];
                // Two lender plates of one name would enter the same own plate twice, and
                // completeStack could then take the stack for whole by its size.
                if (match >= 0 && !isThere[match]) {
                    isThere[match] = true;
                    ownKey.plates.push_back(static_cast<uint16_t>(match));
                }
            }
            completeStack(ownKey.plates);
        }
    }
    return result;
}

int SkeletonData::indexOf(std::string_view id) const { return findId(m_puppets, id); }

std::vector<String> SkeletonData::names() const
{
    std::vector<String> names;
    for (const Puppet& puppet : m_puppets)
        names.push_back(puppet.id);
    return names;
}
