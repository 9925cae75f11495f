/*
 * Runs the screen of one hero: it takes his id from the route's argument, builds a view model for
 * it and fills the widgets from that model. Changes of heroes, slots, currency or language lead to
 * UpdateView, which redraws the whole screen and not just the part that changed. Taps go the other
 * way, to the hero and slot managers. The tap handlers don't redraw anything themselves, so a new
 * state shows up only through those events.
 */
#include "game/ui/progression/hero_alert/hero_stat_alert.h"

#include "engine/audio/play.h"
#include "engine/data/translations.h"
#include "engine/tween/tween.h"
#include "game/api/hero_stat_alert_data.h"
#include "game/api/routes.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/ui/kit/basics/tutorial_target.h"
#include "game/ui/kit/purchases/buying.h"

namespace Tovaru::Game {

namespace {

// Missing cards or money keep the button in sight with a face of its own. Any other refusal hides
// it, such as the Closed that the view model gives for a closed or lent hero.
UpgradeHeroState LookOf(Refusal refusal) {
  switch (refusal) {
    case Refusal::None:
      return UpgradeHeroState::AvailableUpgrade;
    case Refusal::NotEnoughCards:
      return UpgradeHeroState::NeedMoreCards;
    case Refusal::NotEnoughMoney:
      return UpgradeHeroState::NotAvailableUpgrade;
    default:
      return UpgradeHeroState::Invisible;
  }
}

}  // namespace

engine::Task<> HeroStatAlert::Init() {
  namespace Args = Managers::Router::RoutArgKeys::Alerts::HeroStatAlert;
  co_await UICanvas::Init();
  // The model has to exist before Listen and UpdateView, which use it without a check.
  viewModel.emplace(router->GetRoutArgData(Args::heroStatData).heroId);
  topContainer->Init(disp);
  Listen();
  timerHeroItem->Init(viewModel->Id());
  UpdateView();
  // The figure comes last, so the rest of the screen is already filled while it loads. OnHide
  // cancels this token.
  if (rigContainer) co_await rigContainer->Init(viewModel->GetRigId(), token.Token());
}

void HeroStatAlert::Listen() {
  // It accepts any arguments, so one handler fits events that carry different data.
  const auto update = [this](auto&&...) { UpdateView(); };
  disp += heroes->OnUpdateHero().Subscribe(update);
  disp += heroes->OnRemoveHero().Subscribe(update);
  disp += heroes->OnOpenHero().Subscribe([this] { UpdateView(); });
  disp += The<MetaCurrencyManager>().OnCurrencyUpdated().Subscribe(update);
  disp += slots->OnUpdateSlot().Subscribe(update);
  disp += slots->OnBuyOrUpgradeSlot().Subscribe(update);
  disp += The<engine::Translations>().OnChanged().Subscribe(update);
  disp += selectButton->OnClick().Subscribe([this] { SelectHero(); });
  disp += upgradeButton->OnClick().Subscribe([this] { UpgradeHero(); });
  for (const auto* request : {&closeButton->OnClick(), &okButton->OnClick(), &OnBack()})
    disp += request->Subscribe([this] { GoBack(); });
}

void HeroStatAlert::UpdateView() {
  if (IsGoingBack()) return;
  const HeroesAlertViewModel& hero = *viewModel;
  frame->Show({}, hero.GetRarity());
  titleContainer->InjectActivation(hero);
  statsContainer->InjectActivation(hero.GetViewStats());
  skillsContainer->InjectActivation(hero.GetSkillsDescription());
  const int32_t needed = hero.GetUpgradeHeroCards();
  // At the top level GetUpgradeHeroCards still gives the cards of the current level, so a test for
  // 0 alone would leave the bar in sight.
  SetShown(slider, !hero.IsMaxLvl() && needed != 0 && !hero.IsTemporaryHero());
  slider->Show(hero.GetCurrentHeroCards(), needed);
  UpdateButtons();
}

void HeroStatAlert::UpdateButtons() {
  using enum SelectHeroState;
  const HeroesAlertViewModel& hero = *viewModel;
  upgradeButton->SwitchState(LookOf(hero.CheckUpgrade().refusal));
  upgradeButton->SetPrice({CurrencyType::Soft, hero.GetPrice()});
  // A closed hero has no choice button and gets the OK button instead; one in a slot gets
  // NotSelect, any other Select.
  selectButton->SwitchState(!hero.IsOpenHero() ? Invisible : hero.IsSelectHero() ? NotSelect : Select);
  SetShown(okButton, !hero.IsOpenHero());
}

void HeroStatAlert::SelectHero() {
  if (!viewModel->IsOpenHero() || IsGoingBack()) return;
  if (viewModel->IsSelectHero()) return slots->RemoveHeroFromSlots(viewModel->Id());
  engine::audio::PlaySound("sword");
  slots->SelectHero(viewModel->Id());
}

void HeroStatAlert::UpgradeHero() {
  if (IsGoingBack()) return;
  BuyOrOffer(viewModel->CheckUpgrade(), "level_up", [this] {
    heroes->UpgradeHero(viewModel->Id());
    Celebrate();
  });
}

void HeroStatAlert::Celebrate() {
  if (stars) stars->Play();
  if (!rigContainer) return;
  engine::Object& figure = rigContainer->GetObject();
  // A second upgrade within 0.4 seconds would otherwise leave two tweens working on the same
  // scale. The figure jumps to 1.25 and settles back to 1.
  engine::Tween::KillAll(figure);
  figure.SetScale(1.25f);
  engine::Tween::Scale(figure, 1, 0.4f).SetEase(engine::Ease::OutBack).SetRealTime();
}

void HeroStatAlert::GoBack() {
  if (!IsTutorialActive()) UICanvas::GoBack();
}

void HeroStatAlert::OnHide() {
  token.Cancel();
  ClearDisp();
  timerHeroItem->Disable();
  if (rigContainer) rigContainer->Disable();
}

}  // namespace Tovaru::Game
