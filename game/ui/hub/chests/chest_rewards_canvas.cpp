/*
 * Presents rewards as a queue of packs, each revealed entry by entry. Init() fills the queue and
 * BeginPack() starts the first pack; each tap then goes to OnContinue(), which reveals an entry,
 * moves on to the next pack or, after the last, fades the chest out. The close button appears only
 * when that fade is done.
 */
#include "game/ui/hub/chests/chest_rewards_canvas.h"

#include "engine/audio/play.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/assets/skeleton_points.h"
#include "game/api/battle.h"
#include "game/api/routes.h"
#include "game/battle/flow/cameras/cameras_controller.h"
#include "game/core/configs/chests_config.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/currencies/shown_money.h"
#include "game/ui/kit/drops/flying_icons.h"

namespace Tovaru::Game {

namespace {
namespace ChestAnimationKeys {
constexpr const char *Come = "come_1", *Idle = "idle_1", *OpenIdle = "idle_2", *EmptyIdle = "idle_3";
constexpr const char *Open = "open_1", *ContinueOpen = "open_2", *FinishOpen = "open_3";
}  // namespace ChestAnimationKeys
}  // namespace

void ChestEffectsContainer::Play(ChestTier tier, ChestEffectStep step) const {
  const auto at = std::ranges::find_if(
      stepParams, [&](const auto& each) { return each.chestTier == tier && each.step == step; });
  if (at == stepParams.end()) return;
  if (at->particles) at->particles->Play();
  if (at->frontParticles) at->frontParticles->Play();
}

engine::Task<> ChestRewardsCanvas::Init() {
  namespace Args = Managers::Router::RoutArgKeys::Hub::ChestRewards;
  co_await UICanvas::Init();
  CompleteFlyingIcons();  // of the page that it covers
  // Replaces the packs of an earlier showing and leaves at least one, even if it is empty, which
  // the uses of packs.front() rely on.
  packs = {router->GetRoutArgData(Args::rewards)};
  for (Pack& pack : router->GetRoutArgData(Args::rewardsPack)) packs.push_back(std::move(pack));

  // A fade left over from an earlier showing would work against the alpha set next.
  finishAnimation.Kill();
  chest->SetAlpha(1);
  SetShown(continueButton, true);
  SetShown(closeButton, false);
  ShowChest(router->GetRoutArgData(Args::chestId));
  BeginPack();
  disp += continueButton->OnClick().Subscribe([this] { OnContinue(); });
  // Until the close button is shown, going back counts as a tap, so it does not skip the cards.
  disp += OnBack().Subscribe([this] { closeButton->GetObject().IsSwitchedOn() ? GoBack() : OnContinue(); });
  disp += closeButton->OnClick().Subscribe([this] { GoBack(); });
}

void ChestRewardsCanvas::ShowChest(const std::string& id) {
  const ChestData* data = The<ChestsConfig>().GetChest(id);
  const ChestRigParam* figure = data ? FindBy(rigParams, &ChestRigParam::tier, data->tier) : nullptr;
  if (!figure) figure = &rigParams.back();  // the locations' own, as the home page has promised it
  tier = figure->tier;
  rig->SetSkeleton(figure->rig);
  title->SetKey(data ? engine::Format("CHEST_TIER_{0}", int32_t(tier)) : "TRACK_CHEST");
}

void ChestRewardsCanvas::BeginPack() {
  currentCardIndex = 0;
  size_t cardCount = 0;
  // An entry needs one card for each replacement, and at least one: two entries with 0 and 2
  // replacements make 3 cards.
  for (const RewardChestData& entry : packs.front())
    cardCount += std::max<size_t>(entry.replacedChestData.size(), 1);
  cards->Init(cardCount);
  rig->State().Play(0, ChestAnimationKeys::Come);
  rig->State().Queue(0, ChestAnimationKeys::Idle, true);
  UpdateView();
}

void ChestRewardsCanvas::OnContinue() {
  if (currentCardIndex < packs.front().size()) {
    // While entries remain, a tap during a flight only completes it; revealing the next one takes
    // another tap.
    cards->IsPlaying() ? cards->ForceComplete() : RevealCard();
    UpdateView();
  } else if (packs.size() > 1) {
    packs.pop_front();
    BeginPack();
  } else if (continueButton->GetObject().IsSwitchedOn()) {
    // The check on the button lets this run only once: the fade switches it off, while going back
    // still ends up here until the close button is shown.
    ShowEndAnimation();
  }
}

void ChestRewardsCanvas::RevealCard() {
  using namespace ChestAnimationKeys;
  const RewardChestData& entry = packs.front()[currentCardIndex];
  // The index moves on within the first test, so the second compares the number revealed so far.
  // Three entries play open_1, open_2 and open_3; a single one is both first and last, plays
  // open_1 and then rests in the empty idle.
  const bool isFirst = currentCardIndex++ == 0, isLast = currentCardIndex == packs.front().size();
  const char* opening = isFirst ? Open : isLast ? FinishOpen : ContinueOpen;
  rig->State().Play(0, opening);
  rig->State().Queue(0, isLast ? EmptyIdle : OpenIdle, true);
  cards->FlyIn(cards->AddRewardItem(entry), SkeletonUtils::GetDuration(*rig->Data(), opening) / 2);
  engine::audio::PlaySound(isFirst ? "chest" : isLast ? "reward" : "open");
  if (isFirst) effects->Play(tier, ChestEffectStep::Open);
  // A single entry plays two effects, Open above and LastCardReceive here.
  if (isLast || !isFirst)
    effects->Play(tier, isLast ? ChestEffectStep::LastCardReceive : ChestEffectStep::CardReceive);
}

void ChestRewardsCanvas::ShowEndAnimation() {
  SetShown(continueButton, false);
  finishAnimation =
      engine::ui::Fade(*chest, 0, 0.6f).SetRealTime().OnDone([this] { SetShown(closeButton, true); });
}

void ChestRewardsCanvas::UpdateView() const {
  const size_t remaining = packs.front().size() - currentCardIndex;  // a card may turn into two
  counterText->SetText(engine::ToText(remaining));
  counter->SetActive(remaining > 0);
}

void ChestRewardsCanvas::OnHide() {
  disp.Clear();
  cards->Dispose();
  finishAnimation.Complete();
  const LazyInject<ILocationsController> locations;
  const LazyInject<CamerasController> cameras;
  const auto castle = locations ? locations->CastleSpawnPoint() : std::nullopt;
  // If the castle's point or the cameras are missing, the origin stays as it was.
  if (castle && cameras) The<ShownMoney>().origin = cameras->WorldToScreenPoint(*castle, &GetObject());
}

}  // namespace Tovaru::Game
