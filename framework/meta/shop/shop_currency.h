#pragma once
#include "engine/data/json.h"

namespace Tovaru::GameCore::Features::Analytics {
enum class CurrencyChange : int32_t;
}

namespace Tovaru::PELX {

// What the player has of one currency. Each change returns the new value; the further parameters go into its
// report.
class ShopCurrency {
 public:
  ShopCurrency(double value, std::string nameForAnalytics, bool alwaysSendAnalytics)
      : value(value),
        nameForAnalytics(std::move(nameForAnalytics)),
        alwaysSendAnalytics(alwaysSendAnalytics) {}

  double GetValue() const { return value; }
  std::string ToValueString(std::string_view format = {}) const;

  // A negative amount changes nothing, and gives 0. Spending may lead below 0: the caller asks first.
  double AddValue(double amount, const engine::Json& parameters = {});
  double SpendValue(double amount, const engine::Json& parameters = {});
  double ReplaceValue(double newValue, const engine::Json& parameters = {});

 private:
  using Change = GameCore::Features::Analytics::CurrencyChange;
  double Become(double next, Change change, double amount, const engine::Json& parameters);

  double value;
  std::string nameForAnalytics;
  bool alwaysSendAnalytics;
};

}  // namespace Tovaru::PELX
