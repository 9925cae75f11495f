/*
 * Plays one player's game as a host tells it, word by word. PlayInCompany builds a Member from the
 * arrival it hears first and hands each further word to Obey, which turns failures into an answer.
 * Deeds picked by chance work on the clan, the war, the warehouse and the promo codes, while Await
 * lets frames pass until their tasks are done. What a look finds goes into a JSON file beside the
 * game's data, where the judge of the company's servers reads it too. A refresh has to come before
 * a look, which relies on what was fetched then.
 */
#include "tests/company/member.h"

#include "app/testing/played_game.h"
#include "app/testing/versus_war.h"
#include "clans/core/modules/perks.h"
#include "clans/core/modules/warehouse.h"
#include "engine/core/format.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/data/record_file.h"
#include "engine/net/answers.h"
#include "engine/platform/device.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/backend/game_server/player_core.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/tqgc.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/player/player_manager.h"
#include "game/meta/shop/shop_state.h"
#include "tests/company/books.h"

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
// At home the servers run inside the game's own process, so finding one here tells the two places
// apart.
bool IsAtHome() { return engine::FindThe<services::Server>() != nullptr; }
const char* Place() { return IsAtHome() ? "home" : "company"; }
Warehouse& TheWarehouse() { return *Core()->State().Warehouse(); }

// The names of the currencies become the keys under which the judge compares "has", "had" and what
// was given.
Json Wealth() {
  Json wealth = Json::Object();
  for (const CurrencyType type : {CurrencyType::Soft, CurrencyType::Hard, CurrencyType::Keys})
    wealth.Set(engine::NameOf(type), The<Game::MetaCurrencyManager>().GetCurrency(type));
  return wealth;
}

// ---- What he does by chance, mostly without a look at what has changed ----

ClanEdit AnyForm(engine::Random& random, const Clan* clan) {
  // Without a clan this is the form for founding one, so all of it is filled in. With one,
  // somebody below administrator changes the icon alone.
  ClanEdit form(Core()->PlayerId(), clan);
  form.Icon = {random.Range(0, 5)};
  if (clan && !IsAdministrator(Core()->State().Role())) return form;
  // The end of a range is left out, so there are eight titles, "Company 1" to "Company 8", and
  // several clans may share one. Join searches for the same first word.
  form.Title = Format("Company {0}", random.Range(1, 9));
  form.Country = "us";
  form.IsPublic = random.Chance(0.6);
  return form;
}

// Needs a clan. The choice may fall on the player himself or on somebody above him, and then the
// servers have to cope with that.
std::string AnyMember(engine::Random& random) {
  const auto& users = Core()->State().Clan()->Users();
  return users.empty() ? "" : users[size_t(random.Range(0, int32_t(users.size())))]->Id;
}

// In company the others', and at home one that was there before him.
Outcome Join(engine::Random& random) {
  const auto found = co_await Core()->SearchClan({.search = IsAtHome() ? "Iron Wolves" : "Company"}, 1);
  if (found.Result.empty()) co_return found;
  co_return co_await Core()->JoinClan(found.Result[size_t(random.Range(0, int32_t(found.Result.size())))]);
}

// Picks resource 1 or 2, and asks for as much as the warehouse names for it.
Outcome Ask(engine::Random& random) {
  const auto resource = *TheWarehouse().GetResourceWithTypeById(0, random.Range(1, 3));
  co_return co_await TheWarehouse().RequestResource(resource,
                                                    TheWarehouse().GetRequestingAmountOfResources(resource));
}

Outcome Give(engine::Random& random) {
  const auto feed = co_await Core()->GetTimeline(1);
  // Looks for somebody else's request on the first page of the chat. Each one is passed over with
  // a chance of 0.3, so that not everybody gives to the same.
  for (const auto& item : feed.Result.FeedItems) {
    if (item->FeedType() != ClanChatFeedItemType::ResourceRequest || item->playerId == Core()->PlayerId() ||
        random.Chance(0.3))
      continue;
    // Nobody waits for this first gift, so the second is sent while it may still be on its way.
    if (random.Chance(0.3)) TheWarehouse().SendResource(item->info).Forget();  // he taps twice
    co_return co_await WithoutResult(TheWarehouse().SendResource(item->info));
  }
  co_return feed;
}

