/*
 * Switches screens on and off and limits how often the player can leave one. A RoutContainer
 * starts inactive, and Show and Hide change its alpha, touches and activity together. UICanvas
 * adds going back: GoBack cancels waiting work, leaves through the router and stays locked until
 * ReBack or the next Init opens it again.
 */
#include "framework/router/rout_container.h"

#include "engine/core/wait.h"
#include "engine/ui/pointer.h"
#include "foundation/base/logger.h"
#include "framework/time/time_module.h"

namespace Tovaru::Managers::Router {

using engine::The;

namespace {

// A screen without one of these still opens, and says what its template lacks.
template <class T>
T& Repair(engine::Object& object, const char* what) {
  if (T* found = object.Find<T>()) return *found;
  DebugUtils::Error("RoutContainer", object.Name() + " try repair " + what);
  return object.Add<T>();
}

}  // namespace

void RoutContainer::OnCreated() { GetObject().SetActive(false); }

engine::ui::Canvas& RoutContainer::Canvas() const {
  return Repair<engine::ui::Canvas>(GetObject(), "canvas");
}
engine::ui::Group& RoutContainer::CanvasGroup() const {
  return Repair<engine::ui::Group>(GetObject(), "canvas group");
}

void RoutContainer::Show() {
  CanvasGroup().SetAlpha(1);
  CanvasGroup().SetBlocksTouches(true);
  GetObject().SetActive(true);
}

void RoutContainer::Hide() {
  // Pop-ups leave, pages make way.
  if (data && !data->hidePrevRout) The<engine::ui::Canvases>().Part(Canvas());
  GetObject().SetActive(false);
  CanvasGroup().SetAlpha(0);
  CanvasGroup().SetBlocksTouches(false);
  // Runs last, when the object is already inactive.
  OnHide();
}

void RoutContainer::ClearDisp() {
  disp.Clear();
  The<engine::ui::Pointers>().LetGoOf(GetObject());
}

void RoutContainer::SetLoadStatus(bool open) {
  deactiveTime = open ? kOpen : The<Chronometer::TimeModule>().TotalTime();
}

engine::Task<> UICanvas::Init() {
  token.Cancel();
  isBack = false;
  return engine::Task<>::Done();
}

void UICanvas::GoBack() {
  if (isBack || !router) return;
  token.Cancel();
  isBack = true;
  const engine::Ref<UICanvas> self = this;  // going back may end the screen
  router->Leave(*this);
  // The token is taken after the Cancel above, which would otherwise cut off this wait and leave
  // the lock on.
  if (self) ReBack(self, token.Token()).Forget();
}

// Static and with its own Ref, because the coroutine outlives GoBack and perhaps the screen too.
engine::Task<> UICanvas::ReBack(engine::Ref<UICanvas> self, engine::CancelToken token) {
  co_await engine::DelayUnscaled(1, token);  // or it could never be left while a battle is paused
  if (self) self->isBack = false;
}

bool UICanvas::IsVisibleOnCanvas(const engine::Object& canvas, const engine::Object& element) {
  const auto corners = element.Rect().WorldCorners();
  // One corner outside the canvas is enough for a no.
  return std::all_of(corners.begin(), corners.end(),
                     [&](engine::Vec2 corner) { return engine::ui::Contains(canvas, corner); });
}

}  // namespace Tovaru::Managers::Router
