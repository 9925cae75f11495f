/*
 * Declares the stage list of a pass from the whole down to the single card. StagesSpawnController
 * owns the list of items and the pass pointer, each StageItemController joins a free card, a paid
 * card and a marker for one level, and the cards point back to the list to reach the pass. Data
 * must be set from the top by Inject before any view is updated, because the pointers are null
 * until then.
 */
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
  // Refreshes the state only; the reward's own graphics stay as SetData made them.
  void UpdateView();
  void ShowFlight() const;  // its reward has just been taken

  static void Fields(auto& self, auto& field) {
    TrackCard::Fields(self, field);
    field("rewardImage", self.rewardImage);
    field("takeButtonContainer", self.takeButtonContainer);
    field("lockContainer", self.lockContainer);
    field("lockShadowObject", self.lockShadowObject);
    field("shadowObject", self.shadowObject);
  }

 private:
  // The choice depends on whether the game can take the reward now, so it is made anew on each
  // call.
  const TrackReward* ShownReward() const;  // or none
  void UpdateGraphics();
  void OnTakeButtonClicked();
  static engine::Task<> ShowDetails(engine::Ref<StageElementController> self);  // of the reward

  engine::Ref<engine::ui::Image> rewardImage;
  engine::Ref<engine::Object> takeButtonContainer, lockContainer, lockShadowObject, shadowObject;
  // Not owned. The card reads the pass through it, so the list must outlive the card's clicks and
  // updates.
  StagesSpawnController* stages = nullptr;  // above it
  BattlePassLevelInfo info;
};

// The number of a level on the track of a battle pass.
class StageLevelController final : public Tracks::TrackMarker {
 public:
  // A level below levelOfPass is complete, an equal one is unlocked, and a higher one is locked.
  void UpdateView(int32_t level, int32_t levelOfPass);
};

// One stage: its two cards, its marker, and the way to skip it.
class StageItemController final : public engine::Component {
 public:
  void SetData(StagesSpawnController& list, int32_t ownLevel);
  void UpdateView() const;
  StageElementController& Card(bool isPaid) const { return isPaid ? *paidElement : *freeElement; }

  static void Fields(auto& self, auto& field) {
    field("free", self.freeElement);
    field("paid", self.paidElement);
    field("marker", self.levelView);
    field("skip", self.skipButton);
  }

 private:
  engine::Ref<StageElementController> freeElement, paidElement;
  engine::Ref<StageLevelController> levelView;
  engine::Ref<engine::ui::Button> skipButton;
  IBattlePassInstance* pass = nullptr;
  // Counts from 1; zero only until SetData.
  int32_t level = 0;
};

// The stages of a pass, in the TrackList on its object.
class StagesSpawnController final : public engine::Component {
 public:
  void Inject(IBattlePassInstance& shown);
  void UpdateViews() const;

  IBattlePassInstance& Pass() const { return *pass; }
  Tracks::TrackList& List() const { return GetObject().Get<Tracks::TrackList>(); }
  // In the order of levels, so the stage of level n is at index n - 1.
  const std::vector<engine::Ref<StageItemController>>& Stages() const { return stages; }
  const engine::Event<>& OnFailToTakePaidReward() const { return paidRewardRefused; }

  static void Fields(auto& self, auto& field) {
    field("dropItemReceiver", self.dropItemReceiver);
    field("defaultDropReceiver", self.defaultPlace);
    field("seasonDropReceiver", self.seasonPlace);
  }

 private:
  // The cards need the drop receiver and must raise paidRewardRefused; other classes can only
  // subscribe, through OnFailToTakePaidReward.
  friend class StageElementController;

  struct ReceiverPlace {
    engine::Vec2 anchor{0.5f, 1}, position;

    static void Fields(auto& self, auto& field) {
      field("anchor", self.anchor);
      field("position", self.position);
    }
  };

  engine::Ref<Drops::DropItemReceiver> dropItemReceiver;
  // Inject picks seasonPlace if the pass is a season and defaultPlace otherwise.
  ReceiverPlace defaultPlace, seasonPlace;
  IBattlePassInstance* pass = nullptr;
  std::vector<engine::Ref<StageItemController>> stages;
  // Raised by a paid card in two cases: the pass refused to give its reward, or a click on its
  // details ended without a screen having been shown.
  engine::EventSource<> paidRewardRefused;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
