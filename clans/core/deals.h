#pragma once
#include "engine/core/task.h"
#include "engine/data/fields.h"
#include "foundation/base/callbacks.h"

namespace Tovaru::Clans {

// Something that costs or pays, and that a server decides.
struct Deal {
  std::string id;    // goes with its request: sent again under the same one, that gets the same answer
  std::string kind;  // with the terms it says what to do once it is known how the deal ended
  engine::Json terms;
  bool isUnderWay = false;  // somebody in this run waits for an answer

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("id", self.id);
    field("kind", self.kind);
    field("terms", self.terms);
  }
};

namespace DealKind {  // they stand in players' saves
constexpr const char *Purchase = "purchase", *Friend = "friend", *Gift = "gift", *Prize = "prize",
                     *Battle = "battle";
}

// Those that are not settled. Answers get lost, and the game may be killed at any moment. So a deal is on the
// disk before its request leaves, and goes from there with the save that brings what it costs or pays:
//
//   Outcome Give(Deal deal) {
//     const AsyncResult given = co_await server.Give(deal.terms["to"].Text(), deal.id);
//     if (MayHaveWorked(given)) co_return deals.Leave(deal, given);
//     co_return deals.Settle(deal, given, [] { wallet.Take(1); });
//   }
//   deals.Handle("gift", &Give);  // for one that was left, in this run or an earlier one
//   co_return co_await Give(co_await deals.Open("gift", {{"to", player}}));
class Deals {
 public:
  using Handler = std::function<engine::Task<AsyncResult>(Deal)>;
  void Handle(const std::string& kind, Handler handler) { handlers[kind] = std::move(handler); }
  engine::Task<> GoOn();  // with those that were left

  void Add(Deal deal) { open.push_back(std::move(deal)); }
  // One that was left on the same terms is taken up again.
  engine::Task<Deal> Open(std::string kind, engine::Json terms);
  // The first time a success makes the change. Both return the answer.
  AsyncResult Settle(const Deal& deal, const AsyncResult& answer, const Block<>& change);
  AsyncResult Leave(const Deal& deal, const AsyncResult& answer);

  engine::Json ToJson() const { return engine::Write(open); }
  void FromJson(const engine::Json& saved) { open = engine::Read<std::vector<Deal>>(saved); }

 private:
  std::vector<Deal> open;
  std::map<std::string, Handler> handlers;
};

}  // namespace Tovaru::Clans
