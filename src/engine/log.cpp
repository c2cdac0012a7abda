/*
 * Sends each log line to one place, the listener if there is one and stderr otherwise, and turns
 * exceptions from callbacks into such lines, which then go to the error handler as well.
 */
#include "engine/log.h"

#include <cstdio>
#include <exception>

static std::function<void(const std::string&)> errorHandler, logListener;

void logLine(const std::string& line) {
    if (logListener) logListener(line);
    else std::fprintf(stderr, "%s\n", line.c_str());
}

void captureLog(std::function<void(const std::string&)> listener) { logListener = std::move(listener); }

void onUncaughtError(std::function<void(const std::string&)> handler) { errorHandler = std::move(handler); }

static void report(std::string_view what, std::string_view error) {
    std::string line = fmt::format("Uncaught error in {}: {}", what, error);
    logLine(line);
    if (!errorHandler) return;
    try {
        errorHandler(line);
    } catch (const std::exception& again) {
        // Logged directly and not through report(), which would call the failing handler again.
        log("The error handler failed too: {}", again.what());
    }
}

void guarded(std::string_view what, const std::function<void()>& f) {
    try {
        f();
    } catch (const std::exception& error) {
        report(what, error.what());
    } catch (...) {
        report(what, "unknown");
    }
}
