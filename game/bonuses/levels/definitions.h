#pragma once
#include "engine/data/content.h"
#include "game/battle/ecs/teardown.h"
#include "game/core/saved_fields.h"

namespace Tovaru::Game {

// A list of bonuses or laboratories: the names of their files below content/assets, or the data itself. One
// with a fault is left out whole, because without a misspelt price it would be free.
template <class TData>
struct Definitions {
  std::deque<TData> all;
};

// The models of all bonuses or all laboratories, each with its entity, in the order of their list.
template <class TInfo>
class Models {
 public:
  struct Entry {
    std::shared_ptr<TInfo> info;
    Entity entity;
  };

  // Those without levels are left out, and so are, with a line in the log, those that cannot be made.
  template <class TData, class TSaved>
  void Load(const Definitions<TData>& definitions, const TSaved& saved) {
    for (const TData& data : definitions.all) {
      try {
        if (Find(data.id)) throw std::invalid_argument("another one has its id");
        const auto* node = saved.Find(data.id);
        auto info = std::make_shared<TInfo>(data, node ? node->data : engine::Json());
        if (info->MaxLevelRewards() > 0) entries.push_back({std::move(info), {}});
      } catch (...) {
        engine::LogCaught("The bonus or laboratory " + data.id + " is left out");
      }
    }
  }
  template <class TSaved>
  void Save(TSaved& saved) const {
    for (const Entry& each : entries) saved[each.info->Id()].data = each.info->CreateSaveData();
  }

  void CreateEntities(World& world) {  // those that they had go
    for (Entry& each : entries) {
      if (each.entity.IsAlive()) each.entity.template Add<Components::Destroy>();
      each.entity = Components::CreateEntity(world, Components::EntityType::Const);
      TInfo::SetupEntity(each.info, each.entity);
    }
  }

  const Entry* Find(std::string_view id) const {
    auto at = std::find_if(begin(), end(), [&](const Entry& each) { return each.info->Id() == id; });
    return at == end() ? nullptr : &*at;
  }
  template <class TTag>
  bool AnyHas() const {
    return std::any_of(begin(), end(), [](const Entry& each) { return each.entity.template Has<TTag>(); });
  }
  auto begin() const { return entries.begin(); }
  auto end() const { return entries.end(); }

 private:
  std::vector<Entry> entries;
};

}  // namespace Tovaru::Game

template <class TData>
struct engine::Codec<Tovaru::Game::Definitions<TData>> {
  static std::string Expected() { return "list of file, or " + Expects<TData>(); }
  static void Read(const Json& json, Tovaru::Game::Definitions<TData>& list, Reading& reading) {
    list.all.clear();
    if (!json.IsList()) return reading.Fail(json, "expected a list");
    for (const Json& item : json.AsList()) {
      const size_t known = reading.faults.size();
      TData& data = list.all.emplace_back();
      try {
        ReadInto(item.IsText() ? The<Content>().ReadJson("assets/" + item.Text() + ".json") : item, data,
                 reading);
      } catch (const std::exception& error) {
        reading.Fail(item, error.what());
      }
      if (reading.faults.size() > known) list.all.pop_back();
    }
  }
  static Json Write(const Tovaru::Game::Definitions<TData>& list) {
    Json items = Json::List();
    for (const TData& data : list.all) items.Add(engine::Write(data));
    return items;
  }
};
