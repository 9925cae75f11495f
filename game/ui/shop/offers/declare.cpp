/*
 * Registers the component classes of the offer screens in the engine's shared ComponentTypes, each
 * under a string equal to its class name. The strings are separate literals, so renaming a class
 * leaves its registered name as it was. The calls fall into three groups: the offer containers and
 * controllers, the reward items with their factories, and the backgrounds.
 */
#include "game/ui/shop/offers/declare.h"

#include "game/ui/shop/offers/demo_backgrounds.h"
#include "game/ui/shop/offers/mini_offers.h"
#include "game/ui/shop/offers/offer_canvas.h"
#include "game/ui/shop/offers/offers_container.h"

namespace Tovaru::Game {

void DeclareOfferScreens() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<OfferCanvas>("OfferCanvas");
  types.Add<OffersContainer>("OffersContainer");
  types.Add<BaseOfferController>("BaseOfferController");
  types.Add<OfferCountdown>("OfferCountdown");
  types.Add<MiniOffersContainer>("MiniOffersContainer");
  types.Add<MiniOfferController>("MiniOfferController");
  types.Add<OfferUnitPreviewController>("OfferUnitPreviewController");

  types.Add<OfferRewardFactory>("OfferRewardFactory");
  types.Add<BoomCrossbowOfferRewardFactory>("BoomCrossbowOfferRewardFactory");
  types.Add<CurrencyOfferRewardItem>("CurrencyOfferRewardItem");
  types.Add<ChestOfferRewardItem>("ChestOfferRewardItem");
  types.Add<PropertyUpgradeOfferRewardItem>("PropertyUpgradeOfferRewardItem");
  types.Add<CategoryUpgradeOfferRewardItem>("CategoryUpgradeOfferRewardItem");
  types.Add<CategoryUpgradeOneIconOfferRewardItem>("CategoryUpgradeOneIconOfferRewardItem");
  types.Add<CastleSkinOfferRewardItem>("CastleSkinOfferRewardItem");
  types.Add<HeroOfferRewardItem>("HeroOfferRewardItem");
  types.Add<HeroOfferWithCountNoSkillRewardItem>("HeroOfferWithCountNoSkillRewardItem");
  types.Add<CategoryUpgradeStatController>("CategoryUpgradeStatController");

  // Only concrete backgrounds are listed. DemoBattleBackgroundController has a pure virtual Fill
  // and cannot be created itself, so each class derived from it needs its own entry here.
  types.Add<StandardBackgroundController>("StandardBackgroundController");
  types.Add<RigUnitBackgroundController>("RigUnitBackgroundController");
  types.Add<BoomCrossbowBackgroundController>("BoomCrossbowBackgroundController");
  types.Add<FireMageBackgroundController>("FireMageBackgroundController");
  types.Add<GothicBackgroundController>("GothicBackgroundController");
  types.Add<LightArcherBackgroundController>("LightArcherBackgroundController");
}

}  // namespace Tovaru::Game
