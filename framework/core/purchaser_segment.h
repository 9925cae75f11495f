#pragma once
#include "engine/data/fields.h"

namespace Tovaru::PELX {

// How much the back end expects a player to pay.
enum class PurchaserType : int32_t {
  NEWBIE = 1,
  MEANIE = 2,
  POORGUY = 3,
  MINNOW = 4,
  DOLPHIN = 5,
  WHALE = 6
};
inline engine::NameTable<PurchaserType> EnumNames(PurchaserType) {
  using enum PurchaserType;
  return {{"NEWBIE", NEWBIE}, {"MEANIE", MEANIE},   {"POORGUY", POORGUY},
          {"MINNOW", MINNOW}, {"DOLPHIN", DOLPHIN}, {"WHALE", WHALE}};
}

// A feature.
class IPurchaserSegment {
 public:
  virtual ~IPurchaserSegment() = default;
  virtual PurchaserType GetPurchaserType() const = 0;
};

}  // namespace Tovaru::PELX
