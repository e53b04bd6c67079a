/*
 * Builds a jointed figure in code, so that tests need no picture or data files for it. One table
 * of parts feeds both halves: the plates of the package name their pictures by id, and the atlas
 * draws a picture for each part under the same id. Plates and joints refer to what carries them by
 * its number in the joint list. The acts are key tables made of sines, bobs and hand-set turns.
 * Package and atlas must be given the same look, since offsets and picture sizes both grow with
 * the breadth.
 */
#pragma once

#include "platform/display/Canvas.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonFactory.h"

#include <numbers>

// A cut-out figure of fifteen plates in a few colours, as a package on the usual joints.
struct FigureLook {
    // Robe colours the body and the front arm, cloth the back arm and both legs, blade also the
    // sash, and hair also the eye.
    uint32_t skin = 0xE8B890, robe = 0xB5452C, cloth = 0x3B2F4A, hair = 0x2A1A18, blade = 0xF0E0B0;
    double bulk = 1; // Breadth of the body.
};

class TestFigure {
public:
    static Value package(std::string_view name, const FigureLook& look = {})
    {
        // The package lists a single puppet, whose id is the given name.
        return Value::record({ { "form", 1 },
            { "puppets",
                Value::list({ Value::record({ { "id", name }, { "joints", joints(look) },
                    { "plates", plates(look) }, { "acts", acts() } }) }) } });
    }

    static Ref<SkeletonAtlas> atlas(const FigureLook& look = {})
    {
        constexpr int kCell = 128;
        // Sixteen cells of 128 pixels for fifteen parts, so one is to spare; a seventeenth part
        // would fall below the canvas.
        const auto canvas = make<Canvas>(kCell * 4, kCell * 4);
        SkeletonCuts cuts { kCell * 4, kCell * 4, {} };
        int cell = 0;
        for (const Part& part : parts(look)) {
            // Cells fill row by row: cell 5 is column 1, row 1, so its picture begins at 129, 129.
            // The pixel of margin keeps neighbours apart. A picture wider than 127 would run into
            // the next cell; the sash, 44 * bulk + 4 wide, gets there at a bulk of about 2.8.
            const Rect region { cell % 4 * kCell + 1.0, cell / 4 * kCell + 1.0, part.size.x, part.size.y };
            // No radius exceeds half the shorter side: with a bulk of 0.5 the body is 22 wide, so
            // its 16 becomes 11.
            const double round = std::min({ part.size.x / 2, part.size.y / 2, part.round });
            if (part.joint == Shadow) {
                // Half the width and half the height as radii make an ellipse of 45 by 9,
                // see-through and without the dark rim of the other parts.
                canvas->fillRoundedRect(region, part.size.x / 2, part.size.y / 2, { part.color, 0.35 });
            } else {
                canvas->fillRoundedRect(region, round, round, { 0x1B1014 });
                // Laid over the dark shape and two pixels smaller on each side, so that a rim
                // remains. Sides must be longer than 4 and the radius at least 2: the eye, 7 wide
                // with a radius of 3, is left with 3 and 1.
                canvas->fillRoundedRect({ region.x + 2, region.y + 2, region.width - 4, region.height - 4 },
                    round - 2, round - 2, { part.color });
            }
            cuts.cuts.push_back({ part.id, region, { 0, 0, region.width, region.height } });
            ++cell;
        }
        return make<SkeletonAtlas>(cuts, *canvas->texture());
    }

    // Under the name for data and atlas.
    static void add(SkeletonFactory& factory, const String& name, const FigureLook& look = {})
    {
        factory.addData(name, SkeletonData::read(package(name, look)));
        factory.addAtlas(name, atlas(look));
    }

private:
    struct Part {
        String id; // Of plate and picture.
        int joint;
        // The first is the plate's upper left corner as seen from its joint, hence mostly
        // negative.
        Point put, size;
        double round;
        uint32_t color;
    };

