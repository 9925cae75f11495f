#pragma once
#include "engine/data/record_file.h"
#include "tests/exchanges/trader.h"

namespace app {

enum class Trouble : int32_t {
  None,
  Saving,       // the game saves in every frame, as it may at any moment
  SlowDisk,     // saves arrive seconds later
  FullDisk,     // they fail, for a while
  Spending,     // before the answer comes, he has spent what it costs
  OtherNews,    // before it comes, his score is reported
  LostAnswer,   // the server has done it, and the game gives up waiting
  LateRequest,  // the game gives it up, and then it arrives
};
inline engine::NameTable<Trouble> EnumNames(Trouble) {
  return {{"no trouble", Trouble::None},          {"saving", Trouble::Saving},
          {"a slow disk", Trouble::SlowDisk},     {"a full disk", Trouble::FullDisk},
          {"spending", Trouble::Spending},        {"other news", Trouble::OtherNews},
          {"a lost answer", Trouble::LostAnswer}, {"a late request", Trouble::LateRequest}};
}

// Lasts as long as this.
class Misfortune {
 public:
  Misfortune(Trader& trader, Trouble trouble);
  ~Misfortune();

 private:
  void FollowAnswer();

  Trader& trader;
  const Trouble trouble;
  const std::string command;
  int32_t framesHeld = 0;
  engine::Bag bag;
};

// A request of the exchange that stays on its way: the servers hear of it when so many more answers have left
// them. It is kept on the device, so it can also arrive in a later run.
class LateRequest {
 public:
  LateRequest(Trader& trader, int32_t answersBefore);
  void CatchNext();
  void Arrive();  // if it has not

 private:
  struct Sent {
    std::string path;
    engine::Json form = engine::Json::Object();  // its fields

    static void Fields(auto& self, auto& field) {
      field("path", self.path);
      field("form", self.form);
    }
  };
  struct Shared;  // with the server's thread

  Trader& trader;
  engine::RecordFile<Sent> sent;
  int32_t answersLeft;
  engine::Bag bag;
};

}  // namespace app
