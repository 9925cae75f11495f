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
  std::string receipt;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("product", self.product);
    field("transaction", self.transaction);
    field("receipt", self.receipt);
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

  virtual Task<Purchase> Buy(std::string product);
  virtual std::vector<Purchase> Open() const { return kept->open; }
  virtual void Finish(const Purchase& purchase);
  virtual bool Owns(std::string_view product) const;  // something bought for good

  // For tests and the debug screen: how the next purchase ends.
  void EndNextWith(Purchase::Outcome outcome, int32_t code = 0, std::string error = {});
  void Disconnect(bool on = true) { disconnected = on; }

 protected:
  std::vector<StoreProduct> products;

 private:
  struct Kept {
    int64_t count = 0;
    std::vector<Purchase> open;
    std::vector<std::string> owned;

    template <class Self, class Visitor>
    static void Fields(Self& self, Visitor& field) {
      field("count", self.count);
      field("open", self.open);
      field("owned", self.owned);
    }
  };
  RecordFile<Kept> kept;
  Purchase next;
  bool disconnected = false;
};

}  // namespace engine
