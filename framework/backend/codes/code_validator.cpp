/*
 * Sorts a text into link, code or neither, and takes the code out of a link. The constructor
 * copies the lists and builds the patterns from the config, so the checks need nothing else
 * afterwards and change no state.
 */
#include "framework/backend/codes/code_validator.h"

#include "engine/core/text.h"

namespace Tovaru::PELX {

namespace {

bool MatchesAny(const std::vector<engine::Pattern>& patterns, const std::string& text) {
  return std::any_of(patterns.begin(), patterns.end(), [&](auto& pattern) { return pattern.IsIn(text); });
}

}  // namespace

BonusCodeValidator::BonusCodeValidator(const BonusCodePatternsConfig& config)
    : codeKey(config.codeKey),
      promoCodes(config.promoCodes),
      links(config.bonusLinkPatterns.begin(), config.bonusLinkPatterns.end()),
      codes(config.bonusCodePatterns.begin(), config.bonusCodePatterns.end()) {}

BonusCodeValidator::DataValidationType BonusCodeValidator::ValidateCodeOrLink(const std::string& text) const {
  if (CheckUrlValid(text)) return DataValidationType::Link;
  return CheckCodeValid(text) ? DataValidationType::Code : DataValidationType::None;
}

bool BonusCodeValidator::CheckUrlValid(const std::string& text) const {
  return !text.empty() && MatchesAny(links, text);
}

bool BonusCodeValidator::CheckCodeValid(const std::string& text) const {
  // A listed promo code has to equal the whole text, though in any case: with "Gift" listed,
  // "GIFT" passes and "GIFT1" needs a pattern to match it.
  auto isThis = [&](const std::string& code) { return engine::EqualsIgnoringCase(code, text); };
  return !text.empty() &&
         (std::any_of(promoCodes.begin(), promoCodes.end(), isThis) || MatchesAny(codes, text));
}

std::string BonusCodeValidator::ParseCodeFromLink(const std::string& link) const {
  if (codeKey.empty()) return {};
  for (const engine::Pattern& pattern : links) {
    // A pattern that does not match, or that finds an empty value for the key, passes the link on
    // to the next one.
    if (std::string code = pattern.Find(link, codeKey).value_or(""); !code.empty()) return code;
  }
  return {};
}

}  // namespace Tovaru::PELX
