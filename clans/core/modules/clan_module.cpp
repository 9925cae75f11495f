/*
 * Passes saving, loading and the start of the game on to the modules in the order they were added.
 * Sections without a module are held in between, so that a load followed by a save does not lose
 * them.
 */
#include "clans/core/modules/clan_module.h"

namespace Tovaru::Clans {

ClanModules::~ClanModules() {
  while (!modules.empty()) modules.pop_back();  // later ones may use earlier ones
}

bool ClanModules::Has(std::string_view saveKey) const {
  return std::any_of(modules.begin(), modules.end(),
                     [&](auto& module) { return module->SaveKey() == saveKey; });
}

void ClanModules::OnGameConnected() {
  for (const auto& module : modules) module->OnGameConnected();
}

void ClanModules::ToJson(engine::Json& section) const {
  for (const auto& module : modules) section.Set(module->SaveKey(), module->ToJson());
  for (const auto& [key, kept] : unread.AsObject()) {
    // A module's own section wins over a kept one with the same key.
    if (!section.Has(key)) section.Set(key, kept);
  }
}

void ClanModules::FromJson(const engine::Json& section) {
  for (const auto& [key, value] : section.AsObject()) {
    // Modules have to be added before this, or their sections count as unread.
    if (value.IsObject() && !Has(key)) unread.Set(key, value);
  }
  for (const auto& module : modules) {
    if (const engine::Json& own = section[module->SaveKey()]; !own.IsNothing()) module->FromJson(own);
  }
}

}  // namespace Tovaru::Clans
