/*
 * Fits an effect's color, position and size to what it plays for. Each adjuster gets the effect's
 * entity through InjectActivation when a use starts. Three of them ask UnitsOfEffect which units
 * are meant, while the one for Range reads the effect's entity itself. The movers and sizers first
 * put their object back to a plain state or overwrite it outright, so they need no cleaning up.
 * The tint changes the units themselves, so it remembers them and takes its color back in Disable.
 */
#include "game/battle/combat/effects/effects.h"
#include "game/battle/combat/targeting/targets.h"
#include "game/battle/combat/units/unit_info.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/view/effects/declare.h"
#include "game/battle/view/effects/fx_controllers.h"
#include "game/battle/view/preload/battle_preload.h"

namespace Tovaru::Game {
namespace {

// Those whom an effect is about, and who have the component: its targets, itself, or whom it is on.
template <class TNeeded>
std::vector<Entity> UnitsOfEffect(Entity effect) {
  // The order of choice matters. Targets win even if the effect has TNeeded itself, and an empty
  // target list gives an empty result. An EffectsContainer counts only when the effect lacks
  // TNeeded. Otherwise the effect stands for itself.
  std::vector<Entity> units{effect};
  if (const auto* targets = effect.TryGet<Components::Targets>()) {
    units = targets->All();
  } else if (const auto* lasting = effect.TryGet<Components::EffectsContainer>();
             lasting && !effect.Has<TNeeded>()) {
    units = {lasting->target};
  }
  // Whoever lacks the component drops out here, so callers may use Get on what they receive.
  // Nobody may be left, and then their loops do nothing.
  std::erase_if(units, [](Entity unit) { return !unit.Has<TNeeded>(); });
  return units;
}

// Tints the units that an effect is for, as long as it plays.
class SetRigColorController final : public ViewController {
 public:
  void InjectActivation(Entity effect) override {
    // Kept for Disable, which must clear exactly these units, whatever the effect's targets are by
    // then.
    tinted = UnitsOfEffect<Components::UnitController>(effect);
    for (Entity unit : tinted) Tint(unit, color);
  }
  void Disable() override {
    // The list is emptied before the loop, so a second call does nothing. That happens in ordinary
    // use: the effect's release calls Disable, and so does the deactivation of this component.
    for (Entity unit : std::exchange(tinted, {})) Tint(unit, engine::kWhite);
  }

  static void Fields(auto& self, auto& field) { field("color", self.color); }

 private:
  static void Tint(Entity unit, Color color) {
    const auto* controller = unit.TryGet<Components::UnitController>();
    // A unit may have lost its controller or picture between the tint and its removal, so both are
    // looked up anew each time.
    if (!controller || !controller->animation) return;
    controller->animation->SetColor(color);
    unit.Add<Components::SetColorTag>();
  }

  Color color{0, 0, 1, 1};
  std::vector<Entity> tinted;
};

// Puts a part on the middle of the last one's body.
class SyncUnitViewPositionController final : public ViewController {
 public:
  void InjectActivation(Entity effect) override {
    // Without this, a use that finds no unit or no rig data would keep the offset of the previous
    // use.
    rootMove->SetLocalPosition({});
    for (Entity unit : UnitsOfEffect<Components::UnitController>(effect)) {
      const auto& view = unit.Get<Components::UnitController>().animation;
      const RigData* look = view && preload ? preload->Rigs().GetRigData(view->RigIdLast()) : nullptr;
      if (look) rootMove->SetLocalPosition(look->itemSlots.centerOffset + addOffset);
    }
  }

  static void Fields(auto& self, auto& field) {
    field("addOffset", self.addOffset);
    field("rootMove", self.rootMove);
  }

 private:
  Vec2 addOffset;
  engine::Ref<engine::Object> rootMove;
  LazyInject<BattlePreloadManager> preload;
};

// Makes a part of one unit by one as large as the last one's picture.
class SyncUnitViewScaleController final : public ViewController {
 public:
  void InjectActivation(Entity effect) override {
    // The object may still have the size of its last use, and the loop sets none if no unit has a
    // picture.
    rootMove->SetScale(1);
    for (Entity unit : UnitsOfEffect<Components::UnitController>(effect)) {
      // The ratio works on each axis: a picture of 2 by 3 with a ratio of (0.5, 1) gives a scale
      // of 1 by 3.
      if (const auto& view = unit.Get<Components::UnitController>().animation)
        rootMove->SetScale({view->GetSize().Size() * scaleRatio, 1});
    }
  }

  static void Fields(auto& self, auto& field) {
    field("scaleRatio", self.scaleRatio);
    field("rootMove", self.rootMove);
  }

 private:
  Vec2 scaleRatio{1, 1};
  engine::Ref<engine::Object> rootMove;
};

// Sizes a part by the Range of the effect's entity.
class SyncVfxViewScaleController final : public ViewController {
 public:
  void InjectActivation(Entity effect) override {
    const auto* range = effect.TryGet<Components::Range>();
    // A ratio of (0.5, 0.5) and a Range of 4 give 2 by 2. Without a Range the scale is plain 1,
    // and the ratio is left out.
    root->SetScale({range ? scaleRatio * range->value : Vec2{1, 1}, 1});
  }

  static void Fields(auto& self, auto& field) {
    field("scaleRatio", self.scaleRatio);
    field("root", self.root);
  }

 private:
  Vec2 scaleRatio{1, 1};
  engine::Ref<engine::Object> root;
};

}  // namespace

void DeclareFxAdjusters() {
  auto& types = The<engine::ComponentTypes>();
  types.Add<SetRigColorController>("SetRigColorController");
  types.Add<SyncUnitViewPositionController>("SyncUnitViewPositionController");
  types.Add<SyncUnitViewScaleController>("SyncUnitViewScaleController");
  types.Add<SyncVfxViewScaleController>("SyncVfxViewScaleController");
}

}  // namespace Tovaru::Game
