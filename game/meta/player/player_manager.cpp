/*
 * Makes the player known to the game server and keeps his record there up to date. MeetServer
 * finds or creates his account, and Enter takes it on, then reads the part of the save that
 * belongs to that server. Records and profile changes form one chain through latest, and each
 * passes WaitForTurn before it is sent. A profile change is also a deal, so that it can be
 * finished later if the answer was lost. After a wait, a Ref tells whether the manager still
 * exists.
 */
#include "game/meta/player/player_manager.h"

#include "engine/core/format.h"
#include "engine/core/numbers.h"
#include "foundation/base/logger.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/save/save_feature.h"
#include "framework/time/time_module.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

using Chronometer::TimeModule;
using engine::Task;

namespace {

// What a passed location is worth; the waves of the current one divide the same amount among them.
constexpr float kLocationScore = 100;
constexpr const char *kProfileDeal = "profile", *kPrice = "price";  // they stand in players' saves

void LogOfPlayer(const std::string& message) { DebugUtils::Log("PlayerManager", message); }

// The target is either the copy about to be sent or the player's own state.
void Show(const Profile& profile, GameServer::LocalPlayer& player) {
  player.Nick = profile.nickname;
  player.Icon = profile.icon;
  player.Country = profile.country;
}

// The server has said that it knows no such player, or another one of that id.
bool IsStranger(const AsyncResult& answer) { return answer.ErrorCode == 404 || answer.ErrorCode == 403; }

}  // namespace

PlayerManager::PlayerManager(PlayerState& state, const ActivitiesState& activities)
    : state(state), activities(activities), server(FindThe<GameServer::GameServerFeature>()) {
  if (server) server->Inject(*this);
  GameCore::Deals& deals = state.Deals();
  deals.CloseWith([this](std::string deal) { return server->Connection().CloseDeal(this->state, deal); });
  // Finishes a profile deal outside of Change. Its last answer and its terms are enough for that,
  // so no running change is needed.
  deals.Handle(kProfileDeal, [this, &deals](GameCore::Deal deal) {
    return deals.End(deal, deal.LastAnswer(), [this, deal] { TakeProfile(deal); });
  });
}

GameServer::ServerPlayerPtr PlayerManager::CreateInstance() const {
  return std::make_shared<GameServer::ServerPlayer>();
}

bool PlayerManager::IsRegistered() const { return server && server->PlayerCore().Registered(); }

std::string PlayerManager::ValidatedNickname() const {
  // His own nick comes first, then a temporary one made from his id, and the default one only
  // while he has no id.
  if (!state.Nick.empty()) return state.Nick;
  using namespace GameServer::PlayerValidationHelper;
  return state.Id.empty() ? DefaultNick() : PlayerIdToTempNick(state.Id);
}

// ---- The start ----

Task<AsyncResult> PlayerManager::ValidatePlayer() {
  const auto& time = The<TimeModule>();
  // A clock that is neither valid nor offline stops the start before any score is touched. Being
  // offline is no obstacle.
  if (!time.IsValid() && !time.IsOffline()) {
    LogOfPlayer(engine::Format("if (!TimeModule.IsValid = {0} && !TimeModule.IsOffline) = {1}",
                               time.IsValid(), time.IsOffline()));
    co_return {kLocalFailure, {}};
  }
  UpdateScore();
  UpdateWeeklyScores();
  LogOfPlayer(engine::Format("ValidatePlayer Id = [{0}] isNewPlayer = {1}", state.Id, state.Id.empty()));
  const auto* backend = FindThe<PELX::PELXFeature>();
  // The outcome is not looked at, so the start goes on without the server. WaitForTurn calls
  // MeetServer again before anything is sent.
  if (!backend || !backend->NoInternetConnection()) co_await MeetServer();
  co_return {};
}

// ---- Who he is at the server ----

Task<AsyncResult> PlayerManager::MeetServer() {
  // Callers share one introduction while it runs. After a failure the next call starts another,
  // unless he is known by then or the server has refused him; then the finished task gives the old
  // answer.
  if (meeting.IsDone() && !isKnown && !isRefused) meeting = Introduce();
  return meeting;
}

// His place in a top is asked for because only he gets it, and it changes nothing.
Task<AsyncResult> PlayerManager::Introduce() {
  if (!server) co_return {kLocalFailure, "There is no game server"};
  const engine::Ref<PlayerManager> self = this;
  // A copy, since the loop waits between its steps and Enter changes the list in the state.
  std::vector<PlayerState::Account> accounts = state.elsewhere;
  // The present account is tried before those from elsewhere, so he changes accounts only if the
  // server does not know this one.
  if (!state.Id.empty()) accounts.insert(accounts.begin(), {state.Id, state.PrivateKey});
  for (const PlayerState::Account& account : accounts) {
    const AsyncResult answer =
        co_await server->Connection().GetUsersTop(account.id, account.privateKey, 1, "all_time", "");
    if (!self) throw engine::Cancelled();
    if (answer.Success()) co_return Enter(account);
    // Any other failure tells nothing about the account. Going on would create a second player
    // because of, say, a lost connection.
    if (!IsStranger(answer)) co_return answer;
  }
  co_return co_await CreatePlayer();
}

