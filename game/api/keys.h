#pragma once
#include "engine/data/fields.h"

namespace Tovaru::Game {

// Names one thing of the content. Each kind of key is a type of its own, so that they are never mixed up.
template <class Kind>
struct Key {
  std::string id;

  bool IsEmpty() const { return id.empty(); }
  friend auto operator<=>(const Key&, const Key&) = default;
};

using UnitPropertyKey = Key<struct UnitPropertyKind>;
using DamageInfoKey = Key<struct DamageInfoKind>;  // how a damage number looks
using VfxKey = Key<struct VfxKind>;
using SfxKey = Key<struct SfxKind>;
using LocalizeKey = Key<struct LocalizeKind>;

namespace UnitPropertyKeys {
inline const UnitPropertyKey health{"health"};
inline const UnitPropertyKey damage{"damage"};
inline const UnitPropertyKey moveSpeed{"moveSpeed"};
inline const UnitPropertyKey attackSpeed{"attackSpeed"};
}  // namespace UnitPropertyKeys

namespace DamageInfoKeys {
inline const DamageInfoKey crit{"crit"};
inline const DamageInfoKey heal{"heal"};
inline const DamageInfoKey damage{"damage"};
}  // namespace DamageInfoKeys

namespace VfxKeys {
inline const VfxKey iceBlock{"iceBlock"};
inline const VfxKey iceExplosion{"iceExplosion"};
}  // namespace VfxKeys

}  // namespace Tovaru::Game

template <class Kind>
struct engine::Codec<Tovaru::Game::Key<Kind>> {
  static void Read(const Json& json, Tovaru::Game::Key<Kind>& key, Reading& reading) {
    Codec<std::string>::Read(json, key.id, reading);
  }
  static Json Write(const Tovaru::Game::Key<Kind>& key) { return Json(key.id); }
};
