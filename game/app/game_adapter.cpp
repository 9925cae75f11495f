#include "game/app/game_adapter.h"

#include "foundation/base/amounts.h"
#include "framework/device/core_defaults_feature.h"

namespace Tovaru::Game {

using GameCore::Adapters::PlaceOfSpendResources;
using GameCore::Features::CoreDefaults::GameErrorCodes;

GameAdapter::GameAdapter(std::string id) : playerId(std::move(id)) {}

void GameAdapter::ConnectCurrencies(ShoppingManager& manager) {
  shopping = &manager;
  changes = manager.OnCurrencyUpdate().Subscribe([this](CurrencyType) { currencyChanged.Raise(); });
}

std::string GameAdapter::AmountToPrettyString(double amount) const {
  return Utils::AmountUtils::ToPrettyString(amount);
}

double GameAdapter::Crystals() const { return shopping ? shopping->GetCurrencyValue(CurrencyType::Hard) : 0; }

void GameAdapter::PrepareForSpendHardCurrency(int64_t amount, Block<> done, FailBlock fail) {
  if (double(amount) <= Crystals()) return DelegateUtils::SafeInvoke(done);
  DelegateUtils::SafeInvoke(fail, int64_t(GameErrorCodes::NotEnoughMoney), ErrorMessage());
}

void GameAdapter::AddHardCurrency(int64_t amount) {
  if (shopping) shopping->AddCurrency(CurrencyType::Hard, double(amount));
}

void GameAdapter::SpendHardCurrency(int64_t amount, PlaceOfSpendResources) {
  if (shopping) shopping->TakeCurrency(CurrencyType::Hard, double(amount));
}

bool GameAdapter::AddSoftCurrency(int64_t amount) {
  return shopping && shopping->AddCurrency(CurrencyType::Soft, double(amount));
}

}  // namespace Tovaru::Game
