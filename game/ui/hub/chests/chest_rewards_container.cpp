#include "game/ui/hub/chests/chest_rewards_container.h"

#include "engine/audio/play.h"
#include "engine/scene/templates.h"
#include "engine/ui/layout.h"

namespace Tovaru::Game {

void ChestRewardsContainer::Init(size_t expectedCards) {
  Dispose();
  // The place above the chest holds two rows of three, three of four, and then smaller ones.
  int32_t columns = 3;
  while (size_t(columns * (columns * 3 / 4)) < expectedCards) ++columns;
  table->SetColumns(columns);
  table->GetObject().SetScale(3 / float(columns));
}

void ChestRewardsContainer::Dispose() {
  for (engine::Tween& flight : std::exchange(flights, {})) flight.Kill();
  for (const auto& card : std::exchange(rewardItems, {})) {
    card->Disable();
    card->GetObject().SetActive(false);
    pool.Release(*card);
  }
}

ChestRewardItem* ChestRewardsContainer::CreateRewardItem() {
  auto& card = engine::Copy(pattern->GetObject(), &table->GetObject()).Get<ChestRewardItem>();
  card.Init([this](const RewardChestData& data) -> ChestRewardItem& { return AddRewardItem(data); });
  return &card;
}

ChestRewardItem& ChestRewardsContainer::AddRewardItem(const RewardChestData& data) {
  std::vector<engine::Vec2> places;  // of the cards that lie still
  if (!IsPlaying()) {
    for (const auto& card : rewardItems) places.push_back(card->Content().Position().Flat());
  }
  ChestRewardItem& card = pool.Get();
  card.GetObject().SetSiblingIndex(rewardItems.size());
  card.GetObject().SetActive(true);
  card.Content().SetActive(true);
  card.Content().SetRotation(0);
  card.Content().Rect().SetAnchoredPosition({});
  card.SetRewardData(data);
  rewardItems.emplace_back(&card);
  MoveUpFrom(places);
  return card;
}

// The table is laid out anew for each card. Those that lie on it glide to their places.
void ChestRewardsContainer::MoveUpFrom(std::span<const engine::Vec2> places) {
  if (places.empty()) return;
  engine::The<engine::ui::Layouts>().FinishNow(table->GetObject());
  for (size_t i = 0; i < places.size(); ++i) {
    engine::Object& content = rewardItems[i]->Content();
    content.SetPosition(places[i]);
    flights.push_back(engine::Tween::MoveAnchored(content, {}, 0.2f).SetRealTime());
  }
}

void ChestRewardsContainer::FlyIn(const ChestRewardItem& card, float delay) {
  using engine::Tween;
  engine::Object& content = card.Content();
  delay = std::max(delay, 0.01f);
  content.SetActive(false);
  const auto leaveChest = [this, &content] {
    engine::audio::PlaySound("card");
    content.SetActive(true);
    content.SetScale(0);
    content.SetPosition(startPos->Position());
  };
  flights.push_back(engine::Sequence()
                        .Wait(delay)
                        .Call(leaveChest)
                        .Append(Tween::Turn(content, -375, 0.3f))
                        .Join(Tween::MoveAnchored(content, {}, 0.15f))
                        .Join(Tween::Scale(content, 1.4f, 0.15f))
                        .Insert(delay + 0.15f, Tween::Scale(content, 1, 0.15f))
                        .Insert(delay + 0.3f, Tween::Rotate(content, 0, 0.15f))
                        .SetRealTime()
                        .SetTarget(content));
}

bool ChestRewardsContainer::IsPlaying() const {
  return std::ranges::any_of(flights, &engine::Tween::IsActive);
}

void ChestRewardsContainer::ForceComplete() {
  for (engine::Tween& flight : std::exchange(flights, {})) flight.Complete();
}

}  // namespace Tovaru::Game