Task<AsyncResult> PlayerManager::CreatePlayer() {
  const engine::Ref<PlayerManager> self = this;
  LogOfPlayer("PELX Connection confirm");
  const auto answer = co_await server->Connection().CreatePlayer();
  if (!self) throw engine::Cancelled();
  if (answer.Success()) {
    LogOfPlayer("CreatePlayerSuccess Id = [" + answer.Result.Id + "]");
    co_return Enter({answer.Result.Id, answer.Result.PrivateKey});
  }
  // Only a clear no counts as a refusal and ends further tries. If the request may have worked,
  // MeetServer can ask again.
  isRefused = !MayHaveWorked(answer);
  LogOfPlayer(engine::Format("CreatePlayerFail Code [{0}] Message:{1}", answer.ErrorCodeOrDefault(),
                             answer.ErrorMessage.value_or("")));
  co_return answer;
}

// Nothing has been read yet of what belongs to a server. So when this is not the one of the last time, shares
// only change hands.
AsyncResult PlayerManager::Enter(PlayerState::Account account) {
  auto* saves = FindThe<GameCore::Features::Save::SaveFeature>();
  // Compared before the id is overwritten below. It is also true for a player who had no id until
  // now.
  isNewHere = account.id != state.Id;
  // The account is about to become the present one and must not stand in both places.
  std::erase_if(state.elsewhere, [&](const auto& each) { return each.id == account.id; });
  if (isNewHere && !state.Id.empty()) {
    // The old account goes to the list with its share of the save and its deals, while those kept
    // for the new one are handed in. This needs the old id and key, so it comes before they are
    // replaced.
    state.elsewhere.push_back({state.Id, state.PrivateKey, saves ? saves->ChangeServer(account.kept) : Json(),
                               state.ChangeServer(account.deals)});
  }
  state.Id = account.id;
  state.PrivateKey = account.privateKey;
  state.ReadDeals();
  if (saves) saves->ReadServersShare();
  isKnown = true;
  // Saved at once: if a first id were lost, the next start would create yet another player.
  if (isNewHere && saves) saves->SaveNow();
  // While money is not there yet, nothing is sent from here; PostInit sees isNewHere and does it.
  if (isNewHere && money) UpdatePlayer().Forget();
  return {};
}

// ---- The score ----

void PlayerManager::UpdateScore() {
  const StorylineState& storyline = activities.Storyline();
  const LocationInfo* here = storyline.CurrentLocation();
  // With 5 of 20 waves passed this is 100 / 20 * 5 = 25. A location without waves gives 0 and is
  // never divided by.
  const float ofWaves = here && here->CountWaves() > 0
                            ? kLocationScore / float(here->CountWaves()) * float(here->LastPassedWave())
                            : 0;
  const float ofLocations = kLocationScore * float(std::max(storyline.LastPassedLocation(), 0));
  // With 3 as the last passed location and the 25 from above, the score is 25 + 300 + 100 = 425.
  // The last 100 is what everyone starts with.
  state.Score = engine::Truncate(ofWaves + ofLocations + kLocationScore);
}

void PlayerManager::UpdateWeeklyScores() {
  const auto& time = The<TimeModule>();
  state.UpdateWeeklyScore(time.ActualTime(), time.IsValid());
}

void PlayerManager::UpdatePlayerScore() {
  const double before = state.Score;
  UpdateScore();
  // A score that has not risen is sent only if the last record failed or a deal is still open.
  if (state.Score > before || isScoreUnheard || !state.Deals().IsEmpty()) UpdatePlayer().Forget();
}

// ---- The record and the profile ----
// Whatever is sent waits for the one before it, or the server could hear an old profile after a new one.

Task<AsyncResult> PlayerManager::WaitForTurn(Task<AsyncResult> earlier) {
  const engine::Ref<PlayerManager> self = this;
  // Its result is ignored, so a failed send does not hold up the next one.
  if (!earlier.IsDone()) co_await earlier;
  if (!self) throw engine::Cancelled();
  const AsyncResult met = co_await MeetServer();
  if (!self) throw engine::Cancelled();
  if (!met.Success()) co_return met;
  auto& time = The<TimeModule>();
  if (!time.IsValid()) co_await time.Validate();
  if (!time.IsValid()) co_return NoAnswer();
  if (!self) throw engine::Cancelled();
  co_await state.Deals().GoOn();  // a change that was left may have worked
  if (!self) throw engine::Cancelled();
  co_return {};
}

