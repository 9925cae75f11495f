#include "framework/backend/sdk/native_adapter.h"

#include "engine/core/text.h"
#include "engine/core/url.h"
#include "engine/platform/device.h"

namespace Tovaru::PELX {

std::string DeviceAdapter::DeviceId() const { return engine::The<engine::Device>().id; }

std::string DeviceAdapter::DeviceOSVersion() const { return engine::The<engine::Device>().systemVersion; }

std::string DeviceAdapter::CurrentLocale() const {
  const std::string country = engine::The<engine::Locale>().Country();
  return country.empty() ? "unk" : engine::ToLower(country);
}

std::optional<std::string> DeviceAdapter::PendingQuery() const {
  std::string_view link = engine::The<engine::Device>().launchLink;
  link = link.substr(0, link.find('#'));
  const size_t mark = link.find('?');
  if (mark == link.npos) return {};
  return engine::PercentDecode(link.substr(mark + 1));
}

}  // namespace Tovaru::PELX
