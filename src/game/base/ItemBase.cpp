/*
 * Builds a row from its data, emptying it first so that children do not pile up.
 */
#include "game/base/ItemBase.h"

void ItemBase::initUI()
{
    dispose();
    init();
    layout();
}

void ItemBase::commitData()
{
    if (_data.isNone())
        dispose();
    else
        initUI();
}

void ItemBase::dispose()
{
    // Keeps the row alive should clear() drop the last other reference.
    const Ref<Node> self(this);
    clear();
    ListRow::dispose();
}

void ItemBase::clear() { removeChildren(Disposal::Dispose); }

bool ItemBase::perform(NodeAction action)
{
    if (action != NodeAction::Clear)
        return ListRow::perform(action);
    clear();
    return true;
}
