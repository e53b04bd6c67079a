/*
 * Turns a string and its settings into textured quads, and answers for bounds, caret and links
 * from the same layout. Two caches follow each other: layout() rebuilds the glyph positions when
 * text, style, fonts or markup scale have changed and marks the mesh stale, and draw() then
 * rebuilds the mesh at the pixel scale that meshScale() picks. The setters for text and looks only
 * store values and raise flags, so several changes in a row cost one rebuild. offsetY(),
 * buildMesh() and drawLines() read m_layout as it is, so layout() has to run before them. In link
 * mode a tap raises an event when press and release meet the same link.
 */
#include "platform/text/TextField.h"

#include "platform/display/Stage.h"
#include "platform/text/FontFace.h"
#include "platform/text/GlyphAtlas.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr double kMaxGlyphPixels = 256; // Larger ones are stretched.
constexpr double kSlant = 0.2; // Of italic glyphs: to the right for each unit up.
constexpr double kUnderlineTop = 0.15, kUnderlineHeight = 0.06; // Below the baseline, in parts of the size.
// The gradient runs from the top of capitals and Chinese characters to just below the baseline.
constexpr double kGradientTop = -0.84, kGradientBottom = 0.08;
// The first drawing at a new scale counts as zero, so the seventh in a row is the one that gets
// glyphs made for it.
constexpr int kSteadyDraws = 6;
constexpr double kTapSlop = 10; // Units; a finger that moved farther was dragging.

Tint multiplied(uint32_t rgb, const Tint& other)
{
    const Tint tint = Tint::rgb(rgb);
    return { tint.red * other.red, tint.green * other.green, tint.blue * other.blue, other.alpha };
}

Tint mixed(const Tint& first, const Tint& second, double part)
{
    const auto mix = [part = static_cast<float>(std::clamp(part, 0.0, 1.0))](
                         float a, float b) { return a + (b - a) * part; };
    return { mix(first.red, second.red), mix(first.green, second.green), mix(first.blue, second.blue),
        mix(first.alpha, second.alpha) };
}

// Whole quarters of a pixel, so that texts at nearly the same scale share their outlines.
float inQuarters(double pixels)
{
    // A blur of 6 units at scale 1.33 is 7.98 pixels; times 4 that is 31.92, rounded 32, so 8.
    // Scale 1.34 gives 8.04 and ends at the same 8.
    return static_cast<float>(std::round(std::clamp(pixels, 0.0, 64.0) * 4) / 4);
}

}

TextField::TextField(
    double width, double height, std::string_view text, std::string_view font, double size, uint32_t color)
    : m_text(text)
    , m_width(std::max(width, 0.0))
    , m_height(std::max(height, 0.0))
{
    m_style.font = font;
    m_style.size = std::max(size, 1.0);
    m_style.color = color;
    m_touchable = false;
}

// An equal value leaves the layout alone, so setting the same thing again costs nothing. Only the
// layout's flag is raised: layout() marks the mesh stale once it has built.
template <class T> void TextField::change(T& field, const T& value)
{
    if (field == value)
        return;
    field = value;
    m_isLayoutStale = true;
}

void TextField::setText(std::string_view text)
{
    if (m_text == text)
        return;
    m_text = text;
    m_isLayoutStale = true;
}

void TextField::setMarkup(bool isMarkup) { change(m_isMarkup, isMarkup); }

void TextField::setFont(std::string_view alias)
{
    if (m_style.font == alias)
        return;
    m_style.font = alias;
    m_isLayoutStale = true;
}

void TextField::setSize(double size) { change(m_style.size, std::clamp(size, 1.0, 1000.0)); }
void TextField::setColor(uint32_t rgb) { change(m_style.color, rgb); }
void TextField::setBold(bool isBold) { change(m_style.isBold, isBold); }
void TextField::setUnderline(bool isUnderlined) { change(m_style.isUnderlined, isUnderlined); }
void TextField::setLeading(double leading) { change(m_style.leading, leading); }
void TextField::setKerning(double kerning) { change(m_style.kerning, kerning); }
void TextField::setWraps(bool wraps) { change(m_wraps, wraps); }
void TextField::setHAlign(HAlign align) { change(m_style.align, align); }
// The lines themselves do not depend on this, but the mesh has offsetY() in its vertices, and a
// stale layout is what gets it rebuilt.
void TextField::setVAlign(VAlign align) { change(m_vAlign, align); }
void TextField::setBorder(bool hasBorder) { m_hasBorder = hasBorder; }

