#pragma once
#include "framework/backend/sdk/configuration.h"
#include "framework/backend/sdk/native_adapter.h"

namespace Tovaru::PELX {

// What the last version check said under "q".
struct ServerFlags {
  bool NeedForceUpdate = false;
  bool RatingEnabled = false;
  bool IsProduction = false;
  bool UseLocalFiles = false;  // downloaded files are passed over
  int64_t DayXTimestamp = 0;

  static void Fields(auto& self, auto& field) {
    field("need_forced_update", self.NeedForceUpdate);
    field("show_rating", self.RatingEnabled);
    field("is_prod", self.IsProduction);
    field("use_local_files", self.UseLocalFiles);
    field("time_rating_reset", self.DayXTimestamp);
  }
};

// What all modules know of this installation.
struct State {
  static constexpr int32_t kSdkVersion = 1;

  State(Configuration configuration, std::shared_ptr<const INativeAdapter> device);

  engine::Json EncodeData() const;
  void DecodeData(const engine::Json& data);

  const Configuration Config;
  const std::string ApiKey, SecretKey, FileSalt;
  const std::shared_ptr<const INativeAdapter> NativeDataAdapter;
  const std::string AppVersion, AppId, AppName;
  const std::string DeviceModel, DeviceId, DeviceOSVersion, CurrentLocale;

  int32_t SDKVersion = 0;             // of the record that was read
  bool FirstLaunch = true;            // there was no record
  bool FirstSave = true;              // no version check has ever succeeded
  bool NoInternetConnection = false;  // a request of the start has failed; it stays for this run
  ServerFlags Flags;
};

std::string StoragePath(std::string_view name);  // in the folder that the client has for itself

}  // namespace Tovaru::PELX
