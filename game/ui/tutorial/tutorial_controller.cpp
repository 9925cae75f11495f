/*
 * Leads the player through the tutorial's episodes, one step at a time. Init loads the overlays
 * and subscribes; from then on Tick looks at the current step, starts it when its trigger holds,
 * completes it when its event allows, and shows its overlay while the right screen is open.
 * Triggers and answers also arrive through the TutorialManager. EndStep cleans up after a step,
 * and CompleteCurrentStep moves on to the next step or episode. The current step lives in the
 * tutorial state, so any call that may complete it makes an earlier pointer out of date.
 */
#include "game/ui/tutorial/tutorial_controller.h"

#include "engine/core/log.h"
#include "engine/core/wait.h"
#include "engine/ui/canvas.h"
#include "foundation/base/logger.h"
#include "framework/router/rout_container.h"
#include "framework/time/time_module.h"
#include "game/api/routes.h"
#include "game/api/time_manager.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/meta/player/analytics_manager.h"
#include "game/meta/slots/slots_state.h"
#include "game/meta/story/storyline_state.h"

namespace Tovaru::Game {

namespace RoutKeys = Managers::Router::RoutKeys;

namespace {

constexpr const char* kTutorialTag = "TutorialController";

bool HasHeroInSlot() {
  return std::ranges::any_of(The<SlotsState>().HeroesSelect(), [](auto& id) { return !id.empty(); });
}

}  // namespace

void TutorialController::OnCreated() {
  // Held in bag rather than disp, because disp is cleared when the tutorial ends.
  bag += DI::Offer<TutorialController>(this);
  bag += DI::Offer<ITutorialController>(this);
}

// ---- The start ----

engine::Task<> TutorialController::Init(Block<> onComplete) {
  TutorialEpisode* episode = state->IsComplete() ? nullptr : PickEpisode();
  if (!episode) {
    CompleteTutorial();
    DelegateUtils::SafeInvoke(onComplete);
    co_return;
  }

  // The input is blocked while the overlays load.
  hold.Block(true);
  // The controller may be destroyed during the wait, so it is checked through this reference
  // before going on.
  const engine::Ref<TutorialController> self = this;
  std::vector<engine::Task<>> loads;
  for (const TutorialEpisode& each : state->Episodes()) {
    for (const TutorialStepInfo& step : each.steps) {
      if (!step.data.asset.empty()) loads.push_back(LoadOverlay(self, &step));
    }
  }
  co_await engine::All(std::move(loads));
  if (!self) co_return;

  state->Start();
  disp += manager->OnTrigger().Subscribe([this](TutorialTriggerKey key) { OnStepTrigger(key); });
  disp += manager->OnApplyStep().Subscribe([this] { CompleteCurrentStep(); });
  disp += manager->OnCancelStep().Subscribe([this] { CompleteTutorial(); });
  disp += time->OnTick().Subscribe([this](float seconds) { Tick(seconds); });
  StartEpisode(*episode, true, true);
}

engine::Task<> TutorialController::LoadOverlay(engine::Ref<TutorialController> self,
                                               const TutorialStepInfo* step) {
  // The step's address is the key, so the steps must not move while overlays exist.
  AddressableSceneObject& asset = self->overlays[step].asset = step->data.asset;
  asset.SetParent(self->canvasRoot);
  try {
    const engine::Ref<engine::Object> object = co_await asset.LoadAsync();
    object->SetActive(false);
    if (self) self->overlays[step].canvas = &object->Get<TutorialCanvas>();
  } catch (...) {
    if (self) engine::LogCaught("The tutorial goes without its overlay " + step->data.asset);
  }
}

// The player never goes back to an episode before one that he has finished.
TutorialEpisode* TutorialController::PickEpisode() const {
  const std::span<TutorialEpisode> episodes = state->Episodes();
  // Searches from the end for the last finished episode. If 0 and 2 of five are finished, next is
  // 3, episode 1 is completed along with them, and 3 is returned. A finished last episode gives
  // null.
  size_t next = episodes.size();
  while (next > 0 && !episodes[next - 1].IsComplete()) --next;
  for (TutorialEpisode& earlier : episodes.first(next)) earlier.Complete();
  return next < episodes.size() ? &episodes[next] : nullptr;
}

// ---- Episodes ----

void TutorialController::StartEpisode(TutorialEpisode& episode, bool isStart, bool changeRout) {
  state->SetCurrentEpisode(episode);
  const auto entry = std::ranges::find_if(episode.steps, [](auto& step) { return step.data.entryPoint; });
  // After a start of the game the whole episode is played; following on from another one, it may
  // begin later, at its entry point.
  episode.currentStep = isStart || entry == episode.steps.end() ? episode.StepAt(0) : &*entry;
  if (changeRout) LeadTo(episode.data.type, isStart);
}

void TutorialController::LeadTo(TutorialEpisodeType place, bool isStart) const {
  if (place == TutorialEpisodeType::Battle) {
    if (!battles->IsBattle()) battles->StartBattle(The<ActivitiesState>().Storyline().GetNextLocation());
  } else if (battles->IsBattle()) {
    battles->CloseBattle();
  } else if (isStart && !IsShowing(RoutKeys::Hub::hubBattlePage)) {
    router->GoTo(RoutKeys::Hub::hubBattlePage, {}, true);
  }
}

void TutorialController::CompleteEpisode(bool changeRout) {
  TutorialEpisode* episode = state->CurrentEpisode();
  if (!episode) return;
  DebugUtils::Log(kTutorialTag, "CompleteCurrentEpisode currentEpisodeID = [" + episode->data.title + "]");
  if (episode->currentStep) EndStep(*episode->currentStep);
  episode->Complete();
  // CompleteTutorial gets here through CompleteCurrentStep, and no further episode may start then.
  if (state->IsComplete()) return;
  const size_t next = episode->index + 1;
  next < state->Episodes().size() ? StartEpisode(state->Episodes()[next], false, changeRout)
                                  : CompleteTutorial();
}

void TutorialController::CompleteCurrentEpisode() {
  CompleteEpisode(false);
  hold.Block(false);
}

// The player has nothing to learn from it, so the next one begins as after a start of the game.
void TutorialController::SkipEpisode() {
  CompleteCurrentEpisode();
  if (!state->IsComplete()) state->CurrentEpisode()->currentStep = state->CurrentEpisode()->StepAt(0);
}

// The state is completed before the current step, which keeps CompleteEpisode from starting
// another episode. The overlays go last, as EndStep still needs the current one. Clearing disp
// ends the ticks.
void TutorialController::CompleteTutorial() {
  for (TutorialEpisode& episode : state->Episodes()) episode.Complete();  // skills wait for some of them
  if (!state->IsComplete()) state->Complete();
  CompleteCurrentStep();
  hold.Release();
  disp.Clear();
  overlays.clear();
  DebugUtils::Log(kTutorialTag, "CompleteTutorial");
}

// ---- Steps ----

void TutorialController::Tick(float seconds) {
  if (state->IsComplete()) return CompleteTutorial();  // by a promo code
  const TutorialStepInfo* step = CurrentStep();
  if (!step) return;
  // Each check below may complete the step and make another one current, so this is asked again
  // before going on.
  const auto isStillOn = [&] { return step == CurrentStep() && !step->isComplete; };
  if (!step->isStarted) CheckTrigger(*step);
  if (isStillOn()) CheckEvent(*step);
  if (isStillOn()) UpdateOverlay(*step);
  if (!isStillOn() || !hold.IsStranded(step->data.routKey, seconds)) return;
  DebugUtils::Warning(kTutorialTag, "The screen of the step \"" + step->data.id + "\" cannot be reached");
  CompleteCurrentEpisode();  // it costs the lesson, not the game
}

void TutorialController::CheckTrigger(const TutorialStepInfo& step) {
  using enum TutorialTriggerKey;
  // A screen over which another one is about to open is no place to block the input.
  const bool isThere = IsShowing(step.data.routKey) && !router->IsOrderLoading();
  bool holds = false;
  switch (step.data.trigger) {
    case OpenRout:
      holds = isThere;
      break;
    case LocationOpen:
      // A count of 3 holds from the third location passed onwards.
      holds = isThere && The<IGameState>().LastPassedLocation() >= int32_t(step.data.count);
      break;
    case CheckOpenHeroes:
      // Whoever has already put a hero in a slot needs no lesson about it.
      if (HasHeroInSlot()) return SkipEpisode();
      holds = true;
      break;
    case SkipOpenRout:
      // The player is already where this step would have led him, so it is completed without being
      // started.
      if (const auto* next = state->CurrentEpisode()->StepAt(step.index + 1);
          next && IsShowing(next->data.routKey))
        return CompleteCurrentStep();
      holds = isThere;
      break;
    case WaitCloseCurrentCanvas:
      holds = !IsShowing(step.data.routKey);
      break;
    default:  // the game reports it
      break;
  }
  if (holds) OnStepTrigger(step.data.trigger);
}

void TutorialController::CheckEvent(const TutorialStepInfo& step) {
  using enum TutorialTriggerKey;
  const TutorialTriggerKey event = step.data.event;
  // Told even before the step has started; for the back button events nothing else remains to be
  // done.
  hold.TellScreen(event);
  if (!step.isStarted) return;

  switch (event) {
    case None:
    case Block:
    case Reset:
      // With an overlay the step waits for the player's answer; without one it is over at once.
      if (OverlayOf(step)) return;
      break;
    case HideBackButton:
    case ShowBackButton:
      break;
    case Timer:
      if (The<Chronometer::TimeModule>().TotalTime() < step.completeTime) return;
      break;
    case EnableInterface:
    case DisableInterface:
      hold.Block(event == DisableInterface);
      break;
    case DogMopsSummon:
      if (OverlayOf(step)) return;
      if (!IsShowing(step.data.routKey)) router->GoTo(RoutKeys::Battle::main);
      break;
    default:  // it waits to be applied, unless the overlay that would do so could not be loaded
      if (OverlayOf(step) || step.data.asset.empty()) return;
  }
  CompleteCurrentStep();
}

void TutorialController::UpdateOverlay(const TutorialStepInfo& step) {
  TutorialCanvas* overlay = OverlayOf(step);
  // While screens are changing the overlay is left as it is.
  if (!overlay || !step.isStarted || router->IsLoadingActive() || !router->CurrentRout().Get()) return;
  const bool isShown = IsShowing(step.data.routKey);
  overlay->GetObject().SetActive(isShown);
  hold.TakeBackKey(isShown);
}

// Called both by CheckTrigger and by the manager's event, so a step that has started or waits for
// something else ignores it. The target must be set before Init, which runs Begin. The overlay is
// not shown yet; UpdateOverlay does that.
void TutorialController::OnStepTrigger(TutorialTriggerKey trigger) {
  TutorialStepInfo* step = CurrentStep();
  if (!step || step->isStarted || step->data.trigger != trigger) return;
  step->Start(The<Chronometer::TimeModule>().TotalTime());
  TutorialCanvas* overlay = OverlayOf(*step);
  if (!overlay) return;
  if (auto* screen = dynamic_cast<ITutorialTarget*>(router->CurrentRout().Get().Get()))
    overlay->SetTarget(screen->GetTriggerTarget(step->data.event));
  overlay->Init(*step);
  hold.PauseBattle(true);
}

void TutorialController::CompleteCurrentStep() {
  TutorialStepInfo* step = CurrentStep();
  if (!step || step->isComplete) return;
  TutorialEpisode& episode = *state->CurrentEpisode();
  if (const TutorialCanvas* overlay = OverlayOf(*step); overlay && overlay->DescText())
    The<AnalyticsManager>().ReportTutorialScreen(overlay->DescText()->Key());
  DebugUtils::Log(kTutorialTag, engine::Format("CompleteCurrentStep stepID = [{0}] currentEpisode = [{1}]",
                                               step->data.title.empty() ? step->data.id : step->data.title,
                                               episode.data.title));
  EndStep(*step);
  TutorialStepInfo* next = episode.StepAt(step->index + 1);
  // CompleteEpisode calls EndStep once more, which does nothing for a finished step.
  if (!next) return CompleteEpisode(true);
  // From here the episode counts as finished although steps remain; after a restart PickEpisode
  // goes past it.
  if (step->data.markAsComplete) episode.Complete();
  episode.currentStep = next;
}

void TutorialController::EndStep(TutorialStepInfo& step) {
  TutorialCanvas* overlay = OverlayOf(step);
  // Marks the step complete in any case, but cleans up just once, and only if it was started with
  // an overlay. That matches OnStepTrigger, so the battle is resumed only where it was paused.
  if (std::exchange(step.isComplete, true) || !overlay || !step.isStarted) return;
  The<engine::ui::Canvases>().Part(GetObject().Get<engine::ui::Canvas>());
  overlay->Dispose();
  overlay->GetObject().SetActive(false);
  hold.TakeBackKey(false);
  hold.PauseBattle(false);
}

// ---- What it looks at ----

TutorialStepInfo* TutorialController::CurrentStep() const {
  return state->CurrentEpisode() ? state->CurrentEpisode()->currentStep : nullptr;
}

// Null both for a step without an asset and for one whose overlay failed to load; CheckEvent tells
// them apart by the asset's name.
TutorialCanvas* TutorialController::OverlayOf(const TutorialStepInfo& step) const {
  const auto at = overlays.find(&step);
  return at == overlays.end() ? nullptr : at->second.canvas.Get();
}

bool TutorialController::IsShowing(const RoutKey& screen) const {
  return navigation->CurrentRout().Equals(screen);
}

}  // namespace Tovaru::Game
