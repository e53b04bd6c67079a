#pragma once

#include "game/base/PanelBase.h"

// A list of quests, or the notice that there are none.
class PanelQuestList : public PanelBase {
public:
    bool shows(const Value& rows) const; // The list is filled with this very array.

protected:
    // A tutorial moves on once the rows show.
    void showRows(const Value& rows, const Rect& box, List::RowFactory makeRow);
    void removeRows();
    bool hasRows() const { return _list || m_nothingLeft; }

private:
    void filled();

    Ref<Node> m_nothingLeft;
};
