#include "tests/company/member.h"

#include "app/testing/played_game.h"
#include "app/testing/versus_war.h"
#include "clans/core/modules/perks.h"
#include "clans/core/modules/warehouse.h"
#include "engine/core/format.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/backend/game_server/player_core.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/shop/shop_state.h"

namespace app {

using namespace Tovaru;
using namespace Clans;
using engine::Format;
using engine::Json;
using engine::The;
using Game::CurrencyType;

namespace {

std::string PathOf(const std::string& folder, const std::string& name) {
  return folder + "/" + name + ".json";
}
Warehouse& TheWarehouse() { return *Core()->State().Warehouse(); }

Json Wealth() {
  Json wealth = Json::Object();
  for (const CurrencyType type : {CurrencyType::Soft, CurrencyType::Hard, CurrencyType::Keys})
    wealth.Set(engine::NameOf(type), The<Game::MetaCurrencyManager>().GetCurrency(type));
  return wealth;
}

// ---- What he does by chance, mostly without a look at what has changed ----

ClanEdit AnyForm(engine::Random& random, const Clan* clan) {
  ClanEdit form(Core()->PlayerId(), clan);
  form.Icon = {random.Range(0, 5)};
  if (clan && !IsAdministrator(Core()->State().Role())) return form;
  form.Title = Format("Company {0}", random.Range(1, 9));
  form.Country = "us";
  form.IsPublic = random.Chance(0.6);
  return form;
}

std::string AnyMember(engine::Random& random) {
  const auto& users = Core()->State().Clan()->Users();
  return users.empty() ? "" : users[size_t(random.Range(0, int32_t(users.size())))]->Id;
}

Outcome Join(engine::Random& random) {
  const auto found = co_await Core()->SearchClan({.search = "Company"}, 1);
  if (found.Result.empty()) co_return found;
  co_return co_await Core()->JoinClan(found.Result[size_t(random.Range(0, int32_t(found.Result.size())))]);
}

Outcome Ask(engine::Random& random) {
  const auto resource = *TheWarehouse().GetResourceWithTypeById(0, random.Range(1, 3));
  co_return co_await TheWarehouse().RequestResource(resource,
                                                    TheWarehouse().GetRequestingAmountOfResources(resource));
}

Outcome Give(engine::Random& random) {
  const auto feed = co_await Core()->GetTimeline(1);
  for (const auto& item : feed.Result.FeedItems) {
    if (item->FeedType() != ClanChatFeedItemType::ResourceRequest || item->playerId == Core()->PlayerId() ||
        random.Chance(0.3))
      continue;
    if (random.Chance(0.3)) TheWarehouse().SendResource(item->info).Forget();  // he taps twice
    co_return co_await WithoutResult(TheWarehouse().SendResource(item->info));
  }
  co_return feed;
}

Outcome Fight(engine::Random& random) {
  const std::string id = GuidUtils::Generate();
  const int32_t point = random.Range(1, 8), stars = random.Range(0, 5);
  const auto started = co_await Core()->Connection().VersusEventBattleStart(Core()->PlayerId(), id, true);
  if (!started.Success()) co_return started;
  co_await TheWar().Battles().SendBattleFinished(point, id, stars > 0, stars);
  co_return {};
}

struct Deed {
  const char* name;
  float weight;
  std::optional<ClanRole> least;  // none: for one without a clan
  Outcome (*act)(engine::Random&);
};
const Deed kDeeds[] = {
    {"join", 7, {}, Join},
    {"found", 3, {}, [](auto& random) { return Core()->CreateClanRequest(AnyForm(random, nullptr)); }},
    {"leave", 1, ClanRole::None, [](auto&) { return Core()->LeaveClan(); }},
    {"look", 3, ClanRole::None, [](auto&) { return Core()->Validate(); }},
    {"rename", 1, ClanRole::None,
     [](auto& random) {
       return Core()->PlayerCore().UpdatePlayerRequest(Format("Player {0}", random.Range(0, 99)), {}, "us",
                                                       false);
     }},
    {"ask", 4, ClanRole::Member, Ask},
    {"give", 6, ClanRole::Member, Give},
    {"fight", 4, ClanRole::Member, Fight},
    {"refill", 1, ClanRole::Member, [](auto&) { return TheWar().Refills().PurchaseEnergy(0); }},
    {"talk", 2, ClanRole::Member, [](auto&) { return WithoutResult(Core()->SendMessage({"Hello"})); }},
    {"advertise", 1, ClanRole::Member, [](auto&) { return WithoutResult(Core()->SendClan("us", "Come")); }},
    {"kick", 3, ClanRole::Moderator, [](auto& random) { return Core()->KickFromClan(AnyMember(random)); }},
    {"promote", 5, ClanRole::Moderator,
     [](auto& random) { return Core()->PromotePlayer(AnyMember(random)); }},
    {"demote", 2, ClanRole::Moderator, [](auto& random) { return Core()->DemotePlayer(AnyMember(random)); }},
    {"change", 2, ClanRole::Moderator,
     [](auto& random) { return Core()->UpdateClanRequest(AnyForm(random, Core()->State().Clan().get())); }},
    {"disband", 1, ClanRole::Administrator, [](auto&) { return Core()->DeleteClan(); }}};

const Deed& AnyDeed(engine::Random& random) {
  const IState& state = Core()->State();
  std::vector<float> weights;
  for (const Deed& deed : kDeeds) {
    const bool isOpen = deed.least ? state.Clan() && state.Role() >= *deed.least : !state.Clan();
    weights.push_back(isOpen ? deed.weight : 0);
  }
  return kDeeds[random.Weighted(weights).value()];
}

// ---- His game ----

class Member {
 public:
  Member(const std::string& name, const std::string& folder, const std::string& server)
      : name(name),
        folder(folder),
        game({.data = folder + "/" + name,
              .player = TestPlayer::Late,
              .width = 180,
              .height = 320,
              .seed = uint64_t(name[0]),
              .server = server,
              .beforeStart = SkipPictures}) {
    game.WaitForHome();
    auto& status = The<Game::ShopState>().Status();
    status.OverrideStatus(Game::StatusType::Diamond);  // or what he spends would lead to his promotion
    status.OnShowAlert();
  }

