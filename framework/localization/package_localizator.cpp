/*
 * Answers from the shared Translations and lays newer texts from remote sheets over them. The
 * class has no state of its own: languages and texts live in Translations, the dates and versions
 * of imports in Preferences. UpdateLanguages lets CheckCanUpdateSource pick the sources that are
 * due and joins one Update for each of them into a single task. When the server has nothing newer,
 * Update still notes the date, so the next check counts from then.
 */
#include "framework/localization/package_localizator.h"

#include "engine/core/clock.h"
#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/wait.h"
#include "engine/data/digest.h"
#include "engine/data/preferences.h"
#include "engine/data/translations.h"
#include "engine/net/http.h"
#include "engine/platform/device.h"
#include "foundation/base/logger.h"
#include "foundation/net/server_address.h"

using engine::Language;
using engine::Task;
using engine::TextSource;
using engine::The;
using engine::Translations;

namespace Tovaru::Localization {

namespace {

constexpr const char* kLogTag = "PackageLocalizator";
constexpr int64_t kDay = 86400;

// Imported texts do not outlive the version of the game that they were laid over.
std::string SheetVersionKey(const std::string& source) {
  // After an update of the game this key is new and holds nothing, so the next request names no
  // version and asks for the whole sheet.
  return "texts_version_" + source + "_" + The<engine::Application>().version;
}

// Never throws, and is over within the time limit of a request. Unless it is forced, it tells the server
// which sheet it has, and gets an empty answer when that still is the newest.
Task<> Update(std::string source, std::string sheet, bool isForced) {
  // The strings are parameters by value because the coroutine can go on after the loop that called
  // it has ended.
  auto& preferences = The<engine::Preferences>();
  const std::string version = isForced ? "" : preferences.GetText(SheetVersionKey(source));
  engine::HttpFields query;
  if (!version.empty()) query.emplace_back("version", version);
  engine::HttpReply reply =
      co_await The<engine::Http>().Fetch(engine::HttpRequest::Get(WholeAddress(sheet), query));
  // Texts, version and date stay as they were, so the source is as due as before and a later start
  // tries again.
  if (!reply.IsDone()) {
    Logger::Warning(kLogTag, "There are no newer texts for " + source + ": " + reply.error);
    co_return;
  }
  try {
    // An empty answer is good news only if a version was named. Otherwise it goes on to Import and
    // ends up in the log as unusable.
    if (reply.body.empty() && !version.empty()) {
      const engine::Date now = engine::LocalDate(The<engine::WallClock>().UnixSeconds());
      preferences.SetText(Translations::ImportTimeKey(source), engine::ToText(now, engine::kSortableDate));
    } else {
      // Import comes first: if it throws, the digest is not stored, and the server is never told
      // that the game has a sheet it could not use.
      The<Translations>().Import(source, reply.body);
      preferences.SetText(SheetVersionKey(source), engine::Md5Hex(reply.body));
    }
    preferences.Flush();
  } catch (const std::exception& error) {
    Logger::Error(kLogTag, "The newer texts for " + source + " cannot be used: " + error.what());
  }
}

// Null when no language is enabled. The pointer leads into the source's own list, so it must not
// be kept past a change of that list.
const Language* FirstEnabled(const TextSource& source) {
  auto at =
      std::find_if(source.languages.begin(), source.languages.end(), [](auto& each) { return each.enabled; });
  return at == source.languages.end() ? nullptr : &*at;
}

}  // namespace

const engine::Event<>& PackageLocalizator::OnTextsChanged() const { return The<Translations>().OnChanged(); }
std::string PackageLocalizator::CurrentLanguageCode() const { return The<Translations>().Current().code; }
void PackageLocalizator::SetCurrentLanguageCode(const std::string& code) {
  The<Translations>().SetLanguage(code);
}

std::string PackageLocalizator::AvailableSystemLanguage() const {
  const Translations& texts = The<Translations>();
  if (const Language* own = texts.FindLanguage(The<engine::Locale>().name)) return own->code;
  for (const TextSource& source : texts.Sources()) {
    if (const Language* first = FirstEnabled(source)) return first->code;
  }
  // No source has an enabled language.
  return {};
}

std::string PackageLocalizator::Get(std::string_view key, Values values, Modificator modificator,
                                    std::string_view language) const {
  // The letters are changed after the values are filled in, so with ToUpper a value "gold" shows
  // as "GOLD" too.
  return Modify(The<Translations>().Get(key, values, language), modificator);
}

std::string PackageLocalizator::GetApplicationName(std::string_view language) const {
  constexpr const char* kKey = "APPLICATION_NAME";
  // A text that is missing comes back as its key, which is the sign to use the application's own
  // name.
  const std::string name = The<Translations>().Get(kKey, {}, language);
  return name == kKey ? The<engine::Application>().name : name;
}

bool PackageLocalizator::HasTranslation(std::string_view key) const { return The<Translations>().Has(key); }

void PackageLocalizator::FixCurrentLanguage() {
  Translations& texts = The<Translations>();
  const auto& sources = texts.Sources();
  const auto count = std::count_if(sources.begin(), sources.end(), [&](const TextSource& source) {
    return source.FindLanguage(texts.Current().code) != nullptr;
  });
  // Only a language that some sources have and others lack is replaced; one that none of them has
  // is left alone. With no sources the count is 0 as well, so front() below has an element.
  if (count == 0 || size_t(count) == sources.size()) return;
  if (const Language* first = FirstEnabled(sources.front())) texts.SetLanguage(first->code, false);
}

std::vector<std::string> PackageLocalizator::GetActiveLanguageCodeList() const {
  const auto& sources = The<Translations>().Sources();
  std::vector<std::string> codes;
  // Needed for front() and for size() - 1 below, which would wrap around at zero.
  if (sources.empty()) return codes;
  for (const Language& language : sources.front().languages) {
    // With a single source the index is min(1, 0) = 0: the list is compared with itself and its
    // enabled languages all pass.
    const auto& others = sources[std::min<size_t>(1, sources.size() - 1)].languages;
    const bool isInBoth = std::any_of(others.begin(), others.end(),
                                      [&](auto& each) { return each.enabled && each.code == language.code; });
    if (language.enabled && isInBoth) codes.push_back(language.code);
  }
  return codes;
}

// ---- Newer texts ----

bool PackageLocalizator::CheckCanUpdateSource(const TextSource& source, UpdateFrequency frequency) {
  const auto last =
      engine::ParseDate(The<engine::Preferences>().GetText(Translations::ImportTimeKey(source.name)));
  // A date that is missing or cannot be read counts as never updated, so even OnlyOnce is due.
  if (!last) return true;
  const auto hasPassed = [&](int64_t days) { return engine::HasPassed(days * kDay, *last); };
  switch (frequency) {
    case UpdateFrequency::Daily:
      return hasPassed(1);
    case UpdateFrequency::EveryOtherDay:
      return hasPassed(2);
    case UpdateFrequency::Weekly:
      return hasPassed(8);  // so it has always been
    case UpdateFrequency::Monthly:
      return hasPassed(31);
    case UpdateFrequency::OnlyOnce:
      return false;
    case UpdateFrequency::Always:
    case UpdateFrequency::Never:
      return true;
  }
  // The frequency is cast from a number in the remote file without a check; one outside the enum
  // acts like Always.
  return true;
}

Task<> PackageLocalizator::UpdateLanguages(DefaultsConfig config) {
  std::vector<Task<>> updates;
  for (const TextSource& source : The<Translations>().Sources()) {
    const bool isDue = CheckCanUpdateSource(source, UpdateFrequency(config.LocalizationUpdateFrequency));
    // Forcing does not get round the date: it only drops the version from the request, so a source
    // that is not due is left out even then.
    if (!source.sheet.empty() && isDue)
      updates.push_back(Update(source.name, source.sheet, config.ForceUpdateLocalization));
  }
  return engine::All(std::move(updates));
}

}  // namespace Tovaru::Localization
