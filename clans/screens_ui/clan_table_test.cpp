// What a player does in his clan while that has changed meanwhile, or while the answer gets lost: he is told
// something, and nothing untrue. Nothing waits for ever, his game knows where he stands, and it happens once.
#include <gmock/gmock.h>

#include "clans/core/modules/global_chat.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/server/commands.h"
#include "clans/screens_ui/testing/clan_screens_testing.h"
#include "engine/core/text.h"
#include "services/core/server.h"

namespace Tovaru::Clans {
namespace {

using engine::The;
using testing::HasSubstr;

// The values are used as numbers: Join promotes a player one time less than his value, so
// Applicant (1) needs no promotion, Member one and Officer two. A new standing in the middle would
// shift that.
enum class Standing : int32_t { Stranger, Applicant, Member, Officer, Leader };
// Matters takes Bob and everything after it as the pages of a single player, so Bob and Mia have
// to stay at the end.
enum class Page : int32_t {
  Landing,
  Chat,
  WorldChat,
  OwnClan,
  Applicants,
  Home,
  Other,
  Editor,
  Asking,
  Bob,
  Mia
};
// NameOf uses the value as an index into kChanges, so both have to keep the same order.
enum class Change : int32_t { Kicked, Demoted, Disbanded, Full, Edited, OthersLeft, AnswerLost };

// One line for each command that says whether it has worked.
struct Deed {
  // The same path is given to answers.Hold and Restore, and HasALineForEveryDeed looks for it
  // among all commands.
  const char* command;
  Standing standing;
  Page page;
  const char* steps;       // of a driver's script
  const char* again = "";  // to try it again, where the page does not offer that itself
};
// A command may have several lines, one for each place or standing from which it can be sent. The
// steps begin on the page that Go has opened, and only after the change has happened, so they act
// on a screen that may be out of date.
const Deed kDeeds[] = {
    {"clan/create", Standing::Stranger, Page::Editor, "write Stone Wardens\ntap SubmitButton"},
    {"clan-user/join-clan", Standing::Stranger, Page::Other, "tap JoinButton"},
    {"clan-user/join-clan", Standing::Stranger, Page::Home, "tap JoinButton"},
    {"chat/send", Standing::Stranger, Page::WorldChat, "key Return\nwrite Hi\nkey Return", "tap Line/Send"},
    {"clan-user/leave-clan", Standing::Applicant, Page::Landing, "tap Withdraw", "tap Withdraw"},
    {"clan-user/leave-clan", Standing::Member, Page::OwnClan, "tap ExitButton\nwait 1\ntap Answers/Accept"},
    {"clan-user/leave-clan", Standing::Member, Page::Other, "tap JoinButton\nwait 1\ntap Answers/Accept"},
    {"clan-user/send-message", Standing::Member, Page::Landing, "key Return\nwrite Hi\nkey Return",
     "key Return\nkey Return"},
    {"clan-user/send-sticker", Standing::Member, Page::Landing, "tap OpenStickers\nwait 0.5\ntap Row/hello",
     "tap Row/hello"},
    {"chat/send-clan", Standing::Member, Page::WorldChat, "tap AsClan\nkey Return\nwrite Come\nkey Return",
     "tap Line/Send"},
    {"clan-user/request-resource", Standing::Member, Page::Asking, "tap Row/Action"},
    {"clan-user/give-resource", Standing::Member, Page::Landing, "tap Request/Give"},
    {"clan-user/accept-pushes", Standing::Member, Page::Landing,
     "tap Pushes/Open\nwait 0.4\ntap text Replies to me"},
    {"clan-user/ping", Standing::Member, Page::Bob, "tap PingButton"},
    {"clan/view", Standing::Member, Page::Landing, "tap MyClanTab"},
    {"clan-user/promote-user", Standing::Officer, Page::Applicants, "tap AcceptButton", "tap AcceptButton"},
    {"clan-user/kick-user", Standing::Officer, Page::Applicants, "tap DeclineButton", "tap DeclineButton"},
    {"clan-user/kick-user", Standing::Officer, Page::Bob, "tap KickButton\nwait 1\ntap Answers/Accept"},
    {"clan/stick-timeline", Standing::Officer, Page::Chat, "tap text Pin"},
    {"clan/update", Standing::Officer, Page::Editor, "tap IconEdit/NextButton\ntap SubmitButton"},
    {"clan-user/promote-user", Standing::Leader, Page::Bob, "tap PromoteButton"},
    {"clan-user/demote-user", Standing::Leader, Page::Mia, "tap DemoteButton"},
    {"clan/delete", Standing::Leader, Page::Editor,
     "scroll to DisbandButton\ntap DisbandButton\nwait 1\ntap Answers/Accept"},
};

const std::pair<const char*, Change> kChanges[] = {
    {"Kicked", Change::Kicked},        {"Demoted", Change::Demoted},
    {"Disbanded", Change::Disbanded},  {"Full", Change::Full},
    {"Edited", Change::Edited},        {"OthersLeft", Change::OthersLeft},
    {"AnswerLost", Change::AnswerLost}};

// Picks the changes that can get in the way of a deed, so that the table does not run every pair.
// Promoting from the applicants' page as an officer gets five of the seven: Kicked, Demoted, Full,
// OthersLeft and AnswerLost.
bool Matters(const Deed& deed, Change change) {
  const bool seesClan = deed.page == Page::Home || deed.page == Page::Other;
  // A stranger has no clan to be thrown out of, and the leader has nobody above him to do it.
  const bool isBelowLeader = deed.standing != Standing::Stranger && deed.standing != Standing::Leader;
  switch (change) {
    case Change::Kicked:
      return isBelowLeader;
    case Change::Demoted:
      return deed.standing == Standing::Officer;
    case Change::Disbanded:
      return seesClan || deed.page == Page::OwnClan;
    case Change::Full:
      return seesClan || deed.page == Page::Applicants;
    case Change::Edited:
      return seesClan || deed.page == Page::Editor;
    case Change::OthersLeft:
      return deed.page >= Page::Bob || deed.page == Page::Applicants;
    case Change::AnswerLost:
      return true;
  }
}

using Cell = std::pair<const Deed*, Change>;
// The cells point into kDeeds, which is static and so outlives them; NameOf also needs those
// addresses to work out the index of a deed.
std::vector<Cell> AllCells() {
  std::vector<Cell> cells;
  for (const Deed& deed : kDeeds) {
    for (const auto& [name, change] : kChanges) {
      if (Matters(deed, change)) cells.emplace_back(&deed, change);
    }
  }
  return cells;
}

class ClanTableTest : public ClanScreensTest, public testing::WithParamInterface<Cell> {
 protected:
  std::string Found(const std::string& founder, const std::string& title, bool isPublic) {
    ClanEdit form(founder);
    form.Title = title;
    form.Icon = {0};
    form.Country = "us";
    form.IsPublic = isPublic;
    return Await(clans.As(founder).CreateClan(form, {})).Result->Id;
  }
  // Needs leo and home to be set, since it is Leo who promotes. Home is founded as a private clan,
  // so joining it leaves an application and the first promotion is what makes a member.
  void Join(const std::string& id, Standing standing) {
    Await(clans.As(id).JoinToClan(id, home, 50, {}));
    for (int32_t step = 0; step < int32_t(standing) - 1; ++step)
      Await(clans.As(leo).PromoteUser(id, leo, home));
  }
  std::string AddMember(const std::string& nick, Standing standing) {
    const std::string id = clans.AddPlayer(nick);
    Join(id, standing);
    return id;
  }

