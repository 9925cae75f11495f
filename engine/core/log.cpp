/*
 * Passes each line to the current Log, which prints it and tells its listeners, or straight to the
 * console when there is no Log.
 */
#include "engine/core/log.h"

#include <cstdio>

#include "engine/core/context.h"

namespace engine {

namespace {

void Print(LogLevel level, std::string_view text) {
  static constexpr const char* kNames[] = {"", "warning: ", "error: "};
  // A string_view need not end in a null byte, so its length goes along.
  std::fprintf(level == LogLevel::Info ? stdout : stderr, "%s%.*s\n", kNames[int(level)], int(text.size()),
               text.data());
}

void Write(LogLevel level, std::string_view text) {
  if (Log* log = FindThe<Log>()) {
    log->Write(level, text);
  } else {
    Print(level, text);
  }
}

}  // namespace

void Log::Write(LogLevel level, std::string_view text) {
  if (!enabled) return;
  if (console && level >= *console) Print(level, text);
  // Listeners also hear lines that the console level holds back.
  lines.Raise(LogLine{level, std::string(text)});
}

void LogInfo(std::string_view text) { Write(LogLevel::Info, text); }
void LogWarning(std::string_view text) { Write(LogLevel::Warning, text); }
void LogError(std::string_view text) { Write(LogLevel::Error, text); }

void LogCaught(std::string_view where) {
  std::string text(where);
  try {
    // Rethrows the current exception to learn its type. With none being caught, this would end the
    // program.
    throw;
  } catch (const std::exception& e) {
    text += std::string(": ") + e.what();
  } catch (...) {
    text += ": an exception of an unknown kind";
  }
  LogError(text);
}

}  // namespace engine
