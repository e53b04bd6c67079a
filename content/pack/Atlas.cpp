/*
 * Lays pictures out on as few wide pages as a simple greedy search finds, then copies them there.
 * packAtlas chooses one width for all pages, takes the pictures from the tallest to the lowest and
 * gives each to the first page whose Skyline has room. The bitmaps are made only after that, when
 * the height used on each page is known, and put fills them last. Places are stored under the
 * picture's index in the input, whatever the order of packing.
 */
#include "pack/Atlas.h"

#include <algorithm>
#include <numeric>

namespace {

// Added at the right and below. Two pixels leave room for the repeated edges of both neighbours: a
// picture at 0 that is 10 wide has its edge in column 10, the next starts at 12 with its edge in
// 11.
constexpr int kGutter = 2;

// The upper edge of what stands on a page, as steps from left to right.
class Skyline {
public:
    explicit Skyline(int width)
        : m_width(width)
        , m_steps { { 0, 0 } }
    {
    }

    // The lowest place that takes the width; -1 when none is left.
    std::optional<Atlas::Place> add(int width, int height)
    {
        // Only the left ends of steps are tried. A picture rests on the highest content below its
        // whole width, and the leftmost of equally good places wins.
        size_t best = 0;
        // Stays beyond the side if no step leaves enough width, so the check after the loop fails
        // then too.
        int bestTop = kAtlasSide + 1;
        for (size_t i = 0; i < m_steps.size() && m_steps[i].x + width <= m_width; ++i) {
            int top = 0;
            for (size_t j = i; j < m_steps.size() && m_steps[j].x < m_steps[i].x + width; ++j)
                top = std::max(top, m_steps[j].y);
            if (top < bestTop) {
                bestTop = top;
                best = i;
            }
        }
        if (bestTop + height > kAtlasSide)
            return std::nullopt;
        const int left = m_steps[best].x, right = left + width;
        size_t end = best;
        int after = 0; // The height of what stands at the right end.
        while (end < m_steps.size() && m_steps[end].x < right)
            after = m_steps[end++].y;
        // What is left of the last covered step becomes a step of its own. With steps (0,30)
        // (20,10) (50,0) on a page 64 wide, a picture of 25 x 7 goes to x 20, top 10, and ends at
        // 45; the steps become (0,30) (20,17) (45,10) (50,0).
        const bool goesOn = right < m_width && (end == m_steps.size() || m_steps[end].x > right);
        m_steps.erase(
            m_steps.begin() + static_cast<ptrdiff_t>(best), m_steps.begin() + static_cast<ptrdiff_t>(end));
        std::vector<Corner> added { { left, bestTop + height } };
        if (goesOn)
            added.push_back({ right, after });
        m_steps.insert(m_steps.begin() + static_cast<ptrdiff_t>(best), added.begin(), added.end());
        m_bottom = std::max(m_bottom, bestTop + height);
        // The page number is a filler that packAtlas replaces.
        return Atlas::Place { 0, left, bestTop };
    }

    int bottom() const { return m_bottom; }

private:
    struct Corner {
        int x, y;
    };
    int m_width;
    int m_bottom = 0;
    std::vector<Corner> m_steps;
};

// Copies a picture and repeats its edge pixels once around it, so that smoothing finds no gap there.
void put(Bitmap& page, const Picture& picture, int left, int top)
{
    // Rows -1 and height repeat the first and the last row; what would fall outside the page is
    // left out.
    for (int y = -1; y <= picture.height; ++y) {
        if (top + y < 0 || top + y >= page.height())
            continue;
        const uint8_t* const source = picture.premultipliedPixels.data()
            + static_cast<size_t>(std::clamp(y, 0, picture.height - 1)) * picture.width * 4;
        uint8_t* const row = page.row(top + y);
        std::copy_n(source, picture.width * 4, row + left * 4);
        if (left > 0)
            std::copy_n(source, 4, row + (left - 1) * 4);
        if (left + picture.width < page.width())
            std::copy_n(source + (picture.width - 1) * 4, 4, row + (left + picture.width) * 4);
    }
}

// Narrow pages for little content.
int pageWidth(const std::vector<std::pair<String, const Picture*>>& pictures)
{
    double area = 0;
    int widest = 0;
    for (const auto& [name, picture] : pictures) {
        area += (picture->width + kGutter) * (picture->height + kGutter);
        widest = std::max(widest, picture->width + kGutter);
    }
    // Doubles from 64 until the widest picture fits and the area fills at most nine tenths of a
    // square. A hundred pictures of 30 x 30 need 102400 with their gaps: too much for 256, so the
    // width is 512.
    int width = 64;
    while (width < kAtlasSide && (width < widest || area > 0.9 * width * width))
        width *= 2;
    return width;
}

}

Atlas packAtlas(const std::vector<std::pair<String, const Picture*>>& pictures)
{
    std::vector<size_t> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    // Ties keep the order of the input, so the same input gives the same pages.
    std::stable_sort(order.begin(), order.end(), [&](size_t left, size_t right) {
        return pictures[left].second->height > pictures[right].second->height;
    });

    const int width = pageWidth(pictures);
    Atlas atlas;
    atlas.places.resize(pictures.size());
    std::vector<Skyline> skylines;
    for (const size_t index : order) {
        const Picture& picture = *pictures[index].second;
        // A picture may fill a page to its edge.
        const int spaceX = std::min(picture.width + kGutter, std::max(width, picture.width));
        // A side of 2047 asks for 2048, not 2049; one of 2049 stays 2049 and is refused below.
        const int spaceY = std::min(picture.height + kGutter, std::max(kAtlasSide, picture.height));
        if (spaceX > kAtlasSide || spaceY > kAtlasSide)
            throw SourceFault(pictures[index].first + " is larger than a page of 2048 x 2048 pixels");
        // Ends at the latest on a fresh page, because no space is wider than the page or higher
        // than its side.
        for (size_t page = 0;; ++page) {
            if (page == skylines.size())
                skylines.emplace_back(width);
            if (const auto place = skylines[page].add(spaceX, spaceY)) {
                atlas.places[index] = { static_cast<int>(page), place->x, place->y };
                break;
            }
        }
    }
    // Heights are rounded up to a multiple of four: 101 becomes 104.
    for (const Skyline& skyline : skylines)
        atlas.pages.push_back(
            make<Bitmap>(width, std::max(std::min((skyline.bottom() + 3) / 4 * 4, kAtlasSide), 4)));
    for (size_t i = 0; i < pictures.size(); ++i)
        put(*atlas.pages[atlas.places[i].page], *pictures[i].second, atlas.places[i].x, atlas.places[i].y);
    return atlas;
}
