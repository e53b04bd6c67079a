/*
 * Shows packed figures in two rows of three, each with a caption that names its action. The
 * builder reads a figure's files when its name first comes up, registers them with the factory,
 * then builds the figure and hands it to a shared clock. The root's frame event moves that clock.
 */
#include "gallery/Gallery.h"

#include "platform/display/ImageFile.h"
#include "platform/display/Quad.h"
#include "platform/file/Files.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonClock.h"
#include "platform/skeleton/SkeletonFactory.h"
#include "platform/text/TextField.h"

namespace {

// False when the figure isn't packed.
bool addPacked(SkeletonFactory& factory, const String& name)
{
    const String folder = "app:/assets/bone/" + name + "/";
    const auto file = Files::read(folder + "texture.png"), cuts = Files::read(folder + "texture.amf3"),
               skeletons = Files::read(folder + "skeleton.amf3");
    // Nothing has been registered at this point, so a failed call leaves the factory as it was.
    if (!file || !cuts || !skeletons)
        return false;
    // The pixels are moved into the bitmap below, so the decoded image must not be used for them
    // afterwards.
    DecodedImage image = decodeImage(*file);
    const auto texture
        = Texture::fromBitmap(make<Bitmap>(image.width, image.height, std::move(image.premultipliedPixels)));
    factory.addData(name, SkeletonData::read(*skeletons));
    factory.addAtlas(name, SkeletonAtlas::read(*cuts, *texture));
    return true;
}

// The game's own figures, at the actions named below each. Those of the second row borrow the first one's.
const GalleryPage page(
    "heroes",
    [](Container& root) {
        root.addChild(make<Quad>(640, 960, 0xCDB98C));
        const auto clock = make<SkeletonClock>();
        SkeletonFactory factory;
        const char* const rows[][3] { { "A001", "A001", "A001" }, { "A006", "A011", "A016" } };
        for (int row = 0; row < 2; ++row) {
            for (int column = 0; column < 3; ++column) {
                const char* const name = rows[row][column];
                // A001 comes up three times in the first row but is read once, because the factory
                // then has its data. That row must come first, as the figures of the second are
                // built with A001 as their second name.
                if (!factory.hasData(name) && !addPacked(factory, name)) {
                    // Leaving here also skips the frame handler at the end, so figures placed
                    // earlier get no time from the clock.
                    root.addChild(
                        make<TextField>(640, 60, "Build the target \"content\" to see the figures."));
                    return;
                }
                const char* const action = std::array { "stand", "run", "cheer0" }[column];
                const auto figure = factory.build(name, "A001");
                figure->setPosition(110 + column * 210, 400 + row * 450);
                figure->setScale(1.6);
                figure->start(action);
                figure->on(Skeleton::kComplete,
                    [&figure = *figure](Event& event) { figure.start(event.data.toText()); });
                clock->add(*figure);
                root.addChild(figure);
                const auto caption = make<TextField>(200, 30, action, kAppFont, 20);
                // The box is 200 wide and starts 100 to the left of the figure's origin, so
                // centred text stands right below it. In column 1 the box runs from 220 to 420 and
                // the figure stands at 320.
                caption->setHAlign(HAlign::Center);
                caption->setPosition(10 + column * 210, 415 + row * 450);
                root.addChild(caption);
            }
        }
        root.on("frame", [clock](Event&) { clock->advanceByRealTime(); });
    },
    0.5);

}
