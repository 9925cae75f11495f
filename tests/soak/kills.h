#pragma once

namespace app {

// One restless player, who also buys in the store, is killed so many times: while the game starts, in the
// middle of a save, of a purchase, or anywhere. Says what goes wrong, and leaves the latest run's script and
// the witness's journal in that folder.
bool SurvivesKills(uint64_t seed, int32_t kills, const std::string& scripts);

}  // namespace app
