#pragma once
#include "clans/core/clan_core.h"
#include "engine/ui/label.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"

namespace Tovaru::Clans {

// Says of a clan that it is the player's, or that he could join it. Its moving marks come in from the right.
class ClanBlockMarkController final : public engine::Component {
 public:
  void SetData(bool isOwn, bool canJoin, bool canShowUserMark);
  void UpdateViews();  // the moving marks are gone at once
  void ShowUserClanMoveMark() { MoveOwnMark(true, false); }
  void HideUserClanMoveMark(bool force = false) { MoveOwnMark(false, force); }
  void ShowUserCanJoinClanMark(bool force = false) { MoveJoinMark(true, force); }
  void HideUserCanJoinClanMark(bool force = false) { MoveJoinMark(false, force); }

  static void Fields(auto& self, auto& field) {
    field("userCanJoinClanMarker", self.userCanJoinClanMarker);
    field("userCanJoinClanMoveMark", self.userCanJoinClanMoveMark, {.optional = true});
    field("playerClanMarker", self.playerClanMarker, {.optional = true});
    field("playerMark", self.playerMark, {.optional = true});
    field("movingMarker", self.movingMarker);
  }

 private:
  void MoveOwnMark(bool in, bool force);
  void MoveJoinMark(bool in, bool force);

  engine::Ref<engine::Object> userCanJoinClanMarker, userCanJoinClanMoveMark, playerClanMarker, playerMark;
  bool movingMarker = false;
  bool isUserClan = false, canJoinClan = false;
};

// One clan in a row: "clans/widgets/clan_block".
class ClanBlockViewController : public engine::Component {
 public:
  void SetData(ClanPtr shown, int64_t itsPlace, double itsScore);  // a place below 1 is unknown
  void UpdateViews();
  const ClanPtr& Clan() const { return clan; }
  ClanBlockMarkController* Marks() const { return clanBlockMarkController.Get(); }

  static void Fields(auto& self, auto& field) {
    field("clanBlockMarkController", self.clanBlockMarkController, {.optional = true});
    field("titleText", self.titleText);
    field("placeText", self.placeText);
    field("scoreText", self.scoreText);
    field("userAmountText", self.userAmountText);
    field("privacyMarker", self.privacyMarker);
    field("countryText", self.countryText, {.optional = true});
    field("countryFlag", self.countryFlag, {.optional = true});
    field("medals", self.medals);
    field("iconView", self.iconView);
    field("scoreImage", self.scoreImage);
  }

 private:
  void ShowPlace();

  engine::Ref<ClanBlockMarkController> clanBlockMarkController;
  engine::Ref<engine::ui::Label> titleText, placeText, scoreText, userAmountText, countryText;
  engine::Ref<engine::Object> privacyMarker;
  engine::Ref<GameCore::AddressableSpriteView> countryFlag;
  std::vector<engine::Ref<engine::Object>> medals;  // for the first places, instead of their numbers
  engine::Ref<GameServer::PredefinedIconView> iconView;
  engine::Ref<GameCore::SpritePackView> scoreImage;

  ClanPtr clan;
  int64_t place = 0;
  double score = 0;
};

// Keeps the icon view on its object showing the crest of the player's clan.
class PlayerClanIconController final : public engine::Component {
 public:
  void OnStarted() override;

 private:
  void Follow(const ClanPtr& clan);
  engine::Subscription updates;
};

// A flag with the country's name, above a ranking.
class CountryTopView final : public engine::Component {
 public:
  void SetView(const AddressableSprites::AddressableSprite& flag,
               std::optional<std::string> countryName = {});

  static void Fields(auto& self, auto& field) {
    field("image", self.image);
    field("countryNameText", self.countryNameText, {.optional = true});
  }

 private:
  engine::Ref<GameCore::AddressableSpriteView> image;
  engine::Ref<engine::ui::Label> countryNameText;
};

}  // namespace Tovaru::Clans
