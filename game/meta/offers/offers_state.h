#pragma once
#include "game/core/saved_state.h"

namespace Tovaru::Game {

// Which offers the player has been shown, and what their triggers remember. What a trigger has saved stays
// as it was until the offers are built.
class OffersState final : public StateOf<OffersState> {
 public:
  std::string Key() const override { return "offers_state"; }

  const std::vector<std::string>& OffersViewed() const { return viewed; }
  void SetOfferViewed(const std::string& offerId);
  void RemoveOfferFromViewed(const std::string& offerId) { std::erase(viewed, offerId); }

  // Reads the trigger's state, and saves it from now on. It goes on where an earlier one of its key stood.
  void InitTriggerSaveData(std::shared_ptr<BaseSubState> state);
  void ForgetUnbuiltTriggers();  // once the catalogue stands

  static void Fields(auto& self, auto& field) {
    field("viewed_offers", self.viewed);
    field("triggers", self.triggers);
  }

 protected:
  void BeforeWrite() override;

 private:
  struct Trigger {
    std::string id;
    engine::Json saved = engine::Json::Object();  // holds the state under its key once more
    std::shared_ptr<BaseSubState> state;          // none until the trigger is built

    static void Fields(auto& self, auto& field) {
      field("trigger_id", self.id);
      field("trigger_value", self.saved);
    }
  };
  void Store(Trigger& trigger);

  std::vector<std::string> viewed;
  ById<Trigger> triggers;
};

}  // namespace Tovaru::Game
