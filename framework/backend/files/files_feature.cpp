#include "framework/backend/files/files_feature.h"

#include "engine/core/text.h"
#include "engine/data/bundles.h"
#include "engine/data/content.h"
#include "engine/data/files.h"
#include "foundation/base/logger.h"
#include "framework/backend/files/files_module.h"
#include "framework/backend/sdk/pelx_feature.h"

namespace Tovaru::PELX {

PELXFilesFeature::PELXFilesFeature(PELXFilesFeatureConfig config)
    : Feature(GameCore::FeatureDependencyType::PELXFiles, "PELXFiles Feature"), config(std::move(config)) {}

engine::Task<AsyncResult> PELXFilesFeature::InitProcess(GameCore::FeaturesInitOptions,
                                                        GameCore::IFeatureStorage& storage) {
  backend = storage.GetFeature<PELXFeature>();
  co_return {};
}

const FilesModule* PELXFilesFeature::Downloads() const { return backend ? backend->Files() : nullptr; }

std::optional<std::string> PELXFilesFeature::GetFileFromPELX(const std::string& name) const {
  return Downloads() ? Downloads()->GetFile(name) : std::nullopt;
}

std::optional<std::string> PELXFilesFeature::RawByName(const std::string& name) const {
  const std::optional<std::string> text = GetFileFromPELX(name);
  if (!text) return {};
  std::string ascii;
  for (const auto& each : engine::Characters(*text))
    ascii += each.character < 0x80 ? char(each.character) : '?';
  return ascii;
}

std::string PELXFilesFeature::TextByName(const std::string& name) const {
  std::optional<std::string> downloaded = GetFileFromPELX(name);
  return downloaded ? std::move(*downloaded) : IncludedText(name);
}

std::string PELXFilesFeature::IncludedText(const std::string& name) const {
  if (!backend || !backend->EncryptFiles())
    return GameCore::IncludedFile(name, config.defaultAssetsFolderName);
  if (!Downloads()) return {};
  const std::string encoded = GameCore::IncludedFile(name, config.encryptedFilesFolderName, ".txt");
  return Downloads()->Codec().DecodeFile(encoded).value_or("");
}

engine::Task<> PELXFilesFeature::FetchNewest() const {
  if (backend && backend->IsInitialized()) co_await backend->CheckVersion();
}

std::optional<std::string> PELXFilesFeature::GetAssetFromBundleByName(const std::string& bundleName,
                                                                      const std::string& fileName) const {
  std::optional<std::string> path = Downloads() ? Downloads()->GetFilePath(bundleName) : std::nullopt;
  if (!path)
    path = engine::PathInside(The<engine::Content>().Root() + "/" + config.bundlesFolderName, bundleName);
  try {
    const std::string wanted = engine::ToLower(fileName);
    for (auto& [name, bytes] : engine::Bundle::Read(path.value())) {
      if (name.find(wanted) != name.npos) return std::move(bytes);
    }
  } catch (const std::exception&) {
    Logger::Log("PELXFilesFeature", "Failed to load AssetBundle!");
  }
  return {};
}

}  // namespace Tovaru::PELX
