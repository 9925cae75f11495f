/*
 * Turns typed questions to the clan server into signed forms, and its JSON answers into typed
 * results. A method gathers its fields and sends them under a path; SendForm looks up the row of
 * that path, refuses when a needed field is empty, signs the fields and starts the request. The
 * answer then goes through ReadWith, directly or by way of Confirm, ReadAs, ReadList or
 * OnlyIfMade, and a failed request skips the reader and keeps its code and message. Readers run
 * after the method has returned, so they hold what they need by value.
 */
#include "clans/core/server/server_connection.h"

#include <charconv>

#include "clans/core/configuration.h"
#include "clans/core/model/wire.h"
#include "clans/core/server/commands.h"
#include "engine/data/settings.h"
#include "engine/platform/device.h"
#include "foundation/base/security.h"
#include "foundation/net/network_request.h"
#include "foundation/net/server_address.h"

using engine::Json;

namespace Tovaru::Clans {

namespace {

// Goes with kLocalFailure when an answer has arrived but lacks the part that the reader cannot do
// without.
constexpr const char* kUnreadable = "Parse server answer error";
// Names one deal to the server. Where the caller supplies the id, an empty one is mostly left out;
// SendBadge and GrabBattleReward make theirs from their arguments, so that repeating the call
// names the same deal.
constexpr const char* kDeal = "deal_id";

// A field that is null is left out of the form.
Json IfAny(const std::string& text) { return text.empty() ? Json() : Json(text); }

// For numbers, which have no empty value of their own: a false condition gives null, and so no
// field at all. A score of 0 with a true condition is still sent.
template <class T>
Json Only(bool isSent, T value) {
  return isSent ? Json(value) : Json();
}

// A form is flat, so the icon's record travels as JSON text inside a single field.
Json IconText(GameCore::Icon icon) { return engine::Write(icon).Write(); }

// A reader may give a failure instead of its record.
template <class T, class Reader>
Reply<T> ReadWith(Reply<Json> sending, Reader read) {
  // The task and the reader are parameters taken by value, so they live in the coroutine until the
  // answer comes. A reader that captured a local of its caller by reference would find it gone.
  const AsyncResultOf<Json> reply = co_await sending;
  // Readers may therefore count on a successful reply and need not check for one.
  if (!reply.Success()) co_return Failed<T>(reply);
  co_return AsyncResultOf<T>(read(reply.Result));
}

// Types whose fields are described as a record share the general reader; the others bring a static
// Read of their own.
template <class T>
Reply<T> ReadAs(Reply<Json> sending) {
  // The choice has to be made at compile time, since the branch not taken may not compile for T.
  if constexpr (engine::Record<T>) {
    return ReadWith<T>(std::move(sending), &Wire::Read<T>);
  } else {
    return ReadWith<T>(std::move(sending), &T::Read);
  }
}

// Clans or members.
template <class T>
Reply<std::vector<std::shared_ptr<T>>> ReadList(Reply<Json> sending, const char* key) {
  using List = std::vector<std::shared_ptr<T>>;
  // The key is a pointer to a literal, so copying it into the lambda is enough for it to outlive
  // this call. Items that are not objects are skipped, and the list may be shorter than the
  // server's.
  return ReadWith<List>(std::move(sending), [key](const Json& response) {
    List list;
    for (const Json* item : Wire::Children(response[key])) {
      if (item->IsObject()) list.push_back(T::Read(*item));
    }
    return list;
  });
}

// An answer with neither key is not a no: a created clan may come without any flag and still
// passes. When both keys are there, grabbed decides.
bool IsNo(const Json& response) {
  const Json& answer = response[response.Has("grabbed") ? "grabbed" : "successful"];
  return !answer.IsNothing() && !Wire::Flag(answer);
}

// Whoever has closed a deal gets a no for it, whatever its command answers otherwise.
Reply<Json> OnlyIfMade(Reply<Json> sending) {
  // Hands the JSON on unchanged, so that an ordinary reader can follow. Without this step that
  // reader would try to make a clan or a transition out of a bare no.
  return ReadWith<Json>(std::move(sending), [](const Json& response) -> AsyncResultOf<Json> {
    if (IsNo(response)) return Failed<Json>();
    return response;
  });
}

// A finished, successful task with an empty value, for lists of ids that are empty. The caller
// handles it like any other reply, and no request is made.
template <class T>
Reply<T> NothingToAsk() {
  return Reply<T>::Done(T());
}

// JSON would write a million as "1e+06".
Json WithoutExponent(const Json& value) {
  // Whole numbers and texts pass as they are, and so do infinity and NaN, which have no digits to
  // write out. The real 1000000.0 becomes the text 1000000, and 2.5 stays 2.5.
  if (value.GetKind() != Json::Kind::Real || !std::isfinite(value.AsDouble())) return value;
  // The largest double has 309 digits before the point, and the smallest need fewer than 330
  // characters, sign included. So to_chars cannot run out of room, and its error code is not
  // looked at.
  char digits[400];  // enough for every double
  // No terminating zero is written, so the text is cut at the returned end pointer.
  return std::string(digits,
                     std::to_chars(digits, std::end(digits), value.AsDouble(), std::chars_format::fixed).ptr);
}

// For PlayerAboutHimself the form decides: a player_id of 7 with a cur_player_id of 7 takes the
// private key, with a cur_player_id of 8 it does not.
bool SignsWithPlayerKey(const Command& command, const Json& form) {
  if (command.signature != Command::Signature::PlayerAboutHimself)
    return command.signature == Command::Signature::Player;
  return form["player_id"] == form["cur_player_id"];
}

// It is made of the very texts that are sent, so that the server comes to the same digest.
Json Sign(const Command& command, const Json& form, const std::string& playerKey) {
  using namespace Utils::Security;
  // The empty value adds no fields to the form, so the caller need not treat unsigned commands
  // apart.
  if (command.signature == Command::Signature::None) return {};
  // Drawn anew for each signature. It is also sent in the clear as rand_key, because the server
  // needs it to repeat the digest.
  const std::string randKey = GetRandKey();
  std::string text;
  // The texts are joined without separators, in the order of the row. For update-score with player
  // 7, clan 3 and score 1000000.0 this gives 731000000. Dropping WithoutExponent here would sign
  // another text than the one that is sent.
  for (std::string_view field : command.signs) text += WithoutExponent(form[field]).AsText();
  text += randKey;
  if (SignsWithPlayerKey(command, form)) text += playerKey;
  // The order is fixed: fields, random key, private key where wanted, secret. Moving one of them
  // changes the digest.
  text += engine::The<engine::Settings>().Text("clan_server_secret");
  return Json::Object({{"rand_key", randKey}, {"key", GetMD5Hash(text, MD5Format::Lower)}});
}

}  // namespace

// This is no coroutine, so an unknown path throws straight out of the call, and a refusal is a
// task that is already over. The form is complete before the request starts, so the fields are not
// needed after that.
Reply<Json> ServerConnection::SendForm(std::string_view path, const Json& fields, const Json& start) {
  const Command& command = CommandAt(path);
  for (std::string_view needed : command.needs) {
    // Null and empty text both count as missing, while the number 0 gives the text 0 and passes.
    // Methods rely on this for a null clan: they send an empty id, are refused here, and their
    // readers never touch the pointer.
    if (fields[needed].AsText().empty()) return Reply<Json>::Done(kLocalFailure, command.refusal);
  }
  // Names in signs are looked up in the command's own fields alone, so a signed value must be
  // among them and not in start or base. Without a playerKey function the private key is empty
  // text.
  const Json signature = Sign(command, fields, playerKey ? playerKey() : "");
  const Json base = Json::Object({{"os", CommonKeys::osName},
                                  {"app_version", settings.configuration.serverApiVersion},
                                  {"rev", engine::The<engine::Application>().version}});

  // The paths in the table have no leading slash, so it is added here.
  GameCore::Networking::NetworkApiRequest request(WholeAddress(settings.parameters.server) + "/" +
                                                  std::string(path));
  request.RequestTimeout = command.timeout;
  // Values pass through the same WithoutExponent as in Sign, which keeps the sent and the signed
  // texts equal.
  auto add = [&request](const Json& some) {
    for (const auto& [name, value] : some.AsObject()) request.AddRequestValue(name, WithoutExponent(value));
  };
  add(start);
  // The whole order is start, own fields, base. The signature goes in once, at one of three
  // points, since just one of these conditions can hold: before the own fields, between them and
  // base, or at the very end.
  if (command.place == Command::Place::First) add(signature);
  add(fields);
  if (command.place == Command::Place::BeforeBase) add(signature);
  add(base);
  if (command.place == Command::Place::Last) add(signature);
  return request.Start();
}

// A failed request stays a failure, and a no is a success whose result is false, so callers have
// to look at both. The key is a view into the command table, which outlives the reply.
Confirmation ServerConnection::Confirm(std::string_view path, Fields fields, const Json& start) {
  const std::string_view key = CommandAt(path).successKey;
  return ReadWith<bool>(Send(path, fields, start),
                        [key](const Json& response) { return Wire::Flag(response[key]); });
}

// ---- Clans ----

Reply<ClanPtr> ServerConnection::CreateClan(const ClanEdit& edit, const Json& gameData, Id deal) {
  // The game data is passed as start and so leads the form. A missing description is sent as empty
  // text, and the public flag as 1 or 0.
  auto sending = Send("clan/create",
                      {{"clan[player_id]", IfAny(edit.adminId)},
                       {"clan[title]", edit.Title},
                       {"clan[description]", edit.Description.value_or("")},
                       {"clan[is_public]", int32_t(edit.IsPublic)},
                       {"clan[icon]", IconText(edit.Icon)},
                       {"clan[country]", IfAny(edit.Country)},
                       {"clan[join_requirement]", edit.JoinRequirement},
                       {kDeal, IfAny(deal)}},
                      gameData);
  // The check for a no comes first, so Clan::Read sees only answers that were not refused.
  return ReadWith<ClanPtr>(OnlyIfMade(sending), &Clan::Read);
}

// Updates the caller's clan object and returns the same pointer, so whoever else holds it sees the
// change too. The reader's copy of the pointer keeps the clan alive until the answer comes.
Reply<ClanPtr> ServerConnection::UpdateClan(const ClanEdit& edit, ClanPtr clan, Id deal) {
  auto sending = Send("clan/update", {{"admin_id", IfAny(edit.adminId)},
                                      {"clan[id]", clan ? clan->Id : ""},
                                      {"clan[title]", edit.Title},
                                      {"clan[description]", engine::Write(edit.Description)},
                                      {"clan[is_public]", int32_t(edit.IsPublic)},
                                      {"clan[icon]", IconText(edit.Icon)},
                                      {"clan[country]", IfAny(edit.Country)},
                                      {"clan[join_requirement]", edit.JoinRequirement},
                                      {kDeal, IfAny(deal)}});
  return ReadWith<ClanPtr>(sending, [clan](const Json& response) -> AsyncResultOf<ClanPtr> {
    // Checked before the clan is touched: when the server does not confirm, the local clan keeps
    // its old values.
    if (!Wire::Flag(response["successful"])) return {kLocalFailure, kUnreadable};
    clan->FromJson(response["updated_clan"]);
    return clan;
  });
}

// Takes the clan first and the player second, the other way round from LeaveClan. If both are
// plain ids, the compiler will not notice a swap.
Confirmation ServerConnection::DeleteClan(Id clanId, Id playerId) {
  return Confirm("clan/delete", {{"clan_id", clanId}, {"admin_id", playerId}});
}

Reply<ClanPtr> ServerConnection::GetClan(ClanPtr clan) {
  return ReadWith<ClanPtr>(Send("clan/view", {{"id", clan ? clan->Id : ""}}), [clan](const Json& response) {
    // The badges stand beside the clan in the answer, not inside it, and are handed over
    // separately. The given object is refreshed in place.
    clan->FromJson(response["clan"], response["badges"]);
    return clan;
  });
}

Reply<std::vector<ClanPtr>> ServerConnection::GetClans(const std::vector<Id>& clanIds) {
  if (clanIds.empty()) return NothingToAsk<std::vector<ClanPtr>>();
  return ReadList<Clan>(Send("clan/get-clans", {{"ids", engine::Write(clanIds)}}), "clans");
}

Reply<std::vector<ClanPtr>> ServerConnection::SearchClan(const ClanSearch& search, double score,
                                                         int32_t page) {
  // The score is sent only for a search among clans that the player can join; otherwise the field
  // is absent, not 0.
  return ReadList<Clan>(Send("clan/search", {{"search", search.search},
                                             {"country", search.country},
                                             {"public", int32_t(search.publicOnly)},
                                             {"score", Only(search.canJoin, score)},
                                             {"page", page}}),
                        "clans");
}

Reply<TopResponse> ServerConnection::GetRecommendedClans(Id playerId, Id playerClanId, std::string country,
                                                         double score) {
  return ReadAs<TopResponse>(Send("clan/search-recommend", {{"country", IfAny(country)},
                                                            {"curuser_id", playerId},
                                                            {"score", score},
                                                            {"clan_id", IfAny(playerClanId)}}));
}

Reply<TopResponse> ServerConnection::GetTimeTop(Id playerClanId, std::string timeType, std::string country,
                                                int32_t page) {
  auto sending =
      Send("top/get-top",
           {{"type", timeType}, {"page", page}, {"clan_id", playerClanId}, {"country", IfAny(country)}});
  // This reader needs the player's clan besides the answer, which ReadAs has no way to pass.
  return ReadWith<TopResponse>(sending, [playerClanId](const Json& response) {
    return TopResponse::ReadTimeTop(response, playerClanId);
  });
}

Reply<std::vector<UserPtr>> ServerConnection::GetIncomingPlayers(Id playerId, ClanPtr clan) {
  using Users = std::vector<UserPtr>;
  auto sending = Send("clan/incoming-players", {{"admin_id", playerId}, {"clan_id", clan ? clan->Id : ""}});
  return ReadWith<Users>(sending, [clan](const Json& response) -> AsyncResultOf<Users> {
    // Without this check, a broken answer could pass for a clan that nobody wants to join.
    if (!Wire::IsCollection(response["incoming"])) return {kLocalFailure, kUnreadable};
    Users users;
    for (const auto& [id, data] : response["incoming"].AsObject()) {
      // The ids are the keys of the collection. A player whom the clan knows already is refreshed
      // in place, so the list and the clan share one object; for others a new one is made, and it
      // is not added to the clan here.
      const UserPtr known = clan->GetUser(id);
      if (known) known->FromJson(data);
      users.push_back(known ? known : ClanUser::Read(data));
    }
    return users;
  });
}

Reply<PlayersClanDataUnion> ServerConnection::GetClanShortDataByPlayerIds(const std::vector<Id>& playerIds) {
  if (playerIds.empty()) return NothingToAsk<PlayersClanDataUnion>();
  return ReadAs<PlayersClanDataUnion>(Send("clan/get-players-clans", {{"ids", engine::Write(playerIds)}}));
}

// ---- Members ----

Reply<ClanUserAnswer> ServerConnection::GetClanUser(Id playerId, Id currentPlayerId) {
  // Both ids are needed, and their equality decides whether the private key enters the signature.
  return ReadAs<ClanUserAnswer>(
      Send("clan-user/view", {{"player_id", playerId}, {"cur_player_id", currentPlayerId}}));
}

Reply<PlayerMainInfo> ServerConnection::GetUserMainInfo(Id playerId, bool needTopReward,
                                                        int64_t globalChatLastMessageId) {
  return ReadAs<PlayerMainInfo>(Send("clan-user/main-info", {{"player_id", playerId},
                                                             {"with_top_reward", int32_t(needTopReward)},
                                                             {"last_chat_id", globalChatLastMessageId}}));
}

Reply<UpdateScoreAnswer> ServerConnection::UpdateScore(Id playerId, Id clanId, double score, int64_t spheres,
                                                       int64_t weeklySpheres, const Json& gameData) {
  return ReadAs<UpdateScoreAnswer>(Send("clan-user/update-score",
                                        {{"player_id", playerId},
                                         {"clan_id", clanId},
                                         {"score", score},
                                         {"spheres_count", spheres},
                                         {"spheres_weekly_count", weeklySpheres}},
                                        gameData));
}

Confirmation ServerConnection::JoinToClan(Id playerId, Id clanId, double score, const Json& gameData) {
  return Confirm("clan-user/join-clan", {{"player_id", playerId}, {"clan_id", clanId}, {"score", score}},
                 gameData);
}

Confirmation ServerConnection::LeaveClan(Id playerId, Id clanId) {
  return Confirm("clan-user/leave-clan", {{"player_id", playerId}, {"clan_id", clanId}});
}

// In this method and the two after it, player_id is the member acted upon and admin_id the one who
// acts.
Confirmation ServerConnection::KickFromClan(Id playerId, Id moderatorId, Id clanId) {
  return Confirm("clan-user/kick-user",
                 {{"player_id", playerId}, {"admin_id", moderatorId}, {"clan_id", clanId}});
}

Confirmation ServerConnection::PromoteUser(Id playerId, Id moderatorId, Id clanId) {
  return Confirm("clan-user/promote-user",
                 {{"player_id", playerId}, {"admin_id", moderatorId}, {"clan_id", clanId}});
}

Confirmation ServerConnection::DemoteUser(Id playerId, Id moderatorId, Id clanId) {
  return Confirm("clan-user/demote-user",
                 {{"player_id", playerId}, {"admin_id", moderatorId}, {"clan_id", clanId}});
}

Confirmation ServerConnection::SwitchPushes(Id playerId, PushType pushStatus) {
  return Confirm("clan-user/accept-pushes", {{"player_id", playerId}, {"accept", pushStatus}});
}

Confirmation ServerConnection::SendBadge(Id playerId, Id badgeId, int32_t badgeLevel) {
  // Badge 12 at level 3 gives the deal "12 3". Sending the same badge and level again names the
  // same deal, and the next level a new one.
  return Confirm("clan-user/send-badge", {{"player_id", playerId},
                                          {"badge_id", badgeId},
                                          {"level", badgeLevel},
                                          {kDeal, engine::Format("{0} {1}", badgeId, badgeLevel)}});
}

Confirmation ServerConnection::PingPlayer(const PingToSend& ping) {
  return Confirm("clan-user/ping", {{"receiver_id", ping.PlayerId},
                                    {"player_id", ping.SenderId},
                                    {"clan_id", ping.ClanId},
                                    {"receiver_nick", IfAny(ping.PlayerNick)},
                                    {"sender_nick", IfAny(ping.SenderNick)}});
}

// ---- Perks ----

Reply<GetPerksAndSpheresAnswer> ServerConnection::GetPerksAndSpheres(Id playerId) {
  return ReadAs<GetPerksAndSpheresAnswer>(Send("clan/get-perks", {{"player_id", playerId}}));
}

Reply<LevelUpPerkAnswer> ServerConnection::LevelUpPerk(Id playerId, int64_t perkId) {
  // A negative id becomes null, and since the command needs perk_id, it is refused on this device.
  // Perk 0 is sent.
  return ReadAs<LevelUpPerkAnswer>(
      Send("clan/spend-perk", {{"player_id", playerId}, {"perk_id", Only(perkId >= 0, perkId)}}));
}

Confirmation ServerConnection::ResetPerks(Id playerId, Id deal) {
  return Confirm("clan/reset-perks", {{"player_id", playerId}, {kDeal, IfAny(deal)}});
}

Reply<std::vector<PlayerPerkInfo>> ServerConnection::GetUserPerksInfo(const std::vector<Id>& playerIds) {
  using Infos = std::vector<PlayerPerkInfo>;
  if (playerIds.empty()) return NothingToAsk<Infos>();
  return ReadWith<Infos>(Send("clan-user/perk-list", {{"player_ids", engine::Write(playerIds)}}),
                         [](const Json& response) { return Wire::Read<Infos>(response["players"]); });
}

// ---- Chats ----

Reply<ClanChatFeed> ServerConnection::GetTimeline(Id playerId, Id clanId, const FeedFilterSet& filters,
                                                  int32_t page) {
  Json fields = Json::Object({{"player_id", playerId}, {"clan_id", clanId}, {"page", page}});
  // The index ties a type to its state: two filters give filter[0][type], filter[0][state],
  // filter[1][type] and filter[1][state]. As the number of fields varies, the form is built by
  // hand and goes to SendForm directly.
  for (size_t i = 0; i < filters.size(); ++i) {
    fields.Set(engine::Format("filter[{0}][type]", i), filters[i].ItemType);
    fields.Set(engine::Format("filter[{0}][state]", i), filters[i].Status);
  }
  return ReadAs<ClanChatFeed>(SendForm("clan/get-timeline", fields, {}));
}

Confirmation ServerConnection::PinMessage(Id playerId, Id clanId, int64_t timelineId) {
  return Confirm("clan/stick-timeline",
                 {{"player_id", playerId}, {"clan_id", IfAny(clanId)}, {"timeline_id", timelineId}});
}

Confirmation ServerConnection::UnpinMessage(Id playerId, Id clanId) {
  return Confirm("clan/unstick-timeline", {{"player_id", playerId}, {"clan_id", IfAny(clanId)}});
}

Confirmation ServerConnection::SendMessage(const ChatMessage& message, Id deal) {
  // The id of the mentioned message is a number and cannot show by itself that there is none, so
  // HasMention decides whether it is sent.
  return Confirm("clan-user/send-message",
                 {{"player_id", message.SenderId},
                  {"sender_nick", IfAny(message.SenderNickname)},
                  {"message", message.Message},
                  {"mentioned_player", IfAny(message.MentionedPlayerId)},
                  {"mentioned_message_id", Only(message.HasMention(), message.MentionedMessageId)},
                  {kDeal, IfAny(deal)}});
}

Confirmation ServerConnection::SendSticker(Id playerId, Id stickerId, Id deal) {
  return Confirm("clan-user/send-sticker",
                 {{"player_id", playerId}, {"sticker_id", IfAny(stickerId)}, {kDeal, IfAny(deal)}});
}

Reply<GlobalChatFeed> ServerConnection::GetGlobalTimeline(Id playerId, int32_t page) {
  return ReadAs<GlobalChatFeed>(Send("chat/read-all", {{"player_id", playerId}, {"page", page}}));
}

Reply<GlobalChatFeed> ServerConnection::GetRegionTimeline(Id playerId, std::string country, int32_t page) {
  return ReadAs<GlobalChatFeed>(
      Send("chat/read-region", {{"player_id", playerId}, {"country", country}, {"page", page}}));
}

Confirmation ServerConnection::SendGlobalMessage(const ChatMessage& message, std::string country, Id deal) {
  // This command needs both country and message, so an empty one of either is refused before
  // sending. In SendClan only the country is needed besides the player.
  return Confirm("chat/send", {{"player_id", message.SenderId},
                               {"country", country},
                               {"message", message.Message},
                               {kDeal, IfAny(deal)}});
}

Confirmation ServerConnection::SendClan(Id playerId, std::string country, std::string message, Id deal) {
  return Confirm("chat/send-clan",
                 {{"player_id", playerId}, {"country", country}, {"message", message}, {kDeal, IfAny(deal)}});
}

// ---- Gifts ----

Reply<MadeRequest> ServerConnection::RequestResource(Id playerId, int32_t resourceType, int64_t resourceId,
                                                     double value, Id latest) {
  auto sending = Send("clan-user/request-resource", {{"player_id", playerId},
                                                     {"resource_type", resourceType},
                                                     {"resource_id", resourceId},
                                                     {"value", value},
                                                     {"latest_request_id", IfAny(latest)}});
  return ReadWith<MadeRequest>(sending, [](const Json& response) -> AsyncResultOf<MadeRequest> {
    // A yes carries the details of the new request, so Confirm would lose them. A no therefore
    // becomes a failure here, unlike the false that Confirm gives.
    if (!Wire::Flag(response["requested"])) return Failed<MadeRequest>();
    return Wire::Read<MadeRequest>(response);
  });
}

Reply<ResourceTransition> ServerConnection::SendResource(Id playerId, Id requestId, int32_t resourceType,
                                                         int64_t resourceId, double value, Id deal) {
  auto sending = Send("clan-user/give-resource", {{"player_id", playerId},
                                                  {"resource_type", resourceType},
                                                  {"resource_id", resourceId},
                                                  {"request_id", requestId},
                                                  {"value", value},
                                                  {kDeal, IfAny(deal)}});
  return ReadWith<ResourceTransition>(OnlyIfMade(sending), [requestId](const Json& response) {
    auto transition = Wire::Read<ResourceTransition>(response);
    // Set from the call after reading, so it names the request that was answered, whatever the
    // reply holds.
    transition.requestId = requestId;
    return transition;
  });
}

Reply<std::vector<ClanResourceRequest>> ServerConnection::CheckResources(Id playerId) {
  using Requests = std::vector<ClanResourceRequest>;
  return ReadWith<Requests>(Send("clan-user/check-resource", {{"player_id", playerId}}),
                            [](const Json& response) {
                              Requests requests;
                              // The request's id is the key and not part of its data, so it is set
                              // first and the remaining fields are read into the element already
                              // in the list.
                              for (const auto& [id, data] : response["requests"].AsObject())
                                Wire::Take(data, requests.emplace_back(ClanResourceRequest{.id = id}));
                              return requests;
                            });
}

Confirmation ServerConnection::GrabIncomingDonations(Id playerId, const std::vector<Id>& donationIds,
                                                     Id deal) {
  // One deal covers the whole batch. An empty list is not stopped here, as it is in GetClans.
  return Confirm("clan-user/grab-resources",
                 {{"player_id", playerId}, {"donations", engine::Write(donationIds)}, {kDeal, IfAny(deal)}});
}

Confirmation ServerConnection::CloseDeal(Id playerId, Id deal) {
  // Anything but an explicit no counts as a yes, even an answer with neither flag, which Confirm
  // could not express. The deal is a needed field here, so an empty one is refused and not left
  // out.
  return ReadWith<bool>(Send("clan-user/close-deal", {{"player_id", playerId}, {kDeal, deal}}),
                        [](const Json& response) { return !IsNo(response); });
}

// ---- Events ----

Reply<Json> ServerConnection::GetBattleInfo(int64_t battleId) {
  return Send("clan-user/battle-info", {{"battle_id", battleId}});
}

Reply<std::vector<UserPtr>> ServerConnection::GetBattleTopUsers(int64_t battleId) {
  return ReadList<ClanUser>(Send("clan-user/battle-top-users", {{"battle_id", battleId}}), "users");
}

Confirmation ServerConnection::GrabBattleReward(Id playerId, int64_t battleId) {
  // Battle 15 gives the deal "battle 15", so a repeated grab names the same one. The command has
  // no needed fields, so an empty player id is left out and the form still goes.
  return Confirm("clan-user/grab-battle-reward", {{"player_id", IfAny(playerId)},
                                                  {"battle_id", battleId},
                                                  {kDeal, engine::Format("battle {0}", battleId)}});
}

Reply<Json> ServerConnection::GetVersusEventInfo(Id playerId) {
  return Send("battle/get-info", {{"player_id", playerId}});
}

Reply<Json> ServerConnection::VersusEventBattleStart(Id playerId, Id battleId, bool canDecreaseEnergy) {
  // The battle's id serves as the deal too, so starting the same battle again names the same deal.
  return Send("battle/start", {{"player_id", playerId},
                               {"spend_energy", int32_t(canDecreaseEnergy)},
                               {"battle_id", IfAny(battleId)},
                               {kDeal, IfAny(battleId)}});
}

Reply<Json> ServerConnection::VersusEventBattleFinish(Id playerId, Id battleId, bool win, int32_t pointId,
                                                      int32_t score, Id deal) {
  // Points are sent one lower than the caller counts them, so 3 goes as 2. Widening before the
  // subtraction keeps the lowest int32 from overflowing. A negative score means none and is left
  // out, while 0 is sent.
  return Send("battle/finish", {{"player_id", playerId},
                                {"point_id", int64_t(pointId) - 1},
                                {"result", int32_t(win)},
                                {"energy_decreased", 1},
                                {"battle_id", IfAny(battleId)},
                                {"score", Only(score >= 0, score)},
                                {kDeal, IfAny(deal)}});
}

Reply<Json> ServerConnection::VersusEventBuyEnergy(Id playerId, Id deal) {
  // The caller gets the raw JSON, so a no is turned into a failure first; otherwise it would look
  // like a purchase.
  return OnlyIfMade(Send("battle/buy-energy", {{"player_id", playerId}, {kDeal, IfAny(deal)}}));
}

Confirmation ServerConnection::VersusEventGrabReward(Id playerId, Id deal) {
  return Confirm("battle/grab-reward", {{"player_id", playerId}, {kDeal, IfAny(deal)}});
}

Reply<Json> ServerConnection::GetEventsInfo(Id playerId) {
  return Send("events/get", {{"player_id", playerId}});
}

Confirmation ServerConnection::CheckEventsReward(int32_t eventId, Id playerId) {
  // The flag is turned round: a true got_reward gives false, so a yes means that the reward has
  // not been taken yet.
  return ReadWith<bool>(Send("events/check-reward", {{"player_id", playerId}, {"event_id", eventId}}),
                        [](const Json& response) { return !Wire::Flag(response["got_reward"]); });
}

Confirmation ServerConnection::SubmitEventsReward(int32_t eventId, Id playerId, Id deal) {
  return Confirm("events/event-reward",
                 {{"player_id", playerId}, {"event_id", eventId}, {kDeal, IfAny(deal)}});
}

}  // namespace Tovaru::Clans
