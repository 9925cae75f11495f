/*
 * Moves bonuses through their states by putting tags on their entities, which the filters of other
 * systems read. Cancelling is split over two frames: the last system only marks a bonus, and the
 * first one of the next frame takes back its rewards and tags before the others look at it.
 * Between them come the ads, the opening, the choice of the level, the rewards and the screens.
 * The order in DeclareBonusSystems is therefore part of the logic.
 */
#include "foundation/base/logger.h"
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/bonuses/declare.h"
#include "game/bonuses/global/bonus_values.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/bonuses/levels/level_systems.h"

// The life of a bonus: upcoming, open, in force, and closed again. In the order in which they run.
namespace Tovaru::Game::Systems {
namespace {

template <class... T>
void RemoveAll(Entity entity) {
  (entity.Remove<T>(), ...);
}

// A bonus without a view component has no values, and then nothing is shown.
void ShowBonusLevel(Entity bonus, int32_t level) {
  const auto* values = bonus.TryGet<BonusViewValuesModel>();
  if (values && values->viewModel) values->viewModel->SetCurrentLevel(level);
}

// As the first system it clears a bonus that was marked at the end of the frame before. The bonus
// is closed by then, so GBonusActivationSystem can already offer it again in the same frame.
class GBonusCancelSystem final : public System {
 public:
  std::string_view Name() const override { return "GBonusCancelSystem"; }
  void Run() override {
    for (auto bonus : cancelled) {
      auto& container = bonus.Get<GBonusContainer>();
      if (!container.HasModel()) continue;
      container.StartCancelRewardProcess(bonus);
      container.CancelConditions(bonus);
      // GBonusAllCancelTag goes with the others, or the bonus would be cancelled again in every
      // frame. Without GBonusLevel the next run starts its levels afresh.
      RemoveAll<CancelExecutingTag, GBonusOpenTag, BonusProcessTag, GBonusNextLevel, GBonusLevel,
                GBonusLevelMaxTag, GBonusCreateTriggersTag, ReadyToActivateTag, ExecutingTag,
                GBonusPrepareConditionTag, GBonusRewardApplyTag, GBonusRewardNotApplyTag, GBonusAllCancelTag,
                RenderedTag>(bonus);
      bonus.Add<ReleaseViewTag>();
      DebugUtils::Log(Name(), "Полная отмена " + container.Bonus().Id());
    }
  }

 private:
  Filter<GBonusContainer, GBonusAllCancelTag> cancelled{Exclude<Destroy>()};
};

struct BonusTriggerSystem final
    : LevelTriggerSystem<GBonusContainer, GBonusOpenTag, GBonusLevel, GBonusCreateTriggersTag> {
  std::string_view Name() const override { return "BonusTriggerSystem"; }
};

// Hands one watched ad to all bonuses that do not have BonusProcessTag, and then gives up the
// entity that reported it. It runs before GBonusActivationSystem, so an ad can open a bonus in the
// frame in which it is noticed.
class AdsTriggerSystem final : public System {
 public:
  std::string_view Name() const override { return "AdsTriggerSystem"; }
  void Run() override {
    for (auto ad : ads) {
      for (auto bonus : listening) bonus.Add<AdsEventSuccessOneFrameTag>();
      ad.Add<Destroy>();
    }
  }

 private:
  Filter<AdsEventSuccessTag> ads;
  Filter<GBonusContainer> listening{Exclude<Destroy, BonusProcessTag>()};
};

class GBonusActivationSystem final : public System {
 public:
  std::string_view Name() const override { return "GBonusActivationSystem"; }
  void Run() override {
    // The closed ones are tried first. A bonus that opens here has GBonusOpenTag when the second
    // loop comes, so it is not also marked as upcoming.
    for (auto bonus : closed) {
      const auto& container = bonus.Get<GBonusContainer>();
      if (container.HasModel() && container.StartExecutionCheckActivateProcess(bonus))
        bonus.Add<GBonusOpenTag>().Remove<GBonusPrepareConditionTag>();
    }
    for (auto bonus : unseen) {
      const auto& container = bonus.Get<GBonusContainer>();
      if (!container.HasModel() || !container.StartCheckPrepareToActivate()) continue;
      // Level 0 is shown before the bonus opens, so that its price and percent can be read while
      // it is still closed.
      ShowBonusLevel(bonus, 0);
      bonus.Add<GBonusPrepareConditionTag>();
    }
  }

