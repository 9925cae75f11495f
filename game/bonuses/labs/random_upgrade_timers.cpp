#include "game/bonuses/labs/random_upgrade_timers.h"

#include "framework/time/time_module.h"
#include "game/meta/upgrades/meta_state.h"

namespace Tovaru::Game {

RandomUpgradeTimers::RandomUpgradeTimers(MetaState& meta) : meta(meta) {
  const RandomFreePropertiesUpgradeInfo& free = meta.FreeUpgradesInfo();
  bag += free.OnAddFreeUpgrade().Subscribe([this](const UnitPropertyKey&, int32_t) { isGrantOwed = false; });
  bag += free.OnRemoveFreeUpgrade().Subscribe(
      [this](const UnitPropertyKey&, int32_t count) { FreeSlots(count); });
  bag += DI::Offer<RandomUpgradeTimers>(this);
}

void RandomUpgradeTimers::Run(int32_t count, int64_t seconds) {
  slots = count;
  interval = seconds;
  // A slot whose upgrade is gone, with a change of the tuning for one, would never be given back.
  FreeSlots(HasUntakenUpgrades() ? 0 : slotsInUse);
}

bool RandomUpgradeTimers::TakeDueTimer() {
  const int64_t now = The<Chronometer::TimeModule>().TotalTime();
  const auto due = std::find_if(timers.begin(), timers.end(), [now](int64_t end) { return end < now; });
  if (due == timers.end()) return false;
  timers.erase(due);
  isGrantOwed = true;
  return true;
}

void RandomUpgradeTimers::EndGrant() {
  if (std::exchange(isGrantOwed, false)) FreeSlots(1);
}

// Never the slot of a running timer. Each free one gets a new timer.
void RandomUpgradeTimers::FreeSlots(int32_t count) {
  slotsInUse = std::max(slotsInUse - count, int32_t(timers.size()));
  for (; slotsInUse < slots; ++slotsInUse)
    timers.push_back(The<Chronometer::TimeModule>().TotalTime() + interval);
}

bool RandomUpgradeTimers::HasUntakenUpgrades() const {
  const auto& properties = meta.PropertiesInfo()->Properties();
  return std::any_of(properties.begin(), properties.end(),
                     [this](const auto& each) { return meta.FreeUpgradesInfo().Contains(each.first); });
}

engine::Json RandomUpgradeTimers::Save() const {
  return engine::Json::Object(
      {{"tmr", engine::Write(InText<std::vector<int64_t>>{timers})}, {"cnt", slotsInUse}});
}

void RandomUpgradeTimers::Load(const engine::Json& node) {
  if (!node.Has("tmr")) return;  // of a new level, which must not undo what the others have read
  timers = engine::Read<InText<std::vector<int64_t>>>(node["tmr"]).value;
  slotsInUse = std::max(0, node["cnt"].AsInt());
}

}  // namespace Tovaru::Game
