/*
 * Acts for the player and for others against the server in this process, and notes what that
 * server is asked. The player's steps go through Core(): Register first brings him to an
 * initialised state, MustWork turns a failed result into an exception, and Settle closes the step.
 * Others exist through the server's player table, and As gives each a connection with his own key.
 * The notes come from wrappers that Record puts around the server's routes, so whoever registers
 * routes anew has to call Record again.
 */
#include "clans/testing/clan_driver.h"

#include "clans/core/services.h"
#include "engine/core/numbers.h"
#include "framework/backend/game_server/player_core.h"
#include "services/clans/commands.h"

namespace Tovaru::Clans {

using engine::Json;
using engine::The;

namespace {

// A failed result has to carry a code; its message may be absent, which gives a text such as
// "Founding a clan failed with 5: ".
void MustWork(const AsyncResult& result, std::string_view what) {
  if (result.Success()) return;
  throw std::runtime_error(
      engine::Format("{0} failed with {1}: {2}", what, *result.ErrorCode, result.ErrorMessage.value_or("")));
}

}  // namespace

// The server writes these on its own thread.
struct ClanDriver::Requests {
  std::mutex turn;
  // In order of arrival, which LastForm relies on when it searches from the back.
  std::vector<std::pair<std::string, Json>> all;
};

// Wraps the routes that the server has by now, so its commands must be registered before a driver
// is made.
ClanDriver::ClanDriver(engine::Driver& driver) : driver(driver), requests(std::make_shared<Requests>()) {
  Record("/");
}

void ClanDriver::Record(std::string_view paths) {
  constexpr std::string_view kClans = "/clans/";
  auto& server = The<services::Server>();
  for (auto [path, route] : server.Routes()) {
    if (!path.starts_with(paths)) continue;
    // "/clans/clan/view" is noted as "clan/view"; a path outside /clans/ stays whole.
    const std::string name = path.starts_with(kClans) ? path.substr(kClans.size()) : path;
    // The wrapper shares ownership of the notes, because the server's routes can outlive this
    // driver. Wrapping a route that is wrapped already would note each of its requests twice.
    route.run = [name, run = route.run, noted = requests](const services::Request& request) {
      Json form = Json::Object();
      for (const auto& [field, value] : request.fields) form.Set(field, value);
      // Held until run has returned, so the readers below also wait for a handler that is under
      // way.
      const std::lock_guard lock(noted->turn);
      noted->all.emplace_back(name, std::move(form));
      return run(request);
    };
    server.AddRoute(path, route);
  }
}

std::vector<std::string> ClanDriver::TakeSent() {
  const std::lock_guard lock(requests->turn);
  std::vector<std::string> names;
  for (auto& [name, form] : std::exchange(requests->all, {})) names.push_back(name);
  return names;
}

size_t ClanDriver::CountSent(std::string_view command) const {
  const std::lock_guard lock(requests->turn);
  return size_t(std::count_if(requests->all.begin(), requests->all.end(),
                              [&](auto& request) { return request.first == command; }));
}

Json ClanDriver::LastForm(std::string_view command) const {
  const std::lock_guard lock(requests->turn);
  const auto at = std::find_if(requests->all.rbegin(), requests->all.rend(),
                               [&](auto& request) { return request.first == command; });
  return at == requests->all.rend() ? Json() : at->second;
}

// ---- The player ----

void ClanDriver::Register() {
  const IState& state = Core()->State();
  // The id arrives while the game runs, and nothing can be registered or signed for him before it.
  driver.WaitUntil([&] { return state.Game() && !state.Game()->PlayerId().empty(); }, "the player's id");
  if (!state.Registered()) {
    MustWork(Await(Core()->PlayerCore().RegisterPlayer("Sir Tester", GameCore::Icon{0}, "us")),
             "Registering");
  }
  MustWork(Await(Core()->FullStateInitialize()), "Validating");
  Settle();
}

void ClanDriver::Join(const std::string& clanId) {
  Register();
  const auto clan = Await(Core()->GetClanAndValidateProfiles(clanId));
  MustWork(clan, "Loading the clan " + clanId);
  MustWork(Await(Core()->JoinClan(clan.Result.clan)), "Joining the clan " + clanId);
  Settle();
}

void ClanDriver::Found(const std::string& title, bool isPublic) {
  Register();
  GameCore::Adapters::IGameAdapter& game = *Core()->State().Game();
  game.AddHardCurrency(engine::Saturate<int64_t>(Core()->Params().createClanCost));
  ClanEdit edit(game.PlayerId());
  edit.Title = title;
  edit.Icon = {0};
  edit.Country = "us";
  edit.IsPublic = isPublic;
  MustWork(Await(Core()->CreateClanRequest(edit)), "Founding a clan");
  Settle();
}

void ClanDriver::Validate() {
  Register();
  MustWork(Await(Core()->Validate()), "Validating");
  Settle();
}

// ---- Others ----

ServerConnection& ClanDriver::As(const std::string& playerId) {
  auto& server = The<services::Server>();
  std::string key;
  server.Transact([&](services::Database&) { key = server.GetPlayers().PrivateKey(playerId); });
  // One connection per player, reused by later calls. References to it stay valid while others are
  // added, since a std::map does not move its elements.
  ServerConnection& connection = connections.try_emplace(playerId, Core()->FullSettings()).first->second;
  connection.PlayerKeyAcquired([key] { return key; });
  return connection;
}

std::string ClanDriver::AddPlayer(const std::string& nick, double score) {
  auto& server = The<services::Server>();
  std::string id;
  server.Transact([&](services::Database& db) {
    id = server.GetPlayers().Create(server.UnixSeconds());
    db.Run("UPDATE players SET nick = ?, country = 'us', icon = ?, score = ? WHERE id = ?", nick,
           engine::Write(GameCore::Icon{1}).Write(), score, id);
  });
  return id;
}

std::string ClanDriver::AddMember(const std::string& nick, double score) {
  const ClanPtr clan = Core()->State().Clan();
  if (!clan) throw std::logic_error("The player has no clan that " + nick + " could join");
  const std::string id = AddPlayer(nick, score);
  MustWork(OnlyYes(Await(As(id).JoinToClan(id, clan->Id, score, {}))), "The join of " + nick);
  return id;
}

// Each call loads the seed afresh and replays all changes so far in their order, so a second
// change keeps the effect of the first, and the later one wins where both set the same field. The
// commands registered with the new seed come without wrappers, hence the Record for their paths.
void ClanDriver::ChangeSeed(const Block<services::ClanSeed&>& change) {
  seedChanges.push_back(change);
  services::ClanSeed seed = services::ClanSeed::Load();
  for (const auto& each : seedChanges) each(seed);
  services::AddClanCommands(The<services::Server>(), std::move(seed));
  Record("/clans/");
}

void ClanDriver::KeepSeededPlayersStill() {
  ChangeSeed([](services::ClanSeed& seed) { seed.habits = {}; });
}

}  // namespace Tovaru::Clans
