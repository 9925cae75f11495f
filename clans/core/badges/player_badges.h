#pragma once
#include "clans/core/badges/badges_storage.h"
#include "clans/core/configuration.h"
#include "clans/core/modules/module_roles.h"
#include "clans/core/results.h"

namespace Tovaru::Clans::Badges {

class PlayerBadgesCodeAdapter;

// The file that the clans' configuration names as "playerBadgesConfig". The badges of a module that is
// switched off do not exist.
struct UserBadgePackConfig {
  CoreBadgesConfig playerBadgesConfig, eventsBadgesConfig, warehouseBadgesConfig, perksBadgesConfig;
  CoreBadgesConfig buyAbleBadgesConfig;
  std::string namePlate;  // the template of an IBadgePlate

  static void Fields(auto& self, auto& field) {
    field("playerBadgesConfig", self.playerBadgesConfig);
    field("eventsBadgesConfig", self.eventsBadgesConfig);
    field("warehouseBadgesConfig", self.warehouseBadgesConfig);
    field("perksBadgesConfig", self.perksBadgesConfig);
    field("buyAbleBadgesConfig", self.buyAbleBadgesConfig);
    field("namePlate", self.namePlate);
  }
};

// The player's name as it would look with a badge.
class IBadgePlate {
 public:
  virtual ~IBadgePlate() = default;
  virtual void SetData(AddressableSprite badgeIcon) = 0;
};

// The player's own badges. Their records are the game's, which gets every change; saved here are only the
// levels that his clan has yet to hear of.
class PlayerBadgesStorage final : public IBadgesStorage, public IPlayerBadges {
 public:
  enum BuyError : int64_t { kNoId = 1, kUnknownBadge = 3, kMaximumLevel = 4, kNoPrice = 5 };

  explicit PlayerBadgesStorage(ClanCore& core);
  ~PlayerBadgesStorage() override;

  const BadgeParams& Params() const { return params; }
  bool GameConnected() const { return gameConnected; }
  const engine::Event<>& OnBadgesInitialized() const { return initialized; }
  const std::vector<PlayerBadge>& BadgeList() const { return badgeList; }
  const IBadge* FindBadgeById(const std::string& id) const override;
  const CoreBadgeDataContainer& BadgeDataContainer() const override {
    return IBadgesStorage::BadgeDataContainer();
  }
  const engine::Event<>& OnBadgesUpdate() const override { return updated; }
  void UpdateBadges() override;
  void ShowBadgeAlert(const std::string& id, int32_t level, bool isNew = false) const override;

  const Badges::ActiveBadge& ActiveBadge() const { return activeBadge; }  // without an id: none
  void SetActiveBadge(const std::string& id, int32_t level) override;
  // Adds to the progress, or sets it. Levels are never taken back.
  void UpdateBadgeProgress(const std::string& id, double progress, bool isDeltaProgress);
  Outcome BuyBadge(std::string id);  // its next level
  void ResetBadge(const std::string& id);
  void UnblockPeriodicCheck();

  // ---- What he earns them with ----
  void UpdateLifeTimeBadgeProgress();
  void UpdateTotalMessagesBadgeProgress() override;
  void UpdateClanCreatedBadgeProgress() override;
  void UpdateBecameModeratorBadgeProgress() override;
  void UpdateRequestBadgeProgress() override;
  void UpdateRequestAnswerBadgeProgress() override;
  void UpdatePerksXpGainProgress(int64_t gainedSpheres) override;
  void IncrementEventsEnterProgress();  // he has taken the reward of an event
  void IncrementEventTopProgress();     // and had the most points in it
  void UpdateEventsEnterProgress(double progress);
  void UpdateEventTopProgress(double progress);
  // The arena's badges exist only in a game that brings them.
  void UpdatePVPArenaSeasonProgress(int32_t seasonId);
  void UpdatePVPArenaTopLeagueProgress();
  bool TopLeagueBadgeUnlocked() const;
  AddressableSprite TopLeagueBadgeIcon() const;

  AddressableSprite GetLargeBadgeIcon(const NewPlayerBadgeAlert& badge) const override;
  std::string GetBadgeDescription(const NewPlayerBadgeAlert& badge) const override;
  void ShowPlayerWithBadge(engine::Object& place, const NewPlayerBadgeAlert& badge) override;

  std::string SaveKey() const override { return "plrbdgs"; }
  void OnGameConnected() override;
  engine::Json ToJson() const override;
  void FromJson(const engine::Json& section) override;

 private:
  using Report = Badges::ActiveBadge;  // a level that the clan is told of

  int32_t LevelOf(const std::string& id) const;
  PlayerBadge& Record(const std::string& id);
  void Announce(const GameBadge& definition, int32_t level);
  Outcome Tell(Report report);
  engine::Task<> Send(Report report);
  engine::Task<> Resend();
  engine::Task<> CheckRegularly();
  void CheckBadges();

  BadgeParams params;
  UserBadgePackConfig pack;
  Badges::ActiveBadge activeBadge;
  std::vector<PlayerBadge> badgeList;
  std::vector<Report> notApplied;
  bool firstLaunchProcessed = false;
  bool periodicCheckBlocked, gameConnected = false, isResending = false;
  engine::CancelSource checks;
  engine::EventSource<> initialized;
  std::unique_ptr<PlayerBadgesCodeAdapter> codes;
};

}  // namespace Tovaru::Clans::Badges
