#pragma once
#include "engine/ui/label.h"
#include "framework/meta_ui/daily_login/daily_reward_view.h"
#include "framework/meta_ui/passes/pass_reward_view.h"
#include "game/core/configs/rewards.h"
#include "game/ui/kit/basics/rarity_frame.h"

namespace Tovaru::Game {

// One kind of reward, on a stage of a battle pass or on a day of the daily login. Given another kind, it
// hides.
class TrackRewardView : public engine::Component,
                        public GameCore::Features::BattlePass::RewardViewController,
                        public GameCore::Features::DailyLogin::RewardViewController {
 public:
  virtual RewardType Kind() const = 0;

  void Inject(int32_t, const GameCore::BattlePassRewardInfo& reward,
              const GameCore::Features::BattlePass::RewardItemView& look) final;
  void Inject(const GameCore::TrackReward& reward,
              const GameCore::Features::DailyLogin::RewardItemView& look) final;
  // None has a screen of its own.
  engine::Task<bool> OnItemClick() final { return engine::Task<bool>::Done(false); }
  std::unique_ptr<GameCore::Features::Drops::DropItemData> GetDropItemData() const override {
    return nullptr;
  }

  void UpdateView(bool isShadowActive) final;

  static void Fields(auto& self, auto& field) {
    field("image", self.image);
    field("text", self.text);
    field("swaying", self.swaying, {.optional = true, .byName = false});
  }

 protected:
  virtual void Fill() = 0;

  RewardPtr reward;
  engine::Ref<engine::ui::Image> image;
  engine::Ref<engine::ui::Label> text;

 private:
  void Show(const std::string& json, engine::Color textColor);
  void WriteOnPaper();

  engine::Ref<engine::Object> swaying;  // may be none
  bool isOnPass = false;
};

template <class T>
class TrackRewardViewOf : public TrackRewardView {
 public:
  RewardType Kind() const final { return T().Type(); }

 protected:
  const T& Reward() const { return static_cast<const T&>(*reward); }
};

// A faster battle, on the track of a pass.
class BattleSpeedRewardViewController final : public TrackRewardViewOf<BattleSpeedReward> {
  void Fill() override;
};

// A skin of the castle, on the track of a pass.
class CastleRewardViewController final : public TrackRewardViewOf<CastleSkinReward> {
  void Fill() override;
};

// Money, on the track of a pass.
class CurrencyRewardViewController final : public TrackRewardViewOf<CurrencyReward> {
  void Fill() override;
  std::unique_ptr<GameCore::Features::Drops::DropItemData> GetDropItemData() const override;
};

// A chest, on the track of a pass.
class ChestRewardViewController final : public TrackRewardViewOf<ChestReward> {
 public:
  static void Fields(auto& self, auto& field) {
    TrackRewardView::Fields(self, field);
    field("chestTierKey", self.chestTierKey);
  }

 private:
  void Fill() override;

  std::string chestTierKey = "TRACK_CHEST";
};

// More gold for some time, on the track of a pass; its text is the factor.
class GoldBonusRewardViewController final : public TrackRewardViewOf<GoldBonusReward> {
 public:
  static void Fields(auto& self, auto& field) {
    TrackRewardView::Fields(self, field);
    field("timeText", self.timeText);
  }

 private:
  void Fill() override;

  engine::Ref<engine::ui::Label> timeText;
};

// Cards of a hero, on the track of a pass.
class HeroRewardViewController final : public TrackRewardViewOf<HeroReward> {
 public:
  static void Fields(auto& self, auto& field) {
    TrackRewardView::Fields(self, field);
    field("iconBackground", self.frame.background);
    field("iconBorder", self.frame.border);
    field("cardsText", self.cardsText, {.optional = true});
  }

 private:
  void Fill() override;

  RarityFrame frame;
  engine::Ref<engine::ui::Label> cardsText;  // may be none
};

// A hero who is lent for some time, on the track of a pass.
class TemporaryHeroViewController : public TrackRewardViewOf<TemporaryHeroReward> {
 public:
  static void Fields(auto& self, auto& field) {
    TrackRewardView::Fields(self, field);
    field("iconBackground", self.frame.background);
    field("iconBorder", self.frame.border);
    field("timeText", self.timeText);
    field("lvlText", self.lvlText);
  }

 protected:
  virtual void UpdateDuration();

  engine::Ref<engine::ui::Label> timeText;

 private:
  void Fill() override;

  RarityFrame frame;
  engine::Ref<engine::ui::Label> lvlText;
};

void DeclareTrackRewardViews();

}  // namespace Tovaru::Game
