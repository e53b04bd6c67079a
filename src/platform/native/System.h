#pragma once

#include "platform/value/Object.h"

// Web addresses given to the system. The game calls Application::openAddress() and, for the clipboard,
// Application::setClipboard(), which tests can look into.

bool isWebAddress(std::string_view address); // http or https, without blanks and control characters.
void openInBrowser(const String& address); // Without a shell; failures are ignored.
