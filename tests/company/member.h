#pragma once
#include "app/testing/two_games.h"
#include "engine/data/fields.h"

namespace app {

// How a player starts his game.
struct Arrival {
  std::string server;  // the company's; "" at home, where he plays alone
  double secondsAway = 0;
  int32_t firstLost = 0, lastLost = 0;  // between these frames no answer of the servers arrives

  static void Fields(auto& self, auto& field) {
    field("server", self.server);
    field("secondsAway", self.secondsAway);
    field("firstLost", self.firstLost);
    field("lastLost", self.lastLost);
  }
};

// The game of one player of a company, until it is killed or hears "end". First it is told his arrival. Then
// "time MILLISECONDS" lets it rest until then, "act SEED" has him do something by chance, "refresh 1" shows
// him what the others have done and lets him take what they have given, "refresh 0" leaves that for later,
// and "look" writes his view. It answers with what he did, or with "FAULT" and a sentence.
void PlayInCompany(const std::string& name, const std::string& folder, Turns& host);

// What he has, what he had in the beginning, where he is ("home" or "company"), and under these two names
// what he saw there last: who he is, his clan, what waits for him.
engine::Json ViewOf(const std::string& folder, const std::string& name);

}  // namespace app
