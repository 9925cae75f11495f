/*
 * Moves values through three maps: Publish and Withdraw change the published ones, Fetch copies
 * those to the fetched ones, and Activate copies these to the active ones, which Get and Keys
 * read. Each change is saved at once, but defaults live only in memory.
 */
#include "engine/platform/remote_config.h"

#include "engine/core/clock.h"
#include "engine/core/date.h"

namespace engine {

RemoteConfig::RemoteConfig() : kept("device/remote_config.json") {}

Task<> RemoteConfig::Fetch(int64_t maxAgeSeconds) {
  // A fetchedAt of 0 means that nothing was fetched yet, which is never fresh. A fresh answer
  // counts as success even while fetches are set to fail.
  const bool fresh = kept->fetchedAt > 0 && !HasPassed(maxAgeSeconds, kept->fetchedAt);
  if (!fresh && failure) {
    lastFetch = {Status::Failure, *failure};
  } else {
    lastFetch = {Status::Success};
    if (!fresh) {
      kept->fetched = kept->published;
      kept->fetchedAt = The<WallClock>().UnixSeconds();
      kept.Save();
    }
  }
  return {};
}

Task<bool> RemoteConfig::Activate() {
  const bool changed = kept->active != kept->fetched;
  if (changed) {
    kept->active = kept->fetched;
    kept.Save();
  }
  return Task<bool>::Done(changed);
}

std::vector<std::string> RemoteConfig::Keys(std::string_view beginning) const {
  Values all = kept->active;
  // insert leaves keys that are there already, so each key is listed once, in the map's order.
  all.insert(defaults.begin(), defaults.end());
  std::vector<std::string> keys;
  for (auto& [key, value] : all) {
    if (key.starts_with(beginning)) keys.push_back(key);
  }
  return keys;
}

RemoteConfig::Value RemoteConfig::Get(std::string_view key) const {
  const std::string name(key);
  if (auto at = kept->active.find(name); at != kept->active.end()) return {at->second, Source::Remote};
  if (auto at = defaults.find(name); at != defaults.end()) return {at->second, Source::Default};
  return {};
}

void RemoteConfig::Publish(std::string key, std::string value) {
  kept->published.insert_or_assign(std::move(key), std::move(value));
  kept.Save();
}

void RemoteConfig::Withdraw(const std::string& key) {
  kept->published.erase(key);
  kept.Save();
}

}  // namespace engine
