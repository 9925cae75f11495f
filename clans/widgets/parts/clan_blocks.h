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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("userCanJoinClanMarker", self.userCanJoinClanMarker, {.required = true});
    field("userCanJoinClanMoveMark", self.userCanJoinClanMoveMark);
    field("playerClanMarker", self.playerClanMarker);
    field("playerMark", self.playerMark);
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("clanBlockMarkController", self.clanBlockMarkController);
    field("titleText", self.titleText, {.required = true});
    field("placeText", self.placeText, {.required = true});
    field("scoreText", self.scoreText, {.required = true});
    field("userAmountText", self.userAmountText, {.required = true});
    field("privacyMarker", self.privacyMarker, {.required = true});
    field("countryText", self.countryText);
    field("countryFlag", self.countryFlag);
    field("medals", self.medals);
    field("iconView", self.iconView, {.required = true});
    field("scoreImage", self.scoreImage, {.required = true});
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("image", self.image, {.required = true});
    field("countryNameText", self.countryNameText);
  }

 private:
  engine::Ref<GameCore::AddressableSpriteView> image;
  engine::Ref<engine::ui::Label> countryNameText;
};

}  // namespace Tovaru::Clans
