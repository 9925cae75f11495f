#pragma once
#include "framework/meta/offers/offer.h"
#include "game/core/configs/rewards.h"

namespace Tovaru::Game {

using GameCore::Features::Offers::Offer;
using GameCore::Features::Offers::OfferItem;

// Which set of views shows an offer's rewards.
enum class OfferFabricRewardType : int32_t { Default, BoomCrossbow };
inline engine::NameTable<OfferFabricRewardType> EnumNames(OfferFabricRewardType) {
  return {{"Default", OfferFabricRewardType::Default}, {"BoomCrossbow", OfferFabricRewardType::BoomCrossbow}};
}

// The game's offers: any mix of its rewards, in a style of the shop's view configuration.
struct MixedOffer final : Offer {
  std::string StyleId, MiniStyleId;
  OfferFabricRewardType FabricReward = OfferFabricRewardType::Default;
};

struct MixedOfferItem final : OfferItem {
  std::vector<RewardPtr> Rewards;

  static void Fields(auto& self, auto& field) {
    OfferItem::Fields(self, field);
    field("rewards", self.Rewards, {.required = true});
  }
};

// Empty for an item that is none, or not the game's.
inline std::span<const RewardPtr> RewardsOf(const OfferItem* item) {
  const auto* mixed = dynamic_cast<const MixedOfferItem*>(item);
  return mixed ? std::span(mixed->Rewards) : std::span<const RewardPtr>();
}

// The first of that kind, or none.
template <class T>
const T* FindReward(std::span<const RewardPtr> rewards) {
  for (const RewardPtr& reward : rewards) {
    if (const auto* found = dynamic_cast<const T*>(reward.get())) return found;
  }
  return nullptr;
}

}  // namespace Tovaru::Game
