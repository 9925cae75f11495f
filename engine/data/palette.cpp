/*
 * Fills a table of named colours from the content, if it has one, and resolves names, names with
 * opacity and # notations against it.
 */
#include "engine/data/palette.h"

#include <charconv>

#include "engine/data/content.h"

namespace engine {

Palette::Palette() {
  Content& content = The<Content>();
  if (!content.Has("config/colors.json")) return;
  const Json named = content.ReadJson("config/colors.json");
  for (const auto& [name, value] : named.AsObject()) {
    Set(name, Color::Parse(value.Text()).value_or(kWhite));
  }
}

std::optional<Color> Palette::Find(std::string_view text) const {
  if (text.starts_with('#')) return Color::Parse(text);
  if (size_t space = text.find(' '); space != std::string_view::npos && text.ends_with('%')) {
    // Percent stays -1 when no digits follow the space, and is then refused below. "ink 50%" finds
    // "ink" and halves its alpha.
    int percent = -1;
    std::from_chars(text.data() + space + 1, text.data() + text.size() - 1, percent);
    auto color = Find(text.substr(0, space));
    if (!color || percent < 0 || percent > 100) return std::nullopt;
    return color->WithAlpha(color->a * float(percent) / 100);
  }
  auto at = colors.find(text);
  if (at == colors.end()) return std::nullopt;
  return at->second;
}

}  // namespace engine
