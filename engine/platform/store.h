#pragma once
#include "engine/core/task.h"
#include "engine/data/record_file.h"

namespace engine {

struct StoreProduct {
  std::string id;
  bool isConsumable = true;
  double dollars = 0;
  std::string title;
  // From the store:
  std::string price;     // as the player reads it: "4,99 €"
  std::string currency;  // "EUR"
};

struct Purchase {
  enum class Outcome : int32_t { Paid, Cancelled, Failed };

  Outcome outcome = Outcome::Paid;
  int32_t code = 0;
  std::string error;
  std::string product;
  std::string transaction;
  std::string receipt, signature;
  bool isSandbox = true;  // no money has changed hands

  static void Fields(auto& self, auto& field) {
    field("product", self.product);
    field("transaction", self.transaction);
    field("receipt", self.receipt);
    field("signature", self.signature);
    field("sandbox", self.isSandbox);
  }
};

// Sells for real money; this one takes none. What was paid stays open until the game has handed it out and
// says Finish, also when the game ends in between.
class Store {
 public:
  Store();
  virtual ~Store() = default;

  // Looks up titles and prices. False without a connection.
  virtual Task<bool> Prepare(std::vector<StoreProduct> products);
  const StoreProduct* Find(std::string_view id) const;

  // Waits for the player. What it calls paid is on the disk.
  virtual Task<Purchase> Buy(std::string product);
  virtual std::vector<Purchase> Open() const { return kept->open; }
  virtual bool Finish(const Purchase& purchase);      // false when it stays open
  virtual bool Owns(std::string_view product) const;  // something bought for good

  // For tests and the debug screen: how the next purchase ends, without asking the player.
  void EndNextWith(Purchase::Outcome outcome, int32_t code = 0, std::string error = {});
  void LeaveSandbox() { isSandbox = false; }  // purchases pass for real ones
  void Disconnect(bool on = true) { disconnected = on; }

 protected:
  // Asks the player whether he buys it.
  virtual Task<bool> Confirm(StoreProduct) { return Task<bool>::Done(true); }

  std::vector<StoreProduct> products;

 private:
  struct Kept {
    std::vector<Purchase> open;
    std::vector<std::string> owned;

    static void Fields(auto& self, auto& field) {
      field("open", self.open);
      field("owned", self.owned);
    }
  };
  Purchase Pay(const StoreProduct& product);
  bool Keep();

  RecordFile<Kept> kept;
  std::optional<Purchase> next;
  bool isSandbox = true;
  bool disconnected = false;
};

}  // namespace engine
