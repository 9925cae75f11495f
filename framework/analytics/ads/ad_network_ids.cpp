/*
 * Scans XML text tag by tag and collects, for each dict, the first string that lies directly
 * inside it.
 */
#include "framework/analytics/ads/ad_network_ids.h"

namespace Tovaru::Ads::Configuration {

std::vector<std::string> AdNetworkIdXmlFile::Identifiers() const {
  constexpr size_t kNone = std::string::npos;
  std::vector<std::string> found;  // one for each dict
  std::vector<size_t> open;  // of each open element: its place in there, while that is still to be filled
  for (size_t at = text.find('<'); at != kNone; at = text.find('<', at)) {
    const size_t end = text.compare(at, 4, "<!--") == 0 ? text.find("-->", at) : text.find('>', at);
    if (end == kNone) break;
    const std::string tag = text.substr(at + 1, end - at - 1);
    at = end + 1;
    if (tag.starts_with('/') && !open.empty()) open.pop_back();
    if (tag.find_first_of("/!?") == 0) continue;

    const std::string name = tag.substr(0, tag.find_first_of(" \t\r\n/"));
    const bool isEmpty = tag.ends_with('/');
    if (name == "string" && !open.empty() && open.back() != kNone) {
      // The exchange closes the place: of two strings in one dict, only the first is kept.
      found[std::exchange(open.back(), kNone)] = isEmpty ? "" : text.substr(at, text.find('<', at) - at);
    }
    if (isEmpty) continue;
    open.push_back(name == "dict" ? found.size() : kNone);
    if (name == "dict") found.emplace_back();
  }
  // Drops dicts that gave no string. This has to wait until the scan is over, since open holds
  // indexes into found.
  std::erase(found, "");
  return found;
}

}  // namespace Tovaru::Ads::Configuration
