/*
 * Runs the flights of reward icons and sets up the system that owns them. DropItem finds a builder
 * and a receiver by tag, turns both places into the coordinates of one parent, takes views from
 * the builder and starts a joined tween for each; when a tween is done, the view goes back to the
 * builder and the receiver is told. The feature instantiates the installer templates, picks the
 * system that carries the configured tag, and then wakes the members under its root so that they
 * register. Until that system is chosen, FindDropSystem returns null.
 */
#include "framework/meta_ui/drops/drop_system.h"

#include "engine/core/random.h"
#include "engine/scene/templates.h"
#include "engine/ui/canvas.h"
#include "foundation/base/logger.h"
#include "framework/core/feature_storage.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameCore::Features::Drops {

using engine::Object;
using engine::Vec2;

namespace {

// With a camera, the point goes from its world through the window into the world of the parent's
// canvas; without one it is taken to be in that world already. Either way it ends in the parent's
// local space, where the icons move.
Vec2 PlaceIn(const Object& parent, engine::Vec3 position, const engine::Camera* camera) {
  Vec2 point = position.Flat();
  if (camera) point = The<engine::ui::Canvases>().ToWorld(parent, camera->WorldToWindow(point));
  return parent.ToWorld().Inverse().Apply(point);
}

Vec2 InsideUnitCircle() {
  const float angle = The<engine::Random>().Range(0.0f, 2 * engine::kPi);
  // The root spreads the points evenly over the area. A draw of 0.25 gives half the radius, so the
  // inner circle of that radius gets a quarter of the points, which is its share of the area;
  // without the root they would crowd the middle.
  return Vec2{std::cos(angle), std::sin(angle)} * std::sqrt(The<engine::Random>().Value());
}

template <class T>
void Strike(std::vector<engine::Ref<T>>& list, const T* member) {
  // References whose object is gone are cleared on the same pass, so the lists don't collect dead
  // entries.
  std::erase_if(list, [&](const engine::Ref<T>& each) { return !each || each == member; });
}

template <class T>
void PutFirst(std::vector<engine::Ref<T>>& list, T* member) {
  // Striking first means that a member registered twice moves to the front instead of being listed
  // twice.
  Strike(list, member);
  if (member) list.insert(list.begin(), member);
}

void Land(const DropViewPtr& view, DropItemViewBuilder* builder, DropItemReceiver* receiver) {
  // Builder and receiver may have vanished during the flight. Without a builder nobody can reuse
  // the icon, so its object is destroyed rather than hidden.
  if (view->object) builder ? view->object->SetActive(false) : view->object->Destroy();
  if (builder) builder->AddItem(view);
  if (receiver) receiver->ItemDelivered();
}

}  // namespace

void DropItemSystem::DropItem(const DropItemData& request, DropItemReceiver* receiver, Object* parent,
                              int32_t maxItemsAmount, int32_t overrideItemsCount) {
  const engine::Ref<DropItemViewBuilder> builder = FindBuilder(request);
  if (!builder) return;
  // Finished tweens stay in the list until the next drop removes them, which is why AmountItems
  // counts only the active ones.
  std::erase_if(flights, [](const engine::Tween& flight) { return !flight.IsActive(); });
  if (maxItemsAmount == kConfiguredMost) maxItemsAmount = config.maxItems;
  const int32_t room = maxItemsAmount - AmountItems();
  if (room < 1)
    Logger::Warning("DropItemSystem",
                    engine::Format("Can't drop more {0} items than available", maxItemsAmount));
  // The room cuts down only a drawn count: with 12 of 15 in the air, a draw of 7 lets 3 fly. With
  // no room the count is zero or less and the loop doesn't run.
  const int32_t count =
      overrideItemsCount != 0 ? overrideItemsCount : std::min(request.RandomItemsCount(), room);

  const engine::Ref<DropItemReceiver> target = receiver ? receiver : FindReceiver(request);
  if (!target) return Logger::Warning("DropItemSystem", "Nothing on the screen receives " + request.dropTag);
  Object& layer = parent ? *parent : builder->Parent();
  const Vec2 start = PlaceIn(layer, request.globalPos, request.targetCamera.Get());
  const Vec2 goal = PlaceIn(layer, target->GetObject().Position(), target->TargetCamera());
  for (int32_t i = 0; i < count; ++i) {
    const DropViewPtr view = builder->TakeItem(request, layer);
    if (!view) continue;
    // This comes before SettingsOf, which is given the anchored position that results from it. The
    // zero scale is where the scale tween starts to grow.
    view->object->SetLocalPosition(start);
    view->object->SetScale({0, 0, 1});
    const AnimationSettings settings = SettingsOf(request, view->object->Rect().AnchoredPosition(), i, count);
    // The callback holds the view itself, which keeps it alive until it lands, but only references
    // to the builder and the receiver.
    flights.push_back(Fly(*view, request, settings, goal).OnDone([view, builder, target] {
      Land(view, builder.Get(), target.Get());
    }));
  }
}

