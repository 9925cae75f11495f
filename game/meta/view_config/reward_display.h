#pragma once
#include "foundation/assets/addressable_sprite.h"
#include "game/core/configs/rewards.h"

namespace Tovaru::Game::Components {
struct Description;
}

namespace Tovaru::Game {

// The currency that a reward consists of; none for other rewards.
std::optional<CurrencyType> CurrencyOf(const BaseReward* reward);

}  // namespace Tovaru::Game

// A reward as screens show it. What is missing, the reward itself too, gives 0, "" or an empty picture.
namespace Tovaru::Game::BaseRewardExtension {

double GetAmount(const BaseReward* reward);
std::string GetAmountFormat(const BaseReward* reward);  // "1.5K", or "30 min" for time
std::string GetLocalizeKeyName(const BaseReward* reward);

AddressableSprites::AddressableSprite GetSpriteRewardIcon(const BaseReward* reward);     // by its amount
AddressableSprites::AddressableSprite GetSpriteRewardIconOne(const BaseReward* reward);  // a single piece
AddressableSprites::AddressableSprite GetSkinIcon(const CastleSkinReward& reward);

Components::Description GetHeroDescription(std::string_view heroKey);
std::string GetHeroLocalizeKeyName(std::string_view heroKey);
std::string GetChestLocalizeKeyName(const ChestReward& reward);
std::string GetSkinLocalizeKeyName(const CastleSkinReward& reward);

// A skin that the player has already: he gets something else in its place.
bool IsReplaceToAlternativeReward(const BaseReward* reward);

}  // namespace Tovaru::Game::BaseRewardExtension