  void RestUntil(int64_t milliseconds) {
    const int64_t left = milliseconds - The<engine::WallClock>().UnixMilliseconds();
    if (left > 0) game.BeAway(double(left) / 1000);
  }

  std::string Act(uint64_t seed) {
    engine::Random random(seed);
    std::string told;
    for (int32_t left = random.Range(1, 5); left > 0; --left) {
      const Deed& deed = AnyDeed(random);
      const AsyncResult result = Await(deed.act(random));
      told += Format(" {0}", deed.name) + (result.Success() ? "" : Format("({0})", *result.ErrorCode));
    }
    return told;
  }

  void Refresh() {
    The<GameCore::Features::Alerts::AlertsFeature>().CloseAllAlerts();
    MustWork([] { return The<Game::PlayerManager>().UpdatePlayer(); });  // as each tab does
    if (!Core()->State().Registered())
      MustWork([this] { return Core()->PlayerCore().RegisterPlayer(name, GameCore::Icon{0}, "us"); });
    MustWork([] { return Core()->Validate(); });
    MustWork([] { return TheWarehouse().ValidateWithServer(); });
    TheWarehouse().SendAllIncomingDonationsToGame();
    if (IsClanMember(Core()->State().Role())) MustWork([] { return TheWar().GetMainInfo(); });
    game.driver->Skip(2);
  }

  void Look() {
    const Json last = ViewOf(folder, name);
    const ClanParams& params = Core()->Params();
    Json view = Json::Object({{"id", Core()->PlayerId()}, {"has", Wealth()}});
    view.Set("had", last["had"].IsObject() ? last["had"] : view["has"]);
    view.Set("prices",
             Json::Object({{"/clans/clan/create", params.createClanCost},
                           {"/clans/clan/update", params.updateClanCost},
                           {"/clans/battle/buy-energy", TheWar().Refills().GetEnergyResetPriceById(0)},
                           {"/players/player/update", Core()->PlayerCore().Params().UpdatePlayerCost}}));
    if (IsClanMember(Core()->State().Role())) view.Set("clan", SeenClan());
    engine::WriteFileSafely(PathOf(folder, name), view.Write());
  }

 private:
  template <class T>
  T Await(engine::Task<T> task) {
    for (int32_t left = 600; !task.IsDone(); --left) {
      if (left == 0) throw std::runtime_error("An answer does not come");
      if (game.driver->CanTap("Answers/ConfirmButton")) game.driver->Tap("Answers/ConfirmButton");
      game.driver->Skip(0.2);
    }
    return task.Result();
  }

  // On a busy computer an answer may come too late.
  template <class Ask>
  void MustWork(Ask ask) {
    AsyncResult result = Await(ask());
    for (int32_t tries = 0; MayHaveWorked(result) && tries < 5; ++tries) result = Await(ask());
    if (!result.Success())
      throw std::runtime_error(Format("{0} {1}", *result.ErrorCode, result.ErrorMessage.value_or("")));
  }

  Json SeenClan() {
    const Clan& clan = *Core()->State().Clan();
    Json members = Json::Object(), chat = Json::List();
    for (const UserPtr& user : clan.Users())
      members.Set(user->Id,
                  Json::List({user->Role, user->Score, user->DonationsGiven, user->DonationsRequested}));
    for (const auto& item : Await(Core()->GetTimeline(1)).Result.FeedItems)
      chat.Add(Format("{0} {1} {2}", item->id, item->type, item->info.CurrentValue));
    Json seen = Json::Object({{"id", clan.Id}, {"title", clan.Title}, {"score", clan.Score}});
    seen.Set("amount", clan.Amount).Set("members", members).Set("chat", chat);
    for (const auto& [id, stars] : TheWar().Data()->Points.ClansTotalPoints.rows)
      seen.Set("stars of " + id, stars);
    return seen;
  }

  const std::string name, folder;
  PlayedGame game;
};

std::string Obey(Member& member, const std::string& word, const std::string& number) try {
  if (word == "time") member.RestUntil(std::stoll(number));
  if (word == "act") return member.Act(std::stoull(number));
  if (word == "refresh") member.Refresh();
  if (word == "look") member.Look();
  return "ok";
} catch (const std::exception& problem) {
  return Format("FAULT {0}", problem.what()).substr(0, 200);
}

}  // namespace

void PlayInCompany(const std::string& name, const std::string& folder, Turns& host) {
  Member member(name, folder, host.Wait());
  std::string answer = "ok";
  for (std::vector<std::string> words; words = engine::Split(host.Pass(answer), " "), words[0] != "end";)
    answer = Obey(member, words[0], words.back());
  The<engine::Loop>().Quit();
}

Json ViewOf(const std::string& folder, const std::string& name) {
  return Json::Parse(engine::ReadFile(PathOf(folder, name)).value_or("{}"));
}

}  // namespace app
