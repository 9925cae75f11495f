/*
 * Brings up the home page and keeps it tied to the game while it shows. Init drops old wiring;
 * PostInit waits for the hub, wires the page, shows the last battle's chests and starts the entry
 * queue; OnHide undoes this. What Wire subscribes to is held in disp, so Unwire ends it together,
 * and ReInit builds it anew when the language or the last passed location changes.
 */
#include "game/ui/hub/home/home_page.h"

#include "engine/core/wait.h"
#include "engine/data/translations.h"
#include "framework/core/tqgc.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/time_manager.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/meta/mine/mine_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/quests/quests_manager.h"

namespace Tovaru::Game {

using GameCore::Features::Screens::CoreScreens;

engine::Task<> BattlePageCanvas::Init() {
  Unwire();  // it may be opened over itself
  co_await PageCanvas::Init();
  if (!rateModel) rateModel.emplace();
}

engine::Task<> BattlePageCanvas::PostInit() {
  // The page may be gone by the time the hub is there. The Ref is false then, and no member may be
  // touched.
  const engine::Ref<BattlePageCanvas> self = this;
  // The chests are copied out before the wait, so the pointer to the last result is not used after
  // it.
  const BattleResultInfo* earned = The<BattleState>().LastRewardInfo();
  const BattleResultInfo::Chests chests = earned ? earned->ChestTakeResults() : BattleResultInfo::Chests();
  co_await battles->BringHub();
  if (!self) co_return;
  try {
    Wire();
    // Held outside disp, because ReInit clears disp and Wire does not subscribe to the language
    // again.
    languages = The<engine::Translations>().OnChanged().Subscribe([this] { ReInit(); });
    ShowChests(chests);
    // An earlier queue is cancelled first, so that two do not run side by side, and the new token
    // is taken only afterwards.
    StopEntryQueue();
    entryQueue = RunEntryQueue(entryStop.Token());
  } catch (...) {
    engine::LogCaught("The home page is not complete");
  }
}

void BattlePageCanvas::OnHide() {
  languages.End();
  StopEntryQueue();
  Unwire();
  CompleteFlyingIcons();
}

void BattlePageCanvas::Wire() {
  // First what the player needs to get out of here, whatever fails below.
  disp += OnBack().Subscribe([this] { OpenExitScreen(); });
  disp += settingsButton->OnClick().Subscribe(&OpenSettings);
  castlePosition->Init();
  selector->Init(disp);
  topBar->Init(disp);
  disp += topBar->Bar().OnGain().Subscribe([this](CurrencyType type) {
    if (type == CurrencyType::Keys) keysBox->PlayAddKeysBoxAsync().Forget();
  });
  if (auto* screens = CoreScreens())
    disp += screens->CorePanelsShowStateChanged().Subscribe([](bool) { CompleteFlyingIcons(); });
  for (IHomeWidget* widget : GetObject().AllBelow<IHomeWidget>(true)) widget->InitOnHome(disp);
  const auto& quests = The<Quests::QuestsManager>();
  for (const auto* reset : {&quests.OnResetQuests(), &quests.OnResetAdsQuests()})
    disp += reset->Subscribe([this](auto) { TellOfEndedDay(entryStop.Token()).Forget(); });
  disp += The<BattleState>().Phase().SubscribeToChanges([this](FieldPhase phase) {
    // The location behind is new, and its enemies are the next one's.
    if (phase == FieldPhase::HubSpawn && IsCurrent()) selector->UpdateInfo();
  });
  disp += router->CurrentRout().SubscribeToChanges([this](const auto&) {
    if (!IsCurrent() || battles->IsBattle()) return;
    selector->Refresh();
    castlePosition->Init();
  });
  // A promo code may move the player while he is here.
  const StorylineState& story = The<ActivitiesState>().Storyline();
  // The lambda keeps the location known at wiring time. If that is 4 and the story moves to 5, the
  // next second calls ReInit, and the subscription made there holds 5.
  disp += The<ITimeManager>().OnSecondPassed().Subscribe([this, &story, last = story.LastPassedLocation()] {
    if (story.LastPassedLocation() != last) ReInit();
  });
}

// Init calls this before the first Wire too, so a widget must bear DisableOnHome without an
// InitOnHome before it.
void BattlePageCanvas::Unwire() {
  for (IHomeWidget* widget : GetObject().AllBelow<IHomeWidget>(true)) widget->DisableOnHome();
  disp.Clear();
}

void BattlePageCanvas::ReInit() {
  Unwire();
  // The hub container shares disp, which Unwire has just cleared, so it has to be given the bag
  // again.
  hubContainer->InjectActivation(disp);
  Wire();
}

bool BattlePageCanvas::IsCurrent() const { return router->CurrentRout().Get().Get() == this; }

void BattlePageCanvas::OpenExitScreen() const {
  // With no chest left, a running queue may open a screen by itself, so the player is not asked to
  // leave then. While a chest is there the queue waits for it, and the question may come.
  const bool mayNewsCome = !entryQueue.IsDone() && !selector->HasChest();
  if (!IsTutorialActive() && IsUncovered() && !mayNewsCome) AskToLeave();
}

UIButton* BattlePageCanvas::GetTriggerTarget(TutorialTriggerKey key) {
  if (key == TutorialTriggerKey::HubMining) {
    The<IMineManager>().SetTutorialCapacity();
    return miningBuild->GetTriggerTarget(key);
  }
  UIButton* button = selector->GetTriggerTarget(key);
  return button ? button : hubContainer->GetTriggerTarget(key);
}

void BattlePageCanvas::SetStartEvent(TutorialTriggerKey key) {
  // Other keys change nothing. Block stops the running queue, and the flag makes a later one end
  // before its news until Reset.
  if (key != TutorialTriggerKey::Block) return;
  isBlockedOtherRouts = true;
  StopEntryQueue();
}

}  // namespace Tovaru::Game
