/*
 * Keeps the running activations and the histories of offers, both found by offer id. Starting a
 * run counts it in the history, and ending one notes the time and removes it, while the history
 * remains.
 */
#include "framework/meta/offers/offer_state.h"

namespace Tovaru::GameCore::Features::Offers {

namespace {

// Serves both lists, and constness follows the list. The pointer leads into the vector and is lost
// when that grows or shrinks.
template <class List>
auto* WithId(List& list, std::string_view id) {
  const auto at = std::find_if(list.begin(), list.end(), [id](const auto& each) { return each.Id == id; });
  return at == list.end() ? nullptr : &*at;
}

}  // namespace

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
  // Checked before anything changes, so a refused activation is not counted.
  if (GetActivationById(activation.Id)) throw std::invalid_argument("Offer already activated");
  // Reads the id before the next line moves the activation away.
  EnsureHistoryExistence(activation.Id).IncrementActivationCount();
  Activations.push_back(std::move(activation));
}

OfferActivationHistory& OfferStorageState::EndActivation(const std::string& id, int64_t now) {
  OfferActivationHistory& history = EnsureHistoryExistence(id);
  history.RecentEndTime = now;
  // Compares with the history's own id, because the argument may refer to a string inside the very
  // activation that is being erased.
  std::erase_if(Activations, [&history](const OfferActivation& each) { return each.Id == history.Id; });
  return history;
}

}  // namespace Tovaru::GameCore::Features::Offers
