#pragma once

#include "platform/value/Event.h"

#include <functional>
#include <map>

// Something that the system around the program offers under a name, such as a store's account service,
// purchases or push messages. It also stands for objects that its operations give. Reports are events with a
// record as data, such as {code, level}; they always come from the loop, never inside a call.
class HostService final : public EventTarget {
public:
    // The result callback is for operations that answer later, through answer().
    using Result = Callback<void(Value)>;
    using Operation = std::function<Value(const Value& arguments, const Result& result)>;

    static Ref<HostService> find(std::string_view name); // Null when the system has none.
    static void add(Ref<HostService> service); // In place of an older one of the name.
    static void removeAll(); // Between tests.

    explicit HostService(String name, Value constants = Value::record());

    const String& name() const { return m_name; }
    Value constant(std::string_view name) const { return m_constants[name]; }

    // None for an operation that it doesn't have. Tests can read all calls from the recorder.
    Value call(std::string_view operation, const Value& arguments = {}, Result result = {});

    // For whoever brings the service into the program, and for tests.
    void setOperation(String name, Operation operation)
    {
        m_operations[std::move(name)] = std::move(operation);
    }
    void report(std::string_view event, Value record = {});
    static void answer(const Result& result, Value value);

private:
    String m_name;
    Value m_constants;
    std::map<String, Operation, std::less<>> m_operations;
};
