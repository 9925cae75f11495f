#pragma once
#include "clans/core/results.h"

namespace Tovaru::Clans {

class VersusEvent;

// Energy for crystals. Each refill of a map has its price.
class VersusRefills {
 public:
  explicit VersusRefills(VersusEvent& event) : event(event) {}

  int32_t EnergyRestoreCount() const;                   // 0: none is sold
  double GetEnergyResetPriceById(int32_t index) const;  // beyond the list, the last one
  Outcome BuyFullEnergy(double price);
  // Asks first how things stand. It also succeeds, for nothing, when no refill is left or the energy is full.
  Outcome PurchaseEnergy(int32_t index);

 private:
  VersusEvent& event;
  bool isPurchasing = false;
};

}  // namespace Tovaru::Clans
