/*
 * Passes the game's requests on to the engine's services for links, processes, device and locale.
 * Each call looks its service up through The, so nothing is kept here between calls and the
 * services must exist by then. Store pages, ratings and requests for another application all end
 * in OpenStorePage; support mail is composed in EmailUtils and leaves through SendEmail.
 */
#include "foundation/base/native_utils.h"

#include "engine/core/context.h"
#include "engine/core/text.h"
#include "engine/core/url.h"
#include "engine/data/settings.h"
#include "engine/platform/device.h"
#include "engine/platform/links.h"
#include "engine/platform/processes.h"

using engine::The;

namespace Tovaru {

namespace {

// The path begins with a slash, so the configured store address must not end with one. Only id is
// encoded, which keeps a character such as "&" from ending the parameter: "a&b" is sent as
// "a%26b". kind goes in as it is, so callers pass fixed words.
void OpenStorePage(std::string_view kind, std::string_view id) {
  const std::string& store = The<engine::Settings>().Text("store_address");
  The<engine::Links>().Open(store + "/store/apps/" + std::string(kind) + "?id=" + engine::PercentEncode(id));
}

bool CanBeOpened(std::string_view address) {
  return address.starts_with("https:") || address.starts_with("http:") || address.starts_with("mailto:");
}

}  // namespace

void NativeUtils::ShareUrl(std::string_view url, std::string_view text) {
  The<engine::Links>().Share(std::string(text) + " " + std::string(url));
}
void NativeUtils::OpenStore(std::string_view developerId) { OpenStorePage("dev", developerId); }
void NativeUtils::OpenApplicationStore(std::string_view applicationId) {
  OpenStorePage("details", applicationId);
}
void NativeUtils::OpenRate(const RateData& rate) { OpenApplicationStore(rate.appId); }
void NativeUtils::SendEmail(std::string_view address, std::string_view subject, std::string_view text) {
  The<engine::Links>().WriteMail(address, subject, text);
}
void NativeUtils::OpenApplication(std::string_view applicationId) { OpenApplicationStore(applicationId); }
void NativeUtils::OpenUrl(std::string_view schemeAddress, std::string_view link) {
  if (!schemeAddress.empty()) The<engine::Links>().Open(CanBeOpened(schemeAddress) ? schemeAddress : link);
}
void NativeUtils::OpenNotificationSettings() { The<engine::Links>().OpenNotificationSettings(); }
void NativeUtils::RestartApplication() { The<engine::Processes>().RestartGame(); }

std::string NativeUtils::GetOSVersion() { return The<engine::Device>().systemVersion; }
std::string NativeUtils::GetBundleVersion() { return std::to_string(The<engine::Application>().build); }

// A name of two letters is taken whole, so "de" gives "DE". Otherwise the second part counts, so
// "en_GB" gives "GB". A name without that part, even an empty one, falls back to "RU".
std::string NativeUtils::GetLocaleRegion() {
  const std::string& locale = The<engine::Locale>().name;
  if (locale.size() == 2) return engine::ToUpper(locale);
  const std::vector<std::string> parts = engine::Split(locale, "_");
  return parts.size() > 1 ? parts[1] : "RU";
}

// Version 1.4 with build 87 reads "GameVersion: 1.4(87)". The three line ends at the close leave
// two empty lines below the data.
std::string EmailUtils::GenerateSupportEmailMessage(std::string_view playerId,
                                                    std::string_view configVersion) {
  const engine::Device& device = The<engine::Device>();
  return "PlayerID: " + std::string(playerId) + "\n" +  //
         "GameVersion: " + The<engine::Application>().version + "(" + NativeUtils::GetBundleVersion() +
         ")\n" +                             //
         "OS: " + device.system + "\n" +     //
         "Device: " + device.model + "\n" +  //
         "Config version: " + std::string(configVersion) + "\n\n\n";
}

void EmailUtils::SendMailByUrl(std::string_view playerId, std::string_view configVersion,
                               std::string_view address, std::string_view subject) {
  NativeUtils::SendEmail(address, subject, GenerateSupportEmailMessage(playerId, configVersion));
}

}  // namespace Tovaru
