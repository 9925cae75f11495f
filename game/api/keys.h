/*
 * Makes a separate type for each family of keys from one Key template, told apart by tag structs
 * that need no definition, and then names the keys that code refers to directly.
 */
#pragma once
#include "foundation/base/keys.h"

namespace Tovaru {

using UnitPropertyKey = Key<struct UnitPropertyKeyKind>;
using UnitPropertyCategoryKey = Key<struct UnitPropertyCategoryKeyKind>;
using LabPropertyKey = Key<struct LabPropertyKeyKind>;
using BonusPropertyKey = Key<struct BonusPropertyKeyKind>;
using EventKey = Key<struct EventKeyKind>;
using EventArgsKey = Key<struct EventArgsKeyKind>;
using DamageInfoKey = Key<struct DamageInfoKeyKind>;
using MusicKey = Key<struct MusicKeyKind>;
using SfxKey = Key<struct SfxKeyKind>;
using VfxKey = Key<struct VfxKeyKind>;

}  // namespace Tovaru

// Keys that the game's code names itself.
namespace Tovaru::Game {

namespace UnitPropertyKeys {
// Being inline, each of these is one object for the whole program; a plain const would give every
// source file its own copy.
inline const UnitPropertyKey health = "health", damage = "damage", moveSpeed = "moveSpeed",
                             attackSpeed = "attackSpeed", regeneration = "regeneration",
                             rewardUnitBattle = "rewardUnitBattle", rewardWaveBattle = "rewardWaveBattle",
                             rewardUnitSoft = "rewardUnitSoft", rewardWaveSoft = "rewardWaveSoft",
                             luckCooldown = "luckCooldown", luckChance = "luckChance";
}  // namespace UnitPropertyKeys

namespace UnitPropertyCategoryKeys {
inline const UnitPropertyCategoryKey attack = "attack", defence = "defence", economy = "economy";
}  // namespace UnitPropertyCategoryKeys

namespace DamageInfoKeys {
// The damage key below has the same text as UnitPropertyKeys::damage but another type, so the two
// are not interchangeable names for one key.
inline const DamageInfoKey crit = "crit";
inline const DamageInfoKey heal = "heal";
inline const DamageInfoKey damage = "damage";
}  // namespace DamageInfoKeys

namespace VfxKeys {
// This form of initialisation needs Key to convert implicitly from a string literal; an explicit
// constructor would stop these definitions from compiling.
inline const VfxKey iceBlock = "iceBlock";
inline const VfxKey iceExplosion = "iceExplosion";
}  // namespace VfxKeys

namespace LocalizeKeys {
// Too little to spend on a clan.
inline const LocalizeKey notificationDonationExpired = "CLANS_NOTIF_ERROR_DONATION";
}  // namespace LocalizeKeys

}  // namespace Tovaru::Game
