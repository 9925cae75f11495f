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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("fabricRewardType", self.fabricRewardType);
    field("fabric", self.fabric, {.byName = false});
  }
};

// One running offer: its words in its style, what it holds, its price and its time. In the shop's strip, and
// on the offer's own screen.
class BaseOfferController final : public engine::Component {
 public:
  void Init(const RunningOffer& running);

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("backgroundImage", self.backgroundImage);
    field("directBackgroundImage", self.directBackgroundImage);
    field("offerNameText", self.offerNameText, {.required = true});
    field("offerNewHero", self.offerNewHero);
    field("offerDescText", self.offerDescText);
    field("customDescText", self.customDescText);
    field("customTag", self.customTag);
    field("timerText", self.timerText, {.required = true});
    field("rewardFactory", self.rewardFactory);
    field("realBuyButton", self.realBuyButton, {.required = true});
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
