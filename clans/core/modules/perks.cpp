/*
 * Keeps the last known perk levels, points and spheres of the player's clan and sends requests to
 * spend points to the server. Answers overwrite the copy and raise events, while the local checks
 * only keep pointless requests from being sent. Validation runs the core's own validation and
 * loads points and spheres either beside it or after it. A level-up that worked or may have worked
 * starts a validation, and a reset that worked starts a load, so the points catch up with the
 * server.
 */
#include "clans/core/modules/perks.h"

#include "clans/core/analytics.h"
#include "clans/core/modules/module_roles.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "engine/core/loop.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

namespace Tovaru::Clans {

namespace {

// Each level of a perk costs the same and adds the same bonus, so totals are plain products: with
// a levelPrice of 3, level 4 has cost 12 points in all. One object answers for both prices and
// texts.
struct EvenPerk final : GameCore::Adapters::Perks::IClanPerkLevelDataProvider,
                        GameCore::Adapters::Perks::IClanPerkDescriptionProvider {
  explicit EvenPerk(PerkDefinition definition) : definition(std::move(definition)) {}
  std::string Description() const override { return GameCore::Localize(definition.descriptionKey); }
  int64_t GetLevelUpPrice(int32_t) const override { return definition.levelPrice; }
  double GetLevelBonus(int32_t level) const override { return definition.levelBonus * level; }
  int64_t GetTotalPointsToLevel(int32_t level) const override { return definition.levelPrice * level; }

  PerkDefinition definition;
};

}  // namespace

PerkCache::PerkCache(const std::vector<PerkDefinition>& definitions) {
  for (const PerkDefinition& definition : definitions) {
    // The same object fills both provider slots of PerkData, which share its ownership.
    const auto perk = std::make_shared<EvenPerk>(definition);
    perks.push_back({definition.id, perk, perk, definition.iconTemplate, definition.blockedIconText});
  }
}

// The pointer leads into a vector that is filled only in the constructor, so it holds as long as
// the cache does.
const PerkData* PerkCache::FindById(int64_t id) const {
  const auto at = std::find_if(perks.begin(), perks.end(), [id](auto& perk) { return perk.Id == id; });
  return at == perks.end() ? nullptr : &*at;
}

PerksStorage::PerksStorage(ClanCore& core) : core(core), cache(core.Configuration().perksConfig.perks) {}

// ---- The copy ----

void PerksStorage::UpdateActivePerks(std::vector<GamePerk> perks) {
  // The new list replaces the old one whole; a perk that is missing from it counts as level 0 from
  // now on.
  saved.activePerks = std::move(perks);
  activePerksUpdated.Raise();
}

// Raises no event of its own; LoadPerksAndSpheres raises loaded once the numbers are in.
void PerksStorage::UpdatePerksAndSpheres(int64_t points, int64_t maxPerkLevel, int64_t spheres,
                                         int64_t maxSpheres) {
  saved.points = points;
  saved.maxPerkLevel = maxPerkLevel;
  saved.spheres = spheres;
  saved.maxSpheres = maxSpheres;
}

GamePerk PerksStorage::ActivePerk(int64_t id) const {
  for (const GamePerk& perk : saved.activePerks) {
    if (perk.id == id) return perk;
  }
  return {id, 0};
}

bool PerksStorage::IsNeedValidate() const { return saved.invalidateTime <= TotalTime(); }

void PerksStorage::TryToValidateWithServer(bool force) {
  // Force skips the check of age, but not the check for a running validation.
  if (activeValidations == 0 && (force || IsNeedValidate())) ValidateWithServer().Forget();
}

// The core's validation asks for this one in turn; that one is running ends the circle.
engine::Task<> PerksStorage::ValidateWithServer() {
  // Moved before the wait, so a failed validation also holds off the next unforced one for a whole
  // interval instead of being repeated each frame.
  saved.invalidateTime = TotalTime() + Config().validateInterval;
  // A count and not a flag, because LevelUpPerk starts a validation directly and may overlap one
  // that is running.
  ++activeValidations;
  // At the first validation of a run the state has no clan yet, and the perks can be asked for only after it.
  const bool isMember = IsClanMember(core.State().Role());
  if (isMember) LoadPerksAndSpheres().Forget();
  const AsyncResult result = co_await core.Validate();
  if (!isMember) LoadPerksAndSpheres().Forget();
  --activeValidations;
  // Tells only that the core's validation worked. The load of points and spheres isn't awaited
  // here and may still be under way or fail by itself.
  if (result.Success()) validated.Raise();
}

// A failure leaves the old numbers in place and raises nothing.
Outcome PerksStorage::LoadPerksAndSpheres() {
  if (!IsClanMember(core.State().Role())) co_return Refusal();
  const AsyncResultOf<GetPerksAndSpheresAnswer> reply =
      co_await core.Connection().GetPerksAndSpheres(core.PlayerId());
  if (!reply.Success()) co_return reply;
  const GetPerksAndSpheresAnswer& has = reply.Result;
  UpdatePerksAndSpheres(has.availablePerksCount, has.maxPerkLevel, has.spheresCount, has.maxSpheresCount);
  loaded.Raise(has.availablePerksCount, has.spheresCount);
  co_return {};
}

// ---- Spending ----

bool PerksStorage::IsUserInClan(const Clan* clan) const {
  return core.State().IsUserClan(clan) && IsClanMember(core.State().Role());
}

// Compares the points with the price of the next level: a perk at level 2 needs the price of level
// 3, and nothing can be bought at the maximum level.
bool PerksStorage::CanSpendPerk(const PerkData& data, const GamePerk& perk, const Clan* clan) const {
  return core.State().IsUserClan(clan) && IsModerator(core.State().Role()) && perk.level < MaxPerkLevel() &&
         data.LevelDataProvider->GetLevelUpPrice(perk.level + 1) <= Perks();
}

bool PerksStorage::CanSpendAnyPerk(const Clan* clan) const {
  return std::any_of(cache.Perks().begin(), cache.Perks().end(),
                     [&](const PerkData& data) { return CanSpendPerk(data, ActivePerk(data.Id), clan); });
}

Outcome PerksStorage::LevelUpPerk(int64_t perkId) {
  // An unknown perk or a full one is refused before any event is raised. The maximum is 0 until it
  // has been loaded or restored, so until then every level-up ends here.
  if (!cache.FindById(perkId) || ActivePerk(perkId).level >= MaxPerkLevel()) co_return Refusal();
  if (!IsClanMember(core.State().Role())) co_return Refusal();
  // Copied before the wait, as the state may hold another clan, or none, when the answer comes.
  const std::string clanId = core.State().Clan()->Id;
  const Reply<LevelUpPerkAnswer> sending = core.Connection().LevelUpPerk(core.PlayerId(), perkId);
  levelUpSent.Raise();
  const AsyncResultOf<LevelUpPerkAnswer> reply = co_await sending;
  if (reply.Success()) {
    AnalyticsExtension::OnClanPerkUpgraded(core.State().Analytics(), clanId, perkId);
    UpdateActivePerks(reply.Result.ActivePerks);
  }
  levelUpEnded.Raise(reply.Success());
  // After a failure that may have worked the level is in doubt, so the server is asked again,
  // without making the caller wait.
  if (reply.Success() || MayHaveWorked(reply)) ValidateWithServer().Forget();
  co_return reply;
}

// Sums what the reached levels have cost: level 2 at 5 points each and level 3 at 10 give 10 + 30
// = 40. Perks that the configuration doesn't know add nothing.
int64_t PerksStorage::GetResetPointsCount() const {
  int64_t points = 0;
  for (const GamePerk& perk : saved.activePerks) {
    if (const PerkData* data = cache.FindById(perk.id))
      points += data->LevelDataProvider->GetTotalPointsToLevel(perk.level);
  }
  return points;
}

Outcome PerksStorage::ResetPerks() {
  const AsyncResult result = co_await BuyReset();
  if (!result.Success()) {
    GameCore::ShowToast(GameCore::NotificationType::Warning, GameCore::Localize("CLANS_PERKS_RESET_ERROR"));
    co_return Refusal();
  }
  // The levels vanish at once, but the points stay at their old number until the load that follows
  // has ended.
  UpdateActivePerks({});
  LoadPerksAndSpheres().Forget();
  reset.Raise();
  co_return {};
}

Outcome PerksStorage::BuyReset() {
  if (!IsClanMember(core.State().Role())) co_return Refusal();
  const AsyncResultOf<Deal> deal = co_await core.BeginPurchase(
      PerksResetPrice(), GameCore::Adapters::PlaceOfSpendResources::PerksReset, false);
  if (!deal.Success()) co_return deal;
  // The deal's id goes along with the request, and EndPurchase gets the answer whether it is a yes
  // or a failure, so an opened purchase is closed either way.
  const AsyncResult answer = OnlyYes(co_await core.Connection().ResetPerks(core.PlayerId(), deal.Result.id));
  co_return co_await core.EndPurchase(deal.Result, answer);
}

// ---- The score ----

void PerksStorage::ValidateScore() {
  // Listeners hear only the change from false to true; InvalidateScore tells them each time.
  if (!std::exchange(isScoreValidated, true)) scoreValidated.Raise(true);
}

void PerksStorage::InvalidateScore() {
  isScoreValidated = false;
  scoreValidated.Raise(false);
}

void PerksStorage::SpheresGain(int64_t delta) {
  auto* badges = core.State().Modules().Find<IPlayerBadges>();
  if (badges && core.State().IsUserInClan()) badges->UpdatePerksXpGainProgress(delta);
}

engine::Json PerksStorage::ToJson() const {
  // Writes the maximum as MaxSpheres gives it, so a stored 0 is saved as the configured default.
  engine::Json section = engine::Write(saved).Set("mxsphr", MaxSpheres());
  if (saved.lastScoredToken.empty()) section.Remove("lst_scrd_tkn");
  return section;
}

engine::Subscription PerksSync(PerksStorage& perks) {
  // The reference is checked on each frame, since the subscription may outlive the storage.
  return engine::The<engine::Loop>().On(engine::Phase::Frame, [held = engine::Ref<PerksStorage>(&perks)] {
    if (held) held->TryToValidateWithServer(false);
  });
}

}  // namespace Tovaru::Clans
