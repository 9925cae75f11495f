/*
 * Declares the page that presents the heroes and the row it repeats for each. The page owns the
 * list of units, and the rows are handed one unit at a time.
 */
#pragma once
#include "engine/render/skeletons.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"
#include "framework/router/rout_container.h"
#include "game/battle/combat/units/blueprints_config.h"
#include "game/core/configs/heroes_config.h"

namespace Tovaru::Game {

// One row of the list. It does not remember which unit it shows, so Show has to set every part
// anew when the row is reused.
class HeroRow final : public engine::Component {
 public:
  // The place serves only to shift the start of the idle animation.
  void Show(const Blueprints::UnitBlueprintData& unit, const Components::Description& description,
            int32_t place);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("figure", self.figure, {.required = true});
    field("title", self.title, {.required = true});
    field("rarity", self.rarity, {.required = true});
    field("text", self.text, {.required = true});
  }

 private:
  engine::Ref<engine::SkeletonPlayer> figure;
  engine::Ref<engine::ui::Label> title, rarity, text;
};

// Those who fight beside the castle.
class HeroesPage final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("panel", self.panel, {.required = true});
    field("list", self.list, {.required = true});
    field("close", self.close, {.required = true});
  }

 private:
  // Borrowed from BlueprintsConfig, which must outlive the page. The position here is the row's
  // index, and the list's callbacks read this vector whenever they are called.
  std::vector<const Blueprints::UnitBlueprintData*> units;
  engine::Ref<engine::Object> panel;
  engine::Ref<engine::ui::RecyclingList> list;
  engine::Ref<engine::ui::Button> close;
};

}  // namespace Tovaru::Game
