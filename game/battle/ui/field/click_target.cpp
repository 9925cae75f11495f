/*
 * Puts tappable buttons over entities of the field and turns taps into tags on those entities. The
 * container takes a button from the pool of the wanted pattern and binds it to an entity; a tap
 * adds ClickTag for other code to find. Taking a button back also marks its entity for
 * destruction, so releasing is more than hiding.
 */
#include "game/battle/ui/field/click_target.h"

#include "engine/scene/templates.h"
#include "game/battle/combat/damage/damage.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/teardown.h"

namespace Tovaru::Game {

void ClickTarget::InjectPlay(Entity next) {
  entity = next;
  // Places the button once; if the entity moves, UpdateCanvasPosition has to be called again.
  if (const auto* place = entity.TryGet<Components::Position>()) UpdateCanvasPosition(place->value);
  clicks = OnClick().Subscribe([this] { TellEntity(); });
  if (tutorial) tutorial->StartTrigger(TutorialTriggerKey::TapDogMops);
}

void ClickTarget::TellEntity() const {
  using Components::ClickTag;
  // While the tag is still there, further taps change nothing, so quick taps count as one.
  if (!entity.IsAlive() || entity.Has<ClickTag>()) return;
  entity.Add<ClickTag>();
  const auto* invoker = entity.TryGet<Components::Invoker>();
  // Whoever is named as the invoker hears of the tap too, if still alive.
  if (invoker && invoker->entity.IsAlive()) invoker->entity.Add<ClickTag>();
}

void ClickTarget::ReleaseAsset() {
  GetObject().SetActive(false);
  clicks.End();
  if (entity.IsAlive()) entity.Add<Components::Destroy>();
}

void ClickTargetContainer::Init() {
  offer.End();
  offer = DI::Offer<IClickTargetContainer>(this);
  // The list is emptied before the buttons go back, so the loop runs over a list of its own.
  for (const HandedOut& item : std::exchange(spawnedItems, {})) TakeBack(item);
}

IClickTarget* ClickTargetContainer::CreateClickTarget(Entity entity) {
  const auto* wish = entity.TryGet<Components::CreateTargetUIView>();
  // Null is a normal answer here: the entity asks for no button or names no pattern.
  if (!wish || !wish->pattern) return nullptr;
  Pool& pool = PoolOf(wish->pattern->SceneComponent().GetObject());
  engine::Object& button = pool.Get();
  button.SetActive(true);
  spawnedItems.push_back({&button, &pool});
  auto& target = button.Get<IClickTarget>();
  target.InjectPlay(entity);
  return &target;
}

ClickTargetContainer::Pool& ClickTargetContainer::PoolOf(engine::Object& pattern) {
  const auto create = [this, &pattern] { return &engine::Copy(pattern, &GetObject()); };
  // The pool is made at the first request for a pattern and reused after that. Its create function
  // refers to the pattern, which must therefore outlive the pool.
  return pools.try_emplace(&pattern, Pool::Callbacks{.create = create}).first->second;
}

void ClickTargetContainer::ReleaseItem(IClickTarget& target) {
  const engine::Object* button = &target.SceneComponent().GetObject();
  const auto at =
      std::ranges::find_if(spawnedItems, [&](const HandedOut& each) { return each.button.Get() == button; });
  // A target that is not handed out is ignored, so a second release does nothing.
  if (at == spawnedItems.end()) return;
  // Copied before the erase, which makes the iterator invalid.
  const HandedOut item = *at;
  spawnedItems.erase(at);
  TakeBack(item);
}

void ClickTargetContainer::TakeBack(const HandedOut& item) {
  // The button is unbound before it enters the pool, or its next user could get it with the old
  // entity still attached.
  item.button->Get<IClickTarget>().ReleaseAsset();
  item.pool->Release(*item.button);
}

UIButton* ClickTargetContainer::GetTriggerTarget(TutorialTriggerKey key) {
  for (const HandedOut& item : spawnedItems) {
    if (auto* target = item.button->Find<ITutorialTarget>()) return target->GetTriggerTarget(key);
  }
  return nullptr;
}

}  // namespace Tovaru::Game
