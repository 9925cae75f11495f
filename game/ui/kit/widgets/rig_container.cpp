/*
 * Loads a unit's look asynchronously, dresses the skeleton in it and plays its animations by type.
 * Both forms of Init end in the one that takes a RigData, which calls Wear or Disable once the
 * look has arrived. The isInit flag keeps animation calls away from a look that is still loading.
 */
#include "game/ui/kit/widgets/rig_container.h"

#include "foundation/assets/skeleton_points.h"
#include "foundation/base/di.h"
#include "game/battle/view/preload/battle_preload.h"

namespace Tovaru::Game {

namespace {

const UnitsViewConfig* Looks() {
  return The<Providers::Configs::IConfigsProvider>().GetConfig<UnitsViewConfig>();
}

}  // namespace

engine::Task<> RigContainer::Init(std::string_view rigId, engine::CancelToken token, bool isPlayer) {
  return Init(Looks() ? Looks()->FindRig(rigId) : nullptr, std::move(token), isPlayer);
}

engine::Task<> RigContainer::Init(const RigData* rig, engine::CancelToken token, bool isPlayer) {
  if (!rig || !Looks()) co_return;
  const engine::Ref<RigContainer> self = this;
  // Each call takes a new number. A slower, older load then finds another number after its wait
  // and leaves the newer look alone.
  const int32_t own = ++serial;
  isInit = false;
  skeletonView->GetObject().SetActive(true);
  const LazyInject<BattlePreloadManager> preload;
  std::shared_ptr<const RigInfo> look =
      co_await (preload ? preload->Rigs().GetRigInfoAsync(rig) : RigInfo::Load(rig, Looks()));
  // The component may be gone after the wait, so self is checked before the member serial is read.
  if (!self || own != serial || token.IsCancelled()) co_return;
  rigInfo = std::move(look);
  rigInfo && rigInfo->frontSkeleton ? Wear(isPlayer) : Disable();
}

void RigContainer::Wear(bool isPlayer) {
  const bool hasSkins = rigInfo->skins.contains(SkinType::Default);
  const std::string skin = hasSkins ? rigInfo->GetSkinName(SkinType::Default, isPlayer) : "";
  // A skin that the skeleton lacks is replaced by the empty name.
  skeletonView->SetSkeleton(rigInfo->frontSkeleton, rigInfo->frontSkeleton->FindSkin(skin) ? skin : "");
  skeletonView->SetRealTime(true);
  engine::Object& figure = skeletonView->GetObject();
  figure.SetScale({scale.x, scale.y, 1});
  figure.Get<engine::ui::SkeletonGraphic>().SetTouchable(isRaycastTarget);
  isInit = true;
  // This has to follow isInit, since NameOf answers with an empty name before that and the idle
  // animation would not start.
  SetAnimation(AnimationType::Idle, true);
}

void RigContainer::Disable() { skeletonView->GetObject().SetActive(false); }

std::string RigContainer::NameOf(AnimationType type) const {
  if (!isInit || !rigInfo->animations.contains(type)) return {};
  // The configured name is a pattern into which 1 is put. The result counts only if the skeleton
  // has such an animation.
  const std::string name = engine::Format(rigInfo->animations.at(type), 1);
  return rigInfo->frontSkeleton->FindAnimation(name) ? name : "";
}

void RigContainer::SetAnimation(AnimationType type, bool isLoop) {
  if (const std::string name = NameOf(type); !name.empty()) skeletonView->State().Play(0, name, isLoop);
}

float RigContainer::GetAnimationDuration(AnimationType type) const {
  return isInit ? SkeletonUtils::GetDuration(*rigInfo->frontSkeleton, NameOf(type)) : 0;
}

}  // namespace Tovaru::Game
