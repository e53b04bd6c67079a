#pragma once

#include "platform/value/Value.h"

// A row of a configuration table, read into typed fields. A row's value counts when it is neither missing nor
// null, 0, NaN, false or empty. Every lookup builds a new record and writes the id into the row.
class BaseConfig : public Object {
public:
    String id;
    String name;
    String info;
    String desc; // Template of the description.
    String res; // Name of the picture or figure; the id unless the row has one.
    Value tag; // Free for whoever uses the record.

    BaseConfig() = default;
    explicit BaseConfig(const Value& row); // A list sets nothing.

protected:
    static String textOr(const Value& value, const String& fallback);
    static double numberOr(const Value& value, double fallback);
    static int intOr(const Value& value, int fallback);
    static std::vector<String> texts(const Value& list);
};
