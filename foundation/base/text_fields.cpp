/*
 * Unpacks JSON that is stored as text inside JSON; empty text gives null without a warning, unlike
 * broken text.
 */
#include "foundation/base/text_fields.h"

#include "foundation/base/logger.h"

engine::Json Tovaru::ParseSavedText(const engine::Json& text) {
  if (text.Text().empty()) return {};
  auto parsed = engine::Json::TryParse(text.Text());
  if (!parsed) DebugUtils::Warning("SavedState", "A saved text is no JSON and reads as empty");
  return parsed.value_or(engine::Json());
}
