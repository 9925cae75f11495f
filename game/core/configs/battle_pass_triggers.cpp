/*
 * Reads and writes battle pass triggers through one table of their three kinds, told apart by
 * "trigger_type", so that loading and saving share the same list.
 */
#include "game/core/configs/battle_pass_triggers.h"

#include "game/core/configs/kinds.h"

namespace engine {

using namespace Tovaru::Game;

constexpr Kinds<BPTrigger, LocationBPTrigger, CompleteOtherBPLocTrigger, CompleteOtherBPTrigger> kTriggers{
    "trigger_type"};

void Codec<BPTriggerPtr>::Read(const Json& json, BPTriggerPtr& value, Reading& reading) {
  value = kTriggers.Read(json, reading);
}

Json Codec<BPTriggerPtr>::Write(const BPTriggerPtr& value) { return kTriggers.Write(value); }

}  // namespace engine
