/*
 * Keeps a row's data and selection, and rebuilds or raises only on a real change.
 */
#include "platform/ui/ListRow.h"

void ListRow::setData(const Value& data)
{
    if (_data.isSame(data))
        return;
    _data = data;
    commitData();
}

void ListRow::setSelected(bool isSelected)
{
    if (mIsSelected == isSelected)
        return;
    mIsSelected = isSelected;
    raise(kChange);
}
