/*
 * Describes the conditions that start a battle pass as records behind one base, shared through
 * pointers to const. Each kind lists its JSON names in a Fields template that takes any object and
 * any visitor. The Codec at the end lets a pointer to the base be read and written like a plain
 * value.
 */
#pragma once
#include "game/core/configs/common.h"

namespace Tovaru::Game {

enum class BattlePassTriggerType : int32_t {
  Location = 0,
  CheckActiveOtherAndLocation = 1,
  CheckActiveOther = 2
};

// What has to happen before a battle pass starts. Files tell the kinds apart by "trigger_type"; without it,
// it is the LocationBPTrigger.
struct BPTrigger {
  virtual ~BPTrigger() = default;
  virtual BattlePassTriggerType Type() const = 0;
  int32_t battlePassId = 0;  // the pass that starts
};
using BPTriggerPtr = std::shared_ptr<const BPTrigger>;

struct LocationBPTrigger final : BPTrigger {
  BattlePassTriggerType Type() const override { return BattlePassTriggerType::Location; }
  int32_t triggerLocationIndex = 0;  // to be passed

  // The pass's id belongs to the base, yet each kind lists it itself; a new kind has to do so too.
  static void Fields(auto& self, auto& field) {
    field("battle_pass_id", self.battlePassId);
    field("trigger_location_index", self.triggerLocationIndex);
  }
};

struct CompleteOtherBPLocTrigger final : BPTrigger {
  BattlePassTriggerType Type() const override { return BattlePassTriggerType::CheckActiveOtherAndLocation; }
  int32_t otherBpId = 0;  // to be over
  int32_t triggerLocationIndex = 0;

  static void Fields(auto& self, auto& field) {
    field("battle_pass_id", self.battlePassId);
    field("other_id_battle_pass", self.otherBpId);
    field("trigger_location_index", self.triggerLocationIndex);
  }
};

struct CompleteOtherBPTrigger final : BPTrigger {
  BattlePassTriggerType Type() const override { return BattlePassTriggerType::CheckActiveOther; }
  int32_t otherBpId = 0;

  static void Fields(auto& self, auto& field) {
    field("battle_pass_id", self.battlePassId);
    field("other_id_battle_pass", self.otherBpId);
  }
};

}  // namespace Tovaru::Game

namespace engine {

template <>
struct Codec<Tovaru::Game::BPTriggerPtr> {
  // Names the fields of all kinds together; CheckActiveOther, for example, has no
  // trigger_location_index.
  static std::string Expected() {
    return "{ trigger_type, battle_pass_id, trigger_location_index, other_id_battle_pass }";
  }
  static void Read(const Json& json, Tovaru::Game::BPTriggerPtr& value, Reading& reading);
  static Json Write(const Tovaru::Game::BPTriggerPtr& value);
};

}  // namespace engine