void TextField::setItalic(bool isItalic)
{
    m_isItalic = isItalic;
    // The slant is added to the corners in addQuad(), so advances and line breaks stay as they are
    // and the layout can be kept.
    looksChanged();
}

void TextField::setBox(double width, double height)
{
    change(m_width, std::max(width, 0.0));
    change(m_height, std::max(height, 0.0));
}

void TextField::setVertexColors(uint32_t top, uint32_t bottom)
{
    m_topColor = top;
    m_bottomColor = bottom;
    looksChanged();
}

void TextField::setGlow(const Glow& glow)
{
    m_glow = glow;
    m_effect = Effect::Glow;
    looksChanged();
}

void TextField::setShadow(const Shadow& shadow)
{
    m_shadow = shadow;
    m_effect = Effect::Shadow;
    looksChanged();
}

void TextField::clearEffect()
{
    m_effect = Effect::None;
    looksChanged();
}

void TextField::dispose()
{
    Node::dispose();
    m_isLinkMode = false; // Its listener has gone.
    m_batches.clear();
    m_isMeshStale = true;
}

// Layout

const TextLayout& TextField::layout() const
{
    // Markup gives sizes in device pixels, so their size in units changes with the scale. Plain
    // text has none of these and stays at 1, which spares it a new layout when the scale changes.
    const double scale = m_isMarkup ? markupScale() : 1;
    if (m_isLayoutStale || m_layoutFonts != Fonts::generation() || m_layoutScale != scale) {
        m_layout.build(m_text, m_style,
            { .boxWidth = m_width, .wraps = m_wraps, .isMarkup = m_isMarkup, .contentScale = scale });
        m_isLayoutStale = false;
        m_isMeshStale = true;
        m_layoutFonts = Fonts::generation();
        m_layoutScale = scale;
    }
    return m_layout;
}

// Callers run layout() first. A text taller than the box sticks out evenly at both ends: a box of
// 40 and a text of 60 give -10.
double TextField::offsetY() const
{
    return m_vAlign == VAlign::Center ? (m_height - m_layout.bounds().height) / 2 : 0;
}

Rect TextField::textBounds() const
{
    Rect bounds = layout().bounds();
    bounds.y += offsetY();
    return bounds;
}

int TextField::lineCount() const { return static_cast<int>(layout().lines().size()); }
String TextField::shownText() const { return layout().text(); }

// The position becomes a byte offset, and the last line beginning at or before it takes the caret,
// so at a wrap it stands at the start of the next line. In "ab\ncd" position 2 is behind b on the
// first line, position 3 before c on the second.
Rect TextField::caretRect(int position) const
{
    const TextLayout& text = layout();
    const size_t offset = cutUnits(text.text(), 0, std::max(position, 0)).size();
    const TextLayout::Line* line = &text.lines().front();
    for (const TextLayout::Line& candidate : text.lines()) {
        // The empty line behind a final break has no glyph to compare with; it takes the caret
        // only at the very end of the text.
        if (candidate.begin < text.glyphs().size() ? text.glyphs()[candidate.begin].offset <= offset
                                                   : offset >= text.text().size())
            line = &candidate;
    }
    double x = line->x;
    for (uint32_t i = line->begin; i < line->end && text.glyphs()[i].offset < offset; ++i)
        x = text.glyphs()[i].x + text.glyphs()[i].advance;
    return { x, offsetY() + line->top, 0, line->height };
}

// Points above the text fall to its first line, points below to its last. Within a line the middle
// of a glyph decides: with x 10 and advance 8, a point at 13 lands before it and one at 15 goes on
// to the next.
int TextField::positionAt(Point point) const
{
    const TextLayout& text = layout();
    const double y = point.y - offsetY();
    const auto below = std::find_if(text.lines().begin(), text.lines().end(),
        [y](const TextLayout::Line& line) { return y < line.top + line.height; });
    const TextLayout::Line& line = below == text.lines().end() ? text.lines().back() : *below;
    size_t offset = line.end < text.glyphs().size() ? text.glyphs()[line.end].offset : text.text().size();
    for (uint32_t i = line.begin; i < line.end; ++i) {
        const TextLayout::Glyph& glyph = text.glyphs()[i];
        // Joined glyphs are stepped over, as they share their character with the one before. A
        // break ends the search, which keeps the position in front of it instead of on the next
        // line.
        if (glyph.isBreak || (!glyph.isJoined && point.x < glyph.x + glyph.advance / 2)) {
            offset = glyph.offset;
            break;
        }
    }
    return textUnits(std::string_view(text.text()).substr(0, offset));
}

// Drawing

