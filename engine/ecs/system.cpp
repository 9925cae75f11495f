/*
 * Runs a tree of systems through Init, Run and End in the order of adding, and keeps one system's
 * exception from stopping the rest. A group is also a member of its parent, so these calls go down
 * the tree through the same virtual methods. Fields and services are filled in for the whole tree
 * before the first Init, and Keep refuses new members while a world is set.
 */
#include "engine/ecs/system.h"

#include "engine/core/log.h"

namespace engine::ecs {

std::string System::Label() const { return Name().empty() ? place : std::string(Name()); }

template <class... Args>
bool System::Try(void (System::*step)(Args...), Args... args) {
  // Steps nest, as the Run of a group is itself a step, so the outer one is put back below, also
  // after a failure.
  const System* outer = std::exchange(store->running, this);
  bool done = false;
  try {
    (this->*step)(args...);
    done = true;
  } catch (...) {
    LogCaught(Label() + " failed");
  }
  store->running = outer;
  return done;
}

void System::ListenTo(const AnyFilter& filter) {
  listening += filter.OnAdded().Subscribe([this](Entity entity) { Try(&System::OnEntityAdded, entity); });
  listening += filter.OnRemoved().Subscribe([this](Entity entity) { Try(&System::OnEntityRemoved, entity); });
}

SystemGroup& SystemGroup::AddGroup(std::string groupName) {
  if (!groupName.empty() && Find(groupName))
    throw std::logic_error("There are two system groups called " + groupName);
  return *groups.emplace_back(&Add<SystemGroup>(std::move(groupName)));
}

void SystemGroup::Keep(std::unique_ptr<System> system, detail::Fields fields) {
  if (world) throw std::logic_error("Systems are added before Init");
  system->fields = std::move(fields);
  // A nameless group added second to the root becomes "System 2 of the root group", and its own
  // first member "System 1 of System 2 of the root group".
  system->place = "System " + std::to_string(members.size() + 1) + " of " + Label();
  members.push_back(std::move(system));
}

void SystemGroup::Init(World& world) {
  FillIn(world, {});
  Init();
}

void SystemGroup::FillIn(World& itsWorld, const detail::Services& outer) {
  world = &itsWorld;
  // insert leaves keys that are there already, so a group's own service wins over one from
  // outside.
  services.insert(outer.begin(), outer.end());
  for (const auto& member : members) {
    member->world = world;
    member->store = world->store.get();
    member->fields.FillIn(*world, services);
  }
  for (SystemGroup* group : groups) group->FillIn(*world, services);
}

void SystemGroup::Init() {
  for (const auto& member : members) member->usable = member->Try(&System::Init);
}

void SystemGroup::Run() {
  if (!active) return;
  for (const auto& member : members) {
    if (member->usable) member->Try(&System::Run);
  }
}

void SystemGroup::End() {
  if (!std::exchange(world, nullptr)) return;
  for (const auto& member : members) {
    // Cleared first, so that changes made in End do not call this system's listeners.
    member->listening.Clear();
    member->Try(&System::End);
  }
}

SystemGroup* SystemGroup::Find(std::string_view wanted) const {
  for (SystemGroup* group : groups) {
    if (group->name == wanted) return group;
    if (SystemGroup* below = group->Find(wanted)) return below;
  }
  return nullptr;
}

SystemGroup& SystemGroup::Need(std::string_view wanted) const {
  // Nameless groups are searched through but cannot be asked for.
  SystemGroup* group = wanted.empty() ? nullptr : Find(wanted);
  if (!group) throw std::invalid_argument("There is no system group called \"" + std::string(wanted) + "\"");
  return *group;
}

void SystemGroup::SetActive(std::string_view groupName, bool on) { Need(groupName).active = on; }
bool SystemGroup::IsActive(std::string_view groupName) const { return Need(groupName).active; }

}  // namespace engine::ecs
