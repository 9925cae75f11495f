/*
 * Drives the hub's location page: which location is shown, what its buttons allow, and how a
 * battle is started or a chest taken from it. Refresh copies the storyline's state into
 * isHardMode, nextLocation, lastPassedLocation and locationIndex, and the other methods work from
 * these copies. Arrows and swipes both go through Step, which moves the index, tells the storyline
 * and has UpdateInfo redraw the page. HasChest reads the visibility of the take button, so its
 * answer is only as fresh as the last ShowButtons.
 */
#include "game/ui/hub/selector/location_container.h"

#include "foundation/base/logger.h"
#include "game/api/routes.h"
#include "game/api/time_manager.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/battle/flow/locations/locations_controller.h"
#include "game/core/configs/hard_mode_config.h"
#include "game/core/configs/locations_view_config.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/ui/kit/basics/locks.h"

namespace Tovaru::Game {

namespace {

const std::string kSummaryChestId = "-1";

// It is marked first, so that nobody who hears of the reward can take it again.
TakeResult TakeOwnChest(LocationInfo& location) {
  // A failed take puts the mark back, so that the chest can be taken later, and yields a default
  // result, so that the other waiting chests still get their turn.
  location.SetRewardState(true);
  try {
    return The<RewardsManager>().TakeReward(ChestReward(location.Data().chestReward->chestTier));
  } catch (...) {
    location.SetRewardState(false);
    engine::LogCaught("The chest of a location cannot be given");
    return {};
  }
}

}  // namespace

void LocationContainer::Init(engine::Bag& disp) {
  disp += takeRewardButton->OnClick().Subscribe([this] { GetLocationReward(); });
  disp += hardModeButton->OnClick().Subscribe([this] { OpenHardModeInfo(); });
  disp += rightButton->OnClick().Subscribe([this] { Step(1); });
  disp += leftButton->OnClick().Subscribe([this] { Step(-1); });
  // An arrow that is off still answers a click, with the reason why it leads nowhere.
  for (const auto& arrow : {leftButton, rightButton})
    disp += arrow->OnClickWhileOff().Subscribe([this] { TellWhyNoStep(); });
  disp += startButton->Button().OnClick().Subscribe([this] { StartBattle(); });
  disp += locationSwipe->OnSuccess().Subscribe(
      [this](LocationSwipeDirection way) { Step(way == LocationSwipeDirection::Right ? 1 : -1); });
  Refresh();
  // The action holds its own copy of activities instead of this, so it does not need the container
  // when it runs.
  disp += engine::Subscription::Do([story = activities] {
    if (story) story->Storyline().TurnTo({});
  });
  // Gold madness and other bonuses begin and end while the player looks at it.
  disp += The<ITimeManager>().OnSecondPassed().Subscribe(
      [this] { startButton->ShowFactor(ChosenBattle(), locationIndex); });
}

void LocationContainer::Refresh() {
  isHardMode = Story().IsHardMode();
  nextLocation = isHardMode ? Story().GetNextHardLocation() : Story().GetNextLocation();
  lastPassedLocation = isHardMode ? Story().LastPassedHardLocationIndex() : Story().LastPassedLocation();
  // The choice made by Step is dropped before HubLocation is asked, so that the storyline picks
  // the location itself.
  Story().TurnTo({});
  locationIndex = Story().HubLocation();
  UpdateInfo();
}

UIButton* LocationContainer::GetTriggerTarget(TutorialTriggerKey key) {
  if (key == TutorialTriggerKey::OpenChest) return takeRewardButton.Get();
  return key == TutorialTriggerKey::BattleButton ? &startButton->Button() : nullptr;
}

// ---- What it shows ----

void LocationContainer::Step(int32_t by) {
  // A swipe is not locked at the ends as the arrows are, so the range is checked here.
  // nextLocation itself can be reached: when it is 5, a step from 4 to 5 counts and one from 5 to
  // 6 is dropped.
  if (locationIndex + by < 0 || locationIndex + by > nextLocation) return;
  locationIndex += by;
  Story().TurnTo(locationIndex);
  UpdateInfo();
}

void LocationContainer::TellWhyNoStep() const {
  HasChest() ? TellWhatOpens("HOME_CHEST_FIRST")
             : TellLocationThatOpens("COMPLETE_LOCATION_NEXT", locationIndex);
}

void LocationContainer::UpdateInfo() {
  if (locationIndex < 0 || locationIndex >= std::ssize(Story().ChosenLocations())) {
    return DebugUtils::Exception(engine::Format(
        "LocationContainer try to use out of range locationIndex:{0}! Do Something!", locationIndex));
  }
  const LocationInfo& location = Story().ChosenLocations()[size_t(locationIndex)];
  using enum BattleButtonView::State;
  // One location beyond the last passed can be fought: after 4, index 5 is active and 6 is not. A
  // value of -1 leaves just index 0 open. StartBattle applies the same test.
  startButton->SwitchState(locationIndex > lastPassedLocation + 1 ? DeActive : Active);
  startButton->UpdateView(ChosenBattle(), locationIndex);
  ShowRecord(location);
  ShowPlace(location);
  ShowButtons(location.HasOwnChest() && locationIndex <= lastPassedLocation);
  chestCounter->SetCount(int32_t(Story().WaitingChests().size()));
}

BattleButtonViewModel LocationContainer::ChosenBattle() const {
  // Built anew on each call, because the income changes with time. It only views the storyline's
  // list, so it must not be kept longer than that list.
  return {Story().ChosenLocations(), lastPassedLocation, BattleButtonViewModel::Income::OfThePlayer()};
}

void LocationContainer::ShowRecord(const LocationInfo& location) const {
  // A passed location counts as full whatever its current wave says: with 20 waves it reads 20/20.
  const int32_t record = location.IsPassed() ? location.CountWaves() : location.CurrentWave();
  waveContainer->InjectActivation(record, location.CountWaves());
  waveContainer->SwitchState(WaveRecordState::Record);
  waveContainer->SetRecordText(engine::Format("{0}/{1}", record, location.CountWaves()));
  if (!location.HasOwnChest()) return chestPreview->SetContainersStates(false);
  chestPreview->Init(ChestTier::Tier6);
  chestPreview->SetWaveProgress(waveContainer->Progress());
}

void LocationContainer::ShowPlace(const LocationInfo& location) const {
  const LocationData& data = location.Data();
  const auto* views = The<Providers::Configs::IConfigsProvider>().GetConfig<LocationsViewConfig>();
  const LocationView* view = views ? views->GetView(data.viewId) : nullptr;
  if (locationTitle && view) locationTitle->SetKey(view->nameKey.Text(), data.id);
  if (The<BattleManager>().IsBattle()) return;  // the field is not the hub's any more
  The<LocationsController>().ShowLocation(data.viewId);
  The<BattleState>().UpdateEnemyRig(location);
}

void LocationContainer::ShowButtons(bool isChestWaiting) const {
  // The two buttons replace each other, so no battle can be started from here while the chest
  // waits.
  startButton->GetObject().SetActive(!isChestWaiting);
  takeRewardButton->GetObject().SetActive(isChestWaiting);
  hardModeButton->GetObject().SetActive(Story().IsOpen(BattleType::HardMode));
  hardInfoContainer->SetActive(isHardMode);

  const bool mayGoBack = !isChestWaiting && locationIndex > 0;
  const bool mayGoOn = !isChestWaiting && locationIndex < nextLocation;
  // Arrows are shown by the length of the list but work by progress. With 10 locations and
  // nextLocation 5, the right arrow at index 5 is visible and locked; at index 9 it is gone.
  leftButton->GetObject().SetActive(locationIndex > 0);
  rightButton->GetObject().SetActive(locationIndex + 1 < std::ssize(Story().ChosenLocations()));
  leftButton->SetInteractableState(mayGoBack);
  rightButton->SetInteractableState(mayGoOn);
  lockedLeft->SetActive(!mayGoBack);
  lockedRight->SetActive(!mayGoOn);
  locationSwipe->SetInteractable(!isChestWaiting);
}

// ---- What it does ----

void LocationContainer::StartBattle() const {
  BattleManager& battles = The<BattleManager>();
  if (locationIndex > lastPassedLocation + 1 || battles.IsBattle()) return;
  if (router->IsOrderLoading()) return;  // a page on its way would come to lie over the battle
  isHardMode ? battles.StartHardModeBattle(locationIndex) : battles.StartBattle(locationIndex);
}

void LocationContainer::GetLocationReward() {
  // A copy, because taking a chest changes the reward state of its location while the loop runs.
  const std::vector<int32_t> waiting = Story().WaitingChests();
  if (waiting.empty()) return Refresh();
  std::vector<ChestTakeResult> chests{{.chestId = kSummaryChestId}};  // the first gives the look
  for (const int32_t index : waiting) {
    const TakeResult result =
        TakeOwnChest(*(isHardMode ? Story().GetHardLocation(index) : Story().GetLocation(index)));
    if (const auto* chest = std::get_if<ChestTakeResult>(&result)) chests.push_back(*chest);
  }
  ShowChest(MergeChests(chests)).Forget();  // once it is put away, the page turns to the next location
}

bool LocationContainer::ShowHardModeInfo() const {
  const bool isDue = !Story().IsShowHardMode() && Story().IsOpen(BattleType::HardMode);
  if (isDue) OpenHardModeInfo();
  return isDue;
}

void LocationContainer::OpenHardModeInfo() const {
  router->GoTo(Managers::Router::RoutKeys::Hub::hardModeInfo);
}

}  // namespace Tovaru::Game
