/*
 * Keeps the services by name and passes calls to their operations. Calls run at once in the
 * caller, while report() and answer() go through the loop, so listeners and result callbacks don't
 * run inside the call that caused them.
 */
#include "platform/native/HostService.h"

#include "platform/app/Loop.h"
#include "platform/app/Recorder.h"

namespace {

std::map<String, Ref<HostService>, std::less<>>& services()
{
    // Allocated and never freed, so that no service is destroyed among the other statics when the
    // program ends.
    static auto& all = *new std::map<String, Ref<HostService>, std::less<>>;
    return all;
}

}

Ref<HostService> HostService::find(std::string_view name)
{
    const auto found = services().find(name);
    return found == services().end() ? nullptr : found->second;
}

void HostService::add(Ref<HostService> service) { services()[service->name()] = service; }

void HostService::removeAll() { services().clear(); }

HostService::HostService(String name, Value constants)
    : m_name(std::move(name))
    , m_constants(std::move(constants))
{
}

Value HostService::call(std::string_view operation, const Value& arguments, Result result)
{
    // Recorded before the lookup, so calls of operations that the service lacks are written down
    // too.
    if (Recorder* const recorder = Recorder::current())
        recorder->serviceCalls.push_back({ m_name, String(operation), arguments });
    const auto found = m_operations.find(operation);
    if (found == m_operations.end())
        return {};
    const Operation perform = found->second; // It may be replaced meanwhile.
    return perform(arguments, result);
}

void HostService::report(std::string_view event, Value record)
{
    // The reference keeps the service alive until the event is raised, and the name is copied
    // because the view may not last that long.
    Loop::instance().post([self = Ref<HostService>(this), event = String(event), record = std::move(record)] {
        self->raise(event, record);
    });
}

void HostService::answer(const Result& result, Value value)
{
    Loop::instance().post([result, value = std::move(value)] { result(value); });
}
