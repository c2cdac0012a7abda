// Precompiled: the standard library and the engine's light headers.
#pragma once
#include "engine/geometry.h"
#include "engine/log.h"
#include "engine/owner.h"
#include "engine/value.h"

#include <fmt/core.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>
