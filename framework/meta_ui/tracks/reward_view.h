#pragma once
#include "framework/meta_ui/drops/drop_items.h"

// What the battle pass and the daily login have in common: a list of cards with the game's rewards on them.
namespace Tovaru::GameCore::Features::Tracks {

// What a card asks of the view that the game has made for its reward.
class IRewardView {
 public:
  virtual ~IRewardView() = default;
  virtual std::unique_ptr<Drops::DropItemData> GetDropItemData() const = 0;  // none: nothing flies
  virtual void UpdateView(bool /*isShadowActive*/) {}
  // The card was tapped. What it lies on is hidden until this is over, which says whether a screen about the
  // reward was shown.
  virtual engine::Task<bool> OnItemClick() = 0;
};

// From now on the icon swells and rocks a little, for as long as it is shown.
void RunIconAnimation(engine::Object& icon);

}  // namespace Tovaru::GameCore::Features::Tracks
