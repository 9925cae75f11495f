/*
 * Takes a promo code from typed text or the pending query to what the adapters grant. NoteRequest
 * writes it down under a generated name, Redeem sends it and puts the answer in its entry, and
 * HandOut passes that to the adapters and lists the name in applied. When a save of the game has
 * succeeded, StrikeOff removes the name from both cachedCodes and applied. Entries that stop
 * halfway are taken up again through CheckPendingBonusData, which asks for lost answers and
 * applies what has been answered.
 */
#include "framework/backend/codes/codes_module.h"

#include "engine/core/clock.h"
#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "foundation/adapters/game_adapter.h"
#include "foundation/base/guid.h"
#include "foundation/net/lost_answer.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/backend/sdk/fail_code.h"
#include "framework/backend/sdk/network_behaviour.h"
#include "framework/backend/sdk/sdk_log.h"
#include "framework/backend/sdk/sdk_state.h"
#include "framework/core/start_services.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/save/save_feature.h"
#include "framework/ui/toasts/notifications_feature.h"

using engine::Json;
using engine::Task;

namespace Tovaru::PELX {

namespace {

using namespace GameCore::Features::Alerts;

constexpr float kPendingCodeSeconds = 5;
constexpr std::string_view kCodeInQuery = "code=";
constexpr int32_t kMostTries = 3;  // then it seems to end the game each time

template <class Kind, class... Args>
void QueueAlert(Args&&... args) {
  if (auto* alerts = FindThe<AlertsFeature>()) alerts->AddAlert<Kind>(std::forward<Args>(args)...);
}

using GameCore::Features::Save::ISaveProvider;

ISaveProvider* GameSaves() {
  const auto* feature = FindThe<GameCore::Features::Save::SaveFeature>();
  // Null without the feature or a provider; HandOut then neither blocks saves nor asks for one.
  return feature ? feature->Provider() : nullptr;
}

// Who the player is there; "" without a game.
Task<AsyncResultOf<std::string>> MeetServer() {
  auto* game = GameCore::ConnectedGame();
  if (!game) co_return std::string();
  const AsyncResult met = co_await game->MeetServer();
  if (!met.Success()) co_return {*met.ErrorCode, met.ErrorMessage};
  co_return game->PlayerId();
}

// A badge has an alert of its own, and a level is simply there.
bool HasThingsToShow(const BonusData& granted) {
  const auto* alerts = FindThe<AlertsFeature>();
  return alerts && granted.DataContainer &&
         std::ranges::any_of(alerts->Config().awardsConfig.awardsDataList, [&](const AwardData& award) {
           return granted.DataContainer->GetAdditionalData(award.id);
         });
}

// Some codes change only what the player will see later, and he has to know that they counted.
void TellOfNewCode(const BonusData& granted) {
  if (HasThingsToShow(granted)) return CodesModule::CodeActivated(granted);
  GameCore::ShowToast(GameCore::NotificationType::Positive, GameCore::Localize("TQGC_BONUS_TITLE"));
}

}  // namespace

CodesModule::CodesModule(const State& state, NetworkBehaviour& network, Saving::SaveManager& saves,
                         const Json& saved)
    : state(state), network(network), saves(saves) {
  const auto& codes = saved["cached_codes"].AsList();
  for (size_t i = 0; i < codes.size(); ++i) {
    // Note i belongs to code i, as ToSave fills both lists in one loop. The data comes from the
    // other list because CachedCode::Fields leaves it out.
    cachedCodes.push_back(engine::Read<CachedCode>(saved["cached_notes"][i]));
    cachedCodes.back().data = codes[i];
    // Entries are found, applied and struck off by name, so one that was saved without a name
    // needs one now.
    if (cachedCodes.back().name.empty()) cachedCodes.back().name = GuidUtils::Generate();
  }
  Activate();
  SdkLog::Message("Codes module created.");
}

Saving::Save CodesModule::ToSave() const {
  Json codes = Json::List(), notes = Json::List();
  for (const CachedCode& code : cachedCodes) {
    codes.Add(code.data);
    notes.Add(engine::Write(code));
  }
  return {kSaveKey,
          EncodeActive().Set("cached_codes", std::move(codes)).Set("cached_notes", std::move(notes)).Write()};
}

void CodesModule::ReadApplied(const Json& saved) {
  applied = engine::Read<std::vector<std::string>>(saved);
  // StrikeOff erases from applied while it still reads the names, hence the copy. With a and b
  // applied and b and c waiting, only c waits afterwards and applied is empty.
  StrikeOff(std::vector(applied));
}

bool CodesModule::StrikeOff(const std::vector<std::string>& names) {
  const auto isMeant = [&](const std::string& name) { return std::ranges::find(names, name) != names.end(); };
  const std::vector<CachedCode> before = cachedCodes;
  std::erase_if(cachedCodes, [&](const CachedCode& code) { return isMeant(code.name); });
  // The state file has to lose the code before applied loses its name. If the file cannot be
  // written, both lists stay as they were, and the name in applied keeps ApplyCachedCodes from
  // handing the code out twice.
  if (cachedCodes.size() < before.size() && !saves.SaveState()) {
    cachedCodes = before;
    return false;
  }
  std::erase_if(applied, isMeant);
  return true;
}

bool CodesModule::IsApplied(const CachedCode& code) const {
  return std::ranges::find(applied, code.name) != applied.end();
}

void CodesModule::SetGameCodesAdapter(ICodesAdapter* adapter) {
  gameAdapter = adapter;
  // Codes may have been waiting for this adapter, so they are checked as soon as it is set. The
  // module only keeps the pointer: set null before the adapter is destroyed.
  if (adapter) CheckPendingBonusData(false).Forget();
}

std::vector<ICodesAdapter*> CodesModule::Adapters() const {
  std::vector<ICodesAdapter*> all = coreAdapters;
  if (gameAdapter) all.push_back(gameAdapter);
  return all;
}

const BonusCodeValidator& CodesModule::Validator() {
  // Built from the config at the first call; later changes of the patterns do not reach it.
  if (!validator) validator.emplace(state.Config.patternsConfig);
  return *validator;
}

// ---- Redeeming ----

CodesModule::CachedCode* CodesModule::Find(std::string_view name) {
  // The pointer leads into the vector and is good only until entries are added or removed, so look
  // the name up again after each wait.
  const auto at = std::ranges::find(cachedCodes, name, &CachedCode::name);
  return at == cachedCodes.end() ? nullptr : &*at;
}

// Whatever cannot be kept is not asked for. A lost answer is the same server's to give again: to any other
// the code would be a new one. One for which nobody could be asked waits for the server that comes first.
Task<CodesModule::Redeemed> CodesModule::NoteRequest(std::string code) {
  const engine::CancelToken token = network.Token();
  const AsyncResultOf<std::string> player = co_await MeetServer();
  token.ThrowIfCancelled();
  const std::vector<CachedCode> before = cachedCodes;
  // The same text from the same player takes up its old entry and thus its old name. If player 7
  // typed ABC and got no answer, 7 typing it again repeats that request, while player 8 gets a new
  // entry.
  auto noted = std::ranges::find_if(cachedCodes, [&](const CachedCode& each) {
    return each.unanswered == code && each.IsAskedBy(player.Result);
  });
  if (noted == cachedCodes.end())
    noted = cachedCodes.insert(noted, {Json::Object(), GuidUtils::Generate(), code});
  noted->account = player.Result;
  const std::string name = noted->name;
  // If the server could not be met, the caller gets that failure, but the entry stays for
  // AskForLostAnswers.
  if (saves.SaveState()) co_return player.Success() ? Redeemed(name) : Redeemed(player);
  cachedCodes = before;
  if (auto* game = FindThe<GameCore::ISaving>()) game->SaveNow();  // it tells the player what is wrong
  co_return Failure<Redeemed>(FailCode::NotSaved, "What a code gives could not be saved");
}

Task<CodesModule::Redeemed> CodesModule::Redeem(std::string code) {
  if (code.empty())
    co_return Failure<Redeemed>(FailCode::IncorrectPendingCode, "There is wrong requested code");
  const Redeemed noted = co_await NoteRequest(code);
  if (!noted.Success()) co_return noted;
  const std::string name = noted.Result;
  const AsyncResultOf<Json> reply = co_await network.RequestRedeemCode(code, name);
  // Other codes may have come or gone during the request, and this one may have been answered by
  // another.
  CachedCode* waiting = Find(name);
  if (!waiting || waiting->unanswered.empty())
    co_return Failure<Redeemed>(FailCode::IncorrectPendingCode, "This code has been answered meanwhile");
  if (!reply.Success()) {
    // Only a failure that rules out that the server has redeemed the code removes the entry. After
    // any other it stays unanswered, to be sent again under the same name.
    if (!MayHaveWorked(reply)) StrikeOff({name});
    co_return Redeemed(*reply.ErrorCode, reply.ErrorMessage);
  }
  const Json& data = reply.Result["action_data"];
  waiting->data = data.IsObject() ? data : Json::Object();
  waiting->unanswered.clear();
  // If this save fails, the file still holds the code as unanswered, and asking again with the
  // same name brings the same answer.
  saves.SaveState();
  co_return name;
}

// The server may come later than the player.
Task<> CodesModule::AskForLostAnswers() {
  constexpr float kSecondsUntilRepeat = 30;
  const engine::CancelToken token = network.Token();
  AsyncResultOf<std::string> player = co_await MeetServer();
  // Goes on every 30 seconds while the failure leaves the outcome open; any other failure ends the
  // asking until the next check starts it again.
  while (MayHaveWorked(player)) {
    co_await engine::DelayUnscaled(kSecondsUntilRepeat, token);
    player = co_await MeetServer();
  }
  if (token.IsCancelled() || !player.Success()) co_return;
  // Runs over a copy, as the requests change cachedCodes. Entries noted for another account are
  // left alone until that player is back.
  for (const CachedCode& code : std::vector(cachedCodes)) {
    if (code.IsAskedBy(player.Result)) TryRequestCode(code.unanswered).Forget();
  }
}

// One that is asked for again while it is on its way is the same request.
Task<AsyncResult> CodesModule::TryRequestCode(std::string code) {
  // A reference into a std::map stays valid when other codes are added, so it can be assigned
  // after RequestCode has been called.
  Task<AsyncResult>& latest = requests[code];
  if (latest.IsDone()) latest = RequestCode(std::move(code));
  return latest;
}

Task<AsyncResult> CodesModule::RequestCode(std::string code) {
  // Checked before the server is asked, since it gives a code only once and the answer would find
  // nobody to apply it.
  if (!HasAdapters()) co_return Failure(FailCode::Common, "Nothing could apply a code yet");
  const Redeemed redeemed = co_await Redeem(std::move(code));
  if (!redeemed.Success()) co_return redeemed;
  // A code that needs a restart is not touched here: it stays in cachedCodes with its tries
  // unchanged, and ApplyCachedCodes takes it at the next start.
  if (RequiresRestart(redeemed.Result)) {
    QueueAlert<BonusRestartAlert>();
  } else {
    TellOfNewCode(Apply(redeemed.Result));
  }
  co_return {};
}

Task<CodesModule::Redeemed> CodesModule::RedeemPendingQuery() {
  auto refuse = [](FailCode code, const char* why) {
    return Task<Redeemed>::Done(Failure<Redeemed>(code, why));
  };
  const std::optional<std::string> query = state.NativeDataAdapter->PendingQuery();
  if (!query) return refuse(FailCode::EmptyPendingQuery, "There is no pending query.");
  if (query->find(kCodeInQuery) == query->npos)
    return refuse(FailCode::IncorrectPendingCode, "There is wrong pending code within query");
  // From "code=ABC" the text ABC is left to redeem.
  return Redeem(engine::Replace(*query, kCodeInQuery, ""));
}

Task<> CodesModule::CheckPendingBonusData(bool onResume) {
  // Without the game's adapter, as on the loading screen, its share of each code would be lost.
  if (!gameAdapter) co_return;
  // This runs again with each check, so a round that is still asking is kept rather than doubled.
  if (lostAnswers.IsDone()) lostAnswers = AskForLostAnswers();
  const Task<Redeemed> redeeming = RedeemPendingQuery();
  float waited = 0;
  do {  // at least a frame: the game registers while it is still making its managers
    co_await engine::NextFrame(network.Token());
    waited += The<engine::Clock>().Delta();
  } while (!redeeming.IsDone() && waited < kPendingCodeSeconds);

  bool isNew = false;
  if (!redeeming.IsDone()) {
    // ApplyCachedCodes passes over an entry without an answer, so a code that is answered too late
    // waits for a later check.
    SdkLog::Line("[PELX.Codes] CheckPendingQuery Timeout");
  } else if (const Redeemed pending = redeeming.Result(); pending.Success()) {
    // The adapter may have been taken away during the wait. On resume a code that needs a restart
    // stays for the next start; at the start itself it can be applied at once.
    if (!gameAdapter || (onResume && RequiresRestart(pending.Result))) co_return;
    isNew = true;
  }
  const BonusData granted = ApplyCachedCodes();
  // A code that has just been redeemed gets at least a toast, while older ones with nothing to
  // show are applied silently.
  isNew ? TellOfNewCode(granted) : CodeActivated(granted);
}

// ---- Applying ----

bool CodesModule::RequiresRestart(const std::string& name) {
  const CachedCode* waiting = Find(name);
  const BonusCode code{waiting ? waiting->data : Json()};
  for (const ICodesAdapter* adapter : Adapters()) {
    try {
      // One adapter is enough to ask for a restart. One that throws counts as not needing it, and
      // the others are still asked.
      if (adapter->RequiresRestart(code)) return true;
    } catch (...) {
      engine::LogCaught("An adapter cannot read a promo code");
    }
  }
  return false;
}

BonusData CodesModule::Apply(const std::string& name) {
  // The name has to belong to an entry in cachedCodes, as the result of Find is not checked.
  CachedCode& code = *Find(name);
  ++code.tries;
  saves.SaveState();
  return HandOut(code);
}

// Each try is noted first: a code that ends the game would else do so at every start.
BonusData CodesModule::ApplyCachedCodes() {
  GiveUpCodes();
  BonusData granted;
  // Goes by index and looks at gameAdapter in each round, because handing out runs adapter code
  // that may change either.
  for (size_t i = 0; gameAdapter && i < cachedCodes.size(); ++i) {
    if (IsApplied(cachedCodes[i]) || HasFailed(cachedCodes[i]) || !cachedCodes[i].unanswered.empty())
      continue;
    ++cachedCodes[i].tries;
    // A try that is not on the disk could not be counted after a crash, so it is taken back and
    // the rest waits.
    if (!saves.SaveState()) {
      --cachedCodes[i].tries;
      break;
    }
    granted += HandOut(cachedCodes[i]);
  }
  return granted;
}

bool CodesModule::HasFailed(const CachedCode& code) const {
  // A code that ends the game while it is handed out is noted with 1, 2 and then 3 tries; the
  // fourth start finds it failed and gives it up. One in applied got through, whatever its count.
  return code.tries >= kMostTries && !IsApplied(code);
}

void CodesModule::ForgetTries() {
  for (CachedCode& code : cachedCodes) {
    // Codes that were not handed out yet keep their count, as they have still to show that they do
    // not end the game.
    if (IsApplied(code)) code.tries = 0;
  }
}

void CodesModule::GiveUpCodes() {
  std::vector<std::string> failed;
  for (const CachedCode& code : cachedCodes) {
    if (HasFailed(code)) failed.push_back(code.name);
  }
  // The warning comes only when the removal was saved; otherwise the codes would be found again
  // and the player warned each time.
  if (!failed.empty() && StrikeOff(failed))
    GameCore::ShowToast(GameCore::NotificationType::Warning, GameCore::Localize("TQGC_COUPON_ERROR"));
}

// Takes a copy, since an adapter may change cachedCodes while it works.
BonusData CodesModule::HandOut(CachedCode code) {
  ISaveProvider* game = GameSaves();
  // Or a save could hold a part of what it gives.
  engine::Subscription blocking = game ? game->RegisterSaveBlocker() : engine::Subscription();
  BonusData granted;
  for (ICodesAdapter* adapter : Adapters()) granted += ApplyGuarded(*adapter, {code.data});
  // The name has to be listed before saves are allowed again: a save with the gifts but without
  // the name would let the code be applied once more.
  applied.push_back(code.name);
  blocking.End();
  if (game) StrikeOffOnceSaved(game->SaveToDisk(), std::move(code.name)).Forget();
  return granted;
}

// Not only at the next start: the code may bring another save, which does not list it.
Task<> CodesModule::StrikeOffOnceSaved(Task<bool> saving, std::string name) {
  const engine::CancelToken token = network.Token();
  const bool isSaved = co_await saving;
  if (token.IsCancelled()) co_return;
  if (isSaved) {
    StrikeOff({std::move(name)});
  } else {
    // Handing out did not end the game, so the try must not count. The code stays in both lists:
    // if the game is killed now, its older save has neither gifts nor name, and the next start
    // applies the code again.
    ForgetTries();
    saves.SaveState();
  }
}

void CodesModule::CodeActivated(const BonusData& granted) {
  if (!HasThingsToShow(granted)) return;
  QueueAlert<BonusAlert>(
      BonusAlertContent{granted.DataContainer.value_or(RewardDataContainer()), granted.HasOtherStuff});
}

}  // namespace Tovaru::PELX
