#pragma once
#include "foundation/base/di.h"
#include "framework/core/battle_passes.h"
#include "game/api/external_action.h"
#include "game/meta/skins/skin_collection.h"
#include "game/meta/skins/skin_sources.h"

// What keeps skins locked.
namespace Tovaru::Game {

// Progress that the player makes once. After it was seen, it never locks again in this run.
class ProgressSkinCondition : public ISkinCondition {
 public:
  bool Check() const final { return !(wasReached = wasReached || IsReached()); }
  std::string GetTitleDescription() const final;

  static void Fields(auto& self, auto& field) {
    field("titleKey", self.titleKey);
    field("descKey", self.descKey);
  }

  LocalizeKey titleKey, descKey;  // the description has a place for what is asked

 private:
  virtual bool IsReached() const = 0;
  mutable bool wasReached = false;
};

// The skin opens with a location.
struct OpenLocationSkinCondition final : ProgressSkinCondition {
  std::string GetDescription() const override;
  bool IsReached() const override;

  static void Fields(auto& self, auto& field) {
    ProgressSkinCondition::Fields(self, field);
    field("locationIndex", self.locationIndex, {.required = true});
  }

  int32_t locationIndex = 0;  // to be passed
};

// The skin opens with a property.
struct UnitPropertySkinCondition final : ProgressSkinCondition {
  std::string GetDescription() const override;
  bool IsReached() const override;

  static void Fields(auto& self, auto& field) {
    ProgressSkinCondition::Fields(self, field);
    field("propertyKey", self.propertyKey, {.required = true});
  }

  UnitPropertyKey propertyKey;  // to be open
};

// The skin opens with a group of properties.
struct UnitPropertyGroupSkinCondition final : ProgressSkinCondition {
  std::string GetDescription() const override;
  bool IsReached() const override;

  static void Fields(auto& self, auto& field) {
    ProgressSkinCondition::Fields(self, field);
    field("categoryKey", self.categoryKey, {.required = true});
    field("groupId", self.groupId, {.required = true});
  }

  UnitPropertyCategoryKey categoryKey;
  std::string groupId;  // to be open
};

// The skin is a prize somewhere.
class PrizeSkinCondition : public ISkinCondition, public IExternalAction {
 public:
  bool Check() const override { return !IsOwned(); }
  std::string GetTitleDescription() const override { return {}; }

  static void Fields(auto& self, auto& field) { field("skinId", self.skinId, {.required = true}); }

  std::string skinId;

 protected:
  bool IsOwned() const;
};

// Locks until the skin is taken from the pass, or the pass is over.
class BattlePassSkinCondition final : public PrizeSkinCondition {
 public:
  bool Check() const override { return !IsFinished() && !IsRewardTaken(); }
  std::string GetTitleDescription() const override { return TextFor(titleStartKey, titleNotStartKey); }
  std::string GetDescription() const override { return TextFor(descStartKey, descNotStartKey); }
  bool IsAvailableAction() const override;
  void ExecuteAction() override;

  static void Fields(auto& self, auto& field) {
    PrizeSkinCondition::Fields(self, field);
    field("battlePassId", self.battlePassId, {.required = true});
    field("titleNotStartBPKey", self.titleNotStartKey);
    field("descNotStartBPKey", self.descNotStartKey);
    field("titleStartBPKey", self.titleStartKey);
    field("descStartBPKey", self.descStartKey);
  }

 private:
  struct Level {
    int32_t number = 0;  // from 1
    bool isPaid = false;
  };
  const GameCore::Features::BattlePass::IBattlePassInstance* Pass() const;
  std::span<const Level> LevelsWithSkin() const;
  bool IsFinished() const;
  bool IsRewardTaken() const;
  std::string TextFor(const LocalizeKey& running, const LocalizeKey& waiting) const;

  int32_t battlePassId = 0;
  LocalizeKey titleNotStartKey, descNotStartKey, titleStartKey, descStartKey;
  mutable std::optional<std::vector<Level>> levels;
};

// The skin is a prize of the clans' wars.
class VersusRewardsSkinCondition final : public PrizeSkinCondition {
 public:
  std::string GetDescription() const override;
  bool IsAvailableAction() const override { return !IsOwned() && CanTakePart(); }
  void ExecuteAction() override;

  static void Fields(auto& self, auto& field) {
    PrizeSkinCondition::Fields(self, field);
    field("descRewardKey", self.descRewardKey);
    field("descNotOpenKey", self.descNotOpenKey);
  }

 private:
  bool CanTakePart() const { return versus && versus->IsClansOpen() && versus->IsUserInClan(); }
  LocalizeKey descRewardKey, descNotOpenKey;
  LazyInject<IVersusSkinSource> versus;
};

// Locks early in the story, and while the daily login still gives the skin.
class DailyLoginSkinCondition final : public PrizeSkinCondition {
 public:
  bool Check() const override { return IsTooEarly() || IsAvailableAction(); }
  std::string GetTitleDescription() const override;
  std::string GetDescription() const override;
  bool IsAvailableAction() const override { return !IsOwned() && !IsTooEarly() && IsRunning(); }
  void ExecuteAction() override;

  static void Fields(auto& self, auto& field) {
    PrizeSkinCondition::Fields(self, field);
    field("dailyRewardId", self.dailyRewardId, {.required = true});
    field("titleDailyRewardKey", self.titleKey);
    field("descDailyRewardKey", self.descKey);
    field("descNotOpenDailyRewardKey", self.descNotOpenKey);
  }

 private:
  static bool IsTooEarly();
  bool IsRunning() const;
  int32_t dailyRewardId = 0;
  LocalizeKey titleKey, descKey, descNotOpenKey;
};

// The skin is a prize of the roulette.
class RouletteSkinCondition final : public PrizeSkinCondition {
 public:
  std::string GetDescription() const override;
  bool IsAvailableAction() const override { return false; }  // the wheel comes when it will
  void ExecuteAction() override {}

  static void Fields(auto& self, auto& field) {
    PrizeSkinCondition::Fields(self, field);
    field("descRoulett", self.descKey);
  }

 private:
  LocalizeKey descKey;
};

}  // namespace Tovaru::Game
