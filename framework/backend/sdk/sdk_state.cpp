/*
 * Gathers what the modules need to know of the app, the device and earlier runs. The constructor
 * fills the constants; DecodeData then lays the saved record over the defaults, and EncodeData
 * makes the next record.
 */
#include "framework/backend/sdk/sdk_state.h"

#include "engine/data/files.h"
#include "engine/data/settings.h"
#include "engine/platform/device.h"
#include "foundation/base/callbacks.h"

using engine::Json;
using engine::The;

namespace Tovaru::PELX {

// Members are set in the order of their declaration: Config before the settings that it names, the
// adapter before what is asked of it. The adapter must not be null.
State::State(Configuration configuration, std::shared_ptr<const INativeAdapter> device)
    : Config(std::move(configuration)),
      ApiKey(The<engine::Settings>().Text(Config.apiKeySetting)),
      SecretKey(The<engine::Settings>().Text(Config.secretKeySetting)),
      FileSalt(The<engine::Settings>().Text(Config.fileSaltSetting)),
      NativeDataAdapter(std::move(device)),
      AppVersion(The<engine::Application>().version),
      AppId(The<engine::Application>().identifier),
      AppName(The<engine::Application>().name),
      DeviceModel(The<engine::Device>().model),
      DeviceId(NativeDataAdapter->DeviceId()),
      DeviceOSVersion(NativeDataAdapter->DeviceOSVersion()),
      CurrentLocale(NativeDataAdapter->CurrentLocale()) {}

Json State::EncodeData() const {
  // The version written is kSdkVersion, not the SDKVersion that was read, so a record takes on the
  // version of the code that saves it.
  return Json::Object({{"model", DeviceModel},
                       {"system", CommonKeys::osName},
                       {"version", kSdkVersion},
                       {"not_first_save", !FirstSave}});
}

void State::DecodeData(const Json& data) {
  // Without a record the defaults stay, and they mark a first launch.
  if (data.IsNothing()) return;
  SDKVersion = data["version"].AsInt();
  FirstSave = !data["not_first_save"].AsBool();
  FirstLaunch = false;
}

std::string StoragePath(std::string_view name) {
  return The<engine::DataFolder>().Path("pelx/" + std::string(name));
}

}  // namespace Tovaru::PELX
