#pragma once
#include "game/meta/offers/offers_manager.h"
#include "game/ui/kit/basics/ui_text.h"
#include "game/ui/kit/purchases/real_button.h"
#include "game/ui/shop/offers/reward_factory.h"

namespace Tovaru::Game {

const Shop::UI::OfferStyleConfig* FindOfferStyle(const MixedOffer& offer);  // logs when there is none

// Writes the time that an offer has left on the label of its object, for as long as that is seen.
class OfferCountdown final : public engine::Component {
 public:
  void Show(const OfferActivation& activation);
  void OnFrame() override;

 private:
  std::optional<int64_t> endTime;
  std::optional<int64_t> shownAt;  // game seconds
};

struct OfferFabricData {
  OfferFabricRewardType fabricRewardType = OfferFabricRewardType::Default;
  engine::Ref<OfferRewardFactory> fabric;

  static void Fields(auto& self, auto& field) {
    field("fabricRewardType", self.fabricRewardType);
    field("fabric", self.fabric, {.optional = true, .byName = false});
  }
};

// One running offer: its words in its style, what it holds, its price and its time. In the shop's strip, and
// on the offer's own screen.
class BaseOfferController final : public engine::Component {
 public:
  void Init(const RunningOffer& running);

  static void Fields(auto& self, auto& field) {
    field("backgroundImage", self.backgroundImage, {.optional = true});
    field("directBackgroundImage", self.directBackgroundImage, {.optional = true});
    field("offerNameText", self.offerNameText);
    field("offerNewHero", self.offerNewHero, {.optional = true});
    field("offerDescText", self.offerDescText, {.optional = true});
    field("customDescText", self.customDescText, {.optional = true});
    field("customTag", self.customTag, {.optional = true});
    field("timerText", self.timerText);
    field("rewardFactory", self.rewardFactory);
    field("realBuyButton", self.realBuyButton);
    field("isAlert", self.isAlert);
  }

 private:
  void ShowPrice(const RunningOffer& running) const;
  void ShowRewards(const RunningOffer& running) const;
  void ShowTexts(const RunningOffer& running, const Shop::UI::OfferStyleConfig* style) const;
  void Paint(const Shop::UI::OfferStyleConfig& style) const;

  engine::Ref<engine::ui::Image> backgroundImage, directBackgroundImage;
  engine::Ref<UIText> offerNameText;
  engine::Ref<engine::ui::Label> offerDescText, customDescText;
  engine::Ref<engine::Object> offerNewHero, customTag;  // the second is what customDescText stands on
  engine::Ref<OfferCountdown> timerText;
  std::vector<OfferFabricData> rewardFactory;
  engine::Ref<RealButton> realBuyButton;
  bool isAlert = false;  // its name keeps the template's colour
};

}  // namespace Tovaru::Game
