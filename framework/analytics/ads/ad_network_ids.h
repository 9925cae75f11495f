#pragma once

namespace Tovaru::Ads::Configuration {

// The ad networks that a store wants to have listed in a package of the game.
class IAdNetworkIdProvider {
 public:
  virtual ~IAdNetworkIdProvider() = default;
  virtual std::vector<std::string> Identifiers() const = 0;
};

struct AdNetworkIdConfiguration final : IAdNetworkIdProvider {
  std::vector<std::string> identifiers;
  std::vector<std::string> Identifiers() const override { return identifiers; }
};

// A property list as the networks hand them out: the first "string" of every "dict" counts.
struct AdNetworkIdXmlFile final : IAdNetworkIdProvider {
  std::string text;
  std::vector<std::string> Identifiers() const override;
};

}  // namespace Tovaru::Ads::Configuration
