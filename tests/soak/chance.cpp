#include "tests/soak/chance.h"

#include <mutex>
#include <random>

namespace app {

namespace {
std::mutex mutex;  // the servers draw too
std::mt19937 bits;
}  // namespace

void SeedSystemsChance(uint64_t seed) {
  const std::lock_guard lock(mutex);
  bits.seed(uint32_t(seed));
}

}  // namespace app

// What each std::random_device asks, in the C++ library's words.
std::random_device::result_type std::random_device::_M_getval() {
  const std::lock_guard lock(app::mutex);
  return app::bits();
}
