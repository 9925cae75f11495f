/*
 * Keeps the player's save in one named slot of the platform's games service. The provider does the
 * raw work of listing, opening, reading and committing, and turns a bad status into a logged
 * failure. CloudSaveService sits above it: it encodes and decodes, drops outdated writes and
 * compares the local time with the cloud's. The time travels in the slot's description, so it can
 * be read from the listing without opening the save. Settle is called where no choice between
 * cloud and device is left open.
 */
#include "framework/features/cloud_save.h"

#include "engine/core/format.h"
#include "engine/core/numbers.h"
#include "engine/core/workers.h"
#include "engine/data/preferences.h"
#include "engine/platform/games_service.h"
#include "foundation/logger.h"
#include "framework/features/alerts_feature.h"
#include "framework/features/question.h"
#include "framework/features/social_feature.h"
#include "framework/features/tqgc.h"

using engine::CloudSlot;
using engine::Format;
using engine::GamesAnswer;
using engine::GamesService;
using engine::GamesStatus;
using engine::Preferences;
using engine::Task;
using engine::The;

namespace Tovaru::GameCore::Features::Save {

namespace {

constexpr const char* kLogTag = "CloudSave";
constexpr const char* kSlot = "saveName";
constexpr std::string_view kVersion = "Save v2.0", kTimePrefix = "time:";
constexpr const char* kPlayerId = "plrId";

// Logs the failure and returns it with the status as its error code. It is a template because
// AsyncResult and AsyncResultOf are both built from a code and a message.
template <class Result>
Result Fail(std::string_view what, GamesStatus status) {
  const std::string message = Format("{0} {1}", what, status);
  Logger::Error(kLogTag, message);
  return Result(int64_t(status), message);
}

// Slots of other versions have no time that could be compared.
std::optional<int64_t> SaveTimeOf(const CloudSlot& slot) {
  const size_t at = slot.description.find(kTimePrefix);
  if (slot.name != kSlot || slot.description.find(kVersion) == std::string::npos || at == std::string::npos)
    return {};
  // Everything after the prefix is read as the number, so the time must stay last in the
  // description.
  return engine::ParseNumber<int64_t>(slot.description.substr(at + kTimePrefix.size()));
}

}  // namespace

// ---- The games service ----

bool GameServicesCloudSaveProvider::Connected() const {
  return initialized && The<GamesService>().IsSignedIn();
}

Task<AsyncResult> GameServicesCloudSaveProvider::Initialize() {
  initialized = true;
  return Task<AsyncResult>::Done();
}

Task<bool> GameServicesCloudSaveProvider::RestoreConnection() {
  auto* social = TQGC::GetFeature<SocialFeature::SocialFeature>();
  if (!social) co_return false;
  Task<AsyncResult> signingIn = social->Authenticate();
  const AsyncResult result = co_await signingIn;
  // A successful sign-in also counts as initializing, since Save and Connected refuse without the
  // flag.
  if (result.Success()) initialized = true;
  co_return result.Success();
}

Task<AsyncResult> GameServicesCloudSaveProvider::Save(std::string bytes, int64_t saveTime) {
  if (!initialized) co_return AsyncResult(kLocalFailure, "The games service has not been started");
  Task<GamesAnswer<CloudSlot>> opening = The<GamesService>().Open(kSlot);
  GamesAnswer<CloudSlot> slot = co_await opening;
  if (!slot.IsDone()) co_return Fail<AsyncResult>("Failed open to write with", slot.status);

  slot.value.playedSeconds = saveTime;
  // A save time of 1500 gives "Save v2.0;time:1500", from which SaveTimeOf takes the 1500 back.
  // The two must be changed together.
  slot.value.description = Format("{0};{1}{2}", kVersion, kTimePrefix, saveTime);
  Task<GamesStatus> committing = The<GamesService>().Commit(slot.value, std::move(bytes));
  const GamesStatus status = co_await committing;
  if (status != GamesStatus::Success) co_return Fail<AsyncResult>("Error save write to cloud:", status);
  Logger::Log(kLogTag, "Success save write to cloud: " + slot.value.description);
  co_return {};
}

Task<AsyncResultOf<std::string>> GameServicesCloudSaveProvider::Load() {
  using Result = AsyncResultOf<std::string>;
  Task<GamesAnswer<std::vector<CloudSlot>>> listing = The<GamesService>().List();
  const GamesAnswer<std::vector<CloudSlot>> slots = co_await listing;
  if (!slots.IsDone()) co_return Fail<Result>("Listing of saves failed", slots.status);
  auto isOurs = [](const CloudSlot& slot) { return slot.name == kSlot; };
  // Without a slot of that name nothing is opened, and an empty result goes back instead of a
  // logged failure.
  if (std::none_of(slots.value.begin(), slots.value.end(), isOurs)) co_return Result();

  Task<GamesAnswer<CloudSlot>> opening = The<GamesService>().Open(kSlot);
  const GamesAnswer<CloudSlot> slot = co_await opening;
  if (!slot.IsDone()) co_return Fail<Result>("Open save fail", slot.status);
  Task<GamesAnswer<std::string>> reading = The<GamesService>().Read(slot.value);
  GamesAnswer<std::string> bytes = co_await reading;
  if (!bytes.IsDone()) co_return Fail<Result>("Open save data read fail", bytes.status);
  co_return std::move(bytes.value);
}

Task<AsyncResultOf<int64_t>> GameServicesCloudSaveProvider::GetLastSaveTime() {
  using Result = AsyncResultOf<int64_t>;
  Task<GamesAnswer<std::vector<CloudSlot>>> listing = The<GamesService>().List();
  const GamesAnswer<std::vector<CloudSlot>> slots = co_await listing;
  if (!slots.IsDone()) co_return Fail<Result>("Listing of saves failed", slots.status);
  int64_t latest = -1;
  // Slots without a readable time count as -1. Times of 100 and 250 beside a slot of another
  // version give 250; an empty listing gives -1, which is below the 0 that Resolve uses for an
  // invalid local save.
  for (const CloudSlot& slot : slots.value) latest = std::max(latest, SaveTimeOf(slot).value_or(-1));
  co_return latest;
}

Task<AsyncResult> GameServicesCloudSaveProvider::DeleteSave() {
  Task<GamesStatus> deleting = The<GamesService>().Delete({kSlot});
  const GamesStatus status = co_await deleting;
  if (status != GamesStatus::Success) co_return Fail<AsyncResult>("Deletion of the save failed", status);
  co_return {};
}

// ---- The service ----

std::string CloudSaveService::GetSavedPlayerId() { return The<Preferences>().GetText(kPlayerId); }

void CloudSaveService::SavePlayerId(const std::string& id) {
  The<Preferences>().SetText(kPlayerId, id);
  The<Preferences>().Flush();
}

Task<AsyncResult> CloudSaveService::Save(EncodedSavePtr save, bool atOnce) {
  // Numbers are given in the order of the calls, before the wait below, so that a save overtaken
  // during its encoding can be recognised.
  const uint64_t number = ++made;
  SavePlayerId(provider->PlayerId());
  if (!atOnce) {
    Task<> encoding = engine::OnWorker([save] { save->Bytes(); });
    co_await encoding;
  }
  // Say save 1 is still being encoded when save 2 arrives with atOnce: written becomes 2, and save
  // 1, as 1 < 2, ends as a success without writing.
  if (number < written) co_return {};  // a later one was faster
  written = number;
  Task<AsyncResult> saving = provider->Save(save->Bytes(), save->Content().SaveTime());
  co_return co_await saving;
}

Task<AsyncResultOf<SavePtr>> CloudSaveService::Load(std::string) {
  using Result = AsyncResultOf<SavePtr>;
  Task<AsyncResultOf<std::string>> loading = provider->Load();
  const AsyncResultOf<std::string> bytes = co_await loading;
  if (!bytes.Success()) co_return Result(*bytes.ErrorCode, bytes.ErrorMessage);
  // An empty text means that nothing is stored. The caller gets a failure, yet the service
  // settles, since there is no cloud save to choose.
  if (bytes.Result.empty()) {
    Settle();
    co_return Result(kLocalFailure, "There is no save in the cloud");
  }
  co_return codec->Decode(bytes.Result);
}

Task<SaveSelectionType> CloudSaveService::Resolve(SavePtr localSave) {
  Task<AsyncResultOf<int64_t>> asking = provider->GetLastSaveTime();
  const AsyncResultOf<int64_t> cloudTime = co_await asking;
  // While the cloud time is unknown the service stays unsettled.
  if (!cloudTime.Success()) co_return SaveSelectionType::None;

  const int64_t localTime = IsValid(localSave) ? localSave->SaveTime() : 0;
  // With 900 here and 700 in the cloud, the local save wins and the service settles; equal times
  // count the same way. With 500 and 700 the player is asked, if there is an alerts feature.
  if (localTime >= cloudTime.Result) Settle();
  auto* alerts = TQGC::GetFeature<Alerts::AlertsFeature>();
  if (localTime < 1 || localTime >= cloudTime.Result || !alerts) co_return SaveSelectionType::LocalIsNewer;

  Question<SaveSelectionType> question;
  alerts->AddAlert<Alerts::SaveSelectAlert>(localTime, cloudTime.Result,
                                            question.Answer(SaveSelectionType::UserSelectedLocal),
                                            question.Answer(SaveSelectionType::UserSelectedService));
  Task<std::optional<SaveSelectionType>> answering = question.Wait();
  const std::optional<SaveSelectionType> answer = co_await answering;
  // A choice of the cloud save is not settled here: the loader does that once the save has really
  // been loaded. No answer becomes None.
  if (answer == SaveSelectionType::UserSelectedLocal) Settle();
  co_return answer.value_or(SaveSelectionType::None);
}

Task<AsyncResult> CloudSaveService::DeleteSave() {
  Task<AsyncResult> deleting = provider->DeleteSave();
  const AsyncResult result = co_await deleting;
  if (result.Success()) Settle();
  co_return result;
}

}  // namespace Tovaru::GameCore::Features::Save
