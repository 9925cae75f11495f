/*
 * Enters the list, paginator and picker components in the engine's ComponentTypes, each under the
 * name that a template gives as its "type". A template can name them only once DeclareLists has
 * run, and a changed string breaks the templates that use it.
 */
#include "framework/ui/lists/declare.h"

#include "framework/ui/lists/country_selector.h"

namespace Tovaru::GameCore {

void DeclareLists() {
  using namespace InfiniteScroll;
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<HorizontalInfiniteController>("HorizontalInfiniteController");
  types.Add<VerticalInfiniteController>("VerticalInfiniteController");
  types.Add<SimpleHorizontalInfiniteController>("SimpleHorizontalInfiniteController");
  types.Add<SimpleVerticalInfiniteController>("SimpleVerticalInfiniteController");
  types.Add<ScrollPaginator>("ScrollPaginator");
  types.Add<FlagController>("FlagController");
  types.Add<CountrySelector>("CountrySelector");
  types.Add<SearchCountrySelector>("SearchCountrySelector");
}

}  // namespace Tovaru::GameCore
