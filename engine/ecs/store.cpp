/*
 * Carries a change to an entity through its type set, the filters and the component pools. Filters
 * follow first, then components are dropped, and the queued news is told last. A filter that is
 * locked, by a walk or by news not yet told, collects changes and settles them when the last lock
 * goes. Ids are reused under a new generation, which is how an old key is known to be dead.
 */
#include "engine/ecs/store.h"

#include "engine/core/log.h"
#include "engine/ecs/system.h"

namespace engine::ecs::detail {

namespace {
size_t typeCount = 0;
}

size_t NextTypeNumber() { return typeCount++; }
size_t TypeCount() { return typeCount; }

void LogFailedReset() { LogCaught("The Reset of a component failed"); }

void LogGone(const Store* store, Key key) {
  std::string text = store && store->running ? store->running->Label() + ": a" : "A";
  text += " component was added to ";
  text +=
      store ? "entity " + std::to_string(key.id) + ":" + std::to_string(key.generation) : "the null entity";
  LogError(text + ", which is not alive. Ask IsAlive first");
}

// Filters

FilterState::FilterState(Store& store, const Pools& included, const Pools& excluded) : store(store) {
  // Tags get no column, and the rest keep the order of the filter's type arguments, because
  // ColumnOf counts the same way: in Filter<B, A> with a tag B, A is column 0.
  for (PoolBase* pool : included) {
    include.Set(pool->type);
    asked.Set(pool->type);
    if (!pool->isTag) columns.push_back(pool);
  }
  for (PoolBase* pool : excluded) asked.Set(pool->type);
}

void FilterState::Update(Key key, bool joins) {
  if (key.id >= places.size()) places.resize(std::max<size_t>(key.id + 1, places.size() * 2));
  if (locks > 0) {
    Place& place = places[key.id];
    changes.push_back({key, joins});
    place.change = uint32_t(changes.size());
    // A walk may still reach this member, and its component may be dropped right after this, so
    // the row must stop pointing at it now.
    if (!joins && place.member) BlankRow(place.member);
    return;
  }
  if (joins) {
    Join(key);
  } else {
    Leave(key.id);
    CloseGaps();
  }
  if ((joins ? added : removed).HasListeners()) {
    Lock();  // what changes meanwhile is told after this
    store.TellLater(*this, key, joins);
  }
}

void FilterState::Join(Key key) {
  // Reached only when no walk is under way, since a walk holds raw pointers into members and rows,
  // which may move here.
  members.push_back(key);
  for (PoolBase* column : columns) rows.push_back(column->Find(key.id));
  places[key.id].member = uint32_t(members.size());
  ++count;
}

Key FilterState::Leave(uint32_t id) {
  uint32_t member = std::exchange(places[id].member, 0);
  BlankRow(member);
  --count;
  return std::exchange(members[member - 1], {});
}

void FilterState::BlankRow(uint32_t member) {
  std::fill_n(rows.begin() + ptrdiff_t((member - 1) * columns.size()), columns.size(), nullptr);
}

void FilterState::Tell(Key key, bool joined) const { (joined ? added : removed).Raise(Entity(store, key)); }

void FilterState::Settle() {
  // If a member leaves and joins again, both are told. If a stranger joins and leaves, the join is
  // skipped as not the last change and the leave finds no member, so nothing is told. Each entry
  // is copied because telling may grow the vector.
  for (size_t i = 0; i < changes.size(); ++i) {  // listeners may add more
    Change change = changes[i];
    Place& place = places[change.key.id];
    bool last = place.change == i + 1;
    if (last) place.change = 0;
    if (!change.joins && place.member) {
      Tell(Leave(change.key.id), false);
    } else if (change.joins && last) {  // else it has left again since
      Join(change.key);
      Tell(change.key, true);
    }
  }
  changes.clear();
  CloseGaps();
}

void FilterState::CloseGaps() {
  // With 4 members left, 20 gaps stay and the 21st has them all closed, which spreads the cost of
  // moving over many removals.
  if (count > 0 && members.size() - count <= count + 16) return;
  size_t next = 0;
  for (size_t i = 0; i < members.size(); ++i) {
    if (members[i].generation == 0) continue;
    members[next] = members[i];
    std::copy_n(rows.begin() + ptrdiff_t(i * columns.size()), columns.size(),
                rows.begin() + ptrdiff_t(next * columns.size()));
    ++next;
    places[members[next - 1].id].member = uint32_t(next);
  }
  members.resize(next);
  rows.resize(next * columns.size());
}

void FilterState::End() {
  members.clear();
  rows.clear();
  changes.clear();
  count = 0;
  added.Clear();
  removed.Clear();
}

// Entities

Store::Store(World& world) : world(&world), pools(TypeCount()) {}

Key Store::Create() {
  if (!world) return {};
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

void Store::Destroy(Key key) {
  const size_t from = news.size();
  const TypeSet had = std::exchange(types[key.id], {});
  // Raised before hooks and listeners run, so that the entity is already dead to them. A wrap from
  // 4294967295 to 0 goes on to 1, as 0 is nobody's.
  if (++generations[key.id] == 0) ++generations[key.id];
  --alive;
  had.ForEach([&](uint32_t type) {
    for (FilterState* filter : poolsByType[type]->filters) {
      // A filter is listed with each type it asks about; letting only its first included type act
      // updates it once.
      if (filter->include.First() == type && filter->Fits(had)) filter->Update(key, false);
    }
  });
  DropAll(had, key.id);
  // Not before the hooks have run, or an entity made in one could take the id while its components
  // are still being dropped. Listeners may take it at once.
  freeIds.push_back(key.id);
  TellNews(from);
}

void Store::DropAll(const TypeSet& had, uint32_t id) {
  had.ForEach([&](uint32_t type) { poolsByType[type]->Drop(id); });
}

void Store::Added(const PoolBase& pool, Key key) {
  const size_t from = news.size();
  types[key.id].Set(pool.type);
  UpdateFilters(pool, key, true);
  TellNews(from);
}

void Store::Remove(PoolBase& pool, Key key) {
  const size_t from = news.size();
  types[key.id].Clear(pool.type);
  UpdateFilters(pool, key, false);
  pool.Drop(key.id);
  TellNews(from);
}

void Store::UpdateFilters(const PoolBase& pool, Key key, bool added) {
  const TypeSet& now = types[key.id];
  TypeSet before = now;
  added ? before.Clear(pool.type) : before.Set(pool.type);
  for (FilterState* filter : pool.filters) {
    // Adding an included type or removing an excluded one can begin a match, judged by the set as
    // it is now; the other two cases can end one, judged by the set before.
    bool joins = filter->include.Has(pool.type) == added;
    if (filter->Fits(joins ? now : before)) filter->Update(key, joins);
  }
}

void Store::TellNews(size_t from) {
  if (news.size() == from) return;
  // Listeners may queue news of their own, and nested calls shrink the queue back to where they
  // began, so the end is fixed first and each item copied.
  for (size_t i = from, end = news.size(); i < end; ++i) {
    News item = news[i];
    item.filter->Tell(item.key, item.joined);
    item.filter->Unlock();
  }
  news.resize(from);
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

std::shared_ptr<FilterState> Store::NeedFilter(const FilterState::Pools& include,
                                               const FilterState::Pools& exclude) {
  auto made = std::make_shared<FilterState>(*this, include, exclude);
  for (const auto& filter : filters) {
    // Columns are compared too: with data in both types, Filter<A, B> and Filter<B, A> ask for the
    // same sets but lay out their rows differently.
    if (filter->include == made->include && filter->asked == made->asked &&
        filter->columns == made->columns) {
      return filter;
    }
  }
  filters.push_back(made);
  for (PoolBase* pool : include) pool->filters.push_back(made.get());
  for (PoolBase* pool : exclude) pool->filters.push_back(made.get());
  for (uint32_t id = 0; id < types.size(); ++id) {
    if (made->Fits(types[id])) made->Update({id, generations[id]}, true);
  }
  return made;
}

void Store::End() {
  world = nullptr;
  std::exchange(generations, {});  // from here on nobody is alive
  for (const auto& filter : filters) filter->End();
  for (uint32_t id = 0; id < types.size(); ++id) DropAll(std::exchange(types[id], {}), id);
  std::exchange(types, {});
  std::exchange(freeIds, {});
  alive = 0;
  filters.clear();
  // Keeps its size, so that FindPool can still answer null after the end.
  pools.assign(pools.size(), nullptr);
  poolsByType.clear();
}

}  // namespace engine::ecs::detail
