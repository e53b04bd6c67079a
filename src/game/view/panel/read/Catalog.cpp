/*
 * Downloads the list of chapters and shows eleven titles of it at a time, scrolled by thumb, drag
 * or wheel. A reply goes from loaded() through parse() to setData(), which starts again at the
 * top. Scrolling changes m_firstRow, and updateContent() writes the rows from it; a tap adds its
 * row to m_firstRow to get the chapter's index.
 */
#include "game/view/panel/read/Catalog.h"

#include "game/view/panel/read/ChapterFiles.h"
#include "game/view/panel/read/PanelRead.h"
#include "platform/app/Application.h"
#include "platform/native/NativeClip.h"
#include "platform/value/TextUnits.h"

#include <ranges>

namespace {

constexpr int kRows = 11;
constexpr int kShortestLine = 12;
constexpr double kTrackHeight = 640;
constexpr double kStep = 10; // Of the pointer, for one row; less is no drag.
constexpr double kRowsANotch = 3; // Of the wheel.
constexpr std::string_view kSeparator = "||";

bool isChapter(const Value& line) { return line.size() >= kShortestLine; }

}

Catalog::Catalog()
{
    declare("new_icon_mc", new_icon_mc);
    declare("thumb", thumb);
    declare("touch_content", touch_content);
    // Until the download ends count() is 0, so drags and the wheel find nothing to scroll.
    m_data = Value::list();
}

void Catalog::init()
{
    const Rect area = bounds(nullptr);
    setClip(make<ClipRect>(area.x, area.y, area.width, area.height)); // For titles that are too long.
    for (const Ref<ButtonBase>& handle : { thumb, touch_content })
        handle->addEventListener(PointerEvent::kPress, { this, &Catalog::pressed });
    addEventListener(Application::kWheel, { this, &Catalog::wheeled });
    updateContent();
    m_download.own(httpSend(ChapterFiles::listRequest(), Callback<void(HttpReply&)>(this, &Catalog::loaded)));
}

void Catalog::destroy()
{
    m_download.cancelAll();
    m_track.end();
    ComponentBase::destroy();
}

void Catalog::loaded(HttpReply& reply)
{
    const auto lines = ChapterFiles::received(reply);
    // After a failure the old list stays and COMPLETE is not raised.
    if (!lines)
        return;
    setData(parse(*lines));
    raise(COMPLETE);
}

Value Catalog::parse(std::string_view file)
{
    std::vector<Value> lines;
    for (const auto line : std::views::split(file, '\n'))
        lines.emplace_back(std::string_view(line.begin(), line.end()));
    // Short lines at the end go first, because the rotation below takes the last line for the
    // newest chapter.
    while (!lines.empty() && !isChapter(lines.back()))
        lines.pop_back();
    // The last line moves to the front and the others shift down by one: chapters 1, 2, 3 become
    // 3, 1, 2. So chapter 1 stands at index 1, and only the newest is out of its place.
    if (!lines.empty())
        std::ranges::rotate(lines, lines.end() - 1);
    return Value::list(std::move(lines));
}

void Catalog::setData(const Value& lines)
{
    m_data = lines;
    m_firstRow = 0;
    // Without a skin there is neither thumb nor rows; the data is kept all the same.
    if (!getSkin())
        return;
    thumb->setY(0);
    updateContent();
}

String Catalog::getChapterByIndex(int index) const
{
    const String line = data()[index].toText();
    const size_t separator = line.find(kSeparator);
    if (separator == String::npos)
        return {};
    const size_t start = separator + kSeparator.size();
    // The title ends at the next separator or carriage return, whichever comes first. With
    // neither, both searches give npos, and the count is still large enough to take the rest of
    // the line.
    return line.substr(start, std::min(line.find(kSeparator, start), line.find('\r', start)) - start);
}

