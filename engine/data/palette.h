#pragma once
#include "engine/core/geometry.h"

namespace engine {

// The colours that have names, so that each stands once: "ink", "paper", "gold" and so on.
class Palette {
 public:
  Palette();  // content/config/colors.json
  void Set(std::string name, Color color) { colors.insert_or_assign(std::move(name), color); }
  // By name, by name with opacity ("ink 50%"), or "#RRGGBB[AA]".
  std::optional<Color> Find(std::string_view text) const;

 private:
  std::map<std::string, Color, std::less<>> colors;
};

}  // namespace engine
