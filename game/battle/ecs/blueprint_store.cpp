/*
 * Does the store's work that doesn't depend on the type of the data: keeping it, finding it,
 * reading files and reporting faults. The templates in the header call Keep before they read any
 * fields. That way, files that refer to each other in circles find the object already there.
 */
#include "game/battle/ecs/blueprint_store.h"

namespace Tovaru::Game::Blueprints {

BlueprintData& BlueprintStore::Keep(std::string name, std::unique_ptr<BlueprintData> data) {
  // Data written in place has no name and can't be looked up. The raw pointer outlives growth of
  // entries, since only the unique_ptr moves.
  if (!name.empty()) byName[name] = data.get();
  return *entries.emplace_back(Entry{std::move(name), std::move(data)}).data;
}

const BlueprintData* BlueprintStore::Find(const std::string& name) const {
  auto at = byName.find(name);
  return at == byName.end() ? nullptr : at->second;
}

const std::string& BlueprintStore::NameOf(const BlueprintData& data) const {
  auto at = std::find_if(entries.begin(), entries.end(),
                         [&](const Entry& each) { return each.data.get() == &data; });
  if (at == entries.end()) throw std::invalid_argument("Blueprint data " + data.id + " is not in the store");
  return at->name;
}

std::optional<engine::Json> BlueprintStore::ReadFile(const std::string& name, const engine::Json& where,
                                                     engine::Reading& reading) {
  const std::string path = "assets/battle/" + name + ".json";
  try {
    return The<engine::Content>().ReadJson(path);
  } catch (const std::exception& error) {
    // A file that can't be read becomes a fault at the place that referred to it, and reading goes
    // on.
    reading.Fail(where, error.what());
    return std::nullopt;
  }
}

void BlueprintStore::Refuse(const std::string& name, const engine::Fault& fault) {
  throw std::invalid_argument(name + ":" + std::to_string(fault.line) + ": " + fault.message);
}

}  // namespace Tovaru::Game::Blueprints
