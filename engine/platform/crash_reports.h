#pragma once
#include "engine/data/record_file.h"

namespace engine {

// Failures that the game survived, with what the player did before. They are kept in the data folder, the
// latest hundred, to be read or sent along.
class CrashReports {
 public:
  struct Report {
    int64_t time = 0;  // Unix seconds
    std::string user;
    std::string message;
    std::string stack;
    std::vector<std::string> breadcrumbs;  // the last ones before it, oldest first

    static void Fields(auto& self, auto& field) {
      field("time", self.time);
      field("user", self.user);
      field("message", self.message);
      field("stack", self.stack);
      field("breadcrumbs", self.breadcrumbs);
    }
  };

  CrashReports();
  virtual ~CrashReports() = default;

  virtual void SetUser(std::string id) { user = std::move(id); }
  virtual void LeaveBreadcrumb(std::string text);
  virtual void Send(std::string message, std::string stack = {});
  const std::vector<Report>& Sent() const { return kept->reports; }

 private:
  struct Kept {
    std::vector<Report> reports;

    static void Fields(auto& self, auto& field) { field("reports", self.reports); }
  };
  RecordFile<Kept> kept;
  std::string user;
  std::vector<std::string> breadcrumbs;
};

}  // namespace engine
