// When every test begins, in seconds.
#pragma once
#include <cstdint>

constexpr int64_t NOW = 1'700'000'000;