// One id ties the end of the battle to its start. Stars run from 0 to 4, and 0 is a defeat. A
// refused start ends the deed, while the answer to the finish is not looked at.
Outcome Fight(engine::Random& random) {
  const std::string id = GuidUtils::Generate();
  const int32_t point = random.Range(1, 8), stars = random.Range(0, 5);
  const auto started = co_await Core()->Connection().VersusEventBattleStart(Core()->PlayerId(), id, true);
  if (!started.Success()) co_return started;
  co_await TheWar().Battles().SendBattleFinished(point, id, stars > 0, stars);
  co_return {};
}

// By the map of his clan, or by the calendar, which also knows those of clans that he has left.
Outcome TakePrize(engine::Random& random) {
  if (random.Chance(0.5) && TheWar().Data()) co_return co_await WithoutResult(TheWar().Prize().GetReward());
  auto& calendar = The<GameCore::Features::Events::EventsFeature>();
  const AsyncResult asked = co_await calendar.GetMainInfo();
  if (!asked.Success()) co_return asked;
  // Goes over a copy, as the calendar may replace its list while the reward is awaited. The first
  // event that still has a reward ends the search.
  for (const auto& event : std::vector(calendar.Data()->historyEvents)) {
    if (event.canTakeReward) co_return co_await calendar.TakeReward(event);
  }
  co_return {};
}

// ---- Promo codes ----
// Whoever has had no answer types his code again. He remembers it also when the game is killed.

struct TypedCode {
  // A code counts for the place where it was typed, and is sent again only there.
  std::string place, code;
  static void Fields(auto& self, auto& field) {
    field("place", self.place);
    field("code", self.code);
  }
};
using TypedCodes = engine::RecordFile<std::vector<TypedCode>>;
constexpr const char* kTypedCodes = "typed_codes.json";

// Sends the codes remembered for this place in their order. An answer that leaves open whether the
// code worked stops the round and keeps that code and those after it for the next try; a clear
// answer, be it yes or no, strikes it off.
Outcome TypeCodes() {
  AsyncResult answer;
  for (const TypedCode& typed : std::vector(*TypedCodes(kTypedCodes))) {
    if (typed.place != Place()) continue;
    answer = co_await The<PELX::PELXFeature>().RequestCode(typed.code);
    if (MayHaveWorked(answer)) break;
    // The list is opened anew after the wait, and loses every entry with this place and code. If
    // GIFT-3 was typed twice, the first answer strikes both, though the copy still sends the
    // second.
    TypedCodes codes(kTypedCodes);
    std::erase_if(*codes, [&](auto& each) { return each.place == typed.place && each.code == typed.code; });
    codes.Save();
  }
  co_return answer;
}

// The code is on the disk before it is sent, so a game killed in between finds it there at its
// next start. Older codes go first, so the outcome may be that of one of them.
Outcome EnterCode(engine::Random& random) {
  TypedCodes codes(kTypedCodes);
  codes->push_back({Place(), Format("GIFT-{0}", random.Range(0, kPromoCodes))});
  codes.Save();
  co_return co_await TypeCodes();
}

// ---- One after another ----

struct Deed {
  const char* name;
  float weight;
  std::optional<ClanRole> least;  // none: for one without a clan
  Outcome (*act)(engine::Random&);
};
// Weights count only against those of the other deeds open at the moment. "code" and "prize" stand
// here twice because an entry is either for players without a clan or for those with one.
const Deed kDeeds[] = {
    {"join", 7, {}, Join},
    {"found", 3, {}, [](auto& random) { return Core()->CreateClanRequest(AnyForm(random, nullptr)); }},
    {"leave", 1, ClanRole::None, [](auto&) { return Core()->LeaveClan(); }},
    {"look", 3, ClanRole::None, [](auto&) { return Core()->Validate(); }},
    {"read", 1, ClanRole::None, [](auto&) { return WithoutResult(Core()->GetGlobalTimeline(1)); }},
    {"code", 1, {}, EnterCode},
    {"code", 1, ClanRole::None, EnterCode},
    {"prize", 1, {}, TakePrize},
    {"prize", 1, ClanRole::None, TakePrize},
    {"take", 1, ClanRole::None,
     [](auto&) {
       TheWarehouse().SendAllIncomingDonationsToGame();
       return Outcome::Done();
     }},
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
    // ClanRole::None as the least role lets in everybody who has a clan, even without a rank in
    // it. Without a clan the open weights are 7, 3, 1 and 1, so he joins one in 7 of 12 cases.
    const bool isOpen = deed.least ? state.Clan() && state.Role() >= *deed.least : !state.Clan();
    weights.push_back(isOpen ? deed.weight : 0);
  }
  return kDeeds[random.Weighted(weights).value()];
}

