/*
 * Builds the board from the roulette's items, runs a spin over it and hands out what it wins. The
 * state goes from Idle to Spin, Stop and back: SpinRoulette starts a timer and the hopping
 * ChangeSlot routine, StopSpin comes from the timer or the stop button, Draw fixes the winner, and
 * RunToWinner plays the run there before ApplyReward pays. SettleSpin cuts this short when the
 * screen hides or the game quits. Both ways share slotsList, index and state, and a state other
 * than Idle means that a reward is still owed.
 */
#include "game/ui/shop/roulette/roulette_canvas.h"

#include "engine/core/wait.h"
#include "foundation/base/app_events.h"
#include "framework/core/tqgc.h"
#include "framework/meta/roulette/roulette_feature.h"
#include "game/api/routes.h"
#include "game/api/sound.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/view_config/reward_display.h"
#include "game/ui/kit/currencies/shown_money.h"

namespace Tovaru::Game {

engine::Task<> RouletteCanvas::Init() {
  co_await UICanvas::Init();
  roulette = &Needed(FindThe<RouletteFeature>());
  state = RouletteState::Idle;
  roulette->Initialize(The<RouletteManager>());
  roulette->ResetState();

  spendHardConfirmPanel->Hide();
  spendHardConfirmPanel->Init();
  rewardPanel->Init();
  runner->Init();
  buttonContainer->Init(*roulette);
  topContainer->Init(disp);
  topContainer->Bar().SetAdditionConditionUpdate(
      [this] { return !rewardPanel->IsShown() && !spendHardConfirmPanel->IsShown(); });
  Listen();
}

void RouletteCanvas::Listen() {
  disp += buttonContainer->OnSpin().Subscribe([this] {
    if (state == RouletteState::Idle) SpinRoulette();
  });
  disp += buttonContainer->OnStop().Subscribe([this] {
    if (state != RouletteState::Spin) return;
    // Hides the stop button as well, since the winner is about to be drawn.
    SpinActiveButton(false, true);
    StopSpin();
  });
  disp += manager->OnRecovered().Subscribe([this] {
    // During a spin this would bring back the paid buttons and the ways out; RunToWinner shows
    // them once the reward is given.
    if (state == RouletteState::Idle) ShowIdleButtons();
  });
  disp += manager->OnOpenChest().Subscribe([](const ChestTakeResult& chest) { ShowChest(chest).Forget(); });
  disp += closeButton->OnClick().Subscribe([this] { GoBack(); });
  disp += OnBack().Subscribe([this] { GoBack(); });
  // As early as the clock hears of it: before the save is written.
  disp += The<AppEvents>().OnQuit(AppEventPriority::Chronometer, [this] { SettleSpin(); });
}

engine::Task<> RouletteCanvas::PostInit() {
  SpawnSlots();
  index = FirstWithTakes(slotsList);
  ShowIdleButtons();
  // FitBoard, LayRoad and the runner read sizes and positions, so the grid has to be laid out
  // first.
  The<engine::ui::Layouts>().FinishNow();
  FitBoard();
  LayRoad();
  if (!slotsList.empty()) runner->PutOn(*slotsList[index]);
  // The game was killed during a spin that had been paid for.
  if (!roulette->RewardWasTaken() && CountSlotsWithTakes() > 0) SpinRoulette();
  return engine::Task<>::Done();
}

void RouletteCanvas::GoBack() {
  if (state != RouletteState::Idle) return;
  if (rewardPanel->IsShown()) return rewardPanel->Hide();
  if (spendHardConfirmPanel->IsShown()) return spendHardConfirmPanel->Hide();
  UICanvas::GoBack();
}

void RouletteCanvas::OnHide() {
  disp.Clear();
  // Has to come before DestroySlots, because ApplyReward still reads the winning slot.
  SettleSpin();
  rewardPanel->Disable();
  spendHardConfirmPanel->Dispose();
  runner->Disable();
  buttonContainer->Disable();
  DestroySlots();
}

// ---- The board ----

void RouletteCanvas::SpawnSlots() {
  DestroySlots();
  container->SetColumns(columns);
  // Walks over a copy, as SpawnSlot calls LeaveOut and SetRouletteItem on the same feature.
  for (const auto& item : std::vector(roulette->Items())) SpawnSlot(item);
}

void RouletteCanvas::SpawnSlot(const GameCore::Features::Roulette::ItemData& item) {
  const RewardPtr main = item.MainReward ? ConvertToBaseReward(*item.MainReward) : nullptr;
  const bool isMain = !BaseRewardExtension::IsReplaceToAlternativeReward(main.get());
  const auto* saved = roulette->GetSlotInfo(item.Id);
  // A slot that was saved with its alternative and has no takes left goes on showing the
  // alternative, even if the main reward could be given again. With takes left, or nothing saved,
  // isMain alone decides.
  const bool wasMain = item.TakeCount > 0 || !saved || saved->MainReward;
  const auto& reward = isMain && wasMain ? item.MainReward : item.AlternativeReward;
  if (!reward || !ConvertToBaseReward(*reward)) return roulette->LeaveOut(item.Id);

  engine::Object& object = engine::Copy(slotTemplate->GetObject(), &container->GetObject());
  object.SetName(engine::Format("Slot{0}", item.Id));
  object.SetActive(true);
  auto& slot = object.Get<RouletteSlotController>();
  // Counts the slots placed so far, so an item that was left out makes no gap. With 3 columns,
  // slots 3 to 5 are in row 1 and each is inserted at child 3, which leaves them as 5, 4, 3: the
  // way turns back there. slotsList keeps the walking order.
  const size_t row = columns > 0 ? slotsList.size() / size_t(columns) : 0;
  slot.Id = item.Id;
  slot.MainReward = isMain;
  slot.MirrorSlot = row % 2 == 1;
  if (slot.MirrorSlot) object.SetSiblingIndex(row * size_t(columns));
  slot.TakenFromSlot(item.TakeCount, item.MaxTakeCount);
  slot.SetReward(*reward);
  slot.UpdateContainers();
  roulette->SetRouletteItem(item.Id, item.TakeCount, isMain);
  slotsList.push_back(&slot);
}

// Seasons come from a remote file, and may have more slots than there is room for.
void RouletteCanvas::FitBoard() const {
  // Shrinks a board that is too high but does not enlarge a low one: a height of 1200 in a room of
  // 900 gives a scale of 0.75.
  const float room = container->GetObject().Parent()->Rect().Size().y, height = container->Rect().Size().y;
  container->GetObject().SetScale(height > room ? room / height : 1);
}

void RouletteCanvas::LayRoad() const {
  for (size_t i = 1; i < slotsList.size(); ++i) {
    const engine::Vec2 from = slotsList[i - 1]->GetObject().LocalPosition().Flat();
    // The piece is as long as the gap, sits at its middle and is turned along it. A way of (0,
    // -200) gives a length of 200 and an angle of -90 degrees. A board of one slot or none gets no
    // road.
    const engine::Vec2 way = slotsList[i]->GetObject().LocalPosition().Flat() - from;
    engine::Object& piece = engine::Copy(*roadTemplate, &container->GetObject());
    piece.SetSiblingIndex(0);  // below the slots
    piece.Rect().SetSize({way.Length(), piece.Rect().Size().y});
    piece.SetLocalPosition(from + way * 0.5f);
    piece.SetRotation(std::atan2(way.y, way.x) / engine::kDegrees);
    piece.SetActive(true);
  }
}

void RouletteCanvas::DestroySlots() {
  slotsList.clear();
  engine::Object& board = container->GetObject();
  while (!board.Children().empty()) board.Child(0).Destroy();
}

size_t RouletteCanvas::CountSlotsWithTakes() const {
  return size_t(std::ranges::count_if(slotsList, [](const auto& slot) { return slot->HasTakes(); }));
}

// ---- A spin ----

void RouletteCanvas::SpinRoulette() {
  const auto& season = *roulette->CurrentElementConfig();
  // With a single slot left there is nothing to choose from, so the spin gets no time. A negative
  // time counts as zero.
  const float seconds = CountSlotsWithTakes() == 1 ? 0 : float(std::max(season.TimeSpin, 0));
  state = RouletteState::Spin;
  // Stays false until ApplyReward, which is how PostInit finds a spin that is still owed after a
  // restart.
  roulette->SetRewardTaken(false);
  SpinActiveButton(false, false);
  buttonContainer->SetSpinTimer(int32_t(seconds));
  // Rounded up, so 9.2 seconds left reads as 10 and zero appears just at the end.
  const auto showTime = [this](float left) { buttonContainer->SetSpinTimer(int32_t(std::ceil(left))); };
  timerTween = engine::Tween::Value(seconds, 0.0f, seconds, showTime)
                   .SetEase(engine::Ease::Linear)
                   .SetTarget(*this)
                   .OnDone([this] { StopSpin(); });
  StartRoutine(ChangeSlot(season.SpeedChangeSlot));
}

// Hops between the first and the last slot with takes until StopRoutines ends it. With takes in
// slots 1, 3 and 4 the runner goes 1, 3, 4, 1. At least one slot must have takes, or the search
// for the next one would run off the list.
engine::Routine RouletteCanvas::ChangeSlot(float seconds) {
  const size_t first = FirstWithTakes(slotsList);
  size_t last = slotsList.size() - 1;
  while (last > first && !slotsList[last]->HasTakes()) --last;

  // After a win in the last slot, index is one past the end.
  if (index >= slotsList.size()) index = first;
  slotsList[index]->SetSlotState(false);
  runner->PutOn(*slotsList[index]);
  while (true) {
    const bool wraps = index >= last;
    index = wraps ? first : index + 1;
    while (!slotsList[index]->HasTakes()) ++index;
    // From the last slot back to the first the runner is set down without a run, and the portals
    // at both ends light up for that hop.
    if (wraps)
      runner->PutOn(*slotsList[index]);
    else
      runner->PlayAnimation(*slotsList[index], seconds);
    for (const size_t end : {first, last}) slotsList[end]->SetActivePortal(wraps);
    co_await engine::Delay(seconds);
  }
}

void RouletteCanvas::StopSpin() {
  // Kept for the run, because Draw overwrites index with the winner's.
  const size_t from = index;
  Draw();
  // The spin may have been stopped in the middle of a wrap, with the portals still lit.
  for (const auto& slot : slotsList) slot->SetActivePortal(false);
  StartRoutine(RunToWinner(from));
}

// Stores the winner plus one: a win in slot 4 leaves 5 in index, and both RunToWinner and
// ApplyReward take the one off again. The timer is killed so that it cannot stop the spin a second
// time, and the routines end so that ChangeSlot moves index no further. RunToWinner must therefore
// be started after this call, not before.
void RouletteCanvas::Draw() {
  timerTween.Kill();
  StopRoutines();
  state = RouletteState::Stop;
  index = roulette->GetSlotIndex(index).value() + 1;  // no spin is sold while no slot has takes
}

engine::Routine RouletteCanvas::RunToWinner(size_t from) {
  const size_t winner = index - 1;
  co_await runner->MoveToSlotAnimation(from, winner, slotsList,
                                       roulette->CurrentElementConfig()->SpeedChangeSlot);
  runner->PlayStarsAnimation();
  if (const LazyInject<ISfxManager> sounds; sounds) sounds->Play("reward");
  co_await engine::Delay(1);

  const RewardPtr reward = ConvertToBaseReward(slotsList[winner]->Reward());
  const TakeResult result = ApplyReward();
  // A chest is shown by the OnOpenChest handler instead.
  if (reward->Type() != RewardType::Chest) rewardPanel->ShowAsync(result, reward).Forget();
  ShowIdleButtons();
}

TakeResult RouletteCanvas::ApplyReward() {
  RouletteSlotController& slot = *slotsList[index - 1];
  // From here on SettleSpin does nothing, so hiding the screen cannot pay the same spin twice.
  state = RouletteState::Idle;
  slot.TakenFromSlot(slot.TakenCount() - 1, slot.MaxTakenCount());
  slot.UpdateContainers();
  roulette->SetRouletteItem(slot.Id, slot.TakenCount(), slot.MainReward);
  roulette->SetRewardTaken(true);
  // Set before the reward is applied, so that the money shown for it can start at this slot.
  The<ShownMoney>().origin = slot.GetObject().Position().Flat();
  return manager->ApplyReward(slot.Reward());
}

// A spin that has been paid for wins, also when nobody stays to watch it.
void RouletteCanvas::SettleSpin() {
  if (state == RouletteState::Idle) return;
  disp.Clear();  // a chest opens no screen now
  // In the Stop state the winner is already drawn and must not change; only the run to it is
  // dropped.
  if (state == RouletteState::Spin) Draw();
  StopRoutines();
  ApplyReward();
}

// ---- Around the board ----

void RouletteCanvas::ShowIdleButtons() const {
  // An empty board hides the runner and all spin buttons, but the ways out stay.
  const bool allSlotsWasTaken = CountSlotsWithTakes() == 0;
  runner->EnableSkeleton(!allSlotsWasTaken);
  SpinActiveButton(true, allSlotsWasTaken);
}

void RouletteCanvas::SpinActiveButton(bool isIdle, bool disableAll) const {
  for (const auto& wayOut : {closeButton, addCurrency}) SetShown(wayOut, isIdle);
  buttonContainer->ActiveButtons(isIdle, disableAll);
}

}  // namespace Tovaru::Game
