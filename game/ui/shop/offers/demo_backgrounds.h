#pragma once
#include "framework/router/rout_container.h"
#include "game/ui/kit/widgets/camera_position.h"
#include "game/ui/shop/offers/offer_backgrounds.h"

namespace Tovaru::Game {

class DemoSet;

// Shows what an offer gives at work: in place of the home page and its location, a castle that has it already
// holds off enemies who never stop coming. When the screen hides, all is put back.
class DemoBattleBackgroundController : public OfferAlertBackgroundController {
 public:
  void SetViewRewards(std::span<const RewardPtr> rewards) final;
  void OnHide() final;

  static void Fields(auto& self, auto& field) {
    field("cameraPositionContainer", self.cameraPositionContainer);
    field("viewId", self.viewId, {.required = true});
    field("spawns", self.spawns, {.min = 0});
  }

 protected:
  virtual void Fill(DemoSet& set, std::span<const RewardPtr> rewards) const = 0;
  // The last touch.
  virtual engine::Task<> Finish(engine::CancelToken) const { return engine::Task<>::Done(); }

 private:
  engine::Task<> SetUp(std::vector<RewardPtr> rewards, engine::CancelToken stop);
  engine::Task<> Play(std::vector<RewardPtr> rewards, engine::CancelToken stop);
  void HideHomePage();
  static engine::Task<> Restore(engine::Task<> setUp, Managers::Router::RoutRef homePage);

  engine::Ref<CameraPositionContainer> cameraPositionContainer;
  std::string viewId;  // of its location
  int32_t spawns = 1;  // the more, the denser the enemies come

  Managers::Router::RoutRef hubRout;
  std::optional<engine::Task<>> setUp;  // none once the restore has begun
  engine::CancelSource hidden;
};

// Every enemy that the castle fells blows up. The offered heroes stand by, too weak to take its kills.
class BoomCrossbowBackgroundController final : public DemoBattleBackgroundController {
  void Fill(DemoSet& set, std::span<const RewardPtr> rewards) const override;
  engine::Task<> Finish(engine::CancelToken stop) const override;
};

// Large fireballs race around the castle.
class FireMageBackgroundController final : public DemoBattleBackgroundController {
  void Fill(DemoSet& set, std::span<const RewardPtr> rewards) const override;
  engine::Task<> Finish(engine::CancelToken stop) const override;
};

// The castle wears the gothic look.
class GothicBackgroundController final : public DemoBattleBackgroundController {
  void Fill(DemoSet& set, std::span<const RewardPtr> rewards) const override;
};

// Every shot is a beam that leaps from enemy to enemy.
class LightArcherBackgroundController final : public DemoBattleBackgroundController {
  void Fill(DemoSet& set, std::span<const RewardPtr> rewards) const override;
};

}  // namespace Tovaru::Game
