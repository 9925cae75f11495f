/*
 * Collects log lines through a subscription and filters them anew on each query, so an error that
 * is allowed only after it was logged still drops out.
 */
#include "engine/testing/log_watch.h"

#include "engine/core/context.h"

namespace engine {

void LogWatch::Listen() {
  listening = The<Log>().OnLine().Subscribe([this](const LogLine& line) { lines.push_back(line); });
}

std::vector<std::string> LogWatch::Errors() const {
  std::vector<std::string> errors;
  for (const LogLine& line : lines) {
    if (line.level == LogLevel::Error) errors.push_back(line.text);
  }
  return errors;
}

std::vector<std::string> LogWatch::UnexpectedErrors() const {
  std::vector<std::string> errors = Errors();
  // One part removes every error that contains it, however often it was logged.
  for (const std::string& part : allowed)
    std::erase_if(errors, [&](const std::string& error) { return error.find(part) != std::string::npos; });
  return errors;
}

}  // namespace engine
