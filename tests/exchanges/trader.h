#pragma once
#include <set>

#include "app/testing/played_game.h"
#include "clans/testing/clan_driver.h"
#include "engine/data/record_file.h"
#include "tests/exchanges/exchange.h"

namespace app {

// Both sides of an exchange. It is right when they have changed alike.
struct Account {
  engine::Json has;            // what the player has, as numbers by name
  std::optional<double> done;  // how often the servers or the store have given or taken

  static void Fields(auto& self, auto& field) {
    field("has", self.has);
    field("done", self.done);
  }
};

// How a player comes back to his game.
enum class Way : int32_t {
  Straight,
  Elsewhere,  // first he plays at another server
  Unheard,    // and there the first answer that says who he is gets lost
  Early,      // first he starts before his servers do
  Full,       // first he starts again and again while the disk has room for small files, and not for a save
};
inline engine::NameTable<Way> EnumNames(Way) {
  return {{"straight on", Way::Straight},
          {"after a visit to another server", Way::Elsewhere},
          {"after a visit to another server, whose first answer was lost", Way::Unheard},
          {"after a start before his servers", Way::Early},
          {"after starts on a full disk", Way::Full}};
}

struct Arrival {
  double secondsAway = 0;
  Way way = Way::Straight;
  std::function<void(Trader&)> meanwhile = {};  // while it starts
};

// A late player, whose fellows in the clans do nothing by themselves. What he begins may never end.
class Trader {
 public:
  Trader(const std::string& device, const Exchange& exchange, Arrival arrival = {});

  // In long frames. After each of them something may happen.
  void Wait(double seconds);
  bool WaitUntil(const std::function<bool()>& condition, double limit = 60);
  template <class T>
  std::optional<T> Await(engine::Task<T> task) {
    return WaitUntil([&] { return task.IsDone(); }) ? std::optional<T>(task.Result()) : std::nullopt;
  }
  bool Tap(const std::string& name);  // false when that cannot be tapped

  void HideMoney();  // what he would pay with goes where no exchange finds it
  void GoOn();       // he has it back, looks after his clan, and takes what waits for him
  Account Count() const;
  std::string Id() const;

  const engine::Event<>& OnFrame() const { return frame; }
  const engine::Event<const std::string&>& OnAnswer() const { return answer; }  // before the game hears it

  const Exchange& exchange;
  const std::string device;
  const engine::Subscription fullDisk;
  bool waitsForDisk = true;  // each frame, as usual in a game without a window
  PlayedGame game;
  std::optional<Tovaru::Clans::ClanDriver> clans;

 private:
  void ChooseSave();
  bool IsAtHome() const;
  void Move(Tovaru::Game::CurrencyType from, Tovaru::Game::CurrencyType to);
  void NotePayments();
  engine::EventSource<> frame;
  engine::EventSource<const std::string&> answer;
  bool losesAnswer;  // the next one that says who he is
  // The store's, wherever he plays. Each server that he comes to hears of all.
  std::optional<engine::RecordFile<std::vector<std::string>>> payments;
  size_t paymentsTold = 0;
};

}  // namespace app
