// Plain text lines. A line makes sense alone, and nothing is logged every frame.
#pragma once

#include <functional>
#include <string_view>

enum class LogLevel { Info, Warning, Error };

namespace Log {
void Info(std::string_view line);
void Warning(std::string_view line);
void Error(std::string_view line);
// The same line only once in a run: for bad content that is met again and again.
void Once(LogLevel level, std::string_view line);

// Off: nothing is printed; errors still reach a sink. The game switches it off at start-up unless asked for it.
void SetEnabled(bool on);

// Tests read what would be printed. The sink is taken away when the guard ends.
using Sink = std::function<void(LogLevel, std::string_view)>;
class SinkGuard {
public:
    explicit SinkGuard(Sink sink);
    ~SinkGuard();

private:
    Sink previous_;
};
}  // namespace Log

void LogFailure(std::string_view where);  // logs the exception that is being handled
