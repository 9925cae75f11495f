/*
 * Pauses the battle, fills one item for each bonus offered and lets the battle go on once one is
 * pressed. The choice leaves as a new entity that carries the bonus. ShowBonus and Select form a
 * pair: the first sets the pause and the second lifts it.
 */
#include "game/battle/ui/screen/bonus_choice.h"

#include "engine/audio/play.h"
#include "game/battle/ecs/entities.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/meta/battle_bonuses/bonus_config.h"
#include "game/ui/kit/basics/pictures.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

void BonusContainer::Init() {
  // The earlier offer ends before the new one is made, so that Init can run again.
  offer.End();
  offer = DI::Offer<IBonusContainer>(this);
  content->SetActive(false);
}

void BonusContainer::ShowBonus(std::vector<const RewardBonus*> choices, World& world) {
  if (choices.empty()) return;  // nothing could end the pause
  The<BattleManager>().SetPauseState(true);
  // Clicks left from an earlier offer would still select its bonuses.
  clicks.Clear();
  for (size_t i = 0; i < items.size(); ++i) {
    SetShown(items[i], i < choices.size());
    if (i >= choices.size()) continue;
    const RewardBonus& bonus = *choices[i];
    ShowPicture(*items[i]->img, bonus.img).Forget();
    items[i]->nameText->SetKey(bonus.title);
    items[i]->descText->SetKey(bonus.desc);
    // The handler keeps references to the bonus and the world, not to the vector, so both must
    // live until the choice is made.
    clicks += items[i]->btnSelect->OnClick().Subscribe([this, &bonus, &world] { Select(bonus, world); });
  }
  content->SetActive(true);
}

void BonusContainer::Select(const RewardBonus& bonus, World& world) {
  CreateEntity(world, Components::EntityType::Battle).Replace(Components::BonusReward{&bonus});
  The<BattleManager>().SetPauseState(false);
  engine::audio::PlaySound("level_up");
  content->SetActive(false);
  // This comes last because it drops the subscription whose handler is running.
  clicks.Clear();
}

}  // namespace Tovaru::Game
