#pragma once
#include "framework/meta_ui/passes/pass_reward_view.h"
#include "framework/meta_ui/tracks/track_card.h"
#include "framework/meta_ui/tracks/track_list.h"

namespace Tovaru::GameCore::Features::BattlePass {

class StagesSpawnController;

// The card of one reward of a stage.
class StageElementController final : public Tracks::TrackCard {
 public:
  void SetData(StagesSpawnController& list, BattlePassLevelInfo level);
  void UpdateView();
  void ShowFlight() const;  // its reward has just been taken

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    TrackCard::Fields(self, field);
    field("rewardImage", self.rewardImage, {.required = true});
    field("takeButtonContainer", self.takeButtonContainer, {.required = true});
    field("lockContainer", self.lockContainer, {.required = true});
    field("lockShadowObject", self.lockShadowObject, {.required = true});
    field("shadowObject", self.shadowObject, {.required = true});
  }

 private:
  const TrackReward* ShownReward() const;  // or none
  void UpdateGraphics();
  void OnTakeButtonClicked();
  void OnFullButtonClicked();

  engine::Ref<engine::ui::Image> rewardImage;
  engine::Ref<engine::Object> takeButtonContainer, lockContainer, lockShadowObject, shadowObject;
  StagesSpawnController* stages = nullptr;  // above it
  BattlePassLevelInfo info;
};

// The number of a level on the track of a battle pass.
class StageLevelController final : public Tracks::TrackMarker {
 public:
  void UpdateView(int32_t level, int32_t levelOfPass);
};

// One stage: its two cards, its marker, and the way to skip it.
class StageItemController final : public engine::Component {
 public:
  void SetData(StagesSpawnController& list, int32_t ownLevel);
  void UpdateView() const;
  StageElementController& Card(bool isPaid) const { return isPaid ? *paidElement : *freeElement; }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("free", self.freeElement, {.required = true});
    field("paid", self.paidElement, {.required = true});
    field("marker", self.levelView, {.required = true});
    field("skip", self.skipButton, {.required = true});
  }

 private:
  engine::Ref<StageElementController> freeElement, paidElement;
  engine::Ref<StageLevelController> levelView;
  engine::Ref<engine::ui::Button> skipButton;
  IBattlePassInstance* pass = nullptr;
  int32_t level = 0;
};

// The stages of a pass, in the TrackList on its object.
class StagesSpawnController final : public engine::Component {
 public:
  void Inject(IBattlePassInstance& shown);
  void UpdateViews() const;

  IBattlePassInstance& Pass() const { return *pass; }
  Tracks::TrackList& List() const { return GetObject().Get<Tracks::TrackList>(); }
  const std::vector<engine::Ref<StageItemController>>& Stages() const { return stages; }
  const engine::Event<>& OnFailToTakePaidReward() const { return paidRewardRefused; }

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("dropItemReceiver", self.dropItemReceiver, {.required = true});
    field("defaultDropReceiver", self.defaultPlace);
    field("seasonDropReceiver", self.seasonPlace);
  }

 private:
  friend class StageElementController;

  struct ReceiverPlace {
    engine::Vec2 anchor{0.5f, 1}, position;

    template <class Self, class Visitor>
    static void Fields(Self& self, Visitor& field) {
      field("anchor", self.anchor);
      field("position", self.position);
    }
  };

  engine::Ref<Drops::DropItemReceiver> dropItemReceiver;
  ReceiverPlace defaultPlace, seasonPlace;
  IBattlePassInstance* pass = nullptr;
  std::vector<engine::Ref<StageItemController>> stages;
  engine::EventSource<> paidRewardRefused;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
