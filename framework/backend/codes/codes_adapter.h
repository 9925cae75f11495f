#pragma once
#include "framework/alerts/notices.h"

namespace Tovaru::PELX {

using GameCore::Features::Alerts::RewardDataContainer;

// A promo code that the server has redeemed.
struct BonusCode {
  engine::Json Data;  // what it gives or changes; each adapter looks for members of its own
};

// What a code has given, as the bonus alert shows it.
struct BonusData {
  BonusData() = default;
  BonusData(int64_t currency, const std::string& key, engine::Json node, bool hasOtherStuff);
  BonusData(int64_t currency, std::optional<RewardDataContainer> container, bool hasOtherStuff)
      : DataContainer(std::move(container)), Currency(currency), HasOtherStuff(hasOtherStuff) {}

  // Currency hides the other stuff, and entries that are merged become texts.
  BonusData& operator+=(const BonusData& more);

  std::optional<RewardDataContainer> DataContainer;
  int64_t Currency = 0;
  bool HasOtherStuff = false;
};

// Applies its share of every code. It registers with the PELXFeature.
class ICodesAdapter {
 public:
  virtual ~ICodesAdapter() = default;
  virtual bool RequiresRestart(const BonusCode& code) const = 0;  // then nobody applies it before that
  virtual BonusData ApplyCode(const BonusCode& code) = 0;         // the game is saved afterwards
};

BonusData ApplyGuarded(ICodesAdapter& adapter, const BonusCode& code);  // a failure costs only its share

}  // namespace Tovaru::PELX
