/*
 * Makes the session identifier at the first start and keeps it if the start is repeated.
 */
#include "framework/device/sessions_feature.h"

#include "foundation/base/guid.h"

namespace Tovaru::GameCore::Features::Sessions {

engine::Task<AsyncResult> SessionsFeature::InitProcess(FeaturesInitOptions, IFeatureStorage&) {
  if (sessionId.empty()) sessionId = GuidUtils::Generate();
  co_return {};
}

}  // namespace Tovaru::GameCore::Features::Sessions
