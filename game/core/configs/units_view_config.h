#pragma once
#include "engine/data/assets.h"
#include "engine/scene/templates.h"
#include "engine/skeletal/skeleton_data.h"
#include "foundation/base/configs_provider.h"
#include "game/api/click_target.h"
#include "game/api/unit_view.h"

// What units look like: content/config/battle/looks.json.
namespace Tovaru::Game {

enum class SkinType : int32_t { Default = 0 };
enum class EquipBoneType : int32_t { None = 0, UnitToCastle = 1 };
// How head, arm and body are found: in any slot that has the word in its name, or in the three slots for
// them.
enum class SkeletonPointsType : int32_t { NotOptimized = 0, SkeletonPoints = 1 };
engine::NameTable<SkinType> EnumNames(SkinType);
engine::NameTable<EquipBoneType> EnumNames(EquipBoneType);
engine::NameTable<SkeletonPointsType> EnumNames(SkeletonPointsType);

// The skins of a skeleton for the two sides.
struct SkinName {
  SkinType skinType = SkinType::Default;
  std::string playerSkin, enemySkin;

  static void Fields(auto& self, auto& field) {
    field("skinType", self.skinType);
    field("playerSkin", self.playerSkin);
    field("enemySkin", self.enemySkin);
  }
};

struct AnimationName {
  AnimationType aniType = AnimationType::None;
  std::string aniName;  // with {0} for the number of the facing

  static void Fields(auto& self, auto& field) {
    field("aniType", self.aniType, {.required = true});
    field("aniName", self.aniName, {.required = true});
  }
};

// Where the drawing of a skeleton is split, so that something else can stand between its parts.
struct ItemData {
  std::string separatorSlotName;
  std::string layerName = "Agents";  // without one it splits nothing
  int32_t maxRenderIndex = 0;        // the order of the parts within that layer

  static void Fields(auto& self, auto& field) {
    field("separatorSlotName", self.separatorSlotName);
    field("layerName", self.layerName);
    field("maxRenderIndex", self.maxRenderIndex);
  }
};

struct BoneData {
  std::string equipBone;
  EquipBoneType equipType = EquipBoneType::UnitToCastle;

  static void Fields(auto& self, auto& field) {
    field("equipBone", self.equipBone);
    field("equipType", self.equipType);
  }
};

struct ItemSlotsData {
  std::vector<ItemData> itemDatas;
  std::vector<BoneData> boneDatas;  // what is equipped goes to the first one
  int32_t renderIndex = 0;          // the skeletons' order within their layer
  Vec2 centerOffset;                // of the picture, from where the unit stands
  Vec2 obstacleOffset;

  static void Fields(auto& self, auto& field) {
    field("itemDatas", self.itemDatas);
    field("boneDatas", self.boneDatas);
    field("renderIndex", self.renderIndex);
    field("centerOffset", self.centerOffset);
    field("obstacleOffset", self.obstacleOffset);
  }
};

// One look. Everybody else names it by its id.
struct RigData {
  std::string id;
  std::string frontAsset, backAsset;  // skeletons
  std::string templateOverride;       // in place of the battle's usual unit template; may be empty
  bool useCastleInitializer = false;  // is animated as a building
  SkeletonPointsType initPointType = SkeletonPointsType::SkeletonPoints;
  std::vector<SkinName> skinsOverrides;
  std::vector<AnimationName> animationsOverrides;
  ItemSlotsData itemSlots;
  std::string clickTargetTemplate;  // in place of the battle's usual one; may be empty

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("frontAsset", self.frontAsset, {.required = true});
    field("backAsset", self.backAsset, {.required = true});
    field("templateOverride", self.templateOverride);
    field("useCastleInitializer", self.useCastleInitializer);
    field("initPointType", self.initPointType);
    field("skinsOverrides", self.skinsOverrides);
    field("animationsOverrides", self.animationsOverrides);
    field("itemSlots", self.itemSlots);
    field("clickTargetTemplate", self.clickTargetTemplate);
  }
};

// The looks of all units, and what their animations are called.
struct UnitsViewConfig : Providers::Configs::BaseConfig {
  const RigData* FindRig(std::string_view id) const;  // or none

  static void Fields(auto& self, auto& field) {
    field("defaultSkinNames", self.defaultSkinNames);
    field("defaultAnimationNames", self.defaultAnimationNames);
    field("rigsData", self.rigsData, {.required = true});
  }

  std::vector<SkinName> defaultSkinNames;
  std::vector<AnimationName> defaultAnimationNames;
  std::vector<RigData> rigsData;
};

// A look with its skeletons and their pictures, ready to be worn or shown on a screen:
//
//   std::shared_ptr<const RigInfo> look = co_await RigInfo::Load(config->FindRig("goblin"), config);
//   player.SetSkeleton(look->frontSkeleton, look->GetSkinName(SkinType::Default, true));
//
// What it has loaded goes with its last holder.
class RigInfo {
 public:
  // None for no look. Fails when something of it cannot be loaded. A click target of its own waits below
  // `container`.
  static engine::Task<std::shared_ptr<const RigInfo>> Load(const RigData* data, const UnitsViewConfig* config,
                                                           engine::Ref<IClickTarget> defaultClickTarget = {},
                                                           engine::Ref<engine::Object> container = {});
  RigInfo(const RigData& data, const UnitsViewConfig& config);  // its names only

  const std::string& GetSkinName(SkinType type, bool isPlayer) const;  // throws for a type without skins

  const RigData& data;
  std::map<SkinType, SkinName> skins;
  std::map<AnimationType, std::string> animations;
  engine::Asset<engine::skeletal::SkeletonData> frontSkeleton, backSkeleton;
  engine::Ref<IClickTarget> clickTargetTemplate;  // its own, or else the default one; may be none

 private:
  engine::Instance ownClickTarget;
};

}  // namespace Tovaru::Game
