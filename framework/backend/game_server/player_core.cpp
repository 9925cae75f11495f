#include "framework/backend/game_server/player_core.h"

#include "engine/core/numbers.h"
#include "foundation/adapters/game_adapter.h"
#include "foundation/base/awaited.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/notices.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameServer {

using engine::Task;

namespace {

std::string IconText(PlayerCore::OptionalIcon icon) {
  return engine::Write(icon.value_or(GameCore::kDefaultIcon)).Write();
}

}  // namespace

void PlayerCore::ConnectWithGame(GameCore::Adapters::IGameAdapter& adapter,
                                 const ServerConnection& connection) {
  game = &adapter;
  cache = std::make_unique<PlayerProfileCache>(adapter, connection);
}

Task<AsyncResult> PlayerCore::RegisterPlayer(std::string nickname, OptionalIcon icon, std::string country) {
  if (registered || !game) co_return Refusal();
  const AsyncResult accepted = co_await Awaited([&](Block<> done, FailBlock failed) {
    game->RegisterPlayer(nickname, IconText(icon), country, done, failed);
  });
  if (!accepted.Success()) co_return accepted;
  registered = true;
  userRegistered.Raise();
  if (auto* saving = FindThe<GameCore::ISaving>()) saving->SaveNow();
  co_return {};
}

Task<AsyncResult> PlayerCore::UpdatePlayerRequest(std::string nickname, OptionalIcon icon,
                                                  std::string country, bool isFree) {
  if (!registered) co_return Refusal();
  if (isFree) co_return co_await UpdatePlayer(nickname, icon, country, 0);
  const AsyncResult canPay = co_await PrepareHardCurrencySpending(params.UpdatePlayerCost, true);
  if (!canPay.Success()) co_return canPay;
  co_return co_await UpdatePlayer(nickname, icon, country, params.UpdatePlayerCost);
}

Task<AsyncResult> PlayerCore::UpdatePlayer(std::string nickname, OptionalIcon icon, std::string country,
                                           double price) {
  if (!game) return Task<AsyncResult>::Done(Refusal());
  return Awaited([&](Block<> done, FailBlock failed) {
    game->UpdatePlayer(nickname, IconText(icon), country, price, done, failed);
  });
}

Task<AsyncResult> PlayerCore::PrepareHardCurrencySpending(double amount, bool preferConfirmation) {
  return PrepareSpending(game, amount, preferConfirmation && params.PurchaseConfirmationEnabled);
}

Task<AsyncResult> PrepareSpending(GameCore::Adapters::IGameAdapter* game, double amount, bool asksFirst) {
  using namespace GameCore::Features::Alerts;
  if (!game) return Task<AsyncResult>::Done(Refusal());
  auto* alerts = FindThe<AlertsFeature>();
  return Awaited([&](Block<> done, FailBlock failed) {
    const auto prepare = [game, amount, done, failed] {
      game->PrepareForSpendHardCurrency(engine::Saturate<int64_t>(amount), done, failed);
    };
    if (!asksFirst || amount == 0 || !alerts) return prepare();
    alerts->AddAlert<PurchaseConfirmationAlert>(amount, prepare, failed);
  });
}

}  // namespace Tovaru::GameServer
