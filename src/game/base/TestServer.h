#pragma once

#include "platform/value/Value.h"

// The fixed answers that stand in for the server in offline mode.
class TestServer {
public:
    static Value getReData(const String& method); // None for a method without an answer.

    static Value ACTION_0001(); // "sys.get_config"
    static Value ACTION_0002(); // "user.login"

    struct Answer {
        std::string_view action;
        std::string_view method;
        Value (*data)();
    };
    static const std::array<Answer, 2> ACTION_LIST;
};
