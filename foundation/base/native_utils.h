#pragma once
#include "engine/platform/screen.h"

namespace Tovaru {

struct RateData {
  std::string appId;  // whose page in the store is opened for a rating
};

// What the game asks of the device outside itself. Identifiers and addresses also come from servers: whatever
// is no web page or mail is not opened; other applications are reached through their page in the store.
namespace NativeUtils {

void ShareUrl(std::string_view url, std::string_view text);
void OpenStore(std::string_view developerId);
void OpenApplicationStore(std::string_view applicationId);
void OpenRate(const RateData& rate);
void SendEmail(std::string_view address, std::string_view subject, std::string_view text = {});
void OpenApplication(std::string_view applicationId);
// The first of the two that can be opened.
void OpenUrl(std::string_view schemeAddress, std::string_view link);
void OpenNotificationSettings();
void RestartApplication();  // when the frame is over

std::string GetOSVersion();
std::string GetBundleVersion();  // a whole number that grows
std::string GetLocaleRegion();   // "GB"

}  // namespace NativeUtils

namespace EmailUtils {

std::string GenerateSupportEmailMessage(std::string_view playerId, std::string_view configVersion);
void SendMailByUrl(std::string_view playerId, std::string_view configVersion, std::string_view address,
                   std::string_view subject);

}  // namespace EmailUtils

constexpr bool IsPortrait(engine::Orientation orientation) {
  return orientation == engine::Orientation::Portrait ||
         orientation == engine::Orientation::PortraitUpsideDown;
}
constexpr bool IsLandscape(engine::Orientation orientation) {
  return orientation == engine::Orientation::LandscapeLeft ||
         orientation == engine::Orientation::LandscapeRight;
}

}  // namespace Tovaru
