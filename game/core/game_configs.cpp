/*
 * Lines up the texts that a configuration can be read from, and deals with the outcome: no
 * readable copy throws, while a refused better one is logged and remembered for HasGivenWay.
 */
#include "game/core/game_configs.h"

#include "foundation/base/json_patch.h"
#include "foundation/base/logger.h"
#include "framework/core/start_services.h"

namespace Tovaru::Game {

std::vector<GameCore::RemoteCopy> GameConfigs::CopiesOf(const std::string& name) const {
  std::vector<GameCore::RemoteCopy> copies = GameCore::CopiesOfRemoteFile(storage, name + ".json");
  const auto* tests = storage.GetFeature<GameCore::ISplitTesting>();
  const auto patch = tests && tests->HasExperiments() ? tests->GetValue(name + "_patch") : std::nullopt;
  if (patch && !patch->empty() && !copies.empty()) {
    auto patched = GameCore::JsonPatching::JsonPatcher::ApplyToText(copies[0].text, *patch);
    // The patch applies to the best copy, and its result goes in front of it. The unpatched text
    // stays next in line, in case the patched one turns out unsound.
    if (patched.IsSuccess()) copies.insert(copies.begin(), {patched.StringResult()});
  }
  return copies;
}

void GameConfigs::Refuse(const std::string& name) {
  throw std::runtime_error("The configuration \"" + name + "\" is missing, or no copy of it can be read");
}

void GameConfigs::Report(Kept& kept, const std::string& name, const std::string& fault) {
  if (fault.empty()) return;
  kept.givenWay.push_back(name);
  DebugUtils::Warning("GameConfigs", "An older copy of \"" + name + "\" counts: " + fault);
}

}  // namespace Tovaru::Game
