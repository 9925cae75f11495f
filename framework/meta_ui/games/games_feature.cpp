/*
 * Fetches the list of banners, supplies their icons and remembers which have been seen. A
 * subscriber to OnBannersLoaded starts the download, TakeList fills the banners and raises the
 * event, and LoadBanner then gets an icon from memory, from its file or from the network. Seen
 * marks go to the device's preferences, while the times of icon downloads go into the save and
 * help decide whether a file may still be used.
 */
#include "framework/meta_ui/games/games_feature.h"

#include "engine/core/clock.h"
#include "engine/core/date.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/net/http.h"
#include "engine/render/png_sprite.h"
#include "foundation/base/logger.h"
#include "foundation/net/server_address.h"
#include "framework/core/feature_storage.h"
#include "framework/device/core_defaults_feature.h"

namespace Tovaru::GameCore::Features::TQGames {

using engine::Json;
using engine::Task;
using SpriteAsset = engine::Asset<engine::Sprite>;

namespace {

constexpr const char* kUpdateTimes = "bnrstmupdt";
constexpr int32_t kLargestIcon = 2048, kIconTimeout = 5;

// The server chooses the rest of the key, and must not reach the game's own preferences with it.
std::string SeenKey(const BannerData& banner) { return "tqgames_seen_" + banner.urlScheme; }

Task<engine::HttpReply> Get(const std::string& address, int32_t timeout) {
  auto request = engine::HttpRequest::Get(WholeAddress(address));
  request.timeout = timeout;
  return The<engine::Http>().Fetch(std::move(request));
}

// The file only spares a download: when the disk fails, the icon still comes.
template <class Work>
void WithIconFile(int32_t bannerId, Work work) {
  try {
    work(The<engine::DataFolder>().Path(engine::Format("TQGamesIcons/{0}.png", bannerId)));
  } catch (const std::exception& problem) {
    Logger::Warning("GameIconsLoader", problem.what());
  }
}

SpriteAsset ReadIcon(int32_t bannerId) {
  SpriteAsset sprite;
  WithIconFile(bannerId, [&](const std::string& path) {
    sprite = engine::SpriteFromPng(engine::ReadFile(path).value_or(""), kLargestIcon);
  });
  return sprite;
}

Task<SpriteAsset> DownloadIcon(BannerData banner) {
  const engine::HttpReply reply = co_await Get(banner.imagePath, kIconTimeout);
  SpriteAsset sprite = reply.IsDone() ? engine::SpriteFromPng(reply.body, kLargestIcon) : nullptr;
  // Decoding comes before writing, so a reply that yields no sprite does not overwrite the file.
  if (!sprite) co_return nullptr;
  WithIconFile(banner.bannerId,
               [&](const std::string& path) { engine::WriteFileSafely(path, reply.body, {.flush = false}); });
  co_return sprite;
}

}  // namespace

void BannerData::Validate() {
  isOld = !urlScheme.empty() && The<engine::Preferences>().GetInt(SeenKey(*this)) == 1;
}

void BannerData::SetOld(bool value) {
  // Nothing is written when the value stays the same. A banner without urlScheme has no key of its
  // own, so its mark lives in memory only.
  if (std::exchange(isOld, value) == value || urlScheme.empty()) return;
  The<engine::Preferences>().SetInt(SeenKey(*this), value);
  The<engine::Preferences>().Flush();
}

Task<GameIconsLoader::Icon> GameIconsLoader::LoadIcon(BannerData banner, bool force) {
  const auto [at, isFirst] = byAddress.try_emplace(banner.imagePath);
  Task<SpriteAsset>& loading = at->second;
  if (isFirst && !force) loading = Task<SpriteAsset>::Done(ReadIcon(banner.bannerId));
  // A finished task with a sprite is answered from memory; one without, be it from a missing file
  // or a failed download, starts a new download. Callers who come while that runs wait for the
  // same task and, if it succeeds, get isDownloaded true; later ones get false. The reference
  // stays valid over the wait because a map does not move its entries.
  if (loading.IsDone()) {
    if (SpriteAsset sprite = loading.Result()) co_return Icon{std::move(sprite)};
    loading = DownloadIcon(std::move(banner));
  }
  SpriteAsset sprite = co_await loading;
  co_return Icon{sprite, sprite != nullptr};
}

// ---- The feature ----

Task<AsyncResult> TQGamesFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  const auto* core = storage.GetFeature<CoreDefaults::CoreDefaultsFeature>();
  timeToLive = (core ? core->Params() : CoreDefaults::CoreParams()).TqGamesTimeToLive;
  co_return {};
}

