/*
 * Keeps reports in two lists in memory and the profile in a data file, which is written again
 * after each batch of changes.
 */
#include "engine/platform/analytics.h"

namespace engine {

namespace {

void Remember(std::vector<Analytics::Report>& list, std::string name, Json details) {
  static constexpr size_t kMost = 200;
  // At 200 entries the oldest goes before the new one comes, so the list stays at 200.
  if (list.size() == kMost) list.erase(list.begin());
  list.push_back({std::move(name), std::move(details)});
}

}  // namespace

Analytics::Analytics() : kept("device/analytics.json") {}

void Analytics::Send(std::string name, Json parameters) {
  Remember(events, std::move(name), std::move(parameters));
}

void Analytics::SendSpecial(std::string kind, Json details) {
  Remember(specials, std::move(kind), std::move(details));
}

void Analytics::SendProfile(const std::vector<ProfileChange>& changes) {
  for (const ProfileChange& change : changes) {
    const bool add = change.kind == ProfileChange::Kind::Add;
    // A name not there yet counts from 0, so adding 2 and later 1 gives 3.
    const double before = add ? kept->profile[change.name].AsDouble() : 0;
    kept->profile.Set(change.name, add ? Json(before + change.value.AsDouble()) : change.value);
  }
  kept.Save();
}

void Analytics::SetProfileId(std::string id) {
  kept->profileId = std::move(id);
  kept.Save();
}

}  // namespace engine
