#include "game/meta/player/player_state.h"

#include "framework/time/time_module.h"

namespace Tovaru::Game {

namespace {
constexpr const char *kStartGameDate = "strtgmdt", *kElsewhere = "elsewhere";
}

// A date in the future is of a clock that ran ahead at the first start.
int64_t PlayerState::StartGameDate() const {
  const auto& clock = engine::The<Chronometer::TimeModule>();
  return startGameDate <= clock.ActualTime() ? startGameDate : clock.ActualTime() - clock.TotalTime();
}

void PlayerState::ReadDeals() {
  if (unreadDeals) deals.FromJson(*unreadDeals);
  unreadDeals.reset();
}

void PlayerState::ReadSaveData(const engine::Json& data) {
  FromJson(data);
  elsewhere = engine::Read<std::vector<Account>>(data[kElsewhere]);
  isNewPlayer = Id.empty();
  unreadDeals = data["deals"];
  startGameDate = data[kStartGameDate].AsLong(engine::The<Chronometer::TimeModule>().ActualTime());
}

void PlayerState::CreateSaveData(engine::Json& object) {
  object = ToJson();
  object.Set(kStartGameDate, engine::Write(NumberInText{startGameDate}));
  const engine::Json open = unreadDeals ? *unreadDeals : deals.ToJson();
  if (open.Size() > 0) object.Set("deals", open);
  if (!elsewhere.empty()) object.Set(kElsewhere, engine::Write(elsewhere));
}

}  // namespace Tovaru::Game
