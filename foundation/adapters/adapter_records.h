#pragma once
#include "engine/data/fields.h"
#include "foundation/assets/addressable_sprite.h"
#include "foundation/base/keys.h"

// The small records that pass between the game and the framework.

namespace Tovaru::GameCore::Adapters {

struct AdsShowResult {
  std::string Name;  // of the network
  std::string Source;
};

// Which of the usual properties an analytics event carries.
struct AdditionalProps {
  bool day = false;
  bool currentSession = false;
  bool country = false;
};

enum class PlaceOfSpendResources : int32_t {
  Default,
  UpdatePlayer,
  CreateClan,
  UpdateClan,
  BuyGlobalMessages,
  BuySticker,
  BuyPlayerBadge,
  PerksReset,
  PVPArenaEnergy,
  LuckyWheel,
  BattlePass,
  Quests,
  VersusEvent,
  Roulette,
};

class ISessionInfoProvider {
 public:
  virtual ~ISessionInfoProvider() = default;
  virtual const std::string& SessionId() const = 0;
};

}  // namespace Tovaru::GameCore::Adapters

namespace Tovaru::GameCore::Adapters::Resources {

// Something that the members of a clan can give each other.
struct GameResource {
  int32_t type = 0;
  int64_t id = 0;
  AddressableSprites::AddressableSprite icon;
  LocalizeKey nameKey;
};

// What explains a resource to the player.
struct ResourceDependInfo {
  std::string text;
  std::vector<AddressableSprites::AddressableSprite> sprites;

  bool HasText() const { return !text.empty(); }
  bool HasSprites() const { return !sprites.empty(); }
};

}  // namespace Tovaru::GameCore::Adapters::Resources

namespace Tovaru::GameCore::Adapters::Perks {

class IClanPerkDescriptionProvider {
 public:
  virtual ~IClanPerkDescriptionProvider() = default;
  virtual std::string Description() const = 0;
};

class IClanPerkLevelDataProvider {
 public:
  virtual ~IClanPerkLevelDataProvider() = default;
  virtual int64_t GetLevelUpPrice(int32_t level) const = 0;
  virtual double GetLevelBonus(int32_t level) const = 0;
  virtual int64_t GetTotalPointsToLevel(int32_t level) const = 0;
};

struct PerkData {
  int64_t Id = 0;
  std::shared_ptr<const IClanPerkLevelDataProvider> LevelDataProvider;
  std::shared_ptr<const IClanPerkDescriptionProvider> DescriptionProvider;
  std::string IconTemplate;  // the template's address
  std::string BlockedIconText;
};

}  // namespace Tovaru::GameCore::Adapters::Perks

namespace Tovaru::GameCore {

enum class BattlePassRewardType : int32_t { NoneOrTaken, Base, Alternative };

struct BattlePassLevelInfo {
  bool IsPaid = false;  // on the paid track
  int32_t Level = 0;
};

struct BattlePassRewardInfo {
  int32_t Id = 0;
  int32_t Type = 0;
  std::string AdditionalInfo;  // JSON
  bool IsPaid = false;
};

struct DailyLoginRewardInfo {
  int32_t Id = 0;
  int32_t BaseType = 0;
  int32_t DailyLoginId = 0;
  int32_t TakenDay = 0;
  bool ForAds = false;
  std::string AdditionalInfo;  // JSON
};

}  // namespace Tovaru::GameCore

namespace Tovaru::PELX {

struct PELXPurchaseResult {
  std::string Source;  // where the purchase began
};

}  // namespace Tovaru::PELX
