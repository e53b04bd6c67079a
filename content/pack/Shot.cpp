/*
 * Paints one pose of a package's first skeleton into a picture of a given size. Joint matrices are
 * worked out from the roots down, the named joint becomes the point that the frame is measured
 * from, and the plates are then painted in their order through cairo. The result is trimmed but
 * remembers the full size of the shot.
 */
#include "pack/Shot.h"

#include "pack/Surface.h"

#include <algorithm>
#include <cmath>

namespace {

// Reads place from 0 and 1, turn from 2 and stretch from 5 and 6. A motion's place and turn are
// added to the rest, its stretch is multiplied; missing values change nothing.
cairo_matrix_t matrixOf(const Value& rest, const Value& moved)
{
    const auto sum = [&](int index) { return rest.at(index).toNumber(0) + moved.at(index).toNumber(0); };
    const double wide = rest.at(5).toNumber(1) * moved.at(5).toNumber(1);
    const double tall = rest.at(6).toNumber(1) * moved.at(6).toNumber(1);
    const double cos = std::cos(sum(2)), sin = std::sin(sum(2));
    return { cos * wide, sin * wide, -sin * tall, cos * tall, sum(0), sum(1) };
}

Surface surfaceOf(const Picture& picture)
{
    return makeSurface(picture.width, picture.height, picture.premultipliedPixels);
}

}

Picture shoot(const PuppetPackage& package, const Source& rig, const PuppetShot& shot)
{
    const Value puppet = package.puppets().at(0);
    // Stays none if no act has this name, and the figure is then shown at rest.
    Value act;
    for (const Value& one : puppet["acts"].items())
        if (one["id"].textView() == shot.act)
            act = one;

    std::vector<cairo_matrix_t> joints;
    std::optional<cairo_matrix_t> centre;
    for (const Value& joint : puppet["joints"].items()) {
        cairo_matrix_t matrix = matrixOf(joint["rest"], act["move"][joint["id"]].at(0).at(1));
        // Cairo applies the first matrix before the second, so this is the joint's own and then
        // its parent's, which stands in the list already because parents come first.
        if (const int on = joint["on"].toInt(); on >= 0)
            cairo_matrix_multiply(&matrix, &matrix, &joints[static_cast<size_t>(on)]);
        joints.push_back(matrix);
        if (joint["id"].textView() == shot.joint)
            centre = matrix;
    }
    if (!centre)
        rig.fail(shot.joint, "there is no joint of this name");

    const Surface surface = makeSurface(
        static_cast<int>(shot.width * shot.density), static_cast<int>(shot.height * shot.density));
    const DrawingContext context = drawOn(surface);
    if (!shot.ground.isEmpty()) {
        // Painted before any scaling, so the offset of the trimmed ground is in pixels.
        cairo_set_source_surface(context.get(), surfaceOf(shot.ground).get(),
            (shot.ground.corner.x - shot.ground.box.x) * shot.density,
            (shot.ground.corner.y - shot.ground.box.y) * shot.density);
        cairo_paint(context.get());
    }
    // The smaller ratio, so that the whole frame fits: 50 x 80 in a shot of 100 x 100 gives 1.25
    // before density.
    const double scale
        = std::min(shot.width / shot.frame.width, shot.height / shot.frame.height) * shot.density;
    // The last of these calls acts on a point first: the frame's middle goes to the origin, is
    // scaled, and then lands in the middle of the picture.
    cairo_translate(context.get(), shot.width * shot.density / 2, shot.height * shot.density / 2);
    cairo_scale(context.get(), scale, scale);
    cairo_translate(context.get(), -centre->x0 - shot.frame.x, -centre->y0 - shot.frame.y);
    for (const Value& plate : puppet["plates"].items()) {
        // The first key of the act decides on the face; without one the plate's own does.
        const Value shown = act["show"][plate["id"]].at(0).at(1);
        const int face = (shown.isNone() ? plate["face"] : shown).toInt();
        if (face < 0)
            continue;
        const Value record = plate["faces"].at(face);
        const cairo_matrix_t put = matrixOf(record["put"], {});
        cairo_save(context.get());
        cairo_transform(context.get(), &joints[static_cast<size_t>(plate["on"].toInt())]);
        cairo_transform(context.get(), &put);
        // The context keeps its own reference to the surface, so the temporary may go.
        cairo_set_source_surface(
            context.get(), surfaceOf(package.cuts().at(record["cut"].toText())).get(), 0, 0);
        cairo_set_operator(context.get(),
            plate["mix"].textView() == "add" ? CAIRO_OPERATOR_ADD
                : shot.ground.isEmpty()      ? CAIRO_OPERATOR_OVER
                                             : CAIRO_OPERATOR_ATOP);
        cairo_paint(context.get());
        cairo_restore(context.get());
    }
    return cutToContent(imageOf(surface), shot.density, { 0, 0, shot.width, shot.height });
}
