#pragma once
#include "tests/exchanges/trader.h"

namespace app {

// Another server has a world of its own, and knows him when he comes again. At home nothing happens
// meanwhile.
void GoElsewhere(Way way, const std::string& device);  // if that way leads there
void GoHome(const std::string& device);                // if he is not there

// Goes that way, as far as home.
void Travel(Way way, const std::string& device, const Exchange& exchange);

}  // namespace app
