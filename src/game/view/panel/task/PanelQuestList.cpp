/*
 * Shows an array of quests as a list that fills over time, or a notice when it is empty. A new
 * call replaces what was there, and the end of filling moves a running tutorial on.
 */
#include "game/view/panel/task/PanelQuestList.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/ModelGuide.h"

namespace {

constexpr int kNothingLeftText = 20547;

}

bool PanelQuestList::shows(const Value& rows) const
{
    // Compares identity, not content: an equal copy does not count.
    return _list && _list->collection() && _list->collection()->array().isSame(rows);
}

void PanelQuestList::showRows(const Value& rows, const Rect& box, List::RowFactory makeRow)
{
    removeRows();
    // No list is made here, so filled() is not called and a tutorial does not advance.
    if (rows.isEmpty()) {
        const auto notice = Place::label(*this, msg(kNothingLeftText), box, { .align = "center" });
        notice->shadowFilter(0x030205);
        m_nothingLeft = notice;
        return;
    }
    setList(box.x, box.y, box.width, box.height, verticalLayout());
    setTimeList(rows, std::move(makeRow), { .complete = { this, [this] { filled(); } } });
    resetClose();
}

void PanelQuestList::removeRows()
{
    clearList();
    Tools::clearDisplayObject(std::exchange(m_nothingLeft, nullptr));
}

void PanelQuestList::filled()
{
    if (!_guideModel->isGuide())
        return;
    // Ends the wait that PanelTask::bind() began, before the next step starts.
    _guideModel->noWait();
    _guideModel->nextGuide();
}
