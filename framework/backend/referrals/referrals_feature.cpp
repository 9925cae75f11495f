/*
 * Builds the referrals module when the feature starts and brings it together with the save, which
 * may arrive before or after that. The start reads the parameters, picks the mock or the server
 * module, and then hands it the section kept so far. The analytics adapter follows when the game
 * connects to its core.
 */
#include "framework/backend/referrals/referrals_feature.h"

#include "engine/data/settings.h"
#include "framework/core/remote_files.h"
#include "framework/core/start_services.h"

namespace Tovaru::Referrals {

using GameCore::FeatureDependencyType;

ReferralsFeature::ReferralsFeature(ReferralsFeatureConfig config)
    : Feature(FeatureDependencyType::Referrals, "Referrals Feature"), config(std::move(config)) {}

std::vector<FeatureDependencyType> ReferralsFeature::DependencyMask() const {
  return {FeatureDependencyType::CoreDefaults, FeatureDependencyType::PELX, FeatureDependencyType::PELXFiles};
}

engine::Task<AsyncResult> ReferralsFeature::InitProcess(GameCore::FeaturesInitOptions,
                                                        GameCore::IFeatureStorage& storage) {
  const auto parameters = GameCore::ReadRemoteFile<ReferralsParameters>(storage, config.paramsFileName);
  const auto& settings = The<engine::Settings>();
  if (config.useMockModule) {
    referrals = std::make_unique<ReferralsModuleMock>(parameters);
  } else {
    referrals = std::make_unique<ReferralsModule>(parameters, settings.Text("referrals_secret"),
                                                  settings.Text("referrals_marker"));
  }
  referrals->FromJson(earlySection);
  // Without a game connection the module gets no adapter from here: it goes on counting
  // invitations but reports none.
  if (const auto* core = storage.GetFeature<GameCore::IGameConnection>()) {
    gameConnection = core->OnGameConnectedToCore().Subscribe(
        [this, core] { referrals->OnGameConnected(core->AnalyticsAdapter()); });
  }
  co_return {};
}

void ReferralsFeature::PrepareFromSave(const engine::Json& section) {
  // From here on the module holds the count, and earlySection is no longer read.
  if (referrals) return referrals->FromJson(section);
  earlySection = section;
}

}  // namespace Tovaru::Referrals