AnimationSettings DropItemSystem::SettingsOf(const DropItemData& request, Vec2 start, int32_t index,
                                             int32_t count) const {
  const float radius = request.separationRadius != 0 ? request.separationRadius : config.separationRadius;
  // Compared with a tolerance because the mark is a float. A pause of 0 counts as the request's
  // own and lets all icons pop out at once.
  const bool hasOwnPause = std::abs(request.pauseBetweenItems - DropItemData::kConfiguredPause) > 0.001f;
  const float pause = hasOwnPause ? request.pauseBetweenItems : config.pauseBetweenItems;
  return {.appearTime = config.appearTime,
          .appearPause = pause * float(index),
          .startOffsetPos = start + InsideUnitCircle() * radius,
          .waitNextPauseTime = pause * float(count) + 0.2f,  // until all are out
          .disappearTime = config.disappearTime,
          .halfAppearTime = config.appearTime / 2,
          .alphaDisappearTime = config.disappearTime * 0.05f};
}

engine::Tween DropItemSystem::Fly(DropItemView& view, const DropItemData& request,
                                  const AnimationSettings& settings, Vec2 goal) {
  // Drawn for each icon, so they sink by different amounts: a hover of 0.7 at a speed between 10
  // and 15 lowers one by 7 to 10.5 units.
  const float sinking = The<engine::Random>().Range(config.minPauseMoveSpeed, config.maxPauseMoveSpeed);
  return engine::Sequence()
      .Append(view.MoveAnimationSequence(settings, settings.waitNextPauseTime * sinking, goal))
      .Join(view.ScaleAnimationSequence(settings, request))
      .Join(view.AlphaAnimationSequence(settings, request))
      .SetTarget(GetObject());
}

void DropItemSystem::ForceComplete() {
  // The list is emptied before anything completes, because a landing runs the receiver's
  // subscribers, and one that calls DropItem would otherwise change the list being walked.
  for (engine::Tween& flight : std::exchange(flights, {})) flight.Complete();
}

int32_t DropItemSystem::AmountItems() const {
  return int32_t(std::count_if(flights.begin(), flights.end(), std::mem_fn(&engine::Tween::IsActive)));
}

void DropItemSystem::RegisterReceiver(DropItemReceiver* receiver) { PutFirst(receivers, receiver); }
void DropItemSystem::UnregisterReceiver(const DropItemReceiver* receiver) { Strike(receivers, receiver); }
void DropItemSystem::RegisterViewBuilder(DropItemViewBuilder* builder) { PutFirst(viewBuilders, builder); }
void DropItemSystem::UnregisterViewBuilder(const DropItemViewBuilder* builder) {
  Strike(viewBuilders, builder);
}

DropItemViewBuilder* DropItemSystem::FindBuilder(const DropItemData& request) const {
  for (const auto& builder : viewBuilders) {
    if (builder && builder->DropTag() == request.dropTag) return builder.Get();
  }
  return nullptr;
}

DropItemReceiver* DropItemSystem::FindReceiver(const DropItemData& request) const {
  for (const auto& receiver : receivers) {
    // Receivers stay registered while inactive unless unregisterOnDisable is set, so activity has
    // to be checked at each search.
    if (receiver && receiver->IsActive() && receiver->DropTag() == request.dropTag &&
        receiver->TypeEquals(request))
      return receiver.Get();
  }
  return nullptr;
}

void DropItemSystemInstaller::Install(const std::string& systemTag) {
  // The tag has to be in place before InitProcess searches for it, and before PostInstall, which
  // by default removes this installer.
  if (system) system->GetObject().SetTag(systemTag);
  PostInstall();
}

engine::Task<AsyncResult> DropItemSystemFeature::InitProcess(FeaturesInitOptions options, IFeatureStorage&) {
  root = options.DropItemSystemsRoot;
  if (!root) co_return {};
  for (const std::string& address : config.installers) Install(address);
  for (DropItemSystem* each : root->AllBelow<DropItemSystem>()) {
    if (!system && each->GetObject().Tag() == config.tag) system = each;
  }
  if (!system) co_return {};
  system->SetConfiguration(config.configuration);
  // Members activated during instantiation found no system, as it was not chosen yet, and stayed
  // unregistered. Switching the root off and on runs their OnActivated again, so this must follow
  // the assignment of system.
  root->SetActive(false);  // those that came along look for the system again
  root->SetActive(true);
  co_return {};
}

void DropItemSystemFeature::Install(const std::string& address) const {
  // A template that fails is logged and left out, and the loop in InitProcess goes on with the
  // next one.
  try {
    engine::Instantiate(address, root.Get()).Get<DropItemSystemInstaller>().Install(config.tag);
  } catch (...) {
    engine::LogCaught("The flying icons of \"" + address + "\" cannot be set up");
  }
}

DropItemSystem* FindDropSystem() {
  const auto* feature = TQGC::IsInternalInitiated() ? FindThe<DropItemSystemFeature>() : nullptr;
  return feature ? feature->System() : nullptr;
}

void DeclareDrops() {
  The<FeatureCatalogue>().Add<DropItemSystemFeature, DropItemSystemFeatureConfig>(
      FeatureDependencyType::DropItemSystem);
  auto& types = The<engine::ComponentTypes>();
  types.Add<DropItemSystem>("DropItemSystem");
  types.Add<DropItemSystemInstaller>("DropItemSystemInstaller");
  types.Add<DropReceiveScaleFx>("DropReceiveScaleFx");
}

}  // namespace Tovaru::GameCore::Features::Drops
