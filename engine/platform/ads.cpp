/*
 * Plays through the life of an advertisement and reports it as events: loading makes a kind and
 * unit ready, showing uses that up and ends with Hidden or DisplayFailed. A scripted behaviour
 * decides about errors, clicks and early closing; without one, loading succeeds and Present does
 * the showing.
 */
#include "engine/platform/ads.h"

#include "engine/core/log.h"
#include "engine/core/wait.h"

namespace engine {

using What = AdEvent::What;

Task<> Ads::Start(std::string) { co_await NextFrame(); }

void Ads::Load(AdKind kind, std::string unit) { Loading(kind, std::move(unit)).Forget(); }

Task<> Ads::Loading(AdKind kind, std::string unit) {
  co_await NextFrame();
  if (scripted && scripted->loadError != 0) {
    events.Raise({What::LoadFailed, kind, unit, scripted->loadError, "There is no advertisement"});
  } else {
    if (!IsReady(kind, unit)) ready.emplace_back(kind, unit);
    events.Raise({What::Loaded, kind, unit});
  }
}

bool Ads::IsReady(AdKind kind, std::string_view unit) const {
  return std::any_of(ready.begin(), ready.end(),
                     [&](auto& each) { return each.first == kind && each.second == unit; });
}

void Ads::Show(AdKind kind, std::string unit) {
  if (IsReady(kind, unit)) Showing(kind, std::move(unit)).Forget();
}

Task<> Ads::Showing(AdKind kind, std::string unit) {
  // Used up even if the display fails; it has to be loaded again.
  std::erase(ready, std::pair(kind, unit));
  // Copied before the wait, so a script changed meanwhile does not affect this showing.
  const std::optional<Behaviour> shown = scripted;
  co_await NextFrame();
  if (shown && shown->displayError != 0) {
    events.Raise({What::DisplayFailed, kind, unit, shown->displayError, "The advertisement cannot be shown"});
    co_return;
  }
  events.Raise({What::Displayed, kind, unit});
  const bool isWatched = co_await (shown ? Pretend(kind, unit, *shown) : Present(kind, unit));
  // The reward is raised before Hidden, and only for a rewarded kind that was not closed early.
  if (kind == AdKind::Rewarded && isWatched) events.Raise({What::Rewarded, kind, unit});
  events.Raise({What::Hidden, kind, unit});
}

Task<bool> Ads::Pretend(AdKind kind, std::string unit, Behaviour shown) {
  co_await DelayUnscaled(shown.seconds);
  if (shown.isClicked) events.Raise({What::Clicked, kind, unit});
  co_return !shown.isClosedEarly;
}

void Ads::ShowDebugger() { LogInfo("The ads of this device have nothing to look into"); }

}  // namespace engine
