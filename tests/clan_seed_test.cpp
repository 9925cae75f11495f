// The clan server and the game have files of their own, which must agree.
#include <gmock/gmock.h>

#include "engine/data/content.h"
#include "game/core/configs/common.h"
#include "services/clans/seed.h"

namespace services {
namespace {

using engine::Json;

// Puts the server's seed beside the game's own configuration, and gtest builds a fresh pair for
// every test. Members are built in the order of their declaration, so the context has to stay
// above the configs, whose reading goes through engine::The.
struct ClanSeedTest : testing::Test {
  static Json Read(const std::string& path) { return engine::The<engine::Content>().ReadJson(path); }
  // Compares ids as text, so a number from the seed can be held against the form the config uses.
  // The result points into the caller's list, which has to outlive it, and is null when no record
  // has the id.
  static const Json* Find(const Json& records, const Json& id) {
    const auto at =
        std::ranges::find(records.AsList(), id.AsText(), [](auto& one) { return one["id"].AsText(); });
    return at == records.AsList().end() ? nullptr : &*at;
  }
  // What the chats' items of one kind carry.
  std::vector<Json> Seeded(ChatType type) const {
    std::vector<Json> infos;
    for (const ClanSeed::Clan& clan : seed.clans) {
      for (const ClanSeed::ChatItem& item : clan.chat) {
        if (item.type == type) infos.push_back(item.info);
      }
    }
    return infos;
  }

  engine::Context context;
  const ClanSeed seed = ClanSeed::Load();
  const Json clans = Read("config/features/clans.json")["configuration"];
  const Json params = Read("config/remote/clans_defaults.json");
};

TEST_F(ClanSeedTest, ItsLimitsAreThoseOfTheGame) {
  const Json versus = Read("config/remote/clans_versus_config.json");
  // Each buy has its own price in the game's list: with three prices the seed has to grant exactly
  // three buys.
  EXPECT_EQ(size_t(seed.versus.buysLeft), versus["versus_time"]["time_energy_prices"].Size());
  EXPECT_EQ(seed.limits.giftsPerRequest, params["warehouse"]["resource_donation_max_count"].AsInt());
  for (const ClanSeed::Clan& clan : seed.clans)
    EXPECT_LE(clan.requirement, clans["maxScoreInviteRequirement"].AsDouble()) << clan.title;
}

TEST_F(ClanSeedTest, ItsMapIsThatOfTheGame) {
  const Json points = Read("config/remote/clans_versus_config.json")["points"];
  const Json ids = Read(clans["clanEvents"].Text())["eventViewConfig"]["mapPointIds"];
  EXPECT_EQ(seed.versus.pointsScore.size(), points.Size());
  EXPECT_EQ(seed.versus.pointBonus.size(), points.Size());
  // Ends the test on a mismatch, because the loop below indexes ids by the number of points.
  ASSERT_EQ(ids.Size(), points.Size());
  // Ids count from 1, so a boss point equal to the number of points is the last one. A negative
  // one would become huge as size_t and fail here.
  EXPECT_LE(size_t(seed.versus.bossPoint), points.Size());
  for (size_t i = 0; i < points.Size(); ++i) {
    const auto id = int32_t(i + 1);
    SCOPED_TRACE(id);
    EXPECT_EQ(ids[i].AsInt(), id);
    EXPECT_EQ(points[i]["is_boss_point"].AsBool(), id == seed.versus.bossPoint);
    // Adds up what a battle yields when no wave is lost. The total has to be above zero and within
    // mostBattleScore: waves of 1, 1 and 2 stars need a limit of at least 4.
    int32_t stars = 0;
    for (const Json& wave : points[i]["location"]["waves"].AsList()) {
      for (const Json& reward : wave["rewards"].AsList()) {
        if (reward["currency"] == Json(Tovaru::Game::CurrencyType::VersusStars))
          stars += reward["amount"].AsInt();
      }
    }
    EXPECT_GT(stars, 0);
    EXPECT_LE(stars, seed.versus.mostBattleScore) << "The server would refuse a perfect battle";
  }
}

TEST_F(ClanSeedTest, ItsIconsPerksAndStickersExist) {
  const Json& perks = clans["perksConfig"]["perks"];
  for (const int64_t id : seed.perks.ids) EXPECT_TRUE(Find(perks, id)) << id;
  for (const Json& info : Seeded(ChatType::PerkSpent))
    EXPECT_TRUE(Find(perks, info["perk_id"])) << info.Write();
  for (const ClanSeed::Clan& clan : seed.clans) {
    // The icon is an index into the list, hence strictly less: ten icons allow 0 to 9.
    EXPECT_LT(size_t(clan.icon), clans["clanIcons"]["icons"].Size()) << clan.title;
    for (const auto& [id, level] : clan.perks)
      EXPECT_TRUE(Find(perks, id) && level <= seed.perks.mostLevel) << id;
  }
  Json stickers;
  for (const Json& pack : params["sticker_pack_bundles_info"].AsList()) {
    const Json config = Read(pack["local_path"].Text() + "/config.json");
    for (const Json& sticker : config["stickers"].AsList()) stickers.Add(sticker);
  }
  for (const Json& info : Seeded(ChatType::Sticker))
    EXPECT_TRUE(Find(stickers, info["sticker_id"])) << info.Write();
}

TEST_F(ClanSeedTest, ItsBadgesExistWithTheirLevels) {
  // Maps a badge's id to how many levels it has, for clans' and players' badges together. Looking
  // up an unknown id adds it with 0, so a seeded badge of level 1 that neither config knows fails
  // the checks below.
  std::map<std::string, int64_t> levels;
  for (const char* path : {"config/clans/clan_badges.json", "config/clans/player_badges.json"}) {
    const Json groups = Read(path);
    for (const auto& [name, group] : groups.AsObject()) {
      for (const Json& badge : group["badgesConfig"].AsList())
        levels[badge["id"].Text()] = std::ssize(badge["levelData"].AsList());
    }
  }
  EXPECT_EQ(seed.versus.victoryBadgeLevels, levels[seed.versus.victoryBadge]);
  for (const ClanSeed::Clan& clan : seed.clans) {
    for (const auto& [id, level] : clan.badges) EXPECT_LE(level, levels[id]) << id;
  }
  for (const ChatType type : {ChatType::PlayerBadge, ChatType::ClanBadge}) {
    for (const Json& info : Seeded(type))
      EXPECT_LE(info["level"].AsInt(), levels[info["badge_id"].Text()]) << info.Write();
  }
}

TEST_F(ClanSeedTest, SeededPlayersAskForWhatTheGameWouldAskFor) {
  const Json packs = Read("config/remote/clans_warehouse_config.json")["resource_packs"];
  // A copy, since the seed is const and the requests already in the chats are checked together
  // with the habitual wishes.
  std::vector<ClanSeed::Resource> wishes = seed.habits.wishes;
  for (const Json& info : Seeded(ChatType::ResourceRequest))
    wishes.push_back(engine::Read<ClanSeed::Resource>(info));
  for (const ClanSeed::Resource& wish : wishes) {
    const Json* pack = Find(packs, wish.id);
    ASSERT_TRUE(pack) << wish.id;
    EXPECT_EQ((*pack)["resource"]["reward_type"], Json(wish.type));
    EXPECT_EQ((*pack)["resource"]["amount"], Json(wish.value));
  }
}

}  // namespace
}  // namespace services
