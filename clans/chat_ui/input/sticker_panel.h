#pragma once
#include "clans/core/modules/stickers.h"
#include "clans/widgets/parts/sliding_views.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "framework/ui/widgets/crystal_price.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::Clans {

// One that the player does not own is grey. It has a button on its object.
class StickerButton final : public engine::Component {
 public:
  void Show(const StickerData& sticker, bool isOwned);
  const std::string& StickerId() const { return stickerId; }

  static void Fields(auto& self, auto& field) {
    field("stickerImage", self.stickerImage);
    field("stickerAddGraphics", self.stickerAddGraphics);
  }

 private:
  engine::Ref<GameCore::AddressableSpriteView> stickerImage;
  engine::Ref<engine::Object> stickerAddGraphics;
  std::string stickerId;
};

// Sells one sticker, and closes however that ends.
class StickerPackBuyController final : public BottomPanelController {
 public:
  void Inject(ClanCore& core);
  void TryOpenBuyPanel(const std::string& id);

  static void Fields(auto& self, auto& field) {
    BottomPanelController::Fields(self, field);
    field("previewImage", self.previewImage);
    field("price", self.price);
    field("priceText", self.priceText);
    field("currencyImage", self.currencyImage);
    field("buyButton", self.buyButton);
  }

 private:
  static engine::Task<> Buy(engine::Ref<StickerPackBuyController> self);

  engine::Ref<GameCore::AddressableSpriteView> previewImage;
  engine::Ref<GameCore::CrystalPrice> price;
  engine::Ref<engine::ui::Label> priceText;
  engine::Ref<GameCore::SpritePackView> currencyImage;
  engine::Ref<engine::ui::Button> buyButton;
  engine::Ref<StickersStorage> storage;
  std::string stickerId;
  bool isBuying = false;
};

// Grows out of nothing while its panel is open.
class StickerPanelSlidingButtonController final : public engine::ui::RectComponent {
 public:
  void SetOpen(bool on, bool force = false);

  static void Fields(auto& self, auto& field) {
    field("openedHeight", self.openedHeight);
    field("closedHeight", self.closedHeight);
    field("transitionTime", self.transitionTime, {.min = 0});
  }

 private:
  float openedHeight = 0, closedHeight = 0, transitionTime = 0.2f;
};

// The arrow that points at stickers beyond the edge. It has a button and a group on its object.
class NewStickerIconController final : public engine::ui::RectComponent {
 public:
  engine::ui::Button& ScrollToStickerButton() const { return GetObject().Get<engine::ui::Button>(); }
  void SetOpen(bool on);

  static void Fields(auto& self, auto& field) {
    field("openedPos", self.openedPos);
    field("closedPos", self.closedPos);
    field("transitionTime", self.transitionTime, {.min = 0});
  }

 private:
  float openedPos = 0, closedPos = 0, transitionTime = 0.2f;
  bool isOpen = false;
  engine::Tween move;
};

// The player's stickers, the most used first, and then those that he can buy. A tap posts one.
class StickerPanelController final : public BottomPanelController {
 public:
  void Inject(ClanCore& clans);
  void OpenPanel(Block<> onClose = {}) override;
  void ClosePanel() override;
  void ShowGraphics(bool on);
  const engine::Event<bool>& OnStickerMessageSent() const { return sent; }

  static void Fields(auto& self, auto& field) {
    BottomPanelController::Fields(self, field);
    field("graphicsFade", self.graphicsFade);
    field("stickerButton", self.stickerButton);
    field("closeButtonController", self.closeButtonController);
    field("scroll", self.scroll);
    field("autoScrollOffset", self.autoScrollOffset);
    field("autoScrollTime", self.autoScrollTime, {.min = 0});
    field("scrollStartPos", self.scrollStartPos);
    field("newStickerController", self.newStickerController);
    field("stickersBuyController", self.stickersBuyController);
  }

 private:
  void PostOpenPanelRoutine() override { NewStickerIconCheck(); }
  StickersStorage& Storage() const { return *core->State().StickersStorage(); }
  void BuildRow();
  void UpdateView();
  static engine::Task<> Choose(engine::Ref<StickerPanelController> self, std::string id);
  std::optional<float> EndOfFirstLocked() const;  // from the beginning of the row
  float ViewWidth() const { return scroll->Content()->Parent()->Rect().Size().x; }
  void NewStickerIconCheck();
  void ScrollToLocked();

  engine::Ref<engine::ui::Group> graphicsFade;
  engine::Ref<StickerButton> stickerButton;  // switched off; its copies stand beside it
  engine::Ref<StickerPanelSlidingButtonController> closeButtonController;
  engine::Ref<engine::ui::ScrollView> scroll;
  float autoScrollOffset = 0, autoScrollTime = 1;
  engine::Vec2 scrollStartPos{0, 1};
  engine::Ref<NewStickerIconController> newStickerController;
  engine::Ref<StickerPackBuyController> stickersBuyController;

  ClanCore* core = nullptr;
  std::vector<engine::Ref<StickerButton>> buttons;  // as they stand
  engine::EventSource<bool> sent;
};

}  // namespace Tovaru::Clans
