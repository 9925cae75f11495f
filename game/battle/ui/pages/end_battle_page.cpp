/*
 * Fills the page from the battle's record and then pays it: first the battle's own currencies,
 * then those of each skill. The texts are set at each showing, while the payment and EndBattle
 * depend on IsBattle.
 */
#include "game/battle/ui/pages/end_battle_page.h"

#include "foundation/base/amounts.h"
#include "game/api/routes.h"
#include "game/battle/flow/lifecycle/battle_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

engine::Task<> EndBattlePage::Init() {
  co_await UICanvas::Init();
  disp += next->OnClick().Subscribe([this] {
    ClearDisp();
    battle->CloseBattle();
  });

  const BattleInfo& info = Needed(state->Info());
  const BattleResultInfo& earned = info.RewardInfo();
  const bool isWon = router->GetRoutArgData(Managers::Router::RoutArgKeys::Battle::EndBattle::data);
  won->SetActive(isWon);
  lost->SetActive(!isWon);
  ribbon->SetSprite(isWon ? wonRibbon : lostRibbon);
  title->SetKey(isWon ? "BATTLE_WON" : "BATTLE_LOST");
  // CurrentWave counts from 0, so it is also the number of waves already beaten: a loss in wave 3
  // of 10 shows 3, a win shows 10.
  waves->SetKey("BATTLE_WAVES_BEATEN", isWon ? std::ssize(info.Waves()) : info.CurrentWave(),
                info.Waves().size());
  gold->SetText(Utils::AmountUtils::ToPrettyString(earned.GetCurrency(CurrencyType::Soft)));
  crystals->SetText(Utils::AmountUtils::ToPrettyString(earned.GetCurrency(CurrencyType::Hard)));

  if (!battle->IsBattle()) co_return;  // it has been paid at an earlier showing
  Pay(earned.Currencies());
  for (const auto& [kind, bySkills] : earned.SkillCurrencies()) Pay(bySkills);
  battle->EndBattle(info);
}

void EndBattlePage::Pay(const Earnings& earned) const {
  for (const auto& [currency, amount] : earned) {
    // Amounts of zero or less, and currencies the manager does not have, are passed over.
    if (amount > 0 && money->HasCurrency(currency)) money->AddCurrency(currency, amount);
  }
}

}  // namespace Tovaru::Game
