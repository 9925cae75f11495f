#include "framework/backend/sdk/manager.h"

#include "foundation/base/logger.h"
#include "framework/backend/sdk/sdk_log.h"
#include "framework/backend/shop/purchases.h"

using engine::Json;
using engine::Task;

namespace Tovaru::PELX {

Manager::Manager(Configuration configuration, std::shared_ptr<const INativeAdapter> device,
                 const NetworkBehaviour::Session* session, std::vector<Saving::Save> saved)
    : saves(std::move(saved)),
      state(std::move(configuration), std::move(device)),
      network(state, session),
      files(state, network, SavedBy(FilesModule::kSaveKey)),
      codes(state, network, saves, SavedBy(CodesModule::kSaveKey)),
      privacy(network) {
  SdkLog::Message("Modules loaded.");
  SdkLog::Message("Loading General State");
  state.DecodeData(saves.GetSave(kSaveKey));
  SdkLog::Message("General State loaded");
  saves.AddSavable(*this);
  saves.AddSavable(files);
  saves.AddSavable(codes);
  saves.Clean();
  SdkLog::Message("Manager initialized.");
}

// What the modules of another version have written is not read.
Json Manager::SavedBy(std::string_view module) const {
  return saves.GetSave(kSaveKey)["version"].AsInt() == State::kSdkVersion ? saves.GetSave(module) : Json();
}

Saving::Save Manager::ToSave() const { return {kSaveKey, state.EncodeData().Write()}; }

void Manager::Start(PelxDefaults defaults) {
  segments.SetDefaults(std::move(defaults));
  Purchases& store = engine::The<Purchases>();
  store.Open();
  purchases = store.OnBought().Subscribe([this](double dollars) { segments.AddPurchase(dollars); });
  files.Activate();
  SdkLog::Message(std::string("Starting with API key: ") + SdkLog::kHidden);
}

// ---- The version check ----

Task<AsyncResult> Manager::VersionCheck() {
  if (std::exchange(state.FirstLaunch, false)) {
    SdkLog::Message("Processing first launch stuff...");
    const AsyncResultOf<Json> reply = co_await network.RequestFirstLaunch();
    if (!reply.Success()) co_return GoOffline(reply);
    SdkLog::Message("First launch processed.");
  }
  const AsyncResult result = co_await Launch();
  isLaunchProcessed = true;
  co_return result;
}

Task<AsyncResult> Manager::Launch() {
  SdkLog::Message("Processing launch stuff...");
  Json parameters = Json::Object();
  if (state.FirstSave) parameters.Set("first", "1");
  if (state.Config.forceFilesCheck) parameters.Set("force_files", "1");
  std::string active;
  for (const Module* module : modules) {
    module->AddParametersToServerGlobalRequestParameters(parameters);
    if (module->IsActive()) active += module->Abbreviation();
  }
  const AsyncResultOf<Json> reply = co_await network.RequestVersionCheck(std::move(parameters), active);
  if (!reply.Success()) co_return GoOffline(reply);

  const AsyncResult result = co_await ProcessReply(reply.Result);
  if (result.Success()) co_return result;
  if (files.HasDownloadFailed()) co_return GoOffline(result);
  if (!state.Config.workWithoutInternet) co_return result;
  // The server would send the same archive at every start, and nobody could play.
  Logger::Warning("PELX", "The new remote files are of no use, so the old ones stay: " +
                              result.ErrorMessage.value_or("they cannot be encoded"));
  co_return {};
}

Task<AsyncResult> Manager::ProcessReply(Json reply) {
  state.FirstSave = false;
  SdkLog::Request("version/check", reply);
  SdkLog::Message("Processing additional info.");
  state.Flags = engine::Read<ServerFlags>(reply["q"]);

  std::vector<Task<AsyncResult>> processing;
  for (Module* module : modules) processing.push_back(module->ProcessServerGlobalResponse(reply));
  if (reply["q"]["need_appinfo"].AsBool()) SendAppInfo().Forget();
  for (const Task<AsyncResult>& each : processing) {
    const AsyncResult result = co_await each;
    if (!result.Success()) co_return result;
  }
  co_return {};
}

Task<> Manager::SendAppInfo() {
  SdkLog::Message("Sending additional app info");
  const AsyncResultOf<Json> reply = co_await network.SendAdditionalAppInfo();
  if (reply.Success()) SdkLog::Message("Additional App Info sent");
}

AsyncResult Manager::GoOffline(AsyncResult failure) {
  state.NoInternetConnection = true;
  SdkLog::Error(failure);
  return failure;
}

// ---- The application ----

void Manager::OnPauseApplication() {
  SdkLog::Message("Pause Application");
  for (Module* module : modules) module->OnPauseApplication();
  saves.SaveState();
}

void Manager::OnResumeApplication() {
  SdkLog::Message("Resume Application");
  for (Module* module : modules) module->OnResumeApplication();
  if (isLaunchProcessed && state.Config.versionCheckOnResume) VersionCheck().Forget();
  codes.CheckPendingBonusData(true).Forget();
}

}  // namespace Tovaru::PELX
