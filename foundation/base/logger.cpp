/*
 * Puts a tag in front of each message and hands the line to the engine's log at the matching
 * level. Logger and DebugUtils share that log and differ only in how the tag is written. Their
 * Exception functions also send the text to the crash reports, and those that take a
 * std::exception pass on its what().
 */
#include "foundation/base/logger.h"

#include "engine/core/context.h"
#include "engine/core/log.h"
#include "engine/platform/crash_reports.h"

namespace Tovaru {

namespace {

constexpr const char* kExceptionTag = "Exception";

// The tag "Save" and the message "done" give "Save: done".
std::string Line(std::string_view tag, std::string_view message) {
  return std::string(tag) + ": " + std::string(message);
}
std::string GameLine(std::string_view tag, std::string_view message) {
  return "<b>[" + std::string(tag) + "]</b>: " + std::string(message);
}

}  // namespace

void Logger::Log(std::string_view tag, std::string_view message) { engine::LogInfo(Line(tag, message)); }
void Logger::Warning(std::string_view tag, std::string_view message) {
  engine::LogWarning(Line(tag, message));
}
void Logger::Error(std::string_view tag, std::string_view message) { engine::LogError(Line(tag, message)); }
void Logger::Exception(std::string_view text) {
  // The report gets the bare text; the tag is added for the log line alone.
  engine::The<engine::CrashReports>().Send(std::string(text));
  Error(kExceptionTag, text);
}
void Logger::Exception(const std::exception& error) { Exception(std::string_view(error.what())); }

void DebugUtils::SetDebugState(bool on) { engine::The<engine::Log>().Enable(on); }
void DebugUtils::Log(std::string_view tag, std::string_view message) {
  engine::LogInfo(GameLine(tag, message));
}
void DebugUtils::Warning(std::string_view tag, std::string_view message) {
  engine::LogWarning(GameLine(tag, message));
}
void DebugUtils::Error(std::string_view tag, std::string_view message) {
  engine::LogError(GameLine(tag, message));
}
void DebugUtils::Exception(std::string_view text) {
  engine::The<engine::CrashReports>().Send(std::string(text));
  // This is the Error of DebugUtils, so the line has the game's form of tag.
  Error(kExceptionTag, text);
}
void DebugUtils::Exception(const std::exception& error) { Exception(std::string_view(error.what())); }

}  // namespace Tovaru