 private:
  Filter<GBonusContainer> closed{Exclude<GBonusOpenTag>()};
  Filter<GBonusContainer> unseen{Exclude<GBonusOpenTag, GBonusPrepareConditionTag>()};
};

// Decides first whether the rewards of an open bonus apply and then which level it has. The second
// filter needs the tag that the first loop sets, so a bonus can get both in one frame.
class GBonusConditionsOfActionSystem final : public System {
 public:
  std::string_view Name() const override { return "GBonusConditionsOfActionSystem"; }
  void Run() override {
    for (auto bonus : open) {
      if (auto& container = bonus.Get<GBonusContainer>(); container.HasModel())
        CheckRewards(bonus, container);
    }
    for (auto bonus : inForce) {
      if (auto& container = bonus.Get<GBonusContainer>(); container.HasModel()) RaiseLevel(bonus, container);
    }
  }

 private:
  static void CheckRewards(Entity bonus, GBonusContainer& container) {
    // Without a fitting level the first call gives -1, and the second has to turn that down as
    // well as a level of which only some conditions hold.
    if (container.RewardCheckCancelContainer(container.StartExecutionConditionsLevelProcess(bonus), bonus)) {
      bonus.Remove<GBonusRewardNotApplyTag>().Add<GBonusRewardApplyTag>();
      return;
    }
    // This comes by in each frame in which the conditions fail. Without a current level there are
    // no rewards to cancel, so the repetition takes nothing twice.
    container.StartCancelRewardProcess(bonus);
    bonus.Add<GBonusRewardNotApplyTag>();
    // The level has to be forgotten here: with a 0 left in GBonusLevel, level 0 would be no rise
    // when the conditions hold again, and RaiseLevel would return at once.
    RemoveAll<GBonusRewardApplyTag, GBonusLevel, GBonusLevelMaxTag, GBonusNextLevel>(bonus);
  }

  static void RaiseLevel(Entity bonus, const GBonusContainer& container) {
    const int32_t level = container.StartExecutionConditionsLevelProcess(bonus);
    // A level only rises here. The same level found in the next frame ends at this line, so one
    // rise gives one upgrade event.
    if (bonus.Get<GBonusLevel>().currentLevel >= level) return;
    bonus.Add<GBonusUpgradeEventTag>();
    bonus.Replace(GBonusLevel{level}).Replace(GBonusNextLevel{container.GetNextLevel(level)});
    ShowBonusLevel(bonus, level);
    if (level >= container.Bonus().MaxLevelUpgrades()) bonus.Add<GBonusLevelMaxTag>();
  }

  Filter<GBonusContainer, GBonusOpenTag> open{Exclude<CancelExecutingTag>()};
  Filter<GBonusContainer, GBonusOpenTag, GBonusRewardApplyTag> inForce{Exclude<CancelExecutingTag>()};
};

struct GBonusActivateSystem final : LevelActivateSystem<GBonusContainer, GBonusLevel, GBonusAllCancelTag> {
  std::string_view Name() const override { return "GBonusActivateSystem"; }
};

struct GBonusExecutionSystem final : LevelExecutionSystem<GBonusContainer, Destroy> {
  std::string_view Name() const override { return "GBonusExecutionSystem"; }
};

class GBonusEventSystem final : public System {
 public:
  std::string_view Name() const override { return "GBonusEventSystem"; }
  void Run() override {
    for (auto bonus : changed) {
      const auto& container = bonus.Get<GBonusContainer>();
      // The tag stays on while there is no manager, and the event is sent in a later frame.
      if (!container.HasModel() || !manager) continue;
      manager->SendUpgradeEvent(container.Bonus().Id());
      bonus.Remove<GBonusUpgradeEventTag>();
    }
  }

