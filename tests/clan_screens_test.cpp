// The clans in the whole game, played by taps and keys.
#include "app/testing/played_game.h"
#include "clans/core/clan_core.h"
#include "game/app/game_state.h"
#include "game/meta/shop/shopping_manager.h"

namespace Tovaru::Clans {
namespace {

class ClansByTaps : public testing::Test {
 protected:
  engine::Driver& Hands() { return *game.driver; }
  const IState& State() const { return Core()->State(); }
  double Owned(Game::CurrencyType currency) const {
    return DI::Need<Game::ShoppingManager>().GetCurrencyValue(currency);
  }
  void Tap(const std::string& name) {
    Hands().Tap(name);
    Hands().Wait(1);
  }
  void TapText(const std::string& text) {
    Hands().WaitForText(text);
    Hands().TapText(text);
    Hands().Wait(1);
  }
  void Back() {
    Hands().Key("Escape");
    Hands().Wait(1);
  }
  void PutBadgesAside() {
    for (Hands().Wait(3); Hands().SeesText("A NEW BADGE!"); Hands().Wait(3)) TapText("CANCEL");
  }
  void ComeBackLater() {
    game.Restart(2 * app::kHour);
    game.WaitForHome();
    Tap("ClansTab");
  }

  void Register() {
    game.WaitForHome();
    DI::Need<Game::ActivitiesState>().Storyline().SetPassedLocation(0, false);  // which opens the clans
    ComeBackLater();
    Hands().Type("Newcomer");
    Tap("Next");
    Tap("SaveButton");
  }

  void JoinARecommendedClan() {
    Hands().WaitForText("Recommended for you");
    Hands().Wait(1);
    Tap("Clan[0]");
    Tap("JoinButton");
    Tap("Answers/Ok");
    ASSERT_EQ(State().Role(), ClanRole::Member);
  }

  void Leave() {
    Tap("MyClanTab");
    Tap("ExitButton");
    TapText("LEAVE");
    ASSERT_FALSE(State().IsUserInClan());
  }

  void FoundAClan() {
    TapText("Found a clan");
    Hands().Type("Stone Wardens");
    Tap("ClanPrivateToggle");
    Tap("SubmitButton");
    Tap("ExtraMoney/Panel/Close");
    EXPECT_FALSE(State().IsUserInClan() || Hands().SeesText("could not be founded"));

    const double crystals = Owned(Game::CurrencyType::Hard);
    State().Game()->AddHardCurrency(500);
    Tap("SubmitButton");
    EXPECT_EQ(Owned(Game::CurrencyType::Hard), crystals);
    ASSERT_EQ(State().Role(), ClanRole::Administrator);
  }

  void AcceptAnApplicant() {
    game.BeAway(app::kHour);
    PutBadgesAside();
    Tap("MyClanTab");
    Tap("RequestsTab");
    Tap("Applicant[0]/ButtonsGroup/AcceptButton");
    Hands().WaitForText("Accepted");
    Tap("MembersTab");
    EXPECT_EQ(Hands().FindAll("Rows/Member").size(), 2u);
    Back();
  }

  app::PlayedGame game;
};

TEST_F(ClansByTaps, ANewcomerJoinsChatsLeavesAndLeadsAClanOfHisOwn) {
  Register();
  ASSERT_NO_FATAL_FAILURE(JoinARecommendedClan());
  ASSERT_NO_FATAL_FAILURE(Leave());
  ASSERT_NO_FATAL_FAILURE(FoundAClan());
  AcceptAnApplicant();
}

}  // namespace
}  // namespace Tovaru::Clans
