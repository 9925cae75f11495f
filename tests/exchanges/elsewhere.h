#pragma once
#include "tests/exchanges/trader.h"

namespace app {

// How a player comes back to his game.
enum class Way : int32_t {
  Straight,
  Elsewhere,  // first he plays at another server
  Unheard,    // and there the first answer that says who he is gets lost
};
inline engine::NameTable<Way> EnumNames(Way) {
  return {{"straight on", Way::Straight},
          {"after a visit to another server", Way::Elsewhere},
          {"after a visit to another server, whose first answer was lost", Way::Unheard}};
}

std::string LostAnswer(Way way);

// Another server has a world of its own, and knows him when he comes again. At home nothing happens
// meanwhile.
void GoElsewhere(const std::string& device);
void GoHome(const std::string& device);  // if he is not there

// Goes that way, as far as home.
void Travel(Way way, const std::string& device, const Exchange& exchange);

}  // namespace app
