/*
 * Shows numbers and words rising over units, and animates the sign of a critical hit. ShowInfo
 * just queues a request; OnLateFrame turns the queue into pooled objects, each with a sequence
 * that reveals, lifts, fades and releases it. The list of running numbers both staggers those of
 * one unit and lets Disable end them together. Init must come first, since it offers the container
 * to others.
 */
#include "game/battle/ui/field/damage_numbers.h"

#include "engine/ui/ui_tweens.h"
#include "foundation/base/pools.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/view/preload/battle_preload.h"

namespace Tovaru::Game {

using engine::Tween;

namespace {
constexpr Vec2 kCriticalStart{0, 10};
constexpr float kNumberStartY = 15, kNumberRise = 20;
constexpr float kNumberSeconds = 0.5f, kNumberFadeSeconds = 0.2f, kNumberGapSeconds = 0.15f;
// Of one unit at a time. In a throng more would wait ever longer, and still rise from the rubble.
constexpr int64_t kMostNumbers = 5;

// It is read at a glance, and "75.735" would pass for thousands.
std::string NumberText(float value) {
  // The size is taken without the sign, so losses and gains are written alike: 0.456 becomes 0.46,
  // 7.26 becomes 7.3 and 75.735 becomes 76.
  const float size = std::abs(value);
  return engine::Format(size < 1 ? "{0:0.##}" : size < 10 ? "{0:0.#}" : "{0:0}", value);
}
}  // namespace

void CriticalViewItem::OnCreated() {
  // Remembers the look from the template, because the animation fades these colours and the pool
  // hands the object out again.
  textColor = text->GetColor();
  backgroundColor = background->GetColor();
  effect->GetOrAddRect().SetAnchoredPosition(kCriticalStart);
}

void CriticalViewItem::StartAnimation(float rise, float seconds) {
  const Color gone = text->GetColor().WithAlpha(0);
  animation = engine::Sequence()
                  .Append(Tween::MoveAnchored(*effect, {0, rise}, seconds).SetRelative())
                  .Join(engine::ui::Recolor(*text, gone, seconds))
                  .Join(engine::ui::Recolor(*background, gone, seconds))
                  .SetTarget(*this)
                  .OnDone([this] {
                    if (pools) pools->ReleaseObject(&GetObject());
                  });
}

void CriticalViewItem::OnDeactivated() {
  // Stops the sequence before the look is restored; otherwise it could fade the reset colours
  // again.
  animation.Kill();
  if (!text) return;  // it is being destroyed
  text->SetColor(textColor);
  background->SetColor(backgroundColor);
  effect->Rect().SetAnchoredPosition(kCriticalStart);
}

void DamageInfoContainer::Init() {
  // Makes a repeated Init start without old requests or numbers.
  Disable();
  offer = DI::Offer<IDamageInfoContainer>(this);
}

void DamageInfoContainer::Disable() {
  offer.End();
  requests.clear();
  for (Number& number : std::exchange(numbers, {})) {
    // Killed before the object goes back, so the sequence cannot move or release an object that
    // the pool has given to someone else.
    number.sequence.Kill();
    if (pools && number.object) pools->ReleaseObject(number.object);  // when the scene ends, they go first
  }
}

void DamageInfoContainer::ShowInfo(const DamageInfoKey& key, Entity entity, std::optional<float> value) {
  // The position is not read here but in Show, so the number appears where the unit is at the late
  // frame.
  if (entity.IsAlive()) requests.push_back({entity, key, value});
}

void DamageInfoContainer::OnLateFrame() {
  for (const Request& request : requests) Show(request);
  requests.clear();
}

void DamageInfoContainer::Show(const Request& request) {
  const auto* place = request.entity.TryGet<Components::Position>();
  // Numbers still waiting for their turn count as well, since they join the list as soon as they
  // are made.
  const int64_t shownNow = std::ranges::count(numbers, request.entity, &Number::entity);
  // Beyond five the request is dropped, not kept for later.
  if (shownNow == kMostNumbers) return;
  engine::Object* pattern = place ? preload->DamageInfos().GetTemplate(request.key) : nullptr;
  if (!pattern) return;
  engine::Object& object = pools->SpawnObject(*pattern, {}, {}, &GetObject(), false);
  object.SetScale(1);
  PlaceOver(object, place->value);
  // Lifted by 15 after placing, because PlaceOver sets the whole position and would undo an
  // earlier shift.
  object.SetLocalPosition(object.LocalPosition() + Vec3{0, kNumberStartY, 0});

  const auto& item = object.Get<DamageInfoItem>();
  engine::ui::Label& label = *item.valueText;
  // A given value of 0 is still shown as a number; the word stands in just when there is no value.
  request.value ? label.SetText(NumberText(*request.value)) : label.SetKey(item.wordKey);
  label.SetAlpha(1);

  // With two numbers of this unit already listed, the third waits 0.15 * 2 = 0.3 seconds.
  const float delay = kNumberGapSeconds * float(shownNow);
  const engine::Ref<engine::Object> shown = &object;
  const Tween sequence =
      engine::Sequence()
          .Wait(delay)
          .Call([shown] { shown->SetActive(true); })
          .Append(Tween::MoveLocal(object, {0, kNumberRise}, kNumberSeconds).SetRelative())
          .Join(engine::ui::Fade(label, 0, kNumberFadeSeconds).SetDelay(kNumberSeconds - kNumberFadeSeconds))
          .SetTarget(object)
          .OnDone([this, shown] { Release(shown); });
  numbers.push_back({request.entity, shown, sequence});
}

void DamageInfoContainer::Release(engine::Ref<engine::Object> object) {
  // Leaves the list before the pool takes the object, which frees a place for the unit's next
  // number.
  std::erase_if(numbers, [&](const Number& each) { return each.object == object; });
  pools->ReleaseObject(object);
}

}  // namespace Tovaru::Game
