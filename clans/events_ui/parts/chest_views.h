#pragma once
#include "clans/events/versus/versus_event.h"
#include "engine/ui/scroll_view.h"

namespace Tovaru::Clans {

// The look of the chest of one place. A game may derive its own.
class VersusEventChestViewController : public engine::Component {
 public:
  virtual void Initialize(const VersusChest& shown) { chest = shown; }

 protected:
  VersusChest chest;
};

// Fills `root` with it, in the place of what was there. A place without a chest or a look leaves it empty.
void ShowChestView(engine::Object& root, const VersusEventViewConfig& views, const VersusChest* chest);

// The look of one reward, which the game derives.
class VersusEventBaseAwardObject : public engine::Component {
 public:
  virtual void SetData(const IVersusEventRewardConfig& reward) = 0;
};

// The rewards of a chest in a row. One of a type without a look is left out.
class VersusEventAwardsSpawnController final : public engine::Component {
 public:
  void Initialize(const VersusEventViewConfig& views, const VersusChest& chest);

  static void Fields(auto& self, auto& field) {
    field("scrollRect", self.scrollRect);
    field("awardsRoot", self.awardsRoot);
  }

 private:
  engine::Routine FixStartPosition();

  engine::Ref<engine::ui::ScrollView> scrollRect;
  engine::Ref<engine::Object> awardsRoot;
};

}  // namespace Tovaru::Clans
