/*
 * Ties a view's life to the stage: "added" leads to init() and "removed" to clear(). Each handler
 * first takes itself off, so a view that comes back is not built again.
 */
#include "game/base/Component.h"

Component::Component()
{
    // Virtual calls of a constructor stay in this class; subclasses override init and clear only.
    Component::registerListener();
}

void Component::registerListener() { on("added", this, &Component::ADDED_TO_STAGE); }

void Component::ADDED_TO_STAGE(Event&)
{
    off("added", this, &Component::ADDED_TO_STAGE);
    // Added before init(), so a view that is removed while it builds itself is still cleared.
    on("removed", this, &Component::REMOVED_FROM_STAGE);
    init();
}

void Component::REMOVED_FROM_STAGE(Event&)
{
    off("removed", this, &Component::REMOVED_FROM_STAGE);
    clear();
}

void Component::clear()
{
    offAll();
    // Emptied first, so a call that leads back here finds no command.
    if (const Ref<CommandBase> command = std::exchange(m_command, nullptr))
        command->clear();
    removeChildren(Disposal::Dispose);
}

bool Component::perform(NodeAction action)
{
    if (action != NodeAction::Clear)
        return Container::perform(action);
    clear();
    return true;
}
