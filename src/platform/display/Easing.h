#pragma once

#include <functional>
#include <string_view>

using Easing = std::function<double(double)>;

// Found as "easeOutBack" or "EASE_OUT_BACK" in any letter case. Unknown names give linear and a log line.
Easing easingByName(std::string_view name);
bool hasEasing(std::string_view name);
