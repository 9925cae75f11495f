/*
 * Keeps the player's invite link, the installs that came through it and the rewards taken for
 * them, once against a server and once with made-up answers. The server version refuses empty ids,
 * answers from its cache where it can, and otherwise sends a request and turns the reply into
 * records. Taking a reward checks the proof in the reply and merges the result into the cached
 * list. Both versions then raise the same counter, which goes into the save and to analytics once
 * an adapter is set.
 */
#include "framework/backend/referrals/referrals.h"

#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "foundation/adapters/analytics_service.h"
#include "foundation/base/dates.h"
#include "foundation/base/security.h"
#include "foundation/net/server_address.h"
#include "framework/backend/game_server/signed_request.h"
#include "framework/time/time_module.h"

namespace Tovaru::Referrals {

using engine::Json;
using engine::The;
using namespace GameCore::Networking;

namespace {

template <class T>
using Answer = IReferralsModule::Answer<T>;
using Rewards = IReferralsModule::Rewards;

constexpr const char* kInvitedFriends = "invtd_frnds_cnt";

int32_t Draw(int32_t from, int32_t end) { return The<engine::Random>().Range(from, end); }

int64_t SomeTimeLastWeek() {
  using namespace Utils::DateUtils;
  // The draw starts at two hours, so no made-up moment lies in the future.
  return The<engine::WallClock>().UnixSeconds() - Draw(2 * SecondsInHour, SecondsInWeek);
}

// An empty id asks for a made-up one. TakeReward passes the id it was asked about, so that its
// answer belongs to that install.
RewardedItem MadeUpInstall(const std::string& installationId) {
  return {.InstallerId = std::to_string(Draw(1, 20)),
          .InstallationId = installationId.empty() ? std::to_string(Draw(1, 20)) : installationId,
          .InstallTimestamp = SomeTimeLastWeek(),
          .RewardTaken = The<engine::Random>().Value() > 0.67f};
}

}  // namespace

// ---- Records ----

void RewardedItem::Validate(const RewardedItem& other) {
  if (other.InstallationId != InstallationId) return;
  // An empty installer or a time of 0 or less counts as left out, and the known value stays.
  // RewardTaken has no such mark and is always taken over.
  if (!other.InstallerId.empty()) InstallerId = other.InstallerId;
  if (other.InstallTimestamp > 0) InstallTimestamp = other.InstallTimestamp;
  RewardTaken = other.RewardTaken;
}

int32_t RewardInformation::NotTakenCount() const {
  return int32_t(std::ranges::count(rewardedItems, false, &RewardedItem::RewardTaken));
}

void RewardInformation::Validate(const RewardTakeAnswer& answer) {
  // With a count of 0 nothing was taken, so the list stays as it is even if records came along.
  if (answer.rewardCount == 0) return;
  for (RewardedItem& item : rewardedItems) {
    // Searched from the back, so that of several records for one installation the last counts: "7"
    // untaken, then "7" taken, leaves it taken.
    const auto last = std::find_if(answer.rewards.rbegin(), answer.rewards.rend(), [&](auto& reward) {
      return reward.InstallationId == item.InstallationId;
    });
    if (last != answer.rewards.rend()) item.Validate(*last);
  }
}

// ---- What both modules do ----

Json IReferralsModule::ToJson() const { return Json::Object({{kInvitedFriends, invitedFriendsCount}}); }

void IReferralsModule::FromJson(const Json& saved) {
  // Anything but an object, such as a section that was never loaded, leaves the count alone.
  if (saved.IsObject()) invitedFriendsCount = saved[kInvitedFriends].AsInt();
}

void IReferralsModule::CountInvitedFriend() {
  // Raised before the adapter is looked at, so an invitation without analytics still counts. The
  // profile gets the total, so the next one that is reported makes up for it.
  ++invitedFriendsCount;
  if (!analytics) return;
  analytics->PostEvent("invite_friends");
  analytics->AddNumberToUserProfile("invited_friends", invitedFriendsCount);
}

// ---- With the server ----

ReferralsModule::ReferralsModule(ReferralsParameters parameters, std::string secret, std::string marker)
    : IReferralsModule(parameters),
      server(WholeAddress(parameters.Url)),
      secret(std::move(secret)),
      marker(std::move(marker)) {}

Answer<std::string> ReferralsModule::LoadLink(std::string playerId) {
  if (playerId.empty()) co_return {kLocalFailure, "Incorrect PlayerId"};
  if (HasConnectionLink()) co_return link;
  // The module can be destroyed while the request is on its way. This reference tells so
  // afterwards, before any member is touched.
  const engine::Ref<ReferralsModule> self = this;
  NetworkGetRequest request(server + "/player/get-link", Json::Object({{"player_id", playerId}}));
  const AsyncResultOf<Json> reply = co_await request.Start();
  if (!self) throw engine::Cancelled();
  if (!reply.Success()) co_return {*reply.ErrorCode, reply.ErrorMessage};
  // Kept for the next call. An empty link does not count as loaded, so it is asked for again.
  co_return link = reply.Result["link"].AsText();
}

Answer<Rewards> ReferralsModule::LoadRewardInformation(std::string playerId) {
  if (playerId.empty()) co_return {kLocalFailure, "Incorrect PlayerId"};
  const auto& time = The<Chronometer::TimeModule>();
  // With a period of 60 and a list loaded at 100, a call at 159 gets the cached list and one at
  // 160 asks again.
  if (rewardInformation && time.TotalTime() - rewardInfoLoadTime < parameters.ReloadPeriod)
    co_return rewardInformation;
  const engine::Ref<ReferralsModule> self = this;
  NetworkApiRequest request(server + "/player/get-reward-list", Json::Object({{"player_id", playerId}}));
  GameServer::Sign(request, playerId, secret);
  const AsyncResultOf<Json> reply = co_await request.Start();
  if (!self) throw engine::Cancelled();
  if (!reply.Success()) co_return {*reply.ErrorCode, reply.ErrorMessage};

  rewardInfoLoadTime = time.TotalTime();
  // A new object instead of a refilled one: whoever still holds the former list keeps it
  // unchanged. A failed request returns above and leaves the former cache in place.
  rewardInformation = std::make_shared<RewardInformation>();
  rewardInformation->rewardedItems = engine::Read<std::vector<RewardedItem>>(reply.Result["rewarded_list"]);
  for (const Json& click : reply.Result["clicked_list"].AsList())
    rewardInformation->clickTimestamps.push_back(click["click_timestamp"].AsLong());
  co_return rewardInformation;
}

Answer<RewardTakeAnswer> ReferralsModule::TakeReward(std::string playerId, std::string installationId,
                                                     std::string deal) {
  if (playerId.empty() || installationId.empty()) co_return {kLocalFailure, "Incorrect incoming data"};
  const engine::Ref<ReferralsModule> self = this;
  NetworkApiRequest request(server + "/player/take-reward-for-list",
                            Json::Object({{"player_id", playerId}, {"ids", Json::List({installationId})}}));
  // The answer proves itself with the random key, so that is the same each time too.
  const std::string randKey = GameServer::Sign(request, installationId + playerId, secret, deal);
  request.AddRequestValue("deal_id", deal);
  GameServer::AddDefaultKeys(request);
  const AsyncResultOf<Json> reply = co_await request.Start();
  if (!self) throw engine::Cancelled();
  if (!reply.Success()) co_return {*reply.ErrorCode, reply.ErrorMessage};

  const auto answer = engine::Read<RewardTakeAnswer>(reply.Result);
  // The reward count is part of the hashed text, so a reply with another count than the server
  // hashed does not match. The order of the parts must be the server's.
  const std::string proof = randKey + marker + playerId + std::to_string(answer.rewardCount) + secret;
  // Compared in upper case, whichever the server writes. This stands before the merge and the
  // counter, so a reply that fails it changes nothing.
  if (engine::ToUpper(reply.Result["out_key"].AsText()) != Utils::Security::GetMD5Hash(proof))
    co_return {kLocalFailure, "Parse server answer error"};
  // Callers share this object with the cache, so a list they already show learns of the taken
  // reward too.
  if (rewardInformation) rewardInformation->Validate(answer);
  CountInvitedFriend();
  co_return answer;
}

// ---- Without one ----

Answer<std::string> ReferralsModuleMock::LoadLink(std::string) {
  co_return link = "https://invite.example/mock";
}

// Nothing is cached here: each call draws a new list, which may be empty.
Answer<Rewards> ReferralsModuleMock::LoadRewardInformation(std::string) {
  const auto rewards = std::make_shared<RewardInformation>();
  for (int32_t left = Draw(0, 10); left > 0; --left) rewards->rewardedItems.push_back(MadeUpInstall(""));
  for (int32_t left = Draw(0, 5); left > 0; --left) rewards->clickTimestamps.push_back(SomeTimeLastWeek());
  co_return rewards;
}

Answer<RewardTakeAnswer> ReferralsModuleMock::TakeReward(std::string, std::string installationId,
                                                         std::string) {
  RewardTakeAnswer answer{.rewardCount = Draw(1, 8)};
  // As many records as the count says, all for the installation asked about.
  for (int32_t i = 0; i < answer.rewardCount; ++i) answer.rewards.push_back(MadeUpInstall(installationId));
  CountInvitedFriend();
  co_return answer;
}

}  // namespace Tovaru::Referrals
