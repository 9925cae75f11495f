#include "game/ui/hub/debug/battle_debug.h"

#include "game/battle/combat/stats/stats.h"
#include "game/battle/combat/summons/summons.h"
#include "game/battle/combat/units/identity.h"
#include "game/battle/ecs/game_systems.h"
#include "game/meta/currencies/battle_currency_manager.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

namespace {

World& DebuggedWorld() { return The<Systems::IGameController>().GetWorld(); }

}  // namespace

Wallets DebugCanvas::FindWallets() const {
  Wallets wallets{FindThe<BattleCurrencyManager>(), FindThe<MetaCurrencyManager>()};
  std::erase(wallets, nullptr);
  return wallets;
}

void DebugCastleBox::Bind() {
  using namespace Components;
  OnTap("AddHealth", [this] {
    const auto amount = NumberIn<float>(input);
    if (!amount || !std::isfinite(*amount)) return;
    for (Entity castle : Filter<MainCastleTag, Health>(DebuggedWorld()))
      castle.Get<Health>().AddValue(*amount);
  });
}

void DebugHeroBox::Bind() {
  using namespace Components;
  OnTap("KillHeroes", [] {
    for (Entity hero : Filter<HeroTag, Health>(DebuggedWorld())) hero.Get<Health>().SetValue(0);
  });
}

void DebugAllyBox::Bind() {
  using namespace Components;
  OnTap("KillAllies", [] {
    for (Entity ally :
         Filter<PlayerTag, UnitTag, SummonedUnitTag, Health>(DebuggedWorld(), Exclude<HeroTag>()))
      ally.Get<Health>().SetValue(0);
  });
}

}  // namespace Tovaru::Game