String Catalog::getIdByIndex(int index) const
{
    const String line = data()[index].toText();
    // The id is put together from units 0 to 2, 5 and 7 to 10 of the line: "abcdefghijkl" gives
    // "abcfhijk".
    return cutUnits(line, 0, 3) + cutUnits(line, 5, 1) + cutUnits(line, 7, 4);
}

int Catalog::numberOf(const String& id) { return Value(cutUnits(id, 1)).toInt(); }

int Catalog::getIndexById(const String& id) const
{
    const int number = numberOf(id);
    // The newest chapter's number equals the count, and it stands at index 0. With 40 chapters,
    // number 40 gives 0 and number 7 gives 7.
    return number == count() ? 0 : number;
}

NativeText* Catalog::rowText(int row) const
{
    return getSkin()->asContainer()->childByName<NativeText>("text_" + std::to_string(row));
}

void Catalog::updateContent()
{
    for (int row = 0; row < kRows; ++row) {
        const int index = m_firstRow + row;
        rowText(row)->setFit(TextFit::Text);
        // Rows without a chapter are emptied, which also keeps released() from opening them.
        rowText(row)->setText(isChapter(data()[index]) ? getChapterByIndex(index) : "");
    }
    new_icon_mc->setVisible(m_firstRow == 0);
}

void Catalog::pressed(Event& event)
{
    const auto& press = static_cast<PointerEvent&>(event);
    event.stop();
    m_dragsThumb = event.currentTarget == thumb;
    m_lastY = press.position.y;
    m_track.begin(press, { this, &Catalog::moved }, { this, &Catalog::released });
}

void Catalog::moved(PointerEvent& event)
{
    const double distance = event.position.y - m_lastY;
    const int lastFirstRow = count() - kRows;
    // m_lastY is left alone here, so a slow drag adds up over several events until it reaches a
    // step.
    if (std::abs(distance) < kStep || lastFirstRow <= 0)
        return;
    if (m_dragsThumb) {
        const double travel = kTrackHeight - thumb->height();
        // Both ends of the movement are converted, so the thumb keeps up with the pointer at any
        // scale of the panel.
        const double units = toLocal(event.position).y - toLocal({ event.position.x, m_lastY }).y;
        thumb->setY(std::clamp(thumb->y() + units, 0.0, travel));
        // The thumb's share of its travel becomes the same share of the rows: halfway down, with
        // 61 chapters, is row 25 of 50.
        m_firstRow = numberToInt(thumb->y() / travel * lastFirstRow);
        updateContent();
    } else {
        // The sign is turned because the list follows the finger: 30 pixels up show three later
        // rows.
        scrollBy(numberToInt(-distance / kStep));
    }
    m_lastY = event.position.y;
}

void Catalog::wheeled(Event& event)
{
    m_wheeledRows += event.data["down"].toNumber(0) * kRowsANotch;
    // Only whole rows scroll and the rest waits for the next event. Half a notch is 1.5 rows: one
    // scrolls, 0.5 is kept. Rounding towards zero makes this work in both directions.
    const double whole = std::trunc(m_wheeledRows);
    m_wheeledRows -= whole;
    scrollBy(numberToInt(whole));
}

void Catalog::scrollBy(int rows)
{
    const int lastFirstRow = count() - kRows;
    if (lastFirstRow <= 0)
        return;
    m_firstRow = std::clamp(m_firstRow + rows, 0, lastFirstRow);
    thumb->setY((kTrackHeight - thumb->height()) * m_firstRow / lastFirstRow);
    updateContent();
}

void Catalog::released(PointerEvent& event)
{
    const Point from = m_track.start(), to = event.position;
    // A release opens a chapter only if the press was not on the thumb and the pointer ended less
    // than a step from where it began.
    if (m_dragsThumb || std::hypot(to.x - from.x, to.y - from.y) >= kStep)
        return;
    for (int row = 0; row < kRows; ++row) {
        const NativeText& title = *rowText(row);
        if (!title.text().empty() && title.measure().contains(event.positionIn(title)))
            return readPanel->openChapter(m_firstRow + row);
    }
}
