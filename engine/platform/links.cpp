/*
 * Leads out of the game by starting desktop programs, or by way of the clipboard. Open checks the
 * scheme, tidies the address and hands it to xdg-open as an argument of its own. WriteMail builds
 * a mailto link and goes through Open as well, so both obey the same check.
 */
#include "engine/platform/links.h"

#include "engine/core/context.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/core/url.h"
#include "engine/platform/clipboard.h"
#include "engine/platform/processes.h"

namespace engine {

namespace {

// What may stand in an address stays; quotes, blanks and the like are written as %XX.
std::string Tidy(std::string_view address) {
  // '%' is allowed so that an address already encoded is not encoded twice: "%20" stays and does
  // not become "%2520".
  static constexpr std::string_view kAllowed = "-_.~:/?#[]@!&()*+,;=%";
  std::string result;
  for (const char c : address) {
    result += kAllowed.find(c) != kAllowed.npos ? std::string(1, c) : PercentEncode({&c, 1});
  }
  return result;
}

}  // namespace

bool Links::Open(std::string_view address) {
  const std::string_view scheme = address.substr(0, address.find(':'));
  static constexpr std::string_view kSafe[] = {"http", "https", "mailto"};
  // Without a colon the scheme is as long as the whole address, so "http" alone and "--help" are
  // refused.
  const bool safe = scheme.size() < address.size() &&
                    std::any_of(std::begin(kSafe), std::end(kSafe),
                                [&](auto each) { return EqualsIgnoringCase(each, scheme); });
  if (!safe) {
    LogWarning("Only web pages and mails are opened, not " + std::string(address));
    return false;
  }
  const bool isOpened = The<Processes>().Start({"xdg-open", Tidy(address)});
  if (!isOpened) LogWarning("Web pages and mails need xdg-open, which is not installed");
  return isOpened;
}

bool Links::WriteMail(std::string_view to, std::string_view subject, std::string_view text) {
  std::string link = "mailto:";
  for (const char c : to) {  // nothing in an address may begin a header, such as an attachment
    // "a@b?attach=/x" becomes "a@b%3Fattach=/x", which is still part of the recipient.
    link += c == '?' || c == '&' || c == '#' ? PercentEncode({&c, 1}) : std::string(1, c);
  }
  link += "?subject=" + PercentEncode(subject);
  // Without a text the link has no body field at all.
  if (!text.empty()) link += "&body=" + PercentEncode(text);
  return Open(link);
}

void Links::Share(std::string_view text) { The<Clipboard>().SetText(std::string(text)); }

bool Links::OpenNotificationSettings() {
  return The<Processes>().Start({"gnome-control-center", "notifications"});
}

}  // namespace engine
