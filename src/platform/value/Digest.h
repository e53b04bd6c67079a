#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Object.h"

// Digests as lower-case hex. Any thread may call these.
String sha256(ByteView bytes);
String md5(ByteView bytes);
inline String sha256(std::string_view text) { return sha256(bytesOf(text)); }
inline String md5(std::string_view text) { return md5(bytesOf(text)); }
