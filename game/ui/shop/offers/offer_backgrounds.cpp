/*
 * Animates the offer backgrounds that show currencies or a hero. The standard one pops in an icon
 * for each offered currency, while the two hero views find the hero among the rewards and leave
 * the figure to HeroParade. The parade loads the figure's look asynchronously and then loops
 * through a list of animations, so stopping it has to cover both the loading and the loop.
 */
#include "game/ui/shop/offers/offer_backgrounds.h"

#include "game/battle/combat/units/blueprints_config.h"
#include "game/battle/combat/units/looks.h"
#include "game/core/asset_config.h"
#include "game/meta/offers/offers_manager.h"
#include "game/meta/view_config/reward_display.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

using engine::Tween;

namespace {

Tween TurnShape(engine::Object& shape) {
  return Tween::Turn(shape, 360, 4).SetEase(engine::Ease::Linear).SetLoops(engine::kEndless);
}

// Keeps the order of the rewards, and a currency that is offered twice appears twice.
std::vector<CurrencyType> CurrenciesAmong(std::span<const RewardPtr> rewards) {
  std::vector<CurrencyType> currencies;
  for (const RewardPtr& reward : rewards) {
    if (const auto currency = CurrencyOf(reward.get())) currencies.push_back(*currency);
  }
  return currencies;
}

}  // namespace

void StandardBackgroundController::SetViewRewards(std::span<const RewardPtr> rewards) {
  constexpr float kStep = 0.2f;
  const std::vector<CurrencyType> currencies = CurrenciesAmong(rewards);
  float seconds = kStep;
  // Slots beyond the number of currencies get no picture and are hidden; currencies beyond the
  // number of slots are not shown.
  for (size_t index = 0; index < entityList.size(); ++index) {
    const CurrencyPicture* picture =
        index < currencies.size()
            ? FindBy(listOfCurrencyViews, &CurrencyPicture::currencyType, currencies[index])
            : nullptr;
    // The tweens start together and differ in length: three slots take 0.4, 0.6 and 0.8 seconds.
    // The shape then grows over the last of these, 0.8.
    PopIn(entityList[index], picture, seconds += kStep);
  }
  // The turn is endless, so without this a second call would put another on top of it.
  Tween::KillAll(*shapeImage);
  TurnShape(*shapeImage);
  shapeImage->SetScale(0);
  Tween::Scale(*shapeImage, 1, seconds);
}

void StandardBackgroundController::PopIn(const Slot& slot, const CurrencyPicture* picture, float seconds) {
  engine::Object& icon = slot.image->GetObject();
  slot.particleSystem->Stop();
  icon.SetActive(picture);
  if (picture) ShowPicture(*slot.image, Picture(picture->sprite)).Forget();
  icon.SetScale(0);
  Tween::Scale(icon, 1, seconds).SetEase(engine::Ease::OutBack).OnDone([sparks = slot.particleSystem] {
    if (sparks) sparks->Play();
  });
}

// ---- Heroes ----

void HeroParade::Start(RigContainer& figure, std::string_view heroKey, std::vector<Move> moves) {
  Stop();
  const auto* hero = AssetConfig<Blueprints::BlueprintsConfig>().GetUnitBlueprintDataById(heroKey);
  const std::string look = hero ? Components::DefaultRigIdOf(*hero) : "";
  // An unknown hero or an empty look leaves the parade stopped.
  if (!look.empty()) Run(&figure, look, std::move(moves), loading.Token()).Forget();
}

engine::Task<> HeroParade::Run(engine::Ref<RigContainer> figure, std::string look, std::vector<Move> moves,
                               engine::CancelToken stop) {
  co_await figure->Init(look, stop);
  // While the look was loading, the parade may have been stopped or the figure destroyed, or the
  // loading may have failed.
  if (stop.IsCancelled() || !figure || !figure->IsInit()) co_return;
  engine::Sequence all;
  for (const Move& move : moves) {
    all.Call([figure, move] { figure->SetAnimation(move.type, move.seconds.has_value()); });
    // A move without seconds lasts as long as its animation, which is why the sequence is built
    // after Init. Idle 1, Run 1 and an attack of 1.5 seconds make a round of 3.5.
    all.Wait(move.seconds.value_or(figure->GetAnimationDuration(move.type)));
  }
  loop = all.SetLoops(engine::kEndless).SetRealTime().SetTarget(*figure);
}

void HeroParade::Stop() {
  // Ends a run that is still loading; the kill below ends one that already plays.
  loading.Cancel();
  loop.Kill();
}

void RigUnitBackgroundController::SetViewRewards(std::span<const RewardPtr> rewards) {
  using enum AnimationType;
  const auto* hero = FindReward<HeroReward>(rewards);
  rigContainer->GetObject().SetActive(hero);
  if (hero) parade.Start(*rigContainer, hero->heroKey, {{Idle, 1}, {Run, 1}, {Attack}});
}

void RigUnitBackgroundController::OnDeactivated() {
  parade.Stop();
  // The figure may already be gone when this is called.
  if (rigContainer) rigContainer->Disable();
}

void OfferUnitPreviewController::Init(std::string_view offerId) {
  using enum AnimationType;
  // Ends the previous turn and parade before their handles are replaced.
  OnHide();
  const std::optional<RunningOffer> running = The<OffersManager>().FindRunning(offerId);
  // The hero points into running->rewards, so running has to live until the parade has been
  // started.
  const auto* hero = running ? FindReward<HeroReward>(running->rewards) : nullptr;
  GetObject().SetActive(hero);
  if (!hero) return;
  turning = TurnShape(*shapeImage);
  parade.Start(*rigContainer, hero->heroKey, {{Idle, 0.5f}, {Run, 1}, {Idle, 0.5f}, {Attack}});
}

void OfferUnitPreviewController::OnHide() {
  turning.Kill();
  parade.Stop();
  rigContainer->Disable();
}

}  // namespace Tovaru::Game
