#pragma once
#include "engine/core/task.h"
#include "engine/data/record_file.h"

namespace engine {

// Values that the makers change from afar, and the experiments that a player takes part in. Fetched values
// count from Activate on. Here they come from Publish, which tests and the debug screen use; they are kept in
// the data folder.
class RemoteConfig {
 public:
  enum class Source : int32_t { None, Remote, Default };
  struct Value {
    std::string text;
    Source source = Source::None;
  };
  enum class Status : int32_t { Success, Failure, Pending };
  enum class Reason : int32_t { Invalid, Throttled, Error };
  struct FetchInfo {
    Status status = Status::Pending;
    Reason reason = Reason::Invalid;  // of a failure
  };

  RemoteConfig();
  virtual ~RemoteConfig() = default;

  // Asks again only when the last answer is older than this.
  virtual Task<> Fetch(int64_t maxAgeSeconds);
  virtual FetchInfo LastFetch() const { return lastFetch; }
  virtual Task<bool> Activate();  // false when that changed nothing

  virtual std::vector<std::string> Keys(std::string_view beginning = {}) const;
  virtual Value Get(std::string_view key) const;
  void SetDefaults(std::map<std::string, std::string> values) { defaults = std::move(values); }

  void Publish(std::string key, std::string value);
  void Withdraw(const std::string& key);
  void FailFetches(Reason reason) { failure = reason; }

 private:
  using Values = std::map<std::string, std::string>;
  struct Kept {
    Values published, fetched, active;
    int64_t fetchedAt = 0;

    static void Fields(auto& self, auto& field) {
      field("published", self.published);
      field("fetched", self.fetched);
      field("active", self.active);
      field("fetched_at", self.fetchedAt);
    }
  };
  RecordFile<Kept> kept;
  Values defaults;
  FetchInfo lastFetch;
  std::optional<Reason> failure;
};

}  // namespace engine
