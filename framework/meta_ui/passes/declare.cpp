#include "framework/meta_ui/passes/declare.h"

#include "framework/core/feature_storage.h"
#include "framework/meta/passes/battle_pass_feature.h"

namespace Tovaru::GameCore::Features::BattlePass {

void DeclareBattlePass() {
  engine::The<FeatureCatalogue>().Add<BattlePassFeature, BattlePassFeatureConfig>(
      FeatureDependencyType::BattlePass);
}

}  // namespace Tovaru::GameCore::Features::BattlePass
