#pragma once
#include "game/core/configs/rewards.h"
#include "game/core/saved_state.h"

namespace Tovaru::Game {

// What the player has got and not looked at yet.
class NewBoardState final : public StateOf<NewBoardState> {
 public:
  std::string Key() const override { return "new_board"; }
  std::vector<std::string>* Markers(RewardType type);  // none for a type that has no markers

  static void Fields(auto& self, auto& field) {
    field("CheckIsNewHero", self.heroes);
    field("CheckIsNewTmpHero", self.temporaryHeroes);
  }

 private:
  struct HeroMarkers {
    InText<std::vector<std::string>> keys;

    static void Fields(auto& self, auto& field) { field("hero", self.keys); }
  };
  HeroMarkers heroes, temporaryHeroes;
};

// The plates that say "new". Heroes have them, and apart from those the heroes that are lent.
class NewBoardManager {
 public:
  explicit NewBoardManager(NewBoardState& state) : state(state) {}

  bool IsNew(RewardType type, const std::string& key) const;
  bool Add(RewardType type, const std::string& key);     // false when it has one already
  bool Delete(RewardType type, const std::string& key);  // true also when it had none
  const engine::Event<RewardType>& OnAdd() const { return added; }
  const engine::Event<RewardType>& OnDelete() const { return deleted; }

 private:
  NewBoardState& state;
  engine::EventSource<RewardType> added, deleted;
};

}  // namespace Tovaru::Game
