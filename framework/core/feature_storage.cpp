/*
 * Builds the features from a table and starts them together, each as soon as those it depends on
 * are ready. Build picks the entries that have a maker and a fitting configuration. Initialize
 * launches one Start per feature; they share an Attempt, which holds the options, the number of
 * features left and the one result. The first failure or the last success completes that result,
 * and a Start that finds it complete stops. FindCycle runs beforehand, since features that wait
 * for each other would never become ready.
 */
#include "framework/core/feature_storage.h"

#include "engine/core/format.h"
#include "engine/core/wait.h"
#include "foundation/base/logger.h"

using engine::Task;

namespace Tovaru::GameCore {

// ---- Starting ----

Task<AsyncResult> FeatureStorage::Initialize(FeaturesInitOptions options) {
  if (state != InitializeState::NotInitialized)
    throw std::logic_error("The features start only once at a time");
  // Set before the first wait, so that a second call during this frame is refused. A failed
  // attempt resets it, and a new one may follow.
  state = InitializeState::Initializing;
  co_await engine::NextFrame();

  auto attempt = std::make_shared<Attempt>();
  attempt->options = std::move(options);
  // Counted before any Start runs, because a feature may be ready at once and count itself off.
  attempt->left = features.size();
  if (const std::string cycle = FindCycle(); !cycle.empty()) {
    Logger::Exception("Features have cyclic dependencies!\n" + cycle);
    // The result is complete before the loop below, so each Start returns without initializing its
    // feature.
    attempt->result.Complete(AsyncResult(kLocalFailure, {}));
  }
  // No Start would ever bring the count to 0 here, and the wait below would not end.
  if (features.empty()) attempt->result.Complete(AsyncResult());
  for (const auto& feature : features) Start(this, feature.get(), attempt).Forget();

  AsyncResult result = co_await attempt->result;
  state = result.Success() ? InitializeState::Initialized : InitializeState::NotInitialized;
  co_return result;
}

Task<> FeatureStorage::Start(FeatureStorage* self, Feature* feature, std::shared_ptr<Attempt> attempt) {
  auto mayGoOn = [self, feature, attempt] {
    // A settled attempt also ends the wait; otherwise a feature whose dependency has failed would
    // go on waiting.
    return attempt->result.IsDone() || self->AreReady(feature->DependencyMask());
  };
  if (!mayGoOn()) co_await engine::Until(mayGoOn);

  AsyncResult result;
  for (bool isAnothersFailure = true; isAnothersFailure && !attempt->result.IsDone();) {
    // It may still be starting for an earlier attempt. When it fails at that, this one has its own try.
    const bool wasUnderWay = feature->InitState() == InitializeState::Initializing;
    result = co_await feature->Initialize(attempt->options, *self);
    isAnothersFailure = wasUnderWay && !result.Success();
  }
  // This attempt has failed meanwhile: a late answer changes nothing.
  if (attempt->result.IsDone()) co_return;

  if (result.Success()) {
    if (--attempt->left == 0) attempt->result.Complete(AsyncResult());
    co_return;
  }
  Logger::Exception(engine::Format("Error init feature. Name: {0}. code:{1} message:{2}", feature->Name(),
                                   result.ErrorCodeOrDefault(), result.ErrorMessage.value_or("")));
  // The code is kLocalFailure whatever the feature gave, and the message goes along only if the
  // feature failed with that same code.
  attempt->result.Complete(
      AsyncResult(kLocalFailure, result.ErrorCode == kLocalFailure ? result.ErrorMessage : ErrorMessage()));
}

bool FeatureStorage::AreReady(const std::vector<FeatureDependencyType>& kinds) const {
  return std::all_of(kinds.begin(), kinds.end(), [&](FeatureDependencyType kind) {
    auto at = std::find_if(features.begin(), features.end(),
                           [&](auto& feature) { return feature->Kind() == kind; });
    return at == features.end() || (*at)->IsInitialized();
  });
}

std::string FeatureStorage::FindCycle() const {
  std::map<FeatureDependencyType, const Feature*> byKind;
  for (const auto& feature : features) byKind.emplace(feature->Kind(), feature.get());
  // The line is the path from the starting feature to the current one; cleared holds those from
  // which no cycle can be reached, so they are not walked again.
  std::vector<const Feature*> line, cleared;
  auto contains = [](const auto& list, const Feature* feature) {
    return std::find(list.begin(), list.end(), feature) != list.end();
  };
  auto walk = [&](auto& self, const Feature* feature) -> std::string {
    if (contains(cleared, feature)) return {};
    const bool closes = contains(line, feature);
    // Pushed even when it closes the cycle, so its name stands at both ends: if X needs A, A needs
    // B and B needs A, the text is "[A] -> [B] -> [A]", without X.
    line.push_back(feature);
    if (closes) {
      std::string names;
      for (auto at = std::find(line.begin(), line.end(), feature); at != line.end(); ++at) {
        names += (names.empty() ? "[" : " -> [") + (*at)->Name() + "]";
      }
      return names;
    }
    for (FeatureDependencyType kind : feature->DependencyMask()) {
      // A kind without a feature holds nothing up in AreReady either. Without this check
      // byKind[kind] would insert a null pointer.
      if (!byKind.contains(kind)) continue;
      if (std::string found = self(self, byKind[kind]); !found.empty()) return found;
    }
    line.pop_back();
    cleared.push_back(feature);
    return {};
  };
  for (const auto& feature : features) {
    if (std::string found = walk(walk, feature.get()); !found.empty()) return found;
  }
  return {};
}

// ---- Building ----

namespace {

// Configuration asks only that a record exists, even one with "enabled" false; Enabled asks for a
// record that is not switched off.
enum class Needs : int32_t { Nothing, Configuration, Enabled };

struct Entry {
  FeatureDependencyType kind;
  const char* configuration;
  Needs needs;
};

// Sections of a save are written and read in this order, and the save exchange is ready before the save
// starts.
using enum FeatureDependencyType;
// A kind that is not listed here is not built, even if it has a maker.
constexpr Entry kFeatures[] = {
    {Analytics, "analytics", Needs::Enabled},
    {Localization, "localization", Needs::Nothing},
    {Alerts, "alerts", Needs::Nothing},
    {Notifications, "", Needs::Nothing},
    {BackPress, "", Needs::Nothing},
    {Chronometer, "chronometer", Needs::Enabled},
    {PELX, "pelx", Needs::Enabled},
    {PELXFiles, "pelx_files", Needs::Enabled},
    {Sessions, "", Needs::Nothing},
    {CoreDefaults, "core_defaults", Needs::Nothing},
    {GDPR, "gdpr", Needs::Nothing},
    {AppUpdate, "app_update", Needs::Enabled},
    {Rate, "rate", Needs::Nothing},
    {AppTracking, "app_tracking", Needs::Nothing},
    {Ads, "ads", Needs::Enabled},
    {Referrals, "referrals", Needs::Enabled},
    {GameServer, "game_server", Needs::Enabled},
    {Screens, "screens", Needs::Enabled},
    {TQGames, "tq_games", Needs::Enabled},
    {DropItemSystem, "drop_item_system", Needs::Enabled},
    {Clans, "clans", Needs::Enabled},
    {SaveExchange, "save_exchange", Needs::Enabled},
    {Save, "save", Needs::Nothing},
    {Vibration, "", Needs::Nothing},
    {SplitTesting, "split_testing", Needs::Enabled},
    {Settings, "", Needs::Nothing},
    {DebugMode, "debug_mode", Needs::Enabled},
    {Offers, "offers", Needs::Enabled},
    {Events, "events", Needs::Enabled},
    {BattlePass, "battle_pass", Needs::Enabled},
    {Social, "social", Needs::Configuration},
    {Quests, "quests", Needs::Enabled},
    {DailyLogin, "daily_login", Needs::Enabled},
    {Rewards, "rewards", Needs::Configuration},
    {Roulette, "roulette", Needs::Enabled},
};

bool IsWanted(const Entry& entry, const GCConfig& config) {
  switch (entry.needs) {
    case Needs::Nothing:
      return true;
    case Needs::Configuration:
      return config.IsConfigured(entry.configuration);
    case Needs::Enabled:
      return config.IsEnabled(entry.configuration);
  }
  return false;
}

}  // namespace

std::vector<std::unique_ptr<Feature>> FeatureCatalogue::Build(const GCConfig& config,
                                                              AppEvents& events) const {
  std::vector<std::unique_ptr<Feature>> features;
  for (const Entry& entry : kFeatures) {
    auto maker = makers.find(entry.kind);
    if (maker == makers.end() || !IsWanted(entry, config)) continue;
    // The features come out in the order of the table, whatever order the makers have.
    features.push_back(maker->second(config, entry.configuration, events));
  }
  return features;
}

}  // namespace Tovaru::GameCore
