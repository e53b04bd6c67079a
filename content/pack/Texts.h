#pragma once

#include "pack/Drawing.h"
#include "platform/value/Compression.h"

// Small readings and writings that several parts share.
String escapeXml(std::string_view text);
Colours readColours(const Value& record);
// AMF3, deflated.
Bytes packValue(const Value& value, Packing packing = Packing::Small);
