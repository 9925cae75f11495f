#pragma once
#include "clans/core/clan_core.h"

namespace Tovaru::Clans {

using GameCore::Adapters::Perks::PerkData;

// Which perks there are.
class PerkCache {
 public:
  explicit PerkCache(const std::vector<PerkDefinition>& definitions);
  const std::vector<PerkData>& Perks() const { return perks; }
  const PerkData* FindById(int64_t id) const;  // or none

 private:
  std::vector<PerkData> perks;
};

// Members earn spheres, spheres make points, and a clan spends points on the levels of its perks. The server
// owns all that; this is the last known copy of it.
class PerksStorage final : public ClanModule {
 public:
  explicit PerksStorage(ClanCore& core);
  const PerksStorageConfig& Config() const { return core.Params().perksStorage; }
  const Clans::PerkCache& PerkCache() const { return cache; }

  // ---- The copy ----
  const std::vector<GamePerk>& ActivePerks() const { return saved.activePerks; }
  int64_t Perks() const { return saved.points; }  // points to spend
  int64_t MaxPerkLevel() const { return saved.maxPerkLevel; }
  int64_t Spheres() const { return saved.spheres; }
  int64_t MaxSpheres() const { return saved.maxSpheres != 0 ? saved.maxSpheres : Config().defaultMaxSpheres; }
  void UpdateActivePerks(std::vector<GamePerk> perks);
  void UpdatePerksAndSpheres(int64_t points, int64_t maxPerkLevel, int64_t spheres, int64_t maxSpheres);
  const engine::Event<>& ActivePerksUpdated() const { return activePerksUpdated; }

  bool IsNeedValidate() const;
  void TryToValidateWithServer(bool force);  // never while one runs; validates the core too
  Outcome LoadPerksAndSpheres();
  const engine::Event<>& OnValidate() const { return validated; }
  // Tells points and spheres.
  const engine::Event<int64_t, int64_t>& OnPerksAndSpheresLoaded() const { return loaded; }

  // ---- Spending ----
  bool IsUserInClan(const Clan* clan) const;  // as a member
  bool CanSpendPerk(const PerkData& data, const GamePerk& perk, const Clan* clan) const;
  bool CanSpendAnyPerk(const Clan* clan) const;
  Outcome LevelUpPerk(int64_t perkId);  // whether the points are enough, the server decides
  const engine::Event<>& OnTryLevelUpPerk() const { return levelUpSent; }
  const engine::Event<bool>& OnLevelUpPerk() const { return levelUpEnded; }  // whether it worked

  double PerksResetPrice() const { return Config().perksResetCost; }
  int64_t GetResetPointsCount() const;  // what a reset gives back
  Outcome ResetPerks();                 // says a failure in a toast
  const engine::Event<>& OnReset() const { return reset; }

  // ---- The score ----
  bool IsScoreValidated() const { return isScoreValidated; }
  void ValidateScore();    // before it is uploaded
  void InvalidateScore();  // before he joins a clan
  const engine::Event<bool>& ScoreValidated() const { return scoreValidated; }
  void SpheresGain(int64_t delta);  // counts towards a badge

  std::string SaveKey() const override { return "prksstrg"; }
  engine::Json ToJson() const override;
  void FromJson(const engine::Json& section) override { saved = engine::Read<Saved>(section); }

 private:
  struct Saved {
    Chronometer::Moment invalidateTime;  // when the copy gets stale
    std::string lastScoredToken;
    std::vector<GamePerk> activePerks;
    int64_t points = 0, maxPerkLevel = 0, spheres = 0, maxSpheres = 0;

    static void Fields(auto& self, auto& field) {
      field("inv_tm", self.invalidateTime);
      field("lst_scrd_tkn", self.lastScoredToken);
      field("actv_prk", self.activePerks);
      field("prk", self.points);
      field("mx_prk_lvl", self.maxPerkLevel);
      field("sphr", self.spheres);
      field("mxsphr", self.maxSpheres);
    }
  };

  GamePerk ActivePerk(int64_t id) const;  // at level 0 when the clan has none of it
  engine::Task<> ValidateWithServer();
  Outcome BuyReset();

  ClanCore& core;
  Clans::PerkCache cache;
  Saved saved;
  int32_t activeValidations = 0;
  bool isScoreValidated = false;
  engine::EventSource<> activePerksUpdated, validated, levelUpSent, reset;
  engine::EventSource<bool> levelUpEnded, scoreValidated;
  engine::EventSource<int64_t, int64_t> loaded;
};

// Refreshes the copy as soon as it is stale, for as long as the token lives: for a game whose perks do
// something.
[[nodiscard]] engine::Subscription PerksSync(PerksStorage& perks);

}  // namespace Tovaru::Clans
