#pragma once
#include "clans/core/clan_core.h"
#include "framework/alerts/clan_alerts.h"
#include "framework/core/clan_calendar_server.h"
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"

namespace Tovaru::Clans {

// The secret that requests are signed with is the setting "clan_server_secret".
struct ClansFeatureConfig {
  ClansConfiguration configuration;
  std::string paramsFileName = "clans_defaults.json";

  static void Fields(auto& self, auto& field) {
    field("configuration", self.configuration, {.required = true});
    field("paramsFileName", self.paramsFileName);
  }
};

// Makes the core of the clans, keeps its state in the save and connects it with the game. The framework,
// which knows no clans, finds here what its alerts and its calendar need of them.
class ClansFeature final : public GameCore::Feature,
                           public GameCore::ICoreSaveable,
                           public GameCore::Features::Alerts::IClanAlertSource,
                           public GameCore::IClanCalendarServer {
 public:
  using NewPlayerBadgeAlert = GameCore::Features::Alerts::NewPlayerBadgeAlert;

  explicit ClansFeature(ClansFeatureConfig config)
      : Feature(GameCore::FeatureDependencyType::Clans, "Clans Feature"), config(std::move(config)) {}

  ClanCore* Core() const { return core.get(); }  // none before the start, and without a game server

  std::vector<GameCore::FeatureDependencyType> DependencyMask() const override;
  std::string SaveKey() const override { return "clns"; }
  engine::Json GenerateSaveData() const override { return core ? core->ToJson() : unread; }
  void PrepareFromSave(const engine::Json& section) override;
  bool IsOfServer(std::string_view member) const override;

  Sprite GetLargeBadgeIcon(const NewPlayerBadgeAlert& badge) const override;
  std::string GetBadgeDescription(const NewPlayerBadgeAlert& badge) const override;
  void ShowPlayerWithBadge(engine::Object& place, const NewPlayerBadgeAlert& badge) override;
  void SetActiveBadge(const std::string& id, int32_t level) override;
  engine::Subscription HoldStickers(Block<> onUpdated) override;
  Sprite GetStickerPicture(const std::string& id) const override;
  Sprite GetPerkPointIcon() const override { return config.configuration.perksConfig.pointLargeIcon; }

  bool IsUserInClan() const override { return core && core->State().IsUserInClan(); }
  Reply<engine::Json> GetEventsInfo(std::string playerId) override;
  Confirmation CheckEventsReward(int32_t eventId, std::string playerId) override;
  Confirmation SubmitEventsReward(int32_t eventId, std::string playerId, std::string deal) override;
  GameCore::Deals* Deals() override { return core ? &core->Deals() : nullptr; }

 protected:
  Outcome InitProcess(GameCore::FeaturesInitOptions options, GameCore::IFeatureStorage& storage) override;

 private:
  template <class T>
  T* Module() const {
    return core ? core->State().Modules().Find<T>() : nullptr;
  }

  ClansFeatureConfig config;
  std::unique_ptr<ClanCore> core;
  engine::Json unread;  // the section, when there is no core to take it
  engine::Subscription gameConnected;
};

void DeclareClansCore();

}  // namespace Tovaru::Clans
