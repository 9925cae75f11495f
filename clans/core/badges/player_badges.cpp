/*
 * Keeps the player's own badges: it turns progress or a purchase into levels, hands the records to
 * the game and tells the player and his clan of a new level. Progress passes through
 * UpdateBadgeProgress and purchases through BuyBadge; both change the record, call UpdateBadges to
 * pass it on and can then lead to Announce. A report to the clan that fails goes into notApplied,
 * which is saved and sent again by the regular check. OnGameConnected has to come first, since it
 * loads the records and registers the definitions that the rest looks up.
 */
#include "clans/core/badges/player_badges.h"

#include "clans/core/badges/code_adapter.h"
#include "clans/core/clan_core.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "engine/core/wait.h"
#include "engine/data/content.h"
#include "engine/platform/device.h"
#include "engine/scene/templates.h"
#include "foundation/base/dates.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans::Badges {

using engine::Json;
using engine::Task;

namespace {

constexpr const char* kTopLeagueBadge = "arena_top_league";
constexpr const char* kEventsEnterBadge = "player_events_enter";
constexpr const char* kEventTopBadge = "player_events_top_1";

template <class T, class... Args>
void QueueAlert(Args&&... args) {
  if (auto* alerts = FindThe<GameCore::Features::Alerts::AlertsFeature>())
    alerts->AddAlert<T>(std::forward<Args>(args)...);
}

// Somebody outside a clan has nobody to tell.
bool IsSettled(const AsyncResult& sent) {
  return sent.Success() || sent.ErrorCode == ClanErrorCodes::UserNotInClanErrorCode;
}

}  // namespace

PlayerBadgesStorage::PlayerBadgesStorage(ClanCore& core)
    : IBadgesStorage(core),
      params(core.Params().playerBadges),
      periodicCheckBlocked(params.StartWithBlockedPeriodicCheck) {
  const std::string& file = core.Configuration().playerBadgesConfig;
  if (!file.empty()) pack = The<engine::Content>().ReadRecord<UserBadgePackConfig>(file);
  codes = std::make_unique<PlayerBadgesCodeAdapter>(*this);
}

// Defined here, where PlayerBadgesCodeAdapter is a complete type, as unique_ptr needs that to
// delete it.
PlayerBadgesStorage::~PlayerBadgesStorage() = default;

void PlayerBadgesStorage::OnGameConnected() {
  const GameCore::Adapters::IGameAdapter& game = *core.State().Game();
  activeBadge = game.ActiveBadge();
  badgeList = game.UnlockedBadges();
  const ClanModulesConfig& on = core.Configuration().modulesConfig;
  Register(game.PlayerBadgesConfig());
  Register(&pack.playerBadgesConfig);
  Register(&pack.buyAbleBadgesConfig);
  if (on.warehouseModuleEnable) Register(&pack.warehouseBadgesConfig);
  if (on.eventsModuleEnable) Register(&pack.eventsBadgesConfig);
  if (on.perksModuleEnable) Register(&pack.perksBadgesConfig);
  for (const auto& definition : gameBadges) definition->FromJson(params.BadgesData[definition->Id()]);
  // Has to be set before the two calls below. Without it CheckRegularly leaves its loop at once,
  // and the grants that the code adapter applies on the event would change records that
  // UpdateBadges does not hand to the game.
  gameConnected = true;
  CheckRegularly().Forget();
  initialized.Raise();
}

Json PlayerBadgesStorage::ToJson() const {
  Json section = Json::Object({{"frst_lnch_prcssd", firstLaunchProcessed}});
  if (!notApplied.empty()) section.Set("badges_list", engine::Write(notApplied));
  return section;
}

void PlayerBadgesStorage::FromJson(const Json& section) {
  if (!section.IsObject()) return;
  firstLaunchProcessed = section["frst_lnch_prcssd"].AsBool();
  notApplied = engine::Read<std::vector<Report>>(section["badges_list"]);
}

// ---- The records ----

const IBadge* PlayerBadgesStorage::FindBadgeById(const std::string& id) const {
  const auto found = std::ranges::find(badgeList, id, &PlayerBadge::Id);
  return id.empty() || found == badgeList.end() ? nullptr : &*found;
}

int32_t PlayerBadgesStorage::LevelOf(const std::string& id) const {
  const IBadge* badge = FindBadgeById(id);
  return badge ? badge->Level : 0;
}

