#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "tests/screens/sample.h"

SCREEN(Locations, "examples/locations") {
  Tovaru::DI::Need<Tovaru::Managers::Router::IRouter>().GoTo("locations");
}
