#include "engine/ecs/store.h"

#include "engine/ecs/entity.h"

namespace engine::ecs::detail {

namespace {
size_t typeCount = 0;
}

size_t NextTypeNumber() { return typeCount++; }
size_t TypeCount() { return typeCount; }

void LogFailedReset() { LogCaught("The Reset of a component failed"); }

// Filters

FilterState::FilterState(Store& store, const TypeSet& include, const TypeSet& exclude)
    : store(store), include(include), exclude(exclude) {
  for (size_t word = 0; word < include.words.size(); ++word) {
    uint64_t asked = include.words[word] | exclude.words[word];
    if (asked) conditions.push_back({word, asked, include.words[word]});
  }
  while (!include.Has(firstIncluded)) ++firstIncluded;
}

bool FilterState::Fits(const TypeSet& types) const {
  for (const Condition& condition : conditions) {
    if ((types.words[condition.word] ^ condition.wanted) & condition.asked) return false;
  }
  return true;
}

bool FilterState::FitsBut(uint32_t type, const TypeSet& types) const {
  for (const Condition& condition : conditions) {
    uint64_t wrong = (types.words[condition.word] ^ condition.wanted) & condition.asked;
    if (condition.word == type / 64) wrong &= ~(uint64_t(1) << (type % 64));
    if (wrong) return false;
  }
  return true;
}

void FilterState::Update(uint32_t id) {
  if (id >= places.size()) places.resize(std::max<size_t>(id + 1, places.size() * 2));
  Place& place = places[id];
  bool fits = Fits(store.types[id]);
  bool member = place.change ? changes[place.change - 1].joins : place.member != 0;
  if (fits == member) return;
  Key key{id, store.generations[id]};
  if (locks > 0) {
    changes.push_back({key, fits});
    place.change = uint32_t(changes.size());
  } else if (fits) {
    Join(key);
  } else {
    Leave(id);
  }
}

void FilterState::Join(Key key) {
  members.push_back(key);
  places[key.id].member = uint32_t(members.size());
  ++count;
  Tell(added, key);
}

void FilterState::Leave(uint32_t id) {
  uint32_t member = std::exchange(places[id].member, 0);
  Key key = std::exchange(members[member - 1], {});
  --count;
  if (locks == 0) CloseGaps();
  Tell(removed, key);
}

// What listeners change in this filter waits until all of them have heard the news.
void FilterState::Tell(const EventSource<Entity>& event, Key key) {
  if (!event.HasListeners()) return;
  Lock();
  event.Raise(Entity(store, key));
  Unlock();
}

void FilterState::Settle() {
  for (size_t i = 0; i < changes.size(); ++i) {  // listeners may add more
    Change change = changes[i];
    Place& place = places[change.key.id];
    bool last = place.change == i + 1;
    if (last) place.change = 0;
    if (!change.joins) {
      if (place.member) Leave(change.key.id);
    } else if (last) {  // else it has left again since
      Join(change.key);
    }
  }
  changes.clear();
  CloseGaps();
}

void FilterState::CloseGaps() {
  if (members.size() - count <= count + 16 && count > 0) return;
  size_t next = 0;
  for (Key key : members) {
    if (key.generation == 0) continue;
    members[next++] = key;
    places[key.id].member = uint32_t(next);
  }
  members.resize(next);
}

void FilterState::End() {
  members.clear();
  changes.clear();
  places.clear();
  count = 0;
  added.Clear();
  removed.Clear();
}

// Entities

Store::Store(World& world) : world(&world), pools(TypeCount()) {}

Key Store::Create() {
  ++alive;
  if (freeIds.empty()) {
    generations.push_back(1);
    types.emplace_back();
    return {uint32_t(generations.size() - 1), 1};
  }
  uint32_t id = freeIds.back();
  freeIds.pop_back();
  return {id, generations[id]};
}

void Store::CheckAlive(Key key) const {
  if (!IsAlive(key)) {
    throw std::logic_error("A component was added to entity " + std::to_string(key.id) + ":" +
                           std::to_string(key.generation) + ", which is gone: ask IsAlive first");
  }
}

void Store::Destroy(Key key) {
  const TypeSet had = std::exchange(types[key.id], {});
  if (++generations[key.id] == 0) ++generations[key.id];
  --alive;
  ++changing;
  DropAll(had, key.id);
  had.ForEach([&](uint32_t type) {
    const PoolBase& pool = *poolsByType[type];
    for (size_t i = 0; i < pool.filters.size(); ++i) {
      FilterState* filter = pool.filters[i];
      if (filter->firstIncluded == type && filter->Fits(had)) filter->Update(key.id);
    }
  });
  retiredIds.push_back(key.id);
  ChangeEnded();
}

void Store::DropAll(const TypeSet& had, uint32_t id) {
  had.ForEach([&](uint32_t type) { poolsByType[type]->Drop(id); });
}

// Listeners may change the entity further, or end it: each filter looks at how things stand when its turn
// comes.
void Store::Changed(const PoolBase& pool, uint32_t id) {
  const TypeSet now = types[id];
  ++changing;
  for (size_t i = 0; i < pool.filters.size(); ++i) {
    if (pool.filters[i]->FitsBut(pool.type, now)) pool.filters[i]->Update(id);
  }
  ChangeEnded();
}

void Store::ChangeEnded() {
  if (--changing > 0 || retiredIds.empty()) return;
  freeIds.insert(freeIds.end(), retiredIds.begin(), retiredIds.end());
  retiredIds.clear();
}

void Store::AddPool(size_t number, std::unique_ptr<PoolBase> pool) {
  if (poolsByType.size() == kMaxTypes) {
    throw std::logic_error("A world holds at most " + std::to_string(kMaxTypes) +
                           " types of components: raise kMaxTypes");
  }
  pool->type = uint32_t(poolsByType.size());
  pools[number] = pool.get();
  poolsByType.push_back(std::move(pool));
}

std::shared_ptr<FilterState> Store::NeedFilter(const TypeSet& include, const TypeSet& exclude) {
  for (const auto& filter : filters) {
    if (filter->include == include && filter->exclude == exclude) return filter;
  }
  auto filter = std::make_shared<FilterState>(*this, include, exclude);
  filters.push_back(filter);
  auto listIn = [&](uint32_t type) { poolsByType[type]->filters.push_back(filter.get()); };
  include.ForEach(listIn);
  exclude.ForEach(listIn);
  for (uint32_t id = 0; id < types.size(); ++id) {
    if (filter->Fits(types[id])) filter->Update(id);
  }
  return filter;
}

void Store::End() {
  world = nullptr;
  generations.clear();  // from here on nobody is alive
  for (uint32_t id = 0; id < types.size(); ++id) DropAll(std::exchange(types[id], {}), id);
  types.clear();
  freeIds.clear();
  alive = 0;
  for (const auto& filter : filters) filter->End();
  filters.clear();
  pools.assign(pools.size(), nullptr);
  poolsByType.clear();
}

}  // namespace engine::ecs::detail
