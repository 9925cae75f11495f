/*
 * Goes to the example of locations by its route, without any taps.
 */
#include "foundation/base/di.h"
#include "framework/router/router.h"
#include "tests/screens/sample.h"

using engine::The;

SCREEN(Locations, "examples/locations") { The<Tovaru::Managers::Router::IRouter>().GoTo("locations"); }