    // The values are places in the list that joints() builds, so both must keep the same order.
    enum Joint { Shadow, Hips, Body, Head, ArmB, HandB, ArmF, HandF, LegB, ShinB, LegF, ShinF, Blade };

    static std::vector<Part> parts(const FigureLook& look)
    {
        const double wide = 44 * look.bulk;
        // This order decides the cell in the atlas and the order of the plates in the package.
        return {
            { "shadow", Shadow, { -45, -9 }, { 90, 18 }, 45, 0x1B1014 },
            { "armB", ArmB, { -8, -6 }, { 16, 44 }, 8, look.cloth },
            { "handB", HandB, { -7, -4 }, { 14, 34 }, 7, look.skin },
            { "legB", LegB, { -9, -6 }, { 18, 50 }, 9, look.cloth },
            { "shinB", ShinB, { -8, -5 }, { 17, 50 }, 8, look.cloth },
            { "legF", LegF, { -10, -6 }, { 20, 50 }, 9, look.cloth },
            { "shinF", ShinF, { -9, -5 }, { 19, 50 }, 9, look.cloth },
            { "body", Body, { -wide / 2, -70 }, { wide, 84 }, 16, look.robe },
            { "sash", Hips, { -wide / 2 - 2, -12 }, { wide + 4, 14 }, 6, look.blade },
            { "head", Head, { -24, -50 }, { 48, 54 }, 22, look.skin },
            { "hair", Head, { -28, -58 }, { 52, 26 }, 13, look.hair },
            { "eye", Head, { 8, -28 }, { 7, 12 }, 3, look.hair },
            { "blade", Blade, { -6, -92 }, { 12, 100 }, 6, look.blade },
            { "armF", ArmF, { -9, -6 }, { 18, 44 }, 8, look.robe },
            { "handF", HandF, { -8, -4 }, { 16, 34 }, 7, look.skin },
        };
    }

    static Value joints(const FigureLook& look)
    {
        const double side = 16 * look.bulk;
        const auto joint = [](const char* id, int on, double x, double y, double turn = 0) {
            return Value::record({ { "id", id }, { "on", on }, { "rest", Value::list({ x, y, turn }) } });
        };
        // Each joint gives its carrier by number, -1 for none, then its place from there and its
        // turn; carriers stand before what they carry. With y growing downwards, hips at -88 and
        // 42 to the knee put the knee at -46. The shin plate reaches 45 further and ends at -1,
        // just above the ground, if the small turns are left out.
        return Value::list({ joint("shadow", -1, 0, 0), joint("hips", -1, 0, -88), joint("body", Hips, 0, 0),
            joint("head", Body, 2, -72), joint("armB", Body, side, -58, -0.3),
            joint("handB", ArmB, 0, 34, -0.4), joint("armF", Body, -side, -58, 0.3),
            joint("handF", ArmF, 0, 34, -0.9), joint("legB", Hips, side / 2, 0, -0.12),
            joint("shinB", LegB, 0, 42, 0.12), joint("legF", Hips, -side / 2, 0, 0.1),
            joint("shinF", LegF, 0, 42, -0.05), joint("blade", HandF, 0, 26, 1.9) });
    }

    static Value plates(const FigureLook& look)
    {
        const Value plates = Value::list();
        for (const Part& part : parts(look)) {
            // Each plate has one face, showing the cut that bears the plate's own id.
            const Value face
                = Value::record({ { "cut", part.id }, { "put", Value::list({ part.put.x, part.put.y }) } });
            plates.push(Value::record(
                { { "id", part.id }, { "on", part.joint }, { "faces", Value::list({ face }) } }));
        }
        return plates;
    }

    // Turns to and fro around the middle, beginning at a part of the way.
    static Value sway(double span, double reach, double begin = 0, double middle = 0)
    {
        // Nine keys cover one full sine, and the last turn equals the first, so a repeated act
        // does not jump. With a span of 0.6 and a reach of 0.8 the turn is 0.8 at 0.15 and -0.8 at
        // 0.45; beginning at 0.5 swaps the two.
        const Value keys = Value::list();
        for (int step = 0; step <= 8; ++step)
            keys.push(Value::list({ span * step / 8,
                Value::list(
                    { 0, 0, middle + reach * std::sin((step / 8.0 + begin) * 2 * std::numbers::pi) }) }));
        return keys;
    }

