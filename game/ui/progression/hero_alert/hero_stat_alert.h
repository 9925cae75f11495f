/*
 * Declares the screen of one hero, which joins his title, stats, skills, card bar and buttons with
 * the managers that change him. Init builds the view model and subscribes to events; from then on
 * UpdateView hands the model's answers to the widgets, and the button handlers act through the
 * managers. OnHide ends the subscriptions and the loading of the figure.
 */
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

  static void Fields(auto& self, auto& field) {
    field("topBar", self.topContainer);
    field("close", self.closeButton);
    field("ok", self.okButton);
    field("frame", self.frame);
    field("figure", self.rigContainer, {.optional = true});
    field("stars", self.stars, {.optional = true});
    field("panel", self.titleContainer);
    field("stats", self.statsContainer);
    field("skills", self.skillsContainer);
    field("upgrade", self.upgradeButton);
    field("choose", self.selectButton);
    field("cards", self.slider);
    field("timer", self.timerHeroItem);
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
  // This and the stars are optional in Fields, so each use needs a check first.
  engine::Ref<RigContainer> rigContainer;
  engine::Ref<engine::ParticleEmitter> stars;
  engine::Ref<HeroTitleContainer> titleContainer;
  // One class serves both lists, because its InjectActivation is a template over the kind of fact.
  engine::Ref<HeroFactsContainer> statsContainer, skillsContainer;
  engine::Ref<UpgradeHeroButton> upgradeButton;
  engine::Ref<SelectHeroButton> selectButton;
  engine::Ref<HeroProgressContainer> slider;
  engine::Ref<TimerHeroItem> timerHeroItem;

  LazyInject<HeroesManager> heroes;
  LazyInject<SlotManager> slots;
  // Empty until Init, since the hero's id arrives with the route; UpdateView and the tap handlers
  // must not run before that.
  std::optional<HeroesAlertViewModel> viewModel;
};

}  // namespace Tovaru::Game
