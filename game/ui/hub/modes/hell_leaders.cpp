/*
 * Sorts the rivals by wave, puts the player among them and numbers the rows.
 */
#include "game/ui/hub/modes/hell_leaders.h"

namespace Tovaru::Game {

HellModeLeaders::HellModeLeaders(const HellModeConfig& config, FakePlayer me) : rows(config.fakePlayers) {
  std::stable_sort(rows.begin(), rows.end(), [](const auto& a, const auto& b) { return a.wave > b.wave; });
  while (own < rows.size() && rows[own].wave >= me.wave) ++own;
  // He stands below rivals with the same wave.
  rows.insert(rows.begin() + ptrdiff_t(own), std::move(me));
  for (size_t i = 0; i < rows.size(); ++i) rows[i].place = int32_t(i + 1);
  if (own == 0 || own + 1 < rows.size()) return;

  // Below all rivals he climbs through a crowd that is not listed.
  const FakePlayer& bottom = rows[own - 1];
  const float climbed = bottom.wave > 0 ? std::clamp(float(Me().wave) / float(bottom.wave), 0.0f, 1.0f) : 0;
  // With his wave 5, the last rival's wave 20 and place 10, and a fakeMinPlace of 1000, he has
  // climbed 0.25 and gets place 752.
  const float place = climbed * float(bottom.place - config.fakeMinPlace) + float(config.fakeMinPlace);
  rows[own].place = std::max(rows[own].place, int32_t(place));
}

}  // namespace Tovaru::Game
