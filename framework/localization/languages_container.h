#pragma once
#include "engine/core/text.h"
#include "engine/data/fields.h"

namespace Tovaru::GameCore {

// The languages that players are offered, in this order.
struct LanguagesContainer {
  struct Language {
    std::string languageCode;                   // as the texts have it
    std::vector<std::string> associationCodes;  // other languages, in lower case, that are shown as this one

    static void Fields(auto& self, auto& field) {
      field("languageCode", self.languageCode, {.required = true});
      field("associationCodes", self.associationCodes);
    }
  };
  std::vector<Language> languages;

  // Which of them stands for a language of the texts.
  std::string GetLanguageCode(std::string_view code) const {
    if (languages.empty()) return std::string(code);
    const std::string lower = engine::ToLower(code);
    for (const Language& each : languages) {
      const auto& others = each.associationCodes;
      const bool isAmong = std::find(others.begin(), others.end(), lower) != others.end();
      if (isAmong || each.languageCode == lower) return each.languageCode;
    }
    return lower;
  }

  static void Fields(auto& self, auto& field) { field("languages", self.languages); }
};

}  // namespace Tovaru::GameCore
