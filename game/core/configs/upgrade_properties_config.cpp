/*
 * Checks the table of castle properties for what the limits of single fields don't cover. Each
 * level, each property and the whole table answer for themselves with a list of sentences, which
 * is empty when nothing is wrong.
 */
#include "game/core/configs/upgrade_properties_config.h"

#include "engine/core/format.h"

namespace Tovaru::Game {

std::vector<std::string> UpgradePropertyLevelData::FindFaults() const {
  if (formatType >= FormatType::None && formatType <= FormatType::Multiplier) return {};
  return {engine::Format("no number can be shown in the form {0}", formatType)};
}

std::vector<std::string> UpgradePropertyData::FindFaults() const {
  if (!levels.empty()) return {};
  return {"\"" + key.Text() + "\" has no levels"};
}

std::vector<std::string> UpgradePropertiesConfig::FindFaults() const {
  std::vector<std::string> faults;
  // Each missing key adds a sentence of its own, so both can be reported together.
  for (const UnitPropertyKey& key : {UnitPropertyKeys::health, UnitPropertyKeys::damage}) {
    if (!GetProperty(key)) faults.push_back("the castle cannot do without \"" + key.Text() + "\"");
  }
  return faults;
}

}  // namespace Tovaru::Game
