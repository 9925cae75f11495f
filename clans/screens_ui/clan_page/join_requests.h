#pragma once
#include "clans/widgets/clan_screens.h"
#include "clans/widgets/parts/player_rows.h"
#include "framework/ui/widgets/button_loaders.h"

namespace Tovaru::Clans {

// One application. Once it has been answered it stays, with that answer in the place of its buttons.
class JoinRequestCell final : public PlayerRow {
 public:
  void Inject(ClanFragmentBase& host, UserPtr applicant, int32_t number, Block<> ifGone);
  bool IsAnswered() const { return isAnswered; }
  bool IsLocked() const { return isLocked; }  // from the player's answer on, unless that fails
  const std::string& PlayerId() const { return user->Id; }
  void OnDeactivated() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    PlayerRow::Fields(self, field);
    field("weeklyScoreText", self.weeklyScoreText, {.required = true});
    field("onlineDateText", self.onlineDateText);
    field("profileButton", self.profileButton, {.required = true});
    field("acceptButton", self.acceptButton, {.required = true});
    field("declineButton", self.declineButton, {.required = true});
    field("acceptedIcon", self.acceptedIcon, {.required = true});
    field("declinedIcon", self.declinedIcon, {.required = true});
    field("buttonsGroup", self.buttonsGroup, {.required = true});
    field("completeGroup", self.completeGroup, {.required = true});
  }

 private:
  static engine::Task<> Answer(engine::Ref<JoinRequestCell> self, bool accepts);
  GameCore::ButtonLoaderAnimator* LoaderOf(bool accepts) const;  // a button may have none
  void StopLoader(bool accepts, bool success, Block<> then);
  void SetLocked(bool on);
  void ShowAnswer();

  engine::Ref<engine::ui::Label> weeklyScoreText, onlineDateText;
  engine::Ref<engine::ui::Button> profileButton, acceptButton, declineButton;
  engine::Ref<engine::Object> acceptedIcon, declinedIcon;
  engine::Ref<engine::ui::Group> buttonsGroup, completeGroup;

  UserPtr user;
  bool isLocked = false, isAnswered = false;
  Block<> afterLoader, onGone;
};

// Those who have applied to the player's clan.
class JoinRequestList final : public engine::Component {
 public:
  // Ends the loader that the screen shows, or puts the error in its place.
  void Load(ClanFragmentBase& screen, std::string loaderTitle = {});
  void Clear();
  bool HasAnswers() const;
  // Others wait there than in its rows. One that has been answered stays.
  bool IsOutOfDate(const Model::Clan& clan) const;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("cellTemplate", self.cellTemplate, {.required = true});
    field("cellsRoot", self.cellsRoot, {.required = true});
    field("nobody", self.nobody, {.required = true});
  }

 private:
  static engine::Task<> Fill(engine::Ref<JoinRequestList> self, ClanFragmentBase* screen, Block<> repeat);

  std::string cellTemplate;
  engine::Ref<engine::Object> cellsRoot, nobody;
  std::vector<engine::Instance> cells;
  uint32_t serial = 0;
};

// The same list as on the clan's page, on a screen of its own.
class ClanJoinRequestsFragment final : public ClanFragment<ClanFragmentKind::ClanJoinRequests> {
 public:
  void OnStarted() override;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    ClanFragment::Fields(self, field);
    field("title", self.title, {.required = true});
    field("requests", self.requests, {.required = true});
  }

 private:
  engine::Ref<engine::ui::Label> title;
  engine::Ref<JoinRequestList> requests;
};

}  // namespace Tovaru::Clans
