#pragma once

#include "platform/value/Value.h"

// An XML settings file as records: attributes and elements by their names, the elements called "item" as a
// list. What is missing reads as none. None for bad text.
Value readConfigFile(std::string_view xml);
