#pragma once

#include "platform/value/Json.h"

#include <gtest/gtest.h>

// A value written out in a test. A slip in the text fails that test.
inline Value json(std::string_view text)
{
    const auto value = readJson(text);
    EXPECT_TRUE(value.has_value()) << text;
    return value.value_or(Value());
}
