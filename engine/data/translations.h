#pragma once
#include "engine/core/context.h"
#include "engine/core/event.h"
#include "engine/core/format.h"

namespace engine {

class Json;
class Reading;

struct Language {
  std::string code;  // "en", "pt-BR"
  std::string name;  // "English"
  bool enabled = true;

  static void Fields(auto& self, auto& field) {
    field("code", self.code, {.required = true});
    field("name", self.name, {.required = true});
    field("enabled", self.enabled);
  }
};

// A sheet of texts in several languages. content/texts/NAME.json says which:
//
//   { "languages": [{ "code": "en", "name": "English" }, { "code": "ru", "name": "Russian" }],
//     "sheet": "https://example.org/texts.csv" }
//
// Its terms stand in the files below content/texts/NAME/, one file a topic (a few may stand under "terms"):
//
//   { "HUB_BATTLE": { "en": "Battle", "ru": "В бой" },
//     "PLURAL_DAYS": { "en": "{0} days", "ru": "{0} дня" },
//     "PLURAL_DAYS#one": { "en": "{0} day", "ru": "{0} день" },
//     "PLURAL_DAYS#many": { "ru": "{0} дней" } }
//
// The plural forms zero, one, two, few and many may have texts of their own; the plain one is for the rest.
class TextSource {
 public:
  // The texts of each term, in the order of the languages.
  using TermTable = std::unordered_map<std::string, std::vector<std::string>>;
  // What is wrong in a file is logged and costs that term or topic. Throws when there is no such source.
  static TextSource Load(const std::string& name);
  const TermTable& Terms() const { return terms; }

  std::string name;
  std::string sheet;  // the address of newer texts as CSV; empty when there are none
  std::vector<Language> languages;

  // By code, name or a device's locale; "en_GB.UTF-8" also finds "en". Passes over what is switched off.
  const Language* FindLanguage(std::string_view wanted) const;

 private:
  friend class Translations;
  void AddTerms(const Json& topic, Reading& reading);
  bool Apply(std::string_view csv);
  const std::string* Find(const std::string& key, std::string_view code) const;
  TermTable terms;
  std::string digest;  // of all its files: imported texts are newer than these
};

// All texts of the game, and the language that the player reads them in.
class Translations {
 public:
  // The language to begin with as long as the player has chosen none. Told before the sources are loaded.
  void SetDeviceLocale(std::string locale) { deviceLocale = std::move(locale); }
  // Takes these sources in place of the earlier ones, each with the newer terms imported for it.
  void Load(const std::vector<std::string>& names);
  const std::vector<TextSource>& Sources() const { return sources; }

  const Language& Current() const { return current; }
  const Language* FindLanguage(std::string_view wanted) const;  // in the first source that has it
  // False when no source offers it. Remembered is what the player chose himself.
  bool SetLanguage(std::string_view wanted, bool remember = true);

  // In the current language, or in another one. What is not translated is shown in the first language that
  // has it, and an unknown key as itself. The first number decides the plural form.
  std::string Get(std::string_view key, std::span<const FormatValue> values = {},
                  std::string_view language = {}) const;
  bool Has(std::string_view key) const;  // in the current language

  // Newer terms for a source, as a sheet gives them: a row for each term with its key first, and a first row
  // that names the languages. They are kept until the game itself brings other texts. Says whether anything
  // changed; throws std::runtime_error for what is no such sheet.
  bool Import(std::string_view source, std::string_view csv);
  // The preference that tells when a source was last imported, in local time: "2024-05-01T10:20:30".
  static std::string ImportTimeKey(std::string_view source);

  const Event<>& OnChanged() const { return changed; }  // another language, or other texts

 private:
  const std::string* Find(const std::string& key, std::string_view code) const;
  std::string deviceLocale;
  std::vector<TextSource> sources;
  Language current;
  EventSource<> changed;
};

// The text for a key in the player's language: Translate("HUB_BATTLE"), Translate("PLURAL_DAYS", 5).
template <class... Values>
std::string Translate(std::string_view key, const Values&... values) {
  const std::array<FormatValue, sizeof...(Values)> list{FormatValue(values)...};
  return The<Translations>().Get(key, list);
}

// The plural form of a whole number in a language: "zero", "one", "two", "few", "many" or "other".
std::string_view PluralForm(std::string_view languageCode, int64_t number);

}  // namespace engine
