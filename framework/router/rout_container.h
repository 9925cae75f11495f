#pragma once
#include "engine/ui/canvas.h"
#include "foundation/base/callbacks.h"
#include "foundation/base/di.h"
#include "framework/router/router.h"

namespace Tovaru::Managers::Router {

// The topmost component of every screen. Each time the router opens it, it clears `disp`, calls Init, shows
// it, and calls PostInit; and again when the player comes back to it after another page had hidden it. A
// screen that is hidden keeps hearing what it has subscribed to.
class RoutContainer : public engine::Component {
 public:
  virtual engine::Task<> Init() { return engine::Task<>::Done(); }      // sets itself up for this showing
  virtual engine::Task<> PostInit() { return engine::Task<>::Done(); }  // it can be seen now
  virtual void OnHide() {}

  void OnCreated() override;
  void Show();
  void Hide();

  const engine::Event<>& OnBack() const { return onBack; }  // somebody wants the screen to close
  void RequestBack() { onBack.Raise(); }

  const RoutData* Data() const { return data; }
  void SetRoutData(const RoutData& next) { data = &next; }
  int64_t DeactiveTime() const { return deactiveTime; }
  bool IsDeactive() const { return deactiveTime != kOpen; }
  void SetLoadStatus(bool open);  // false: left now
  void ClearDisp();
  engine::ui::Canvas& Canvas() const;
  engine::ui::Group& CanvasGroup() const;
  void SetSortOrder(int32_t order) { Canvas().SetOrder(order); }

 protected:
  engine::Bag disp;  // lasts until the screen is opened anew, not only until it is hidden

 private:
  static constexpr int64_t kOpen = -1;
  engine::EventSource<> onBack;
  const RoutData* data = nullptr;
  int64_t deactiveTime = kOpen;  // seconds of game time at which it was left
};

// The base of the game's screens. Waiting work takes `token`, which GoBack and UICanvas::Init cancel; hiding
// does not. So an Init begins with  co_await UICanvas::Init();  or it would call off what it has just begun.
class UICanvas : public RoutContainer {
 public:
  engine::Task<> Init() override;
  virtual void GoBack();  // once in a second at most
  static bool IsVisibleOnCanvas(const engine::Object& canvas, const engine::Object& element);

 protected:
  LazyInject<IRouter> router;
  engine::CancelSource token;
  bool IsGoingBack() const { return isBack; }

 private:
  static engine::Task<> ReBack(engine::Ref<UICanvas> self, engine::CancelToken token);
  bool isBack = false;
};

}  // namespace Tovaru::Managers::Router
