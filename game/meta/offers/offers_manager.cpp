/*
 * Runs the game's side of the offers on top of the framework's OffersFeature. PostInit subscribes
 * to the feature, then has it build the offers, with this object as their judge: CanActivateOffer
 * before a start, CheckActivation and ProcessEvent while one runs. A purchase arrives at
 * OfferItemPurchased, which finds what was sold, gives the rewards and reports it to the feature.
 * The feature is null when switched off, and the calls for screens then give nothing.
 */
#include "game/meta/offers/offers_manager.h"

#include "foundation/base/logger.h"
#include "framework/core/tqgc.h"
#include "framework/time/time_module.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/offers/offer_factory.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/story/battle_result_info.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/view_config/reward_display.h"

namespace Tovaru::Game {

namespace Framework = GameCore::Features::Offers;

OffersManager::OffersManager(OffersState& state)
    : state(state), feature(FindThe<Framework::OffersFeature>()) {}

void OffersManager::PostInit() {
  if (!feature) return;
  // First, as what has run out since the last time ends at once, and must be shown anew when it returns.
  bag += feature->OfferActivated().Subscribe([this](auto&, auto*) { changed.Raise(); });
  for (const auto* event : {&feature->OfferExpired(), &feature->OfferPurchased(), &feature->OfferStopped()})
    bag += event->Subscribe([this](const OfferActivation& activation, auto*) { End(activation); });

  const OfferFactory factory(state);
  feature->Initialize({.OfferFactory = factory, .LifetimeManager = *this, .ActivationVerifier = this});
  // Comes after Initialize, which builds the triggers. With no catalogue none are built, and
  // forgetting the unbuilt ones would drop the counts of them all.
  if (feature->HasCatalogue()) state.ForgetUnbuiltTriggers();
  DebugUtils::Log("OffersManager", "Post Initialized");
}

void OffersManager::End(const OfferActivation& activation) {
  // Makes the offer unseen, so that TakeUnseenOffer can give it again if it returns. This comes
  // before the events, whose listeners may ask at once.
  state.RemoveOfferFromViewed(activation.Id);
  changed.Raise();
  ended.Raise();
}

// ---- For screens ----

std::optional<RunningOffer> OffersManager::FindRunning(std::string_view id) const {
  if (!feature) return {};
  const Framework::IOfferStorage& storage = feature->Storage();
  const OfferActivation* activation = storage.FindActivationById(id);
  const auto* offer = dynamic_cast<const MixedOffer*>(storage.FindOfferById(id));
  if (!activation || !offer) return {};
  // Only the activation is copied; the offer, its rewards and the store item still belong to the
  // storage.
  return RunningOffer{*activation, offer, RewardsOf(storage.FindOfferItemByActivation(*activation)),
                      storage.FindShopItemByActivation(*activation)};
}

std::vector<RunningOffer> OffersManager::Running() const {
  std::vector<RunningOffer> all;
  if (!feature) return all;
  for (const OfferActivation& activation : feature->Storage().Activations()) {
    if (auto running = FindRunning(activation.Id)) all.push_back(std::move(*running));
  }
  return all;
}

bool OffersManager::MayShowOffer() const {
  constexpr int64_t kFirstHour = 3600;
  const auto& lastBattle = The<ActivitiesState>().Storyline().LastBattleResult();
  if (!feature || (lastBattle && lastBattle->isDefeat)) return false;
  // Up to and including 3600 seconds, one viewed offer blocks the rest. The histories are asked
  // and not OffersViewed, as End takes an ended offer off that list.
  return The<Chronometer::TimeModule>().TotalTime() > kFirstHour ||
         std::ranges::none_of(feature->Storage().ActivationHistories(),
                              [](const auto& offer) { return offer.ViewCount > 0; });
}

std::optional<std::string> OffersManager::TakeUnseenOffer() {
  if (!MayShowOffer()) return {};
  const std::vector<std::string>& seen = state.OffersViewed();
  for (const RunningOffer& running : Running()) {
    const std::string& id = running.offer->Id;
    if (std::find(seen.begin(), seen.end(), id) != seen.end()) continue;
    state.SetOfferViewed(id);
    feature->RegisterLifetimeEvent(Framework::ViewOfferLifetimeEvent(id));
    return id;
  }
  return {};
}

void OffersManager::OfferClosed(const std::string& id) {
  if (feature) feature->RegisterLifetimeEvent(Framework::CloseOfferLifetimeEvent(id));
}

// ---- Selling ----

std::vector<PELX::PELXShopItem*> OffersManager::ShopItems() const {
  std::vector<PELX::PELXShopItem*> items;
  if (!feature) return items;
  for (const auto& item : feature->Storage().ShopItems()) items.push_back(item.get());
  return items;
}

engine::Task<AsyncResultOf<PELX::PELXPurchaseResult>> OffersManager::BuyOfferShopItem(
    const OfferActivation& activation) {
  using Result = AsyncResultOf<PELX::PELXPurchaseResult>;
  PELX::PELXShopItem* item = feature ? feature->Storage().FindShopItemByActivation(activation) : nullptr;
  // The id travels with the purchase, so that FindSold can begin with the offer the buyer saw.
  if (item) return shopping->BuyShopItem(*item, activation.Id);
  return engine::Task<Result>::Done(kLocalFailure, "The store does not sell the offer " + activation.Id);
}

// Several offers may share a store item, and so may the items of one. What the buyer saw goes first.
std::pair<const Offer*, const OfferItem*> OffersManager::FindSold(const std::string& shopItemName,
                                                                  const std::string& offerId) const {
  const Framework::IOfferStorage& storage = feature->Storage();
  std::vector<const Offer*> candidates;
  if (const Offer* named = storage.FindOfferById(offerId)) candidates.push_back(named);
  // The named offer comes up a second time here, which does no harm: it is reached again only if
  // it held nothing that matches. With an unknown id, the first match in storage order wins.
  for (const auto& offer : storage.Offers()) candidates.push_back(offer.get());

  for (const Offer* offer : candidates) {
    // If the offer runs, the item for the user type it began with goes before the others. Any
    // other item with the same store name still counts, also in an offer that has ended.
    const OfferActivation* running = storage.FindActivationById(offer->Id);
    const OfferItem* shown = running ? offer->GetItemByUserType(running->UserType) : nullptr;
    if (shown && shown->ShopItemName == shopItemName) return {offer, shown};
    for (const auto& item : offer->Items()) {
      if (item->ShopItemName == shopItemName) return {offer, item.get()};
    }
  }
  return {};
}

void OffersManager::OfferItemPurchased(PELX::PELXShopItem& item, const std::string& activationId) {
  const auto [offer, sold] = FindSold(item.Name(), activationId);
  if (!offer) throw std::runtime_error("No offer says what is given for " + item.Name());
  // Giving the rewards can bring an upgrade event back to ProcessEvent, which would stop this
  // offer as useless. StopIf spares the one named here. The guard clears it on any way out, a
  // throw included, and holds until RegisterPurchase has returned.
  beingPaid = offer;
  const auto paying = engine::Subscription::Do([this] { beingPaid = nullptr; });
  std::vector<ChestTakeResult> chests;
  for (const RewardPtr& reward : RewardsOf(sold)) {
    TakeResult result = rewards->TakeReward(reward);
    if (auto* chest = std::get_if<ChestTakeResult>(&result)) chests.push_back(std::move(*chest));
  }
  // The purchase may end on any screen, and in a later run.
  if (!chests.empty()) ShowChestOnPage(MergeChests(chests)).Forget();
  feature->RegisterPurchase(offer->Id);
}

// ---- Rules ----

// Without any reward there is nothing to pay for: a newer file may hold only kinds that are unknown here.
bool OffersManager::IsCanTakeReward(const OfferItem* item) const {
  const std::span<const RewardPtr> all = RewardsOf(item);
  // On an empty list all_of is true, hence the check before it. One reward that cannot be taken,
  // or would be replaced by another, rules out the whole offer.
  return !all.empty() && std::all_of(all.begin(), all.end(), [this](const RewardPtr& reward) {
    return rewards->CheckCanTakeReward(reward) &&
           !BaseRewardExtension::IsReplaceToAlternativeReward(reward.get());
  });
}

OffersManager::CheckResult OffersManager::CanActivateOffer(const Offer& offer,
                                                           const Providers& providers) const {
  // FindRunning gives none for other kinds, so such an offer would run without a screen seeing it.
  if (!dynamic_cast<const MixedOffer*>(&offer)) return {"Unknown Offer Type"};
  // No activation exists yet, so the current user type is asked for; later checks use the one
  // stored in the activation.
  if (!IsCanTakeReward(offer.GetItemByUserType(providers.CurrentUserType())))
    return {"Already Have or Can't Add"};
  return CheckResult::CanActivate();
}

OffersManager::LifetimeCommand OffersManager::CheckActivation(const Offer& offer,
                                                              const OfferActivation& activation) {
  return StopIf(!IsCanTakeReward(offer.GetItemByUserType(activation.UserType)), offer);
}

OffersManager::LifetimeCommand OffersManager::ProcessEvent(const OfferLifetimeEvent& event,
                                                           const Offer& offer,
                                                           const OfferActivation& activation) {
  const auto* upgrade = dynamic_cast<const CategoryUpgradeLifetimeEvent*>(&event);
  // Uses upgrade unchecked: the && below keeps it from being called for other events.
  auto sellsIt = [upgrade](const RewardPtr& reward) {
    const auto* category = dynamic_cast<const CategoryUpgradeReward*>(reward.get());
    return category && UnitPropertyCategoryKey(category->categoryId) == upgrade->categoryKey;
  };
  const std::span<const RewardPtr> sold = RewardsOf(offer.GetItemByUserType(activation.UserType));
  // One match is enough: an offer of this upgrade and a chest stops as soon as the upgrade is got
  // elsewhere.
  return StopIf(upgrade && std::any_of(sold.begin(), sold.end(), sellsIt), offer);
}

// An offer's own upgrades make it useless while it is paid, but it has to end as bought.
OffersManager::LifetimeCommand OffersManager::StopIf(bool isUseless, const Offer& offer) const {
  using enum Framework::LifetimeCommandType;
  // Compared by address, so another offer that sells the same upgrade is still stopped during the
  // payment.
  return {isUseless && &offer != beingPaid ? Stop : None};
}

}  // namespace Tovaru::Game
