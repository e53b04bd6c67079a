/*
 * Fills a page with test figures that move in two front rows and one rear row, in front of a
 * painted ground. One factory builds the figures from two sets of test data, and one clock moves
 * them. The ground's frame event drives that clock, and its handler holds a reference of its own,
 * so the clock outlasts the builder.
 */
#include "gallery/Gallery.h"

#include "../platform/TestFigure.h"
#include "platform/display/Quad.h"
#include "platform/skeleton/SkeletonClock.h"

namespace {

// Figures at a few actions. The stout one has none of its own and moves like the slender one.
const GalleryPage page(
    "figures",
    [](Container& root) {
        const auto ground = make<Quad>(640, 960, 0xCDB98C);
        root.addChild(ground);
        const auto street = make<Quad>(640, 960 - 300, 0xB59E70);
        street->setY(300);
        root.addChild(street);

        SkeletonFactory factory;
        TestFigure::add(factory, "slender");
        const FigureLook stout { .robe = 0x2F6E73, .cloth = 0x5A3A22, .hair = 0xD8D0C0, .bulk = 1.8 };
        TestFigure::add(factory, "stout", stout);

        const auto clock = make<SkeletonClock>();
        int index = 0;
        for (const char* name : { "slender", "stout" }) {
            double x = 110;
            for (const char* action : { "stand", "run", "a00" }) {
                const auto figure = factory.build(name, name, name, "slender");
                // Origins stand at x 110, 320 and 530, with the first row at y 330 and the second
                // at 610.
                figure->setPosition(x, 330 + index * 280);
                figure->setScale(1.2);
                figure->start(action);
                // Starts the finished action again by the name that the event carries, so the
                // figure goes on moving. The handler takes a plain reference because the figure
                // holds the handler, and a counted one would make the figure keep itself alive.
                figure->on(Skeleton::kComplete,
                    [&figure = *figure](Event& event) { figure.start(event.data.toText()); });
                figure->joint("shadow").setOwnScale(1, 0.8);
                clock->add(*figure);
                root.addChild(figure);
                x += 210;
            }
            ++index;
        }

        // Mirrored, darkened, glowing; one holds a picture that is not its own.
        const auto rear = [&](double x, std::string_view blend) {
            const auto figure = factory.build("slender");
            figure->setPosition(x, 900);
            figure->setScaleX(-1);
            figure->setBlend(blend);
            figure->start("run");
            clock->add(*figure);
            root.addChild(figure);
            return figure;
        };
        rear(110, "normal|0.3,0.3,0.3");
        rear(320, "add");
        const auto lantern = make<Quad>(30, 40, 0xFFB040);
        lantern->setPivot(15, 0);
        // The pivot at the middle of the lantern's top edge makes it hang from the joint.
        rear(530, "auto")->joint("blade").setPicture(lantern);

        ground->on("frame", [clock](Event&) { clock->advanceByRealTime(); });
    },
    0.9);

}
