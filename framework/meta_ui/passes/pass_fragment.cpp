/*
 * Builds the screen of a pass, keeps it up to date and collects what is left when the pass is
 * over. Inject must come first: it fills the stages, makes the info block and draws everything
 * once. Later changes only mark the screen stale, and OnLateFrame does the drawing. Collecting
 * runs in a static task that holds the pass itself and a reference to the screen, so it can finish
 * without the screen.
 */
#include "framework/meta_ui/passes/pass_fragment.h"

#include "framework/alerts/alerts_feature.h"

namespace Tovaru::GameCore::Features::BattlePass {

void BattlePassFragment::Inject(const Screens::BattlePassFragmentOptions& options) {
  pass = options.Instance;
  pass->SetBattlePassViewed();
  ShowPassPicture(*bgView, *pass, &IBattlePassMainViewConfig::Background);
  stages->Inject(*pass);
  if (line) line->Inject(*pass, stages->List());
  MakeInfoBlock();
  bag += pass->OnDataChanged().Subscribe([this] { isStale = true; });
  // Drawn at once, not left to the stale mark. It needs the info block, so that has to be made
  // before.
  UpdateViews();
  // A negative index means no scrolling; 0 is a real request for the first stage.
  if (options.ScrollToStage >= 0) StartRoutine(ScrollToStage(options.ScrollToStage));
}

void BattlePassFragment::MakeInfoBlock() {
  // The two templates hold different info blocks, but from here on both are used only through
  // InfoBlock.
  const std::string& address = pass->AsSeason() ? seasonInfoBlockTemplate : infoBlockTemplate;
  infoBlock = &engine::Instantiate(address, infoBlockPlace.Get()).Get<InfoBlock>();
  infoBlock->Inject(*pass);
  infoBlock->SetButtonContainerParent(*bottomButtonPlace);
  bag += infoBlock->OnCloseFragment().Subscribe([this] { CloseRequest(); });
  bag += infoBlock->OnTakeAllReward().Subscribe([this] { TakeAllReward(); });
  bag += stages->OnFailToTakePaidReward().Subscribe([this] { infoBlock->OnTryToTakePaidRewardAnimation(); });
}

// Once a frame at most: collecting a whole pass changes it hundreds of times.
void BattlePassFragment::OnLateFrame() {
  if (!pass) return;  // the page is there before its pass
  // The exchange stands first so that the mark is always cleared. Were the order turned round, a
  // changed start would skip it and the next frame would draw again for nothing.
  if (std::exchange(isStale, false) || wasStarted != pass->IsBattlePassStarted()) UpdateViews();
}

void BattlePassFragment::UpdateViews() {
  wasStarted = pass->IsBattlePassStarted();
  infoBlock->UpdateViews();
  stages->UpdateViews();
  if (line) line->UpdateViews();
}

engine::Routine BattlePassFragment::ScrollToStage(int32_t index) {
  constexpr int kFramesOfLayout = 3;
  constexpr float kSeconds = 0.3f;
  // The stages have just been made, and their positions mean nothing until layout has run.
  co_await engine::Frames(kFramesOfLayout);
  const auto& all = stages->Stages();
  if (all.empty()) co_return;
  // An index past the end goes to the last stage: with 30 stages, 40 becomes 29.
  const engine::Object& stage = all[std::min(size_t(index), all.size() - 1)]->GetObject();
  const Tracks::TrackList& list = stages->List();
  // The target lies one stage length before the centre: for a centre at 500 and a length of 100 it
  // is 400.
  list.ScrollTo(list.CentreOf(stage) - list.Along(stage.Rect().Size()), kSeconds);
}

// ---- The end of a pass ----

void BattlePassFragment::Hide(Block<> onHide) {
  constexpr float kSecondsToWatch = 2.5f;
  StopRoutines();
  Tracks::CompleteFlights();
  if (!pass->IsOver()) return Fragment::Hide(std::move(onHide));
  TakeAllReward();  // nothing leads back to it
  // A pass that is not over, or is over and bought, hides without delay. One that is over and not
  // bought stays for 2.5 seconds of real time, so that the flights can be seen.
  if (pass->Purchased()) return Fragment::Hide(std::move(onHide));
  engine::Tween::After(kSecondsToWatch, [this, onHide] { Fragment::Hide(onHide); })
      .SetRealTime()
      .SetTarget(*this);
}

void BattlePassFragment::TakeAllReward() {
  // Both the info block and Hide can ask for this. The flag is never reset, so only the first
  // request collects.
  if (!std::exchange(isCollecting, true)) Collect(pass, this).Forget();
}

// The screen may be gone long before the last alert is: it only adds the flights.
engine::Task<> BattlePassFragment::Collect(IBattlePassInstance* pass,
                                           engine::Ref<BattlePassFragment> screen) {
  constexpr float kSecondsToClose = 3.5f;
  // Rewards wait until no alert is left, so the flights are not hidden behind one. Without the
  // alerts feature there is nothing to wait for.
  const auto* alerts = FindThe<Alerts::AlertsFeature>();
  while (alerts && alerts->IsHasAnyAlert()) co_await engine::NextFrame();

  // The rewards are taken whether or not the screen is still there; only the flights depend on it.
  // Ids count from 1, so the reward with Id 1 belongs to the stage at index 0.
  for (const BattlePassRewardInfo& given : pass->TakeAllRewards())
    if (screen) screen->stages->Stages()[size_t(given.Id - 1)]->Card(given.IsPaid).ShowFlight();
  pass->Finish();
  co_await engine::Delay(kSecondsToClose);
  // Tested again, because the screen may have gone during the delay.
  if (screen) screen->CloseRequest();
}

}  // namespace Tovaru::GameCore::Features::BattlePass
