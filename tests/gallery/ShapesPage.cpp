/*
 * Paints six stripes of sky and a grid of twelve tilted lanterns from plain quads. Each lantern is
 * a container, so its glow and body turn together.
 */
#include "gallery/Gallery.h"

#include "platform/display/Quad.h"

namespace {

// A dusk sky of stripes with lanterns in front: colours, alpha, rotation, pivots and added light.
const GalleryPage page("shapes", [](Container& root) {
    constexpr uint32_t kSky[] { 0x1B1830, 0x2B2145, 0x4A2B55, 0x7A3B52, 0xB5583F, 0xE08A3C };
    for (int stripe = 0; stripe < 6; ++stripe) {
        const auto quad = make<Quad>(640, 160, kSky[stripe]);
        quad->setY(stripe * 160);
        root.addChild(quad);
    }
    for (int index = 0; index < 12; ++index) {
        const auto lantern = make<Container>();
        // Four columns and three rows: index 5 stands at 236, 460.
        lantern->setPosition(70 + index % 4 * 166, 180 + index / 4 * 280);
        // The tilt runs evenly from -0.33 to 0.33 radians.
        lantern->setRotation((index - 5.5) * 0.06);
        // The quads overlap and add their light, so the glow grows towards the middle, where four
        // of them meet.
        for (int ring = 4; ring > 0; --ring) {
            const auto glow = make<Quad>(30 + ring * 26, 40 + ring * 26, 0xFFB040, 0.12);
            glow->setPivot(glow->unscaledWidth() / 2, glow->unscaledHeight() / 2);
            glow->setBlend("add");
            lantern->addChild(glow);
        }
        const auto body = make<Quad>(44, 60, index % 3 ? 0xC8321E : 0xF0C060);
        body->setPivot(22, 30);
        lantern->addChild(body);
        root.addChild(lantern);
    }
});

}
