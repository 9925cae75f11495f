#include "engine/core/format.h"
#include "engine/core/names.h"
#include "engine/core/text.h"
#include "services/clans/world.h"

namespace services::clans {

namespace {

constexpr size_t kLongestMessage = 300, kLongestId = 64;
constexpr int32_t kMostLines = 5;     // of a message
constexpr int64_t kMostUnread = 100;  // no screen shows more
constexpr int64_t kKeptItems = 1000;  // of each chat
constexpr int32_t kGlobalMessage = 301, kClanAdvert = 302;

// Blank lines are left out and a long list is joined, so that no message fills the chat.
std::string MessageIn(const Request& request) {
  const std::string text = request.Text("message", 0, kLongestMessage);
  std::vector<std::string> lines{""};
  for (const auto& [character, bytes] : engine::Characters(text)) {
    if (!engine::EndsLine(character)) {
      lines.back() += bytes;
    } else if (engine::Trim(lines.back()).empty()) {
      lines.back().clear();
    } else if (std::ssize(lines) < kMostLines) {
      lines.emplace_back();
    } else {
      lines.back() += ' ';
    }
  }
  if (lines.size() > 1 && engine::Trim(lines.back()).empty()) lines.pop_back();
  return engine::Join(lines, "\n");
}

std::string NeedMessage(const Request& request) {
  const std::string text = MessageIn(request);
  if (text.empty()) throw Refusal(kBadField, "The field message is missing");
  return text;
}

// Of the seeded players, who are seen nowhere else.
void NoteSeen(const World& world, const std::string& playerId, int64_t date) {
  world.db.Run(R"(UPDATE clan_members SET last_online_date = max(last_online_date, ?)
                  WHERE player_id = ? AND is_seeded)",
               date, playerId);
}

void ForgetOldItems(const World& world, int64_t room) {
  world.db.Run(R"(DELETE FROM chat_items WHERE room = ?1
                    AND id IS NOT (SELECT pinned FROM clans WHERE id = ?1)
                    AND id <= (SELECT id FROM chat_items WHERE room = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2))",
               room, kKeptItems - 1);
}

// ---- A clan's chat ----

struct Filters {
  Json hidden = Json::List(), ownOnly = Json::List();  // types
};

Filters FiltersIn(const Request& request) {
  Filters filters;
  for (int i = 0; request.Has(engine::Format("filter[{0}][type]", i)); ++i) {
    const int64_t type = request.NeedLong(engine::Format("filter[{0}][type]", i));
    const int64_t state = request.NeedLong(engine::Format("filter[{0}][state]", i));
    if (state == 0) filters.hidden.Add(type);
    if (state == 1) filters.ownOnly.Add(type);
  }
  return filters;
}

// A request that has ended leaves the chat: nobody can give to it any more.
Json ItemsFor(const World& world, const Member& reader, const Filters& filters, int64_t after, int64_t most,
              int64_t offset) {
  return world.db.Rows(R"(
      SELECT id FROM chat_items WHERE room = ? AND id > ? AND type NOT IN (SELECT value FROM json_each(?))
        AND (player_id = ? OR type NOT IN (SELECT value FROM json_each(?)))
        AND NOT EXISTS (SELECT 1 FROM clan_requests WHERE id = chat_items.id AND expires <= ?)
      ORDER BY id DESC LIMIT ? OFFSET ?)",
                       reader.clan, after, filters.hidden, reader.id, filters.ownOnly, world.now, most,
                       offset);
}

Json ItemAnswer(const World& world, const Json& id) {
  Json item = world.db.Row("SELECT id, player_id, date, type, info FROM chat_items WHERE id = ?", id);
  if (item["type"] == Json(ChatType::ResourceRequest)) {
    item.Set("info", world.db.Row(R"(SELECT CAST(id AS TEXT) AS request_id, resource_type, resource_id, value,
                                       cur_value FROM clan_requests WHERE id = ?)",
                                  id));
  }
  return item;
}

Json MarksOf(const World& world, const Member& member) {
  return world.db.Row("SELECT last_entry, read_up_to FROM clan_members WHERE player_id = ?", member.id);
}

// What his filters hide counts as read too, or he could never get rid of it.
void MarkRead(const World& world, const Member& reader, int64_t newestSent) {
  const int64_t newest =
      world.db.Value("SELECT max(id) FROM chat_items WHERE room = ?", reader.clan).AsLong();
  world.db.Run(R"(UPDATE clan_members SET last_entry = max(last_entry, ?1), read_up_to = ?2
                  WHERE player_id = ?3 AND (last_entry < ?1 OR read_up_to < ?2))",
               newestSent, newest, reader.id);
}

