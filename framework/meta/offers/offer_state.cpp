#include "framework/meta/offers/offer_state.h"

namespace Tovaru::GameCore::Features::Offers {

namespace {

void CountOneMore(int32_t& count) { count += count < INT32_MAX; }

template <class List>
auto* WithId(List& list, std::string_view id) {
  const auto at = std::find_if(list.begin(), list.end(), [id](const auto& each) { return each.Id == id; });
  return at == list.end() ? nullptr : &*at;
}

}  // namespace

int64_t OfferActivation::EndTime() const {
  int64_t end = 0;
  if (!__builtin_add_overflow(StartTime, Duration, &end)) return end;
  return Duration > 0 ? INT64_MAX : INT64_MIN;
}

void OfferActivation::IncrementViewCount() { CountOneMore(ViewCount); }

void OfferActivationHistory::IncrementActivationCount() { CountOneMore(ActivationCount); }
void OfferActivationHistory::IncrementViewCount() { CountOneMore(ViewCount); }
void OfferActivationHistory::IncrementPurchaseCount() { CountOneMore(PurchaseCount); }

const OfferActivation* OfferStorageState::GetActivationById(std::string_view id) const {
  return WithId(Activations, id);
}

const OfferActivationHistory* OfferStorageState::GetHistoryById(std::string_view id) const {
  return WithId(Histories, id);
}

OfferActivationHistory& OfferStorageState::EnsureHistoryExistence(const std::string& id) {
  OfferActivationHistory* known = WithId(Histories, id);
  return known ? *known : Histories.emplace_back(OfferActivationHistory{.Id = id});
}

void OfferStorageState::AddActivation(OfferActivation activation) {
  if (GetActivationById(activation.Id)) throw std::invalid_argument("Offer already activated");
  EnsureHistoryExistence(activation.Id).IncrementActivationCount();
  Activations.push_back(std::move(activation));
}

OfferActivationHistory& OfferStorageState::EndActivation(const std::string& id, int64_t now) {
  OfferActivationHistory& history = EnsureHistoryExistence(id);
  history.RecentEndTime = now;
  std::erase_if(Activations, [&history](const OfferActivation& each) { return each.Id == history.Id; });
  return history;
}

}  // namespace Tovaru::GameCore::Features::Offers
