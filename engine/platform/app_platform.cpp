/*
 * Makes the installation's token from the stored device id, and the social library ready one frame
 * after Start.
 */
#include "engine/platform/app_platform.h"

#include "engine/core/wait.h"
#include "engine/platform/device.h"

namespace engine {

Task<std::string> AppPlatform::InstallationToken() {
  return Task<std::string>::Done("local-" + The<Device>().id);
}

Task<> SocialSdk::Start() {
  co_await NextFrame();
  ready = true;
}

}  // namespace engine
