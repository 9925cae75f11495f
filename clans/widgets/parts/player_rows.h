#pragma once
#include "clans/core/model/clan.h"
#include "clans/widgets/parts/sliding_views.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"
#include "framework/backend/game_server/player_profile.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"

// What the lists of players and clans have in common.

namespace Tovaru::Clans {

// A profile without a nickname has not been loaded: he gets the temporary one, and no icon.
void ShowNameAndIcon(const GameServer::IPlayerProfile& profile, engine::ui::Label& name,
                     GameServer::PredefinedIconView& icon);

// Whether he is online and what he has gained this week; that is not said of one who stayed away for all of
// it.
void ShowActivity(const ClanUser& user, const GameServer::IPlayerProfile& profile,
                  engine::ui::Label* onlineText, engine::ui::Label& weeklyScoreText);

// One player in a list: "clans/widgets/player_row". The viewer's own row has a mark that slides in.
class PlayerRow : public engine::Component {
 public:
  void Show(const GameServer::IPlayerProfile& profile, int64_t place, double score, bool isOwn);
  void MovePlayerMark(bool in);

  static void Fields(auto& self, auto& field) {
    field("nameText", self.nameText);
    field("placeText", self.placeText);
    field("iconView", self.iconView);
    field("scoreImage", self.scoreImage);
    field("scoreText", self.scoreText);
    field("badgeImage", self.badgeImage, {.optional = true});
    field("playerMarkContainer", self.playerMarkContainer, {.optional = true});
    field("playerMark", self.playerMark, {.optional = true});
    field("medals", self.medals);
  }

 protected:
  engine::Ref<engine::Object> playerMark;

 private:
  engine::Ref<engine::ui::Label> nameText, placeText, scoreText;
  engine::Ref<GameServer::PredefinedIconView> iconView;
  engine::Ref<GameCore::SpritePackView> scoreImage;
  engine::Ref<GameCore::AddressableSpriteView> badgeImage;
  engine::Ref<engine::Object> playerMarkContainer;
  std::vector<engine::Ref<engine::Object>> medals;  // for the first places, instead of their numbers
  bool isPlayer = false;
};

// What an edge mark says.
class OwnEntryLabel final : public engine::Component {
 public:
  void SetClan(const Model::Clan& clan, int64_t place, std::optional<double> score);
  void SetUser(const GameServer::IPlayerProfile& profile, int64_t place, double score);

  static void Fields(auto& self, auto& field) {
    field("nameText", self.nameText);
    field("placeText", self.placeText);
    field("iconView", self.iconView);
    field("scoreImage", self.scoreImage);
    field("scoreText", self.scoreText);
  }

 private:
  void ShowStanding(int64_t place, std::optional<double> score);

  engine::Ref<engine::ui::Label> nameText, placeText, scoreText;
  engine::Ref<GameServer::PredefinedIconView> iconView;
  engine::Ref<GameCore::SpritePackView> scoreImage;
};

// "clans/widgets/marked_list": while the viewer's own row is out of sight, a mark at the upper or lower edge
// of the list stands in for it. A tap on that leads to the row.
class OwnRowMarks final : public engine::Component {
 public:
  void SetClan(const Model::Clan& clan, int64_t place, std::optional<double> score);
  void SetUser(const GameServer::IPlayerProfile& profile, int64_t place, double score);
  void PointAt(int32_t index) { ownIndex = index; }  // one beyond the list's end is yet to be loaded
  void Clear();                                      // at once
  engine::ui::ListRow* OwnRow() const { return ownIndex ? list->RowAt(*ownIndex) : nullptr; }
  void ScrollToOwnRow();

  void OnCreated() override;
  void OnLateFrame() override;

  static void Fields(auto& self, auto& field) {
    field("list", self.list);
    field("topMark", self.topMark);
    field("bottomMark", self.bottomMark);
    field("hiddenShare", self.hiddenShare, {.min = 0, .max = 1});
  }

 private:
  enum class Where { InSight, Above, Below };
  Where FindOwnRow() const;

  engine::Ref<engine::ui::RecyclingList> list;
  engine::Ref<EdgeAnchoredMark> topMark, bottomMark;  // each with a label and a button on its object
  float hiddenShare = 1;                              // of the row, from which on it counts as out of sight
  std::optional<int32_t> ownIndex;
};

}  // namespace Tovaru::Clans
