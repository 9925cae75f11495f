#pragma once
#include "engine/data/fields.h"

namespace Tovaru::PELX {

// What tells a promo code and a bonus link from any other text.
struct BonusCodePatternsConfig {
  std::string codeKey;  // the group that takes the code out of a link
  std::vector<std::string> bonusLinkPatterns, bonusCodePatterns;
  std::vector<std::string> promoCodes;  // these count whatever the patterns say, in any letter case

  static void Fields(auto& self, auto& field) {
    field("codeKey", self.codeKey);
    field("bonusLinkPatterns", self.bonusLinkPatterns, {.required = true});
    field("bonusCodePatterns", self.bonusCodePatterns, {.required = true});
    field("promoCodes", self.promoCodes);
  }
};

struct Configuration {
  std::string version;  // of the protocol
  std::string apiUrl;
  std::string apiKeySetting;  // keys and secrets stand in the settings, under these names
  std::string secretKeySetting = "backend_secret";
  std::string fileSaltSetting = "backend_file_salt";
  bool verboseLogging = false;
  std::string urlScheme;
  bool versionCheckOnResume = false;
  bool forceFilesCheck = true;
  bool workWithoutInternet = true;
  bool encryptionFiles = true;
  std::string configName = "pelx_defaults.json";
  std::vector<std::string> encryptionFilesExtensions{".json"};
  BonusCodePatternsConfig patternsConfig;
  std::string getCountryUrl = "/country";

  static void Fields(auto& self, auto& field) {
    field("version", self.version);
    field("apiUrl", self.apiUrl);
    field("apiKeySetting", self.apiKeySetting);
    field("secretKeySetting", self.secretKeySetting);
    field("fileSaltSetting", self.fileSaltSetting);
    field("verboseLogging", self.verboseLogging);
    field("urlScheme", self.urlScheme);
    field("versionCheckOnResume", self.versionCheckOnResume);
    field("forceFilesCheck", self.forceFilesCheck);
    field("workWithoutInternet", self.workWithoutInternet);
    field("encryptionFiles", self.encryptionFiles);
    field("configName", self.configName);
    field("encryptionFilesExtensions", self.encryptionFilesExtensions);
    field("patternsConfig", self.patternsConfig);
    field("getCountryUrl", self.getCountryUrl);
  }
};

}  // namespace Tovaru::PELX
