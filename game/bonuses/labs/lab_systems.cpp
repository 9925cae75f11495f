/*
 * Moves laboratories forward frame by frame, with tags as the state that one system leaves for the
 * next. An opened building tags its laboratories, which may then check their own conditions and
 * climb levels, before the trigger, activation and execution systems take over. After that,
 * changes are announced, idle laboratories are locked or freed by the research limit, and the
 * shown tabs are brought up to date. Where a filter excludes the tag that its own system adds,
 * finished work drops out by itself.
 */
#include "game/battle/combat/units/view.h"
#include "game/battle/ecs/game_systems.h"
#include "game/bonuses/declare.h"
#include "game/bonuses/labs/lab_values.h"
#include "game/bonuses/labs/labs_upgrade_manager.h"
#include "game/bonuses/levels/level_systems.h"

// In the order in which they run: one frame can take a laboratory from closed to its reward.
namespace Tovaru::Game::Systems {
namespace {

class MainLabConditionsOpenSystem final : public System {
 public:
  std::string_view Name() const override { return "MainLabConditionsOpenSystem"; }
  void Run() override {
    for (auto building : closed) {
      const auto& container = building.Get<MainLabContainer>();
      if (!container.mainLab || !container.StartExecutionOpenConditionsProcess(building)) continue;
      building.Add<MainLabOpenTag>().Add<LabUpdateEventTag>();
      for (auto lab : waiting) {
        // Without this tag LabConditionsOpenSystem does not see a laboratory, so its own
        // conditions wait for the building.
        if (lab.Get<IdMainLab>().id == container.mainLab->Id())
          lab.Add<MainLabOpenTag>().Add<LabUpdateEventTag>();
      }
    }
  }

 private:
  Filter<MainLabContainer> closed{Exclude<MainLabOpenTag>()};
  Filter<LabContainer, IdMainLab> waiting{Exclude<MainLabOpenTag>()};
};

// Undoes the rewards that have begun on laboratories marked for it. The tag is taken off
// afterwards, so each request is carried out once.
class LabCancelSystem final : public System {
 public:
  std::string_view Name() const override { return "LabCancelSystem"; }
  void Run() override {
    for (auto lab : cancelled) {
      lab.Get<LabContainer>().StartCancelProcess(lab);
      lab.Remove<CancelExecutingTag>();
    }
  }

 private:
  Filter<LabContainer, CancelExecutingTag> cancelled{Exclude<Destroy>()};
};

class LabConditionsOpenSystem final : public System {
 public:
  std::string_view Name() const override { return "LabConditionsOpenSystem"; }
  void Run() override {
    for (auto lab : closed) {
      const auto& container = lab.Get<LabContainer>();
      if (container.HasModel() && container.StartExecutionOpenConditionsProcess(lab)) lab.Add<LabOpenTag>();
    }
  }

 private:
  Filter<LabContainer, MainLabOpenTag> closed{Exclude<LabOpenTag>()};
};

// Lets a laboratory climb while conditions hold, and carries the result from its info to the
// entity. LabLevel is the level the entity last heard of, so a higher one goes through Reach,
// whether the checks here found it or it was set from outside.
class LabConditionsLevelSystem final : public System {
 public:
  std::string_view Name() const override { return "LabConditionsLevelSystem"; }
  void Run() override {
    for (auto lab : growing) {
      const auto& container = lab.Get<LabContainer>();
      if (!container.HasModel()) continue;
      const int32_t known = lab.Get<LabLevel>().currentLevel;
      // This has to come before the checks, which put the payment or timer components of the next
      // level on the entity; dropping later would take those away. With 1 known and 3 given, the
      // leftovers of level 2 go, and then level 4 can add its own.
      if (container.Lab().LevelGlobalUpgrade() > known) DropResearch(lab);
      const int32_t level = container.StartExecutionConditionsLevelProcess(lab);
      if (level > known) Reach(lab, container, level);
    }
  }

 private:
  // A promo code has given the level that it was waiting or working for.
  static void DropResearch(Entity lab) {
    lab.Remove<LabPay>().Remove<LabPayAcceleration>();
    lab.Remove<LabTimerProgressTag>().Remove<LabProgressLearnLimitTag>();
  }

  static void Reach(Entity lab, const LabContainer& container, int32_t level) {
    const int32_t next = container.GetNextLevel(level);
    lab.Replace(LabLevel{level}).Replace(LabNextLevel{next}).Remove<LabCreateTriggersTag>();
    container.GiveLastingRewards(lab);
    if (const auto* values = lab.TryGet<LabViewValuesModel>(); values && values->viewModel) {
      // The current level goes first, because both calls choose the tasks on show and the last
      // valid level wins: that is the next one, or the current one if there is no next.
      values->viewModel->SetCurrentLevel(level);
      values->viewModel->SetNextLevel(next);
      lab.Add<LabUpdateEventTag>();
    }
    // This tag ends the checks, as growing excludes it, and the research limit leaves the
    // laboratory alone as well.
    if (level >= container.Lab().MaxLevelUpgrades()) lab.Add<LabLevelMaxTag>().Add<LabUpdateEventTag>();
  }

  Filter<LabContainer, LabOpenTag> growing{Exclude<LabLevelMaxTag>()};
};

struct LabTriggerSystem final : LevelTriggerSystem<LabContainer, LabOpenTag, LabLevel, LabCreateTriggersTag> {
  std::string_view Name() const override { return "LabTriggerSystem"; }
};

struct LabActivateSystem final : LevelActivateSystem<LabContainer, LabLevel> {
  std::string_view Name() const override { return "LabActivateSystem"; }
};

struct LabsExecutionSystem final : LevelExecutionSystem<LabContainer> {
  std::string_view Name() const override { return "LabsExecutionSystem"; }
};

// Turns the two event tags into calls to the manager. It runs after the systems above that set
// them, so their changes are announced in the same frame. A laboratory with both tags is announced
// twice.
class LabEventSystem final : public System {
 public:
  std::string_view Name() const override { return "LabEventSystem"; }
  void Run() override {
    if (!manager) return;
    Announce(upgraded);
    Announce(updated);
  }

