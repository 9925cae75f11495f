#pragma once
#include "game/app/missing_operations.h"
#include "game/meta/shop/shopping_manager.h"

namespace Tovaru::Game {

// The game as the framework sees it: it pays and is paid with the player's own currencies.
class GameAdapter final : public GameCore::Adapters::MissingOperations {
 public:
  explicit GameAdapter(std::string playerId);
  void ConnectCurrencies(ShoppingManager& manager);

  std::string PlayerId() const override { return playerId; }
  const engine::Event<>& OnChangeCurrency() const override { return currencyChanged; }
  std::string AmountToPrettyString(double amount) const override;
  std::string CurrencyAmount() const override { return AmountToPrettyString(Crystals()); }
  void PrepareForSpendHardCurrency(int64_t amount, Block<> done, FailBlock fail) override;
  void AddHardCurrency(int64_t amount) override;
  void SpendHardCurrency(int64_t amount, GameCore::Adapters::PlaceOfSpendResources place) override;
  bool AddSoftCurrency(int64_t amount) override;

 private:
  double Crystals() const;
  std::string playerId;
  engine::Ref<ShoppingManager> shopping;
  engine::Subscription changes;
  engine::EventSource<> currencyChanged;
};

}  // namespace Tovaru::Game
