#pragma once
#include "clans/core/state.h"
#include "clans/widgets/parts/player_rows.h"
#include "engine/ui/image.h"

namespace Tovaru::Clans {

// One member. It has a button on its object.
class UserCellController final : public PlayerRow {
 public:
  void SetData(const ClanUser& user, const GameServer::IPlayerProfile& profile, int32_t place, bool isOwn);

  static void Fields(auto& self, auto& field) {
    PlayerRow::Fields(self, field);
    field("weeklyScoreText", self.weeklyScoreText);
    field("onlineDateText", self.onlineDateText, {.optional = true});
    field("joinDateText", self.joinDateText, {.optional = true});
    field("selectHighlight", self.selectHighlight, {.optional = true});
    field("underline", self.underline);
    field("adminUnderlineColor", self.adminUnderlineColor);
    field("moderatorUnderlineColor", self.moderatorUnderlineColor);
    field("roleMark", self.roleMark);
    field("roleAdminSprite", self.roleAdminSprite, {.required = true});
    field("roleModeratorSprite", self.roleModeratorSprite, {.required = true});
  }

 private:
  void ShowRole(ClanRole role);

  engine::Ref<engine::ui::Label> weeklyScoreText, onlineDateText, joinDateText;
  engine::Ref<engine::Object> selectHighlight;  // in landscape, in the place of the sliding mark
  engine::Ref<engine::ui::Image> underline;
  engine::Color adminUnderlineColor{0xEB / 255.f, 0xD6 / 255.f, 0x77 / 255.f, 1};
  engine::Color moderatorUnderlineColor{0xE9 / 255.f, 0xBD / 255.f, 0x88 / 255.f, 1};
  engine::Ref<GameCore::AddressableSpriteView> roleMark;
  AddressableSprites::AddressableSprite roleAdminSprite, roleModeratorSprite;
};

// The members of a clan by role, then by score. It shows the profiles that are cached, and loads none.
class UsersListController final : public engine::Component {
 public:
  void Inject(const IState& clanState, Block<const UserPtr&> onSelected);
  void SetUsers(const std::vector<UserPtr>& all);  // applicants are left out
  void LostFocus();

  static void Fields(auto& self, auto& field) {
    field("list", self.list);
    field("marks", self.marks);
  }

 private:
  void Bind(engine::ui::ListRow& row);

  engine::Ref<engine::ui::RecyclingList> list;
  engine::Ref<OwnRowMarks> marks;
  const IState* state = nullptr;
  Block<const UserPtr&> selected;
  std::vector<UserPtr> users;
  std::map<const engine::ui::ListRow*, engine::Subscription> taps;
};

}  // namespace Tovaru::Clans
