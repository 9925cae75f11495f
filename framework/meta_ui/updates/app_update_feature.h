/*
 * Declares the step of the start that can demand a newer app, together with the news shown after
 * an update. The look and the autostart switch come in through the constructor, while texts,
 * changes and rewards sit in a second set of parameters. With nothing saved, both not-found paths
 * lead straight to CheckBundleVersion and differ only in whether the save counts as new. The news
 * alert reads its look through NewsView and reports a taken gift through NoteGiftTaken.
 */
#pragma once
#include "foundation/assets/addressable_sprite.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/core/track_reward.h"

namespace Tovaru::GameCore::Features::AppUpdate {

struct AppUpdateNewsView {
  AddressableSprites::AddressableSprite background, gameIcon;
  engine::Color headerColor = engine::kWhite, descriptionColor = engine::kWhite,
                changesColor = engine::kWhite;

  // Because self is deduced, the one list serves const and mutable views alike.
  static void Fields(auto& self, auto& field) {
    field("background", self.background);
    field("gameIcon", self.gameIcon);
    field("headerColor", self.headerColor);
    field("descriptionColor", self.descriptionColor);
    field("changesColor", self.changesColor);
  }
};

struct AppUpdateFeatureConfig {
  bool autoStartUpdate = false;
  AppUpdateNewsView appUpdateNewsViewConfig;

  static void Fields(auto& self, auto& field) {
    field("autoStartUpdate", self.autoStartUpdate);
    field("appUpdateNewsViewConfig", self.appUpdateNewsViewConfig);
  }
};

// Both switches start as false, so parameters nobody has filled ask for no alert.
struct AppUpdateFeatureParams {
  bool ShowNewUpdateAlert = false, ShowNewUpdateAlertForNewUsers = false;
  std::string HeaderKey, DescriptionKey;
  std::vector<std::string> ChangeKeysList;
  RewardData Rewards;

  // The keys are spelled apart from the members: a member can be renamed freely, but a changed key
  // no longer matches the data.
  static void Fields(auto& self, auto& field) {
    field("show_new_update_alert", self.ShowNewUpdateAlert);
    field("show_new_update_alert_for_new_users", self.ShowNewUpdateAlertForNewUsers);
    field("header_localization_key", self.HeaderKey);
    field("description_localization_key", self.DescriptionKey);
    field("changes_loc_keys_list", self.ChangeKeysList);
    field("rewards", self.Rewards);
  }
};

// Holds up the start of a version that may not go on, and tells once what a new one brings.
class AppUpdateFeature final : public Feature, public ICoreSaveable {
 public:
  explicit AppUpdateFeature(AppUpdateFeatureConfig config = {})
      : Feature(FeatureDependencyType::AppUpdate, "AppUpdate Feature"), config(std::move(config)) {}

  const AppUpdateFeatureParams& ParamsConfig() const { return params; }
  // Hands out a reference into config, which must not outlive the feature; the news alert copies
  // it.
  const AppUpdateNewsView& NewsView() const { return config.appUpdateNewsViewConfig; }
  void NoteGiftTaken();  // until then each start offers it again

  std::vector<FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "Tovaru.GameCore.Features.AppUpdate.AppUpdateFeature"; }
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;
  void SaveNotFound() override { CheckBundleVersion(true); }
  void SaveableSaveNotFound() override { CheckBundleVersion(false); }

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  engine::Task<> DemandUpdate();  // never done when there is one
  void CheckBundleVersion(bool isNewSave);
  bool ShowNews() const;  // whether they bring a gift

  AppUpdateFeatureConfig config;
  AppUpdateFeatureParams params;
  std::string lastBundleVersion;
  bool newSave = false, gameConnected = false, alertCheckTriggered = false;
  engine::Subscription connection;
};

void DeclareAppUpdate();

}  // namespace Tovaru::GameCore::Features::AppUpdate
