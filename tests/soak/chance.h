#pragma once

namespace app {

// Identifiers and keys come from the system's own source of chance, and with them who is first among equals.
// This program stands in for that source, or no script could repeat a life in a clan.
void SeedSystemsChance(uint64_t seed);

}  // namespace app
