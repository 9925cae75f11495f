#pragma once
#include "engine/core/event.h"
#include "framework/backend/codes/codes_adapter.h"

namespace Tovaru::PELX {
class PELXFeature;
}

namespace Tovaru::Clans::Badges {

class PlayerBadgesStorage;

// Promo codes that give progress:
//   {"core": {"replace": {"badge_list": [{"id": "player_lucky", "progress": 1, "is_delta_progress": true}]}}}
class PlayerBadgesCodeAdapter final : public PELX::ICodesAdapter {
 public:
  explicit PlayerBadgesCodeAdapter(PlayerBadgesStorage& storage);
  ~PlayerBadgesCodeAdapter() override;

  bool RequiresRestart(const PELX::BonusCode&) const override { return false; }
  PELX::BonusData ApplyCode(const PELX::BonusCode& code) override;

 private:
  void ApplyWaiting();

  PlayerBadgesStorage& storage;
  engine::Ref<PELX::PELXFeature> backend;
  std::vector<engine::Json> waiting;  // for the game to connect
  engine::Subscription connecting;
};

}  // namespace Tovaru::Clans::Badges