// Glyphs are drawn for the pixels they cover. While a text grows or shrinks the ones at hand are stretched;
// once it rests they are drawn anew.
double TextField::meshScale(double drawnScale)
{
    const bool isSteady = std::abs(drawnScale - m_drawnScale) <= 1e-4 * drawnScale;
    m_steadyDraws = isSteady ? std::min(m_steadyDraws + 1, kSteadyDraws) : 0;
    m_drawnScale = drawnScale;
    if (m_steadyDraws == kSteadyDraws)
        return drawnScale;
    // Until the text rests, the last mesh scale stays and is doubled while the text is drawn more
    // than 1.4 times larger: from 1, a drawn scale of 3 leads to 2 and, being above 2.8, to 4. A
    // shrinking text keeps its larger glyphs.
    double scale = m_meshScale > 0 ? m_meshScale : stage() ? stage()->contentScale() : drawnScale;
    while (drawnScale > scale * 1.4)
        scale *= 2;
    return scale;
}

void TextField::draw(Painter& painter)
{
    // Called for its effect: it may mark the mesh stale, which is tested below, and it brings
    // m_layout up to date for the helpers.
    layout();
    Matrix matrix = painter.state().matrix;
    const double drawnScale
        = std::min(std::max(std::hypot(matrix.a, matrix.b), std::hypot(matrix.c, matrix.d)), 64.0);
    if (!(drawnScale > 1e-3))
        return;
    const double scale = meshScale(drawnScale);
    if (m_isMeshStale || std::abs(scale - m_meshScale) > 1e-4 * scale)
        buildMesh(scale);

    painter.save();
    // Glyphs lie on whole pixels of the mesh's own scale, and a shift by a fraction would blur
    // them. So the corner is rounded too, but only when the text is drawn one to one, neither
    // turned nor mirrored.
    const bool isUpright = matrix.b == 0 && matrix.c == 0 && matrix.a > 0 && matrix.d > 0;
    if (isUpright && std::abs(drawnScale - m_meshScale) <= 1e-4 * drawnScale) {
        matrix.tx = std::round(matrix.tx);
        matrix.ty = std::round(matrix.ty);
        painter.setMatrix(matrix);
    }
    // Border and underlines go between the two passes, so that they cover the glow or shadow but
    // lie beneath the glyphs.
    for (const bool isEffect : { true, false }) {
        if (!isEffect)
            drawLines(painter);
        for (const Batch& batch : m_batches) {
            if (batch.isEffect == isEffect)
                painter.quads(*batch.page, batch.vertices);
        }
    }
    painter.restore();
}

