#pragma once
#include "framework/router/router.h"
#include "game/ui/hub/selector/battle_button.h"
#include "game/ui/hub/selector/location_parts.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/kit/pages/wave_record.h"

namespace Tovaru::Game {

// Shows one location at a time, of the story or of hard mode, and starts its battle. While a chest waits on
// the one that is shown, the player can only take it.
class LocationContainer final : public engine::Component, public ITutorialTarget {
 public:
  void Init(engine::Bag& disp);  // of its page
  void Refresh();                // turns to the furthest chest that waits, or else to the next battle
  void UpdateInfo();             // stays where the player has turned to
  bool HasChest() const { return takeRewardButton->GetObject().IsSwitchedOn(); }  // that waits to be taken
  bool ShowHardModeInfo() const;  // once, when the mode has opened; true when it opens
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  static void Fields(auto& self, auto& field) {
    field("leftButton", self.leftButton);
    field("rightButton", self.rightButton);
    field("battle", self.startButton);
    field("locationTitle", self.locationTitle, {.optional = true});
    field("waveRecord", self.waveContainer);
    field("lockedLeft", self.lockedLeft);
    field("lockedRight", self.lockedRight);
    field("locationSwipe", self.locationSwipe);
    field("chestPreview", self.chestPreview);
    field("chestCounter", self.chestCounter);
    field("takeReward", self.takeRewardButton);
    field("hardMode", self.hardModeButton);
    field("hardInfo", self.hardInfoContainer);
  }

 private:
  StorylineState& Story() const { return activities->Storyline(); }

  void Step(int32_t by);
  void TellWhyNoStep() const;
  BattleButtonViewModel ChosenBattle() const;
  void ShowRecord(const LocationInfo& location) const;
  void ShowPlace(const LocationInfo& location) const;
  void ShowButtons(bool isChestWaiting) const;

  void StartBattle() const;
  void GetLocationReward();
  void OpenHardModeInfo() const;

  engine::Ref<UIButton> leftButton, rightButton, takeRewardButton, hardModeButton;
  engine::Ref<BattleButtonView> startButton;
  engine::Ref<engine::ui::Label> locationTitle;
  engine::Ref<BattleHubWaveContainer> waveContainer;
  engine::Ref<engine::Object> lockedLeft, lockedRight, hardInfoContainer;
  engine::Ref<LocationSwipeContainer> locationSwipe;
  engine::Ref<LocationChestContainer> chestPreview;
  engine::Ref<ChestNotificationContainer> chestCounter;
  LazyInject<Managers::Router::IRouter> router;
  LazyInject<ActivitiesState> activities;

  bool isHardMode = false;
  int32_t nextLocation = 0, lastPassedLocation = -1, locationIndex = 0;
};

}  // namespace Tovaru::Game
