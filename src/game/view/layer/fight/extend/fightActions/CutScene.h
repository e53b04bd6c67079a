#pragma once

#include "game/view/layer/fight/extend/ActionBase.h"
#include "game/view/layer/fight/extend/QueueFun.h"

// An action made of steps. The current step is called each frame, until it or something that it has set going
// calls completeStep().
class CutScene : public ActionBase {
public:
    void start() override;
    void update(int interval) override;
    void cannel() override;

protected:
    void addStep(std::function<void()> step);
    bool isFirstCall() const { return _funs->currFunStep() == 1; }
    int callsOfStep() const { return _funs->currFunStep(); }
    void completeStep() { ++_index; }
    void later(double seconds, std::function<void()> call); // In battle time; not after a cancel.

private:
    size_t _index = 0; // Steps completed.
    const Ref<QueueFun> _funs = make<QueueFun>();
};
