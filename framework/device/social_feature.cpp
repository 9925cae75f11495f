/*
 * Signs the player in during feature start-up unless the config or an earlier refusal forbids it.
 * Authenticate stores the state of each answer in the preferences, and InitProcess reads it back
 * at the next start. A failed sign-in does not fail the start.
 */
#include "framework/device/social_feature.h"

#include "engine/data/preferences.h"
#include "engine/platform/games_service.h"

using engine::GamesService;
using engine::Preferences;
using engine::Task;
using engine::The;

namespace Tovaru::GameCore::Features::SocialFeature {

constexpr const char* kLastState = "last_state_authenticated_play_service";

Task<AsyncResult> SocialFeature::InitProcess(FeaturesInitOptions, IFeatureStorage&) {
  const bool saidNo = The<Preferences>().GetText(kLastState) == GamesService::kCancelled;
  // A refusal alone does not prevent another attempt; the config must also ask for it to be
  // respected.
  if (!config.androidEnabled || (saidNo && config.doNotReconnectToTheSaveCloud)) co_return {};
  co_await Authenticate();  // the game goes on without an account too
  co_return {};
}

Task<AsyncResult> SocialFeature::Authenticate() {
  GamesService& service = The<GamesService>();
  if (service.IsSignedIn()) co_return {};
  GamesService::SignInAnswer answer = co_await service.SignIn();
  The<Preferences>().SetText(kLastState, answer.state);
  The<Preferences>().Flush();
  if (answer.success) co_return {};
  co_return AsyncResult(kLocalFailure, "Authenticate Failed With Message: " + answer.state);
}

}  // namespace Tovaru::GameCore::Features::SocialFeature
