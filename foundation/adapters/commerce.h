/*
 * Holds plain records that nest into one another: an order contains a product and perhaps a
 * referrer, and a referrer perhaps the screen it belongs to. Each record lists its members under
 * fixed keys in Fields, and the nested ones are passed on whole, so a new member has to be added
 * there to be written or read.
 */
#pragma once
#include "engine/data/fields.h"

// What the shop reports to analytics: what was seen, put into the basket and bought.

namespace Tovaru::GameCore::Adapters {

struct CommercePrice {
  static constexpr const char* DollarUnit = "USD";

  double Price = 0;
  std::string Unit = DollarUnit;

  static void Fields(auto& self, auto& field) {
    field("price", self.Price);
    field("unit", self.Unit);
  }
};

using PurchasePayload = std::map<std::string, std::string>;

struct CommerceProduct {
  std::string InAppName;
  std::string Name;
  // Being optional, a price that is not known stays distinct from a price of 0.
  std::optional<CommercePrice> ActualPrice, OriginalPrice;
  std::vector<std::string> PromoCodes, Path;
  PurchasePayload Payload;

  static void Fields(auto& self, auto& field) {
    field("iap", self.InAppName);
    field("name", self.Name);
    field("actual_price", self.ActualPrice);
    field("original_price", self.OriginalPrice);
    field("promo_codes", self.PromoCodes);
    field("path", self.Path);
    field("payload", self.Payload);
  }
};

struct CommerceScreenView {
  std::string Name;
  std::vector<std::string> Path;
  PurchasePayload Payload;

  static void Fields(auto& self, auto& field) {
    field("name", self.Name);
    field("path", self.Path);
    field("payload", self.Payload);
  }
};

struct CommerceReferrer {
  std::string Identifier;
  std::string Type;
  std::optional<CommerceScreenView> ScreenView;

  static void Fields(auto& self, auto& field) {
    field("id", self.Identifier);
    field("type", self.Type);
    field("screen", self.ScreenView);
  }
};

struct CommerceOrder {
  CommerceProduct Product;
  std::optional<CommerceReferrer> Referrer;
  // Belongs to the order as a whole; the product and the referrer's screen carry payloads of their
  // own.
  PurchasePayload Payload;

  static void Fields(auto& self, auto& field) {
    field("product", self.Product);
    field("referrer", self.Referrer);
    field("payload", self.Payload);
  }
};

}  // namespace Tovaru::GameCore::Adapters
