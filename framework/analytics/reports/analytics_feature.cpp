/*
 * Turns what happens in the game into events, profile entries and shop reports, and hands them to
 * a list of services. InitProcess sets the services up from a remote file, hooks them to pause,
 * quit and resume, and waits for the game to connect. ConnectGame then supplies the adapters, from
 * which events get their player id and config version. SendEvent reaches the services one a frame,
 * while PostEvent and the profile entries reach them within the call. The days already reported
 * are kept in the save.
 */
#include "framework/analytics/reports/analytics_feature.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/wait.h"
#include "engine/platform/analytics.h"
#include "engine/platform/device.h"
#include "foundation/adapters/game_adapter.h"
#include "foundation/base/app_events.h"
#include "foundation/base/logger.h"
#include "framework/analytics/reports/analytics_sdk_service.h"
#include "framework/analytics/reports/ecommerce_reporter.h"
#include "framework/core/backend.h"
#include "framework/core/remote_files.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/time/time_module.h"

namespace Tovaru::GameCore::Features::Analytics {

using engine::Json;

namespace {

constexpr const char *kTag = "Analytics", *ConversionDaysKey = "cnvrsn_ds";
constexpr int32_t DaysToReportOn[] = {1, 2, 3, 7, 14, 28};

// Whole days of game time, counted from zero: 86399 seconds are still day 0, and 86400 are day 1.
int32_t CurrentDay() { return int32_t(The<Chronometer::TimeModule>().TotalTime() / 86400); }

int64_t SessionsCount() {
  const auto* core = FindThe<CoreDefaults::CoreDefaultsFeature>();
  return core ? core->SessionsCount() : 0;
}

std::string Country() {
  // The back end's word goes first and is passed on as it is. The device's country, in lower case,
  // is used when there is no back end.
  if (const auto* backend = FindThe<IBackend>()) return backend->CurrentLocale();
  const std::string own = engine::ToLower(The<engine::Locale>().Country());
  return own.empty() ? "unk" : own;
}

Json& AddDayAndSession(Json& data) {
  return data.Set("day", std::to_string(CurrentDay())).Set("session", std::to_string(SessionsCount()));
}

// Adds them in their order, up to the first that is there already. That one is the result.
std::optional<std::string> AddNew(Json& data, const Json& more) {
  for (const auto& [key, value] : more.AsObject()) {
    // What was added before the clash stays in. With day in data already, adding source, day and
    // module in that order keeps source and leaves module out.
    if (data.Has(key)) return "The event has a parameter " + key + " already";
    data.Set(key, value);
  }
  return std::nullopt;
}

// Whoever reads the log must not be able to claim a purchase with it.
std::string RecursLog(const Json& data) {
  std::string text;
  for (const auto& [key, value] : data.AsObject()) {
    const bool isSecret = key == "receipt" || key == "signature" || key == "transactionId";
    text += "[" + key + "]: ";
    // A value that is neither text nor an object shows up as its key with nothing after it.
    if (value.IsText()) text += (isSecret ? "***" : value.Text()) + " ";
    // Goes down into nested objects so that the masking reaches them too, such as the receipt that
    // PurchaseFailed puts two levels deep.
    if (value.IsObject()) text += "\n" + RecursLog(value);
  }
  return text;
}

// The list and the function are taken by value, because the task goes on in later frames, after
// the caller has returned.
engine::Task<> DeliverOneAFrame(AnalyticsFeature::Services services,
                                std::function<void(AnalyticsService&)> deliver) {
  for (size_t i = 0; i < services.size(); ++i) {
    // The first service needs no wait. With three of them, the last is reached two frames after
    // the first.
    if (i > 0) co_await engine::NextFrame();
    deliver(*services[i]);
  }
}

// Goes straight to the engine's analytics and past the list of services. The receipt and signature
// are sent whole, since the masking in RecursLog concerns the log alone. The payload is an object
// written out as text.
void ReportRevenue(const PELX::PELXShopItem& item, const PurchaseReport& purchase) {
  The<engine::Analytics>().SendSpecial(
      "revenue",
      Json::Object(
          {{"price", Tovaru::Analytics::Ecommerce::CreatePriceAmount({purchase.Amount})},
           {"quantity", 1},
           {"product_id", item.IapName()},
           {"receipt", Json::Object({{"data", purchase.Receipt}, {"signature", purchase.Signature}})},
           {"payload", Json::Object({{"source", "Google Play"}}).Write()}}));
}

}  // namespace

AnalyticsFeature::AnalyticsFeature(AnalyticsFeatureConfig config)
    : AnalyticsFeature(std::move(config), {std::make_shared<Tovaru::Analytics::AnalyticsSdkService>()}) {}

AnalyticsFeature::AnalyticsFeature(AnalyticsFeatureConfig config, Services services)
    : Feature(FeatureDependencyType::Analytics, "Analytics Feature"),
      config(std::move(config)),
      analytics(std::move(services)) {}

std::vector<FeatureDependencyType> AnalyticsFeature::DependencyMask() const {
  using Kind = FeatureDependencyType;
  return {Kind::Chronometer, Kind::CoreDefaults, Kind::PELX, Kind::PELXFiles};
}

engine::Task<AsyncResult> AnalyticsFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  const Json parameters = ReadRemoteJson(storage, config.paramsFileName);
  // Each service gets the section named by its ConfigKey. This happens before isStarted is set, so
  // PostEvent drops what arrives while the services are not set up.
  for (const auto& service : analytics) service->Init(parameters[service->ConfigKey()]);
  AppEvents& events = The<AppEvents>();
  bag += events.OnPause(AppEventPriority::Analytics, [this] { ReportUserProfile(); });
  bag += events.OnQuit(AppEventPriority::Analytics, [this] { ReportUserProfile(); });
  bag += events.OnResume(AppEventPriority::Analytics, [this] {
    // The list is made anew at each resume, so a service that was switched on or off in the
    // meantime is treated as it stands now.
    for (const auto& service : ActiveServices()) service->ResumeApp();
  });
  isStarted = true;
  if (const auto* core = storage.GetFeature<IGameConnection>()) {
    // The callback keeps a bare pointer, so the connection feature has to live as long as this
    // subscription.
    bag += core->OnGameConnectedToCore().Subscribe([this, core] { ConnectGame(*core); });
  }
  co_return {};
}

