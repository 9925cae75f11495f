/*
 * Changes the amount of a currency and reports the change. Adding, spending and replacing all end
 * in Become, which sets the new value first and then sends a report if the currency asks for one
 * and the core has been initiated. Negative amounts to add or spend never get that far.
 */
#include "framework/meta/shop/shop_currency.h"

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "framework/analytics/reports/analytics_feature.h"
#include "framework/core/tqgc.h"

namespace Tovaru::PELX {

namespace {

double RefuseNegative() {
  engine::LogWarning("Negative value");
  return 0;
}

}  // namespace

std::string ShopCurrency::ToValueString(std::string_view format) const {
  return engine::ToText(value, format);
}

double ShopCurrency::AddValue(double amount, const engine::Json& parameters) {
  return amount < 0 ? RefuseNegative() : Become(value + amount, Change::Add, amount, parameters);
}

double ShopCurrency::SpendValue(double amount, const engine::Json& parameters) {
  return amount < 0 ? RefuseNegative() : Become(value - amount, Change::Spend, amount, parameters);
}

double ShopCurrency::ReplaceValue(double newValue, const engine::Json& parameters) {
  return Become(newValue, Change::Replace, newValue, parameters);
}

double ShopCurrency::Become(double next, Change change, double amount, const engine::Json& parameters) {
  using GameCore::TQGC;
  // The old value is kept for the report. Spending 30 of 100 stores 70, reports "100" and "30",
  // and returns 70.
  const double before = std::exchange(value, next);
  if (!alwaysSendAnalytics || !TQGC::IsInternalInitiated()) return value;
  if (auto* analytics = FindThe<GameCore::Features::Analytics::AnalyticsFeature>()) {
    analytics->ReportCurrency(change, nameForAnalytics, engine::ToText(before, "N0"),
                              engine::ToText(amount, "N0"), parameters);
  }
  return value;
}

}  // namespace Tovaru::PELX
