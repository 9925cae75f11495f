/*
 * Turns rewards into tiles and keeps the tiles in spawnedList for reuse. A caller first empties
 * the factory with ReleaseAllRewards, then asks for a tile per reward. The reward's type picks the
 * view class, GetItem finds a free tile of that type or instantiates a template, and Show fills
 * it.
 */
#include "game/ui/shop/offers/reward_factory.h"

#include "engine/scene/templates.h"
#include "foundation/base/logger.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/core/asset_config.h"
#include "game/meta/heroes/heroes_manager.h"

namespace Tovaru::Game {

namespace {

// Both the heroes' state and the blueprints must know the key, because HeroOfferRewardItem reads
// the blueprint's skills and relies on it being there.
bool CanShowHero(const std::string& key) {
  const bool isKnown = The<HeroesManager>().State().IsKnown(key) &&
                       AssetConfig<Blueprints::BlueprintsConfig>().GetUnitBlueprintDataById(key);
  if (!isKnown) DebugUtils::Warning("OfferRewardFactory", "An offer holds the unknown hero " + key);
  return isKnown;
}

}  // namespace

// OnHide drops the tile's subscriptions; switching the object off is what marks it as free for
// GetItem.
void OfferRewardFactory::ReleaseAllRewards() {
  for (const auto& view : spawnedList) {
    view->OnHide();
    view->GetObject().SetActive(false);
  }
}

BaseOfferRewardItem* OfferRewardFactory::GetRewardController(const BaseReward& reward) {
  switch (reward.Type()) {
    case RewardType::Currency:
      return Show<CurrencyOfferRewardItem>(static_cast<const CurrencyReward&>(reward));
    case RewardType::SoftCurrency:
      // Soft currency shares the currency view, so its template is looked up under
      // RewardType::Currency, not under SoftCurrency.
      return Show<CurrencyOfferRewardItem>(static_cast<const SoftCurrencyReward&>(reward));
    case RewardType::Chest:
      return Show<ChestOfferRewardItem>(static_cast<const ChestReward&>(reward));
    case RewardType::Hero: {
      const auto& cards = static_cast<const HeroReward&>(reward);
      return CanShowHero(cards.heroKey) ? Hero(cards) : nullptr;
    }
    case RewardType::PropertiesUpgrade:
      return Show<PropertyUpgradeOfferRewardItem>(static_cast<const PropertyUpgradeReward&>(reward));
    case RewardType::CategoryUpgrade:
      return CategoryUpgrade(static_cast<const CategoryUpgradeReward&>(reward));
    case RewardType::CastleSkin:
      return Show<CastleSkinOfferRewardItem>(static_cast<const CastleSkinReward&>(reward));
    default:
      return nullptr;
  }
}

BaseOfferRewardItem* OfferRewardFactory::GetItem(RewardType type) {
  for (const auto& view : spawnedList) {
    if (view->Type() != type || view->GetObject().IsSwitchedOn()) continue;
    // A reused tile still stands at its old place among its siblings. Moving it to the end keeps
    // the tiles in the order in which the rewards are asked for.
    view->GetObject().SetSiblingIndex(SIZE_MAX);
    view->GetObject().SetActive(true);
    return view.Get();
  }
  const auto* source = FindBy(templates, &Shop::UI::ItemTemplateConfig<RewardType>::rewardType, type);
  if (!source) {
    DebugUtils::Warning("OfferRewardFactory",
                        "No template shows rewards of the type " + engine::NameOf(type));
    return nullptr;
  }
  return spawnedList
      .emplace_back(&engine::Instantiate(source->go, parentToSpawn.Get()).Get<BaseOfferRewardItem>())
      .Get();
}

}  // namespace Tovaru::Game
