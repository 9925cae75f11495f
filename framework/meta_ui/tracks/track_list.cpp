/*
 * Runs a scrolling list along either axis, with offsets and centres turned so that they grow from
 * its beginning. Each movement first switches the items' contents on or off by their distance from
 * the middle of the view, then tilts the cards by the scroll speed. That order matters, as Tilt
 * skips items whose content is off.
 */
#include "framework/meta_ui/tracks/track_list.h"

#include "engine/core/clock.h"
#include "engine/ui/ui_tweens.h"
#include "framework/meta_ui/tracks/track_card.h"

namespace Tovaru::GameCore::Features::Tracks {

void TrackList::OnCreated() {
  bag += View().OnMoved().Subscribe([this](engine::Vec2) {
    ShowItemsInSight();
    TiltWithSpeed();
  });
}

engine::Object& TrackList::AddItem() {
  Item& item = items.emplace_back(Item{&engine::Instantiate(itemTemplate, View().Content())});
  // Cards are collected once, here. One added below the item later would not tilt.
  for (const TrackCard* card : item.object->AllBelow<TrackCard>())
    item.cards.emplace_back(&card->GetObject());
  return *item.object;
}

// ---- Places ----

bool TrackList::IsUpright() const { return View().Scrolls(engine::ui::Axis::Vertical); }

float TrackList::ViewLength() const { return Along(GetObject().Rect().Size()); }

float TrackList::ScrollRange() const { return Along(View().Content()->Rect().Size()) - ViewLength(); }

float TrackList::Offset() const {
  const engine::Vec2 position = View().Content()->Rect().AnchoredPosition();
  // Scrolling on moves the content up or to the left: after 300 units y is 300 or x is -300, and
  // both give 300.
  return IsUpright() ? position.y : -position.x;
}

float TrackList::CentreOf(const engine::Object& item) const {
  return IsUpright() ? -item.LocalPosition().y : item.LocalPosition().x;
}

void TrackList::ScrollTo(float offset, float seconds) const {
  // The lower bound is applied last, so a list shorter than its view, with a negative range, stays
  // at 0. std::clamp would be undefined with such bounds.
  offset = std::max(0.0f, std::min(offset, ScrollRange()));
  View().MoveTo(IsUpright() ? engine::Vec2{0, offset} : engine::Vec2{-offset, 0}, seconds);
}

void TrackList::ShowItemsInSight() const {
  const float half = ViewLength() / 2, middle = Offset() + half;
  for (const Item& item : items) {
    // Reaches half an item further than the edge. With a view of 400 at offset 300 the middle is
    // 500, so an item 100 long is on while its centre lies between 200 and 800.
    const bool isNear = std::abs(CentreOf(*item.object) - middle) < half + Along(item.object->Rect().Size());
    item.object->Child(0).SetActive(isNear);
  }
}

// ---- The tilt ----

void TrackList::TiltWithSpeed() {
  constexpr float kFollowRate = 10, kSpeedPerDegree = -30, kMostDegrees = 7.5f, kSettleSeconds = 0.5f;
  const float seconds = engine::The<engine::Clock>().UnscaledDelta();
  const float position = Along(View().Content()->Rect().AnchoredPosition());
  // The first call has no previous position and counts as no movement. The position is stored even
  // when tilting is off, so turning it on later causes no jump.
  const float way = position - std::exchange(previousPosition, position).value_or(position);
  if (!canRotate || seconds <= 0) return;

  // Smooths the speed: a frame of 0.02 seconds closes a fifth of the gap. The cap keeps a frame
  // longer than 0.1 seconds from overshooting.
  velocity += (way / seconds - velocity) * std::min(seconds * kFollowRate, 1.0f);
  // A speed of 150 gives -5 degrees, and from 225 on the limit of 7.5 holds.
  const float degrees = std::clamp(velocity / kSpeedPerDegree, -kMostDegrees, kMostDegrees);
  Tilt(degrees);
  settling.Kill();
  // Restarted by each movement, so the cards only come to rest once the movements stop.
  settling =
      engine::Tween::Value(degrees, 0.0f, kSettleSeconds, [this](float now) { Tilt(now); }).SetTarget(*this);
}

void TrackList::Tilt(float degrees) const {
  const engine::Vec3 rotation = IsUpright() ? engine::Vec3{degrees, 0, 0} : engine::Vec3{0, 0, degrees};
  for (const Item& item : items) {
    if (!item.object->Child(0).IsSwitchedOn()) continue;
    for (const auto& card : item.cards) card->SetRotation(rotation);
  }
}

void FillingBar::Fill(engine::ui::Slider& bar, float share, float firstSeconds) {
  // A first fill still running would otherwise overwrite the value that a later call sets at once.
  filling.Kill();
  if (std::exchange(wasFilled, true)) return bar.SetValue(share);
  bar.SetValue(0);
  filling = engine::ui::Slide(bar, share, firstSeconds).SetRealTime();
}

}  // namespace Tovaru::GameCore::Features::Tracks
