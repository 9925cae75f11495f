/*
 * Gives names to property ids, so that code can pass a typed constant in place of a bare string.
 * Each constant is spelled exactly as its text, and each of the three namespaces has a key type of
 * its own. Being inline, a constant is one object shared by the whole program, not a copy for
 * every file. A global elsewhere that is built from one of them at start-up needs this header
 * included above it, which puts the key first in the order of initialisation.
 */
#pragma once
#include "game/api/keys.h"

// The rest of the well-known ids. They stand apart because every file that includes a key pays for making it.
namespace Tovaru::Game {

namespace UnitPropertyKeys {
// The text is what is matched against the ids in the config, so a typo compiles and shows at run
// time: FindProperty gives null, and GetProperty logs an error as well. Saved levels are filed
// under the same text, so a renamed id no longer meets the level that was saved under the old one.
inline const UnitPropertyKey armor = "armor", armorAbsolute = "armorAbsolute", knightDamage = "knightDamage",
                             knightHealth = "knightHealth", countdown = "countdown",
                             criticalChance = "criticalChance", criticalMultiplier = "criticalMultiplier",
                             superCriticalChance = "superCriticalChance", objectRadius = "objectRadius",
                             projectileSpeed = "projectileSpeed", range = "range",
                             rewardSoftChance = "rewardSoftChance", towerArcherRange = "towerArcherRange",
                             towersCount = "towersCount", archerHealth = "archerHealth",
                             archerAttack = "archerAttack", fireballsCount = "fireballsCount",
                             fireballsSpeed = "fireballsSpeed", reboundChance = "reboundChance",
                             reboundCount = "reboundCount", reboundRange = "reboundRange",
                             pushingBackRadius = "pushingBackRadius",
                             pushingBackCooldown = "pushingBackCooldown", alchemyCooldown = "alchemyCooldown",
                             alchemyGold = "alchemyGold", knightSpawnChance = "knightSpawnChance",
                             archerSpawnChance = "archerSpawnChance", vampirism = "vampirism",
                             chanceAppearanceShield = "chanceAppearanceShield",
                             percentShieldDamageReduction = "percentShieldDamageReduction",
                             durationShield = "durationShield", damageReturn = "damageReturn",
                             envenomedShotChance = "envenomedShotChance",
                             envenomedShotTickDmg = "envenomedShotTickDmg",
                             pushingShotChance = "pushingShotChance",
                             pushingShotDistance = "pushingShotDistance",
                             shotSlowMoveChance = "shotSlowMoveChance",
                             shotSlowMoveDuration = "shotSlowMoveDuration",
                             boomDeadBodyChance = "boomDeadBodyChance",
                             boomDeadBodyRange = "boomDeadBodyRange",
                             boomDeadBodyDamage = "boomDeadBodyDamage";
}  // namespace UnitPropertyKeys

namespace LabPropertyKeys {
// The words may be the same as those of unit properties, but the type is LabPropertyKey, and it
// tells the two apart where the text cannot. Code that pulls in several of these namespaces at
// once has to qualify any name that two of them share.
inline const LabPropertyKey attackSpeed = "attackSpeed", regeneration = "regeneration", health = "health",
                            damage = "damage", freeMetaUpgradesRandom = "freeMetaUpgradesRandom";
}  // namespace LabPropertyKeys

namespace BonusPropertyKeys {
// The locations run from 0 to 26 without a gap. No key is built from a number here, so a further
// location needs a constant of its own. The gold_Madness ids are separate keys: gold_Madness_loc_4
// and location_4 have different texts and do not find each other.
inline const BonusPropertyKey location_0 = "location_0", location_1 = "location_1", location_2 = "location_2",
                              location_3 = "location_3", location_4 = "location_4", location_5 = "location_5",
                              location_6 = "location_6", location_7 = "location_7", location_8 = "location_8",
                              location_9 = "location_9", location_10 = "location_10",
                              location_11 = "location_11", location_12 = "location_12",
                              location_13 = "location_13", location_14 = "location_14",
                              location_15 = "location_15", location_16 = "location_16",
                              location_17 = "location_17", location_18 = "location_18",
                              location_19 = "location_19", location_20 = "location_20",
                              location_21 = "location_21", location_22 = "location_22",
                              location_23 = "location_23", location_24 = "location_24",
                              location_25 = "location_25", location_26 = "location_26",
                              gold_Madness_loc_4 = "gold_Madness_loc_4", rewardGoldBonus = "rewardGoldBonus",
                              gold_Madness_loc_15 = "gold_Madness_loc_15",
                              gold_Madness_loc_25 = "gold_Madness_loc_25";
}  // namespace BonusPropertyKeys

}  // namespace Tovaru::Game
