#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"

namespace app {

// The page that the game opens with: a castle between two heroes, what the player owns, and the way into battle.
class FirstPage final : public engine::Component {
 public:
  void OnCreated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("battle", self.battle, {.required = true});
    field("language", self.language, {.required = true});
    field("wave", self.wave, {.required = true});
  }

 private:
  void NextWave();
  void NextLanguage();
  engine::Ref<engine::ui::Button> battle, language;
  engine::Ref<engine::ui::Label> wave;
  int32_t number = 7;
};

void DeclareFirstPage();
engine::Task<> ShowFirstPage();

}  // namespace app