Task<AsyncResult> PlayerManager::Send(std::optional<Profile> change, std::string deal) {
  const engine::Ref<PlayerManager> self = this;
  // Worked out when the turn has come, not when the update was asked for, so a record that had to
  // wait is not outdated.
  UpdateScore();
  UpdateWeeklyScores();
  state.HardCurrency = money ? money->GetCurrency(CurrencyType::Hard) : 0;
  // Comes before the copy, so what listeners change in the state still goes along.
  sending.Raise();
  // The new profile is laid over a copy. The state takes it on only in TakeProfile, when the deal
  // has ended well.
  GameServer::LocalPlayer record = state;
  if (change) Show(*change, record);
  const AsyncResult answer =
      co_await server->Connection().UpdatePlayer(record, record.Id, record.Id, 0, deal, isNewHere);
  // Makes UpdatePlayerScore send again even if the score stays the same.
  if (self) isScoreUnheard = !answer.Success();
  if (self && answer.Success()) isNewHere = false;
  co_return answer;
}

// The old end of the chain is what the new task waits for, and that task becomes the end.
Task<AsyncResult> PlayerManager::UpdatePlayer() { return latest = Report(latest); }

void PlayerManager::WearBadge(GameCore::Adapters::ActiveBadge badge) {
  // No badge counts as the default one, so choosing that while wearing none sends nothing.
  if (badge == state.ActiveBadge.value_or(GameCore::Adapters::ActiveBadge())) return;
  state.ActiveBadge = std::move(badge);
  UpdatePlayer().Forget();
}

Task<AsyncResult> PlayerManager::Report(Task<AsyncResult> earlier) {
  const AsyncResult itsTurn = co_await WaitForTurn(earlier);
  co_return itsTurn.Success() ? co_await Send() : itsTurn;
}

void PlayerManager::PostInit() {
  // A known player without open deals has nothing to report at this point.
  if (!isKnown || isNewHere || !state.Deals().IsEmpty()) UpdatePlayer().Forget();
}

Task<> PlayerManager::ChangeProfile(Profile profile, double price, Block<> onSuccess, FailBlock onFail) {
  // A second change while one is running fails at once and does not join the chain.
  if (isChangingProfile) co_return DelegateUtils::SafeInvoke(onFail);
  const engine::Ref<PlayerManager> self = this;
  isChangingProfile = true;
  // It takes a place in the same chain as the records, so an update asked for later waits for it.
  const Task<AsyncResult> changing = latest = Change(latest, std::move(profile), price);
  const AsyncResult changed = co_await changing;
  if (!self) throw engine::Cancelled();
  isChangingProfile = false;
  if (!changed.Success()) co_return DelegateUtils::SafeInvoke(onFail, changed);
  DelegateUtils::SafeInvoke(onSuccess);  // first, as it is the caller who marks him as registered
  // The callback may have ended the manager, so this is asked once more.
  if (self) profileChanged.Raise();
}

Task<AsyncResult> PlayerManager::Change(Task<AsyncResult> earlier, Profile profile, double price) {
  const engine::Ref<PlayerManager> self = this;
  const AsyncResult itsTurn = co_await WaitForTurn(earlier);
  if (!itsTurn.Success()) co_return itsTurn;
  // WaitForTurn may just have finished a deal from an earlier try. If the wanted profile already
  // stands, opening another deal would take the price twice, so only the record is sent.
  const bool isPaid = price > 0 && profile == Profile{state.Nick, state.Icon, state.Country};
  if (isPaid) co_return co_await Send();  // an earlier try has worked
  const AsyncResultOf<GameCore::Deal> deal =
      co_await state.Deals().Open(kProfileDeal, engine::Write(profile).Set(kPrice, price));
  if (!self) throw engine::Cancelled();
  if (!deal.Success()) co_return deal;
  const AsyncResult answer = co_await Send(profile, deal.Result.id);
  if (!self) throw engine::Cancelled();
  // The lambda may refer to deal, since the coroutine keeps it until End is done.
  co_return co_await state.Deals().End(deal.Result, answer, [&] { TakeProfile(deal.Result); });
}

void PlayerManager::TakeProfile(const GameCore::Deal& change) {
  const double price = change.terms[kPrice].AsDouble();
  // The price is taken only when the deal ends, not when it is opened. A free change never touches
  // money; if the purchase fails, the deal is noted as owed.
  if (price > 0 && !money->Buy({CurrencyType::Hard, price})) state.Deals().Owe(change);
  if (!change.IsOwed()) Show(engine::Read<Profile>(change.terms), state);
}

Task<> PlayerManager::RequestRegistration() {
  const engine::Ref<PlayerManager> self = this;
  auto* screens = FindThe<GameCore::IScreens>();
  if (!server || !screens || IsRegistered()) co_return;
  const bool hasRegistered = co_await screens->OpenRegistration();
  if (!self) co_return;
  if (hasRegistered) profileChanged.Raise();
  // Asks the server's side again instead of relying on the screen's answer, so clans open only for
  // a player who is registered there.
  if (IsRegistered()) screens->OpenClans();
}

}  // namespace Tovaru::Game
