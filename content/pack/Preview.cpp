/*
 * Draws the finished skeletons and textures of the app folder into labelled PNG pages. Both entry
 * points set up a TestApp before they load anything, then read packages into a SkeletonFactory,
 * pose their puppets and hand these to Pages, which places them in lines. A page reaches the disk
 * when it is closed, either because the next item doesn't fit or by the last call of the entry
 * point. Files that are missing or can't be read end the run with a SourceFault.
 */
#include "pack/Preview.h"

#include "platform/app/TestApp.h"
#include "platform/display/Image.h"
#include "platform/display/ImageFile.h"
#include "platform/display/Quad.h"
#include "platform/display/Renderer.h"
#include "platform/file/Assets.h"
#include "platform/file/WholeFile.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/skeleton/SkeletonClock.h"
#include "platform/skeleton/SkeletonFactory.h"
#include "platform/text/TextField.h"

#include <algorithm>

namespace fs = std::filesystem;

namespace {

// The largest extent of a picture; close() cuts a page that is less full down to its content.
constexpr double kPageWidth = 1800, kPageHeight = 1800;
constexpr double kMargin = 12, kLabelSize = 14, kLabelHeight = 20;
constexpr uint32_t kGround = 0x9C9384, kGroundDark = 0x8F8677, kInk = 0x1A1410;

// The first shows the start of a motion and the last its end, so ten pictures lie nine equal steps
// apart.
constexpr int kFrames = 10;

// Lays items out in lines, and opens a new picture where one is full.
class Pages {
public:
    explicit Pages(fs::path file)
        : m_file(std::move(file))
    {
        // add() needs a page from the first call on.
        open();
    }

    // The node shows its bounds; those may lie anywhere around its own origin.
    void add(Node& node, const String& label)
    {
        // Measured in the node's own space, so its scale and position have no part in it.
        const Rect bounds = node.bounds(&node);
        // Shrinks but doesn't enlarge: 1200 x 300 gives min(1, 0.5, 2), so it is shown as 600 x
        // 150. The inner limits of 1 keep an empty node from dividing by zero.
        const double factor
            = std::min({ 1.0, 600 / std::max(bounds.width, 1.0), 600 / std::max(bounds.height, 1.0) });
        // Leaves room for the label: 30 characters take at least 240, even below a picture that is
        // 50 wide.
        const double width = std::max(bounds.width * factor, 8.0 * static_cast<double>(label.size()));
        const double height = std::max(bounds.height * factor, 4.0);
        // Has to come before the check of the height, because a new line moves m_y.
        if (m_x + width > kPageWidth)
            endLine();
        // This can also happen within a line, when an item is taller than those before it. close()
        // then ends the line that was begun.
        if (m_y + height + kLabelHeight > kPageHeight && m_y > kMargin) {
            close();
            open();
        }
        const auto ground = make<Quad>(width, height, kGroundDark);
        ground->setPosition(m_x, m_y);
        m_page->addChild(ground);
        node.setScale(factor);
        // Takes the scaled corner off, so that the visible part starts at m_x, m_y. With bounds.x
        // at -40 and a factor of 0.5 the node's origin lands 20 to the right of m_x.
        node.setPosition(m_x - bounds.x * factor, m_y - bounds.y * factor);
        // Callers pass nodes that just a temporary Ref holds, so the page has to hold them until
        // it is captured.
        m_page->addChild(Ref<Node>(&node));
        const auto text = make<TextField>(width + 20, kLabelHeight, label, kAppFont, kLabelSize, kInk);
        text->setPosition(m_x, m_y + height);
        m_page->addChild(text);
        m_x += width + kMargin;
        m_lineHeight = std::max(m_lineHeight, height + kLabelHeight + kMargin);
        m_widest = std::max(m_widest, m_x);
    }

    void endLine()
    {
        // On an empty line the height is 0, so a second call in a row adds no gap.
        m_x = kMargin;
        m_y += m_lineHeight;
        m_lineHeight = 0;
    }

    void close()
    {
        // Brings the last line into m_y, which is the page's height from here on.
        endLine();
        const auto page = make<Container>();
        page->addChild(make<Quad>(m_widest, m_y, kGround));
        page->addChild(m_page);
        // A label is 20 wider than its item but the margin is 12, so the last label of a line can
        // reach 8 past the ground. The mask cuts that off.
        page->setMask(make<Quad>(m_widest, m_y));
        const Ref<Bitmap> picture = captureNode(*page);
        if (!picture)
            throw SourceFault("this machine has no OpenGL to draw with");
        fs::path file = m_file;
        if (++m_count > 1)
            file.replace_filename(m_file.stem().string() + "-" + std::to_string(m_count) + ".png");
        if (!writeWholeFile(file, encodePng(*picture)))
            throw SourceFault(file.string() + " cannot be written");
        std::printf("%s\n", file.c_str());
    }

private:
    void open()
    {
        m_page = make<Container>();
        m_x = m_y = kMargin;
        m_lineHeight = m_widest = 0;
    }

