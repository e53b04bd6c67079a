/*
 * Builds display objects from texture names, sizes and colours, and takes them down again.
 * Pictures get their texture from getTexture, which falls back to a plain red one, and most of
 * them pass through placed(), which positions a node and turns its touch off. Shapes are drawn on
 * a Canvas first and then shown as images. For release, clearDisplayObject and clearChildren call
 * each other down the tree, each holding a reference to the node it works on while that node
 * leaves its parent. The scheduler that drives clips depends on whether a fight panel exists at
 * the time of the call.
 */
#include "game/utils/Tools.h"

#include "game/base/ItemBase.h"
#include "game/base/Shorthand.h"
#include "game/data/WarriorData.h"
#include "game/utils/BuiltInTextures.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_CheckBox.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Canvas.h"
#include "platform/display/FrameClip.h"
#include "platform/display/Quad.h"
#include "platform/display/Renderer.h"
#include "platform/display/Scheduler.h"
#include "platform/display/Slices.h"
#include "platform/display/Stage.h"
#include "platform/file/Assets.h"
#include "platform/file/Library.h"
#include "platform/ui/ScrollContainer.h"

namespace {

constexpr uint32_t kMissing = 0xFF0000;
constexpr double kMissingWidth = 80, kMissingHeight = 30;
constexpr std::string_view kFirstFrame = "0000";
constexpr std::string_view kNeverAdded = "del"; // The name of what is on its way out.
constexpr double kDrawnDensity = 2; // Pixels of a unit, so that drawn shapes stay sharp in large windows.
const char* const kTag = "ui_bg_tag0_0000";
constexpr double kTagScale = 0.7;

// Null while there is no game model, so each user of it needs an answer for that case: getTexture
// goes on to the built-in textures, getTextures gives an empty list and getXml gives null.
AssetManager* assets()
{
    const auto game = findModel<ModelGame>();
    return game ? game->assetManager.get() : nullptr;
}

// Turns touch off as well as setting the position, so a caller that wants a picture to react has
// to turn touch on again afterwards.
template <class T> Ref<T> placed(Ref<T> node, double x, double y)
{
    node->setPosition(x, y);
    node->setTouchable(false);
    return node;
}

// The draw callback works in canvas pixels, not in units, and has to multiply its sizes by
// kDrawnDensity. A circle of radius 10 is an image of 20 by 20 units over a canvas of 40 by 40
// pixels.
template <class Draw> Ref<Image> drawnImage(double width, double height, const Draw& draw)
{
    const auto canvas = make<Canvas>(width * kDrawnDensity, height * kDrawnDensity);
    draw(*canvas);
    const Ref<Texture> pixels = canvas->texture();
    const Rect all { 0, 0, static_cast<double>(canvas->width()), static_cast<double>(canvas->height()) };
    return placed(make<Image>(Texture::part(*pixels, all, { 0, 0, width, height }, kDrawnDensity)), 0, 0);
}

// Halves go towards positive infinity, so 2.5 gives 3 and -2.5 gives -2, where std::round would
// give -3.
double roundUpHalves(double number) { return std::floor(number + 0.5); }

}

// Looks in the asset manager first, then among the built-in textures, and in the end makes a red
// 80 by 30 placeholder, so that a missing picture shows up on screen.
Ref<Texture> Tools::getTexture(const String& source)
{
    if (AssetManager* const store = assets()) {
        gameModel().checkBitmapIndex(source);
        // The exact name wins over the name with "0000" added, so the bare name of a frame
        // sequence yields its first frame.
        for (const String& name : { source, source + String(kFirstFrame) })
            if (store->hasTexture(name))
                return store->texture(name);
    }
    if (const Ref<Texture> texture = builtInTexture(source))
        return texture;
    // An empty name still gets the placeholder but is not reported as missing.
    if (!source.empty())
        AssetManager::noteMissing("texture", source);
    const Ref<Texture> missing = Texture::fromColor(kMissing, kMissingWidth, kMissingHeight);
    // The placeholder carries the requested name, so the texture itself tells which picture was
    // asked for.
    missing->name = source;
    return missing;
}

std::vector<Ref<Texture>> Tools::getTextures(const String& souce)
{
    const AssetManager* const store = assets();
    return store ? store->textures(souce) : std::vector<Ref<Texture>>();
}

const XmlNode* Tools::getXml(const String& source)
{
    const AssetManager* const store = assets();
    return store ? store->xml(source) : nullptr;
}

// Pictures

