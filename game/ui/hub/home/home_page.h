/*
 * Declares the home page, whose work falls into two halves: wiring its parts to the game, and a
 * chain of coroutines that shows news. The halves meet in entryStop, whose cancelling ends the
 * coroutines that hold its token, and in isBlockedOtherRouts, which keeps the news back. The parts
 * are bound by name through Fields.
 */
#pragma once
#include "game/meta/story/battle_result_info.h"
#include "game/ui/hub/home/prompts.h"
#include "game/ui/hub/mine/mine_building.h"
#include "game/ui/hub/selector/location_container.h"
#include "game/ui/hub/widgets/keys_box.h"
#include "game/ui/hub/widgets/side_buttons.h"
#include "game/ui/kit/pages/page_canvas.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/kit/widgets/camera_position.h"

namespace Tovaru::Game {

class BattleManager;

// Where the player comes home to: the castle at the place that he fights for, and the ways to everything
// else. Each time he does, the entry queue tells him what is new.
class BattlePageCanvas final : public PageCanvas, public ITutorialTarget, public ITutorialDataReceiver {
 public:
  engine::Task<> Init() override;
  engine::Task<> PostInit() override;
  void OnHide() override;

  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;
  void SetStartEvent(TutorialTriggerKey key) override;
  // Lifts the block but does not restart a stopped queue; the next PostInit does that.
  void Reset() override { isBlockedOtherRouts = false; }

  static void Fields(auto& self, auto& field) {
    // The base's fields must be passed on as well, or they would be left out of the binding.
    PageCanvas::Fields(self, field);
    field("topBar", self.topBar);
    field("castle", self.castlePosition);
    field("page", self.selector);
    field("mine", self.miningBuild);
    field("keysBox", self.keysBox);
    field("events", self.calendarEventsButton);
    field("hellMode", self.hellModeButton);
    field("settingsButton", self.settingsButton);
  }

 private:
  void Wire();
  void Unwire();
  void ReInit();
  bool IsCurrent() const;
  void OpenExitScreen() const;

  // entry_queue.cpp
  void ShowChests(const BattleResultInfo::Chests& chests);
  engine::Task<> RunEntryQueue(engine::CancelToken stop);
  // Once the page is at rest it waits three frames and tests again, until both tests hold. It
  // throws engine::Cancelled if a battle has begun, which ends the caller too.
  engine::Task<> UntilAtRest(engine::CancelToken stop) const;
  engine::Task<> ShowNews(engine::CancelToken stop);
  engine::Task<> GiveLateRewards(engine::CancelToken stop) const;
  engine::Task<> TellOfEndedDay(engine::CancelToken stop) const;
  void StopEntryQueue();

  engine::Ref<BattleHubTopContainer> topBar;
  engine::Ref<CameraPositionContainer> castlePosition;
  engine::Ref<LocationContainer> selector;
  engine::Ref<MiningBuildContainer> miningBuild;
  engine::Ref<KeysBoxContainer> keysBox;
  engine::Ref<CalendarEventsButton> calendarEventsButton;
  engine::Ref<HellModeButtonView> hellModeButton;
  engine::Ref<UIButton> settingsButton;
  LazyInject<BattleManager> battles;

  // Made by the first Init and kept when the page hides, so it goes on hearing of battles
  // meanwhile.
  std::optional<RateModel> rateModel;
  AppTrackingModel appTrackingModel;
  // Compared with the first of the chests at hand, so that the same result is not shown twice.
  // Being weak, it does not keep that result alive.
  std::weak_ptr<const ChestTakeResult> shownChest;  // the first of the last battle's
  // Kept so that OpenExitScreen can ask whether it is done.
  engine::Task<> entryQueue;
  engine::CancelSource entryStop;
  bool isBlockedOtherRouts = false;  // by the tutorial
  engine::Subscription languages;
};

}  // namespace Tovaru::Game