void TextField::buildMesh(double scale)
{
    m_isMeshStale = false;
    m_meshScale = scale;
    // Emptied rather than dropped, so that pages still in use keep their buffers. Batches that
    // stay empty are erased at the end, which lets go of their pages.
    for (Batch& batch : m_batches)
        batch.vertices.clear();

    GlyphAtlas& atlas = GlyphAtlas::instance();
    const bool isGlow = m_effect == Effect::Glow;
    // Alpha above 1 cannot show as opacity and goes into the strength: a glow of alpha 2 and
    // strength 5 is built with 10 and tinted with 1, one of alpha 0.5 with 5 and 0.5.
    const double effectAlpha = isGlow ? m_glow.alpha : m_shadow.alpha;
    const GlyphBlur blur {
        .x = inQuarters((isGlow ? m_glow.blurX : m_shadow.blurX) * scale),
        .y = inQuarters((isGlow ? m_glow.blurY : m_shadow.blurY) * scale),
        .strength = static_cast<float>(std::clamp(
            (isGlow ? m_glow.strength : m_shadow.strength) * std::max(effectAlpha, 1.0), 0.0, 255.0)),
        .isHollow = isGlow,
    };
    const Tint effectTint
        = Tint::rgb(isGlow ? m_glow.color : m_shadow.color, std::clamp(effectAlpha, 0.0, 1.0));
    const double angle = m_shadow.angle * M_PI / 180;
    const double distance = isGlow ? 0 : m_shadow.distance * scale;
    const Point shift { std::round(distance * std::cos(angle)), std::round(distance * std::sin(angle)) };
    const Tint top = Tint::rgb(m_topColor), bottom = Tint::rgb(m_bottomColor);

    for (const TextLayout::Line& line : m_layout.lines()) {
        const double baseline = std::round((offsetY() + line.baseline) * scale);
        for (uint32_t i = line.begin; i < line.end; ++i) {
            const TextLayout::Glyph& glyph = m_layout.glyphs()[i];
            if (glyph.isBlank || glyph.isBreak || (!glyph.face && !glyph.bitmap))
                continue;
            const double size = glyph.size * scale;
            Point pen { std::round((glyph.x + glyph.dx) * scale), baseline + std::round(glyph.dy * scale) };
            // Both tints are those at the quad's edges, not at the glyph's.
            const auto add = [&](const Texture& page, const Rect& place, const Rect& region) {
                // At 0.84 of the size above the baseline the part is 0, on the baseline 0.84 /
                // 0.92, about 0.91, and at 0.08 below it 1; mixed() clamps what lies beyond.
                // Measuring from the baseline gives tall and low letters the same gradient.
                const auto tintAt = [&](double y) {
                    const double part
                        = ((y - baseline) / size - kGradientTop) / (kGradientBottom - kGradientTop);
                    return multiplied(glyph.color, mixed(top, bottom, part));
                };
                addQuad(page, false, place, region, tintAt(place.y), tintAt(place.bottom()), baseline, scale);
            };
            const auto addEdge = [&](const GlyphAtlas::Cell& cell, double stretch) {
                if (!cell.page)
                    return;
                const Rect place { pen.x + shift.x + cell.left * stretch,
                    pen.y + shift.y - cell.top * stretch, cell.region.width * stretch,
                    cell.region.height * stretch };
                addQuad(*cell.page, true, place, cell.region, effectTint, effectTint, baseline, scale);
            };
            if (glyph.face) {
                // A glyph of 400 pixels is made at 256 and stretched by 1.5625; the cell's offsets
                // and its size are stretched alike.
                const double pixels = std::min(size, kMaxGlyphPixels), stretch = size / pixels;
                if (m_effect != Effect::None)
                    addEdge(atlas.edge(*glyph.face, glyph.glyph, pixels, glyph.isBold, blur), stretch);
                const GlyphAtlas::Cell& cell = atlas.glyph(*glyph.face, glyph.glyph, pixels, glyph.isBold);
                if (cell.page)
                    add(*cell.page,
                        { pen.x + cell.left * stretch, pen.y - cell.top * stretch,
                            cell.region.width * stretch, cell.region.height * stretch },
                        cell.region);
                continue;
            }
            // The layout sets a bitmap only for characters it found a picture for, so this lookup
            // finds one again.
            const auto& picture = *glyph.bitmap->glyph(glyph.glyph);
            const double zoom = size / glyph.bitmap->size();
            // The pen of a picture is the top of its square.
            pen = { pen.x + picture.dx * zoom, pen.y - 0.88 * size + picture.dy * zoom };
            if (m_effect != Effect::None)
                addEdge(atlas.edge(*glyph.bitmap, glyph.glyph, zoom, blur), 1);
            const Rect& region = glyph.bitmap->picture().region();
            add(glyph.bitmap->picture(), { pen.x, pen.y, picture.width * zoom, picture.height * zoom },
                { region.x + picture.x, region.y + picture.y, static_cast<double>(picture.width),
                    static_cast<double>(picture.height) });
        }
    }
    std::erase_if(m_batches, [](const Batch& batch) { return batch.vertices.empty(); });
}

// Places are in pixels from the field's corner.
void TextField::addQuad(const Texture& page, bool isEffect, const Rect& place, const Rect& region,
    const Tint& top, const Tint& bottom, double baseline, double scale)
{
    // Each pair of page and effect flag has one batch, so that quads from the same page are drawn
    // together.
    auto batch = std::find_if(m_batches.begin(), m_batches.end(), [&page, isEffect](const Batch& candidate) {
        return candidate.page == &page && candidate.isEffect == isEffect;
    });
    if (batch == m_batches.end())
        batch = m_batches.insert(m_batches.end(),
            Batch { .page = Ref<Texture>(const_cast<Texture*>(&page)), .isEffect = isEffect });

    const double pageWidth = page.page().width(), pageHeight = page.page().height();
    for (const bool isBottom : { false, true }) {
        const double y = isBottom ? place.bottom() : place.y;
        // The baseline stays put: a corner 50 pixels above it moves 10 to the right, one 10 pixels
        // below it 2 to the left.
        const double lean = m_isItalic ? (baseline - y) * kSlant : 0;
        for (const bool isRight : { false, true }) {
            // The corners go top left, top right, bottom left, bottom right. Dividing by the scale
            // gives the field's units, so the painter's matrix can stretch the mesh until it is
            // built anew.
            batch->vertices.push_back({
                .x = static_cast<float>(((isRight ? place.right() : place.x) + lean) / scale),
                .y = static_cast<float>(y / scale),
                .u = static_cast<float>((isRight ? region.right() : region.x) / pageWidth),
                .v = static_cast<float>((isBottom ? region.bottom() : region.y) / pageHeight),
                .tint = isBottom ? bottom : top,
            });
        }
    }
}