// Finds the record or adds an empty one. The reference points into badgeList, so it must not be
// used after another record is added or erased.
PlayerBadge& PlayerBadgesStorage::Record(const std::string& id) {
  if (!FindBadgeById(id)) badgeList.emplace_back().Id = id;
  return *std::ranges::find(badgeList, id, &PlayerBadge::Id);
}

void PlayerBadgesStorage::UpdateBadges() {
  if (gameConnected) core.State().Game()->SetUnlockedBadges(badgeList);
  if (const GameBadge* worn = FindGameBadgeById(activeBadge.Id)) {
    const std::vector<int32_t> shown = ShownLevels(*worn, FindBadgeById(worn->Id()));
    // Its next level has taken the place of the one that he wears.
    if (!shown.empty() && !std::ranges::count(shown, activeBadge.Level))
      return SetActiveBadge(worn->Id(), shown.back());
  }
  updated.Raise();
}

void PlayerBadgesStorage::SetActiveBadge(const std::string& id, int32_t level) {
  activeBadge = {id, level};
  if (gameConnected) core.State().Game()->SetActiveBadge(activeBadge);
  UpdateBadges();
}

void PlayerBadgesStorage::ResetBadge(const std::string& id) {
  if (!FindGameBadgeById(id) || !FindBadgeById(id)) return;
  // Taken off while its record still exists; the UpdateBadges after the erase then gives the game
  // the shorter list.
  if (activeBadge.Id == id) SetActiveBadge("", 0);
  badgeList.erase(std::ranges::find(badgeList, id, &PlayerBadge::Id));
  UpdateBadges();
}

void PlayerBadgesStorage::UpdateBadgeProgress(const std::string& id, double progress, bool isDeltaProgress) {
  const GameBadge* definition = FindGameBadgeById(id);
  if (!definition || LevelOf(id) >= definition->MaxLevel()) return;
  PlayerBadge& badge = Record(id);
  const double next = isDeltaProgress ? badge.CurrentProgressValue + progress : progress;
  // An absolute value that is already stored ends here, which keeps the regular check from raising
  // the event every round. Infinity and NaN are refused because later additions could not repair
  // the sum.
  if (!std::isfinite(next) || (!isDeltaProgress && next == badge.CurrentProgressValue)) return;
  badge.CurrentProgressValue = next;
  const int32_t before = badge.Level;
  // One call can gain several levels. With upgrade values of 10, 20 and 50 at levels 0, 1 and 2, a
  // progress of 25 takes a badge from level 0 to 2 and stops there, as 50 is more than 25.
  while (badge.Level < definition->MaxLevel() && definition->GetUpgradeValue(badge.Level) <= next) {
    ++badge.Level;
    badge.Type = BadgeType::Achievable;
  }
  // Copied out because code that runs on the update event could change badgeList and leave the
  // reference dangling.
  const int32_t level = badge.Level;
  UpdateBadges();  // first, as a report that fails at once saves
  if (level > before && core.State().Registered()) Announce(*definition, level);
}

Outcome PlayerBadgesStorage::BuyBadge(std::string id) {
  const AsyncResult atMaximum(kMaximumLevel, "Badge have maximum level!");
  if (id.empty()) co_return {kNoId, "Badge id is null!"};
  const GameBadge* definition = FindGameBadgeById(id);
  if (!definition) co_return {kUnknownBadge, "Game badge was not found!"};
  if (FindBadgeById(id) && LevelOf(id) >= definition->MaxLevel()) co_return atMaximum;
  // The price is that of the step up from the current level, and it is compared again after the
  // wait. If it was 100 at level 1, and progress has since lifted the badge to level 2, where the
  // next step costs 150, the purchase is refused and nothing is spent.
  const int32_t price = definition->GetPrice(LevelOf(id));
  if (price < 0) co_return {kNoPrice, "Price is null!"};

  // The storage can be gone by the time the currency is prepared, so no member may be touched
  // after the wait until this reference has been checked.
  const engine::Ref<PlayerBadgesStorage> self = this;
  const AsyncResult prepared = co_await core.PrepareHardCurrencySpending(price, true);
  if (!self) throw engine::Cancelled();
  if (prepared.Success() && LevelOf(id) >= definition->MaxLevel()) co_return atMaximum;
  // A level that was gained meanwhile must not sell the next one at its price.
  if (!prepared.Success() || definition->GetPrice(LevelOf(id)) != price) {
    ShowToast(GameCore::NotificationType::Warning, GameCore::Localize("CLANS_PLAYER_BADGES_BUY_ERROR"));
    co_return Refusal();
  }
  // From the second price check to the spending there is no further wait, so no other task can
  // slip in a level between them.
  PlayerBadge& badge = Record(id);
  badge.Type = BadgeType::Purchasable;
  const int32_t level = ++badge.Level;
  UpdateBadges();
  core.SpendHardCurrency(price, GameCore::Adapters::PlaceOfSpendResources::BuyPlayerBadge);
  Announce(*definition, level);
  SaveNow();
  co_return {};
}

