#pragma once
#include "game/meta/roulette/roulette_manager.h"
#include "game/ui/kit/purchases/ads_button.h"
#include "game/ui/kit/purchases/price_button.h"
#include "game/ui/kit/widgets/timers.h"

namespace Tovaru::GameCore::Features::Roulette {
class RouletteFeature;
}

namespace Tovaru::Game {

using GameCore::Features::Roulette::RouletteFeature;

// The parts of a button that darken together while it is pressed.
class MultiImageTargetGraphics final : public engine::Component {
 public:
  const std::vector<engine::Ref<engine::ui::Graphic>>& GetTargetGraphics() const { return targetGraphics; }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) { field("targetGraphics", self.targetGraphics); }

 private:
  std::vector<engine::Ref<engine::ui::Graphic>> targetGraphics;
  engine::Bag looks;
};

struct RouletteAdsButtonParams {
  engine::Ref<TimerContainer> timer;
  engine::Ref<engine::ui::Label> amount;

  static void Fields(auto& self, auto& field) {
    field("timer", self.timer, {.optional = true});
    field("amount", self.amount, {.optional = true});
  }
};

// How many spins for an ad are left, and when the next one is back.
class RouletteAdsButtonContainer final : public engine::Component {
 public:
  void UpdateView(int32_t most);
  void OnFrame() override;

  static void Fields(auto& self, auto& field) {
    field("infos", self.infos);
    field("spent", self.spent, {.optional = true});
  }

 private:
  std::vector<RouletteAdsButtonParams> infos;
  engine::Ref<engine::Object> spent;  // shown while none is left
  LazyInject<RouletteManager> manager;
};

// The first spin ever is free; later ones cost crystals or an ad. While one runs, it can be stopped.
class RouletteButtonController final : public engine::Component {
 public:
  void Init(const RouletteFeature& feature);
  void ActiveButtons(bool isIdle, bool disableAll);
  void SetSpinTimer(int32_t seconds);
  void Disable();

  const engine::Event<>& OnSpin() const { return spun; }  // it has been paid and counted
  const engine::Event<>& OnStop() const { return stopButton->OnClick(); }

  static void Fields(auto& self, auto& field) {
    field("paid", self.priceHardButton);
    field("ads", self.adsButton);
    field("adsButtonContainer", self.adsButtonContainer);
    field("free", self.freeButton);
    field("stop", self.stopButton);
    field("timerText", self.timerText);
  }

 private:
  void Spin();
  void UpdateAdsButton(bool isActive);
  void UpdateInfo();

  engine::Ref<PriceButton> priceHardButton;
  engine::Ref<AdsButton> adsButton;
  engine::Ref<RouletteAdsButtonContainer> adsButtonContainer;
  engine::Ref<UIButton> freeButton, stopButton;
  engine::Ref<UIText> timerText;
  LazyInject<RouletteManager> manager;
  const RouletteFeature* roulette = nullptr;
  engine::EventSource<> spun;
  engine::Bag disp;
};

// Asks before crystals are spent on a spin.
class SpendHardConfirmPanel final : public engine::Component {
 public:
  void Init();
  void Show(std::function<void()> onConfirmed);  // once the spin is bought
  void Hide() { GetObject().SetActive(false); }
  bool IsShown() const { return GetObject().IsSwitchedOn(); }
  void Dispose();

  static void Fields(auto& self, auto& field) {
    field("back", self.backButton);
    field("price", self.priceButton);
  }

 private:
  void OnSpendComplete();

  engine::Ref<UIButton> backButton;
  engine::Ref<PriceButton> priceButton;
  std::function<void()> confirmed;
  engine::Bag disp;
};

}  // namespace Tovaru::Game
