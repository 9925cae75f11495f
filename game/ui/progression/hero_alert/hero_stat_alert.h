#pragma once
#include "engine/render/particles.h"
#include "framework/router/rout_container.h"
#include "game/meta/slots/slot_manager.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/kit/widgets/rig_container.h"
#include "game/ui/progression/hero_alert/hero_widgets.h"
#include "game/ui/progression/heroes/hero_frame.h"
#include "game/ui/progression/heroes/hero_timer.h"

namespace Tovaru::Game {

// One hero in full. Here he is levelled up, and put into a slot or taken out.
class HeroStatAlert final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;
  void GoBack() override;  // not during the tutorial
  void OnHide() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("topBar", self.topContainer, {.required = true});
    field("close", self.closeButton, {.required = true});
    field("ok", self.okButton, {.required = true});
    field("frame", self.frame, {.required = true});
    field("figure", self.rigContainer);
    field("stars", self.stars);
    field("panel", self.titleContainer, {.required = true});
    field("stats", self.statsContainer, {.required = true});
    field("skills", self.skillsContainer, {.required = true});
    field("upgrade", self.upgradeButton, {.required = true});
    field("choose", self.selectButton, {.required = true});
    field("cards", self.slider, {.required = true});
    field("timer", self.timerHeroItem, {.required = true});
  }

 private:
  void Listen();
  void UpdateView();
  void UpdateButtons();
  void SelectHero();
  void UpgradeHero();
  void Celebrate();

  engine::Ref<BattleHubTopContainer> topContainer;
  engine::Ref<UIButton> closeButton, okButton;
  engine::Ref<HeroFrame> frame;
  engine::Ref<RigContainer> rigContainer;
  engine::Ref<engine::ParticleEmitter> stars;
  engine::Ref<HeroTitleContainer> titleContainer;
  engine::Ref<HeroFactsContainer> statsContainer, skillsContainer;
  engine::Ref<UpgradeHeroButton> upgradeButton;
  engine::Ref<SelectHeroButton> selectButton;
  engine::Ref<HeroProgressContainer> slider;
  engine::Ref<TimerHeroItem> timerHeroItem;

  LazyInject<HeroesManager> heroes;
  LazyInject<SlotManager> slots;
  std::optional<HeroesAlertViewModel> viewModel;
};

}  // namespace Tovaru::Game
