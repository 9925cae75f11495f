/*
 * Reads text styles from JSON, where an entry may start from a named style and change some fields.
 * ReadChanges does this both for the file of named styles and for styles in templates.
 */
#include "engine/render/text_style.h"

#include "engine/data/content.h"

namespace engine {

namespace {

void ReadChanges(const Json& json, TextStyle& value, Reading& reading, const TextStyles& styles) {
  std::string base;
  FieldReader reader(json, reading);
  reader("style", base);
  if (const TextStyle* named = styles.Find(base)) {
    // The whole base is copied first, so that the fields read below can override it.
    value = *named;
  } else if (!base.empty()) {
    reading.Fail(json, "no text style is named \"" + base + "\"; they stand in config/text_styles.json");
  }
  TextStyle::Fields(value, reader);
  reader.Finish();
}

}  // namespace

TextStyles::TextStyles() {
  Content& content = The<Content>();
  if (!content.Has("config/text_styles.json")) return;
  Reading reading(true);
  const Json file = content.ReadJson("config/text_styles.json");
  for (const auto& [name, json] : file.AsObject()) {
    TextStyle style;
    // Passes itself, as the named styles are still being built.
    ReadChanges(json, style, reading, *this);  // a style may build on those above it
    styles.insert_or_assign(name, style);
  }
  content.Report(reading);
}

const TextStyle* TextStyles::Find(std::string_view name) const {
  auto at = styles.find(name);
  return at == styles.end() ? nullptr : &at->second;
}

void Codec<TextStyle>::Read(const Json& json, TextStyle& value, Reading& reading) {
  if (json.IsNothing()) return;
  // A bare "title" is read as { "style": "title" }.
  ReadChanges(json.IsText() ? Json::Object({{"style", json}}) : json, value, reading, The<TextStyles>());
}

// Writes the fields themselves; the name of a base style is not kept.
Json Codec<TextStyle>::Write(const TextStyle& value) {
  Json object = Json::Object();
  FieldWriter writer(object);
  TextStyle::Fields(value, writer);
  return object;
}

}  // namespace engine
