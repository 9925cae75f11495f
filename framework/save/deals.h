#pragma once
#include "engine/core/task.h"
#include "engine/data/fields.h"
#include "foundation/net/lost_answer.h"

namespace Tovaru::GameCore {

// True once all that there is now is on the disk, and also in a game that keeps no saves. False as long as no
// server has said who the player is there: what is new with one is not saved yet.
engine::Task<bool> SaveToDisk();

// The failure of a deal that could not be saved. So nobody was asked, and it can be tried again.
constexpr int64_t kUnsavedDeal = -3;
// The key of what the player reads of a failure: why the game cannot save, if that was it, or else this one.
const char* FailureKey(const AsyncResult& failure, const char* otherwise);

// Something that costs or pays, and that a server decides.
struct Deal {
  static constexpr const char* kIsOwed = "is_owed";  // among its terms

  std::string id;    // goes with its request: sent again under the same one, that gets the same answer
  std::string kind;  // with the terms it says what to do once it is known how the deal ended
  engine::Json terms;
  bool isUnderWay = false;  // somebody in this run waits for an answer

  bool IsOwed() const { return terms.Has(kIsOwed); }
  // What is known of one that was left.
  AsyncResult LastAnswer() const { return IsOwed() ? AsyncResult() : NoAnswer(); }

  static void Fields(auto& self, auto& field) {
    field("id", self.id);
    field("kind", self.kind);
    field("terms", self.terms);
  }
};

// Those with one server that are not settled. Answers get lost, requests come late, and the game may be
// killed at any moment. So a deal is on the disk before its request leaves, and goes from there with the save
// that brings what it costs or pays:
//
//   Task<AsyncResult> Give(std::string player) {
//     const AsyncResultOf<Deal> deal = co_await deals.Open("gift", Json::Object({{"to", player}}));
//     if (!deal.Success()) co_return deal;
//     const AsyncResult answer = co_await server.Give(player, deal.Result.id);
//     co_return co_await deals.End(deal.Result, answer, [&] { Pay(deal.Result); });
//   }
//   void Pay(const Deal& deal) {
//     if (!wallet.Take(1)) deals.Owe(deal);  // he has spent it meanwhile
//   }
//   // One that was left, in this run or an earlier one.
//   deals.Handle("gift", [this](Deal deal) {
//     return deals.End(deal, deal.LastAnswer(), [this, deal] { Pay(deal); });
//   });
class Deals {
 public:
  // Has the server end a deal, so that a request that comes later is refused. True: it was made before.
  using Closing = std::function<engine::Task<AsyncResultOf<bool>>(std::string id)>;
  void CloseWith(Closing closing) { close = std::move(closing); }

  using Handler = std::function<engine::Task<AsyncResult>(Deal)>;
  void Handle(const std::string& kind, Handler handler) { handlers[kind] = std::move(handler); }
  // With those that were left. One on the terms of what comes next is left for Open.
  engine::Task<> GoOn(std::optional<engine::Json> next = {});

  void Add(Deal deal) { open.push_back(std::move(deal)); }
  // One that was left on the same terms is taken up again. A failure is one of the disk: nothing may be sent.
  engine::Task<AsyncResultOf<Deal>> Open(std::string kind, engine::Json terms);
  // After a success the change is made, once. When the answer was lost, the server says how the deal ended,
  // and that is returned; as long as it cannot be asked, the deal is left.
  engine::Task<AsyncResult> End(Deal deal, AsyncResult answer, Block<> change);
  // For a change that finds less than it takes: it is made again when the game goes on with this deal.
  void Owe(const Deal& deal);

  // End in its parts, for a kind whose request can as well be sent again. Both return the answer.
  AsyncResult Settle(const Deal& deal, const AsyncResult& answer, const Block<>& change);
  AsyncResult Leave(const Deal& deal, const AsyncResult& answer);

  bool IsEmpty() const { return open.empty(); }
  engine::Json ToJson() const { return engine::Write(open); }
  void FromJson(const engine::Json& saved) { open = engine::Read<std::vector<Deal>>(saved); }

 private:
  std::vector<Deal> open;
  std::map<std::string, Handler> handlers;
  Closing close;
};

}  // namespace Tovaru::GameCore