Json GetTimeline(const World& world, const Request& request) {
  const Member reader = world.Arrive(request.Need("player_id"));
  reader.NeedIn(request.NeedLong("clan_id"), Role::Member, kNotInChat);
  const Filters filters = FiltersIn(request);
  const int64_t offset = PageOffset(request), lastEntry = MarksOf(world, reader)["last_entry"].AsLong();
  const Json page = ItemsFor(world, reader, filters, 0, kPageSize, offset);
  Json timeline = Json::List();
  for (const Json& row : page.AsList()) timeline.Add(ItemAnswer(world, row["id"]));
  if (offset == 0) MarkRead(world, reader, page[0]["id"].AsLong());
  return Json::Object(
      {{"timeline", timeline},
       {"sticked", ItemAnswer(world, world.db.Value("SELECT pinned FROM clans WHERE id = ?", reader.clan))},
       {"filtered_count", ItemsFor(world, reader, filters, lastEntry, kMostUnread, 0).Size()}});
}

Json Pin(const World& world, const Request& request, const Member& sender) {
  sender.NeedIn(world.NeedClan(request, "clan_id"), Role::Moderator);
  const int64_t changed = world.db.Run(
      "UPDATE clans SET pinned = ?1 WHERE id = ?2 AND id = (SELECT room FROM chat_items WHERE id = ?1)",
      request.NeedLong("timeline_id"), sender.clan);
  return Outcome(changed > 0);
}

Json Unpin(const World& world, const Request& request, const Member& sender) {
  sender.NeedIn(world.NeedClan(request, "clan_id"), Role::Moderator);
  world.db.Run("UPDATE clans SET pinned = NULL WHERE id = ?", sender.clan);
  return Outcome(true);
}

Json SendMessage(const World& world, const Request& request, const Member& sender) {
  const std::string text = NeedMessage(request);
  sender.Need(Role::Member, kNotInChat);
  Json info = request.Text("mentioned_player").empty()
                  ? Json::Object()
                  : MentionOf(world, sender.clan, request.Long("mentioned_message_id"));
  Post(world, sender.clan, ChatType::Message, sender.id, info.Set("message", text), world.now);
  return Outcome(true, "sent_successful");
}

Json SendSticker(const World& world, const Request& request, const Member& sender) {
  const Json info = Json::Object({{"sticker_id", NeedText(request, "sticker_id", kLongestId)}});
  sender.Need(Role::Member, kNotInChat);
  Post(world, sender.clan, ChatType::Sticker, sender.id, info, world.now);
  return Outcome(true);
}

Json SendBadge(const World& world, const Request& request, const Member& sender) {
  const Json info = Json::Object({{"badge_id", NeedText(request, "badge_id", kLongestId)},
                                  {"level", NeedWithin(request, "level", 0, INT32_MAX)}});
  sender.Need(Role::Member, kNotInClan);
  Post(world, sender.clan, ChatType::PlayerBadge, sender.id, info, world.now);
  return Outcome(true);
}

// ---- The global chat ----

std::string NeedCountry(const Request& request) {
  request.Need("country");
  return CountryIn(request, "country");
}

Json AdvertOf(const World& world, int64_t clanId, const Json& text) {
  const Json clan = ClanAnswer(world, clanId);
  Json advert = Json::Object({{"text", text}, {"clan_id", clanId}, {"icon", clan["icon"].Write()}});
  for (const char* key : {"title", "country", "amount_users", "local_place", "join_requirement"})
    advert.Set(key, clan[key]);
  return advert;
}

// A message shows the clan that its author is in now. An advert keeps its clan, and goes with it.
Json GlobalItemAnswer(const World& world, const Json& row) {
  const Member author = world.MemberOf(row["player_id"].Text());
  const int64_t advertised = row["advertised"].AsLong();
  const int64_t clanId = advertised != 0 ? advertised : author.Is(Role::Member) ? author.clan : 0;
  Json item = Json::Object(
      {{"id", row["id"]},
       {"player_id", author.id},
       {"date", row["date"]},
       {"type", row["type"]},
       {"message", advertised != 0 ? AdvertOf(world, advertised, row["info"]["message"]) : row["info"]}});
  if (clanId == 0) return item;
  const Json clan = world.db.Row("SELECT title, icon, is_deleted FROM clans WHERE id = ?", clanId);
  item.Set("clan_id", clanId).Set("clan_title", clan["title"]).Set("clan_icon", clan["icon"].Write());
  return item.Set("clan_deleted", clan["is_deleted"]);
}

Json GlobalPage(const World& world, const Json& rows) {
  Json messages = Json::List();
  for (const Json& row : rows.AsList()) messages.Add(GlobalItemAnswer(world, row));
  return Json::Object({{"messages", messages}});
}

Json ReadAll(const World& world, const Request& request, const Member&) {
  return GlobalPage(world,
                    world.db.Rows("SELECT * FROM chat_items WHERE room = 0 ORDER BY id DESC LIMIT ? OFFSET ?",
                                  kPageSize, PageOffset(request)));
}

