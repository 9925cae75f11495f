/*
 * Holds the conversions that the templates in the header call for single members. Most check the
 * kind first and leave the field alone if it does not fit.
 */
#include "clans/core/model/wire.h"

#include "engine/core/text.h"

using engine::Json;

namespace Tovaru::Clans::Wire {

std::vector<const Json*> Children(const Json& json) {
  // The pointers lead into json, which has to outlive the result.
  std::vector<const Json*> children;
  for (const Json& item : json.AsList()) children.push_back(&item);
  for (const Json::Member& member : json.AsObject()) children.push_back(&member.value);
  return children;
}

bool Flag(const Json& json) {
  if (!json.IsText()) return json.AsBool();
  // Numbers are tried first, so "0" is false though it is a text that is not empty.
  if (const auto number = engine::ParseNumber<int64_t>(json.Text())) return *number != 0;
  return !json.Text().empty() && !engine::EqualsIgnoringCase(json.Text(), "false");
}

void Take(const Json& json, bool& value) {
  if (IsValue(json)) value = Flag(json);
}

void Take(const Json& json, std::string& value) {
  if (IsValue(json)) value = json.AsText();
}

void Take(const Json& json, GameCore::Icon& value) {
  using namespace GameCore;
  // There is no check of the kind here, so an absent icon overwrites the old one with the default.
  value = json.IsText() ? ParseIcon(json.Text(), kDefaultIcon) : ReadIcon(json, kDefaultIcon);
}

void Take(const Json& json, Json& value) {
  if (!json.IsNothing()) value = json;
}

}  // namespace Tovaru::Clans::Wire
