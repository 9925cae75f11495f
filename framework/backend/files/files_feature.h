#pragma once
#include "framework/core/remote_files.h"

namespace Tovaru::PELX {

class FilesModule;
class PELXFeature;

// Where the copies that come with the game lie, below the content folder.
struct PELXFilesFeatureConfig {
  std::string defaultAssetsFolderName = "config/remote";       // plain, as NAME.json
  std::string encryptedFilesFolderName = "_PELXEncryptFiles";  // encoded, as NAME.txt
  std::string bundlesFolderName = "bundles";

  static void Fields(auto& self, auto& field) {
    field("defaultAssetsFolderName", self.defaultAssetsFolderName);
    field("encryptedFilesFolderName", self.encryptedFilesFolderName);
    field("bundlesFolderName", self.bundlesFolderName);
  }
};

// Reads remote files by name. It keeps nothing, so a version that arrives later is seen from then on.
class PELXFilesFeature final : public GameCore::Feature, public GameCore::IRemoteFiles {
 public:
  explicit PELXFilesFeature(PELXFilesFeatureConfig config = {});

  std::string TextByName(const std::string& name) const override;
  std::string IncludedText(const std::string& name) const override;
  engine::Task<> FetchNewest() const override;
  std::optional<std::string> GetFileFromPELX(const std::string& name) const;  // only a downloaded copy
  // The same in ASCII, with ? for the rest.
  std::optional<std::string> RawByName(const std::string& name) const;

  // The first file of a bundle, downloaded or included, that has this in its path.
  std::optional<std::string> GetAssetFromBundleByName(const std::string& bundleName,
                                                      const std::string& fileName) const;

 protected:
  engine::Task<AsyncResult> InitProcess(GameCore::FeaturesInitOptions options,
                                        GameCore::IFeatureStorage& storage) override;

 private:
  const FilesModule* Downloads() const;

  PELXFilesFeatureConfig config;
  const PELXFeature* backend = nullptr;
};

}  // namespace Tovaru::PELX
