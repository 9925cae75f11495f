#pragma once
#include "framework/core/core_saveable.h"
#include "framework/core/feature.h"
#include "framework/meta/passes/pass_instance.h"

namespace Tovaru::GameCore::Features::BattlePass {

// Has the passes of the remote file and keeps them in the save. The game starts them, gives them points and
// pays their rewards.
class BattlePassFeature : public Feature, public ICoreSaveable, public IBattlePasses {
 public:
  explicit BattlePassFeature(BattlePassFeatureConfig config = {});
  ~BattlePassFeature() override;

  std::vector<IBattlePassInstance*> Instances() const override;
  std::vector<PELX::PELXShopItem*> ShopItems() const override;  // none before the game connects
  PELX::PELXShopItem* FindShopItem(int32_t passId) const;       // or none

  const BattlePassConfig& Config() const { return config; }
  const BattlePassViewConfig& ViewConfig() const { return featureConfig.viewConfig; }
  const RewardItemView* GetRewardViewByType(int32_t type) const;  // or none
  // Asked for a pass by its id: points that he has earned and will get later.
  void CountInUnpaid(std::function<int32_t(int32_t pass)> points) {
    services.comingPoints = std::move(points);
  }

  std::vector<FeatureDependencyType> DependencyMask() const override;

  std::string SaveKey() const override { return "bttlpss"; }
  engine::Json GenerateSaveData() const override;
  void PrepareFromSave(const engine::Json& section) override;
  void SaveNotFound() override;

 protected:
  engine::Task<AsyncResult> InitProcess(FeaturesInitOptions options, IFeatureStorage& storage) override;
  virtual void OnGameConnected(Adapters::IGameAdapter* game);

  PassServices services;

 private:
  void AddPass(const BattlePassDataConfig& pass);

  BattlePassFeatureConfig featureConfig;
  BattlePassConfig config;
  std::vector<std::unique_ptr<BattlePassInstance>> passes;
  engine::Json savedOfLeftOut = engine::Json::Object();  // the next file may describe those passes well again
  std::vector<std::unique_ptr<PELX::PELXShopItem>> shopItems;
  engine::Subscription connection;
};

}  // namespace Tovaru::GameCore::Features::BattlePass
