/*
 * Declares the shop page in its three roles: a page that the router opens and hides, the IShopPage
 * that it offers to others from Init on, and a target that tutorials ask for buttons. Fields ties
 * the scene's names to the references below, and the methods count on these being set. What is
 * bound in Init is let go in OnHide, with PostInit between them for what needs a finished layout.
 */
#pragma once
#include "engine/ui/scroll_view.h"
#include "game/api/hub_pages.h"
#include "game/ui/kit/pages/page_canvas.h"
#include "game/ui/kit/pages/top_bar.h"
#include "game/ui/kit/status/status_badge.h"
#include "game/ui/shop/blocks/entry_cards.h"
#include "game/ui/shop/blocks/free_rewards.h"
#include "game/ui/shop/blocks/keys_box_item.h"
#include "game/ui/shop/blocks/speed_items.h"
#include "game/ui/shop/cards/card_blocks.h"
#include "game/ui/shop/offers/offers_container.h"

namespace Tovaru::Game {

// The shop: one long page of blocks, which are bound anew each time it opens.
class ShopCanvas final : public PageCanvas, public IShopPage, public ITutorialTarget {
 public:
  engine::Task<> Init() override;
  engine::Task<> PostInit() override;
  void OnHide() override;

  void ScrollToFreeRewards(float seconds) override;
  // Null for keys that the page does not handle. Asking for OpenChest also scrolls the page, so it
  // is no mere lookup.
  UIButton* GetTriggerTarget(TutorialTriggerKey key) override;

  static void Fields(auto& self, auto& field) {
    // The base page has references of its own, which would stay unbound without this call.
    PageCanvas::Fields(self, field);
    field("topBar", self.currencyContainer);
    field("scroll", self.scrollRect);
    field("offers", self.offersContainer);
    field("daily", self.dailyContainer);
    field("gifts", self.freeContainer);
    field("proGift", self.freeProContainer);
    field("status", self.playerStatusContainer);
    field("crystals", self.crystalsContainer);
    field("gold", self.goldContainer);
    field("scrolls", self.scrollsContainer);
    field("chests", self.chestsContainer);
    field("keys", self.keysContainer);
    field("keysBox", self.keysBoxContainer);
    field("speed", self.speedContainer);
    field("rouletteCard", self.rouletteContainer);
    field("referrals", self.referralsContainer);
  }

 private:
  std::array<ShopCardsContainer*, 5> CardBlocks() const;
  ShopCardsContainer* BlockOf(const ShopItemData& item) const;  // none for what is sold elsewhere
  void InitCards() const;
  void InitStatus();
  void Listen();
  void UpdateView() const;
  // A routine, as it may have to wait over many frames before the page is free to move on.
  engine::Routine OnShowPlayerStatusAlert();

  engine::Ref<BattleHubTopContainer> currencyContainer;
  engine::Ref<engine::ui::ScrollView> scrollRect;
  engine::Ref<OffersContainer> offersContainer;
  engine::Ref<DailyRewardsContainer> dailyContainer;
  // Two blocks of one type, told apart only by their scene names, "gifts" and "proGift".
  engine::Ref<FreeContainer> freeContainer, freeProContainer;
  engine::Ref<AdvancedPlayerStatusContainer> playerStatusContainer;
  // BlockOf puts Hard into the crystals, Soft into the gold and Soft2 into the scrolls.
  engine::Ref<ShopCardsContainer> crystalsContainer, goldContainer, scrollsContainer, chestsContainer,
      keysContainer;
  engine::Ref<KeysBoxItem> keysBoxContainer;
  engine::Ref<SpeedItemContainer> speedContainer;
  engine::Ref<RouletteContainer> rouletteContainer;
  engine::Ref<ReferralInviteCardItem> referralsContainer;
};

}  // namespace Tovaru::Game