 private:
  Filter<GBonusContainer, GBonusUpgradeEventTag> changed;
  LazyInject<GBonusUpgradeManager> manager;
};

class BonusUpdateCanvasSystem final : public System {
 public:
  std::string_view Name() const override { return "BonusUpdateCanvasSystem"; }
  void Run() override {
    for (auto screen : screens) {
      const engine::Ref<IGBonusCanvas> canvas = screen.Get<CanvasGBonusReference>().gBonusCanvas;
      // The entity of a screen may outlive the screen; its reference is then empty.
      if (!canvas) continue;
      // Upcoming bonuses are offered to the screen before open ones, which gives the order of the
      // rows on a new screen.
      for (auto bonus : upcoming) Show(*canvas, bonus);
      for (auto bonus : released) {
        canvas->ReleaseItem(bonus);
        bonus.Remove<RenderedTag>();
      }
      for (auto bonus : open) Show(*canvas, bonus);
      canvas->MainUpdate();
    }
  }

 private:
  // It asks the screen and not the tag, which may be that of an earlier screen.
  static void Show(IGBonusCanvas& canvas, Entity bonus) {
    const auto& values = bonus.Get<BonusViewValuesModel>().viewModel;
    if (!values || canvas.HasItem(bonus)) return;
    canvas.CreateItem(values, bonus);
    bonus.Add<RenderedTag>();
  }

  Filter<CanvasGBonusReference> screens;
  Filter<GBonusContainer, BonusViewValuesModel, GBonusPrepareConditionTag> upcoming{Exclude<Destroy>()};
  Filter<GBonusContainer, BonusViewValuesModel, GBonusOpenTag> open{Exclude<Destroy>()};
  Filter<GBonusContainer, ReleaseViewTag, RenderedTag> released{Exclude<GBonusOpenTag, Destroy>()};
};

// Only marks the bonus. Its rewards stay in force until GBonusCancelSystem runs in the next frame,
// so the end of a timer takes two frames to show in the percents.
class GBonusCancelActivationSystem final : public System {
 public:
  std::string_view Name() const override { return "GBonusCancelActivationSystem"; }
  void Run() override {
    for (auto bonus : open) {
      const auto& container = bonus.Get<GBonusContainer>();
      if (container.HasModel() && !container.StartCheckCancelToActivate(bonus))
        bonus.Add<GBonusAllCancelTag>();
    }
  }

 private:
  Filter<GBonusContainer, GBonusOpenTag> open{Exclude<Destroy>()};
};

}  // namespace

void DeclareBonusSystems() {
  auto& systems = The<SystemTable>();
  systems.Add<GBonusCancelSystem>("GBonusCancelSystem");
  systems.Add<BonusTriggerSystem>("BonusTriggerSystem");
  systems.Add<AdsTriggerSystem>("AdsTriggerSystem");
  systems.Add<GBonusActivationSystem>("GBonusActivationSystem");
  systems.Add<GBonusConditionsOfActionSystem>("GBonusConditionsOfActionSystem");
  systems.Add<GBonusActivateSystem>("GBonusActivateSystem");
  systems.Add<GBonusExecutionSystem>("GBonusExecutionSystem");
  systems.Add<GBonusEventSystem>("GBonusEventSystem");
  systems.Add<BonusUpdateCanvasSystem>("BonusUpdateCanvasSystem");
  systems.Add<GBonusCancelActivationSystem>("GBonusCancelActivationSystem");
  // One-frame tags are added after all the systems, which can still read them in the frame in
  // which they were set.
  systems.AddOneFrame<AdsEventSuccessOneFrameTag>("AdsEventSuccessOneFrameTag");
  systems.AddOneFrame<ReleaseViewTag>("ReleaseViewTag");
}

}  // namespace Tovaru::Game::Systems
