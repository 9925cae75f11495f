#include "framework/backend/sdk/pelx_feature.h"

#include "engine/core/format.h"
#include "foundation/adapters/adapter_records.h"
#include "framework/backend/sdk/fail_code.h"
#include "framework/backend/sdk/manager.h"
#include "framework/backend/sdk/sdk_log.h"
#include "framework/core/remote_files.h"

using engine::Json;
using engine::Task;

namespace Tovaru::PELX {

namespace {

constexpr const char* kAppliedCodes = "applied_codes";

}  // namespace

PELXFeature::PELXFeature(PELXFeatureConfig config, AppEvents& events,
                         std::shared_ptr<const INativeAdapter> device)
    : Feature(GameCore::FeatureDependencyType::PELX, "PELX Feature"),
      config(std::move(config.pelxConfiguration)),
      events(events),
      device(device ? std::move(device) : std::make_shared<DeviceAdapter>()) {}

PELXFeature::~PELXFeature() = default;

Task<AsyncResult> PELXFeature::InitProcess(GameCore::FeaturesInitOptions,
                                           GameCore::IFeatureStorage& storage) {
  const AsyncResult result = co_await Start(storage);
  if (result.Success() || NoInternetConnection()) co_return {};
  co_return AsyncResult(int32_t(*result.ErrorCode),
                        engine::Format("{0}: {1}", *result.ErrorCode, result.ErrorMessage.value_or("")));
}

Task<AsyncResult> PELXFeature::Start(GameCore::IFeatureStorage& storage) {
  if (!config)
    co_return Failure(FailCode::ConfigurationNotProvided, "There is no configuration provided at.");
  SdkLog::SetVerbose(config->verboseLogging);
  if (config->apiKeySetting.empty())
    co_return Failure(FailCode::ApiKeyNotProvided, "There is no apiKey provided at.");

  // That of a failed attempt would write its stale state over the new one's.
  bag.Clear();
  manager.reset();

  SdkLog::Message("Manager initializing...");
  SdkLog::Message("SaveManager initializing ...");
  std::vector<Saving::Save> saved = co_await Saving::SaveManager::Load();
  SdkLog::Message("SaveManager initialized.");
  SdkLog::Message("Loading modules...");
  manager = std::make_unique<Manager>(*config, device, storage.GetFeature<NetworkBehaviour::Session>(),
                                      std::move(saved));
  bag += manager->Saves().OnSaveFailed().Subscribe([this] { saveFailed.Raise(); });
  bag += events.OnPause(AppEventPriority::Game, [this] { manager->OnPauseApplication(); });
  bag += events.OnQuit(AppEventPriority::Game, [this] { manager->OnPauseApplication(); });
  bag += events.OnResume(AppEventPriority::Game, [this] { manager->OnResumeApplication(); });
  manager->Start(GameCore::ReadRemoteFile<PelxDefaults>(storage, config->configName));
  co_return co_await manager->VersionCheck();
}

bool PELXFeature::NoInternetConnection() const {
  return manager && manager->GetState().NoInternetConnection && config->workWithoutInternet;
}

std::string PELXFeature::VersionString() const { return config ? config->version : ""; }

std::string PELXFeature::CurrentLocale() const {
  return manager ? manager->GetState().CurrentLocale : device->CurrentLocale();
}

ServerFlags PELXFeature::Flags() const { return manager ? manager->GetState().Flags : ServerFlags(); }
bool PELXFeature::NeedForceUpdate() const { return Flags().NeedForceUpdate; }
bool PELXFeature::RatingEnabled() const { return Flags().RatingEnabled; }
bool PELXFeature::IsProduction() const { return Flags().IsProduction; }
int64_t PELXFeature::DayXTimestamp() const { return Flags().DayXTimestamp; }

bool PELXFeature::EncryptFiles() const { return config && config->encryptionFiles; }

const FilesModule* PELXFeature::Files() const { return manager ? &manager->Files() : nullptr; }

Task<AsyncResult> PELXFeature::CheckVersion() const {
  return manager ? manager->VersionCheck() : Task<AsyncResult>::Done(NotStarted());
}

// ---- Purchaser segments ----

PurchaserType PELXFeature::GetPurchaserType() const {
  return manager ? manager->Segments().GetPurchaserType() : PurchaserType::NEWBIE;
}

void PELXFeature::CheckSleepMode() {
  if (manager) manager->Segments().CheckSleepMode();
}

float PELXFeature::StoreTax() const { return manager ? manager->Segments().StoreTax() : 0; }

Json PELXFeature::GenerateSaveData() const {
  return manager ? manager->Segments().ToJson().Set(kAppliedCodes, manager->Codes().Applied()) : Json();
}

void PELXFeature::PrepareFromSave(const Json& section) {
  if (!manager) return;
  manager->Segments().FromJson(section);
  manager->Codes().ReadApplied(section[kAppliedCodes]);
}

// ---- Promo codes ----

void PELXFeature::SubscribeForBonusData(ICodesAdapter& game) {
  if (manager) manager->Codes().SetGameCodesAdapter(&game);
}

void PELXFeature::UnsubscribeForBonusData() {
  if (manager) manager->Codes().SetGameCodesAdapter(nullptr);
}

void PELXFeature::CoreSubscribeForBonusData(ICodesAdapter& adapter) {
  if (manager) manager->Codes().AddCoreCodesAdapter(adapter);
}

void PELXFeature::CoreUnsubscribeForBonusData(ICodesAdapter& adapter) {
  if (manager) manager->Codes().RemoveCoreCodesAdapter(adapter);
}

void PELXFeature::CodeActivated(const BonusData& granted) {
  if (manager) CodesModule::CodeActivated(granted);
}

bool PELXFeature::CanRequestCodes() const { return manager && manager->Codes().HasAdapters(); }

PELXFeature::DataValidationType PELXFeature::ValidateCodeOrLink(const std::string& text) const {
  return manager ? manager->Codes().Validator().ValidateCodeOrLink(text) : DataValidationType::None;
}

std::string PELXFeature::ParseCodeFromLink(const std::string& link) const {
  return manager ? manager->Codes().Validator().ParseCodeFromLink(link) : "";
}

Task<AsyncResult> PELXFeature::RequestCode(std::string code) {
  static_assert(int64_t(FailCode::NotSaved) == kNotSaved);
  return manager ? manager->Codes().TryRequestCode(std::move(code)) : Task<AsyncResult>::Done(NotStarted());
}

// ---- Privacy ----

Task<AsyncResultOf<std::string>> PELXFeature::GetCountry() const {
  using Result = AsyncResultOf<std::string>;
  return manager ? PELX::GetCountry(config->getCountryUrl) : Task<Result>::Done(NotStarted<Result>());
}

Task<AsyncResultOf<GDPRStatus>> PELXFeature::SignUpPrivacyPolicy(std::string playerId,
                                                                 std::string countryCode) {
  using Result = AsyncResultOf<GDPRStatus>;
  if (!manager) return Task<Result>::Done(NotStarted<Result>());
  return manager->Privacy().ProcessPrivacyPolicySignUp(std::move(playerId), std::move(countryCode));
}

}  // namespace Tovaru::PELX
