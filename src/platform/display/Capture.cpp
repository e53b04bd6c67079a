/*
 * Turns stages, nodes and whole windows into draw lists, and hands those to the current renderer
 * to get a bitmap or a texture. Each capture builds its own list, places the content with the
 * Painter's base matrix, calls finish() and then asks the renderer to draw it. Without a renderer
 * the bitmap captures return null, while renderTexture still returns a plain texture of the
 * requested size.
 */
#include "platform/display/DrawList.h"
#include "platform/display/RateReadout.h"
#include "platform/display/Renderer.h"
#include "platform/display/Stage.h"

namespace {

int roundedUp(double length) { return static_cast<int>(std::ceil(std::clamp(length, 0.0, 65536.0) - 1e-6)); }

}

// Needs a current renderer when the stage shows its rate.
void listWindow(DrawList& list, Stage* stage, Node* layer)
{
    if (stage) {
        const Rect& viewport = stage->viewport();
        const Rect whole { 0, 0, stage->stageWidth(), stage->stageHeight() };
        // Stretches stage units over the viewport: a stage 400 wide in a viewport 800 wide is
        // scaled by 2, then moved to viewport.x.
        Painter painter(list,
            { viewport.width / whole.width, 0, 0, viewport.height / whole.height, viewport.x, viewport.y });
        if (painter.clip(whole)) {
            painter.rect(whole, Tint::rgb(stage->color()));
            painter.drawNode(*stage);
            static RateReadout rate;
            if (stage->showsRate())
                rate.draw(painter, Renderer::current()->counts().drawCalls);
        }
    }
    // Listed after the stage, so it lies on top, and in window pixels, since neither the
    // viewport's scale nor its clip applies.
    if (layer)
        Painter(list).drawNode(*layer);
    list.finish();
}

Ref<Bitmap> captureStage(Stage& stage, double factor)
{
    Renderer* const renderer = Renderer::current();
    if (!renderer)
        return nullptr;
    DrawList list;
    // The empty matrix takes the place of the stage's own, so only the factor scales the picture.
    Painter(list, { factor, 0, 0, factor, 0, 0 }).drawNodeAt(stage, {});
    list.finish();
    return renderer->drawToBitmap(
        list, roundedUp(stage.stageWidth() * factor), roundedUp(stage.stageHeight() * factor), stage.color());
}

Ref<Bitmap> captureWindow(Stage* stage, Node* layer, int width, int height, uint32_t background)
{
    Renderer* const renderer = Renderer::current();
    if (!renderer)
        return nullptr;
    DrawList list;
    listWindow(list, stage, layer);
    return renderer->drawToBitmap(list, width, height, background);
}

Ref<Bitmap> captureNode(Node& node, double factor)
{
    // A turned container without a parent may get some room around what it holds.
    const Rect bounds
        = node.parent() ? node.bounds(node.parent()) : node.matrix().applyToBounds(node.measure());
    Renderer* const renderer = bounds.isEmpty() ? nullptr : Renderer::current();
    if (!renderer)
        return nullptr;
    DrawList list;
    // Moves the top left of the bounds to pixel 0, 0: with bounds.x 10 and factor 2 the shift is
    // -20, and 10 * 2 - 20 is 0.
    Painter(list, { factor, 0, 0, factor, -bounds.x * factor, -bounds.y * factor })
        .drawNodeAt(node, node.matrix());
    list.finish();
    return renderer->drawToBitmap(list, roundedUp(bounds.width * factor), roundedUp(bounds.height * factor));
}

Ref<Texture> renderTexture(Node& node, Point offset)
{
    // Only the size is used. What lies left of or above the node's origin is cut off unless the
    // offset moves it in.
    const Rect size = node.measure();
    return renderTexture(node, size.width, size.height, offset);
}

Ref<Texture> renderTexture(Node& node, double width, double height, Point offset)
{
    Renderer* const renderer = Renderer::current();
    const int pixelWidth = std::max(roundedUp(width), 1), pixelHeight = std::max(roundedUp(height), 1);
    const auto page = make<TexturePage>(pixelWidth, pixelHeight);
    DrawList list;
    Painter(list).drawNodeAt(node, { 1, 0, 0, 1, offset.x, offset.y });
    list.finish();
    if (!renderer || !renderer->drawToPage(list, *page))
        return Texture::fromColor(0, pixelWidth, pixelHeight, 0);
    const Rect whole { 0, 0, static_cast<double>(pixelWidth), static_cast<double>(pixelHeight) };
    return make<Texture>(page, whole, whole);
}
