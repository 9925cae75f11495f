#pragma once
#include "engine/scene/object.h"
#include "foundation/assets/addressable_sprite.h"
#include "framework/alerts/alerts.h"

namespace Tovaru::GameCore::Features::Alerts {

// A badge, newly earned or only asked about. Its description is shown as it is.
struct BadgeAlert : Alert {
  AddressableSprites::AddressableSprite BadgeIcon;
  std::string Description;
  bool NewAward;

  BadgeAlert(AddressableSprites::AddressableSprite badgeIcon, std::string description, bool newAward)
      : BadgeIcon(std::move(badgeIcon)), Description(std::move(description)), NewAward(newAward) {}
  AlertKinds Kind() const override { return AlertKinds::Default | AlertKinds::Badge; }
};

struct PlayerBadgeAlert final : BadgeAlert {
  using BadgeAlert::BadgeAlert;
};
struct ClanBadgeAlert final : BadgeAlert {
  using BadgeAlert::BadgeAlert;
};

// Offers to wear it.
struct NewPlayerBadgeAlert : Alert {
  std::string BadgeId;
  int32_t BadgeLevel;
  int32_t BadgeOffset;
  bool IsNewBadge;

  NewPlayerBadgeAlert(std::string badgeId, int32_t badgeLevel, int32_t badgeOffset, bool isNewBadge)
      : BadgeId(std::move(badgeId)),
        BadgeLevel(badgeLevel),
        BadgeOffset(badgeOffset),
        IsNewBadge(isNewBadge) {}
  AlertKinds Kind() const override { return AlertKinds::Default | AlertKinds::Badge; }
};

struct NewStickerAlert : Alert {
  std::string StickerId;
  std::string Description;

  NewStickerAlert(std::string stickerId, std::string description)
      : StickerId(std::move(stickerId)), Description(std::move(description)) {}
};

struct PerksResetAlert : Alert {
  int64_t PointsCount;
  std::string UpgradesText;
  std::string Price;
  Block<> ClickHandler;

  PerksResetAlert(int64_t pointsCount, std::string upgradesText, std::string price, Block<> clickHandler)
      : PointsCount(pointsCount),
        UpgradesText(std::move(upgradesText)),
        Price(std::move(price)),
        ClickHandler(std::move(clickHandler)) {}
};

struct ChatMentionAlert final : Alert {};

struct ClanPushAlert final : Alert {};

struct ClanPushDescriptionAlert final : Alert {};

// What these alerts show of the clans. It is found among the features; without it they show less.
class IClanAlertSource {
 public:
  using Sprite = AddressableSprites::AddressableSprite;
  virtual ~IClanAlertSource() = default;

  virtual Sprite GetLargeBadgeIcon(const NewPlayerBadgeAlert& badge) const = 0;
  virtual std::string GetBadgeDescription(const NewPlayerBadgeAlert& badge) const = 0;
  // Makes the player's own name plate there, as it would look with this badge.
  virtual void ShowPlayerWithBadge(engine::Object& place, const NewPlayerBadgeAlert& badge) = 0;
  virtual void SetActiveBadge(const std::string& id, int32_t level) = 0;

  [[nodiscard]] virtual engine::Subscription HoldStickers(Block<> onUpdated) = 0;  // loads their packs
  virtual Sprite GetStickerPicture(const std::string& id) const = 0;  // nothing before it is loaded

  virtual Sprite GetPerkPointIcon() const = 0;
};

}  // namespace Tovaru::GameCore::Features::Alerts
