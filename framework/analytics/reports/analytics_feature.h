/*
 * Declares the feature through which the game sends events, profile values, shop reports and
 * start-up reports to a list of analytics services. Callers may know it as one of the interfaces
 * it implements and need not depend on this class. The services share one switch, isStarted:
 * StartedServices gives an empty list until it is set. Events go out as they are sent, while
 * profile values are gathered and leave with ReportUserProfile.
 */
#pragma once
#include "framework/backend/shop/shop_item.h"
#include "framework/core/analytics_events.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/core/start_services.h"

namespace Tovaru::GameCore::Features::Analytics {

struct AnalyticsFeatureConfig {
  std::string paramsFileName = "analytics_defaults.json";

  // The type of self is deduced, so one function serves both a const and a changeable config. The
  // quoted name is the key under which the visitor gets the member.
  static void Fields(auto& self, auto& field) { field("paramsFileName", self.paramsFileName); }
};

// A purchase that the store has confirmed.
struct PurchaseReport {
  std::string ProductId;
  // Kept apart from the price in Order. In the tests an Amount of 2.01 is reported as a price of
  // 2010000 micros, while the order's own 0.99 becomes the revenue of its line.
  double Amount = 0;
  std::string CurrentHardCurrency, PurchaserType, Module;
  bool IsSandbox = false, IsSubscription = false;
  // The receipt belongs in the details of the event but must not reach the log; the tests check
  // both.
  std::string Receipt, Signature, TransactionId;
  std::optional<std::string> Source;  // where it began
  Adapters::PurchasePayload CustomInfo;
  Adapters::CommerceOrder Order;
};

enum class CurrencyChange : int32_t { Add, Spend, Replace };

// The one way to analytics. Nothing is delivered before it has started.
class AnalyticsFeature final : public Feature,
                               public ICoreSaveable,
                               public Adapters::IAnalyticsAdapter,
                               public IAnalyticsEvents,
                               public IStartAnalytics {
 public:
  using Services = std::vector<std::shared_ptr<AnalyticsService>>;

  explicit AnalyticsFeature(AnalyticsFeatureConfig config = {});  // with the platform's service
  // The order of the services matters, as the first one is served at once by SendEvent and the
  // others later.
  AnalyticsFeature(AnalyticsFeatureConfig config, Services services);

  // ---- Events ----
  engine::Json CreateDictionaryParameters(bool addBasicParameters) const override;
  // To the first service at once, and to each further one a frame later.
  void SendEvent(const std::string& name, const engine::Json& parameters) override;
  void SendEvent(const std::string& name);
  void SendEventSynchoniously(const std::string& name, const engine::Json& parameters);
  // Reaches the enabled services within the call, without the frame between them that SendEvent
  // has. A key already in the data wins over an added one: in the tests "day" stays "mine" and the
  // clash is logged.
  void PostEvent(const std::string& name, engine::Json data,
                 std::optional<Adapters::AdditionalProps> props) override;

  // ---- The player's profile; it is sent when he leaves ----
  void AddUserProfileCounter(const std::string& key, double delta) override;
  void AddStringToUserProfile(const std::string& key, const std::string& value) override;
  void AddBoolToUserProfile(const std::string& key, bool value) override;
  void AddNumberToUserProfile(const std::string& key, double value) override;
  void SetUserProfileId(const std::string& playerId) override;
  void ReportUserProfile();

  // ---- The shop ----
  void ReportScreenViewEcommerce(const Adapters::CommerceScreenView& screen);
  void ReportProductCardViewEcommerce(const Adapters::CommerceProduct& product,
                                      const Adapters::CommerceScreenView& screen);
  void ReportProductDetailsViewEcommerce(const Adapters::CommerceProduct& product,
                                         const Adapters::CommerceReferrer& referrer);
  void ReportBeginCheckoutEcommerce(const Adapters::CommerceOrder& order);
  void ReportPurchaseEcommerce(const Adapters::CommerceOrder& order);
  // A real purchase gives an event and two shop reports, first one with the price from Amount and
  // then one with the order. A sandbox purchase gives the event test_purchase and no shop report.
  void Purchase(const PELX::PELXShopItem& item, const PurchaseReport& purchase);
  void PurchaseSucceded(const PELX::PELXShopItem& item);
  // The item is none when the catalogue lacks it. The code is its name, or else its number.
  void PurchaseFailed(const PELX::PELXShopItem* item, const std::string& code, const std::string& message,
                      const std::string& receipt);
  void DayHardCurrency(const std::string& day, const std::string& amount);
  void ReportCurrency(CurrencyChange change, const std::string& currency, const std::string& current,
                      const std::string& amount, const engine::Json& extra = {});
  void ReportShopOpened() { SendEvent("open_shop", CreateDictionaryParameters(true)); }
  void AdsRewNo5SecLonger() { SendWithCountry("ads_rew_no_5_sec_longer"); }
  void AdsRewNoNotWait() { SendWithCountry("ads_rew_no_not_wait"); }

  // ---- The start ----
  void ReportHardware() override;
  void ReportPostInstall() override { SendEvent("Post install", CreateDictionaryParameters(true)); }
  void ReportFirstTouch(const std::string& playerId) override;
  void ReportSelectedSave(bool cloudSaveIsSelect) override;
  void CheckDefaultEvents();  // tells once that the game was opened on one of certain days

  std::vector<FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "anltcs"; }
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  Services ActiveServices() const;
  // A loop over the empty list does nothing, so callers need no check of their own for the time
  // before the start.
  Services StartedServices() const { return isStarted ? ActiveServices() : Services(); }
  void ConnectGame(const IGameConnection& core);
  void AddBasicParameters(engine::Json& data) const;
  engine::Json ItemParameters(const PELX::PELXShopItem* item) const;
  void SendWithCountry(const std::string& name);

  AnalyticsFeatureConfig config;
  Services analytics;
  std::vector<int32_t> reportedConversionDays;
  // Not owned, and null until it is set.
  Adapters::IGameAdapter* gameAdapter = nullptr;
  bool isStarted = false;
  // Declared last and so destroyed first, while the members above still exist.
  engine::Bag bag;
};

}  // namespace Tovaru::GameCore::Features::Analytics
