#pragma once
#include "framework/meta/daily_login/daily_login_config.h"
#include "framework/meta/passes/pass_config.h"
#include "game/meta/content_rules/meta_rules.h"

namespace Tovaru::Game {

// The files of the battle passes and of the daily login, beside what they speak of.
struct TrackContent : MetaContent {
  GameCore::Features::BattlePass::BattlePassConfig passes;
  GameCore::Features::DailyLogin::DailyLoginConfig logins;
  std::map<int32_t, RewardType> passViews, loginViews;  // the kind of reward that the view of each type shows
};

// What does not fit together, as sentences that name the thing.
std::vector<std::string> FindTrackFaults(const TrackContent& content);

}  // namespace Tovaru::Game