engine::Subscription TQGamesFeature::OnBannersLoaded(Block<> handler) {
  // Subscribing comes first, since DownloadList goes on trying only while there are listeners, and
  // its event has to reach this one.
  engine::Subscription waiting = bannersLoaded.Subscribe(std::move(handler));
  if (IsNeedStartLoading()) DownloadList().Forget();
  return waiting;
}

Task<> TQGamesFeature::DownloadList() {
  dataOnLoad = true;
  do {
    const engine::HttpReply reply = co_await Get(config.DataUrl(), config.timeoutLoadIcon);
    const std::optional<Json> list = reply.IsDone() ? Json::TryParse(reply.body) : std::nullopt;
    if (list) co_return TakeList(*list);
    // Only failures are counted, and the count lasts across calls. After three the loop ends, yet
    // a new subscriber still gets one attempt, because the test stands at the loop's end.
    ++tryCount;
  } while (TryCountLeft() && bannersLoaded.HasListeners());
  dataOnLoad = false;
}

void TQGamesFeature::TakeList(const Json& reply) {
  banners = engine::Read<std::vector<BannerData>>(reply["response"]["banners"]);
  for (BannerData& banner : banners) banner.Validate();
  dataOnLoad = false;
  // The flags change before the event is raised, so a handler that asks DataLoaded gets true.
  dataLoaded = true;
  bannersLoaded.Raise();
}

Settings::GameBanner TQGamesFeature::Banner(int32_t index) const {
  const BannerData& banner = banners.at(size_t(index));
  return {banner.name, banner.link};
}

Task<SpriteAsset> TQGamesFeature::LoadBanner(int32_t index) {
  if (index < 0 || index >= BannersCount()) co_return nullptr;
  const int32_t id = Item(index).bannerId;
  // Checking first keeps the lookup from adding a zero entry, which GenerateSaveData would then
  // write out.
  const int64_t saved = bannersUpdateTime.contains(id) ? bannersUpdateTime[id] : 0;
  const GameIconsLoader::Icon icon =
      co_await icons.LoadIcon(Item(index), engine::HasPassed(timeToLive, saved));
  // An icon from memory or from its file keeps its old time, so using it does not make it look
  // newer.
  if (icon.isDownloaded) bannersUpdateTime[id] = The<engine::WallClock>().UnixSeconds();
  co_return icon.sprite;
}

Json TQGamesFeature::GenerateSaveData() const {
  Json section = Json::Object();
  for (const auto& [id, time] : bannersUpdateTime)
    section.At(kUpdateTimes).Add(Json::Object({{"id", id}, {"time", time}}));
  return section;
}

void TQGamesFeature::PrepareFromSave(const Json& section) {
  // A negative time is raised to 0, and when an id occurs twice the later entry wins.
  for (const Json& entry : section[kUpdateTimes].AsList())
    bannersUpdateTime[entry["id"].AsInt()] = std::max<int64_t>(0, entry["time"].AsLong());
}

void DeclareGames() {
  The<FeatureCatalogue>().Add<TQGamesFeature, TQGamesFeatureConfig>(FeatureDependencyType::TQGames);
}

}  // namespace Tovaru::GameCore::Features::TQGames
