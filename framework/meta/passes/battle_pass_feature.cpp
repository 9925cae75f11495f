/*
 * Builds the passes from the remote file, connects them to the game, analytics and the save, and
 * looks after their saved state. InitProcess must have made the passes before PrepareFromSave
 * runs, or their states would be put aside as those of unknown passes. The game arrives later
 * through a subscription, and the shop items are made only then. States of passes that the file
 * lacks or that were refused are kept and written back unchanged.
 */
#include "framework/meta/passes/battle_pass_feature.h"

#include "engine/core/format.h"
#include "foundation/base/logger.h"
#include "framework/backend/shop/shop_item.h"
#include "framework/core/remote_files.h"
#include "framework/meta/passes/season_pass.h"
#include "framework/save/save_feature.h"

namespace Tovaru::GameCore::Features::BattlePass {

BattlePassFeature::BattlePassFeature(BattlePassFeatureConfig config)
    : Feature(FeatureDependencyType::BattlePass, "BattlePass Feature"), featureConfig(std::move(config)) {}

BattlePassFeature::~BattlePassFeature() = default;

// ---- The start ----

std::vector<FeatureDependencyType> BattlePassFeature::DependencyMask() const {
  using enum FeatureDependencyType;
  return {CoreDefaults, PELX, PELXFiles, Alerts, Chronometer, Analytics};
}

engine::Task<AsyncResult> BattlePassFeature::InitProcess(FeaturesInitOptions, IFeatureStorage& storage) {
  engine::Json file;
  config = ReadRemoteFile<BattlePassConfig>(storage, featureConfig.paramsFileName, &file);
  // With nothing in the file the start fails here, before a pass is made or a service is set.
  if (file.Size() == 0) co_return {kLocalFailure, {}};
  for (const BattlePassDataConfig& pass : config.passes) AddPass(pass);

  services.analytics = storage.GetFeature<Adapters::IAnalyticsAdapter>();
  // The passes call this after a paid skip, so that the spent currency and the new level are saved
  // soon.
  if (auto* saves = storage.GetFeature<Save::SaveFeature>())
    services.saveImportant = [saves] { saves->Provider()->Save(Save::SavePriority::Important); };
  // The subscription is held in a member, because the game may connect long after this task is
  // done.
  if (const auto* game = storage.GetFeature<IGameConnection>())
    connection =
        game->OnGameConnectedToCore().Subscribe([this, game] { OnGameConnected(game->GameAdapter()); });
  co_return {};
}

void BattlePassFeature::AddPass(const BattlePassDataConfig& pass) {
  // Ids are the keys of the save, so two passes with one id would overwrite each other's state.
  // The first in the file stays. A fault leaves out this pass alone, and the others still load.
  const std::string fault = GetBattlePassInstance(pass.id) ? "an earlier one has its id" : pass.Fault();
  if (!fault.empty())
    return Logger::Error(Name(), engine::Format("The pass {0} is left out: {1}", pass.id, fault));
  passes.push_back(pass.type == BattlePassType::Season
                       ? std::make_unique<SeasonBattlePassInstance>(pass, services)
                       : std::make_unique<BattlePassInstance>(pass, services));
}

void BattlePassFeature::OnGameConnected(Adapters::IGameAdapter* game) {
  // The game may be null: then the passes pay no rewards and refuse purchases, and the shop items
  // get an empty player id.
  services.game = game;
  for (const PELX::ProductRecord& item : config.shopItems)
    shopItems.push_back(std::make_unique<PELX::PELXShopItem>(item, game ? game->PlayerId() : ""));
}

// ---- What it has ----

std::vector<IBattlePassInstance*> BattlePassFeature::Instances() const {
  // The pointers are borrowed: the feature owns the passes.
  std::vector<IBattlePassInstance*> all;
  for (const auto& pass : passes) all.push_back(pass.get());
  return all;
}

std::vector<PELX::PELXShopItem*> BattlePassFeature::ShopItems() const {
  std::vector<PELX::PELXShopItem*> all;
  for (const auto& item : shopItems) all.push_back(item.get());
  return all;
}

PELX::PELXShopItem* BattlePassFeature::FindShopItem(int32_t passId) const {
  // A shop item belongs to the pass whose id it shares.
  const auto at = std::ranges::find_if(shopItems, [&](const auto& item) { return item->Id() == passId; });
  return at == shopItems.end() ? nullptr : at->get();
}

const RewardItemView* BattlePassFeature::GetRewardViewByType(int32_t type) const {
  const auto& looks = ViewConfig().rewardItems;
  // The first look of this type wins, and the pointer returned leads into the feature's own
  // config.
  const auto at = std::ranges::find(looks, type, &RewardViewConfig::type);
  return at == looks.end() ? nullptr : &*at;
}

// ---- The save ----

engine::Json BattlePassFeature::GenerateSaveData() const {
  engine::Json section = engine::Json::Object();
  for (const auto& pass : passes) section.Set(std::to_string(pass->Id()), pass->ToJson());
  // Without this, a pass missing from one version of the file would lose its progress at the next
  // save.
  for (const auto& [id, state] : savedOfLeftOut.AsObject()) section.Set(id, state);
  return section;
}

void BattlePassFeature::PrepareFromSave(const engine::Json& section) {
  for (const auto& pass : passes) pass->FromJson(section[std::to_string(pass->Id())]);
  for (const auto& [id, state] : section.AsObject()) {
    // Keys are compared as text. If the save has "3" and "5" and only pass 3 is loaded, the state
    // of "5" goes to savedOfLeftOut.
    const auto isPlayed = [&id](const auto& pass) { return std::to_string(pass->Id()) == id; };
    if (std::ranges::none_of(passes, isPlayed)) savedOfLeftOut.Set(id, state);
  }
}

void BattlePassFeature::SaveNotFound() {
  for (const auto& pass : passes) pass->Reset();
}

}  // namespace Tovaru::GameCore::Features::BattlePass
