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

  static void Fields(auto& self, auto& field) {
    PlayerRow::Fields(self, field);
    field("weeklyScoreText", self.weeklyScoreText);
    field("onlineDateText", self.onlineDateText, {.optional = true});
    field("profileButton", self.profileButton);
    field("acceptButton", self.acceptButton);
    field("declineButton", self.declineButton);
    field("acceptedIcon", self.acceptedIcon);
    field("declinedIcon", self.declinedIcon);
    field("buttonsGroup", self.buttonsGroup);
    field("completeGroup", self.completeGroup);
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

  engine::Ref<ClanFragmentBase> screen;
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

  static void Fields(auto& self, auto& field) {
    field("cellTemplate", self.cellTemplate, {.required = true});
    field("cellsRoot", self.cellsRoot);
    field("nobody", self.nobody);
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

  static void Fields(auto& self, auto& field) {
    ClanFragment::Fields(self, field);
    field("title", self.title);
    field("requests", self.requests);
  }

 private:
  engine::Ref<engine::ui::Label> title;
  engine::Ref<JoinRequestList> requests;
};

}  // namespace Tovaru::Clans