 private:
  template <class TTag>
  void Announce(const Filter<LabContainer, TTag>& labs) {
    for (Entity lab : labs) {
      const auto& container = lab.Get<LabContainer>();
      // The tag stays on, so the event waits until there is a model.
      if (!container.HasModel()) continue;
      manager->SendUpgradeEvent(container.Lab().Id());
      lab.Remove<TTag>();
    }
  }

  Filter<LabContainer, LabUpgradeEventTag> upgraded;
  Filter<LabContainer, LabUpdateEventTag> updated;
  LazyInject<LabsUpgradeManager> manager;
};

// Locks those that do not learn while as many others do as may.
class LabLearnLimitSystem final : public System {
 public:
  std::string_view Name() const override { return "LabLearnLimitSystem"; }
  void Run() override {
    if (!manager) return;
    const bool hasRoom = manager->HasRoomForResearch();
    for (auto lab : idle) hasRoom ? lab.Remove<LabLockedLearnTag>() : lab.Add<LabLockedLearnTag>();
  }

 private:
  // A laboratory whose running research counts towards the limit carries LabProgressLearnLimitTag,
  // so it is not locked halfway.
  Filter<LabContainer, LabOpenTag> idle{Exclude<LabProgressLearnLimitTag, LabLevelMaxTag>()};
  LazyInject<LabsUpgradeManager> manager;
};

// Keeps the items in the tabs in step with the laboratories, where RenderedTag on a laboratory
// says that its item has been placed. Order matters: items of destroyed laboratories go first,
// then closing tabs give theirs back, and only then are shown tabs filled, so a tab that opens in
// the same frame can take them over.
class LabUpdateCanvasSystem final : public System {
 public:
  std::string_view Name() const override { return "LabUpdateCanvasSystem"; }
  void Run() override {
    for (auto lab : going) {
      for (auto tab : shownTabs) {
        if (const auto controller = ControllerOf(tab)) controller->ReleaseItem(lab);
      }
    }
    for (auto tab : closedTabs) Empty(tab);
    for (auto tab : goingTabs) Empty(tab);  // or no later tab would get these laboratories
    for (auto tab : shownTabs) {
      if (const auto controller = ControllerOf(tab)) Update(*controller);
    }
  }

 private:
  static engine::Ref<ILabTabController> ControllerOf(Entity tab) {
    return tab.Get<ContainerLabReference>().tabController;
  }

  // Without RenderedTag the laboratories count as unshown again, even if the controller is already
  // gone. ReleaseViewTag goes too, so a closed tab is emptied once.
  void Empty(Entity tab) const {
    tab.Remove<ReleaseViewTag>();
    const auto controller = ControllerOf(tab);
    for (auto lab : shown) {
      if (controller) controller->ReleaseItem(lab);
      lab.Remove<RenderedTag>();
    }
  }

  void Update(ILabTabController& tab) const {
    bool hasNewItems = false;
    for (auto lab : unshown) {
      const auto& values = lab.Get<LabViewValuesModel>().viewModel;
      // An item that is already there is kept. Without values, or when CreateItem returns false,
      // the laboratory stays unshown and is tried again on the next run.
      if (!tab.HasItem(lab) && !(values && tab.CreateItem(values, lab))) continue;
      lab.Add<RenderedTag>();
      hasNewItems = true;
    }
    if (hasNewItems) tab.UpdateSortingItems();
    tab.MainUpdate();
    tab.UpdateButtonCounterText(manager ? manager->GetUpgradeAvailableCount() : 0);
  }

  Filter<ContainerLabReference, RenderedTag> shownTabs{Exclude<Destroy>()};
  Filter<ContainerLabReference, ReleaseViewTag> closedTabs{Exclude<RenderedTag>()};
  Filter<ContainerLabReference, RenderedTag, Destroy> goingTabs;
  Filter<LabContainer, Destroy, RenderedTag> going;
  Filter<LabContainer, LabViewValuesModel, LabOpenTag, RenderedTag> shown;
  Filter<LabContainer, LabViewValuesModel, LabOpenTag> unshown{Exclude<RenderedTag, Destroy>()};
  LazyInject<LabsUpgradeManager> manager;
};

}  // namespace

// Each key is the same text that the system's Name() returns.
void DeclareLabSystems() {
  auto& systems = The<SystemTable>();
  systems.Add<MainLabConditionsOpenSystem>("MainLabConditionsOpenSystem");
  systems.Add<LabCancelSystem>("LabCancelSystem");
  systems.Add<LabConditionsOpenSystem>("LabConditionsOpenSystem");
  systems.Add<LabConditionsLevelSystem>("LabConditionsLevelSystem");
  systems.Add<LabTriggerSystem>("LabTriggerSystem");
  systems.Add<LabActivateSystem>("LabActivateSystem");
  systems.Add<LabsExecutionSystem>("LabsExecutionSystem");
  systems.Add<LabEventSystem>("LabEventSystem");
  systems.Add<LabLearnLimitSystem>("LabLearnLimitSystem");
  systems.Add<LabUpdateCanvasSystem>("LabUpdateCanvasSystem");
}

}  // namespace Tovaru::Game::Systems
