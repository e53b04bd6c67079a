/*
 * Lays out star images in a row or a column, the filled picture first and the empty one after it.
 * build() discards the old images and works out the number, the spacing and the reported size;
 * init() runs it, and so does update() on a stage. skin() and color() change only the images that
 * exist at the time, so the next build() loses their effect.
 */
#include "game/view/control/C_Star.h"

#include "game/utils/Tools.h"
#include "platform/display/Image.h"

namespace {

constexpr double kMargin = 5; // Before the first of the spread stars.
constexpr double kEnds = 30; // Of the length, left free by them.
constexpr double kPacked = 2; // Between stars side by side.

}

C_Star::C_Star(int star, int max, int gap, const String& star1, const String& star2, double h,
    std::string_view direction)
    : m_filled(star)
    , m_max(max)
    , m_gap(gap)
    , m_star1(star1)
    , m_star2(star2)
    , m_length(h)
    , m_isRow(direction == kRow)
{
}

void C_Star::init() { build(); }

void C_Star::clear()
{
    Component::clear();
    m_stars.clear();
}

void C_Star::update(int star, int max, const String& star1, const String& star2)
{
    m_filled = star;
    m_max = max;
    // An empty name keeps the present picture, so an update can't take the empty star away again.
    if (!star1.empty())
        m_star1 = star1;
    if (!star2.empty())
        m_star2 = star2;
    if (stage())
        build();
}

void C_Star::build()
{
    for (const Ref<Image>& star : std::exchange(m_stars, {}))
        star->removeFromParent(Disposal::Dispose);
    m_width = m_height = 0;
    // For 3 of 5 this is 3 images without an empty picture and 5 with one.
    const int count = m_star2.empty() ? std::min(m_filled, m_max) : m_max;
    if (count <= 0)
        return;
    // With a length of 200, a maximum of 4 and an empty picture the gap is 170 / 5 = 34, which
    // puts the stars at 39, 73, 107 and 141. The count is above 0 here, so the divisor is too. The
    // result replaces kSpread and serves later builds as well.
    if (m_length && m_gap == kSpread)
        m_gap = static_cast<int>((m_length - kEnds) / (m_star2.empty() ? m_filled : m_max + 1));

    for (int place = 1; place <= count; ++place) {
        const auto star = Tools::getImage(place <= m_filled ? m_star1 : m_star2);
        const double size = m_isRow ? star->width() : star->height();
        // Without a length, stars of 20 with a gap of 3 stand at 0, 25 and 50; kSpread then simply
        // counts as -1. With a length, a lone star is centred.
        const double at = !m_length ? (place - 1) * (size + kPacked + m_gap)
            : m_max == 1            ? m_length / 2 - size / 2
                                    : kMargin + place * m_gap;
        star->setPosition(m_isRow ? at : 0, m_isRow ? 0 : at);
        addChild(star);
        m_stars.push_back(star);
    }
    const Image& last = *m_stars.back();
    const double right = last.x() + last.width(), bottom = last.y() + last.height();
    // Along the line a given length is the reported size, however little of it the stars fill.
    m_width = m_isRow && m_length ? m_length : right;
    m_height = !m_isRow && m_length ? m_length : bottom;
}

std::vector<Ref<Image>> C_Star::places(int count) const
{
    const int stars = static_cast<int>(m_stars.size());
    // A column counts back from its end: 2 of 5 are the images at 3 and 4. Both bounds are
    // clamped, so a count that is too large or negative stays within the vector.
    const int first = m_isRow ? 0 : m_max - count;
    const int end = std::clamp(first + count, 0, stars);
    return { m_stars.begin() + std::clamp(first, 0, end), m_stars.begin() + end };
}

void C_Star::skin(int index, const String& source)
{
    for (const Ref<Image>& star : places(index))
        star->setTexture(Tools::getTexture(source), ImageSize::Kept);
}

void C_Star::color(int index, uint32_t color)
{
    for (const Ref<Image>& star : places(index))
        star->setColor(color);
}
