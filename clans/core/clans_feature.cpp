/*
 * Builds the clan core from the feature's settings, a remote parameter file and two other
 * features, then lets the save, the alerts and the calendar reach it. Everything hangs on one
 * pointer, core, which stays null until InitProcess has found both features. Save data goes to the
 * core when there is one and is otherwise kept aside unchanged. The badge and sticker calls look
 * up a module of the core, while the event calls go to its server connection; with no core they
 * give an empty or failed answer.
 */
#include "clans/core/clans_feature.h"

#include "clans/core/badges/badges_storage.h"
#include "clans/core/modules/module_roles.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/server/server_connection.h"
#include "foundation/base/logger.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/core/remote_files.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"

namespace Tovaru::Clans {

using GameCore::FeatureDependencyType;

std::vector<FeatureDependencyType> ClansFeature::DependencyMask() const {
  using Kind = FeatureDependencyType;
  return {Kind::Alerts,        Kind::Chronometer, Kind::GameServer, Kind::Localization,
          Kind::Notifications, Kind::PELX,        Kind::PELXFiles,  Kind::Screens};
}

Outcome ClansFeature::InitProcess(GameCore::FeaturesInitOptions, GameCore::IFeatureStorage& storage) {
  auto* gameServer = storage.GetFeature<GameServer::GameServerFeature>();
  const auto* defaults = storage.GetFeature<GameCore::Features::CoreDefaults::CoreDefaultsFeature>();
  // Leaving here is no error: core stays null, and the save section is still kept by
  // PrepareFromSave and written back by GenerateSaveData.
  if (!gameServer || !defaults) {
    Logger::Warning(Name(), "There are no clans while the game server or the core defaults are switched off");
    co_return {};
  }
  // The core gets a pointer to the profile configuration and a reference to the game server, so
  // the game server feature has to outlive it.
  core = std::make_unique<ClanCore>(
      ClanFullSettings{.configuration = config.configuration,
                       .parameters = GameCore::ReadRemoteFile<ClanParams>(storage, config.paramsFileName),
                       .profileConfiguration = &gameServer->ProfileConfiguration(),
                       .softCurPack = defaults->Config().softCurrencyIconPack,
                       .hardCurPack = defaults->Config().hardCurrencyIconPack,
                       .scoreIconPack = defaults->Config().scoreIconPack},
      *gameServer);
  core->Start();
  // Subscribed only after Start, so the handler cannot meet a core that is missing or not started.
  // It holds this and defaults as bare pointers, and both must live as long as the subscription.
  gameConnected = defaults->OnGameConnectedToCore().Subscribe(
      [this, defaults] { core->ConnectWithGame(defaults->GameAdapter(), defaults->AnalyticsAdapter()); });
  co_return {};
}

void ClansFeature::PrepareFromSave(const engine::Json& section) {
  if (core) return core->InitState(section);
  // Members are set one by one, so a later section adds to what is already held instead of
  // replacing it.
  for (const auto& [member, value] : section.AsObject()) unread.Set(member, value);
}

// Only this goes with the player: what he has chosen, seen explained and paid for.
bool ClansFeature::IsOfServer(std::string_view member) const {
  constexpr std::string_view kHisOwn[] = {"rgstrd", "clnsIntrdcd", "pshs_enbld", "cln_cht_mssgs_cnt",
                                          "stckrs", "glbcht"};
  // True for a name that is not in the list: "stckrs" gives false, while a member added to the
  // save later counts as the server's until it is listed here.
  return std::ranges::find(kHisOwn, member) == std::end(kHisOwn);
}

// ---- For the alerts ----

ClansFeature::Sprite ClansFeature::GetLargeBadgeIcon(const NewPlayerBadgeAlert& badge) const {
  const auto* badges = Module<IPlayerBadges>();
  return badges ? badges->GetLargeBadgeIcon(badge) : Sprite();
}

std::string ClansFeature::GetBadgeDescription(const NewPlayerBadgeAlert& badge) const {
  const auto* badges = Module<IPlayerBadges>();
  return badges ? badges->GetBadgeDescription(badge) : "";
}

void ClansFeature::ShowPlayerWithBadge(engine::Object& place, const NewPlayerBadgeAlert& badge) {
  if (auto* badges = Module<IPlayerBadges>()) badges->ShowPlayerWithBadge(place, badge);
}

void ClansFeature::SetActiveBadge(const std::string& id, int32_t level) {
  if (auto* badges = Module<IPlayerBadges>()) badges->SetActiveBadge(id, level);
}

engine::Subscription ClansFeature::HoldStickers(Block<> onUpdated) {
  auto* stickers = Module<StickersStorage>();
  if (!stickers) return {};
  // The bag is shared with the closure returned below, which keeps both the listener and the
  // loading alive until it clears them together. Listening starts before the load, so an update
  // raised during loading still reaches onUpdated.
  auto held = std::make_shared<engine::Bag>();
  *held +=
      stickers->OnStickersUpdated().Subscribe([onUpdated](auto&) { DelegateUtils::SafeInvoke(onUpdated); });
  *held += stickers->LoadStickersFromCache();
  return engine::Subscription::Do([held] { held->Clear(); });
}

ClansFeature::Sprite ClansFeature::GetStickerPicture(const std::string& id) const {
  const auto* stickers = Module<StickersStorage>();
  // Null either when there is no sticker module or when the id is unknown; both end in an empty
  // sprite.
  const StickerData* sticker = stickers ? stickers->GetStickerData(id) : nullptr;
  return sticker ? sticker->Picture : Sprite();
}

// ---- For the calendar ----

Reply<engine::Json> ClansFeature::GetEventsInfo(std::string playerId) {
  if (!core) co_return Failed<engine::Json>();
  co_return co_await core->Connection().GetEventsInfo(playerId);
}

Confirmation ClansFeature::CheckEventsReward(int32_t eventId, std::string playerId) {
  if (!core) co_return Failed<bool>();
  co_return co_await core->Connection().CheckEventsReward(eventId, playerId);
}

// The strings are taken by value because a coroutine keeps its own copies while it waits;
// references could dangle by then.
Confirmation ClansFeature::SubmitEventsReward(int32_t eventId, std::string playerId, std::string deal) {
  if (!core) co_return Failed<bool>();
  co_return co_await core->Connection().SubmitEventsReward(eventId, playerId, deal);
}

// Null when the feature is not found as well as when it has made no core, so callers have to
// check.
ClanCore* Core() {
  const auto* feature = FindThe<ClansFeature>();
  return feature ? feature->Core() : nullptr;
}

void DeclareClansCore() {
  Badges::DeclareBadges();
  The<GameCore::FeatureCatalogue>().Add<ClansFeature, ClansFeatureConfig>(FeatureDependencyType::Clans);
}

}  // namespace Tovaru::Clans
