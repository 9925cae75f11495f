/*
 * Compares all currencies around the lifting of a finger. A press notes the control below it,
 * unless that control declares a cost; a release then records the amounts, and the start of the
 * next loop pass looks for any that fell. This order lets the tap do its work in between.
 */
#include "app/testing/spending_watch.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/testing/sight.h"
#include "engine/ui/pointer.h"
#include "foundation/base/di.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace app {

using engine::The;
using Tovaru::Game::CurrencyType;

namespace {

// Two entries for each type, meta at 2k and battle at 2k + 1. A missing manager gives 0, so the
// length stays the same and Compare can match by index.
std::vector<double> AllAmounts() {
  std::vector<double> amounts;
  const Tovaru::LazyInject<Tovaru::Game::MetaCurrencyManager> money;
  const Tovaru::LazyInject<Tovaru::Game::BattleCurrencyManager> battle;
  for (const auto& [name, type] : EnumNames(CurrencyType())) {
    amounts.push_back(money ? money->GetCurrency(type) : 0);
    amounts.push_back(battle ? battle->GetCurrency(type) : 0);
  }
  return amounts;
}

}  // namespace

SpendingWatch::SpendingWatch() {
  using namespace engine::ui;
  bag += The<Pointers>().OnPress().Subscribe([this](const PointerEvent& event) {
    const engine::Object* control = engine::sight::ControlOf(event.touched);
    const auto* taker = control ? control->Find<IPointerClick>() : nullptr;
    tapped = taker && taker->Meaning().effect != TapEffect::Costs ? control->Path() : "";
  });
  bag += The<Pointers>().OnRelease().Subscribe([this](const PointerEvent&) {
    if (!tapped.empty()) amounts = AllAmounts();
  });
  // Before answers of servers take what was owed.
  bag += The<engine::Loop>().On(engine::Phase::Start, [this] { Compare(); });
}

void SpendingWatch::Compare() {
  if (amounts.empty()) return;
  // Emptied here, so each release is compared once.
  const std::vector<double> before = std::exchange(amounts, {}), after = AllAmounts();
  for (size_t i = 0; i < after.size(); ++i) {
    // Gains are fine. For a loss, i / 2 finds the type: 5 is the battle amount of type 2.
    if (after[i] >= before[i]) continue;
    engine::LogError(engine::Format("A tap on {0} costs {1} {2}, but that is not its \"effect\"", tapped,
                                    before[i] - after[i], EnumNames(CurrencyType())[i / 2].first));
  }
}

}  // namespace app
