#include "tests/exchanges/elsewhere.h"

#include <filesystem>

#include "engine/core/loop.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"

namespace app {

using engine::The;
namespace fs = std::filesystem;

namespace {
constexpr const char *kHere = "/servers", *kHome = "/servers at home", *kOther = "/servers elsewhere";
}

std::string LostAnswer(Way way) { return way == Way::Unheard ? "/players/" : ""; }

void GoElsewhere(const std::string& device) {
  fs::rename(device + kHere, device + kHome);
  if (fs::exists(device + kOther)) fs::rename(device + kOther, device + kHere);
}

void GoHome(const std::string& device) {
  if (!fs::exists(device + kHome)) return;
  fs::rename(device + kHere, device + kOther);
  fs::rename(device + kHome, device + kHere);
}

void Travel(Way way, const std::string& device, const Exchange& exchange) {
  if (way == Way::Straight) return;
  GoElsewhere(device);
  {
    Trader trader(device, exchange, {.lostAnswer = LostAnswer(way)});
    trader.GoOn();
    The<Tovaru::GameCore::ISaving>().SaveNow();
    trader.Wait(1);
    if (way == Way::Elsewhere) The<engine::Loop>().Quit();  // on the other way he is killed
  }
  GoHome(device);
}

}  // namespace app
