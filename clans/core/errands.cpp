// The core's operations for its modules, and for the player himself.
#include "clans/core/analytics.h"
#include "clans/core/clan_core.h"
#include "clans/core/modules/perks.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "engine/core/numbers.h"
#include "foundation/base/guid.h"
#include "foundation/base/logger.h"
#include "framework/backend/game_server/player_core.h"
#include "framework/backend/referrals/referrals_feature.h"

namespace Tovaru::Clans {

// ---- Perks ----

Outcome ClanCore::LevelUpPerk(int64_t perkId) {
  if (!IsClanMember(state.Role())) co_return Refusal();
  const std::string clanId = ClanId();
  const AsyncResultOf<LevelUpPerkAnswer> reply = co_await connection->LevelUpPerk(PlayerId(), perkId);
  if (!reply.Success()) co_return reply;
  AnalyticsExtension::OnClanPerkUpgraded(state.Analytics(), clanId, perkId);
  if (PerksStorage* perks = state.PerksStorage()) perks->UpdateActivePerks(reply.Result.ActivePerks);
  co_return {};
}

Reply<GetPerksAndSpheresAnswer> ClanCore::GetPerksAndSpheres() {
  if (!IsClanMember(state.Role())) co_return Failed<GetPerksAndSpheresAnswer>();
  co_return co_await connection->GetPerksAndSpheres(PlayerId());
}

Outcome ClanCore::ResetPerks(double price) {
  if (!IsClanMember(state.Role())) co_return Refusal();
  const AsyncResultOf<Deal> deal =
      co_await BeginPurchase(price, GameCore::Adapters::PlaceOfSpendResources::PerksReset, false);
  if (!deal.Success()) co_return deal;
  const AsyncResult answer = OnlyYes(co_await connection->ResetPerks(PlayerId(), deal.Result.id));
  const AsyncResult reset = co_await EndPurchase(deal.Result, answer);
  if (reset.Success() && state.PerksStorage()) state.PerksStorage()->UpdateActivePerks({});
  co_return reset;
}

// ---- Gifts ----

Reply<std::vector<ClanResourceRequest>> ClanCore::CheckIncomingDonations() {
  return connection->CheckResources(PlayerId());
}

Confirmation ClanCore::GrabIncomingDonations(std::vector<std::string> donationIds, std::string deal) {
  const AsyncResultOf<bool> grabbed =
      co_await connection->GrabIncomingDonations(PlayerId(), donationIds, deal);
  if (!grabbed.Success()) LogFailure("GrabIncomingDonations", grabbed);
  co_return grabbed;
}

Confirmation ClanCore::RequestResource(int32_t resourceType, int64_t resourceId, double amount) {
  return connection->RequestResource(PlayerId(), resourceType, resourceId, amount);
}

Reply<ResourceTransition> ClanCore::SendResource(std::string requestId, int32_t resourceType,
                                                 int64_t resourceId, double value, std::string deal) {
  return connection->SendResource(PlayerId(), std::move(requestId), resourceType, resourceId, value,
                                  std::move(deal));
}

// ---- Badges and pings ----

Outcome ClanCore::SendBadge(std::string badgeId, int32_t badgeLevel) {
  if (badgeId.empty() || PlayerId().empty()) co_return Refusal();
  const AsyncResultOf<bool> sent = co_await connection->SendBadge(PlayerId(), badgeId, badgeLevel);
  if (!sent.Success()) {
    Logger::Warning("ClanCore", engine::Format("SendBadge Error: [{0}] {1}", *sent.ErrorCode,
                                               sent.ErrorMessage.value_or("")));
  }
  co_return OnlyYes(sent);
}

Outcome ClanCore::PingPlayer(PingToSend ping) {
  co_return OnlyYes(co_await connection->PingPlayer(ping), "Ping failed");
}

// ---- The player himself ----

Reply<Referrals::RewardTakeAnswer> ClanCore::TakeInviteReward(std::string installationId) {
  const AsyncResultOf<Deal> deal =
      co_await state.deals.Open(DealKind::Friend, engine::Json::Object({{"installation", installationId}}));
  if (!deal.Success()) co_return Failed<Referrals::RewardTakeAnswer>(deal);
  co_return co_await TakeFriendsReward(deal.Result);
}

Reply<Referrals::RewardTakeAnswer> ClanCore::TakeFriendsReward(Deal deal) {
  const auto* feature = FindThe<Referrals::ReferralsFeature>();
  Referrals::IReferralsModule* referrals = feature ? feature->Referrals() : nullptr;
  if (!referrals) co_return Failed<Referrals::RewardTakeAnswer>(Refusal("Referals not available"));
  const auto taken = co_await referrals->TakeReward(PlayerId(), deal.terms["installation"].Text(), deal.id);
  if (MayHaveWorked(taken)) {
    state.validated = false;
    state.deals.Leave(deal, taken);
    co_return taken;
  }
  const double reward = referrals->CalculateReward(taken.Result.rewardCount);
  state.deals.Settle(deal, taken, [&] { state.Game()->AddHardCurrency(engine::Saturate<int64_t>(reward)); });
  if (taken.Success() && taken.Result.rewardCount <= 0) co_return Failed<Referrals::RewardTakeAnswer>();
  co_return taken;
}

Outcome ClanCore::UpdatePlayerRequest(std::string nickname, std::optional<GameCore::Icon> icon,
                                      std::string country) {
  if (!state.Registered()) co_return Refusal();
  const AsyncResult canPay = co_await PrepareHardCurrencySpending(Params().updatePlayerCost, true);
  if (!canPay.Success()) co_return canPay;
  co_return co_await PlayerCore().UpdatePlayer(nickname, icon, country, Params().updatePlayerCost);
}

std::string ClanCore::GenerateClanJoinToken(const Clan& clan) {
  return clan.Id + GuidUtils::GenerateWithHyphens();
}

}  // namespace Tovaru::Clans
