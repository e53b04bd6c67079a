#pragma once

#include "platform/value/Object.h"

#include <functional>

struct WindowOptions {
    String title = "灯城英雄录";
    // In design units of the usual screen; smaller with the same proportions where the desktop is smaller.
    double width = 640, height = 960;
    bool deactivatesOnFocusLoss = false; // Otherwise only a minimised or hidden window is inactive.
};

// Opens the window, begins, and runs passes until the application quits. Answers the program's exit code: 1
// where there is no display, after one line that says so and what to do.
int runInWindow(const WindowOptions& options, const std::function<void()>& begin);
