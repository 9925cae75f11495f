/*
 * Connects the army page and its help alert. ShowArmy runs at opening and again when the language
 * changes, which works because the Init of both containers clears their earlier subscriptions.
 */
#include "game/ui/progression/heroes/heroes_canvas.h"

#include "engine/data/translations.h"
#include "game/api/routes.h"

namespace Tovaru::Game {

engine::Task<> HeroesCanvas::Init() {
  co_await PageCanvas::Init();
  currencyContainer->Init(disp);
  ShowArmy();
  castlePosition->Init();
  languages = engine::The<engine::Translations>().OnChanged().Subscribe([this] { ShowArmy(); });

  disp += infoButton->OnClick().Subscribe([this] { OpenInfo(); });
  disp += settingsButton->OnClick().Subscribe(&OpenSettings);
  disp += OnBack().Subscribe([this] { GoBack(); });
}

void HeroesCanvas::ShowArmy() {
  heroesContainer->Init();
  slotContainer->Init();
}

void HeroesCanvas::OpenInfo() {
  if (!IsTutorialActive()) router->GoTo(Managers::Router::RoutKeys::Alerts::heroHowToWorkAlert);
}

void HeroesCanvas::OnHide() {
  heroesContainer->Disable();
  slotContainer->Disable();
  // Ended by hand, or a change of language after closing would run ShowArmy and subscribe both
  // containers again.
  languages.End();
}

UIButton* HeroesCanvas::GetTriggerTarget(TutorialTriggerKey key) {
  // These two buttons sit on a hero's card; the other keys are passed to the hub container.
  const bool isOfCard = key == TutorialTriggerKey::SelectHero || key == TutorialTriggerKey::ChooseHero;
  return isOfCard ? heroesContainer->GetTriggerTarget(key) : hubContainer->GetTriggerTarget(key);
}

engine::Task<> HeroesInfoAlertCanvas::Init() {
  co_await UICanvas::Init();
  // Both buttons and the back request leave the alert in the same way.
  for (const auto* request : {&closeButton->OnClick(), &backgroundCloseButton->OnClick(), &OnBack()})
    disp += request->Subscribe([this] { GoBack(); });
}

}  // namespace Tovaru::Game
