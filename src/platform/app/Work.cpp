/*
 * Runs work on a worker and brings its result to a handler that stays behind on the game thread.
 * The worker's job carries only a number; the entry under that number lives until the answer or a
 * cancel, whichever comes first.
 */
#include "platform/app/Work.h"

#include "platform/app/Loop.h"

namespace {

class PendingWork final : public Cancelable {
public:
    void cancel() override
    {
        if (!isLive())
            return;
        job->cancel();
        end();
    }
    bool isLive() const override { return done != nullptr; }

    std::function<void(void*)> end()
    {
        // Erasing the entry may drop the last other reference to this object, which is still
        // needed for the return.
        const Ref<PendingWork> self(this);
        all().erase(number);
        return std::exchange(done, nullptr);
    }

    // Never destroyed: work may be called off while the program ends.
    static std::map<uint64_t, Ref<PendingWork>>& all()
    {
        static auto& map = *new std::map<uint64_t, Ref<PendingWork>>;
        return map;
    }

    uint64_t number = 0;
    Ref<Cancelable> job;
    std::function<void(void*)> done;
};

}

Ref<Cancelable> workThenErased(std::function<std::shared_ptr<void>()> work, std::function<void(void*)> done)
{
    static uint64_t lastNumber = 0;
    const auto pending = make<PendingWork>();
    pending->number = ++lastNumber;
    pending->done = std::move(done);
    PendingWork::all().emplace(pending->number, pending);

    pending->job
        = Loop::instance().work([number = pending->number, work = std::move(work)]() -> Loop::Answer {
              std::shared_ptr<void> result;
              // After an exception the result stays empty.
              guarded("worker", [&] { result = work(); });
              return [number, result = std::move(result)] {
                  const auto found = PendingWork::all().find(number);
                  // The work was cancelled meanwhile, so its answer is dropped.
                  if (found == PendingWork::all().end())
                      return;
                  // The entry ends before the handler runs, so a cancel() from inside the handler
                  // does nothing.
                  const auto handler = Ref<PendingWork>(found->second)->end();
                  handler(result.get());
              };
          });
    return pending;
}
