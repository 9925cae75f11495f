/*
 * Adds the PELX and PELX files features to the catalogue, each with its config type and dependency
 * type, then has GameServer declare what belongs to players.
 */
#include "framework/backend/declare.h"

#include "framework/backend/files/files_feature.h"
#include "framework/backend/profile_ui/player_screens.h"
#include "framework/backend/sdk/pelx_feature.h"
#include "framework/core/feature_storage.h"

namespace Tovaru::GameCore {

void DeclareBackend() {
  auto& features = engine::The<FeatureCatalogue>();
  features.Add<PELX::PELXFeature, PELX::PELXFeatureConfig>(FeatureDependencyType::PELX);
  features.Add<PELX::PELXFilesFeature, PELX::PELXFilesFeatureConfig>(FeatureDependencyType::PELXFiles);
  GameServer::DeclarePlayers();
}

}  // namespace Tovaru::GameCore
