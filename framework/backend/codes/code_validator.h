#pragma once
#include "engine/data/pattern.h"
#include "framework/backend/sdk/configuration.h"
#include "framework/ui/settings/settings_services.h"

namespace Tovaru::PELX {

// Says what a typed or pasted text is, before the server is asked.
class BonusCodeValidator {
 public:
  using DataValidationType = GameCore::Features::Settings::DataValidationType;

  explicit BonusCodeValidator(const BonusCodePatternsConfig& config);

  DataValidationType ValidateCodeOrLink(const std::string& text) const;  // what is both is a link
  bool CheckUrlValid(const std::string& text) const;
  bool CheckCodeValid(const std::string& text) const;
  std::string ParseCodeFromLink(const std::string& link) const;  // "" when it holds none

 private:
  std::string codeKey;
  std::vector<std::string> promoCodes;
  std::vector<engine::Pattern> links, codes;
};

}  // namespace Tovaru::PELX