    static Value bob(double span, double height, int times = 1)
    {
        // Goes to the height and back the given number of times, in 2 * times + 1 keys that begin
        // and end at 0. A span of 0.6, a height of -10 and two times give 0, -10, 0, -10, 0, each
        // 0.15 apart; negative is up.
        const Value keys = Value::list();
        for (int step = 0; step <= 2 * times; ++step)
            keys.push(Value::list(
                { span * step / (2 * times), Value::list({ 0, step % 2 ? height : 0 }), "easeInOut" }));
        return keys;
    }

    static Value act(const char* id, double span, int turns, const Value& move, const Value& show = {})
    {
        return Value::record({ { "id", id }, { "span", span }, { "turns", turns }, { "fade", 0.15 },
            { "move", move }, { "show", show } });
    }

    static Value acts()
    {
        // The eye has one face, number 0; from 1.4 to 1.5 it is given -1, which is no face.
        const Value blink
            = Value::list({ Value::list({ 0, 0 }), Value::list({ 1.4, -1 }), Value::list({ 1.5, 0 }) });
        const Value stand = act("stand", 1.6, 0,
            Value::record(
                { { "hips", bob(1.6, 3) }, { "body", sway(1.6, 0.02) }, { "head", sway(1.6, 0.04, 0.2) },
                    { "armF", sway(1.6, 0.06, 0.1) }, { "armB", sway(1.6, 0.06, 0.6) } }),
            Value::record({ { "eye", blink } }));
        // The legs swing half a cycle apart, and each arm goes with the leg of the other side. The
        // shins turn by 0.5 around 0.6, between 0.1 and 1.1, so the knees bend one way only. The
        // hips rise twice in a cycle, at 0.15 and 0.45, when the legs are farthest apart.
        const Value run = act("run", 0.6, 0,
            Value::record({ { "hips", bob(0.6, -10, 2) }, { "body", sway(0.6, 0.05, 0, 0.18) },
                { "head", sway(0.6, 0.04, 0.5, -0.1) }, { "legF", sway(0.6, 0.8) },
                { "legB", sway(0.6, 0.8, 0.5) }, { "shinF", sway(0.6, 0.5, 0.75, 0.6) },
                { "shinB", sway(0.6, 0.5, 0.25, 0.6) }, { "armF", sway(0.6, 0.8, 0.5) },
                { "armB", sway(0.6, 0.8) }, { "shadow", bob(0.6, 0) } }));
        const auto turned = [](double time, double turn, const char* easing) {
            return Value::list({ time, Value::list({ 0, 0, turn }), easing });
        };
        // The arm is at 2.4 by 0.25, sweeps through 4.0 in the next 0.15 and is home at 0.7, the
        // end of the span, while the body turns against it. Both begin and end at 0, the rest
        // pose.
        const Value strike = act("a00", 0.7, 1,
            Value::record({ { "armF",
                                Value::list({ turned(0, 0, "easeOut"), turned(0.25, 2.4, "easeIn"),
                                    turned(0.4, -1.6, "easeInOut"), turned(0.7, 0, "linear") }) },
                { "body",
                    Value::list({ turned(0, 0, "easeOut"), turned(0.25, -0.2, "easeIn"),
                        turned(0.4, 0.35, "easeInOut"), turned(0.7, 0, "linear") }) } }),
            Value::record({ { "blade",
                Value::list({ Value::list({ 0, 0 }), Value::list({ 0.35, 0, 1, 1.8, 1.6, 1.2 }),
                    Value::list({ 0.7, 0 }) }) } }));
        return Value::list({ stand, run, strike });
    }
};