  // Builds the same small world for each case: Zoe's public clan Other, and the private clan Home
  // with an officer, a member and an applicant. The player then takes his standing in Home, which
  // for a leader means that he founds it himself and leo is his own id.
  void Prepare(Standing standing) {
    game.resources = {{0, 1, "coin", "CLANS_TOPS"}};
    game.amounts[{0, 1}] = game.hardCurrency = 1000;
    Begin();
    // The argument sets zoe on the way, so her id is kept for the case in which she disbands her
    // clan.
    other = Found(zoe = clans.AddPlayer("Zoe"), "Other", true);
    if (standing == Standing::Leader) clans.Found("Home", false);
    leo = standing == Standing::Leader ? game.playerId : clans.AddPlayer("Leo");
    home = standing == Standing::Leader ? State().Clan()->Id : Found(leo, "Home", false);
    mia = AddMember("Mia", Standing::Officer);
    bob = AddMember("Bob", Standing::Member);
    ann = AddMember("Ann", Standing::Applicant);
    // Bob's request and message give the player something to find in the chat: a request to give
    // to, and a message to tap.
    Await(clans.As(bob).RequestResource(bob, 0, 1, 100));
    Await(clans.As(bob).SendMessage({.Message = "Who has a key?", .SenderId = bob}));
    // A stranger stays outside, and a leader is in already because he founded the clan.
    if (standing != Standing::Stranger && standing != Standing::Leader) Join(game.playerId, standing);
    clans.Validate();
    State().StickersStorage()->AddStickerToPlayer("hello", false);
    State().GlobalChat()->SetIntroduced();
  }

