/*
 * Fills a new database with clans, their members and chats, free players, a world chat and clan
 * battles, all taken from the seed. The seed gives times as distances from now, so the history
 * looks equally fresh whenever it is planted. The order matters: players are marked as seeded
 * before they are enrolled, members are there before their chat is written, and the world chat
 * comes last because its adverts look up the author's clan.
 */
#include "engine/data/content.h"
#include "services/clans/world.h"

namespace services {

// The parameter has no name because its type alone picks this table.
engine::NameTable<ChatType> EnumNames(ChatType) {
  using enum ChatType;
  return {{"kicked", UserKicked},     {"applied", JoinRequest},
          {"joined", JoinConfirmed},  {"request", ResourceRequest},
          {"promoted", UserPromoted}, {"demoted", UserDemoted},
          {"message", Message},       {"left", UserLeft},
          {"accepted", UserAccepted}, {"administration", Administration},
          {"leaders", NewLeader},     {"duel", Duel},
          {"sticker", Sticker},       {"perk_points", PerkPoints},
          {"perk_spent", PerkSpent},  {"player_badge", PlayerBadge},
          {"clan_badge", ClanBadge}};
}

ClanSeed ClanSeed::Load() {
  auto& content = engine::The<engine::Content>();
  auto seed = content.ReadRecord<ClanSeed>("servers/clans.json");
  // If the defaults cannot be parsed, requestEvery keeps the value from the clan seed.
  const auto served = engine::Json::TryParse(content.Read("config/remote/clans_defaults.json"));
  if (served) seed.limits.requestEvery = (*served)["warehouse"]["block_request_interval"].AsLong();
  return seed;
}

namespace clans {

namespace {

// None for an id that the game server has not seeded: a mistake in the seed costs only that player.
std::optional<Player> TakeSeededPlayer(const World& world, const std::string& id) {
  std::optional<Player> player = world.players.Find(id);
  // The insert changes nothing for an id that is already there, so a player listed twice gets only
  // his first place.
  const bool isNew = player && world.db.Run("INSERT OR IGNORE INTO clan_seeded_players VALUES (?)", id);
  return isNew ? player : std::nullopt;
}

void PlantMembers(const World& world, int64_t id, const ClanSeed::Clan& clan) {
  int64_t count = 0;
  for (const std::string& playerId : clan.members) {
    const std::optional<Player> player = TakeSeededPlayer(world, playerId);
    if (!player) continue;
    // Count passes over players who were not found, so if the first listed is missing, the next
    // one becomes the administrator.
    const Role role = count == 0 ? Role::Administrator : count == 1 ? Role::Moderator : Role::Member;
    // Spreads the joining evenly from the founding on: four members of a clan founded 1000 ago
    // joined 1000, 750, 500 and 250 ago.
    const int64_t ago = clan.ago - clan.ago * count++ / std::ssize(clan.members);
    Enrol(world, {playerId, id, role}, player->score, world.now - ago);
  }
  // Each member gets the full number, so the clan's sum is that times its members.
  world.db.Run("UPDATE clan_members SET spheres = ? WHERE clan_id = ?", clan.spheres, id);
  Recount(world, id);
}

int64_t PlantItem(const World& world, int64_t clan, const ClanSeed::ChatItem& item, int64_t lastMessage) {
  const int64_t date = world.now - item.ago;
  if (item.type == ChatType::ResourceRequest) {
    // A request is opened like any other and then set to what it has already collected. Moving
    // last_ask to its date makes the next one by Ask wait its full time from there.
    const int64_t id = AskFor(world, {item.player, clan}, engine::Read<ClanSeed::Resource>(item.info), date);
    world.db.Run("UPDATE clan_requests SET cur_value = ? WHERE id = ?", item.info["cur_value"].AsDouble(),
                 id);
    world.db.Run("UPDATE clans SET last_ask = ? WHERE id = ?", date, clan);
    return id;
  }
  // Moves the joining to the date of the chat item, so that the chat and the member list agree.
  if (item.type == ChatType::JoinConfirmed || item.type == ChatType::UserAccepted)
    world.db.Run("UPDATE clan_members SET date_clan_join = ? WHERE player_id = ? AND clan_id = ?", date,
                 item.player, clan);
  // The seed's own fields go in after the mention of the last message.
  Json info = item.isAnswer ? MentionOf(world, clan, lastMessage) : Json::Object();
  for (const auto& [name, value] : item.info.AsObject()) info.Set(name, value);
  return Post(world, clan, item.type, item.player, info, date);
}

void PlantClan(const World& world, const ClanSeed::Clan& clan) {
  const ClanForm form{clan.title,    clan.description,
                      clan.country,  Json::Object({{"t", 0}, {"id", clan.icon}}),
                      clan.isPublic, clan.requirement};
  const int64_t id =
      FoundClan(world, form, clan.capacity.value_or(world.seed.limits.members), world.now - clan.ago);
  // Keeps Visit from sending free players to this clan.
  world.db.Run("UPDATE clans SET is_seeded = 1 WHERE id = ?", id);
  PlantMembers(world, id, clan);
  for (const auto& [perk, level] : clan.perks)
    world.db.Run("INSERT INTO clan_perks VALUES (?, ?, ?)", id, perk, level);
  for (const auto& [badge, level] : clan.badges)
    world.db.Run("INSERT INTO clan_badges VALUES (?, ?, ?)", id, badge, level);
  int64_t lastMessage = 0;
  for (const ClanSeed::ChatItem& item : clan.chat) {
    const int64_t itemId = PlantItem(world, id, item, lastMessage);
    // Other kinds of items do not count, so an answer refers to the last real message even when
    // somebody joined in between.
    if (item.type == ChatType::Message) lastMessage = itemId;
    if (item.isPinned) world.db.Run("UPDATE clans SET pinned = ? WHERE id = ?", itemId, id);
  }
}

}  // namespace

void Plant(const World& world) {
  // Checked apart from the clans, so a database that has clans but no battles still gets them.
  if (world.db.Row("SELECT 1 FROM clan_battles LIMIT 1").IsNull()) {
    for (const ClanSeed::ClanBattle& battle : world.seed.clanBattles) {
      const int64_t start = world.now + battle.startsAfter;
      world.db.Run(
          "INSERT OR IGNORE INTO clan_battles (start_date, end_date, personal_prizes) VALUES (?, ?, ?)",
          start, start + battle.lasts, battle.personalPrizes);
    }
  }
  // One clan of any kind, even a player's own, is enough to leave everything below unplanted.
  if (!world.db.Row("SELECT 1 FROM clans LIMIT 1").IsNull()) return;
  for (const ClanSeed::Clan& clan : world.seed.clans) PlantClan(world, clan);
  // Enrolled nowhere, these are the ones NextVisitor can send to players' clans.
  for (const std::string& id : world.seed.freePlayers) TakeSeededPlayer(world, id);
  for (const ClanSeed::GlobalItem& item : world.seed.globalChat) {
    const std::optional<Player> author = world.players.Find(item.player);
    // An author unknown to the game server costs only his own line.
    if (!author) continue;
    const int64_t advertised = item.isAdvert ? world.MemberOf(author->id).clan : 0;
    PostGlobal(world, author->id, author->country, item.text, advertised, world.now - item.ago);
  }
}

}  // namespace clans

}  // namespace services
