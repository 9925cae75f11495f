/*
 * Loads the terms of several text sources and finds the text for a key in the current language,
 * with plural forms and fallbacks. Each source has its languages and, for every key, a row of
 * texts in the same order as these. Sources are asked in the order they were loaded, and the first
 * with a text answers. A sheet imported as CSV is laid over a source and kept in the data folder;
 * Load applies it again as long as the digest of the content's texts is still the same.
 */
#include "engine/data/translations.h"

#include "engine/core/clock.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "engine/data/content.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/missed_terms.h"
#include "engine/data/preferences.h"

namespace engine {

namespace {

constexpr std::string_view kLanguageKey = "language";

std::string ContentPath(std::string_view source) { return Format("texts/{0}.json", source); }
std::string ImportPath(std::string_view source) {
  return The<DataFolder>().Path(Format("texts/{0}.json", source));
}

// "pt_BR.UTF-8" as "pt-BR".
std::string CodeOfLocale(std::string_view locale) {
  // Without a "." or "@" the search gives npos, and substr then takes the whole locale.
  return Replace(locale.substr(0, locale.find_first_of(".@")), "_", "-");
}
std::string_view WithoutRegion(std::string_view code) { return code.substr(0, code.find('-')); }

// Where a language stands in a list: itself, else one that differs in the region only.
template <class Allowed>
const Language* FindIn(const std::vector<Language>& languages, std::string_view wanted, Allowed allowed) {
  // The exact pass goes through the whole list first: with pt-PT listed before pt-BR,
  // "pt_BR.UTF-8" still finds pt-BR. Only then does "pt-AO" settle for pt-PT, the first with the
  // same language. The pointer returned leads into `languages` and lasts no longer than its items.
  const std::string code = CodeOfLocale(wanted);
  for (const Language& each : languages) {
    if (allowed(each) && (EqualsIgnoringCase(each.code, code) || EqualsIgnoringCase(each.name, wanted)))
      return &each;
  }
  for (const Language& each : languages) {
    if (allowed(each) && EqualsIgnoringCase(WithoutRegion(each.code), WithoutRegion(code))) return &each;
  }
  return nullptr;
}

// This only reports. Both texts stay, and Translations::Find takes that of the earlier source.
void ReportShared(const TextSource& first, const TextSource& second) {
  for (const auto& [key, texts] : second.Terms()) {
    if (!first.Terms().contains(key)) continue;
    LogError(Format("The term \"{0}\" stands in texts/{1} and in texts/{2}", key, first.name, second.name));
  }
}

using Row = std::vector<std::string>;

std::vector<Row> ReadCsv(std::string_view csv) {
  if (csv.starts_with("\xEF\xBB\xBF")) csv.remove_prefix(3);
  // There is at least one row, and every row has at least one cell, so Apply can use rows[0] and
  // row[0] unchecked. A line break at the end leaves a last row with one empty cell, which Apply
  // skips for its empty key.
  std::vector<Row> rows(1, Row(1));
  bool quoted = false;
  for (size_t i = 0; i < csv.size(); ++i) {
    const char c = csv[i];
    std::string& cell = rows.back().back();
    if (quoted) {
      if (c != '"') {
        // Within quotes, commas and line breaks belong to the cell.
        cell += c;
      } else if (i + 1 < csv.size() && csv[i + 1] == '"') {
        // Two quotes within quotes stand for one: "say ""hi""" gives say "hi".
        cell += csv[++i];
      } else {
        quoted = false;
      }
    } else if (c == '"') {
      quoted = true;
    } else if (c == ',') {
      rows.back().emplace_back();
    } else if (c == '\n') {
      rows.emplace_back(1);
    } else if (c != '\r') {
      cell += c;
    }
  }
  return rows;
}

// The first value that begins with a digit; there is no form for "1.5K".
std::optional<int64_t> CountIn(std::span<const FormatValue> values) {
  for (const FormatValue& value : values) {
    const std::string text = ToText(value);
    // The first digit must be at 0, or at 1 after a minus: "-5" counts, "Level 3" does not. The
    // search ends at the first such value, whatever ParseNumber makes of it.
    if (text.find_first_of("0123456789") == size_t(text.starts_with('-'))) return ParseNumber<int64_t>(text);
  }
  return {};
}

}  // namespace

// ---- One source ----

const Language* TextSource::FindLanguage(std::string_view wanted) const {
  return FindIn(languages, wanted, [](const Language& each) { return each.enabled; });
}

TextSource TextSource::Load(const std::string& name) {
  struct Layout {
    std::vector<Language> languages;
    std::string sheet;
    Json terms;
    static void Fields(Layout& self, FieldReader& field) {
      field("languages", self.languages, {.required = true});
      field("sheet", self.sheet);
      field("terms", self.terms);
    }
  };
  Content& content = The<Content>();
  Layout layout = content.ReadRecord<Layout>(ContentPath(name));
  TextSource source;
  source.name = name;
  source.sheet = std::move(layout.sheet);
  // Must come before AddTerms, which sizes each row by the languages and looks up its columns in
  // them.
  source.languages = std::move(layout.languages);
  Reading reading(true);
  source.AddTerms(layout.terms, reading);
  // The digest covers the main file and then the topic files in the order they are listed, so a
  // change in any of them makes an import kept earlier lapse.
  std::string all = content.Read(ContentPath(name));
  for (const std::string& path : content.List("texts/" + name, ".json")) {
    try {
      source.AddTerms(content.ReadJson(path), reading);
      all += content.Read(path);
    } catch (...) {
      LogCaught("The texts of " + path + " cannot be loaded");
    }
  }
  source.digest = Md5Hex(all);
  content.Report(reading);
  return source;
}

void TextSource::AddTerms(const Json& topic, Reading& reading) {
  for (const auto& [key, texts] : topic.AsObject()) {
    // A new key gets one empty text for each language. A key that is there already keeps its first
    // texts, and the later ones are reported.
    const auto [term, isNew] = terms.try_emplace(key, languages.size());
    if (!isNew) {
      reading.Fail(texts, "the term \"" + key + "\" stands in another file too");
      continue;
    }
    if (!texts.IsObject()) reading.Fail(texts, "expected a text for each language");
    for (const auto& [code, text] : texts.AsObject()) {
      const auto column =
          std::find_if(languages.begin(), languages.end(), [&](auto& each) { return each.code == code; });
      if (column == languages.end()) {
        reading.Fail(texts, "the term has a text in \"" + code + "\", which is not among the languages");
      } else {
        ReadInto(text, term->second[size_t(column - languages.begin())], reading);
      }
    }
  }
}

bool TextSource::Apply(std::string_view csv) {
  const std::vector<Row> rows = ReadCsv(csv);
  std::vector<std::pair<size_t, size_t>> columns;  // in the sheet, in the terms
  // Column 0 holds the keys. The others may stand in any order and be headed by code or name;
  // those that match no language are ignored.
  for (size_t i = 1; i < rows[0].size(); ++i) {
    for (size_t j = 0; j < languages.size(); ++j) {
      const std::string_view title = Trim(rows[0][i]);
      if (title == languages[j].code || title == languages[j].name) columns.emplace_back(i, j);
    }
  }
  // Thrown before any term is touched, so a wrong sheet leaves the source as it was.
  if (columns.empty())
    throw std::runtime_error("The first row of the sheet for \"" + name + "\" names no known language");
  bool changed = false;
  for (const Row& row : std::span(rows).subspan(1)) {
    const std::string key(Trim(row[0]));
    if (key.empty()) continue;
    // A key that only the sheet has is added here with an empty row, which resize brings to one
    // text for each language.
    std::vector<std::string>& texts = terms[key];
    texts.resize(languages.size());
    for (auto [from, to] : columns) {
      // A short row or an empty cell means no news, not a deletion: the text that was there stays.
      if (from >= row.size() || row[from].empty() || row[from] == texts[to]) continue;
      texts[to] = row[from];
      changed = true;
    }
  }
  return changed;
}

const std::string* TextSource::Find(const std::string& key, std::string_view code) const {
  const auto term = terms.find(key);
  if (term == terms.end()) return nullptr;
  // Languages that are not enabled are found here too, unlike in FindLanguage, so their texts can
  // still serve as a fallback.
  const Language* language = FindIn(languages, code, [](const Language&) { return true; });
  if (!language) return nullptr;
  // FindIn points into `languages`, so the distance from its start is the column in the row.
  const std::string& text = term->second[size_t(language - languages.data())];
  // An empty text counts as missing, so that callers go on to the next source or language.
  return text.empty() ? nullptr : &text;
}

// ---- All of them ----

void Translations::Load(const std::vector<std::string>& names) {
  sources.clear();
  for (const std::string& name : names) {
    try {
      TextSource source = TextSource::Load(name);
      for (const TextSource& earlier : sources) ReportShared(earlier, source);
      sources.push_back(std::move(source));
    } catch (...) {
      LogCaught("The texts of \"" + name + "\" cannot be loaded");
      // Without this, sources.back() below would be the source before, or none at all.
      continue;
    }
    try {
      if (!The<DataFolder>().IsSet()) continue;
      const auto kept = ReadFile(ImportPath(name));
      if (!kept) continue;
      const Json imported = Json::Parse(*kept);
      // The kept sheet was laid over texts with the digest "over". If the content has changed
      // since, the sheet is left alone and the texts of the content count.
      const bool stillNewer = imported["over"].Text() == sources.back().digest;
      if (stillNewer) sources.back().Apply(imported["csv"].Text());
    } catch (...) {
      LogCaught("The newer texts of \"" + name + "\" cannot be used");
    }
  }
  const Language* language = nullptr;
  // The language the player chose comes before that of the device. If neither is found, the first
  // enabled one of the sources is taken.
  for (const std::string& wanted : {The<Preferences>().GetText(kLanguageKey), deviceLocale}) {
    if (!language && !wanted.empty()) language = FindLanguage(wanted);
  }
  for (const TextSource& source : sources) {
    for (const Language& each : source.languages) {
      if (!language && each.enabled) language = &each;
    }
  }
  // A copy, as `language` points into `sources`, which the next Load clears. Without any enabled
  // language it is a default Language.
  current = language ? *language : Language();
  changed.Raise();
}

const Language* Translations::FindLanguage(std::string_view wanted) const {
  for (const TextSource& source : sources) {
    if (const Language* found = source.FindLanguage(wanted)) return found;
  }
  return nullptr;
}

bool Translations::SetLanguage(std::string_view wanted, bool remember) {
  const Language* found = FindLanguage(wanted);
  if (!found) return false;
  current = *found;
  // Load reads the same key at the next start. Without `remember` the choice lasts only until the
  // next Load or SetLanguage.
  if (remember) {
    The<Preferences>().SetText(kLanguageKey, current.code);
    The<Preferences>().Flush();
  }
  changed.Raise();
  return true;
}

const std::string* Translations::Find(const std::string& key, std::string_view code) const {
  for (const TextSource& source : sources) {
    if (const std::string* text = source.Find(key, code)) return text;
  }
  return nullptr;
}

std::string Translations::Get(std::string_view key, std::span<const FormatValue> values,
                              std::string_view language) const {
  const std::string name(key);
  const std::optional<int64_t> number = CountIn(values);
  // With the number 3 and the key "coins", Russian looks for "coins#few" and then "coins". The
  // form is worked out anew for each language tried, as the same 3 is "other" in English.
  auto find = [&](std::string_view code) {
    const std::string* text = nullptr;
    if (number) text = Find(Format("{0}#{1}", name, PluralForm(code, *number)), code);
    return text ? text : Find(name, code);
  };
  // A language that is unknown or not enabled is treated like none given, and the current one
  // serves.
  const Language* wanted = language.empty() ? nullptr : FindLanguage(language);
  const std::string* text = find(wanted ? wanted->code : current.code);
  // Last resort: any language that has the key, in the order of the sources and their languages.
  for (const TextSource& source : sources) {
    for (const Language& each : source.languages) {
      if (!text) text = find(each.code);
    }
  }
  if (!text) {
    // FindThe is used, not The, so that keys are noted only where somebody has asked for
    // MissedTerms before.
    if (auto* missed = FindThe<MissedTerms>()) missed->keys.insert(name);
    return name;
  }
  // Without values the text is returned as it stands, with any placeholders in it.
  return values.empty() ? *text : FormatAll(*text, values);
}

// Looks in the current language only, without the fallbacks of Get. A term that has nothing but
// "coins#one" does not count as "coins".
bool Translations::Has(std::string_view key) const { return Find(std::string(key), current.code); }

std::string Translations::ImportTimeKey(std::string_view source) {
  return Format("texts_imported_{0}", source);
}

bool Translations::Import(std::string_view name, std::string_view csv) {
  const auto source =
      std::find_if(sources.begin(), sources.end(), [&](auto& each) { return each.name == name; });
  if (source == sources.end())
    throw std::runtime_error("There is no text source \"" + std::string(name) + "\"");
  // Comes before the file is written, so a sheet that Apply refuses is not kept either.
  const bool anythingNew = source->Apply(csv);
  if (The<DataFolder>().IsSet()) {
    // Apply does not touch the digest, so "over" still names the texts of the content, which is
    // what Load compares.
    const Json kept = Json::Object({{"over", source->digest}, {"csv", csv}});
    WriteFileSafely(ImportPath(name), kept.Write());
  }
  // The date is noted even when the sheet brought nothing new.
  The<Preferences>().SetText(ImportTimeKey(name),
                             ToText(LocalDate(The<WallClock>().UnixSeconds()), kSortableDate));
  The<Preferences>().Flush();
  if (anythingNew) changed.Raise();
  return anythingNew;
}

// ---- Plural forms ----

std::string_view PluralForm(std::string_view languageCode, int64_t number) {
  const std::string_view language = WithoutRegion(languageCode);
  auto among = [&](std::initializer_list<std::string_view> codes) {
    return std::find(codes.begin(), codes.end(), language) != codes.end();
  };
  // Subtracting as unsigned gives the right amount even for INT64_MIN, whose negation does not fit
  // int64_t.
  const uint64_t n = number < 0 ? 0 - uint64_t(number) : uint64_t(number);
  const uint64_t ten = n % 10, hundred = n % 100;
  // Only the last two digits decide: 112 has hundred == 12 and counts as a teen, 121 does not.
  const bool teen = hundred >= 11 && hundred <= 19;
  const bool fewEnding = ten >= 2 && ten <= 4 && !teen;

  if (among({"ja", "ko", "zh", "th", "vi", "id", "ms", "lo", "my", "km"})) return "other";
  if (among({"fr", "pt", "hi", "bn", "fa", "gu", "kn", "hy", "am", "zu"})) return n <= 1 ? "one" : "other";
  // 21 is "one", 22 "few", but 11, 12 and 25 are "many".
  if (among({"ru", "uk", "be"})) return ten == 1 && !teen ? "one" : fewEnding ? "few" : "many";
  if (among({"sr", "hr", "bs"})) return ten == 1 && !teen ? "one" : fewEnding ? "few" : "other";
  // Unlike in Russian, only 1 itself is "one": 21 is "many", while 22 is "few".
  if (language == "pl") return n == 1 ? "one" : fewEnding ? "few" : "many";
  if (among({"cs", "sk"})) return n == 1 ? "one" : n >= 2 && n <= 4 ? "few" : "other";
  if (language == "lt") return teen || ten == 0 ? "other" : ten == 1 ? "one" : "few";
  // 10, 11 and 20 are "zero", 21 is "one" and 22 "other".
  if (language == "lv") return teen || ten == 0 ? "zero" : ten == 1 ? "one" : "other";
  // 0, 2 to 19 and 101 to 119 are "few", 20 and 100 "other".
  if (language == "ro") return n == 1 ? "one" : n == 0 || (hundred >= 1 && hundred <= 19) ? "few" : "other";
  if (language == "sl")
    return hundred == 1 ? "one" : hundred == 2 ? "two" : hundred == 3 || hundred == 4 ? "few" : "other";
  if (language == "he") return n == 1 ? "one" : n == 2 ? "two" : "other";
  if (language == "ar") {
    if (n <= 2) return n == 0 ? "zero" : n == 1 ? "one" : "two";
    // 103 is "few" and 111 "many"; 100, 101 and 102 are left for "other", as the line above takes
    // only 0, 1 and 2 themselves.
    return hundred >= 3 && hundred <= 10 ? "few" : hundred >= 11 ? "many" : "other";
  }
  return n == 1 ? "one" : "other";
}

}  // namespace engine
