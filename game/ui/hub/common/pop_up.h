#pragma once
#include "framework/router/rout_container.h"
#include "game/ui/kit/basics/ui_button.h"

namespace Tovaru::Game {

// A routed panel over a page; its template builds on "hub/pop_up". The cross, the shade and the back key
// close it.
class PopUpCanvas : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() final {
    co_await UICanvas::Init();
    disp += close->OnClick().Subscribe([this] { OnClose(); });
    if (shade) disp += shade->OnClick().Subscribe([this] { OnClose(); });
    disp += OnBack().Subscribe([this] { OnClose(); });
    OnOpen();
  }

  static void Fields(auto& self, auto& field) {
    field("close", self.close);
    field("shade", self.shade, {.optional = true});
  }

 protected:
  virtual void OnOpen() = 0;
  virtual void OnClose() { GoBack(); }

 private:
  engine::Ref<UIButton> close, shade;
};

}  // namespace Tovaru::Game
