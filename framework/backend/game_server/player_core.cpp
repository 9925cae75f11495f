#include "framework/backend/game_server/player_core.h"

#include "foundation/adapters/game_adapter.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/notices.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"

namespace Tovaru::GameServer {

using DelegateUtils::SafeInvoke;

namespace {

std::string IconText(PlayerCore::OptionalIcon icon) {
  return engine::Write(icon.value_or(GameCore::kDefaultIcon)).Write();
}

int64_t WholeAmount(double amount) { return engine::Json(amount).AsLong(); }

}  // namespace

void PlayerCore::ConnectWithGame(GameCore::Adapters::IGameAdapter& adapter,
                                 const ServerConnection& connection) {
  game = &adapter;
  cache = std::make_unique<PlayerProfileCache>(adapter, connection);
}

void PlayerCore::RegisterPlayer(const std::string& nickname, OptionalIcon icon, const std::string& country,
                                Block<> onSuccess, FailBlock onFail) {
  if (registered || !game) return SafeInvoke(onFail);
  const auto accepted = [this, onSuccess] {
    registered = true;
    userRegistered.Raise();
    if (auto* saving = FindThe<GameCore::ISaving>()) saving->SaveNow();
    SafeInvoke(onSuccess);
  };
  game->RegisterPlayer(nickname, IconText(icon), country, accepted, std::move(onFail));
}

void PlayerCore::UpdatePlayerRequest(const std::string& nickname, OptionalIcon icon,
                                     const std::string& country, bool isFree, Block<> onSuccess,
                                     FailBlock onFail) {
  if (!registered || !game) return SafeInvoke(onFail);
  const double price = isFree ? 0 : params.UpdatePlayerCost;
  const auto update = [=, this] { UpdatePlayer(nickname, icon, country, price, onSuccess, onFail); };
  isFree ? update() : PrepareHardCurrencySpending(price, true, update, onFail);
}

void PlayerCore::UpdatePlayer(const std::string& nickname, OptionalIcon icon, const std::string& country,
                              double price, Block<> onSuccess, FailBlock onFail) {
  if (!game) return SafeInvoke(onFail);
  game->UpdatePlayer(nickname, IconText(icon), country, price, std::move(onSuccess), std::move(onFail));
}

void PlayerCore::PrepareHardCurrencySpending(double amount, bool preferConfirmation, Block<> onSuccess,
                                             FailBlock onFail) {
  using namespace GameCore::Features::Alerts;
  if (!game) return SafeInvoke(onFail);
  const auto prepare = [=, this] {
    game->PrepareForSpendHardCurrency(WholeAmount(amount), onSuccess, onFail);
  };
  auto* alerts = FindThe<AlertsFeature>();
  if (!preferConfirmation || !params.PurchaseConfirmationEnabled || !alerts) return prepare();
  alerts->AddAlert<PurchaseConfirmationAlert>(amount, prepare, onFail);
}

}  // namespace Tovaru::GameServer