void AnalyticsFeature::ConnectGame(const IGameConnection& core) {
  gameAdapter = core.GameAdapter();
  // Only the services enabled at this moment get the adapters. One that is switched on later gets
  // nothing from here until the game connects again.
  for (const auto& service : ActiveServices()) {
    service->GameAdapter = gameAdapter;
    service->AnalyticsAdapter = core.AnalyticsAdapter();
  }
  // Has to come after the adapters are set, since its event takes the player id and config version
  // from gameAdapter.
  CheckDefaultEvents();
}

AnalyticsFeature::Services AnalyticsFeature::ActiveServices() const {
  // Works on a copy of the list, so a disabled service keeps its place in analytics and is back as
  // soon as Enabled is set again.
  Services active = analytics;
  std::erase_if(active, [](const auto& service) { return !service->Enabled; });
  return active;
}

// ---- Events ----

void AnalyticsFeature::AddBasicParameters(Json& data) const {
  // Before the game has connected there is no adapter, and events go out without these parameters.
  if (!gameAdapter) return;
  Json basic = Json::Object();
  if (const std::string id = gameAdapter->PlayerId(); !id.empty()) basic.Set("player_id", id);
  basic.Set("config_version", gameAdapter->ConfigVersion());
  // A clash is only logged. The event still goes out, with the value that was there first.
  if (const auto clash = AddNew(data, basic)) Logger::Log(kTag, *clash);
}

Json AnalyticsFeature::CreateDictionaryParameters(bool addBasicParameters) const {
  Json data = Json::Object();
  if (addBasicParameters) AddBasicParameters(data);
  return data;
}

void AnalyticsFeature::SendEvent(const std::string& name, const Json& parameters) {
  engine::LogInfo("ANALytics message: " + name + " \n parameters : " + RecursLog(parameters));
  // Name and parameters are copied into the function, since later frames use them when the
  // caller's own may be gone.
  DeliverOneAFrame(StartedServices(), [name, parameters](AnalyticsService& to) {
    to.SendEvent(name, parameters);
  }).Forget();
}

void AnalyticsFeature::SendEvent(const std::string& name) {
  DeliverOneAFrame(StartedServices(), [name](AnalyticsService& to) { to.SendEvent(name); }).Forget();
}

void AnalyticsFeature::SendEventSynchoniously(const std::string& name, const Json& parameters) {
  // No frame passes between the services, so each of them has been called when this returns.
  for (const auto& service : StartedServices()) service->SendEvent(name, parameters);
}

void AnalyticsFeature::PostEvent(const std::string& name, Json data,
                                 std::optional<Adapters::AdditionalProps> props) {
  if (!isStarted) return;
  // data is this method's own copy, so the caller's object is not touched. The caller's values are
  // in first, then the basic ones, then the standard ones, and at a shared key the earlier value
  // stays.
  AddBasicParameters(data);
  Json standard = Json::Object();
  if (props && props->day) standard.Set("day", std::to_string(CurrentDay()));
  if (props && props->currentSession) standard.Set("session", SessionsCount());
  if (props && props->country) standard.Set("country", Country());
  // The event is sent all the same, but without the standard parameters that would have followed
  // the clashing one.
  if (const auto clash = AddNew(data, standard)) Logger::Error(kTag, *clash);
  SendEventSynchoniously(name, data);
}

