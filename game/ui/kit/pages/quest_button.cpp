/*
 * Runs the home page's quest button and its badge with the number of rewards to take. InitOnHome
 * starts the counter and puts the button's own subscriptions into the page's bag, so they end with
 * the page's wiring. The counter has a bag of its own and goes on counting while the page is
 * hidden.
 */
#include "game/ui/kit/pages/quest_button.h"

#include "foundation/base/amounts.h"
#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "game/api/battle_flow.h"
#include "game/api/routes.h"
#include "game/quests/model/quest.h"
#include "game/quests/periods/period_names.h"
#include "game/quests/quests_manager.h"
#include "game/quests/quests_state.h"
#include "game/ui/kit/basics/locks.h"

namespace Tovaru::Game {

void QuestsCounter::Init() {
  UpdateView();
  // The page can be wired many times; without this flag each wiring would add another set of
  // subscriptions.
  if (std::exchange(isListening, true)) return;
  const auto recount = [this](auto&&...) { UpdateView(); };
  const auto& quests = The<Quests::QuestsManager>();
  disp += quests.OnResetQuests().Subscribe(recount);
  disp += quests.OnCompletePhase().Subscribe(recount);
  disp += quests.OnFailPhase().Subscribe(recount);
  disp += quests.OnTakeReward().Subscribe(recount);
  disp += quests.OnUpdateProgress().Subscribe(recount);
  disp += quests.OnResetAdsQuests().Subscribe(recount);
  // UpdateView does nothing during a battle, so what changed meanwhile is counted when it closes.
  if (const auto* battles = FindThe<IBattleFlow>()) disp += battles->OnCloseBattle().Subscribe(recount);
}

void QuestsCounter::UpdateView() {
  if (const auto* battles = FindThe<IBattleFlow>(); battles && battles->IsBattle()) return;
  const auto& state = The<Quests::QuestsState>();
  int64_t count = 0;
  for (const QuestPeriodType period : Quests::kPeriods)
    count += std::ranges::count_if(state.QuestsByPeriod(period), &Quests::Quest::IsAvailableTakeRewards);
  // Two rewards in one period and one in another show 3; with none the whole object goes off.
  GetObject().SetActive(count > 0);
  counterText->SetText(Utils::AmountUtils::ToPrettyString(double(count)));
}

void QuestButton::InitOnHome(engine::Bag& disp) {
  using namespace Managers::Router;
  questsCounter->Init();
  disp += The<Quests::QuestsState>().IsOpenByLocation().Subscribe(
      [this](bool isOpen) { SwitchState(isOpen ? State::Active : State::NotActive); });
  disp += uiButton->OnClick().Subscribe(
      [] { The<IRouter>().GoTo(RoutKeys::Hub::quests, LoadingScreenKeys::loading); });
  disp += uiButton->OnClickWhileOff().Subscribe([] {  // they open when the player comes to a location
    // The setting is the location to reach, the text names the one to complete: for 5 it tells 4.
    TellLocationThatOpens("COMPLETE_LOCATION_QUESTS",
                          The<QuestsConfig>().parameters.conditionOpenLocation - 1);
  });
}

void QuestButton::SwitchState(State state) {
  looks.Show(state);
  uiButton->SetInteractableState(state == State::Active);
}

}  // namespace Tovaru::Game
