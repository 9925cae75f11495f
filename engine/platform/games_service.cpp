/*
 * Plays a cloud of saved games out of one file in the data folder. Each slot holds a list of
 * versions, and the one played longest counts when it is listed, opened or read. Calls on slots
 * first ask Status, so they need a SignIn in the same run, and a failure set for tests stops them
 * before they touch the file. Changes are saved before the call returns.
 */
#include "engine/platform/games_service.h"

#include "engine/data/digest.h"

namespace engine {

namespace {

// Of equals the first wins, which favours our own version at the front. The list must not be
// empty, since callers dereference the result.
template <class Versions>
auto Longest(Versions& versions) {
  return std::max_element(versions.begin(), versions.end(),
                          [](auto& a, auto& b) { return a.playedSeconds < b.playedSeconds; });
}

template <class T>
Task<GamesAnswer<T>> Give(GamesStatus status, T value = {}) {
  return Task<GamesAnswer<T>>::Done(GamesAnswer<T>{status, std::move(value)});
}

}  // namespace

GamesService::GamesService() : cloud("device/cloud.json") {
  // List, Read and Open count on a slot having at least one version, so empty ones from the file
  // are dropped here.
  std::erase_if(cloud->slots, [](const auto& slot) { return slot.second.empty(); });
}

Task<GamesService::SignInAnswer> GamesService::SignIn() {
  signedIn = refusal.empty();
  return Task<SignInAnswer>::Done(SignInAnswer{signedIn, signedIn ? "Signed in" : refusal});
}

// Not being signed in comes before any failure that was set.
GamesStatus GamesService::Status() const { return signedIn ? failure : GamesStatus::NotSignedIn; }

Task<GamesAnswer<std::vector<CloudSlot>>> GamesService::List() {
  std::vector<CloudSlot> slots;
  if (Status() != GamesStatus::Success) return Give(Status(), slots);
  for (auto& [name, versions] : cloud->slots) {
    const Version& version = *Longest(versions);
    slots.push_back({name, version.description, version.playedSeconds});
  }
  return Give(GamesStatus::Success, slots);
}

Task<GamesAnswer<CloudSlot>> GamesService::Open(std::string name) {
  if (Status() != GamesStatus::Success) return Give<CloudSlot>(Status());
  auto slot = cloud->slots.find(name);
  if (slot == cloud->slots.end()) return Give(GamesStatus::Success, CloudSlot{name});
  auto& versions = slot->second;
  if (versions.size() > 1) {
    // Opening settles the conflict for good: of 300 and 200 seconds just the 300 stays, in the
    // file as well.
    versions = {*Longest(versions)};
    cloud.Save();
  }
  return Give(GamesStatus::Success, CloudSlot{name, versions[0].description, versions[0].playedSeconds});
}

Task<GamesAnswer<std::string>> GamesService::Read(CloudSlot slot) {
  if (Status() != GamesStatus::Success) return Give<std::string>(Status());
  auto kept = cloud->slots.find(slot.name);
  // A slot that was never committed reads as empty, and that is a success.
  if (kept == cloud->slots.end()) return Give<std::string>(GamesStatus::Success);
  return Give(GamesStatus::Success, FromBase64(Longest(kept->second)->data).value_or(""));
}

Task<GamesStatus> GamesService::Commit(CloudSlot slot, std::string data) {
  if (Status() == GamesStatus::Success) {
    auto& versions = cloud->slots[slot.name];
    if (versions.empty()) versions.emplace_back();
    // Versions from other devices stay behind ours, so a longer one still wins at the next Open.
    // Base64 lets data of any bytes be kept as text.
    versions[0] = {slot.description, slot.playedSeconds, ToBase64(data)};
    cloud.Save();
  }
  return Task<GamesStatus>::Done(Status());
}

Task<GamesStatus> GamesService::Delete(CloudSlot slot) {
  // Deleting a slot that is not there succeeds too, without writing the file.
  if (Status() == GamesStatus::Success && cloud->slots.erase(slot.name) > 0) cloud.Save();
  return Task<GamesStatus>::Done(Status());
}

void GamesService::CommitElsewhere(CloudSlot slot, std::string data) {
  cloud->slots[slot.name].push_back({slot.description, slot.playedSeconds, ToBase64(data)});
  cloud.Save();
}

}  // namespace engine
