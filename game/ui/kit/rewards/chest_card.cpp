/*
 * Fills the card of one chest reward and plays out its replacements. ChestRewardItem hands the
 * reward to its faces, and a face switches its object on only for the types it knows, so the faces
 * need not know of one another. If the reward was replaced, the card shrinks, is filled again with
 * the first replacement and grows back, while further replacements get cards of their own. The
 * item keeps its sequences and copies so that Disable can end them.
 */
#include "game/ui/kit/rewards/chest_card.h"

#include "engine/scene/templates.h"
#include "foundation/base/amounts.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/core/asset_config.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/skins/meta_player_state.h"
#include "game/meta/skins/skin_collection.h"
#include "game/ui/kit/basics/piles.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/drops/flying_icons.h"

namespace Tovaru::Game {

using Utils::AmountUtils::ToPrettyString;

namespace {

// Show looks the mark up and Disable deletes it under the type found here, so both have to go
// through this function.
RewardType MarkerTypeOf(const std::string& hero) {
  return The<HeroesManager>().IsTemporaryHero(hero) ? RewardType::TemporaryHero : RewardType::Hero;
}

}  // namespace

void ChestCardFace::SetRewardData(const RewardChestData& data) {
  // A card is refilled when it turns into its replacement, so a face must also switch itself off:
  // the hero's goes and the money's comes.
  GetObject().SetActive(Shows(data.rewardType));
  if (Shows(data.rewardType)) Show(data);
}

void HeroRewardChestContainer::Show(const RewardChestData& data) {
  hero = data.keyReward;
  if (countText) countText->SetText("×" + ToPrettyString(data.CardsCount()));
  SetShown(isNewPlate, The<NewBoardManager>().IsNew(MarkerTypeOf(hero), hero));
  ShowPicture(*icon, BaseRewardExtension::GetHeroDescription(hero).bigPortrait).Forget();
  frame.Show(hero);
}

void HeroRewardChestContainer::Disable() {
  ChestCardFace::Disable();
  // Emptied on the way, so a second Disable, or one on a face that never showed a hero, deletes no
  // mark.
  const std::string seen = std::exchange(hero, {});
  if (!seen.empty()) The<NewBoardManager>().Delete(MarkerTypeOf(seen), seen);
}

bool CurrencyRewardChestContainer::Shows(RewardType type) const {
  return type == RewardType::Currency || type == RewardType::CurrencyRandom ||
         type == RewardType::SoftCurrency;
}

void CurrencyRewardChestContainer::Show(const RewardChestData& data) {
  if (countText) countText->SetText(ToPrettyString(data.count));
  ShowPicture(*icon, PileOfMoney(data.currencyType, data.count)).Forget();
}

void CastleSkinRewardChestContainer::Show(const RewardChestData& data) {
  SetShown(isNewPlate, The<MetaPlayerState>().Invoker().IsOwned(data.keyReward));
  const SkinViewItem* view = AssetConfig<SkinCollection>().FindView(data.keyReward);
  if (view) ShowPicture(*icon, view->icon).Forget();
  frame.Show(Components::Rarity::Legend);
}

void ChestRewardItem::SetRewardData(const RewardChestData& data, bool withResetScale) {
  // TurnInto refills the card at scale 0 and passes false; a reset there would make it jump to
  // full size before it grows.
  if (withResetScale) content->SetScale(1);
  for (const auto& face : faces) face->SetRewardData(data);
  const std::vector<RewardChestData>& replacements = data.replacedChestData;
  if (!replacements.empty()) TurnInto(replacements.front());
  // The first replacement took this card, so the rest start from 1. Their delay of 1 second
  // matches the 0.8 of waiting and 0.2 of shrinking in TurnInto.
  for (size_t i = 1; i < replacements.size(); ++i)
    sequences.push_back(engine::Tween::After(1, [this, more = replacements[i]] { AddCard(more); })
                            .SetRealTime()
                            .SetTarget(*this));
}

void ChestRewardItem::TurnInto(const RewardChestData& replacement) {
  const auto scale = [this](float to) {
    return engine::Tween::Scale(*content, to, 0.2f).SetEase(engine::Ease::Linear);
  };
  // The replacement is captured by value, because it is used long after the caller's reference may
  // have ended. The icons drop after 0.8 + 0.2 + 0.2 = 1.2 seconds.
  sequences.push_back(engine::Sequence()
                          .Wait(0.8f)
                          .Append(scale(0))
                          .Call([this, replacement] { SetRewardData(replacement, false); })
                          .Append(scale(1))
                          .Call([this, currency = replacement.currencyType] {
                            DropIcons(currency, GetObject().Position().Flat(), {3, 5}).Forget();
                          })
                          .SetRealTime()
                          .SetTarget(*this));
}

void ChestRewardItem::AddCard(const RewardChestData& data) {
  engine::Object* card = nullptr;
  if (onAddItem) {
    // Cards made by the handler are not kept in additionalItems, so Disable leaves them alone.
    card = &onAddItem(data).GetObject();
  } else {
    card = additionalItems.emplace_back(&engine::Copy(GetObject(), GetObject().Parent())).Get();
    // The copy may be taken while this card's content is shrunk, so it needs the default reset of
    // the scale.
    card->Get<ChestRewardItem>().SetRewardData(data);
  }
  card->SetScale(0);
  engine::Tween::Scale(*card, 1, 0.2f).SetRealTime();
}

void ChestRewardItem::Disable() {
  // Killed first, so that no waiting step refills the card or adds another one after this.
  for (engine::Tween& sequence : std::exchange(sequences, {})) sequence.Kill();
  for (const auto& face : faces) face->Disable();
  for (const auto& copy : std::exchange(additionalItems, {})) {
    if (!copy) continue;
    // A copy has faces and sequences of its own, which are ended before its object goes.
    copy->Get<ChestRewardItem>().Disable();
    copy->Destroy();
  }
}

}  // namespace Tovaru::Game
