// The core's operations on the player himself.
#include "clans/core/clan_core.h"
#include "clans/core/services.h"
#include "engine/core/numbers.h"
#include "foundation/base/guid.h"
#include "framework/backend/game_server/player_core.h"
#include "framework/backend/referrals/referrals_feature.h"

namespace Tovaru::Clans {

Reply<Referrals::RewardTakeAnswer> ClanCore::TakeInviteReward(std::string installationId) {
  // The terms hold just the installation, so asking again for the same one finds a deal that was
  // left and goes on under its id.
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
  // The reward may have been booked although no clear answer came, so no currency is added and the
  // deal keeps its id for another try.
  if (MayHaveWorked(taken)) {
    state.validated = false;
    state.deals.Leave(deal, taken);
    co_return taken;
  }
  const double reward = referrals->CalculateReward(taken.Result.rewardCount);
  // Settle calls the block before it returns, so the captured reward is still there. A refusal
  // drops the deal and adds nothing.
  state.deals.Settle(deal, taken, [&] { state.Game()->AddHardCurrency(engine::Saturate<int64_t>(reward)); });
  // With a count of 0 the deal is already settled, but the caller still gets a failure.
  if (taken.Success() && taken.Result.rewardCount <= 0) co_return Failed<Referrals::RewardTakeAnswer>();
  co_return taken;
}

Outcome ClanCore::UpdatePlayerRequest(std::string nickname, std::optional<GameCore::Icon> icon,
                                      std::string country) {
  if (!state.Registered()) co_return Refusal();
  // Must name the same cost as UpdatePlayer gets below, or another amount would be checked than is
  // passed on.
  const AsyncResult canPay = co_await PrepareHardCurrencySpending(Params().updatePlayerCost, true);
  if (!canPay.Success()) co_return canPay;
  co_return co_await PlayerCore().UpdatePlayer(nickname, icon, country, Params().updatePlayerCost);
}

std::string ClanCore::GenerateClanJoinToken(const Clan& clan) {
  // There is no separator: clan "c1" gives c1 with the GUID right behind it.
  return clan.Id + GuidUtils::GenerateWithHyphens();
}

}  // namespace Tovaru::Clans
