/*
 * Holds what is known of the player and his clan, and tells listeners when it changes. The setters
 * store the new value first and raise the event after, so a handler already reads the new state.
 * ToJson and FromJson carry the lasting part, the deals and the modules through one section of the
 * save.
 */
#include "clans/core/state.h"

#include "clans/core/clan_cache.h"
#include "clans/core/modules/global_chat.h"
#include "clans/core/modules/perks.h"
#include "clans/core/modules/pings.h"
#include "clans/core/modules/stickers.h"
#include "clans/core/modules/warehouse.h"
#include "framework/backend/game_server/player_core.h"

namespace Tovaru::Clans {

IState::IState(GameServer::PlayerCore& playerCore) : playerCore(playerCore) {}

IState::~IState() = default;

bool IState::Registered() const { return saved.registered || playerCore.Registered(); }
const engine::Event<>& IState::OnUserRegistered() const { return playerCore.UserRegistered(); }
GameServer::PlayerProfileCache* IState::ProfileCache() const { return playerCore.ProfileCache(); }

StickersStorage* IState::StickersStorage() const { return modules.Find<Clans::StickersStorage>(); }
Warehouse* IState::Warehouse() const { return modules.Find<Clans::Warehouse>(); }
GlobalChat* IState::GlobalChat() const { return modules.Find<Clans::GlobalChat>(); }
PerksStorage* IState::PerksStorage() const { return modules.Find<Clans::PerksStorage>(); }
// Returned as a reference, so this module must be there whenever it is asked for.
PingManager& IState::PingManager() const { return *modules.Find<Clans::PingManager>(); }

// The standing must be up to date before this call, since Role() and the count are read from it.
void State::SetClan(ClanPtr next) {
  // Who reads the clan again also learns his new role, on which the count depends.
  const auto follow = [this] {
    const int32_t count = JoinRequestsCount();
    if (std::exchange(joinRequestsTold, count) != count) joinRequestsChanged.Raise();
  };
  clan = next;
  // Drops the subscriptions to the previous clan object, whose later updates must not count for
  // this one.
  clanUpdates.Clear();
  if (next) {
    clanUpdates += next->OnJoinRequestsCountChanged().Subscribe(follow);
    clanUpdates += next->OnUpdated().Subscribe(follow);
  }
  // A moderator with 3 requests who is demoted goes from 3 to 0 and is told once more; with 0
  // before, he is not.
  const bool hadRequests = std::exchange(joinRequestsTold, JoinRequestsCount()) > 0;
  if (IsModerator(Role()) || hadRequests) joinRequestsChanged.Raise();
  clanChanged.Raise(next);
}

void State::SetUnreadMessageCount(int64_t count) {
  if (std::exchange(unreadMessageCount, count) != count) unreadChanged.Raise();
}

void State::SetGlobalChatUnreadMessageCount(int64_t count) {
  if (std::exchange(saved.globalChatUnreadMessageCount, count) != count) globalUnreadChanged.Raise();
}

void State::SetEvents(engine::Json next) {
  events = std::move(next);
  eventsUpdated.Raise(events);
}

engine::Json State::ToJson() const {
  // Registered() overrides the saved flag, so a registration that only playerCore knows of is
  // saved too.
  engine::Json section = engine::Write(saved).Set("rgstrd", Registered());
  if (!deals.IsEmpty()) section.Set("deals", deals.ToJson());
  modules.ToJson(section);
  return section;
}

void State::FromJson(const engine::Json& section) {
  if (!section.IsObject()) return;
  // Taken before the read below overwrites it in place, to raise the event only on a real change.
  const int64_t unread = saved.globalChatUnreadMessageCount;
  engine::Reading lenient;
  engine::Codec<Saved>::Read(section, saved, lenient);
  if (section.Has("deals")) deals.FromJson(section["deals"]);
  playerCore.SynchronizeRegistration(saved.registered);
  if (saved.globalChatUnreadMessageCount != unread) globalUnreadChanged.Raise();
  modules.FromJson(section);
}

}  // namespace Tovaru::Clans