Ref<Image> Tools::getImage(const String& source, double _x, double _y, bool isCenter, const Value& attrs)
{
    const auto image = placed(make<Image>(getTexture(source)), _x, _y);
    // With the pivot in the middle, _x and _y mean the centre of the picture instead of its top
    // left corner.
    if (isCenter)
        setPivotCenter(*image);
    // Without "sm" the image keeps the smoothing it was made with; 0 is none, 1 is bilinear and
    // other values mean trilinear.
    if (const Value smoothing = attrs["sm"]; !smoothing.isNone())
        image->setSmoothing(smoothing == 0 ? Smoothing::None
                : smoothing == 1           ? Smoothing::Bilinear
                                           : Smoothing::Trilinear);
    tint(*image, attrs);
    return image;
}

// Reads "c" for the whole picture, then "vc0" to "vc3" for the colours and "va0" to "va3" for the
// alphas of single corners. Absent keys change nothing. The corners come after the whole, so their
// values are the last ones set.
void Tools::tint(Image& picture, const Value& attrs)
{
    if (const Value color = attrs["c"]; !color.isNone())
        picture.setColor(static_cast<uint32_t>(color.toInt()));
    for (int corner = 0; corner < 4; ++corner) {
        const String number = std::to_string(corner);
        if (const Value color = attrs["vc" + number]; !color.isNone())
            picture.setCornerColor(corner, static_cast<uint32_t>(color.toInt()));
        if (const Value alpha = attrs["va" + number]; !alpha.isNone())
            picture.setCornerAlpha(corner, alpha.toNumber(1));
    }
}

// Sizes below 1 are shares of the texture width, larger ones are lengths in the texture's own
// units. The direction only picks the axis; anything but "vertical" is horizontal.
Ref<ThreeSlice> Tools::getThreeSliceImage(const String& source, double firstRegionSize,
    double secondRegionSize, double _x, double _y, const String& direction)
{
    const Ref<Texture> texture = getTexture(source);
    const double whole = texture->width(); // Vertical ones too.
    const double first = firstRegionSize < 1 ? roundUpHalves(whole * firstRegionSize) : firstRegionSize;
    // A share for the second region marks where the middle part ends, not how long it is, so the
    // first part is taken off. For a width of 100 with shares 0.3 and 0.7, the first part is 30
    // and the middle is 70 - 30 = 40. A 0 means two equal ends with the rest between them, here
    // 100 - 2 * 30 = 40.
    const double second = secondRegionSize == 0 ? whole - 2 * first
        : secondRegionSize < 1                  ? roundUpHalves(whole * secondRegionSize - first)
                                                : secondRegionSize;
    const auto axis = direction == "vertical" ? SliceAxis::Vertical : SliceAxis::Horizontal;
    // The middle comes out negative when the ends take more than the whole, as with a width of
    // 100, a first part of 60 and a second of 0; it is then held at 0.
    return placed(
        make<ThreeSlice>(make<ThreeSliceTextures>(texture, first, std::max(second, 0.0), axis)), _x, _y);
}

Ref<NineSlice> Tools::getNineSliceImage(const String& source, const Rect& rect, double _x, double _y)
{
    return placed(make<NineSlice>(make<NineSliceTextures>(getTexture(source), rect)), _x, _y);
}

// Sizes below 1 are raised to 1, so a bar scaled down to nothing still gets a valid quad.
Ref<Quad> Tools::getQuad(int w, int h, uint32_t color, double x, double y, double alpha, bool isCenter)
{
    const auto quad = placed(make<Quad>(std::max(w, 1), std::max(h, 1), color, alpha), x, y);
    if (isCenter)
        setPivotCenter(*quad);
    return quad;
}

// The image's origin is the top left corner of the box around the circle, so the centre lies at
// (rad, rad) until the caller moves the pivot.
Ref<Image> Tools::getCircle(double rad, uint32_t color)
{
    return drawnImage(2 * rad, 2 * rad, [&](Canvas& canvas) {
        const double radius = rad * kDrawnDensity;
        canvas.fillCircle({ radius, radius }, radius, { color });
    });
}

Ref<Image> Tools::getRoundRect(double w_, double h_, double rad, uint32_t color)
{
    return drawnImage(w_, h_, [&](Canvas& canvas) {
        // The corner radius is half of rad: a rad of 10 rounds the corners by 5 units, which are
        // 10 canvas pixels.
        const double radius = rad / 2 * kDrawnDensity;
        canvas.fillRoundedRect({ 0, 0, w_ * kDrawnDensity, h_ * kDrawnDensity }, radius, radius, { color });
    });
}