    fs::path m_file;
    int m_count = 0;
    // Items without their ground, whose size isn't known before close().
    Ref<Container> m_page;
    // Where the next item goes, the tallest item of this line with label and margin, and the right
    // end of the widest line.
    double m_x = 0, m_y = 0, m_lineHeight = 0, m_widest = 0;
};

// An empty list wants everything, and so does an empty word in it, since any name starts with
// that.
bool isWanted(const std::vector<String>& names, std::string_view kind, std::string_view name)
{
    return names.empty() || std::any_of(names.begin(), names.end(), [&](const String& wanted) {
        return wanted == kind || name.starts_with(wanted);
    });
}

std::vector<String> packagesIn(const PackFolders& folders)
{
    std::vector<String> names;
    // With an error code a missing folder gives an empty list instead of an exception.
    std::error_code error;
    for (const auto& entry : fs::directory_iterator(folders.app / "assets/bone", error))
        names.push_back(entry.path().filename().string());
    // A directory is listed in no certain order; sorting keeps the pages alike from run to run.
    std::sort(names.begin(), names.end());
    return names;
}

// Under the package's name for data and atlas.
Ref<SkeletonData> loadPackage(const PackFolders& folders, const String& name, SkeletonFactory& factory)
{
    const fs::path folder = folders.app / "assets/bone" / name;
    const auto skeleton = readWholeFile(folder / "skeleton.amf3"),
               cuts = readWholeFile(folder / "texture.amf3"), image = readWholeFile(folder / "texture.png");
    if (!skeleton || !cuts || !image)
        throw SourceFault("there is no package " + name);
    DecodedImage decoded = decodeImage(*image);
    const Ref<SkeletonData> data = SkeletonData::read(*skeleton);
    const auto atlas = SkeletonAtlas::read(*cuts,
        *Texture::fromBitmap(
            make<Bitmap>(decoded.width, decoded.height, std::move(decoded.premultipliedPixels))));
    if (!data || !atlas)
        throw SourceFault("the package " + name + " cannot be read");
    // poseAt() asks the factory for both by this name.
    factory.addData(name, data);
    factory.addAtlas(name, atlas);
    return data;
}

void loadTextures(const PackFolders& folders, TestApp& app, AssetManager& assets)
{
    std::error_code error;
    // The sheet's xml names its own picture, so the png files aren't queued.
    for (const auto& entry : fs::directory_iterator(folders.app / "assets/texture", error))
        if (entry.path().extension() == ".xml")
            assets.enqueue("app:/assets/texture/" + entry.path().filename().string());
    assets.loadQueue([](double) {});
    (void)app.runUntil([&] { return !assets.isLoading(); }, 300);
}

// At a share of its way from start to end.
Ref<Skeleton> poseAt(SkeletonFactory& factory, const String& package, const Puppet& puppet,
    const Puppet::Act& act, double share)
{
    const auto figure = factory.build(puppet.id, package, package);
    // Played once, so that a share of 1 means the end and not a new start.
    figure->start(act.id, SkeletonRun::Once);
    const auto clock = make<SkeletonClock>();
    clock->add(*figure);
    clock->advance(act.span * share);
    // The clock ends with this function; the figure leaves it and stays in its pose.
    figure->leaveClock();
    return figure;
}

}

void drawSheet(const PackFolders& folders, const std::vector<String>& names, const fs::path& file)
{
    TestApp app({ .application = fs::absolute(folders.app) });
    Pages pages(file);
    SkeletonFactory factory;
    for (const String& package : packagesIn(folders)) {
        // A digit in second place marks a figure: "A001" is one, "smoke" is an effect. The cast is
        // there because isdigit() must not get a negative value.
        const bool isFigure = package.size() > 2 && std::isdigit(static_cast<unsigned char>(package[1]));
        if (!isWanted(names, isFigure ? "figures" : "effects", package))
            continue;
        for (const Puppet& puppet : loadPackage(folders, package, factory)->puppets())
            if (!puppet.acts.empty()) // Effects show most in their middle.
                pages.add(*poseAt(factory, package, puppet, puppet.acts[0], isFigure ? 0 : 0.4), puppet.id);
    }
    // Textures start on a line of their own.
    pages.endLine();
    const auto assets = make<AssetManager>();
    loadTextures(folders, app, *assets);
    for (const String& name : assets->textureNames())
        if (isWanted(names, "textures", name))
            pages.add(*make<Image>(assets->texture(name)), name);
    pages.close();
}

void drawFrames(const PackFolders& folders, const String& package, const String& motion, const fs::path& file)
{
    TestApp app({ .application = fs::absolute(folders.app) });
    Pages pages(file);
    SkeletonFactory factory;
    const Ref<SkeletonData> data = loadPackage(folders, package, factory);
    for (const Puppet& puppet : data->puppets()) {
        for (const Puppet::Act& act : puppet.acts) {
            // An act's name picks that motion, a puppet's name all motions of that puppet.
            if (!motion.empty() && motion != act.id && motion != puppet.id)
                continue;
            for (int frame = 0; frame < kFrames; ++frame) {
                // Nine steps for ten frames: with a span of 0.9, frame 1 is labelled 0.10 and
                // frame 9 shows 0.90. The 1.0 also keeps this from being a division of whole
                // numbers.
                const double share = frame / (kFrames - 1.0);
                const String label = frame ? fixedText(act.span * share, 2) : puppet.id + " " + act.id;
                pages.add(*poseAt(factory, package, puppet, act, share), label);
            }
            pages.endLine();
        }
    }
    pages.close();
}
