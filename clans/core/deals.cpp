/*
 * Keeps deals listed until their end is known. Open marks one as under way and saves it before the
 * caller can send its request. Settle then removes it, while Leave unmarks it so that Open or GoOn
 * can take it up.
 */
#include "clans/core/deals.h"

#include "clans/core/services.h"
#include "foundation/base/guid.h"

namespace Tovaru::Clans {

engine::Task<> Deals::GoOn() {
  std::vector<Deal> left;
  for (Deal& deal : open) {
    // Marked and copied before the handlers run, because one that reaches Settle erases from the
    // list walked here.
    if (handlers.contains(deal.kind) && !std::exchange(deal.isUnderWay, true)) left.push_back(deal);
  }
  std::vector<Outcome> endings;
  for (const Deal& deal : left) endings.push_back(handlers[deal.kind](deal));
  for (const Outcome& ending : endings) co_await ending;
}

engine::Task<Deal> Deals::Open(std::string kind, engine::Json terms) {
  auto deal = std::ranges::find_if(
      open, [&](const Deal& each) { return !each.isUnderWay && each.kind == kind && each.terms == terms; });
  if (deal == open.end()) deal = open.insert(deal, {GuidUtils::Generate(), kind, terms});
  deal->isUnderWay = true;
  // Copied before the wait, during which other calls may change the list and invalidate the
  // iterator.
  const Deal opened = *deal;
  co_await SaveToDisk();
  co_return opened;
}

AsyncResult Deals::Settle(const Deal& deal, const AsyncResult& answer, const Block<>& change) {
  if (std::erase_if(open, [&](const Deal& each) { return each.id == deal.id; }) == 0) return answer;
  if (answer.Success()) change();
  SaveToDisk().Forget();
  return answer;
}

AsyncResult Deals::Leave(const Deal& deal, const AsyncResult& answer) {
  for (Deal& each : open) {
    if (each.id == deal.id) each.isUnderWay = false;
  }
  return answer;
}

}  // namespace Tovaru::Clans
