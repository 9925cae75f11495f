#pragma once
#include "engine/core/event.h"

namespace app {

// Whatever costs something has to say so ("effect", engine/ui/intent.h), or whoever taps on and on at one
// place buys what has come below his finger. This logs an error for each tap that costs something unsaid.
class SpendingWatch {
 public:
  SpendingWatch();

 private:
  void Compare();

  std::string tapped;           // the path of the latest control, unless it says that it costs something
  std::vector<double> amounts;  // of all currencies, before the finger was lifted
  engine::Bag bag;
};

}  // namespace app
