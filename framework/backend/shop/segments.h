#pragma once
#include "framework/core/purchaser_segment.h"

namespace Tovaru::PELX {

struct PurchaserData {
  int32_t id = 0;  // its PurchaserType
  std::string name;
  float minPurchaseSum = 0;  // dollars, in one purchase
  int32_t minDays = 0;

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("name", self.name);
    field("min_purchase", self.minPurchaseSum);
    field("min_days", self.minDays);
  }
};

struct PelxDefaults {
  std::vector<PurchaserData> purchasers;
  std::vector<int32_t> dropAfterSleepTypes;
  float dropSleepTime = 0;  // game seconds without a purchase
  float storeTax = 0;       // the share of a price that is revenue

  static void Fields(auto& self, auto& field) {
    field("purchasers", self.purchasers);
    field("drop_after_sleep_types", self.dropAfterSleepTypes);
    field("drop_sleep_time", self.dropSleepTime);
    field("store_tax", self.storeTax);
  }
};

// Sorts the player by his largest purchase and the days that he has played.
class PurchaserSegments {
 public:
  void SetDefaults(PelxDefaults next) { defaults = std::move(next); }
  float StoreTax() const { return defaults.storeTax; }

  PurchaserType GetPurchaserType() const;  // the last of the file that fits
  void CheckSleepMode();                   // who has not bought for long drops by one
  void AddPurchase(double dollars);

  engine::Json ToJson() const { return engine::Write(state); }
  void FromJson(const engine::Json& section);

 private:
  struct State {
    double maxPurchasedPrice = 0;
    int64_t lastPurchaseTimestamp = 0;  // or of the last drop

    static void Fields(auto& self, auto& field) {
      field("max_purchased_price", self.maxPurchasedPrice);
      field("last_purchase_timestamp", self.lastPurchaseTimestamp);
    }
  };

  PelxDefaults defaults;
  State state;
};

}  // namespace Tovaru::PELX
