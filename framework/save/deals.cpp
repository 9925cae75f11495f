/*
 * Carries deals with a server through lost answers and restarts by keeping them in a list that is
 * saved. Open puts a deal on the disk before its request may go out, End or Settle removes it and
 * makes its change, and Leave frees it for a later GoOn or Open. The isUnderWay flag keeps two
 * callers from working on the same deal.
 */
#include "framework/save/deals.h"

#include "engine/platform/device.h"
#include "foundation/base/guid.h"
#include "framework/core/tqgc.h"
#include "framework/save/save_feature.h"

namespace Tovaru::GameCore {

using engine::Task;

Task<bool> SaveToDisk() {
  const auto* saves = FindThe<Features::Save::SaveFeature>();
  if (!saves || !saves->Provider()) return Task<bool>::Done(true);
  return saves->HasServer() ? saves->Provider()->SaveToDisk() : Task<bool>::Done(false);
}

const char* FailureKey(const AsyncResult& failure, const char* otherwise) {
  const int64_t code = failure.ErrorCode.value_or(kLocalFailure);
  // With a full disk, 503 gives the reason for not saving, while 404 gives the caller's key.
  const bool hasNoAnswer = code == 0 || code >= 500;  // the game's own servers need room to answer, too
  const bool isOfDisk = code == kUnsavedDeal || (hasNoAnswer && !engine::HasDiskRoom());
  return isOfDisk ? Features::Save::WhyNotSaved() : otherwise;
}

Task<> Deals::GoOn(std::optional<engine::Json> next) {
  std::vector<Deal> left;
  for (Deal& deal : open) {
    if (deal.terms == next || !handlers.contains(deal.kind)) continue;
    // Marked before the first co_await, so a second GoOn meanwhile skips it.
    if (!std::exchange(deal.isUnderWay, true)) left.push_back(deal);
  }
  if (left.empty()) co_return;
  const bool areSaved = co_await SaveToDisk();  // the disk may have been full when they were opened
  std::vector<Task<AsyncResult>> endings;
  for (const Deal& deal : left) {
    areSaved ? endings.push_back(handlers[deal.kind](deal)) : void(Leave(deal, {}));
  }
  for (const Task<AsyncResult>& ending : endings) co_await ending;
}

Task<AsyncResultOf<Deal>> Deals::Open(std::string kind, engine::Json terms) {
  auto deal = std::ranges::find_if(
      open, [&](const Deal& each) { return !each.isUnderWay && each.kind == kind && each.terms == terms; });
  if (deal == open.end()) deal = open.insert(deal, {GuidUtils::Generate(), kind, terms});
  deal->isUnderWay = true;
  // A copy, because open may change during the co_await and leave the iterator dangling.
  const Deal opened = *deal;
  const bool isSaved = co_await SaveToDisk();
  if (isSaved) co_return opened;
  Leave(opened, {});
  co_return {kUnsavedDeal, "The save cannot be written"};
}

Task<AsyncResult> Deals::End(Deal deal, AsyncResult answer, Block<> change) {
  if (MayHaveWorked(answer)) {
    const AsyncResultOf<bool> isMade = co_await close(deal.id);
    // Who is refused has come to another server, or to one that has forgotten him.
    if (!isMade.Success()) co_return Leave(deal, answer);
    if (isMade.Result) answer = {};
  }
  co_return Settle(deal, answer, change);
}

void Deals::Owe(const Deal& deal) {
  // Settle has already erased the entry when it runs the change, so the id is not doubled.
  Add({deal.id, deal.kind, engine::Json(deal.terms).Set(Deal::kIsOwed, true)});
}

AsyncResult Deals::Settle(const Deal& deal, const AsyncResult& answer, const Block<>& change) {
  // Whoever comes second finds nothing to erase, so the change is made once. It precedes
  // SaveToDisk so that one save holds both the removal and the change.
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

}  // namespace Tovaru::GameCore
