#pragma once
#include "clans/core/model/clan.h"
#include "clans/core/results.h"

namespace Tovaru::Clans {

class ClanCore;

// One object for each clan that screens show by its id, so that its OnUpdated reaches them all.
class ClanCache {
 public:
  explicit ClanCache(ClanCore& core) : core(core) {}

  Reply<ClanPtr> LoadClanAsync(std::string clanId, bool force = false);  // a fresh one is there at once
  ClanPtr GetClan(const std::string& clanId);                            // empty until it has been loaded
  void ValidateClan(const ClanPtr& clan);                                // it counts as fresh from now

 private:
  ClanCore& core;
  std::map<std::string, ClanPtr> clans;
};

}  // namespace Tovaru::Clans
