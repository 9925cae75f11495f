/*
 * Handles the resources that clan members ask for, give and receive. Gifts and fetched donations
 * run as deals: a deal is opened before the server is asked and ended with its answer, and the
 * handlers set in the constructor finish deals that are handed back later. Fetching gathers
 * donations into saved.incoming, where they wait until they are sent to the game or forgotten.
 * Counts of gifts to each request and the time of the next own request are kept in the save as
 * well.
 */
#include "clans/core/modules/warehouse.h"

#include "clans/core/analytics.h"
#include "clans/core/modules/module_roles.h"
#include "clans/core/server/server_connection.h"
#include "clans/core/services.h"
#include "engine/core/numbers.h"

namespace Tovaru::Clans {

namespace {

std::vector<IncomingDonation> DonationsOf(const Deal& deal) {
  return engine::Read<std::vector<IncomingDonation>>(deal.terms["donations"]);
}

}  // namespace

Warehouse::Warehouse(ClanCore& core) : core(core) {
  GameCore::Deals& deals = core.Deals();
  // Ends the deal with the same PayGift that Give uses, so a gift is settled alike whether it ends
  // at once or later.
  deals.Handle(DealKind::Gift, [this, &deals](Deal deal) {
    return deals.End(deal, deal.LastAnswer(), [this, deal] { PayGift(deal); });
  });
  deals.Handle(DealKind::Fetching, [this, &deals](Deal deal) {
    return deals.End(deal, deal.LastAnswer(), [this, deal] {
      IncomeDonationsGrabbed(DonationsOf(deal));
      // No Fetch is waiting for this deal, so the handler itself tells that donations have come.
      validated.Raise();
    });
  });
}

// ---- The game's resources ----
// The game is asked each time: its list may still grow after it has connected.

std::vector<Warehouse::GameResource> Warehouse::GenerateAvailableResourcesList() const {
  std::vector<GameResource> resources = core.State().Game()->CreateResourceList();
  std::erase_if(resources, [this](auto& each) { return !IsAvailableResource(each.type, each.id); });
  return resources;
}

std::optional<Warehouse::GameResource> Warehouse::GetResourceWithTypeById(int32_t type, int64_t id) const {
  // Searches the game's full list, so a resource is found even when IsAvailableResource refuses
  // it.
  for (const GameResource& resource : core.State().Game()->CreateResourceList()) {
    if (resource.type == type && resource.id == id) return resource;
  }
  return {};
}

bool Warehouse::IsAvailableResource(int32_t type, int64_t id) const {
  return core.State().Game()->IsAvailableResource(type, id);
}

double Warehouse::GetRequestingAmountOfResources(const GameResource& resource) const {
  return core.State().Game()->GetRequestingAmountOfResources(resource);
}

double Warehouse::GetCurrentAmountOfResources(const GameResource& resource) const {
  return core.State().Game()->GetCurrentAmountOfResources(resource);
}

// ---- Asking ----

bool Warehouse::IsRequestAvailableByTime() const { return TotalTime() >= saved.requestBlockingTime; }

Outcome Warehouse::RequestResource(GameResource resource, double amount) {
  // The flag is set last, so a refusal for the amount or the time leaves it alone, and a second
  // call during the wait is refused. An amount of 0 passes.
  if (amount < 0 || !IsRequestAvailableByTime() || std::exchange(isAsking, true)) co_return Refusal();
  const int64_t askedAt = TotalTime();
  const AsyncResultOf<MadeRequest> asked = co_await core.Connection().RequestResource(
      core.PlayerId(), resource.type, resource.id, amount, saved.latestRequest);
  isAsking = false;
  // A failure moves no blocking time, so he may ask again at once.
  if (!asked.Success()) co_return asked;

  saved.latestRequest = asked.Result.id;
  // The wait counts from when the request was made, not from the answer: asked at 1000 with an age
  // of 40 and an interval of 600, he is free at 1560. A negative age counts as 0.
  saved.requestBlockingTime =
      askedAt - std::max<int64_t>(asked.Result.age, 0) + Config().blockRequestInterval;
  AnalyticsExtension::AddClanResourceRequestsCountToUserProfile(core.State().Analytics(),
                                                                ++saved.requestsCount);
  if (auto* badges = core.State().Modules().Find<IPlayerBadges>()) badges->UpdateRequestBadgeProgress();
  SaveNow();
  requested.Raise();
  co_return {};
}

// ---- Giving ----

int32_t Warehouse::GiftsTo(const std::string& requestId) const {
  for (const OutcomingDonation& gifts : saved.outcoming) {
    if (gifts.requestId == requestId) return gifts.count;
  }
  return 0;
}

void Warehouse::NoteGifts(OutcomingDonation gifts) {
  // Keeps one note for each request; the new one takes the place of the old and goes to the end.
  std::erase_if(saved.outcoming, [&](auto& each) { return each.requestId == gifts.requestId; });
  saved.outcoming.push_back(std::move(gifts));
}

bool Warehouse::CanDonate(const std::string& requestId) const {
  return GiftsTo(requestId) < Config().resourceDonationMaxCount;
}

// Splits a request evenly among the gifts allowed to one giver, rounded down but never below 1: a
// value of 100 with a multiplier of 0.5 and 4 gifts gives 12.5, so 12. A limit of 0 or less gives
// 0 and avoids the division.
double Warehouse::CalculateGiveDonationAmount(const ClanChatFeedInfo& request) const {
  if (Config().resourceDonationMaxCount <= 0) return 0;
  const double share =
      request.value * Config().resourceRequestCommonMultiplier / Config().resourceDonationMaxCount;
  return std::max(1.0, std::floor(share));
}

Reply<Warehouse::Gift> Warehouse::SendResource(ClanChatFeedInfo request) {
  if (!CanDonate(request.requestId)) co_return Failed<Gift>();
  const double amount = CalculateGiveDonationAmount(request);
  const engine::Json terms = engine::Json::Object({{"request", request.requestId},
                                                   {"type", request.resourceType},
                                                   {"id", request.resourceId},
                                                   {"amount", amount}});
  co_await core.Deals().GoOn(terms);  // he may owe an earlier one
  // The reference is used again after a wait, so givenAway must be a container whose elements stay
  // in place while others are added.
  double& underWay = givenAway[{request.resourceType, request.resourceId}];
  // Resources are spent only when a gift is settled, so those under way must be counted too: with
  // 30 on the way and 20 more wanted, the game is asked whether it can spend 50.
  if (!core.State().Game()->CanSpendResource(request.resourceType, request.resourceId, underWay + amount))
    co_return {GiveResourceRequestError::NotEnoughResource, {}};
  underWay += amount;
  const AsyncResultOf<Gift> given = co_await Give(request, terms);
  underWay -= amount;
  // A gift that surely failed marks the request as used up, so CanDonate refuses it from now on.
  // When the outcome is in doubt the count is left alone.
  if (!given.Success() && !MayHaveWorked(given))
    NoteGifts({request.requestId, Config().resourceDonationMaxCount, TotalTime()});
  co_return given;
}

Reply<Warehouse::Gift> Warehouse::Give(ClanChatFeedInfo request, engine::Json terms) {
  const double amount = terms["amount"].AsDouble();
  const AsyncResultOf<Deal> deal = co_await core.Deals().Open(DealKind::Gift, terms);
  if (!deal.Success()) co_return Failed<Gift>(deal);
  // The deal is open by now and its id goes with the request, which ties the server's answer to
  // it.
  const AsyncResultOf<ResourceTransition> answer = co_await core.Connection().SendResource(
      core.PlayerId(), request.requestId, request.resourceType, request.resourceId, amount, deal.Result.id);
  Gift gift{answer.Result};
  const AsyncResult given =
      co_await core.Deals().End(deal.Result, answer, [&] { gift.reward = PayGift(deal.Result); });
  if (!given.Success()) co_return Failed<Gift>(given);
  // The deal ended well although this answer failed, so there is no transition from the server.
  // One is made up from local numbers: a current value of 40 and a gift of 12 give 52.
  if (!answer.Success())
    gift.transition = {request.requestId, request.CurrentValue + amount, GiftsTo(request.requestId)};
  co_return gift;
}

// Returns what the giver has got for it.
int64_t Warehouse::PayGift(const Deal& deal) {
  GameCore::Adapters::IGameAdapter& game = *core.State().Game();
  const engine::Json& terms = deal.terms;
  // When the game can't spend the resource now, the deal is noted as owed, but the gift still
  // counts and is rewarded below. When an owed deal comes back, only the spending is tried again.
  if (!game.SpendResource(terms["type"].AsInt(), terms["id"].AsLong(), terms["amount"].AsDouble()))
    core.Deals().Owe(deal);
  if (deal.IsOwed()) return 0;  // the rest was done when it was given

  const std::string& request = terms["request"].Text();
  NoteGifts({request, GiftsTo(request) + 1, TotalTime()});
  if (auto* badges = core.State().Modules().Find<IPlayerBadges>()) badges->UpdateRequestAnswerBadgeProgress();
  // The reward follows the player's income: 50 coins per second with a multiplier of 60 give 3000.
  // Saturate keeps a huge product within int64_t.
  const auto reward =
      engine::Saturate<int64_t>(game.CoinsPerSecond() * Config().resourceRequestRewardCPSMultiplier);
  // Gives 0 when the game doesn't take the coins, so the caller never shows a reward that wasn't
  // paid.
  return reward > 0 && game.AddSoftCurrency(reward) ? reward : 0;
}

// ---- Fetching ----

bool Warehouse::IsNeedValidation() const { return invalidateTime <= TotalTime(); }

Outcome Warehouse::TryToValidateWithServer() {
  return IsNeedValidation() ? ValidateWithServer() : Outcome::Done(Refusal());
}

Outcome Warehouse::ValidateWithServer() {
  // Only one fetch runs at a time; calls made meanwhile get its outcome instead of starting
  // another.
  if (validation.IsDone()) validation = Fetch();
  return validation;
}

Outcome Warehouse::Fetch() {
  // Moved before the wait so that the copy counts as fresh while the fetch runs; the true deadline
  // is set at the end.
  invalidateTime = TotalTime() + Config().invalidateInterval;
  const AsyncResultOf<std::vector<ClanResourceRequest>> checked =
      co_await core.Connection().CheckResources(core.PlayerId());
  if (!checked.Success()) LogFailure("Validate", checked);

  std::vector<std::vector<IncomingDonation>> batches;
  for (const ClanResourceRequest& request : checked.Result) {
    for (const IncomingDonation& donation : request.donations) {
      // A donation that is still offered hasn't been handed out yet, so it leaves the list of
      // those asked for.
      std::erase_if(saved.asked, [&](auto& each) { return each.id == donation.id; });
      // Opens a new batch when the last is full: with a limit of 10, 23 donations make batches of
      // 10, 10 and 3.
      if (batches.empty() || batches.back().size() == MaxIncomeDonationGrab) batches.emplace_back();
      batches.back().push_back(donation);
    }
  }
  // What is no longer offered has been handed out.
  if (checked.Success() && !saved.asked.empty()) IncomeDonationsGrabbed(std::exchange(saved.asked, {}));

  std::vector<Outcome> grabs;
  for (const auto& donations : batches) grabs.push_back(Grab(donations));
  bool isWhole = checked.Success();
  for (const Outcome& grab : grabs) {
    // Every batch is awaited even after one has failed, as the others may still bring their
    // donations.
    const AsyncResult grabbed = co_await grab;
    isWhole &= grabbed.Success();
  }
  // After any failure the deadline is 0, so the next TryToValidateWithServer asks again at once.
  invalidateTime = isWhole ? TotalTime() + Config().invalidateInterval : 0;
  if (!isWhole) co_return Refusal();
  validated.Raise();
  co_return {};
}

Outcome Warehouse::Grab(std::vector<IncomingDonation> donations) {
  // The donations are written into the deal before the server is asked, so the handler in the
  // constructor can still hand them out if the deal ends later.
  const AsyncResultOf<Deal> deal = co_await core.Deals().Open(
      DealKind::Fetching, engine::Json::Object({{"donations", engine::Write(donations)}}));
  if (!deal.Success()) co_return deal;
  std::vector<std::string> ids;
  for (const IncomingDonation& donation : donations) ids.push_back(donation.id);
  const AsyncResultOf<bool> grabbed =
      co_await core.Connection().GrabIncomingDonations(core.PlayerId(), ids, deal.Result.id);
  if (!grabbed.Success()) LogFailure("GrabIncomingDonations", grabbed);
  co_return co_await core.Deals().End(deal.Result, OnlyYes(grabbed),
                                      [&] { IncomeDonationsGrabbed(donations); });
}

void Warehouse::IncomeDonationsGrabbed(const std::vector<IncomingDonation>& donations) {
  ValidateIncomingDonations();
  for (const IncomingDonation& donation : donations) {
    // A donation that is already in the list is skipped, so handing out the same one twice adds it
    // once. The time of arrival set here is what its forgetting is counted from.
    if (!HasIncomingDonation(donation.id)) saved.incoming.emplace_back(donation).grabTime = TotalTime();
  }
}

// ---- Taking ----

bool Warehouse::HasIncomingDonation(const std::string& donationId) const {
  return std::any_of(saved.incoming.begin(), saved.incoming.end(),
                     [&](auto& each) { return each.id == donationId; });
}

void Warehouse::ValidateIncomingDonations() {
  // With a forget time of 3000, at 10000 everything that came before 7000 is dropped, and what
  // came at 7000 stays.
  const int64_t oldest = TotalTime() - Config().incomeDonationForgetTime;
  std::erase_if(saved.incoming, [oldest](auto& each) { return each.grabTime < oldest; });
}

bool Warehouse::SendIncomingDonationToGame(std::string donationId) {
  const auto at = std::find_if(saved.incoming.begin(), saved.incoming.end(),
                               [&](auto& each) { return each.id == donationId; });
  if (at == saved.incoming.end()) return false;
  // Out of the list first: the game may save as it adds, and must not keep the gift twice.
  const IncomingDonation donation = *at;
  // Kept as an index, because erasing makes the iterator useless.
  const auto place = at - saved.incoming.begin();
  saved.incoming.erase(at);
  if (!core.State().Game()->AddResource(donation.resourceType, donation.resourceId, donation.value)) {
    // The game didn't take it, so it goes back to its old place and can be tried again later.
    saved.incoming.insert(saved.incoming.begin() + place, donation);
    return false;
  }
  if (saved.incoming.empty()) emptied.Raise();
  return true;
}

void Warehouse::SendAllIncomingDonationsToGame() {
  // Goes through a copy, since each donation that is sent leaves the list. One that the game
  // refuses doesn't stop the rest.
  for (const IncomingDonation& donation : std::vector(saved.incoming))
    SendIncomingDonationToGame(donation.id);
}

void Warehouse::FromJson(const engine::Json& section) {
  saved = engine::Read<Saved>(section);
  // Passing each note through NoteGifts leaves one for each request, and the last in the save
  // wins.
  for (OutcomingDonation& gifts : std::exchange(saved.outcoming, {})) NoteGifts(std::move(gifts));
  const int64_t oldest = TotalTime() - Config().donateInfoLifeTime;
  // Once a note is dropped for its age, the count of gifts to that request starts again at 0.
  std::erase_if(saved.outcoming, [oldest](auto& each) { return each.requestTime < oldest; });
  ValidateIncomingDonations();
}

}  // namespace Tovaru::Clans
