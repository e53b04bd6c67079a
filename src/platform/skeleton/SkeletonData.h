#pragma once

#include "platform/display/Blend.h"
#include "platform/display/Easing.h"
#include "platform/display/Geometry.h"
#include "platform/display/Painter.h"
#include "platform/value/ByteView.h"
#include "platform/value/Value.h"

#include <memory>
#include <optional>
#include <vector>

// Where something stands in the space above it, or how far an action moves it from there.
struct JointPlace {
    float x = 0, y = 0;
    float skewX = 0, skewY = 0; // Directions of the axes, the turn included.
    float scaleX = 1, scaleY = 1;

    Matrix matrix() const;
    static JointPlace of(const Matrix& matrix);
};

// How a plate shows: which of its faces, and in what tint.
struct PlateLook {
    int face; // -1 shows none.
    Tint tint;
};

// A skeleton as its package describes it. All indices in it hold.
struct Puppet {
    struct Joint {
        String id;
        int on; // An earlier joint; -1 at the top.
        JointPlace rest;
        Matrix restMatrix;
    };
    struct Face { // One picture of a plate.
        String cut; // Region of the atlas; "" where another skeleton is shown.
        int puppet; // That skeleton; -1 for a region.
        Matrix put;
    };
    struct Plate {
        String id;
        int on; // Its joint.
        int firstFace, faceCount;
        String mixText; // "" leaves the blend as it is.
        Blend mix;
    };

    struct MoveKey {
        float time;
        uint8_t curve; // To the next key; 0 is even, others count from 1.
        JointPlace place;
    };
    struct Move {
        std::vector<MoveKey> keys;
        std::vector<Easing> curves;
    };
    struct ShowKey {
        float time;
        PlateLook look;
    };
    struct StackKey {
        float time;
        std::vector<uint16_t> plates; // Each plate once, from the bottom.
    };
    // Keys are shared with the actions that other skeletons borrow.
    struct Act {
        String id;
        double span; // Seconds of a pass.
        int turns; // Passes; 0 is endless.
        double fade;
        std::vector<std::pair<int, std::shared_ptr<const Move>>> moves; // By joint, ascending.
        std::vector<std::pair<int, std::shared_ptr<const std::vector<ShowKey>>>> shows; // By plate.
        std::vector<StackKey> stack;
    };

    String id;
    std::vector<Joint> joints;
    std::vector<Plate> plates; // Bottom to top.
    std::vector<PlateLook> looks; // Of all plates at rest.
    std::vector<Face> faces; // Of all plates.
    std::vector<Act> acts;

    int jointIndex(std::string_view jointId) const; // -1 for none.
    // The actions of another skeleton, for the joints and plates of the same names.
    std::vector<Act> borrowActs(const Puppet& lender) const;
    // Plates that a stack leaves out go right above the one that they follow in the package.
    void completeStack(std::vector<uint16_t>& stack) const;
};

// The skeletons of a package. Reading needs neither window nor OpenGL, and takes any bytes: bad ones, and
// such as would grow beyond all measure, are refused. So a fuzzer can drive `SkeletonData::read(bytes)` and
// `readSkeletonCuts(bytes)`, or the forms that take a value, with these sources: skeleton/SkeletonData.cpp,
// skeleton/SkeletonReader.cpp, display/Blend.cpp, display/Easing.cpp, app/Log.cpp and those of value/.
class SkeletonData final : public Object {
public:
    // Null for what is no skeleton record of a known form.
    [[nodiscard]] static Ref<SkeletonData> read(ByteView packed); // Zlib around AMF3.
    [[nodiscard]] static Ref<SkeletonData> read(const Value& record);

    explicit SkeletonData(std::vector<Puppet> puppets)
        : m_puppets(std::move(puppets))
    {
    }

    const std::vector<Puppet>& puppets() const { return m_puppets; }
    int indexOf(std::string_view id) const; // -1 for none.
    std::vector<String> names() const; // In the order of the file.

private:
    std::vector<Puppet> m_puppets;
};

// A region of an atlas image, in pixels, and where it lies in the untrimmed picture.
struct SkeletonCut {
    String name;
    Rect region;
    Rect frame;
};

struct SkeletonCuts {
    double width, height; // Of the image.
    std::vector<SkeletonCut> cuts;
};

[[nodiscard]] std::optional<SkeletonCuts> readSkeletonCuts(ByteView packed);
[[nodiscard]] std::optional<SkeletonCuts> readSkeletonCuts(const Value& record);
