/*
 * Computes eased shares from a few basic curves, which small adapters use as they are, reversed,
 * or split into two halves. The ends are settled before any curve is asked, so a change begins and
 * finishes exactly even where a curve only comes close. A table gives each ease its name as text.
 */
#include "engine/tween/ease.h"

namespace engine {

namespace {

template <class Curve>
double In(Curve curve, double t) {
  return curve(t);
}
template <class Curve>
double Out(Curve curve, double t) {
  // Plays the curve backwards and upside down: Quad at 0.25 gives 1 - 0.75 * 0.75 = 0.4375.
  return 1 - curve(1 - t);
}
template <class Curve>
double InOut(Curve curve, double t) {
  // Each half runs at double speed and half height, and they meet at 0.5: Quad gives 0.125 at 0.25
  // and 0.875 at 0.75.
  return t < 0.5 ? curve(2 * t) / 2 : 1 - curve(2 - 2 * t) / 2;
}

double Quad(double t) { return t * t; }
double Quart(double t) { return t * t * t * t; }
double Quint(double t) { return t * t * t * t * t; }
double Sine(double t) { return 1 - std::cos(t * double(kPi) / 2); }
// Without the test it would begin at 2 to the power of -10, about 0.001.
double Expo(double t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
// Dips below 0 first, to about -0.088 at 0.5, which makes the reversed form pass 1 before it
// settles.
double Back(double t) { return t * t * (2.70158 * t - 1.70158); }

}  // namespace

double Eased(Ease ease, double t) {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  switch (ease) {
    case Ease::Linear:
      return t;
    case Ease::InQuad:
      return In(Quad, t);
    case Ease::InOutQuad:
      return InOut(Quad, t);
    case Ease::InQuart:
      return In(Quart, t);
    case Ease::OutQuart:
      return Out(Quart, t);
    case Ease::InOutQuart:
      return InOut(Quart, t);
    case Ease::InQuint:
      return In(Quint, t);
    case Ease::OutQuint:
      return Out(Quint, t);
    case Ease::InOutQuint:
      return InOut(Quint, t);
    case Ease::InSine:
      return In(Sine, t);
    case Ease::OutSine:
      return Out(Sine, t);
    case Ease::InOutSine:
      return InOut(Sine, t);
    case Ease::InExpo:
      return In(Expo, t);
    case Ease::OutExpo:
      return Out(Expo, t);
    case Ease::InOutExpo:
      return InOut(Expo, t);
    case Ease::OutBack:
      return Out(Back, t);
    // Leaves the switch for the return below, which also serves a value that is not in the enum.
    case Ease::OutQuad:
      break;
  }
  return Out(Quad, t);
}

NameTable<Ease> EnumNames(Ease) {
  return {{"linear", Ease::Linear},         {"inQuad", Ease::InQuad},   {"outQuad", Ease::OutQuad},
          {"inOutQuad", Ease::InOutQuad},   {"inQuart", Ease::InQuart}, {"outQuart", Ease::OutQuart},
          {"inOutQuart", Ease::InOutQuart}, {"inQuint", Ease::InQuint}, {"outQuint", Ease::OutQuint},
          {"inOutQuint", Ease::InOutQuint}, {"inSine", Ease::InSine},   {"outSine", Ease::OutSine},
          {"inOutSine", Ease::InOutSine},   {"inExpo", Ease::InExpo},   {"outExpo", Ease::OutExpo},
          {"inOutExpo", Ease::InOutExpo},   {"outBack", Ease::OutBack}};
}

}  // namespace engine
