#pragma once

#include "platform/value/Value.h"

// For one part of an address: all but letters, digits and -_.!~*'() becomes %XX.
String encodeComponent(std::string_view text);
// For a whole address: also keeps ;/?:@&=+$,#
String encodeUri(std::string_view text);
// The way back for both; a broken %XX stays as it is.
String decodeComponent(std::string_view text);

// Form variables: name=value&name=value. A list gives its name once for each entry; none is left out.
String encodeForm(const Value& fields);
// A record of texts; a name that comes more than once gives a list of them.
Value decodeForm(std::string_view text);
