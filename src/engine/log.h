// One log line per event, and the guard round every callback.
#pragma once
#include <fmt/core.h>

#include <functional>
#include <string>
#include <string_view>

void logLine(const std::string& line);

template <class... Args>
void log(fmt::format_string<Args...> form, Args&&... args) {
    logLine(fmt::format(form, std::forward<Args>(args)...));
}

// Runs f; an exception ends f alone and is reported, and the client goes on.
void guarded(std::string_view what, const std::function<void()>& f);

// Who else hears of uncaught errors (the player sees a notice, the native error log a line).
void onUncaughtError(std::function<void(const std::string& error)> handler);

// Hears every log line in place of the console; tests use it.
void captureLog(std::function<void(const std::string& line)> listener);
