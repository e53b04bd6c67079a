#pragma once

#include "platform/value/Object.h"

// Opens an http(s) address in the system's browser, without a shell; failures are ignored. The game calls
// Application::openAddress() and, for the clipboard, Application::setClipboard(), which tests can look into.
void openInBrowser(const String& address);
