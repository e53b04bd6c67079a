/*
 * Runs queued callbacks in order, going on within the same update when one returns true.
 */
#include "game/view/layer/fight/extend/QueueFun.h"

void QueueFun::reset()
{
    _index = 0;
    _queue.clear();
}

void QueueFun::queue(Callback<bool()> fun)
{
    _queue.push_back({ std::move(fun) });
    _firstEvent = true;
}

void QueueFun::update()
{
    if (isFinish()) {
        // The flag drops before the event, so a listener calling update raises no second one.
        if (std::exchange(_firstEvent, false))
            raise("complete");
        return;
    }
    ++_queue[_index].step;
    const Callback<bool()> fun = _queue[_index].fun; // It may reset the queue.
    if (fun())
        next();
}

void QueueFun::next()
{
    ++_index;
    update();
}
