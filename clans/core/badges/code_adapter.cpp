/*
 * Turns the badge progress that promo codes grant into calls of UpdateBadgeProgress on the
 * player's storage. ApplyCode queues the grants, and ApplyWaiting empties the queue at once if the
 * game is connected, or else when the storage announces that its badges are initialized.
 */
#include "clans/core/badges/code_adapter.h"

#include "clans/core/badges/player_badges.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/tqgc.h"

namespace Tovaru::Clans::Badges {

PlayerBadgesCodeAdapter::PlayerBadgesCodeAdapter(PlayerBadgesStorage& storage)
    : storage(storage), backend(FindThe<PELX::PELXFeature>()) {
  if (backend) backend->CoreSubscribeForBonusData(*this);
  connecting = storage.OnBadgesInitialized().Subscribe([this] { ApplyWaiting(); });
}

PlayerBadgesCodeAdapter::~PlayerBadgesCodeAdapter() {
  if (backend) backend->CoreUnsubscribeForBonusData(*this);
}

PELX::BonusData PlayerBadgesCodeAdapter::ApplyCode(const PELX::BonusCode& code) {
  const engine::Json& grants = code.Data["core"]["replace"]["badge_list"];
  if (grants.IsNothing()) return {};
  PELX::BonusData given(0, std::nullopt, true);
  for (const auto& [key, member] : grants.AsObject()) given += PELX::BonusData(0, key, member, true);
  waiting.insert(waiting.end(), grants.AsList().begin(), grants.AsList().end());
  if (storage.GameConnected()) ApplyWaiting();
  return given;
}

void PlayerBadgesCodeAdapter::ApplyWaiting() {
  // Taking the whole list out first means that each grant is applied once, and that the loop does
  // not run over a vector which could grow meanwhile.
  for (const engine::Json& grant : std::exchange(waiting, {})) {
    storage.UpdateBadgeProgress(grant["id"].AsText(), grant["progress"].AsDouble(),
                                grant["is_delta_progress"].AsBool());
  }
}

}  // namespace Tovaru::Clans::Badges