// ---- His game ----

// From one frame to another nothing is heard of the servers, though they do what they are asked.
engine::Subscription LoseAnswers(int32_t first, int32_t last) {
  // Shared, because the handler is const and may be copied, yet all copies have to count the same
  // frames. Counting starts at 1, so an arrival with both numbers at 0 loses nothing. With 10 and
  // 30, answers are held from frame 10 and let through in frame 30.
  const auto frame = std::make_shared<int32_t>(0);
  return The<engine::Loop>().On(engine::Phase::Start, [=] {
    ++*frame;
    if (*frame == first) The<engine::Answers>().Hold("");
    if (*frame == last) The<engine::Answers>().Restore("");
  });
}

// One started game and what is needed to steer it. Its methods throw when something is wrong, and
// Obey makes an answer of that.
class Member {
 public:
  // The data folder bears the player's name, so a game started after a kill goes on from what was
  // saved. The seed is the first letter, 65 for Ann, and thus the same at each start.
  Member(const std::string& name, const std::string& folder, const Arrival& arrival)
      : name(name),
        folder(folder),
        game({.data = folder + "/" + name,
              .secondsAway = arrival.secondsAway,
              .content = folder + "/content",
              .player = TestPlayer::Late,
              .width = 180,
              .height = 320,
              .seed = uint64_t(name[0]),
              .server = arrival.server,
              .beforeStart = [this, &arrival] {
                SkipPictures();
                // Books have to exist before anybody plays, so they are opened before the start,
                // and only where the servers are in this process.
                if (IsAtHome()) books.emplace(The<services::Server>());
                losing = LoseAnswers(arrival.firstLost, arrival.lastLost);
              }}) {
    ComeHome();
    auto& status = The<Game::ShopState>().Status();
    status.OverrideStatus(Game::StatusType::Diamond);  // or what he spends would lead to his promotion
    status.OnShowAlert();
  }

  // Takes a moment, not a duration: with the clock at 60,000 and a word of 150,000 the game is
  // away for 90 seconds. A moment already past changes nothing.
  void RestUntil(int64_t milliseconds) {
    const int64_t left = milliseconds - The<engine::WallClock>().UnixMilliseconds();
    if (left > 0) game.BeAway(double(left) / 1000);
  }

  // The seed settles the number of deeds, one to four, and the choices in them, though what is
  // open depends on the state of the clan. A refused deed is told with its error code and is no
  // fault, since he acts on old knowledge.
  std::string Act(uint64_t seed) {
    engine::Random random(seed);
    std::string told;
    for (int32_t left = random.Range(1, 5); left > 0; --left) {
      CloseAlerts();  // they would lie over a question
      const Deed& deed = AnyDeed(random);
      const AsyncResult result = Await(deed.act(random));
      told += Format(" {0}", deed.name) + (result.Success() ? "" : Format("({0})", *result.ErrorCode));
    }
    return told;
  }

  // Brings the player up to date in steps, each of which must work: himself, his registration if
  // this place does not know him yet, his clan, his warehouse, and the war if he is a member.
  void Refresh(bool takesGifts) {
    CloseAlerts();
    MustWork([] { return The<Game::PlayerManager>().UpdatePlayer(); });  // as each tab does
    if (!Core()->State().Registered())
      MustWork([this] { return Core()->PlayerCore().RegisterPlayer(name, GameCore::Icon{0}, "us"); });
    MustWork([] { return Core()->Validate(); });
    MustWork([] { return TheWarehouse().ValidateWithServer(); });
    if (takesGifts) TheWarehouse().SendAllIncomingDonationsToGame();
    if (IsClanMember(Core()->State().Role())) MustWork([] { return TheWar().GetMainInfo(); });
    // Codes without a clear answer get up to five tries. What is left after that is no fault, as
    // it stays in the file for the next refresh.
    for (int32_t tries = 0; tries < 5 && MayHaveWorked(Await(TypeCodes())); ++tries) game.driver->Skip(1);
    game.driver->Skip(2);
  }

