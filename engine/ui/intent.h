#pragma once
#include "engine/data/fields.h"
#include "engine/scene/object.h"

namespace engine::ui {

enum class TapEffect : int32_t { LeadsOn, LeadsAway, Costs };
inline NameTable<TapEffect> EnumNames(TapEffect) {
  return {{"leadsOn", TapEffect::LeadsOn}, {"leadsAway", TapEffect::LeadsAway}, {"costs", TapEffect::Costs}};
}

// What the player does with a tap on something.
struct TapMeaning {
  std::string word;  // two with one word mean the same; without one, each object means itself
  TapEffect effect = TapEffect::LeadsOn;

  void Add(const TapMeaning& other);
};

// Knows whether a tap is meant for what it hits. Who taps on at one place goes on meaning what was there
// before. What has come below his finger hears him as soon as he could have seen it. When it leads away from
// here, he has the time to stop as well; and what costs something hears him only once he has stopped, or has
// had it before him for two seconds: then he insists.
class Intent {
 public:
  struct Target {
    Ref<Object> object;
    TapMeaning meaning;
    bool IsSameAs(const Target& other) const;
  };

  // To be told in each frame, and before each tap, what lies at the place of the last one.
  const std::optional<Vec2>& Place() const { return place; }
  void Look(const Target& there);

  bool IsMeant(Vec2 point, const Target& hit) const;
  void Note(Vec2 point, const Target& hit, bool wasMeant);  // each tap, before it has any effect
  void Startle();  // something has come or moved by itself: for half a second no tap is meant for anything

 private:
  bool IsSamePlace(Vec2 point) const;

  std::optional<Vec2> place;  // in the window
  Target meant, there;
  double thereSince = 0, lastTap = 0, startled = std::numeric_limits<double>::lowest();
};

}  // namespace engine::ui
