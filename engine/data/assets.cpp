/*
 * Lets tests hold back or fail loads by the beginning of an address.
 */
#include "engine/data/assets.h"

namespace engine {

bool AssetGate::IsHeld(std::string_view address) const {
  return std::any_of(held.begin(), held.end(), [&](const auto& each) { return address.starts_with(each); });
}

void AssetGate::FailIfTold(std::string_view address) {
  auto told = std::find_if(failing.begin(), failing.end(),
                           [&](const auto& each) { return address.starts_with(each); });
  if (told == failing.end()) return;
  // One entry serves for one failure: told once for "a", the first matching load throws and the
  // next goes through.
  failing.erase(told);
  throw std::runtime_error("\"" + std::string(address) + "\" failed to load, as the test wanted");
}

}  // namespace engine
