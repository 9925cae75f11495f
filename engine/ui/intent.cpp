/*
 * Judges a tap by what was meant at this place before, how long the present target has been there
 * and when the last tap came. Look keeps the target's time of arrival, IsMeant only reads, and
 * Note records the tap. Note has to follow IsMeant, because it overwrites the time of the last
 * tap.
 */
#include "engine/ui/intent.h"

#include "engine/core/clock.h"

namespace engine::ui {

namespace {

constexpr double kToSee = 0.45, kToStop = 0.75, kToInsist = 2;  // seconds
constexpr float kSamePlace = 24;                                // pixels

double Now() { return The<Clock>().UnscaledTime(); }

}  // namespace

void TapMeaning::Add(const TapMeaning& other) {
  if (word.empty()) word = other.word;
  effect = std::max(effect, other.effect);
}

bool Intent::Target::IsSameAs(const Target& other) const {
  if (meaning.word != other.meaning.word) return false;
  return !meaning.word.empty() || object.Get() == other.object.Get();
}

void Intent::Look(const Target& now) {
  if (!now.IsSameAs(there)) thereSince = Now();
  there = now;
}

bool Intent::IsSamePlace(Vec2 point) const { return place && (point - *place).Length() < kSamePlace; }

bool Intent::IsMeant(Vec2 point, const Target& hit) const {
  const double now = Now();
  if (now < startled + kToSee) return false;
  if (!IsSamePlace(point) || hit.IsSameAs(meant)) return true;
  if (now >= thereSince + kToInsist) return true;
  const TapEffect effect = hit.meaning.effect;
  // Tapping every 0.4 seconds on something that costs and came at 10.0 is refused until 12.0, as
  // each refused tap renews lastTap.
  if (effect == TapEffect::Costs && now < lastTap + kToStop) return false;
  return now >= thereSince + (effect == TapEffect::LeadsAway ? kToStop : kToSee);
}

void Intent::Note(Vec2 point, const Target& hit, bool wasMeant) {
  lastTap = Now();
  const bool isHeard = wasMeant && hit.object;
  // An unheard tap at the same place leaves meant alone, so a refused target does not become the
  // meant one.
  if (!isHeard && IsSamePlace(point)) return;
  place = point;
  there = hit;
  thereSince = lastTap;
  meant = isHeard ? hit : Target();
}

void Intent::Startle() { startled = Now(); }

}  // namespace engine::ui