  void Go(Page page) {
    const auto see = [this](const std::string& id) { Open(ShowClanInfo{std::make_shared<Model::Clan>(id)}); };
    const auto meet = [this](const std::string& id) {
      Open(Screens::ShowClanPlayer{id, nullptr, nullptr, State().Clan()});
    };
    // The clan screen is opened first and the wanted page on top of it; Landing has no line below
    // because this is already that page.
    Open();
    if (page == Page::Chat) driver.TapAt(driver.Center("Text message/Bubble/Words"));
    if (page == Page::WorldChat) core->ShowGlobalChat();
    if (page == Page::OwnClan || page == Page::Applicants) Open(ClanFragmentKind::ClanInfo);
    if (page == Page::Applicants) driver.Tap("RequestsTab");
    if (page == Page::Home) see(home);
    if (page == Page::Other) see(other);
    if (page == Page::Editor) Open(ClanFragmentKind::ClanEdit);
    if (page == Page::Asking) Open(ClanFragmentKind::ResourceRequest);
    if (page == Page::Bob) meet(bob);
    if (page == Page::Mia) meet(mia);
    driver.Wait(1);
  }

  // Makes the change behind the player's back: others act under their own ids or the tables are
  // written directly, after his page has opened and before he taps.
  void Happen(Change change, const Deed& deed) {
    const std::string me = game.playerId;
    switch (change) {
      case Change::Kicked:
        Await(clans.As(leo).KickFromClan(me, leo, home));
        break;
      case Change::Demoted:
        Await(clans.As(leo).DemoteUser(me, leo, home));
        break;
      case Change::Disbanded:
        // Only the clan that the page is about is disbanded. On the page of Other that is Zoe's,
        // otherwise it is Home.
        deed.page == Page::Other ? Await(clans.As(zoe).DeleteClan(other, zoe))
                                 : Await(clans.As(leo).DeleteClan(home, leo));
        break;
      case Change::Full:
        // Sets the limit to the number that is there already, so a clan of three has room for
        // three and the next one finds it full.
        Ask("UPDATE clans SET max_users = amount_users");
        break;
      case Change::Edited:
        // Turns the access round as well as changing the title: Home becomes public and Other
        // private, so a join button drawn before this offers the wrong kind of joining.
        Ask("UPDATE clans SET title = 'New', is_public = NOT is_public WHERE NOT is_seeded");
        break;
      case Change::OthersLeft:
        // Ann has only applied, so for her leaving means that she withdraws her application.
        for (const std::string& id : {mia, bob, ann}) Await(clans.As(id).LeaveClan(id, home));
        break;
      case Change::AnswerLost:
        // Nothing changes in the clan here. Only the answer to this one command is held back,
        // until the test restores it.
        answers.Hold(deed.command);
        break;
    }
  }
  engine::Json Ask(services::Sql sql, const auto&... values) {
    engine::Json rows;
    The<services::Server>().Transact([&](services::Database& db) { rows = db.Rows(sql, values...); });
    return rows;
  }

  // What he reads meanwhile, and which buttons he finds.
  std::set<std::string> Watch(double seconds) {
    std::set<std::string> seen;
    // Texts are gathered after each second, so that a message that shows for a short time is not
    // missed. The buttons are read once, at the end, because what counts is what he is left with.
    for (; seconds > 0; --seconds) {
      driver.Skip(1);
      for (const std::string& text : driver.Texts()) seen.insert(text);
    }
    for (const std::string& control : driver.Tappable()) seen.insert(control);
    return seen;
  }

