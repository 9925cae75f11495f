#pragma once
#include "engine/core/log.h"

namespace engine {

// Keeps what is logged, and knows which errors were meant to happen.
class LogWatch {
 public:
  void Listen();  // to the current context, in place of an earlier one
  // Every one with this in its text.
  void AllowError(std::string part) { allowed.push_back(std::move(part)); }

  const std::vector<LogLine>& Lines() const { return lines; }
  std::vector<std::string> Errors() const;
  std::vector<std::string> UnexpectedErrors() const;

 private:
  std::vector<LogLine> lines;
  std::vector<std::string> allowed;
  Subscription listening;
};

}  // namespace engine
