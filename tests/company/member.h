#pragma once
#include "app/testing/two_games.h"
#include "engine/data/json.h"

namespace app {

// The game of one player of a company, until it is killed or hears "end". First it is told the servers'
// address. Then "time MILLISECONDS" lets it rest until then, "act SEED" has him do something by chance,
// "refresh" shows him what the others have done, and "look" writes his view. It answers with what he did, or
// with "FAULT" and a sentence.
void PlayInCompany(const std::string& name, const std::string& folder, Turns& host);

// What he has, what he had in the beginning, and his clan as he sees it.
engine::Json ViewOf(const std::string& folder, const std::string& name);

}  // namespace app
