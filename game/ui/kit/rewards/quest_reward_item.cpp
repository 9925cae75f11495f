/*
 * Shows a reward as a picture with a text, hides the icon when the picture does not exist, and
 * lays a shade over a card that is not available.
 */
#include "game/ui/kit/rewards/quest_reward_item.h"

namespace Tovaru::Game {

void QuestRewardItem::Init(const AddressableSprites::AddressableSprite& picture, const std::string& text) {
  const bool hasIcon = picture.Exists();
  icon->GetObject().SetActive(hasIcon);
  if (hasIcon) icon->SetSprite(picture.Address());
  amount->SetText(text);
}

void QuestRewardItem::SetState(RewardItemParamState state) {
  shade->SetActive(state == RewardItemParamState::NotAvailable);
  GetObject().SetActive(state != RewardItemParamState::Invisible);
}

}  // namespace Tovaru::Game
