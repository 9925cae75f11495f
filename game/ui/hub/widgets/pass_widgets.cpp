/*
 * Keeps the battle pass buttons and the gold bonus sign in step with the running passes and
 * bonuses. InitOnHome hangs their updates on the time manager: the group of buttons chooses once a
 * second which of them are on and then has those look for their pass, while the gold bonus redraws
 * at each tick. A button stores only a pass id and asks for the instance anew at each use. Gold
 * madness links both parts, as its factor chooses the buttons and its pass gives the time left.
 */
#include "game/ui/hub/widgets/pass_widgets.h"

#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/router/router.h"
#include "framework/ui/panels/battle_pass_options.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/routes.h"
#include "game/api/time_manager.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/core/configs/main_config.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/shop/battle_passes.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/basics/locks.h"
#include "game/ui/kit/basics/passes.h"

namespace Tovaru::Game {

namespace {

// Asks twice for each level below the current one, with the flag off and on. At level 3 that is
// levels 1 and 2, so level 3 itself does not count yet. Without a pass the result is 0.
int32_t CountWaitingRewards(const IBattlePassInstance* pass) {
  int32_t count = 0;
  for (int32_t level = 1; pass && level < pass->Level(); ++level)
    count += pass->CheckCanTakeReward({false, level}) + pass->CheckCanTakeReward({true, level});
  return count;
}

int64_t SecondsOfGoldMadness() {
  const IBattlePassInstance* pass = FindStartedPass(TypeOfBattlePass::GoldMadness);
  return pass ? pass->GetSecondsToEnd() : 0;
}

void TellWhatOpensPasses() {
  // The test is whether there is an index, not what it is, so location 0 is named as well.
  const std::optional<int32_t> location = The<BattlePassManager>().LocationOfFirstPass();
  location ? TellLocationThatOpens("COMPLETE_LOCATION_PASS", *location) : TellWhatOpens("HOME_PASS_SOON");
}

void OpenGoldBonusCanvas() {
  using namespace Managers::Router;
  The<IRouter>().GoTo(RoutKeys::Alerts::goldBonusAlert);
}

}  // namespace

// ---- Battle passes ----

void BattlePassButtonController::Init(engine::Bag& disp) {
  disp += button->OnClick().Subscribe([this] { ShowActualBattlePass(); });
  disp += button->OnClickWhileOff().Subscribe(TellWhatOpensPasses);
}

IBattlePassInstance* BattlePassButtonController::Instance() const {
  const auto* passes = FindThe<IBattlePasses>();
  return passes && passId ? passes->GetBattlePassInstance(*passId) : nullptr;
}

void BattlePassButtonController::UpdateData() {
  if (!GetObject().IsSwitchedOn()) return;
  // The id is replaced only when a started pass is found, so the button otherwise stays with the
  // last one it knew.
  if (const IBattlePassInstance* started = FindStartedPass(typeOfBattlePass)) passId = started->Id();
  const IBattlePassInstance* pass = Instance();
  inactiveState->SetActive(!pass);
  activeState->SetActive(pass);
  button->SetInteractableState(pass);
  OnFrame();
}

void BattlePassButtonController::OnFrame() {
  const IBattlePassInstance* pass = Instance();
  const int32_t waiting = CountWaitingRewards(pass);
  counterContainer->SetActive(waiting > 0);
  counterText->SetText(engine::ToText(waiting));
  if (pass) activeProgressSlider->SetShare(pass->ShareOfLevel());  // its screen lies over the page
  if (!pass || !timerText) return;
  timerText->SetText(CountdownText(double(pass->GetSecondsToEnd())));
  // ShowRunning switches the object on again at the next second, but its UpdateData ends up here
  // and hides it within the same call.
  if (pass->GetSecondsToEnd() < 1) GetObject().SetActive(false);
}

void BattlePassButtonController::ShowActualBattlePass() const {
  using namespace GameCore::Features::Screens;
  if (Instance() && CoreScreens())
    CoreScreens()->OpenFragment(CoreFragmentKind::BattlePass, BattlePassFragmentOptions(Instance()));
}

void BattlePassButtons::InitOnHome(engine::Bag& disp) {
  for (const auto& each : {bigBattlePass, battlePass, goldBattlePass}) each->Init(disp);
  ShowRunning();
  disp += The<ITimeManager>().OnSecondPassed().Subscribe([this] { ShowRunning(); });
}

void BattlePassButtons::ShowRunning() const {
  const bool hasPasses = FindThe<IBattlePasses>();
  const bool isGoldMadness = The<GBonusUpgradeManager>().GetGoldMadnessPercentFactor() > 0;
  for (const auto& each : {bigBattlePass, battlePass, goldBattlePass}) {
    // Without madness the comparison is true for the big button alone, with madness for the two
    // small ones. It has to come before UpdateData, which returns at once for a button that is
    // off.
    each->GetObject().SetActive(hasPasses && (each == bigBattlePass) != isGoldMadness);
    each->UpdateData();
  }
}

// ---- The gold bonus ----

void GoldBonusController::InitOnHome(engine::Bag& disp) {
  disp += button->OnClick().Subscribe(OpenGoldBonusCanvas);
  disp += The<ITimeManager>().OnTick().Subscribe([this](float) { UpdateView(); });
  // The next madness is to be explained.
  if (SecondsOfGoldMadness() < 1) The<GoldBonusState>().isNeedOpenInfo = true;
  UpdateView();
}

bool GoldBonusController::ExplainMadness() {
  const bool opens = SecondsOfGoldMadness() >= 1 && The<GoldBonusState>().isNeedOpenInfo;
  if (opens) OpenGoldBonusCanvas();  // closing it clears the state
  return opens;
}

void GoldBonusController::UpdateView() const {
  const GBonusUpgradeManager& bonuses = The<GBonusUpgradeManager>();
  const GoldBonusState& state = The<GoldBonusState>();
  const auto madnessLeft = double(SecondsOfGoldMadness());
  const bool isGoldMadness = bonuses.GetGoldMadnessPercentFactor() > 0 && madnessLeft > 0;
  goldMadnessState->SetActive(isGoldMadness);
  defaultState->SetActive(!isGoldMadness);
  timerContainer->SetActive(isGoldMadness || state.IsActive());
  // The ticks come from the time manager and not from this object, so it can show itself again
  // after it was hidden.
  GetObject().SetActive(isGoldMadness || state.IsActive() || bonuses.GetBenefitPercentFactor() > 0);

  // The countdown is for whichever ends first. With 600 seconds of madness and 200 of an active
  // bonus it shows the 200, and without the bonus the 600.
  const bool endsFirst = madnessLeft > 0 && (!state.IsActive() || madnessLeft < state.time);
  if (const double left = endsFirst ? madnessLeft : state.time; left > 0)
    timerText->SetText(CountdownText(left));
  const int32_t location = The<ActivitiesState>().Storyline().HubLocation();
  factorText->SetText(engine::Format("+{0:0.##}", bonuses.GetBattleFactor(location)));
}

}  // namespace Tovaru::Game
