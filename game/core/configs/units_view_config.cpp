/*
 * Turns a look's record from the configuration into a RigInfo that can be shown. FindRig picks the
 * record by id, and RigInfo::Load merges its names with the defaults, loads both skeletons with
 * their drawings and settles which click target counts. The shared result is handed out only when
 * all of that is done.
 */
#include "game/core/configs/units_view_config.h"

#include "engine/render/skeletons.h"

namespace Tovaru::Game {

engine::NameTable<SkinType> EnumNames(SkinType) { return {{"Default", SkinType::Default}}; }

engine::NameTable<EquipBoneType> EnumNames(EquipBoneType) {
  return {{"None", EquipBoneType::None}, {"UnitToCastle", EquipBoneType::UnitToCastle}};
}

engine::NameTable<SkeletonPointsType> EnumNames(SkeletonPointsType) {
  return {{"NotOptimized", SkeletonPointsType::NotOptimized},
          {"SkeletonPoints", SkeletonPointsType::SkeletonPoints}};
}

const RigData* UnitsViewConfig::FindRig(std::string_view id) const {
  const auto at = std::find_if(rigsData.begin(), rigsData.end(), [&](auto& rig) { return rig.id == id; });
  return at == rigsData.end() ? nullptr : &*at;
}

namespace {

// Takes the name by value, so that the coroutine keeps its own copy while it waits.
engine::Task<engine::Asset<engine::skeletal::SkeletonData>> LoadSkeleton(std::string name) {
  const auto skeleton = co_await The<engine::Assets<engine::skeletal::SkeletonData>>().Load(name);
  co_await The<engine::Skeletons>().LoadDrawings(skeleton);
  co_return skeleton;
}

}  // namespace

// The defaults go in first, so an override of the same type replaces its entry, and types without
// an override keep the default. Within one list the last entry of a type wins.
RigInfo::RigInfo(const RigData& data, const UnitsViewConfig& config) : data(data) {
  for (const auto* names : {&config.defaultSkinNames, &data.skinsOverrides}) {
    for (const SkinName& name : *names) skins[name.skinType] = name;
  }
  for (const auto* names : {&config.defaultAnimationNames, &data.animationsOverrides}) {
    for (const AnimationName& name : *names) animations[name.aniType] = name.aniName;
  }
}

engine::Task<std::shared_ptr<const RigInfo>> RigInfo::Load(const RigData* data, const UnitsViewConfig* config,
                                                           engine::Ref<IClickTarget> defaultClickTarget,
                                                           engine::Ref<engine::Object> container) {
  if (!data) co_return nullptr;
  // The result keeps a reference to the record, not a copy, so the configuration has to outlive
  // every RigInfo made from it.
  auto info = std::make_shared<RigInfo>(*data, *config);
  // Both loads are started before either is awaited, so neither skeleton waits for the other.
  const auto front = LoadSkeleton(data->frontAsset), back = LoadSkeleton(data->backAsset);
  info->frontSkeleton = co_await front;
  info->backSkeleton = co_await back;
  info->clickTargetTemplate = defaultClickTarget;
  if (data->clickTargetTemplate.empty()) co_return info;

  const auto source = co_await The<engine::Assets<engine::Template>>().Load(data->clickTargetTemplate);
  engine::Object& own = engine::Instantiate(*source, container.Get());
  own.SetActive(false);
  info->ownClickTarget = engine::Instance(own);
  // Without an IClickTarget in the instance, the default set above stays.
  if (auto* target = own.Find<IClickTarget>()) info->clickTargetTemplate = target;
  co_return info;
}

const std::string& RigInfo::GetSkinName(SkinType type, bool isPlayer) const {
  const auto at = skins.find(type);
  if (at == skins.end())
    throw std::invalid_argument("The look " + data.id + " has no skins of the type " + engine::NameOf(type));
  return isPlayer ? at->second.playerSkin : at->second.enemySkin;
}

}  // namespace Tovaru::Game
