/*
 * Shows five particle emitters described in XML, with one soft spark drawn in code as the picture
 * for them. Each emitter is started, run ahead, handed to the global scheduler and added to the
 * page. After that the scheduler moves it, without a frame handler on this page.
 */
#include "gallery/Gallery.h"

#include "platform/display/Canvas.h"
#include "platform/display/Quad.h"
#include "platform/display/Tween.h"
#include "platform/particle/Particles.h"

namespace {

Ref<Texture> spark()
{
    const auto canvas = make<Canvas>(64, 64);
    // The circles shrink from radius 31 to 1 while their alpha grows from 0.03 to 0.21. They lie
    // on top of each other, so the spark is brightest in the middle and fades softly to the edge.
    for (int ring = 0; ring < 16; ++ring)
        canvas->fillCircle({ 32, 32 }, 31 - ring * 2, { 0xFFFFFF, 0.03 + ring * 0.012 });
    return canvas->texture();
}

Ref<Particles> add(Container& root, Point place, std::string_view description)
{
    // A description that can't be read becomes an empty node, so a typing error in the XML doesn't
    // stop the page here.
    const auto particles = make<Particles>(readXml(description).value_or(XmlNode()), spark());
    particles->setPosition(place.x, place.y);
    particles->start();
    particles->advance(3); // Under way from the first picture on.
    Scheduler::global().add(particles->animation());
    root.addChild(particles);
    return particles;
}

const GalleryPage page(
    "particles",
    [](Container& root) {
        root.addChild(make<Quad>(640, 960, 0x1B1830));
        // Fire, a ring, snow, a fountain with a blend of its own, and a trail.
        add(root, { 160, 330 },
            "<emitter maxp='200' life='1' lifev='0.4' exv='30' s1='60' s1v='15' s2='10' ea='-1.57' eav='0.2' "
            "s='140'"
            " sv='50' co1='1,0.45,0.1,0.6' co2='0.8,0.1,0,0' bfs='1' bfd='1'/>");
        add(root, { 470, 230 },
            "<emitter et='1' maxp='150' life='1.5' lifev='0.3' s1='26' s2='6' eav='3.14' maxr='140' maxrv='8'"
            " minr='20' rps='2' co1='0.3,0.7,1,0.9' co2='0.7,0.3,1,0' bfs='1' bfd='1'/>");
        add(root, { 320, 470 },
            "<emitter maxp='120' life='4' exv='320' s1='10' s1v='5' s2='8' ea='1.57' eav='0.3' s='60' sv='20'"
            " co1='1,1,1,0.9' co2='1,1,1,0'/>");
        const auto fountain = add(root, { 160, 880 },
            "<emitter maxp='180' life='1.6' lifev='0.2' s1='14' s2='26' asp1='2.5' asp2='1' ea='-1.57' "
            "eav='0.25'"
            " s='420' sv='40' gy='520' co1='0.5,0.8,1,0.8' co2='0.2,0.4,1,0'/>");
        fountain->setBlend("screen");
        const auto trail = add(root, { 330, 780 },
            "<emitter maxp='160' life='0.8' s1='34' s2='2' eav='3.14' s='12' co1='1,0.85,0.4,0.8' "
            "co2='1,0.3,0.1,0'"
            " bfd='1'/>");
        // The tween moves the emitter's place and not the node. Moving the node would carry along
        // the sparks already in the air, and there would be no trail.
        Tween::to(*trail, 1.2, { { "emitterX", 260 }, { "emitterY", -120 } },
            { .easing = "easeInOut", .repeatCount = 0, .reverses = true });
    },
    0.9);

}
