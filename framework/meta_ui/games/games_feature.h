#pragma once
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/ui/settings/settings_services.h"

namespace Tovaru::GameCore::Features::TQGames {

struct TQGamesFeatureConfig {
  std::string androidUrl, iOSUrl;  // of the list; this platform counts as the first
  int32_t timeoutLoadIcon = 5;     // seconds, for the list

  const std::string& DataUrl() const { return androidUrl; }

  static void Fields(auto& self, auto& field) {
    field("androidUrl", self.androidUrl, {.required = true});
    field("iOSUrl", self.iOSUrl);
    field("timeoutLoadIcon", self.timeoutLoadIcon, {.min = 1});
  }
};

struct BannerData {
  int32_t bannerId = 0;
  std::string imagePath, link, name, urlScheme;

  // Whether the player has seen it. That stays on the device, whatever becomes of the save.
  bool IsOld() const { return isOld; }
  void SetOld(bool value);
  void Validate();  // reads it again

  static void Fields(auto& self, auto& field) {
    field("banner_id", self.bannerId);
    field("img", self.imagePath);
    field("link", self.link);
    field("name", self.name);
    field("url_shema", self.urlScheme);
  }

 private:
  bool isOld = false;
};

// Downloads each icon once a run, and keeps it in the data folder for the next ones.
class GameIconsLoader {
 public:
  struct Icon {
    engine::Asset<engine::Sprite> sprite;  // none when it failed
    bool isDownloaded = false;
  };
  // `force` passes over the file, for the first request of an address.
  engine::Task<Icon> LoadIcon(BannerData banner, bool force);

 private:
  std::map<std::string, engine::Task<engine::Asset<engine::Sprite>>> byAddress;
};

// The banners of the maker's other games. Their list is fetched when the first screen waits for it.
class TQGamesFeature final : public Feature, public ICoreSaveable, public Settings::IGameBanners {
 public:
  static constexpr int32_t MaxTryCount = 3;

  explicit TQGamesFeature(TQGamesFeatureConfig config)
      : Feature(FeatureDependencyType::TQGames, "TQGames Feature"), config(std::move(config)) {}

  bool DataLoaded() const override { return dataLoaded; }
  bool IsNeedStartLoading() const { return !dataOnLoad && !dataLoaded; }
  bool TryCountLeft() const override { return tryCount < MaxTryCount; }
  engine::Subscription OnBannersLoaded(Block<> handler) override;

  int32_t BannersCount() const override { return int32_t(banners.size()); }
  BannerData& Item(int32_t index) { return banners.at(size_t(index)); }
  Settings::GameBanner Banner(int32_t index) const override;
  bool IsSeen(int32_t index) const override { return banners.at(size_t(index)).IsOld(); }
  void MarkSeen(int32_t index) override { Item(index).SetOld(true); }
  engine::Task<engine::Asset<engine::Sprite>> LoadBanner(int32_t index) override;

  std::vector<FeatureDependencyType> DependencyMask() const override {
    return {FeatureDependencyType::CoreDefaults};
  }
  std::string SaveKey() const override { return "tqgames"; }
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;

 private:
  engine::Task<> DownloadList();
  void TakeList(const engine::Json& reply);

  TQGamesFeatureConfig config;
  int64_t timeToLive = 0;  // of an icon's file
  std::vector<BannerData> banners;
  std::map<int32_t, int64_t> bannersUpdateTime;  // by banner, on the device's clock
  GameIconsLoader icons;
  bool dataOnLoad = false, dataLoaded = false;
  int32_t tryCount = 0;
  engine::EventSource<> bannersLoaded;
};

void DeclareGames();

}  // namespace Tovaru::GameCore::Features::TQGames
