#pragma once
#include "game/api/keys.h"
#include "game/core/configs/common.h"

// Cards that make the castle stronger while they are active: "cards_config".
namespace Tovaru::Game {

struct CardProperty {
  UnitPropertyKey key;
  std::string type;           // nobody reads it
  std::vector<float> values;  // from level 1 on

  static void Fields(auto& self, auto& field) {
    field("key", self.key, {.required = true});
    field("type", self.type);
    field("value", self.values, {.required = true});
  }
};

struct CardData {
  std::string id, cardName;
  CardProperty property;

  static void Fields(auto& self, auto& field) {
    field("id", self.id, {.required = true});
    field("name", self.cardName, {.required = true});
    field("card_property", self.property, {.required = true});
  }
};

struct CardsConfig {
  // From level 0 on. A card has as many levels as this has entries.
  std::vector<int32_t> cardsCountForLevelUp;
  std::vector<CardData> cards;
  double newCardPrice = 0;           // crystals
  double levelUpCardPrice = 0;       // gold
  double equippedCardSlotPrice = 0;  // crystals
  int32_t maxEquippedCardsCount = 0;
  int32_t defaultActiveCardsCount = 0;  // slots for active cards that a new player has

  static void Fields(auto& self, auto& field) {
    field("cards_count_for_level_up", self.cardsCountForLevelUp, {.required = true});
    field("cards", self.cards, {.required = true});
    field("new_card_price", self.newCardPrice, {.required = true, .min = 0});
    field("level_up_card_price", self.levelUpCardPrice, {.required = true, .min = 0});
    field("equipped_card_slot_price", self.equippedCardSlotPrice, {.required = true, .min = 0});
    field("max_equipped_cards_count", self.maxEquippedCardsCount, {.required = true, .min = 0, .max = 100});
    field("default_equipped_cards_count", self.defaultActiveCardsCount,
          {.required = true, .min = 0, .max = 100});
  }
};

}  // namespace Tovaru::Game
