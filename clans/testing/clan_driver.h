#pragma once
#include "clans/core/clan_core.h"
#include "clans/core/server/server_connection.h"
#include "engine/testing/driver.h"

namespace services {
struct ClanSeed;
}

namespace Tovaru::Clans {

// Clans of the server's seed.
namespace SeededClan {
constexpr const char* Open = "1";  // with a long chat, perks and badges; 1001 leads it, 1002 is its moderator
constexpr const char* Full = "2";
constexpr const char* Closed = "6";
constexpr const char* Demanding = "9";  // asks for a score of 300
}  // namespace SeededClan

// Plays the clans from code, against the local server of a played game or of a ClanCoreTest:
//
//   PlayedGame game({.player = TestPlayer::Late});
//   game.WaitForHome();
//   ClanDriver clans(*game.driver);
//   clans.Join(SeededClan::Open);
//   clans.Await(clans.As("1002").SendMessage({.Message = "Hello", .SenderId = "1002"}));
//
// It lasts for one run of the game. What cannot be done throws and says why. To hold answers back or let them
// fail, there is engine::Answers.
class ClanDriver {
 public:
  explicit ClanDriver(engine::Driver& driver);

  template <class T>
  T Await(engine::Task<T> task) {
    driver.WaitUntil([&] { return task.IsDone(); }, "an answer of the clans");
    return task.Result();
  }
  void Settle() { driver.Step(30); }  // what goes on in the background has ended then, unless it is held back

  // ---- The player. These register him where need be, and settle ----
  void Join(const std::string& clanId = SeededClan::Open);                   // or applies
  void Found(const std::string& title = "Test Clan", bool isPublic = true);  // he is given its price
  void Validate();                                                           // he hears what others have done

  // ---- Others ----
  ServerConnection& As(const std::string& playerId);  // signs with the key of anybody, seeded or not
  std::string AddPlayer(const std::string& nick, double score = 10);  // without a clan; returns his id
  // He joins the player's clan, or applies to it. The player hears of it at his next validation.
  std::string AddMember(const std::string& nick, double score = 10);
  void KeepSeededPlayersStill();  // they no longer give, ask, join, accept or attack as time goes by
  void ChangeSeed(const Block<services::ClanSeed&>& change);  // the server goes on under these rules

  // ---- What has reached a server, rightly signed, since this was made ----
  std::vector<std::string> TakeSent();  // "clan/view", and whole paths for other servers; forgets them
  size_t CountSent(std::string_view command) const;
  engine::Json LastForm(std::string_view command) const;  // its fields in their order; null when none came

 private:
  struct Requests;
  void Record(std::string_view paths);  // those that begin so
  void Register();

  engine::Driver& driver;
  std::shared_ptr<Requests> requests;
  std::map<std::string, ServerConnection> connections;
  std::vector<Block<services::ClanSeed&>> seedChanges;
};

}  // namespace Tovaru::Clans
