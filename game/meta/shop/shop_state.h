#pragma once
#include "game/meta/shop/battle_passes.h"

namespace Tovaru::Game {

// What the shop remembers. Its parts are read when the shop opens; until then, and for parts that nobody
// reads, what was saved stays as it was.
class ShopState final : public BaseState {
 public:
  explicit ShopState(const IBattlePasses* passes) : battlePasses(passes) {}
  std::string Key() const override { return "str_stt_im"; }
  void ReadParts() { ReadSubState(saved, battlePasses); }
  const BattlePassInfo& BattlePasses() const { return battlePasses; }

 protected:
  void ReadSaveData(const engine::Json& data) override {
    saved = data;
    KeepSubState(saved, battlePasses);
  }
  void CreateSaveData(engine::Json& object) override {
    object = saved;
    SaveSubState(object, battlePasses);
  }

 private:
  engine::Json saved;
  BattlePassInfo battlePasses;
};

}  // namespace Tovaru::Game
