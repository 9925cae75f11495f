/*
 * Lets clouds cross a strip of sky in an endless cycle. PlayAnimation picks a random height, time,
 * direction and size and starts the flight, whose end calls PlayAnimation again for the same
 * cloud. DisableOnHome breaks the cycle by stopping the flights.
 */
#include "game/ui/hub/widgets/clouds.h"

#include "engine/core/random.h"

namespace Tovaru::Game {

using engine::Tween;
using engine::Vec2;

Tween& CloudItem::StartAnimation(Vec2 from, Vec2 to, float extraSeconds) {
  // Two flights at once would pull the cloud to different places.
  Stop();
  GetObject().Rect().SetAnchoredPosition(from);
  // The shortest flight is 6 - 4 = 2 seconds, in which two fades of one second just fit.
  const float seconds = moveDuration + extraSeconds;
  flight = engine::Sequence()
               .Append(Tween::MoveAnchored(GetObject(), to, seconds).SetEase(engine::Ease::Linear))
               .Insert(0, Fade(0, 1, fadeInDuration))
               .Insert(seconds - fadeOutDuration, Fade(1, 0, fadeOutDuration))
               .SetRealTime()
               .SetTarget(*this);
  return flight;
}

Tween CloudItem::Fade(float from, float to, float seconds) const {
  return Tween::Value(from, to, seconds, [&image = GetObject().Get<engine::ui::Image>()](float alpha) {
    image.SetAlpha(alpha);
  });
}

void CloudsContainer::InitOnHome(engine::Bag&) {
  for (CloudItem* cloud : Clouds()) PlayAnimation(*cloud);
}

void CloudsContainer::DisableOnHome() {
  for (CloudItem* cloud : Clouds()) cloud->Stop();
}

void CloudsContainer::PlayAnimation(CloudItem& cloud) {
  engine::Random& random = engine::The<engine::Random>();
  const Vec2 sky = GetObject().Rect().Size();
  const float extraSeconds = random.Range(-4.0f, 10.0f), height = random.Range(0.0f, sky.y);
  // Both ends lie outside the strip: a sky 1000 wide is crossed from -80 to 1160, or back after
  // the swap.
  Vec2 from{-80, height}, to{sky.x + 160, height};
  if (random.Chance(0.5)) std::swap(from, to);
  const float scale = 1 + random.Value();
  cloud.GetObject().SetScale({random.Chance(0.5) ? -scale : scale, scale, scale});
  cloud.StartAnimation(from, to, extraSeconds).OnDone([this, &cloud] { PlayAnimation(cloud); });
  // Comes after StartAnimation, which has just moved the cloud to its new height.
  UpdateSortOrder();
}

// The lower ones are nearer.
void CloudsContainer::UpdateSortOrder() const {
  std::vector<CloudItem*> clouds = Clouds();
  std::ranges::stable_sort(clouds, std::greater(),
                           [](CloudItem* each) { return each->GetObject().Position().y; });
  // The highest cloud gets index 0 and is drawn first, so lower ones cover it. Clouds of equal
  // height keep their order.
  for (size_t i = 0; i < clouds.size(); ++i) clouds[i]->GetObject().SetSiblingIndex(i);
}

}  // namespace Tovaru::Game
