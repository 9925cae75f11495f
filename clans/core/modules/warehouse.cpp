#include "clans/core/modules/warehouse.h"

#include "clans/core/analytics.h"
#include "clans/core/modules/module_roles.h"
#include "clans/core/services.h"
#include "engine/core/numbers.h"

namespace Tovaru::Clans {

Warehouse::Warehouse(ClanCore& core) : core(core) {
  core.Deals().Handle(DealKind::Gift, [this](Deal deal) {
    return this->core.EndDeal(deal, NoAnswer(), [this, deal] { PayGift(deal.terms); });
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
  if (amount < 0 || !IsRequestAvailableByTime() || std::exchange(isAsking, true)) co_return Refusal();
  const int64_t askedAt = TotalTime();
  const AsyncResult asked = OnlyYes(co_await core.RequestResource(resource.type, resource.id, amount));
  isAsking = false;
  if (!asked.Success()) co_return asked;

  saved.requestBlockingTime = askedAt + Config().blockRequestInterval;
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
  std::erase_if(saved.outcoming, [&](auto& each) { return each.requestId == gifts.requestId; });
  saved.outcoming.push_back(std::move(gifts));
}

bool Warehouse::CanDonate(const std::string& requestId) const {
  return GiftsTo(requestId) < Config().resourceDonationMaxCount;
}

double Warehouse::CalculateGiveDonationAmount(const ClanChatFeedInfo& request) const {
  if (Config().resourceDonationMaxCount <= 0) return 0;
  const double share =
      request.value * Config().resourceRequestCommonMultiplier / Config().resourceDonationMaxCount;
  return std::max(1.0, std::floor(share));
}

Reply<Warehouse::Gift> Warehouse::SendResource(ClanChatFeedInfo request) {
  if (!CanDonate(request.requestId)) co_return Failed<Gift>();
  GameCore::Adapters::IGameAdapter& game = *core.State().Game();
  const double amount = CalculateGiveDonationAmount(request);
  double& underWay = givenAway[{request.resourceType, request.resourceId}];
  if (!game.CanSpendResource(request.resourceType, request.resourceId, underWay + amount))
    co_return {GiveResourceRequestError::NotEnoughResource, {}};

  underWay += amount;
  const Deal deal =
      co_await core.Deals().Open(DealKind::Gift, engine::Json::Object({{"request", request.requestId},
                                                                       {"type", request.resourceType},
                                                                       {"id", request.resourceId},
                                                                       {"amount", amount}}));
  const AsyncResultOf<ResourceTransition> answer = co_await core.SendResource(
      request.requestId, request.resourceType, request.resourceId, amount, deal.id);
  Gift gift{answer.Result};
  const AsyncResult given = co_await core.EndDeal(deal, answer, [&] { gift.reward = PayGift(deal.terms); });
  underWay -= amount;
  if (!given.Success()) {
    if (!MayHaveWorked(given)) NoteGifts({request.requestId, Config().resourceDonationMaxCount, TotalTime()});
    co_return Failed<Gift>(given);
  }
  if (!answer.Success())
    gift.transition = {request.requestId, request.CurrentValue + amount, GiftsTo(request.requestId)};
  co_return gift;
}

// Returns what the giver has got for it.
int64_t Warehouse::PayGift(const engine::Json& terms) {
  GameCore::Adapters::IGameAdapter& game = *core.State().Game();
  const std::string& request = terms["request"].Text();
  NoteGifts({request, GiftsTo(request) + 1, TotalTime()});
  const auto reward =
      engine::Saturate<int64_t>(game.CoinsPerSecond() * Config().resourceRequestRewardCPSMultiplier);
  const bool isRewarded = game.AddSoftCurrency(reward);
  if (auto* badges = core.State().Modules().Find<IPlayerBadges>()) badges->UpdateRequestAnswerBadgeProgress();
  game.SpendResource(terms["type"].AsInt(), terms["id"].AsLong(), terms["amount"].AsDouble());
  return isRewarded ? reward : 0;
}

// ---- Fetching ----

bool Warehouse::IsNeedValidation() const { return invalidateTime <= TotalTime(); }

Outcome Warehouse::TryToValidateWithServer() {
  return IsNeedValidation() ? ValidateWithServer() : Outcome::Done(Refusal());
}

Outcome Warehouse::ValidateWithServer() {
  if (validation.IsDone()) validation = Fetch();
  return validation;
}

Outcome Warehouse::Fetch() {
  invalidateTime = TotalTime() + Config().invalidateInterval;
  const AsyncResultOf<std::vector<ClanResourceRequest>> checked = co_await core.CheckIncomingDonations();
  if (!checked.Success()) LogFailure("Validate", checked);

  std::vector<IncomingDonation> offered;
  std::vector<std::vector<std::string>> batches;
  for (const ClanResourceRequest& request : checked.Result) {
    for (const IncomingDonation& donation : request.donations) {
      if (offered.size() % MaxIncomeDonationGrab == 0) batches.emplace_back();
      batches.back().push_back(donation.id);
      offered.push_back(donation);
    }
  }
  if (checked.Success()) AskFor(offered);
  std::vector<Confirmation> grabs;
  for (const auto& ids : batches) grabs.push_back(core.GrabIncomingDonations(ids));

  // What the server has handed out it never offers again, so it is kept whatever becomes of the other
  // batches.
  bool isWhole = checked.Success();
  std::vector<IncomingDonation> grabbed;
  for (size_t i = 0; i < batches.size(); ++i) {
    const AsyncResultOf<bool> answer = co_await grabs[i];
    isWhole &= answer.Result;
    if (!answer.Success()) continue;  // nobody knows what the server has done
    std::erase_if(saved.asked, [&](const IncomingDonation& each) {
      const bool isAnswered = std::ranges::find(batches[i], each.id) != batches[i].end();
      if (isAnswered && answer.Result) grabbed.push_back(each);
      return isAnswered;
    });
  }
  if (!grabbed.empty()) IncomeDonationsGrabbed(grabbed);
  invalidateTime = isWhole ? TotalTime() + Config().invalidateInterval : 0;
  if (!isWhole) co_return Refusal();
  validated.Raise();
  co_return {};
}

// What was asked for before, and is no longer offered, has been handed out: only the answer was lost.
void Warehouse::AskFor(const std::vector<IncomingDonation>& offered) {
  std::vector<IncomingDonation> handedOut = std::exchange(saved.asked, offered);
  std::erase_if(handedOut, [&](const IncomingDonation& each) {
    return std::ranges::find(offered, each.id, &IncomingDonation::id) != offered.end();
  });
  if (!handedOut.empty()) return IncomeDonationsGrabbed(handedOut);
  if (!offered.empty()) SaveNow();
}

void Warehouse::IncomeDonationsGrabbed(const std::vector<IncomingDonation>& donations) {
  ValidateIncomingDonations();
  for (const IncomingDonation& donation : donations) {
    if (!HasIncomingDonation(donation.id)) saved.incoming.emplace_back(donation).grabTime = TotalTime();
  }
  SaveNow();
}

// ---- Taking ----

bool Warehouse::HasIncomingDonation(const std::string& donationId) const {
  return std::any_of(saved.incoming.begin(), saved.incoming.end(),
                     [&](auto& each) { return each.id == donationId; });
}

void Warehouse::ValidateIncomingDonations() {
  const int64_t oldest = TotalTime() - Config().incomeDonationForgetTime;
  std::erase_if(saved.incoming, [oldest](auto& each) { return each.grabTime < oldest; });
}

bool Warehouse::SendIncomingDonationToGame(std::string donationId) {
  const auto at = std::find_if(saved.incoming.begin(), saved.incoming.end(),
                               [&](auto& each) { return each.id == donationId; });
  if (at == saved.incoming.end()) return false;
  // Out of the list first: the game may save as it adds, and must not keep the gift twice.
  const IncomingDonation donation = *at;
  const auto place = at - saved.incoming.begin();
  saved.incoming.erase(at);
  if (!core.State().Game()->AddResource(donation.resourceType, donation.resourceId, donation.value)) {
    saved.incoming.insert(saved.incoming.begin() + place, donation);
    return false;
  }
  if (saved.incoming.empty()) emptied.Raise();
  return true;
}

void Warehouse::SendAllIncomingDonationsToGame() {
  for (const IncomingDonation& donation : std::vector(saved.incoming))
    SendIncomingDonationToGame(donation.id);
}

void Warehouse::FromJson(const engine::Json& section) {
  saved = engine::Read<Saved>(section);
  for (OutcomingDonation& gifts : std::exchange(saved.outcoming, {})) NoteGifts(std::move(gifts));
  const int64_t oldest = TotalTime() - Config().donateInfoLifeTime;
  std::erase_if(saved.outcoming, [oldest](auto& each) { return each.requestTime < oldest; });
  ValidateIncomingDonations();
}

}  // namespace Tovaru::Clans
