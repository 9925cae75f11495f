#pragma once
#include "engine/data/fields.h"

namespace engine {

// How a change spreads over its time. "In" begins slowly, "Out" ends slowly; OutBack overshoots a little.
enum class Ease : int32_t {
  Linear,
  InQuad,
  OutQuad,
  InOutQuad,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InSine,
  OutSine,
  InOutSine,
  InExpo,
  OutExpo,
  InOutExpo,
  OutBack,
};

// What is done of the change after a share of the time, both from 0 to 1.
double Eased(Ease ease, double share);

NameTable<Ease> EnumNames(Ease);

}  // namespace engine
