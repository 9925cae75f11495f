/*
 * Offers one method for each thing worth reporting, so that callers pass plain game values and
 * need not know event or parameter names. The public methods build those and hand them to Send,
 * the one way out to the analytics service.
 */
#pragma once
#include "engine/data/json.h"
#include "game/api/keys.h"

namespace Tovaru::GameCore::Features::Analytics {
class IAnalyticsEvents;
}

namespace Tovaru::Game {

// Only pointers to these are used here, so their headers are needed just where their members are
// called.
struct UnitPropertiesConfig;
class FreeBaseReward;

// Tells the makers what players do. Without the framework's analytics every report is dropped.
class AnalyticsManager {
 public:
  using PropertyLevels = std::vector<std::pair<UnitPropertyKey, int32_t>>;  // of those that are open
  static constexpr const char* kReportLanguage = "ru";                      // of the texts in reports

  // Without properties, upgrades are reported by key instead of by name.
  explicit AnalyticsManager(const UnitPropertiesConfig* properties);  // may be none

  // Location, wave and step end up in the name of a parameter, the open properties with their
  // levels in its value.
  void ReportStorylineWaveComplete(const PropertyLevels& openProps, int32_t location, int32_t wave,
                                   int32_t step, bool isWin);
  void ReportClansVersusWaveComplete(const PropertyLevels& openProps, int32_t location, int32_t wave,
                                     int32_t step, bool isWin);
  void ReportHardModeWaveComplete(const PropertyLevels& openProps, int32_t location, int32_t wave,
                                  int32_t step, bool isWin);
  void ReportHellModeWaveComplete(const PropertyLevels& openProps, int32_t location, int32_t wave,
                                  int32_t step, bool isWin);
  void ReportCustomWaveComplete(const PropertyLevels& openProps, int32_t location, int32_t wave, int32_t step,
                                bool isWin);

  // The type becomes a field name inside the event, and the property its value.
  void ReportUpgradeProperty(const std::string& type, const UnitPropertyKey& key);
  void ReportOpenCategory(const std::string& nameCategory);
  void ReportUpgradeHero(const std::string& heroKey, int32_t heroLevel);
  void ReportUpgradeMetaSlot(int32_t index, int32_t slotLevel);
  void ReportCrystalsSpend(const std::string& target);

  void ReportAdsFree(const std::string& source);
  void ReportAdsNotReady(const std::string& source);
  void ReportTutorialScreen(const LocalizeKey& key);
  void ReportQuestComplete(std::string_view description);  // of its first task, in kReportLanguage
  void ReportPiggyBankTakeLastChance(bool isTake);
  // Null is allowed and sends nothing.
  void ReportStoreTakeFreeReward(const FreeBaseReward* reward);

  void ReportEndVersusBattlePoint(const std::string& battleHistory);
  void ReportTakeVersusRewards(bool isOpenRewardsScreen, int32_t slotsCount);

 private:
  using Parameters = std::initializer_list<std::pair<std::string_view, engine::Json>>;
  // The names are views and the list itself is temporary: both last only until the call returns,
  // so Send must not keep them for later.
  void Send(const std::string& event, Parameters parameters);
  // Shared by the five wave reports, which add only the event name.
  void ReportComplete(const std::string& event, const PropertyLevels& openProps, int32_t location,
                      int32_t wave, int32_t step, bool isWin);

  // Borrowed, so it has to outlive this object.
  const UnitPropertiesConfig* properties;
  GameCore::Features::Analytics::IAnalyticsEvents* analytics;
};

}  // namespace Tovaru::Game