  // All of this is on the disk, so nothing of it may ever be forgotten.
  void Look() {
    // The save comes before the view, so a game killed between the two has at least what its last
    // view says.
    if (!Await(GameCore::SaveToDisk())) throw std::runtime_error("The save cannot be written");
    Json view = ViewOf(folder, name), here = LookAround();
    // This refers into the view that is changed below, so all comparisons with the past come
    // first.
    const Json& before = view[Place()];
    if (before.Has("id") && before["id"] != here["id"])
      throw std::runtime_error(
          Format("{0} is {1} now, not {2}", Place(), here["id"].Text(), before["id"].Text()));
    // Marks may only grow. If one was 5000 at the last look and is 0 now, the game has lost
    // something it had saved.
    for (const auto& [mark, value] : before["marks"].AsObject()) {
      if (here["marks"][mark].AsLong() < value.AsLong())
        throw std::runtime_error(Format("{0}, he has forgotten what he had {1}", Place(), mark));
    }
    // At home nobody else can judge, so it happens here. What was given is kept in the view,
    // because the judge in company needs it when these servers no longer run.
    if (books) {
      here.Set("given", books->GivenTo(here));
      const std::string faults = books->Faults() + books->FaultsOf(here);
      if (!faults.empty()) throw std::runtime_error("At home he " + faults);
    }
    view.Set("has", Wealth());
    // Set at the first look and kept from then on, as the sum from which all later wealth is
    // reckoned.
    if (!view.Has("had")) view.Set("had", view["has"]);
    engine::WriteFileSafely(PathOf(folder, name), view.Set("place", Place()).Set(Place(), here).Write());
  }

 private:
  // Over what the start may have to say or to ask.
  void ComeHome() {
    const auto isHome = [this] { return !game.driver->Find("Root/Start") && game.driver->Find("Home"); };
    // Gives the start 600 steps of 0.5, accepting alerts on the way, and then fails with the texts
    // on the screen.
    for (int32_t left = 600; !isHome(); --left) {
      if (left == 0)
        throw std::runtime_error("The game does not start: " + engine::Join(game.driver->Texts(), " | "));
      if (game.driver->CanTap("Alert/Panel/Answers/Accept")) game.driver->Tap("Alert/Panel/Answers/Accept");
      game.driver->Skip(0.5);
    }
    game.driver->Skip(1);
  }

  static void CloseAlerts() { The<GameCore::Features::Alerts::AlertsFeature>().CloseAllAlerts(); }

  // A task gets on only while frames run, so this steps the game by 0.2 up to 600 times. Some
  // deeds ask the player first, and the tap on the button confirms them.
  template <class T>
  T Await(engine::Task<T> task) {
    for (int32_t left = 600; !task.IsDone(); --left) {
      if (left == 0)
        throw std::runtime_error("An answer does not come: " + engine::Join(game.driver->Texts(), " | "));
      if (game.driver->CanTap("Answers/ConfirmButton")) game.driver->Tap("Answers/ConfirmButton");
      game.driver->Skip(0.2);
    }
    return task.Result();
  }

  // On a busy computer an answer may come too late.
  template <class Ask>
  void MustWork(Ask ask) {
    // Takes a function, since each try needs a new task. It asks at most six times, and again only
    // while the answer leaves the outcome open; a clear refusal throws at once. What is passed
    // here must therefore bear being done twice.
    AsyncResult result = Await(ask());
    for (int32_t tries = 0; MayHaveWorked(result) && tries < 5; ++tries) result = Await(ask());
    if (!result.Success())
      throw std::runtime_error(Format("{0} {1}", *result.ErrorCode, result.ErrorMessage.value_or("")));
  }

