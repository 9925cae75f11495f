#pragma once
#include "engine/core/event.h"

namespace engine {

enum class LogLevel : int32_t { Info, Warning, Error };

struct LogLine {
  LogLevel level = LogLevel::Info;
  std::string text;
};

// The program's log: standard error for errors and warnings, standard output for the rest, plus whoever
// listens.
class Log {
 public:
  void Write(LogLevel level, std::string_view text);
  void Enable(bool on) { enabled = on; }
  bool IsEnabled() const { return enabled; }
  void ShowOnConsole(LogLevel least) { console = least; }
  void SilenceConsole() { console.reset(); }
  const Event<const LogLine&>& OnLine() const { return lines; }

 private:
  bool enabled = true;
  std::optional<LogLevel> console = LogLevel::Info;
  EventSource<const LogLine&> lines;
};

// Before a context exists and after it ended, these write to the console only.
void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);

// Logs what is being caught: "<where>: <what>". For use inside a catch block.
void LogCaught(std::string_view where);

}  // namespace engine