void TextField::drawLines(Painter& painter) const
{
    const double pixel = 1 / m_meshScale;
    if (m_hasBorder) {
        // At least one unit and at least one device pixel: one unit at mesh scale 2, two units at
        // 0.5. The uprights leave out the corners, which the other two strokes already cover.
        const double line = std::max(1.0, pixel);
        const Tint tint = Tint::rgb(m_style.color);
        painter.rect({ 0, 0, m_width, line }, tint);
        painter.rect({ 0, m_height - line, m_width, line }, tint);
        painter.rect({ 0, line, line, m_height - 2 * line }, tint);
        painter.rect({ m_width - line, line, line, m_height - 2 * line }, tint);
    }
    for (const TextLayout::Line& line : m_layout.lines()) {
        for (uint32_t i = line.begin; i < line.end; ++i) {
            const TextLayout::Glyph& first = m_layout.glyphs()[i];
            if (!first.isUnderlined || first.isBreak)
                continue;
            // One stroke under all that follow in the same looks.
            double right = first.x + first.advance;
            // This moves the outer index as well, so the search goes on behind the stroke. Blanks
            // count too, which keeps the line whole between words; another colour or size starts a
            // new one.
            for (; i + 1 < line.end; ++i) {
                const TextLayout::Glyph& next = m_layout.glyphs()[i + 1];
                if (!next.isUnderlined || next.isBreak || next.color != first.color
                    || next.size != first.size)
                    break;
                right = next.x + next.advance;
            }
            const double top = offsetY() + line.baseline + first.size * kUnderlineTop;
            // Size 25 at mesh scale 2 gives 25 x 0.06 x 2 = 3 pixels, so 1.5 units; tiny texts
            // still get one pixel.
            const double height
                = std::max(std::round(first.size * kUnderlineHeight * m_meshScale), 1.0) * pixel;
            painter.rect({ first.x, std::round(top * m_meshScale) * pixel, right - first.x, height },
                Tint::rgb(first.color));
        }
    }
}

// Links

void TextField::setLinkMode(bool isLinkMode)
{
    // Keeps the listener from being added a second time.
    if (isLinkMode == m_isLinkMode)
        return;
    m_isLinkMode = isLinkMode;
    setTouchable(isLinkMode);
    if (isLinkMode)
        on(TouchEvent::kType, this, &TextField::onTouch);
    else
        off(TouchEvent::kType, this, &TextField::onTouch);
}

void TextField::onTouch(Event& event)
{
    const auto* touchEvent = dynamic_cast<TouchEvent*>(&event);
    if (!touchEvent)
        return;
    // A new finger replaces the one being followed, whose release is then passed over.
    if (const Ref<Touch> began = touchEvent->touch(*this, TouchPhase::Began)) {
        m_pressedTouch = began->id;
        m_pressedAt = began->global;
        m_pressedLink = linkAt(began->position(*this));
    }
    for (const Ref<Touch>& ended : touchEvent->touches(*this, TouchPhase::Ended)) {
        if (ended->id != m_pressedTouch)
            continue;
        const int link = std::exchange(m_pressedLink, -1);
        m_pressedTouch = -1;
        const bool isTap = !ended->isBrokenOff
            && std::hypot(ended->global.x - m_pressedAt.x, ended->global.y - m_pressedAt.y) <= kTapSlop;
        // linkAt() also brings the layout up to date, so an index that matches belongs to the
        // links read next, even if the text changed while the finger was down.
        if (isTap && link >= 0 && link == linkAt(ended->position(*this))) {
            raiseBubbling("textLink", Value(m_layout.links()[static_cast<size_t>(link)]));
            return; // The listener may have disposed the field.
        }
    }
}

// Leading between two lines belongs to neither and gives -1, as does a point beside the text.
// Glyphs outside a link carry -1 themselves.
int TextField::linkAt(Point point) const
{
    const TextLayout& text = layout();
    const double y = point.y - offsetY();
    for (const TextLayout::Line& line : text.lines()) {
        if (y < line.top || y >= line.top + line.height)
            continue;
        for (uint32_t i = line.begin; i < line.end; ++i) {
            const TextLayout::Glyph& glyph = text.glyphs()[i];
            if (point.x >= glyph.x && point.x < glyph.x + glyph.advance)
                return glyph.link;
        }
    }
    return -1;
}
