#pragma once
#include "engine/render/skeletons.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"
#include "engine/ui/slider.h"

namespace app {

// The page that the game opens with: a castle between two heroes, what the player owns, and the way into battle.
class FirstPage final : public engine::Component {
 public:
  void OnCreated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("battle", self.battle, {.required = true});
    field("language", self.language, {.required = true});
    field("waves", self.waves, {.required = true});
    field("wave", self.wave, {.required = true});
    field("progress", self.progress, {.required = true});
    field("heroes", self.heroes, {.required = true});
  }

 private:
  void Choose(int32_t number);
  void NextLanguage();
  void OpenWaves();

  engine::Ref<engine::ui::Button> battle, language, waves;
  engine::Ref<engine::ui::Label> wave;
  engine::Ref<engine::ui::Slider> progress;
  std::vector<engine::Ref<engine::SkeletonPlayer>> heroes;
  int32_t chosen = 0;
};

// All waves of the valley, to choose one.
class WavesPanel final : public engine::Component {
 public:
  void Show(int32_t current, std::function<void(int32_t)> choose);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("list", self.list, {.required = true});
    field("close", self.close, {.required = true});
  }

 private:
  void Close();
  engine::Ref<engine::ui::RecyclingList> list;
  engine::Ref<engine::ui::Button> close;
};

void DeclareFirstPage();
engine::Task<> ShowFirstPage();

}  // namespace app