// Works at one pixel per unit, unlike the drawn shapes. With w 200, h 100 and rad 10, the erased
// squares start at (0, 0), (0, 90), (190, 0) and (190, 90).
Ref<Image> Tools::getRepeatBitmapTexture(const String& res, double w, double h, double rad)
{
    const auto canvas = make<Canvas>(w, h);
    const double width = canvas->width(), height = canvas->height();
    // An empty name and a bitmap that can't be found end alike, in a plain fill instead of tiles.
    if (const Ref<Bitmap> tile = res.empty() ? nullptr : ResourceLibrary::instance().sharedImage(res))
        canvas->fillTiled({ 0, 0, width, height }, *Texture::fromBitmap(tile));
    else
        canvas->fill({ 0 });
    // The round corners of the frame above it cover these.
    for (const double x : { 0.0, width - rad })
        for (const double y : { 0.0, height - rad })
            canvas->eraseRect({ x, y, rad, rad });
    return placed(make<Image>(canvas->texture()), 0, 0);
}

// Returns null when no frames are found, so callers have to check before using the clip. A frame
// rate below 1 is raised to 1.
Ref<FrameClip> Tools::getFrameClip(const String& source, double _x, double _y, int fps, bool removeSelf)
{
    const auto frames = getTextures(source);
    if (frames.empty())
        return nullptr;
    const auto clip = placed(make<FrameClip>(frames, std::max(fps, 1)), _x, _y);
    const Texture& first = *frames.front();
    // The first frame alone sets the pivot, so it stays put while later frames differ in size. A
    // stored offset of (5, 3) and a size of 40 by 20 give (25, 13).
    clip->setPivot(first.storedOffset().x + first.width() / 2, first.storedOffset().y + first.height() / 2);
    if (frames.size() == 1)
        clip->pause();
    // The clip plays through once and is then cleared. The handler takes the clip from the event,
    // because capturing the Ref here would make the clip hold itself.
    if (removeSelf) {
        clip->setLoops(false);
        clip->on(FrameClip::kComplete, [](Event& event) { clearDisplayObject(refCast<Node>(event.target)); });
    }
    getScheduler().add(clip->animation());
    return clip;
}

// Draws the node with all its content into a single still picture, which later changes to the node
// don't reach. The copy belongs to no parent yet.
Ref<Image> Tools::cloneImage(Node& value)
{
    // Content may start left of or above the node's origin. Shifting by the negated bounds brings
    // it inside the new texture.
    const Rect bounds = value.bounds(nullptr);
    const auto image = placed(make<Image>(renderTexture(value, std::ceil(value.width()),
                                  std::ceil(value.height()), { -bounds.x, -bounds.y })),
        value.x(), value.y());
    // The pivot has to move by the same shift, or the copy would sit beside the original: with
    // bounds.x at -10, a pivot of 0 becomes 10. Scale and rotation then turn about the same point.
    image->setPivot(value.pivotX() - bounds.x, value.pivotY() - bounds.y);
    image->setScaleX(value.scaleX());
    image->setScaleY(value.scaleY());
    image->setRotation(value.rotation());
    return image;
}

// Controls

Ref<C_TextField> Tools::getTextField(
    const String& value, double _width, double _height, int size, bool isCenter, uint32_t color)
{
    const auto text = make<C_TextField>(value, _width, _height, size, color, isCenter ? "center" : "left");
    // isCenter changes two things, the alignment inside the field and the pivot, so a position set
    // later means the centre of the field.
    if (isCenter)
        setPivotCenter(*text);
    return text;
}

Ref<C_HtmlText> Tools::getHtmlText(
    const String& text, double w, double h, int size, bool isCenter, uint32_t color, bool isLinkText)
{
    // Centred text is centred in both directions, while other text starts at the top left.
    const auto label = make<C_HtmlText>(
        text, w, h, size, color, isCenter ? "center" : "left", isCenter ? "center" : "top", isLinkText);
    if (isCenter)
        setPivotCenter(*label);
    return label;
}

Ref<C_Button> Tools::getButton(const String& text, const String& source, bool overShow)
{
    return make<C_Button>(text, source, overShow);
}

Ref<C_CheckBox> Tools::getCheckBox(
    const String& text, const String& skin, double x_, double y_, bool isCenter)
{
    const auto box = make<C_CheckBox>(text, skin);
    // Set directly and not through placed(), which would turn off the touch that a check box
    // needs.
    box->setPosition(x_, y_);
    if (isCenter)
        setPivotCenter(*box);
    return box;
}

// Ids that start with D skip the unit table and serve as their own resource name. Others take the
// resource from their config, and an unknown id leaves the config record and the resource empty.
Ref<ItemAvatar> Tools::getWarrior(const String& id, double x_, double y_, int turn, const Value&)
{
    Value config = Value::record();
    String res;
    if (id.starts_with('D')) { // A dragon.
        config.set("res", id);
        res = id;
    } else if (const auto unit = WarriorData::getConfig(id)) {
        config = Value::owning(unit);
        res = unit->res;
    }
    // A turn other than 0 replaces the resource found above with the id followed by the turn,
    // padded to two characters.
    if (turn)
        res = id + fillString(turn, 2);
    const auto figure = make<ItemAvatar>();
    figure->setPosition(x_, y_);
    figure->setData(Value::record({ { "config", config }, { "res", res } }));
    return figure;
}