Json ReadRegion(const World& world, const Request& request, const Member&) {
  return GlobalPage(
      world, world.db.Rows("SELECT * FROM chat_items WHERE country = ? ORDER BY id DESC LIMIT ? OFFSET ?",
                           NeedCountry(request), kPageSize, PageOffset(request)));
}

Json SendGlobal(const World& world, const Request& request, const Member& sender) {
  PostGlobal(world, sender.id, NeedCountry(request), NeedMessage(request), 0, world.now);
  return Outcome(true);
}

Json SendAdvert(const World& world, const Request& request, const Member& sender) {
  const std::string text = MessageIn(request);
  sender.Need(Role::Member, kNotInChat);
  PostGlobal(world, sender.id, NeedCountry(request), text, sender.clan, world.now);
  return Outcome(true);
}

}  // namespace

// What seeded players have done is posted late. It never gets a date before that of the item above it.
int64_t Post(const World& world, int64_t clan, ChatType type, const std::string& playerId, const Json& info,
             int64_t date) {
  const Json latest =
      world.db.Value("SELECT date FROM chat_items WHERE room = ? ORDER BY id DESC LIMIT 1", clan);
  date = std::max(date, latest.AsLong());
  NoteSeen(world, info.Has("admin_id") ? info["admin_id"].Text() : playerId, date);
  ForgetOldItems(world, clan);
  return world.db
      .Value("INSERT INTO chat_items (room, type, player_id, date, info) VALUES (?, ?, ?, ?, ?) RETURNING id",
             clan, type, playerId, date, info)
      .AsLong();
}

// The text is the server's own, so nobody can put words into another's mouth. The id 0 says that it is gone.
Json MentionOf(const World& world, int64_t clan, int64_t messageId) {
  const Json item =
      world.db.Row("SELECT player_id, info FROM chat_items WHERE id = ? AND room = ? AND type = ?", messageId,
                   clan, ChatType::Message);
  if (item.IsNull()) return Json::Object({{"mentioned_message_id", 0}});
  return Json::Object({{"mentioned_player_id", item["player_id"]},
                       {"mentioned_message_id", messageId},
                       {"mentioned_message", item["info"]["message"]}});
}

void PostGlobal(const World& world, const std::string& playerId, const std::string& country,
                const std::string& text, int64_t advertisedClan, int64_t date) {
  NoteSeen(world, playerId, date);
  ForgetOldItems(world, 0);
  world.db.Run(R"(INSERT INTO chat_items (room, type, player_id, date, info, country, advertised)
                  VALUES (0, ?, ?, ?, ?, ?, ?))",
               advertisedClan != 0 ? kClanAdvert : kGlobalMessage, playerId, date,
               Json::Object({{"message", text}}), country, advertisedClan);
}

// His own items are no news to him, an application has no row in the chat, and what the world has said is old
// after a day.
void AddUnread(const World& world, const Member& member, int64_t lastGlobalId, Json& mainInfo) {
  auto unread = [&](int64_t room, int64_t after, int64_t date) {
    return world.db.Value(R"(SELECT count(*) FROM (SELECT 1 FROM chat_items
                               WHERE room = ? AND id > ? AND date > ? AND player_id != ? AND type != ?
                                 AND NOT EXISTS (SELECT 1 FROM clan_requests
                                                 WHERE id = chat_items.id AND expires <= ?) LIMIT ?))",
                          room, after, date, member.id, ChatType::JoinRequest, world.now, kMostUnread);
  };
  const Json marks = MarksOf(world, member);
  mainInfo.Set("last_entry", marks["last_entry"].AsLong());
  mainInfo.Set("unread",
               member.Is(Role::Member) ? unread(member.clan, marks["read_up_to"].AsLong(), 0) : Json(0));
  mainInfo.Set("unread_chat_count", unread(0, lastGlobalId, world.now - kSecondsInDay));
}

void AddChats(Commands& commands) {
  commands.Signed("/clan/get-timeline", {"player_id", "clan_id"}, GetTimeline);
  commands.FromPlayer("/clan/stick-timeline", Pin);
  commands.FromPlayer("/clan/unstick-timeline", Unpin);
  commands.FromPlayer("/clan-user/send-message", SendMessage);
  commands.FromPlayer("/clan-user/send-sticker", SendSticker);
  commands.FromPlayer("/clan-user/send-badge", SendBadge);
  commands.FromPlayer("/chat/send", "player_id", {"player_id", "country"}, SendGlobal);
  commands.FromPlayer("/chat/send-clan", SendAdvert);
  commands.FromPlayer("/chat/read-all", ReadAll);
  commands.FromPlayer("/chat/read-region", "player_id", {"player_id", "country"}, ReadRegion);
}

}  // namespace services::clans