  Json LookAround() {
    const ClanParams& params = Core()->Params();
    Json here = Json::Object({{"id", Core()->PlayerId()}, {"device", The<engine::Device>().id}});
    here.Set("prices",
             Json::Object({{"/clans/clan/create", params.createClanCost},
                           {"/clans/clan/update", params.updateClanCost},
                           {"/clans/battle/buy-energy", TheWar().Refills().GetEnergyResetPriceById(0)},
                           {"/players/player/update", Core()->PlayerCore().Params().UpdatePlayerCost}}));
    // Look compares these by name with the last view, so a value that may rightly fall does not
    // belong here.
    here.Set("marks", Json::Object({{"read", Core()->State().GlobalChatLastFeedItemId()},
                                    {"asked for", TheWarehouse().RequestBlockingTime()}}));
    // Gifts not yet taken, which the judge subtracts from what is due. Resource 1 counts as Soft
    // and any other as Keys: gifts of 100 and 50 of the first and 3 of the second make Soft 150
    // and Keys 3.
    Json waiting = Json::Object({{"Soft", 0}, {"Keys", 0}});
    for (const IncomingDonation& gift : TheWarehouse().IncomingDonations()) {
      Json& sum = waiting.At(gift.resourceId == 1 ? "Soft" : "Keys");
      sum = sum.AsDouble() + gift.value;
    }
    here.Set("waiting", waiting);
    if (Core()->State().IsUserInClan()) here.Set("clan", SeenClan());
    return here;
  }

  // Members of one clan must see exactly the same here, as their views are compared whole. So
  // nothing may go in that differs from player to player. Without a rank there is just the id, and
  // the comparison skips views without members.
  Json SeenClan() {
    const Clan& clan = *Core()->State().Clan();
    Json seen = Json::Object({{"id", clan.Id}});
    if (!IsClanMember(Core()->State().Role())) return seen;
    Json members = Json::Object(), chat = Json::List();
    for (const UserPtr& user : clan.Users())
      members.Set(user->Id,
                  Json::List({user->Role, user->Score, user->DonationsGiven, user->DonationsRequested}));
    for (const auto& item : Await(Core()->GetTimeline(1)).Result.FeedItems)
      chat.Add(Format("{0} {1} {2}", item->id, item->type, item->info.CurrentValue));
    seen.Set("title", clan.Title).Set("score", clan.Score);
    seen.Set("amount", clan.Amount).Set("members", members).Set("chat", chat);
    for (const auto& [id, stars] : TheWar().Data()->Points.ClansTotalPoints.rows)
      seen.Set("stars of " + id, stars);
    return seen;
  }

  const std::string name, folder;
  // These two stand before the game because its construction runs beforeStart, which fills them.
  std::optional<Books> books;  // of his own servers
  engine::Subscription losing;
  PlayedGame game;
};

// Whatever is thrown becomes an answer, cut to 200 characters, so the host does not wait in vain
// and the game can hear the next word. Only "act" has something of its own to tell.
std::string Obey(Member& member, const std::string& word, const std::string& number) try {
  if (word == "time") member.RestUntil(std::stoll(number));
  if (word == "act") return member.Act(std::stoull(number));
  if (word == "refresh") member.Refresh(number == "1");
  if (word == "look") member.Look();
  return "ok";
} catch (const std::exception& problem) {
  return Format("FAULT {0}", problem.what()).substr(0, 200);
}

}  // namespace

// Each Pass hands over the last answer and waits for the next word. The first "ok" thus tells the
// host that the game has come through its start.
void PlayInCompany(const std::string& name, const std::string& folder, Turns& host) {
  const auto arrival = engine::Read<Arrival>(Json::Parse(host.Wait()));
  Member member(name, folder, arrival);
  std::string answer = "ok";
  // For a word without a number, such as "look", the last word is the word itself, and Obey does
  // not read it as a number.
  for (std::vector<std::string> words; words = engine::Split(host.Pass(answer), " "), words[0] != "end";)
    answer = Obey(member, words[0], words.back());
  The<engine::Loop>().Quit();
}

// Before the first look there is no file, and the view is an empty object.
Json ViewOf(const std::string& folder, const std::string& name) {
  return Json::Parse(engine::ReadFile(PathOf(folder, name)).value_or("{}"));
}

}  // namespace app