// Adds or removes the tag called name. The result is the node that was added or removed, and null
// means that nothing changed, so a second add doesn't stack another tag.
Ref<Node> Tools::setTag(Container* parent, bool isRemove, double x_, double y_, const String& name)
{
    if (!parent)
        return nullptr;
    // The reference keeps the tag alive after it leaves the parent. A removed tag is handed back
    // undisposed, and its release is up to the caller.
    const Ref<Node> present(parent->childByName(name));
    if (isRemove) {
        if (present)
            present->removeFromParent();
        return present;
    }
    if (present)
        return nullptr;
    const auto tag = getImage(kTag, x_, y_, true);
    tag->name = name;
    tag->setScale(kTagScale);
    parent->addChild(tag);
    return tag;
}

// Pictures of what is shown

Ref<Bitmap> Tools::takeScreenshot(double scl)
{
    Stage* const stage = Stage::current();
    return stage ? captureStage(*stage, scl) : nullptr;
}

Ref<Bitmap> Tools::copyToBitmap(Node& disp, double scl) { return captureNode(disp, scl); }

// Release

void Tools::clearDisplayObject(Node* value)
{
    if (!value)
        return;
    // The parent may hold the last other reference, and value is still used after it has left the
    // parent.
    const Ref<Node> node(value);
    // Cells take themselves down while their parts still stand, and scroll boxes know theirs.
    const bool isWhole = dynamic_cast<ItemBase*>(value) || dynamic_cast<ScrollContainer*>(value);
    // Ordinary containers are detached first and then emptied child by child, with clearChildren
    // calling back here for each one. Cells and scroll boxes go the other way and dispose of their
    // parts themselves.
    if (Container* const container = isWhole ? nullptr : value->asContainer()) {
        value->removeFromParent();
        clearChildren(container);
    } else {
        value->removeFromParent();
        value->dispose();
    }
    // For ordinary containers the children are already gone at this point, so whatever answers
    // Clear can't count on them.
    value->perform(NodeAction::Clear);
    value->dispose();
}

void Tools::clearChildren(Container* displayObject)
{
    // The items of a scroll box live in its content container, so that one is emptied and the
    // box's own parts stay.
    if (const auto box = dynamic_cast<ScrollContainer*>(displayObject))
        displayObject = &box->content();
    const Ref<Container> container(displayObject);
    // The count is read anew in each round and the first child is taken, because clearing one
    // child may remove others too. A null container ends the loop at once.
    while (container && container->childCount()) {
        // Held before the removal, which might otherwise destroy the child before it is cleared.
        const Ref<Node> child(container->childAt(0));
        container->removeChildAt(0);
        clearDisplayObject(child);
    }
}

void Tools::removeTweens(Node* displayObj)
{
    if (displayObj)
        removeTweensOf(*displayObj);
}

// The index counts from the top: among 5 children, 0 puts the node above all of them, 2 puts it at
// position 3, and anything from 5 up puts it at the bottom. A null node or parent does nothing.
void Tools::addDisplay(Ref<Node> dis, Container* parent, int index)
{
    if (dis && parent && dis->name != kNeverAdded)
        parent->addChildAt(std::move(dis), std::max(0, parent->childCount() - index));
}

// pivotX and pivotY are shares of the size, 0.5 being the middle, and not positions.
void Tools::setPivotCenter(Node& value, double pivotX, double pivotY)
{
    // Labels and panels answer a logical size, which may differ from what is drawn.
    const auto unscaled = [](double size, double scale) { return scale ? std::abs(size / scale) : 0; };
    // Pivots are measured before scaling, so the scale is divided out: a width of 200 at scale 2
    // gives 100 and a middle of 50. The absolute value covers mirrored nodes with a negative
    // scale, and a scale of 0 gives 0 instead of a division by zero.
    value.setPivot(
        unscaled(value.width(), value.scaleX()) * pivotX, unscaled(value.height(), value.scaleY()) * pivotY);
}

void Tools::tryFunction(Node* obj, NodeAction action)
{
    if (obj)
        Node::performBelow(*obj, action);
}

// With isg 0, the answer changes when a fight panel appears or goes away. Code that adds an
// animation now and removes it later can't assume that both calls reach the same scheduler.
Scheduler& Tools::getScheduler(int isg)
{
    return isg == 0 && PanelFight::instance ? PanelFight::scheduler() : Scheduler::global();
}
