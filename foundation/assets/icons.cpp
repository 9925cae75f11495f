/*
 * Reads icons from profile JSON, treating text that does not parse like JSON that holds nothing.
 */
#include "foundation/assets/icons.h"

using engine::Json;

namespace Tovaru::GameCore {

Icon ReadIcon(const Json& json, Icon otherwise) {
  if (json.IsNothing()) return otherwise;
  // A missing "t" reads as 0 and so counts as predefined.
  return {json["t"].AsInt() == Icon::kPredefined ? json["id"].AsInt() : 0};
}

Icon ParseIcon(std::string_view text, Icon otherwise) {
  return ReadIcon(Json::TryParse(text).value_or(Json()), otherwise);
}

}  // namespace Tovaru::GameCore
