#pragma once

#include "platform/value/Event.h"

// Steps that run in turn: each is called once for every update until it answers that it is done, and then the
// next one starts at once. Event: "complete", once after the last.
class QueueFun final : public EventTarget {
public:
    void reset();
    void queue(Callback<bool()> fun);
    void update();
    void next();

    size_t index() const { return _index; }
    bool isFinish() const { return _index >= _queue.size(); }
    int currFunStep() const { return isFinish() ? 0 : _queue[_index].step; } // 1 during a step's first call.

private:
    struct QueueItem {
        Callback<bool()> fun;
        int step = 0;
    };

    size_t _index = 0;
    bool _firstEvent = false;
    std::vector<QueueItem> _queue;
};
