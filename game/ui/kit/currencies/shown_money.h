#pragma once
#include "foundation/base/di.h"
#include "game/core/configs/common.h"

namespace Tovaru::Game {

class MetaCurrencyManager;

// What the player has seen of his money, as The<ShownMoney>(). A gain is his at once, but the counters keep
// the amount before it until a bar can let it come in before his eyes. What he spends is gone from them at
// once.
class ShownMoney {
 public:
  ShownMoney();

  double Amount(CurrencyType type);                // on all counters, at this moment
  double Unseen(CurrencyType type);                // what has come and no bar has shown
  void CountUp(CurrencyType type, float seconds);  // after as long a wait, in which icons fly
  void Settle();                                   // all is seen

  // Where the icons of what is unseen start, when whoever has given it says so; forgotten once all is seen.
  std::optional<engine::Vec2> origin;

 private:
  struct Count {
    double from = 0, to = 0, start = 0;
    float seconds = 0;
  };
  double Owned(CurrencyType type) const;
  Count& Follow(CurrencyType type);

  LazyInject<MetaCurrencyManager> wallet;
  std::map<CurrencyType, Count> counts;
};

}  // namespace Tovaru::Game
