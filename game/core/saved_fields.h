#pragma once
#include <deque>

#include "foundation/base/text_fields.h"

// Kinds of field for saved states. The game may run on older or incomplete tuning files, so a state holds all
// that was saved, and asks the configuration only when it is used. What has no place today is written back as
// it was, and counts again once the configuration is back.
namespace Tovaru::Game {

// A list of records, each with a member `id`. Those of unknown ids simply are never asked for.
// References to entries last until one is removed or the state is read again.
template <class Entry>
class ById {
 public:
  using Id = decltype(Entry::id);

  const Entry* Find(const Id& id) const {
    auto at = std::find_if(all.begin(), all.end(), [&](const Entry& entry) { return entry.id == id; });
    return at == all.end() ? nullptr : &*at;
  }
  Entry* Find(const Id& id) { return const_cast<Entry*>(std::as_const(*this).Find(id)); }
  Entry& operator[](const Id& id) {  // a fresh one when nothing was saved
    if (Entry* found = Find(id)) return *found;
    all.emplace_back().id = id;
    return all.back();
  }
  void Remove(const Id& id) {
    std::erase_if(all, [&](const Entry& entry) { return entry.id == id; });
  }

  std::deque<Entry> all;  // those of unknown ids too
};

// A list whose entries belong to the configured ones by their place. A longer one keeps its tail.
template <class Entry>
class ByPlace {
 public:
  void Fit(size_t configured) {  // after reading; places that the save does not know yet start afresh
    count = configured;
    if (all.size() < count) all.resize(count);
  }
  std::span<Entry> Placed() { return std::span(all).first(count); }
  std::span<const Entry> Placed() const { return std::span(all).first(count); }

 private:
  friend struct engine::Codec<ByPlace>;
  std::vector<Entry> all;
  size_t count = 0;
};

// A level above today's table plays as the top one, and stays in the save as it was.
struct SavedLevel {
  int32_t saved = 0;
  int32_t UpTo(int32_t top) const { return std::max(0, std::min(saved, top)); }
};

}  // namespace Tovaru::Game

namespace engine {

template <class Entry>
struct Codec<Tovaru::Game::ById<Entry>> {
  static void Read(const Json& json, Tovaru::Game::ById<Entry>& list, Reading& reading) {
    list.all.clear();
    for (const Json& item : json.AsList()) ReadInto(item, list.all.emplace_back(), reading);
  }
  static Json Write(const Tovaru::Game::ById<Entry>& list) {
    Json items = Json::List();
    for (const Entry& entry : list.all) items.Add(engine::Write(entry));
    return items;
  }
};

template <class Entry>
struct Codec<Tovaru::Game::ByPlace<Entry>> {
  static void Read(const Json& json, Tovaru::Game::ByPlace<Entry>& list, Reading& reading) {
    ReadInto(json, list.all, reading);
    list.Fit(list.count);
  }
  static Json Write(const Tovaru::Game::ByPlace<Entry>& list) { return engine::Write(list.all); }
};

template <>
struct Codec<Tovaru::Game::SavedLevel> {
  static void Read(const Json& json, Tovaru::Game::SavedLevel& level, Reading&) {
    level.saved = std::max(0, json.AsInt());
  }
  static Json Write(const Tovaru::Game::SavedLevel& level) { return level.saved; }
};

}  // namespace engine
