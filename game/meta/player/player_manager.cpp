#include "game/meta/player/player_manager.h"

#include "engine/core/format.h"
#include "engine/core/numbers.h"
#include "foundation/base/logger.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/question.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/time/time_module.h"
#include "game/meta/currencies/meta_currency_manager.h"

namespace Tovaru::Game {

using Chronometer::TimeModule;
using engine::Task;

namespace {

constexpr float kLocationScore = 100;

void LogOfPlayer(const std::string& message) { DebugUtils::Log("PlayerManager", message); }

}  // namespace

PlayerManager::PlayerManager(PlayerState& state, const ActivitiesState& activities)
    : state(state), activities(activities), server(FindThe<GameServer::GameServerFeature>()) {
  if (server) server->Inject(*this);
}

GameServer::ServerPlayerPtr PlayerManager::CreateInstance() const {
  return std::make_shared<GameServer::ServerPlayer>();
}

bool PlayerManager::IsRegistered() const { return server && server->PlayerCore().Registered(); }

std::string PlayerManager::ValidatedNickname() const {
  if (!state.Nick.empty()) return state.Nick;
  using namespace GameServer::PlayerValidationHelper;
  return state.Id.empty() ? DefaultNick() : PlayerIdToTempNick(state.Id);
}

// ---- The start ----

Task<AsyncResult> PlayerManager::ValidatePlayer() {
  const auto& time = The<TimeModule>();
  if (!time.IsValid() && !time.IsOffline()) {
    LogOfPlayer(engine::Format("if (!TimeModule.IsValid = {0} && !TimeModule.IsOffline) = {1}",
                               time.IsValid(), time.IsOffline()));
    return Task<AsyncResult>::Done(kLocalFailure, ErrorMessage());
  }
  UpdateScore();
  UpdateWeeklyScores();
  const bool isNew = state.Id.empty();
  LogOfPlayer(engine::Format("ValidatePlayer Id = [{0}] isNewPlayer = {1}", state.Id, isNew));
  const auto* backend = FindThe<PELX::PELXFeature>();
  if (isNew && server && !(backend && backend->NoInternetConnection())) return CreatePlayer();
  if (isNew) LogOfPlayer("No Internet Connection");
  validated = true;
  return Task<AsyncResult>::Done();
}

Task<AsyncResult> PlayerManager::CreatePlayer() {
  const engine::Ref<PlayerManager> self = this;
  LogOfPlayer("PELX Connection confirm");
  const auto answer = co_await server->Connection().CreatePlayer();
  if (!self) throw engine::Cancelled();
  validated = answer.Success();
  if (!answer.Success()) {
    LogOfPlayer(engine::Format("CreatePlayerFail Code [{0}] Message:{1}", answer.ErrorCodeOrDefault(),
                               answer.ErrorMessage.value_or("")));
    co_return {};
  }
  state.Id = answer.Result.Id;
  state.PrivateKey = answer.Result.PrivateKey;
  LogOfPlayer("CreatePlayerSuccess Id = [" + state.Id + "]");
  // The game does not save by itself yet, and a player who quit now would be created again.
  if (auto* saving = FindThe<GameCore::ISaving>()) saving->SaveNow();
  co_return {};
}

// ---- The score ----

void PlayerManager::UpdateScore() {
  const StorylineState& storyline = activities.Storyline();
  const LocationInfo* here = storyline.CurrentLocation();
  const float ofWaves = here && here->CountWaves() > 0
                            ? kLocationScore / float(here->CountWaves()) * float(here->LastPassedWave())
                            : 0;
  const float ofLocations = kLocationScore * float(std::max(storyline.LastPassedLocation(), 0));
  state.Score = engine::Truncate(ofWaves + ofLocations + kLocationScore);
}

void PlayerManager::UpdateWeeklyScores() {
  const auto& time = The<TimeModule>();
  state.UpdateWeeklyScore(time.ActualTime(), time.IsValid());
}

void PlayerManager::UpdatePlayerScore() {
  if (!CanSend()) return;
  const double before = state.Score;
  UpdateScore();
  if (state.Score <= before && !isScoreUnheard) return;
  if (money) state.HardCurrency = money->GetCurrency(CurrencyType::Hard);
  Send(state).Forget();
}

// ---- The profile ----

bool PlayerManager::CanSend() const { return validated && server && The<TimeModule>().IsValid(); }

Task<AsyncResult> PlayerManager::Send(GameServer::LocalPlayer record) {
  const engine::Ref<PlayerManager> self = this;
  const AsyncResult answer = co_await server->Connection().UpdatePlayer(record, record.Id, record.Id, 0);
  if (self) isScoreUnheard = !answer.Success();
  co_return answer;
}

Task<AsyncResult> PlayerManager::UpdatePlayer(const Block<GameServer::LocalPlayer&>& change) {
  if (!CanSend()) return Task<AsyncResult>::Done(kLocalFailure, ErrorMessage());
  UpdateScore();
  UpdateWeeklyScores();
  state.HardCurrency = money ? money->GetCurrency(CurrencyType::Hard) : 0;
  sending.Raise();
  GameServer::LocalPlayer record = state;
  DelegateUtils::SafeInvoke(change, record);
  return Send(std::move(record));
}

Task<> PlayerManager::UpdatePlayer(std::string nickname, std::string icon, std::string country,
                                   Block<> onSuccess, FailBlock onFail) {
  if (isChangingProfile) co_return DelegateUtils::SafeInvoke(onFail);  // each would put back its own old one
  const engine::Ref<PlayerManager> self = this;
  const auto change = [&](GameServer::LocalPlayer& player) {
    player.Nick = nickname;
    player.Icon = icon;
    player.Country = country;
  };
  isChangingProfile = true;
  const AsyncResult answer = co_await UpdatePlayer(change);
  if (!self) throw engine::Cancelled();
  isChangingProfile = false;
  if (!answer.Success()) co_return DelegateUtils::SafeInvoke(onFail);
  change(state);                         // not before: a save would have it without its price
  DelegateUtils::SafeInvoke(onSuccess);  // first, as it is the caller who marks him as registered
  if (self) profileChanged.Raise();
}

Task<> PlayerManager::RequestRegistration() {
  const engine::Ref<PlayerManager> self = this;
  auto* screens = FindThe<GameCore::IScreens>();
  if (!server || !screens || IsRegistered()) co_return;
  GameCore::Question<bool> hasRegistered;
  screens->OpenRegistration(hasRegistered.Answer(true), hasRegistered.Answer(false));
  const std::optional<bool> answer = co_await hasRegistered.Wait();  // none when others take the panel away
  if (!self) co_return;
  if (answer.value_or(false)) profileChanged.Raise();
  if (IsRegistered()) screens->OpenClans();
}

}  // namespace Tovaru::Game
