#include "app/stand_ins/local_window.h"

#include "engine/core/farewell.h"
#include "framework/alerts/back_press_feature.h"
#include "framework/core/tqgc.h"

namespace app {

void LocalWindow::OnCreated() {
  using namespace Tovaru::GameCore;
  bag += close->OnClick().Subscribe([this] { GetObject().Destroy(); });
  auto* backPress = FindThe<Features::BackPress::BackPressFeature>();
  if (backPress) bag += backPress->AddListener([this] { return GetObject().Destroy(), true; });
  // Whoever is asked something before he leaves has to see it.
  bag += engine::The<engine::Farewell>().OnSaid().Subscribe([this](bool&) { GetObject().Destroy(); });
}

}  // namespace app
