/*
 * Fetches the remote configuration, works out which experiments the player is in and reports
 * changes to analytics. Synchronize starts a fetch, FetchConfiguration activates the result,
 * ReadActivated turns it into a RemoteConfigCache, and TakeOver compares that with the known one
 * and stores it. Newly entered experiments wait in pendingExperiments until
 * ProcessPendingExperiments posts them, which needs a successful synchronization first. The cache
 * also lives in the preferences under a salted hash, so the next launch starts from the last known
 * state.
 */
#include "framework/analytics/split_testing/remote_config_module.h"

#include <set>

#include "engine/core/numbers.h"
#include "engine/core/wait.h"
#include "engine/data/digest.h"
#include "engine/data/pattern.h"
#include "engine/data/preferences.h"
#include "engine/platform/app_platform.h"
#include "engine/platform/remote_config.h"
#include "foundation/adapters/analytics_service.h"
#include "foundation/base/logger.h"
#include "foundation/base/security.h"
#include "framework/core/tqgc.h"
#include "framework/save/save_feature.h"

namespace Tovaru::GameCore::Features::SplitTesting::RemoteConfig {

using engine::Task;

namespace {

constexpr const char *kCacheKey = "frbs_cnfg_cch", *kSyncTag = "Remote config sync";
constexpr float kFetchSeconds = 10;
// The length of an MD5 hash in hexadecimal digits, which stands before the body in the stored
// text.
constexpr size_t kTagLength = 32;

engine::RemoteConfig& Service() { return The<engine::RemoteConfig>(); }
// May be null, so callers check it before use.
Adapters::IAnalyticsAdapter* AnalyticsAdapter() { return FindThe<Adapters::IAnalyticsAdapter>(); }

void ReportFirstLaunch() {
  const auto* save = FindThe<Save::SaveFeature>();
  if (!save || !save->Provider() || !save->Provider()->IsFirstLaunch()) return;
  const std::string time = std::to_string(save->Provider()->FirstLaunchTime());
  if (auto* analytics = AnalyticsAdapter()) analytics->AddStringToUserProfile("first_launch_time", time);
  Logger::Log("AnalyticsExtensions", "Sending first launch time " + time + " to analytics");
}

void SendExperimentInclusion(const std::vector<SplitTestingExperiment>& experiments) {
  std::string ids;
  for (const auto& each : experiments) ids += (ids.empty() ? "" : ",") + std::to_string(each.Id);
  // Without experiments "0" is sent, which replaces an earlier list in the profile; the
  // experiments 3 and 7 would give "3,7".
  if (ids.empty()) ids = "0";
  Logger::Log("Current experiments", ids);
  if (auto* analytics = AnalyticsAdapter()) analytics->AddStringToUserProfile("in_experiment", ids);
}

std::vector<std::pair<int64_t, std::string>> GetPairsCollection(
    const ConfigValues& values, const RemoteConfigKeyParseProtocol& protocol) {
  const engine::Pattern pattern(protocol.idParseTemplate);
  std::vector<std::pair<int64_t, std::string>> pairs;
  for (const auto& [key, name] : values) {
    // Keys of other kinds and keys with an empty value are passed over. So are those below whose
    // id is absent or no number.
    if (!key.starts_with(protocol.keyPrefix) || name.empty()) continue;
    if (const auto id = engine::ParseNumber<int64_t>(pattern.Find(key, "id").value_or("")))
      pairs.emplace_back(*id, name);
  }
  return pairs;
}

std::set<int64_t> IdsOf(const RemoteConfigCache& cache) {
  std::set<int64_t> ids;
  for (const auto& each : cache.experiments) ids.insert(each.Id);
  return ids;
}

Task<> LogInstallationToken() {
  const std::string token = co_await The<engine::AppPlatform>().InstallationToken();
  // Tells that there is a token but not the token itself.
  if (!token.empty()) Logger::Log("Installations", "Installation Id = ***");
}

Task<> TimeOut() { co_await engine::DelayUnscaled(kFetchSeconds); }

Task<> FetchAndActivate(int64_t cacheExpiration) {
  const Task<> fetch = Service().Fetch(cacheExpiration);
  // Waits for whichever ends first. If the fetch is still not done afterwards, the ten seconds
  // have passed. They are unscaled, so a paused or slowed game does not stretch them.
  if (!fetch.IsDone()) co_await engine::Any({fetch, TimeOut()});
  if (!fetch.IsDone()) throw std::runtime_error("Sync failed because it took too long");
  co_await fetch;
  if (const auto last = Service().LastFetch(); last.status != engine::RemoteConfig::Status::Success) {
    // The reason's number is the index into these names, so their order must match the
    // enumerators, and a new reason needs a name here.
    throw std::runtime_error(engine::Format(
        "Sync failed because {0}", std::array{"Invalid", "Throttled", "Error"}[size_t(last.reason)]));
  }
  // Reached only after a successful fetch; a failure above leaves the previously activated values
  // in place.
  co_await Service().Activate();
}

}  // namespace

std::string CacheCodec::Encode(std::string_view text) const {
  const std::string body = engine::ToBase64(text);
  // The hash covers the base64 text and not the original, so Decode can check it before decoding.
  // Other salts make texts stored earlier unreadable.
  return Utils::Security::GetMD5Hash(prefixSalt + body + postfixSalt) + body;
}

std::optional<std::string> CacheCodec::Decode(std::string_view value) const {
  if (value.size() < kTagLength) return std::nullopt;
  const std::string body(value.substr(kTagLength));
  if (Utils::Security::GetMD5Hash(prefixSalt + body + postfixSalt) != value.substr(0, kTagLength))
    return std::nullopt;
  return engine::FromBase64(body);
}

RemoteConfigSplitTestingModule::RemoteConfigSplitTestingModule(
    RemoteConfigSplitTestingConfiguration configuration, CacheCodec salts)
    : configuration(std::move(configuration)), codec(std::move(salts)) {
  // If nothing readable was stored, known keeps its default without experiments, and those of the
  // next fetch count as newly entered.
  const auto stored = codec.Decode(The<engine::Preferences>().GetText(kCacheKey));
  if (const auto json = engine::Json::TryParse(stored.value_or("")))
    known = engine::Read<RemoteConfigCache>(*json);
}

Task<AsyncResult> RemoteConfigSplitTestingModule::Synchronize() {
  // Not awaited, so a slow token does not hold up the synchronization.
  if (configuration.showToken) LogInstallationToken().Forget();
  if (synchronized) return Task<AsyncResult>::Done();
  ReportFirstLaunch();
  return FetchConfiguration(configuration.cacheExpiration, true);
}

// When the player has entered or left an experiment, what was fetched may be older than that.
Task<AsyncResult> RemoteConfigSplitTestingModule::FetchConfiguration(int64_t cacheExpiration,
                                                                     bool retryOnExperimentChange) {
  try {
    co_await FetchAndActivate(cacheExpiration);
  } catch (const std::exception& error) {
    // Lets a later Synchronize try again and holds back the pending experiments. The known cache
    // is left alone, so the last values stay in use.
    synchronized = false;
    Logger::Log(kSyncTag, error.what());
    co_return {kLocalFailure, error.what()};
  }
  const bool hasChanged = TakeOver(ReadActivated());
  // An expiration of 0 asks for fresh values. Passing false allows one repeat at most, even if the
  // experiments change again. If the repeat fails, the whole call fails, though the first result
  // has been taken over.
  if (hasChanged && retryOnExperimentChange) co_return co_await FetchConfiguration(0, false);
  co_return {};
}

RemoteConfigCache RemoteConfigSplitTestingModule::ReadActivated() const {
  RemoteConfigCache read;
  for (const std::string& key : Service().Keys()) {
    // Built-in defaults are left out, so the cache holds just what the server set.
    if (auto value = Service().Get(key); value.source == engine::RemoteConfig::Source::Remote)
      read.cache[key] = value.text;
  }
  const auto groups = GetPairsCollection(read.cache, configuration.groupProtocol);
  for (const auto& [id, name] : GetPairsCollection(read.cache, configuration.experimentProtocol)) {
    const auto group =
        std::find_if(groups.begin(), groups.end(), [id = id](const auto& each) { return each.first == id; });
    // An experiment counts only with a group of the same id. One with id 5 but no group 5 is
    // dropped, and of several groups with that id the first is taken.
    if (group != groups.end()) read.experiments.push_back({id, name, group->second});
  }
  return read;
}

bool RemoteConfigSplitTestingModule::TakeOver(RemoteConfigCache fetched) {
  // Both sets are taken before the move, as known is overwritten and fetched emptied by it. With 1
  // and 2 before and 2 and 3 now, 3 becomes pending, 1 and 3 are logged as changed, and the result
  // is true.
  const std::set<int64_t> before = IdsOf(known), now = IdsOf(fetched);
  known = std::move(fetched);
  for (const auto& each : known.experiments) {
    if (!before.contains(each.Id)) pendingExperiments.push_back(each);
  }
  The<engine::Preferences>().SetText(kCacheKey, codec.Encode(engine::Write(known).Write()));
  The<engine::Preferences>().Flush();
  synchronized = true;
  Logger::Log(kSyncTag, "Synchronized");
  SendExperimentInclusion(known.experiments);

  std::string changed;
  for (int64_t id : before) changed += now.contains(id) ? "" : engine::Format("id {0}\n", id);
  for (int64_t id : now) changed += before.contains(id) ? "" : engine::Format("id {0}\n", id);
  Logger::Log(kSyncTag, "Changed experiments:" + changed);
  return before != now;
}

void RemoteConfigSplitTestingModule::ProcessPendingExperiments() {
  // Set even when the call returns early below, in which case the pending experiments stay for a
  // later call.
  pendingExperimentsProcessed = true;
  auto* analytics = AnalyticsAdapter();
  if (!synchronized || !analytics) return;
  // The list is emptied before the first event is posted, so an experiment is not posted again by
  // a further call.
  for (const auto& each : std::exchange(pendingExperiments, {})) {
    analytics->PostEvent("experiment_entry", engine::Json::Object({{"experiment_id", each.Id},
                                                                   {"experiment_name", each.ExperimentName},
                                                                   {"group_name", each.GroupName}}));
  }
}

}  // namespace Tovaru::GameCore::Features::SplitTesting::RemoteConfig
