#pragma once
#include "engine/core/task.h"
#include "foundation/base/keys.h"
#include "foundation/base/rout_args.h"

namespace Tovaru::Game {

// The screens, as far as rules may open them. Found in "core".
class INavigation {
 public:
  virtual ~INavigation() = default;

  // Done when the screen is open. False when the router refused; fails when it cannot be opened.
  virtual engine::Task<bool> Open(RoutKey rout, RoutArgs arguments = {}, LoadingScreenKey loading = {}) = 0;
  // Done when the player goes back from that screen, or it has left the history in another way; at once when
  // it is not seen now.
  virtual engine::Task<> WaitUntilLeft(RoutKey rout) = 0;

  // Sends the player to that screen, with the panels and alerts that lie over all screens out of his way.
  // Done when he is back, or when it does not open.
  virtual engine::Task<> Visit(RoutKey rout, RoutArgs arguments) = 0;
  virtual engine::Task<> WaitForPage() = 0;  // until the player is on a page of the hub, and free to leave it

  virtual RoutKey CurrentRout() const = 0;  // empty without a screen
  virtual bool IsLoadingActive() const = 0;
  virtual bool IsUncovered() const = 0;  // no panel or alert lies over the screens
  // Until the token ends, the player can neither touch anything nor go back.
  [[nodiscard]] virtual engine::Subscription HoldInput() = 0;
};

}  // namespace Tovaru::Game
