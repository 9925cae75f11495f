/*
 * Keeps one save in a slot of the platform's games service and guards it against being overwritten
 * by a different game. The provider writes the save time into the slot's description, so that
 * times can be compared without reading the save itself. The service above it tracks an owner:
 * Begin sets it from the save on the device, Compare checks it against the cloud's time, and Save
 * is refused until it is ThisGame. Resolve, Load and DeleteSave can settle it as well.
 */
#include "framework/save/cloud_save.h"

#include "engine/core/format.h"
#include "engine/core/numbers.h"
#include "engine/core/workers.h"
#include "engine/data/preferences.h"
#include "engine/platform/games_service.h"
#include "foundation/base/logger.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/core/question.h"
#include "framework/core/tqgc.h"
#include "framework/device/social_feature.h"

using engine::CloudSlot;
using engine::Format;
using engine::GamesAnswer;
using engine::GamesService;
using engine::GamesStatus;
using engine::Preferences;
using engine::Task;

namespace Tovaru::GameCore::Features::Save {

namespace {

constexpr const char* kCloudLogTag = "CloudSave";
constexpr const char* kSlot = "saveName";
constexpr std::string_view kSlotVersion = "Save v2.0", kTimePrefix = "time:";
constexpr const char* kPlayerId = "plrId";

// Logs the failure and packs it into the caller's result type, with the status as its error code.
template <class Result>
Result Fail(std::string_view what, GamesStatus status) {
  const std::string message = Format("{0} {1}", what, status);
  Logger::Error(kCloudLogTag, message);
  return Result(int64_t(status), message);
}

// Slots of other versions have no time that could be compared.
std::optional<int64_t> SaveTimeOf(const CloudSlot& slot) {
  const size_t at = slot.description.find(kTimePrefix);
  // Without the prefix, at is npos, and adding the prefix's 5 characters would wrap round to 4. In
  // "Save v2.0;time:5400" the prefix starts at 10, so the number is read from 15 and gives 5400.
  if (slot.name != kSlot || slot.description.find(kSlotVersion) == std::string::npos ||
      at == std::string::npos)
    return {};
  return engine::ParseNumber<int64_t>(slot.description.substr(at + kTimePrefix.size()));
}

}  // namespace

// ---- The games service ----

bool GameServicesCloudSaveProvider::Connected() const {
  return initialized && The<GamesService>().IsSignedIn();
}

// Sets a flag and signs nobody in, so Connected stays false until the service itself reports a
// sign-in.
Task<AsyncResult> GameServicesCloudSaveProvider::Initialize() {
  initialized = true;
  return Task<AsyncResult>::Done();
}

Task<bool> GameServicesCloudSaveProvider::RestoreConnection() {
  auto* social = FindThe<SocialFeature::SocialFeature>();
  if (!social) co_return false;
  const AsyncResult result = co_await social->Authenticate();
  if (result.Success()) initialized = true;
  co_return result.Success();
}

Task<AsyncResult> GameServicesCloudSaveProvider::Save(std::string bytes, int64_t saveTime) {
  if (!initialized) co_return AsyncResult(kLocalFailure, "The games service has not been started");
  GamesAnswer<CloudSlot> slot = co_await The<GamesService>().Open(kSlot);
  if (!slot.IsDone()) co_return Fail<AsyncResult>("Failed open to write with", slot.status);

  // The description must keep the form that SaveTimeOf parses, or the slot counts as having no
  // time.
  slot.value.playedSeconds = saveTime;
  slot.value.description = Format("{0};{1}{2}", kSlotVersion, kTimePrefix, saveTime);
  Logger::Log(kCloudLogTag,
              Format("Saving to cloud:\n{0}\n{1}\n{2}", slot.value.name, saveTime, slot.value.description));
  const GamesStatus status = co_await The<GamesService>().Commit(slot.value, std::move(bytes));
  if (status != GamesStatus::Success) co_return Fail<AsyncResult>("Error save write to cloud:", status);
  Logger::Log(kCloudLogTag, "Success save write to cloud: " + slot.value.description);
  co_return {};
}

Task<AsyncResultOf<std::string>> GameServicesCloudSaveProvider::Load() {
  using Result = AsyncResultOf<std::string>;
  const GamesAnswer<std::vector<CloudSlot>> slots = co_await The<GamesService>().List();
  if (!slots.IsDone()) co_return Fail<Result>("Listing of saves failed", slots.status);
  auto isOurs = [](const CloudSlot& slot) { return slot.name == kSlot; };
  // No slot is a success with empty bytes, which CloudSaveService::Load tells apart from a failed
  // listing.
  if (std::none_of(slots.value.begin(), slots.value.end(), isOurs)) co_return Result();

  const GamesAnswer<CloudSlot> slot = co_await The<GamesService>().Open(kSlot);
  if (!slot.IsDone()) co_return Fail<Result>("Open save fail", slot.status);
  Logger::Log(kCloudLogTag, "Open save success " + slot.value.name);
  GamesAnswer<std::string> bytes = co_await The<GamesService>().Read(slot.value);
  if (!bytes.IsDone()) co_return Fail<Result>("Open save data read fail", bytes.status);
  Logger::Log(kCloudLogTag, "Open save data read success");
  co_return std::move(bytes.value);
}

Task<AsyncResultOf<int64_t>> GameServicesCloudSaveProvider::GetLastSaveTime() {
  using Result = AsyncResultOf<int64_t>;
  const GamesAnswer<std::vector<CloudSlot>> slots = co_await The<GamesService>().List();
  if (!slots.IsDone()) co_return Fail<Result>("Listing of saves failed", slots.status);
  int64_t latest = -1;
  // A slot without a readable time counts as -1, so -1 remains when none has one.
  for (const CloudSlot& slot : slots.value) latest = std::max(latest, SaveTimeOf(slot).value_or(-1));
  co_return latest;
}

Task<AsyncResult> GameServicesCloudSaveProvider::DeleteSave() {
  const GamesStatus status = co_await The<GamesService>().Delete({kSlot});
  if (status != GamesStatus::Success) co_return Fail<AsyncResult>("Deletion of the save failed", status);
  co_return {};
}

// ---- The service ----

std::string CloudSaveService::GetSavedPlayerId() { return The<Preferences>().GetText(kPlayerId); }

void CloudSaveService::SavePlayerId(const std::string& id) {
  The<Preferences>().SetText(kPlayerId, id);
  The<Preferences>().Flush();
}

void CloudSaveService::Begin(const SavePtr& onDevice) {
  // A save marked CloudUnread counts like none at all: the run starts as AnotherGame, and beganAt
  // stays out of play.
  const bool hasSeenIt = IsValid(onDevice) && !onDevice->MetaInfo().value_or(SaveMetaInfo()).CloudUnread;
  owner = hasSeenIt ? CloudOwner::Unknown : CloudOwner::AnotherGame;
  beganAt = hasSeenIt ? onDevice->SaveTime() : 0;
}

Task<int64_t> CloudSaveService::Compare() {
  const AsyncResultOf<int64_t> found = co_await provider->GetLastSaveTime();
  if (!found.Success()) co_return -1;
  // A run begun at 500 settles on a cloud time of 500, while 900 makes it AnotherGame. From then
  // on times no longer count here, and just an empty cloud settles it. A failed look also returns
  // -1 but leaves the owner as it was, so callers must check the owner too.
  if (found.Result < 0 || (owner == CloudOwner::Unknown && beganAt >= found.Result)) {
    Settle();
  } else if (owner == CloudOwner::Unknown) {
    owner = CloudOwner::AnotherGame;
  }
  co_return found.Result;
}

Task<AsyncResult> CloudSaveService::Save(EncodedSavePtr save, bool atOnce) {
  // Taken before the first co_await, so numbers follow the order of the calls and not the order in
  // which they get through.
  const uint64_t number = ++made;
  SavePlayerId(provider->PlayerId());
  if (owner != CloudOwner::ThisGame) co_await Compare();
  if (owner != CloudOwner::ThisGame) co_return AsyncResult(kLocalFailure, "The cloud may hold another game");
  if (!atOnce) {
    co_await engine::OnWorker([save] { save->Bytes(); });
  }
  if (number < written) co_return {};  // a later one was faster
  // Set before the upload is awaited: if save 5 is on its way when save 4 gets here, 4 is dropped
  // and reported as a success.
  written = number;
  co_return co_await provider->Save(save->Bytes(), save->Content().SaveTime());
}

Task<AsyncResultOf<SavePtr>> CloudSaveService::Load(std::string) {
  using Result = AsyncResultOf<SavePtr>;
  const AsyncResultOf<std::string> bytes = co_await provider->Load();
  if (!bytes.Success()) co_return Result(*bytes.ErrorCode, bytes.ErrorMessage);
  if (bytes.Result.empty()) {
    // With nothing in the cloud there is nothing to overwrite, so later saves may go there
    // although this load fails. A save that is found leaves the owner unchanged.
    Settle();
    co_return Result(kLocalFailure, "There is no save in the cloud");
  }
  co_return codec->Decode(bytes.Result);
}

Task<SaveSelectionType> CloudSaveService::Resolve(SavePtr localSave) {
  const int64_t localTime = IsValid(localSave) ? localSave->SaveTime() : 0;
  // Remembered before Compare, which can itself turn Unknown into AnotherGame. Only a run that was
  // AnotherGame beforehand asks the player even with a local time below 1.
  const bool wasAnotherGame = owner == CloudOwner::AnotherGame;
  const int64_t cloudTime = co_await Compare();
  if (owner == CloudOwner::ThisGame) co_return SaveSelectionType::LocalIsNewer;
  if (cloudTime < 0) co_return SaveSelectionType::None;
  if (localTime < 1 && !wasAnotherGame) co_return SaveSelectionType::LocalIsNewer;
  auto* alerts = FindThe<Alerts::AlertsFeature>();
  // Nobody can be asked, and the owner is still AnotherGame, so Save goes on refusing to write.
  if (!alerts) co_return SaveSelectionType::LocalIsNewer;

  Question<SaveSelectionType> question;
  alerts->AddAlert<Alerts::SaveSelectAlert>(localTime, cloudTime,
                                            question.Answer(SaveSelectionType::UserSelectedLocal),
                                            question.Answer(SaveSelectionType::UserSelectedService));
  const std::optional<SaveSelectionType> answer = co_await question.Wait();
  // Only the choice of the local save frees the cloud for writing. Choosing the cloud's save
  // settles nothing here, and a question that ends without an answer gives None.
  if (answer == SaveSelectionType::UserSelectedLocal) Settle();
  co_return answer.value_or(SaveSelectionType::None);
}

Task<AsyncResult> CloudSaveService::DeleteSave() {
  const AsyncResult result = co_await provider->DeleteSave();
  if (result.Success()) Settle();
  co_return result;
}

}  // namespace Tovaru::GameCore::Features::Save
