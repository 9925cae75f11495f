#pragma once
#include "game/ui/progression/cards/card_view.h"

namespace Tovaru::Game {

// Tiles that are made once and then only filled anew.
class CardTiles : public engine::Component {
 public:
  const engine::Event<CardInfo&>& OnCardLongClick() const { return longClicks; }

  static void Fields(auto& self, auto& field) { field("tileTemplate", self.tileTemplate); }

 protected:
  CardViewItem& AddTile();  // beside its template

  LazyInject<CardsManager> cards;
  std::vector<engine::Ref<CardViewItem>> tiles;

 private:
  engine::Ref<CardViewItem> tileTemplate;
  engine::EventSource<CardInfo&> longClicks;
};

// Every card that there is, owned or not, and the button that buys one.
class CardsCollectionContainer final : public CardTiles {
 public:
  void Init();
  void UpdateView() const;
  void BuyCard();
  void LevelUpCard(CardInfo& card);

  const engine::Event<CardInfo&>& OnCardClick() const { return clicks; }  // only for those that he owns
  const engine::Event<CardInfo&>& OnLevelUpCardClick() const { return levelUpClicks; }
  const engine::Event<>& OnBuyCardClick() const { return buyCardButton->OnClick(); }

  static void Fields(auto& self, auto& field) {
    CardTiles::Fields(self, field);
    field("buyCard", self.buyCardButton);
  }

 private:
  void ShowGrown(const CardInfo& card);

  engine::Ref<UpgradePropertyButton> buyCardButton;
  engine::EventSource<CardInfo&> clicks, levelUpClicks;
};

// The player's slots, then those that he can still buy. A tap empties a slot, or buys the next one.
class EquippedCardsContainer final : public CardTiles {
 public:
  void Init();
  void UpdateView() const;
  void EquipCard(const CardInfo& card);  // into the first empty slot, or else into the first of all
  const engine::Event<>& OnChanged() const { return changed; }

 private:
  void Tap(int32_t slot);

  engine::EventSource<> changed;
};

}  // namespace Tovaru::Game
