#include "app/stand_ins/local_window.h"

#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"

namespace app {

void LocalWindow::OnCreated() {
  using namespace Tovaru::GameCore;
  bag += close->OnClick().Subscribe([this] { GetObject().Destroy(); });
  auto* backPress = FindThe<Features::BackPress::BackPressFeature>();
  if (backPress) bag += backPress->AddListener([this] { return GetObject().Destroy(), true; });
}

}  // namespace app