// ---- Telling the player and his clan ----

void PlayerBadgesStorage::Announce(const GameBadge& definition, int32_t level) {
  // Forget lets the report run on its own, so the player's alert does not wait for the server's
  // answer.
  if (definition.HasSynchronization() && core.State().IsUserInClan()) Send({definition.Id(), level}).Forget();
  QueueAlert<NewPlayerBadgeAlert>(definition.Id(), level, int32_t(BadgeOffsetType::CurrentIcon), true);
}

Outcome PlayerBadgesStorage::Tell(Report report) {
  const AsyncResultOf<bool> sent =
      co_await core.Connection().SendBadge(core.PlayerId(), report.Id, report.Level);
  if (!sent.Success()) {
    Logger::Warning("ClanCore", engine::Format("SendBadge Error: [{0}] {1}", *sent.ErrorCode,
                                               sent.ErrorMessage.value_or("")));
  }
  co_return OnlyYes(sent);
}

Task<> PlayerBadgesStorage::Send(Report report) {
  const engine::Ref<PlayerBadgesStorage> self = this;
  const AsyncResult sent = co_await Tell(report);
  if (!self || IsSettled(sent)) co_return;
  // Queued and saved at once, so that the report is tried again even after a restart.
  notApplied.push_back(report);
  SaveNow();
}

// Each stays in the save until it has its answer.
Task<> PlayerBadgesStorage::Resend() {
  if (isResending || !The<engine::Device>().isOnline || !core.State().IsUserInClan()) co_return;
  const engine::Ref<PlayerBadgesStorage> self = this;
  // A copy, because Send can add to notApplied while this loop waits, and the erase below takes
  // entries out of it.
  const std::vector<Report> reports = notApplied;
  // Set ahead of the first wait, so that the next round of the regular check does not send the
  // same reports a second time.
  isResending = true;
  for (const Report& report : reports) {
    const AsyncResult sent = co_await Tell(report);
    if (!self) co_return;
    if (IsSettled(sent)) std::erase(notApplied, report);
  }
  isResending = false;
}

void PlayerBadgesStorage::ShowBadgeAlert(const std::string& id, int32_t level, bool isNew) const {
  constexpr auto kReached = BadgeOffsetType::CurrentIcon;
  QueueAlert<GameCore::Features::Alerts::PlayerBadgeAlert>(
      BadgeDataContainer().GetLargeIcon(id, level, kReached), GetLocalizedDescription(id, kReached, level),
      isNew);
}

AddressableSprite PlayerBadgesStorage::GetLargeBadgeIcon(const NewPlayerBadgeAlert& badge) const {
  return BadgeDataContainer().GetLargeIcon(badge.BadgeId, badge.BadgeLevel,
                                           BadgeOffsetType(badge.BadgeOffset));
}

std::string PlayerBadgesStorage::GetBadgeDescription(const NewPlayerBadgeAlert& badge) const {
  return GetLocalizedDescription(badge.BadgeId, BadgeOffsetType(badge.BadgeOffset), badge.BadgeLevel);
}

void PlayerBadgesStorage::ShowPlayerWithBadge(engine::Object& place, const NewPlayerBadgeAlert& badge) {
  if (pack.namePlate.empty() || !gameConnected) return;
  engine::Instantiate(pack.namePlate, &place)
      .Get<IBadgePlate>()
      .SetData(BadgeDataContainer().GetSmallIcon(badge.BadgeId, badge.BadgeLevel,
                                                 BadgeOffsetType(badge.BadgeOffset)));
}

// ---- The regular check ----

void PlayerBadgesStorage::UnblockPeriodicCheck() {
  // If the game has not connected yet, the loop started here ends at once and OnGameConnected
  // starts it later.
  periodicCheckBlocked = false;
  CheckRegularly().Forget();
}

