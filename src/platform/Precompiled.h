#pragma once

// What nearly every file of platform and game includes anyway.
#include <algorithm>
#include <array>
#include <cassert>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/value/Event.h"
#include "platform/value/Object.h"
#include "platform/value/Value.h"
