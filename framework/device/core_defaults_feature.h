/*
 * Declares the feature that knows the application as a whole. Its configuration, given at
 * construction, names the remote file from which the start reads the parameters. Its own state,
 * the count of sessions and the first version, travels through the save. The game hands over its
 * adapters with ConnectWithGame; until then their getters give null, and other features wait for
 * OnGameConnectedToCore.
 */
#pragma once
#include "foundation/adapters/game_adapter.h"
#include "foundation/assets/icons.h"
#include "foundation/base/app_events.h"
#include "foundation/base/native_utils.h"
#include "foundation/base/text_fields.h"
#include "framework/core/backend.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/core/start_services.h"

namespace Tovaru::GameCore::Features::CoreDefaults {

struct CoreDefaultsFeatureConfig {
  // The remote file that CoreParams is read from.
  std::string configName = "core_defaults.json";
  SpritePack softCurrencyIconPack, hardCurrencyIconPack, scoreIconPack;

  static void Fields(auto& self, auto& field) {
    field("configName", self.configName);
    field("softCurrencyIconPack", self.softCurrencyIconPack);
    field("hardCurrencyIconPack", self.hardCurrencyIconPack);
    field("scoreIconPack", self.scoreIconPack);
  }
};

// What the makers may change from afar about the application as a whole.
struct CoreParams {
  std::string AppStoreLink, DevStoreId;
  std::string PrivacyUrl, TermsUrl, PrivacyPartnersUrl;
  std::string SupportMail, SupportMailSubject, SocialPageLink, CommunityChatLink;
  std::string ShareUrl, ShareUrlRu;
  int64_t CloudSaveTime = 0;           // seconds between two saves to the cloud
  // The default is a week: 7 * 24 * 3600 = 604800.
  int64_t TqGamesTimeToLive = 604800;  // seconds that pictures of our other games are kept
  // With the default of 0, a single second away is enough.
  int64_t SessionOfflineTime = 0;      // seconds away after which a new session begins
  std::vector<std::string> Countries;

  static void Fields(auto& self, auto& field) {
    field("android_app_store_link", self.AppStoreLink);
    field("android_dev_store_id", self.DevStoreId);
    field("privacy_url", self.PrivacyUrl);
    field("terms_url", self.TermsUrl);
    field("privacy_partners_url", self.PrivacyPartnersUrl);
    field("mail_support", self.SupportMail);
    field("mail_support_subject", self.SupportMailSubject);
    field("vk_support_link", self.SocialPageLink);
    field("discord_link", self.CommunityChatLink);
    field("share_url", self.ShareUrl);
    field("share_url_ru", self.ShareUrlRu);
    field("cloud_save_time", self.CloudSaveTime);
    // Both names fill the same member. The newer one comes second, so that its value stands when a
    // file has both.
    field("time_between_tqgames_icon_updates", self.TqGamesTimeToLive);  // its older name
    field("tqgames_time_to_live", self.TqGamesTimeToLive);
    field("session_offline_time", self.SessionOfflineTime);
    field("included_countries", self.Countries);
  }
};

// Codes that the game's adapter fails with.
enum class GameErrorCodes : int64_t { NotEnoughMoney = -200, PurchaseCanceled = -199 };

// What all features take for granted about the application: its links, how often it has been played, and the
// game itself once that runs.
class CoreDefaultsFeature final : public Feature, public ICoreSaveable, public IGameConnection {
 public:
  // The events are kept by reference and have to outlive the feature.
  CoreDefaultsFeature(CoreDefaultsFeatureConfig config, AppEvents& events);

  const CoreDefaultsFeatureConfig& Config() const { return config; }  // the pictures of the currencies
  const CoreParams& Params() const { return params; }
  std::string ShareLink() const;
  Tovaru::RateData RateData() const { return {params.AppStoreLink}; }
  int64_t SessionsCount() const { return state.sessionCount; }
  const std::string& StartVersion() const { return state.startVersion; }  // with which this player began

  void ConnectWithGame(Adapters::IGameAdapter* game, Adapters::IAnalyticsAdapter* analytics) override;
  // Raised once and then cleared. Who subscribes after that hears nothing and has to look at
  // GameConnected() first.
  const engine::Event<>& OnGameConnectedToCore() const override { return connected; }
  bool GameConnected() const { return gameConnected; }
  Adapters::IGameAdapter* GameAdapter() const override { return gameAdapter; }
  Adapters::IAnalyticsAdapter* AnalyticsAdapter() const override { return analyticsAdapter; }
  // Empty as long as there is no game adapter.
  std::string PlayerId() const { return gameAdapter ? gameAdapter->PlayerId() : ""; }

  std::vector<FeatureDependencyType> DependencyMask() const override {
    return {FeatureDependencyType::Chronometer, FeatureDependencyType::PELX,
            FeatureDependencyType::PELXFiles};
  }
  std::string SaveKey() const override { return "crdfts"; }
  // Before a save has been prepared this writes the defaults: one session and no version.
  engine::Json GenerateSaveData() const override { return engine::Write(state); }
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  struct State {
    NumberInText sessionCount;
    std::string startVersion;

    static void Fields(auto& self, auto& field) {
      // These keys stand in the saves of players. Under another name the count and the first
      // version would not be found again.
      field("sncnt", self.sessionCount);
      field("strt_vrsn", self.startVersion);
    }
  };

  void OnResumed();
  // Adds a session and restarts its time if the absence was longer than SessionOfflineTime.
  // Reading the save and resuming both come here.
  void CheckForNewSession(int64_t secondsAway);

  CoreDefaultsFeatureConfig config;
  AppEvents& events;
  CoreParams params;
  // Not owned, and null if no feature offers it; set by InitProcess.
  const IBackend* backend = nullptr;
  State state{.sessionCount = 1};  // until a save is read
  // Set by the first call of ConnectWithGame, just before the event is raised.
  bool gameConnected = false;
  // The adapters are not owned, so the game has to keep them alive. Each is set at most once and
  // not replaced.
  Adapters::IGameAdapter* gameAdapter = nullptr;
  Adapters::IAnalyticsAdapter* analyticsAdapter = nullptr;
  engine::EventSource<> connected;
  // Declared last and so destroyed first, before the members that their handlers use.
  engine::Subscription resumes, validation;
};

}  // namespace Tovaru::GameCore::Features::CoreDefaults
