#pragma once
#include "engine/data/fields.h"

namespace Tovaru::Providers::Configs {

// A configuration that designers make: a file of the content that says its type, {"type": "UiConfig", ...}.
// Its module declares it when the program starts:
//
//   The<TypeTable<BaseConfig>>().Add<UiConfig>("UiConfig");
class BaseConfig {
 public:
  virtual ~BaseConfig() = default;
};

// The configurations of the game, by their type. Whoever needs one asks the service locator for the provider:
//
//   LazyInject<IConfigsProvider> configs;
//   const UiConfig* ui = configs->GetConfig<UiConfig>();
//
// They live as long as the provider. What is missing is none, and a line in the log.
class IConfigsProvider {
 public:
  virtual ~IConfigsProvider() = default;

  template <class T>
  const T* GetConfig() const {
    return static_cast<const T*>(Find(typeid(T)));
  }

  // Out of a file that the makers can change from afar. It is read once, as the type that is asked for first.
  template <class T>
  const T* GetConfig(const std::string& fileName) {
    auto read = [](const engine::Json& json) -> std::shared_ptr<const void> {
      return std::make_shared<const T>(engine::Read<T>(json));
    };
    return static_cast<const T*>(FindFile(fileName, typeid(T), read));
  }

 protected:
  using Reader = std::shared_ptr<const void> (*)(const engine::Json& json);
  virtual const BaseConfig* Find(std::type_index type) const = 0;
  virtual const void* FindFile(const std::string& fileName, std::type_index type, Reader read) = 0;
};

//   ConfigsProvider provider([files](const std::string& name) { return files->TextByName(name); });
//   provider.Load({"config/ui.json", "config/battle.json"});
//   DI::Add<IConfigsProvider>(&provider);
class ConfigsProvider final : public IConfigsProvider {
 public:
  // The text of a remote file; "" when there is none.
  using TextByName = std::function<std::string(const std::string& fileName)>;
  explicit ConfigsProvider(TextByName remoteFiles) : remoteFiles(std::move(remoteFiles)) {}

  // Reads files of the content, one of a type. Throws when one of them is missing, or no configuration.
  void Load(const std::vector<std::string>& paths);
  void Add(std::shared_ptr<const BaseConfig> config);

 private:
  struct RemoteConfig {
    std::type_index type;
    std::shared_ptr<const void> record;  // none when there was no such file
  };
  const BaseConfig* Find(std::type_index type) const override;
  const void* FindFile(const std::string& fileName, std::type_index type, Reader read) override;

  TextByName remoteFiles;
  std::unordered_map<std::type_index, std::shared_ptr<const BaseConfig>> configs;
  std::map<std::string, RemoteConfig> remoteConfigs;
};

}  // namespace Tovaru::Providers::Configs