  std::string home, other, leo, zoe, mia, bob, ann;
};

// Runs in two halves. First the deed is tried under the change, and he must see something new that
// is not untrue. Then the connection is whole again, a lost deed is repeated, and the screen, the
// chat table and the role have to agree that all is settled.
TEST_P(ClanTableTest, HeIsToldWhatIsTrueAndItHappensOnce) {
  const auto& [deed, change] = GetParam();
  Prepare(deed->standing);
  Go(deed->page);
  const std::set<std::string> before = Watch(1);
  Happen(change, *deed);
  driver.RunScript(deed->steps);
  const bool isLost = change == Change::AnswerLost;
  const std::set<std::string> seen = Watch(isLost ? 13 : 5);
  const std::string told = engine::Join(seen, "\n");
  EXPECT_NE(seen, before);
  // With a lost answer the game cannot know that the clan is full or that something has been done
  // already, so it must not say so. In the other cases the server did answer, so blaming the
  // connection would be false. Leaving out the first letter matches both Connection and
  // connection.
  for (const char* untrue : isLost ? std::vector{"no longer", "already", "full"} : std::vector{"onnection"})
    EXPECT_THAT(told, testing::Not(HasSubstr(untrue)));

  answers.Restore(deed->command);
  // The offer on the page is preferred; the deed's own script for trying again is used where there
  // is none.
  if (isLost && driver.SeesText("Try again")) {
    driver.TapText("Try again");
  } else if (isLost) {
    driver.RunScript(deed->again);
  }
  Watch(4);
  // Asked in all cases, not just after a lost answer: a refusal that trying again cannot change
  // must not leave that button standing, nor a loader turning.
  EXPECT_FALSE(driver.SeesText("Try again"));
  EXPECT_FALSE(driver.Sees("Loader"));
  // Finds chat entries of the player that are there twice in the same room, with the same type and
  // content. A message whose answer was lost and which was then sent again would show up here if
  // it had been stored both times.
  EXPECT_EQ(
      Ask("SELECT info FROM chat_items WHERE player_id = ? GROUP BY room, type, info HAVING count(*) > 1",
          game.playerId),
      engine::Json::List());
  const engine::Json role =
      Ask("SELECT role FROM clan_members WHERE player_id = ?", game.playerId)[0]["role"];
  // Compares the role in the database with the one the game believes in, so a player who was
  // thrown out or demoted must have learned of it by now. Strangers are left out of this check.
  if (deed->standing != Standing::Stranger) EXPECT_EQ(role.AsInt(), int32_t(State().Role()));
}

TEST(ClanTable, HasALineForEveryDeed) {
  const std::set<std::string_view> others{// no tap waits for them, or a test of their own does
                                          "clan/unstick-timeline", "clan/reset-perks",
                                          "clan-user/send-badge",  "clan-user/grab-resources",
                                          "clan-user/close-deal",  "clan-user/grab-battle-reward",
                                          "battle/grab-reward",    "events/event-reward"};
  // A command with a success key has to appear in kDeeds or in the list above, so a new one fails
  // here, with its path in the message, until someone decides where it belongs.
  for (const Command& command : AllCommands()) {
    const bool isTried = std::ranges::count(kDeeds, command.path, &Deed::command) > 0;
    EXPECT_TRUE(command.successKey.empty() || isTried || others.contains(command.path)) << command.path;
  }
}

// Test names may hold letters and digits but no slash or hyphen, so those are dropped. The index
// keeps lines with the same command apart: joining gives clanuserjoinclan1Full and
// clanuserjoinclan2Full.
std::string NameOf(const testing::TestParamInfo<Cell>& cell) {
  const auto& [deed, change] = cell.param;
  std::string name = deed->command;
  std::erase_if(name, [](char each) { return !std::isalpha(each); });
  return name + std::to_string(deed - kDeeds) + kChanges[int32_t(change)].first;
}

INSTANTIATE_TEST_SUITE_P(Clans, ClanTableTest, testing::ValuesIn(AllCells()), NameOf);

}  // namespace
}  // namespace Tovaru::Clans
