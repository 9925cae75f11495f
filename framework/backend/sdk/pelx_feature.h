#pragma once
#include "foundation/base/app_events.h"
#include "framework/backend/sdk/configuration.h"
#include "framework/core/backend.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/core/privacy_sign_up.h"
#include "framework/core/purchaser_segment.h"
#include "framework/ui/settings/settings_services.h"

namespace Tovaru::PELX {

struct BonusData;
class FilesModule;
class ICodesAdapter;
class INativeAdapter;
class Manager;
struct ServerFlags;

struct PELXFeatureConfig {
  std::optional<Configuration> pelxConfiguration;

  static void Fields(auto& self, auto& field) { field("pelxConfiguration", self.pelxConfiguration); }
};

// The one door to the back end. Its start tells the server who plays and fetches the newest remote files; it
// also succeeds without a connection. Before it, all flags are off and all requests fail.
class PELXFeature final : public GameCore::Feature,
                          public GameCore::ICoreSaveable,
                          public GameCore::IBackend,
                          public GameCore::Features::Settings::IPromoCodes,
                          public IPrivacySignUp,
                          public IPurchaserSegment {
 public:
  using DataValidationType = GameCore::Features::Settings::DataValidationType;

  PELXFeature(PELXFeatureConfig config, AppEvents& events, std::shared_ptr<const INativeAdapter> device = {});
  ~PELXFeature() override;

  bool IsStarted() const { return manager != nullptr; }
  bool NoInternetConnection() const;  // the start has failed, and the game may do without
  std::string VersionString() const;
  std::string CurrentLocale() const override;
  const engine::Event<>& OnSaveFailed() const { return saveFailed; }  // of the client's own state

  // ---- What the server has said ----
  bool NeedForceUpdate() const override;
  bool RatingEnabled() const override;
  bool IsProduction() const;
  int64_t DayXTimestamp() const override;

  // ---- Remote files; read them through IRemoteFiles ----
  bool EncryptFiles() const;
  const FilesModule* Files() const;                // none before the start
  engine::Task<AsyncResult> CheckVersion() const;  // fetches the newest, as the start has done

  // ---- Purchaser segments ----
  PurchaserType GetPurchaserType() const override;
  void CheckSleepMode();
  float StoreTax() const;

  // ---- Promo codes. Adapters come after the start, and go before they end ----
  void SubscribeForBonusData(ICodesAdapter& game);  // codes that wait are applied from the next frame on
  void UnsubscribeForBonusData();
  void CoreSubscribeForBonusData(ICodesAdapter& adapter);  // the framework's own; they are asked first
  void CoreUnsubscribeForBonusData(ICodesAdapter& adapter);
  void CodeActivated(const BonusData& granted);  // shows what was given elsewhere
  bool CanRequestCodes() const override;
  DataValidationType ValidateCodeOrLink(const std::string& text) const override;
  std::string ParseCodeFromLink(const std::string& link) const override;
  engine::Task<AsyncResult> RequestCode(std::string code) override;

  // ---- Privacy ----
  engine::Task<AsyncResultOf<std::string>> GetCountry() const;
  engine::Task<AsyncResultOf<GDPRStatus>> SignUpPrivacyPolicy(std::string playerId,
                                                              std::string countryCode) override;

  std::string SaveKey() const override { return "pelxft"; }
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(GameCore::FeaturesInitOptions options,
                                        GameCore::IFeatureStorage& storage) override;

 private:
  engine::Task<AsyncResult> Start(GameCore::IFeatureStorage& storage);
  ServerFlags Flags() const;

  std::optional<Configuration> config;
  AppEvents& events;
  std::shared_ptr<const INativeAdapter> device;
  std::unique_ptr<Manager> manager;
  engine::EventSource<> saveFailed;
  engine::Bag bag;  // of that manager
};

}  // namespace Tovaru::PELX
