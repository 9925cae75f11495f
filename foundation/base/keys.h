#pragma once
#include "engine/data/fields.h"

namespace Tovaru {

// A typed name of something that is made as data: a route, a unit's property, a sound.
//
// Game logic asks Equals: an empty key names nothing, so it equals no other, not even another empty one,
// while keys of different kinds with the same text do. Containers and == compare the text and the kind.
class BaseKey {
 public:
  BaseKey() = default;
  BaseKey(std::string text) : key(std::move(text)) {}
  BaseKey(const char* text) : key(text) {}

  const std::string& Text() const { return key; }
  bool IsEmpty() const { return key.empty(); }
  bool Equals(const BaseKey& other) const { return !key.empty() && key == other.key; }
  bool Contains(std::string_view text) const { return key.find(text) != std::string::npos; }

 protected:
  std::string key;
};

template <class Kind>
class Key : public BaseKey {
 public:
  using BaseKey::BaseKey;
  operator const std::string&() const { return key; }

  friend bool operator==(const Key& a, const Key& b) { return a.key == b.key; }
  friend auto operator<=>(const Key& a, const Key& b) { return a.key <=> b.key; }
};

using LocalizeKey = Key<struct LocalizeKeyKind>;
using RoutKey = Key<struct RoutKeyKind>;
using SceneKey = Key<struct SceneKeyKind>;
using LoadingScreenKey = Key<struct LoadingScreenKeyKind>;

}  // namespace Tovaru

template <class Kind>
struct std::hash<Tovaru::Key<Kind>> {
  size_t operator()(const Tovaru::Key<Kind>& key) const { return std::hash<std::string>()(key.Text()); }
};

namespace engine {

// Written as {"key": "TEXT"}; content files may also give the text alone.
template <class Kind>
struct Codec<Tovaru::Key<Kind>> {
  static std::string Expected() { return "key"; }
  static void Read(const Json& json, Tovaru::Key<Kind>& value, Reading&) {
    value = Tovaru::Key<Kind>(json.IsObject() ? json["key"].AsText() : json.AsText());
  }
  static Json Write(const Tovaru::Key<Kind>& value) { return Json::Object({{"key", value.Text()}}); }
};

}  // namespace engine