void AnalyticsFeature::SendWithCountry(const std::string& name) {
  SendEvent(name, CreateDictionaryParameters(true).Set("country", Country()));
}

// ---- The profile ----

void AnalyticsFeature::AddUserProfileCounter(const std::string& key, double delta) {
  for (const auto& service : StartedServices()) service->AddCounterToUserProfile(key, delta);
}

void AnalyticsFeature::AddStringToUserProfile(const std::string& key, const std::string& value) {
  for (const auto& service : StartedServices()) service->AddStringToUserProfile(key, value);
}

void AnalyticsFeature::AddBoolToUserProfile(const std::string& key, bool value) {
  for (const auto& service : StartedServices()) service->AddBoolToUserProfile(key, value);
}

void AnalyticsFeature::AddNumberToUserProfile(const std::string& key, double value) {
  for (const auto& service : StartedServices()) service->AddNumberToUserProfile(key, value);
}

void AnalyticsFeature::SetUserProfileId(const std::string& playerId) {
  for (const auto& service : StartedServices()) service->SetUserProfileId(playerId);
}

// Also runs on pause and quit. After a quit no further frame can be counted on, so the services
// are called right here and not through DeliverOneAFrame.
void AnalyticsFeature::ReportUserProfile() {
  for (const auto& service : StartedServices()) service->ReportUserProfile();
}

// ---- The shop ----

void AnalyticsFeature::ReportScreenViewEcommerce(const Adapters::CommerceScreenView& screen) {
  // The shop reports use ActiveServices, which looks at Enabled alone and not at isStarted.
  for (const auto& service : ActiveServices()) service->ReportScreenViewEcommerceEvent(screen);
}

void AnalyticsFeature::ReportProductCardViewEcommerce(const Adapters::CommerceProduct& product,
                                                      const Adapters::CommerceScreenView& screen) {
  for (const auto& service : ActiveServices()) service->ReportProductCardViewEcommerceEvent(product, screen);
}

void AnalyticsFeature::ReportProductDetailsViewEcommerce(const Adapters::CommerceProduct& product,
                                                         const Adapters::CommerceReferrer& referrer) {
  for (const auto& service : ActiveServices())
    service->ReportProductDetailsViewEcommerceEvent(product, referrer);
}

void AnalyticsFeature::ReportBeginCheckoutEcommerce(const Adapters::CommerceOrder& order) {
  for (const auto& service : ActiveServices()) service->ReportBeginCheckoutEcommerceEvent(order);
}

void AnalyticsFeature::ReportPurchaseEcommerce(const Adapters::CommerceOrder& order) {
  for (const auto& service : ActiveServices()) service->ReportPurchaseEcommerceEvent(order);
}

// Makes up to three reports: the event, the revenue and the shop's order. A sandbox purchase stops
// after test_purchase. A real one with an empty receipt sends purchase and the order, but no
// revenue.
void AnalyticsFeature::Purchase(const PELX::PELXShopItem& item, const PurchaseReport& purchase) {
  Json data = CreateDictionaryParameters(true);
  data.Set("product_id", purchase.ProductId).Set("amount", engine::ToText(purchase.Amount));
  data.Set("day", std::to_string(CurrentDay()))
      .Set("id_in_config", item.Id())
      .Set("session", std::to_string(SessionsCount()));
  data.Set("current_hard_currency", purchase.CurrentHardCurrency)
      .Set("type_of_purchaser", purchase.PurchaserType);
  data.Set("dollar_equivalent", item.DollarEquivalent())
      .Set("is_sub", purchase.IsSubscription)
      .Set("module", purchase.Module);
  data.Set("receipt", purchase.Receipt)
      .Set("signature", purchase.Signature)
      .Set("transactionId", purchase.TransactionId);
  if (purchase.Source) data.Set("source", *purchase.Source);
  // Comes after the fixed parameters, so custom info cannot replace one of them, such as amount.
  // From the first shared key on, the rest of it is left out.
  if (const auto clash = AddNew(data, engine::Write(purchase.CustomInfo))) Logger::Log(kTag, *clash);
  SendEvent(purchase.IsSandbox ? "test_purchase" : "purchase", data);
  if (purchase.IsSandbox) return;
  if (!purchase.Receipt.empty()) ReportRevenue(item, purchase);
  ReportPurchaseEcommerce(purchase.Order);
}

