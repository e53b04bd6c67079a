#pragma once

#include "platform/value/Scope.h"

#include <functional>
#include <memory>

// Work on a worker thread whose result goes to a handler. The handler stays on the game thread all the time,
// so it may hold values and references; the work may not. Exactly one answer, none after cancelling; when the
// work fails with an exception the handler gets an empty result.
template <class Result>
Ref<Cancelable> workThen(std::function<Result()> work, std::function<void(Result&)> done);

Ref<Cancelable> workThenErased(
    std::function<std::shared_ptr<void>()> work, std::function<void(void* resultOrNull)> done);

template <class Result>
Ref<Cancelable> workThen(std::function<Result()> work, std::function<void(Result&)> done)
{
    return workThenErased(
        [work = std::move(work)]() -> std::shared_ptr<void> { return std::make_shared<Result>(work()); },
        [done = std::move(done)](void* result) {
            Result none {};
            done(result ? *static_cast<Result*>(result) : none);
        });
}