Task<> PlayerBadgesStorage::CheckRegularly() {
  // Ends a loop that is already waiting, so that starting the check again does not leave two of
  // them running.
  checks.Cancel();
  const engine::CancelToken token = checks.Token();
  while (gameConnected && !periodicCheckBlocked) {
    CheckBadges();
    // The floor of 1 keeps a zero or negative interval in the parameters from making the loop
    // spin.
    co_await engine::Delay(std::max(1.0f, params.UpdateInterval), token);
  }
}

void PlayerBadgesStorage::CheckBadges() {
  const IState& state = core.State();
  Resend().Forget();
  UpdateLifeTimeBadgeProgress();
  UpdateBecameModeratorBadgeProgress();
  if (state.Registered() && IsAdministrator(state.Role())) UpdateClanCreatedBadgeProgress();
  // The part below adds to the progress instead of setting it, so the saved flag lets it run a
  // single time. With 500 spheres, a second run would count 1000.
  if (std::exchange(firstLaunchProcessed, true)) return;
  if (state.IsUserInClan() && state.Game()->Spheres() > 0) UpdatePerksXpGainProgress(state.Game()->Spheres());
}

// ---- What he earns them with ----

void PlayerBadgesStorage::UpdateLifeTimeBadgeProgress() {
  if (!gameConnected) return;
  // The whole number of days is set, not added, so missed or repeated checks do not distort it.
  const int64_t days = Utils::DateUtils::GetDaysCount(core.State().Game()->StartGameDate(), ActualTime());
  UpdateBadgeProgress("player_life_time", double(days), false);
}

void PlayerBadgesStorage::UpdateTotalMessagesBadgeProgress() {
  UpdateBadgeProgress("player_total_messages", 1, true);
}

void PlayerBadgesStorage::UpdateClanCreatedBadgeProgress() {
  UpdateBadgeProgress("player_clan_created", 1, false);
}

void PlayerBadgesStorage::UpdateBecameModeratorBadgeProgress() {
  if (core.State().Registered() && IsModerator(core.State().Role()))
    UpdateBadgeProgress("player_became_moderator", 1, false);
}

void PlayerBadgesStorage::UpdateRequestBadgeProgress() {
  UpdateBadgeProgress("player_warehouse_resource_request", 1, true);
}

void PlayerBadgesStorage::UpdateRequestAnswerBadgeProgress() {
  UpdateBadgeProgress("player_warehouse_resource_request_answer", 1, true);
}

void PlayerBadgesStorage::UpdatePerksXpGainProgress(int64_t gainedSpheres) {
  UpdateBadgeProgress("player_perks_xp_gain", double(gainedSpheres), true);
}

void PlayerBadgesStorage::IncrementEventsEnterProgress() { UpdateBadgeProgress(kEventsEnterBadge, 1, true); }

void PlayerBadgesStorage::IncrementEventTopProgress() { UpdateBadgeProgress(kEventTopBadge, 1, true); }

// Sets the total that IncrementEventsEnterProgress raises by one. A lower total replaces the
// progress but takes no level back.
void PlayerBadgesStorage::UpdateEventsEnterProgress(double progress) {
  UpdateBadgeProgress(kEventsEnterBadge, progress, false);
}

void PlayerBadgesStorage::UpdateEventTopProgress(double progress) {
  UpdateBadgeProgress(kEventTopBadge, progress, false);
}

void PlayerBadgesStorage::UpdatePVPArenaSeasonProgress(int32_t seasonId) {
  // The season number is both part of the id and the progress: season 7 sets "arena_season_7" to
  // 7. If no such badge is registered, the call does nothing.
  UpdateBadgeProgress(engine::Format("arena_season_{0}", seasonId), seasonId, false);
}

void PlayerBadgesStorage::UpdatePVPArenaTopLeagueProgress() {
  UpdateBadgeProgress(kTopLeagueBadge, 1, false);
}

bool PlayerBadgesStorage::TopLeagueBadgeUnlocked() const { return LevelOf(kTopLeagueBadge) > 0; }

AddressableSprite PlayerBadgesStorage::TopLeagueBadgeIcon() const {
  // Asks for level 1 whatever the player's record says, so the icon does not depend on the badge
  // being unlocked.
  return BadgeDataContainer().GetLargeIcon(kTopLeagueBadge, 1, BadgeOffsetType::CurrentIcon);
}

}  // namespace Tovaru::Clans::Badges