Json AnalyticsFeature::ItemParameters(const PELX::PELXShopItem* item) const {
  Json data = CreateDictionaryParameters(true);
  // A null item gives an empty product id and -1, so PurchaseFailed can report a failure that has
  // no item.
  data.Set("product_id", item ? item->IapName() : "").Set("id_in_config", item ? item->Id() : -1);
  return AddDayAndSession(data);
}

void AnalyticsFeature::PurchaseSucceded(const PELX::PELXShopItem& item) {
  SendEvent("purchase_succeded", ItemParameters(&item));
}

void AnalyticsFeature::PurchaseFailed(const PELX::PELXShopItem* item, const std::string& code,
                                      const std::string& message, const std::string& receipt) {
  Json details = Json::Object();
  // The message becomes a key that holds the receipt, so errorMessage looks like {"Declined":
  // {"receipt": "..."}}.
  details.Set(message, Json::Object({{"receipt", receipt}}));
  SendEvent("purchase_failed", ItemParameters(item).Set("errorCode", code).Set("errorMessage", details));
}

void AnalyticsFeature::DayHardCurrency(const std::string& day, const std::string& amount) {
  // The day itself is the key: day 3 with an amount of 50 gives {"3": {"amount": "50"}} beside the
  // basic parameters.
  SendEvent("day_hard_currency",
            CreateDictionaryParameters(true).Set(day, Json::Object({{"amount", amount}})));
}

void AnalyticsFeature::ReportCurrency(CurrencyChange change, const std::string& currency,
                                      const std::string& current, const std::string& amount,
                                      const Json& extra) {
  // The value of change is the index, so the words must stay in the order of CurrencyChange, and a
  // value added there needs a word here.
  const std::string verb = std::array{"add", "spend", "replace"}[size_t(change)];
  Json data = CreateDictionaryParameters(true);
  AddDayAndSession(data).Set("current_amount_currency", current);
  // For gold, Replace gives the event replace_gold_currency with new_amount_currency, while Spend
  // gives spend_gold_currency with spend_amount_currency.
  data.Set((change == CurrencyChange::Replace ? "new" : verb) + "_amount_currency", amount);
  // Added after the fixed parameters, so extra cannot change the amounts.
  if (const auto clash = AddNew(data, extra)) Logger::Log(kTag, *clash);
  SendEvent(verb + "_" + currency + "_currency", data);
}

// ---- The start ----

void AnalyticsFeature::ReportHardware() {
  const engine::Device& device = The<engine::Device>();
  AddStringToUserProfile("graphics_type", device.graphics);
  AddStringToUserProfile("graphics_version", device.graphicsVersion);
  AddNumberToUserProfile("system_memory_size", device.memoryMegabytes);
}

void AnalyticsFeature::ReportFirstTouch(const std::string& playerId) {
  // The id comes from the caller, so the event carries it even while there is no gameAdapter.
  SendEvent("first_tap_in_the_game", Json::Object({{"player_id", playerId}}));
}

void AnalyticsFeature::ReportSelectedSave(bool cloudSaveIsSelect) {
  // The choice is told by the name of the key; its value is null.
  SendEvent("choose_save_alert", CreateDictionaryParameters(true).Set(
                                     cloudSaveIsSelect ? "cloud_choosen" : "local_choosen", nullptr));
}

void AnalyticsFeature::CheckDefaultEvents() {
  const int32_t day = CurrentDay();
  auto has = [day](const auto& days) {
    return std::find(std::begin(days), std::end(days), day) != std::end(days);
  };
  // Day 0 and the days between the listed ones send nothing, and a missed day is not made up for:
  // whoever plays on day 6 and then on day 8 sends nothing for 7. Connecting twice on day 7 sends
  // one open_game_in_7_days.
  if (!has(DaysToReportOn) || has(reportedConversionDays)) return;
  SendEvent(engine::Format("open_game_in_{0}_days", day), CreateDictionaryParameters(true));
  // Goes into the save through GenerateSaveData, so that the day is still known after a restart.
  reportedConversionDays.push_back(day);
}

Json AnalyticsFeature::GenerateSaveData() const {
  return Json::Object({{ConversionDaysKey, engine::Write(reportedConversionDays)}});
}

void AnalyticsFeature::PrepareFromSave(const Json& section) {
  // Adds to the list without clearing it; a day that gets in twice changes nothing, as the list is
  // only searched. The save has to be loaded before the game connects, or CheckDefaultEvents would
  // send a saved day again.
  for (const Json& day : section[ConversionDaysKey].AsList()) reportedConversionDays.push_back(day.AsInt());
}

}  // namespace Tovaru::GameCore::Features::Analytics
