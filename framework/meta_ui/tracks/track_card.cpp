/*
 * Puts a track card and its marker into the state they are given. ShowReward makes the reward's
 * view and keeps it in the card; ShowState and LetIconsFly later reach it through FindView, so
 * ShowReward has to run before they can affect it. Icons are handed to the drop system, which
 * CompleteFlights can finish early.
 */
#include "framework/meta_ui/tracks/track_card.h"

#include "engine/audio/play.h"
#include "framework/core/tqgc.h"
#include "framework/meta_ui/drops/drop_system.h"
#include "framework/ui/alert_views/notice_controllers.h"

namespace Tovaru::GameCore::Features::Tracks {

using engine::Tween;

engine::Object& TrackCard::ShowReward(const TrackRewardLook& look, engine::Color ground, engine::Color name) {
  shine->SetActive(look.shine);
  background->SetColor(ground);
  rewardNameText->SetColor(name);
  rewardNameText->SetText(Alerts::UpperText(look.localizationKey));
  view =
      engine::Instance(engine::Instantiate(look.customRewardViewTemplate, customViewRewardContainer.Get()));
  return *view.Get();
}

void TrackCard::ShowPresence(bool hasReward) const {
  rewardContainer->SetActive(hasReward);
  noRewardContainer->SetActive(!hasReward);
}

void TrackCard::ShowState(bool isTaken, bool isReached) {
  constexpr float kSparkleSeconds = 2;
  // Only a reward that is reached and not yet taken stands without a shadow.
  const bool isShadowed = isTaken || !isReached;
  rewardTakenContainer->SetActive(isTaken);
  shadowFader->GetObject().SetActive(isShadowed);
  // Taken wins over not reached: a card with both gets `takenAlpha`.
  shadowFader->SetAlpha(isTaken ? takenAlpha : futureAlpha);
  if (auto* reward = FindView()) reward->UpdateView(isShadowed);

  if (isShadowed) return particle->Stop();
  // A repeated call during the two seconds neither restarts the sparkle nor makes it longer.
  if (sparkling.IsActive()) return;
  particle->Play();
  sparkling = Tween::After(kSparkleSeconds, [this] { particle->Stop(); }).SetTarget(*this);
}

void TrackCard::LetIconsFly(std::span<const engine::Ref<Drops::DropItemReceiver>> receivers,
                            bool onlyOwnTag) const {
  // Played before the checks, so a reward without flying icons is heard too.
  engine::audio::PlaySound("reward");
  constexpr int32_t kMostInFlight = 50;
  const auto* drops = FindThe<Drops::DropItemSystemFeature>();
  const auto* reward = FindView();
  const auto request = reward && drops && drops->IsActive() ? reward->GetDropItemData() : nullptr;
  if (!request) return;
  // Takes the first receiver that is set, or with `onlyOwnTag` the first whose tag matches. Given
  // null, A and B and a request tagged like B, the result is B with the flag and A without it.
  const auto at = std::ranges::find_if(receivers, [&](const auto& each) {
    return each && (!onlyOwnTag || each->DropTag() == request->dropTag);
  });
  // When no receiver fits, the drop is still requested, with null in its place.
  drops->System()->DropItem(*request, at == receivers.end() ? nullptr : at->Get(),
                            drops->DropItemSystemRoot(), kMostInFlight);
}

void CompleteFlights() {
  if (Drops::DropItemSystem* system = Drops::FindDropSystem()) system->ForceComplete();
}

// ---- Markers ----

void TrackMarker::Show(const Face& face) const {
  defaultView->SetActive(!face.isUnlocked);
  unlockedView->SetActive(face.isUnlocked);
  markObject->SetActive(face.isMarked);
  number->GetObject().SetActive(face.showsNumber);
  number->SetText(std::to_string(face.number));
  number->SetColor(face.isUnlocked ? unlockedTextColor : defaultTextColor);
}

void TrackMarker::PopOnce(const Pop& pop) {
  constexpr float kDelay = 0.5f, kSeconds = 0.6f;
  // The order matters: a marker without a shine controller leaves before the flag is raised.
  // Otherwise the first call raises it and later calls do nothing.
  if (!shineController || std::exchange(hasPopped, true)) return;
  // All three steps are placed by their time from the start, not one after another. The marker
  // grows from 0.5 to 1.1 seconds; with `backAt` 1.5 it is back at scale 1 after 2.1.
  engine::Sequence()
      .Insert(kDelay, Tween::Scale(GetObject(), pop.scale, kSeconds))
      .Insert(pop.shineAt, Tween::After(0, [this] { shineController->StartAnimate(); }))
      .Insert(pop.backAt, Tween::Scale(GetObject(), 1.0f, kSeconds))
      .SetTarget(*this);
}

}  // namespace Tovaru::GameCore::Features::Tracks
