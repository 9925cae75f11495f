/*
 * Checks battle passes and daily login calendars against the store, the main and hub configs, the
 * reward views and the skins. FindTrackFaults runs a TrackCheck once, and Run takes the passes
 * first, then the calendars. Both paths end in CheckTrackReward, which parses a reward and
 * compares its kind with the view that its type number selects. Passes and calendars use different
 * view maps, so the same number may stand for different kinds.
 */
#include "game/meta/content_rules/track_rules.h"

#include "game/core/configs/content_check.h"
#include "game/meta/rewards/rewards_manager.h"

namespace Tovaru::Game {

namespace {

class TrackCheck : ContentCheck {
  using Pass = GameCore::Features::BattlePass::BattlePassDataConfig;
  using Calendar = GameCore::Features::DailyLogin::DailyLoginElementConfig;

 public:
  explicit TrackCheck(const TrackContent& tracks) : ContentCheck(tracks), tracks(tracks) {}

  std::vector<std::string> Run() {
    ExpectUnique(tracks.passes.passes, &Pass::id, "battle_pass_list");
    for (const Pass& pass : tracks.passes.passes) CheckPass(pass);
    // The other direction of the link: CheckPass asks that a pass is named in the main config, and
    // this loop asks that a pass named there exists.
    for (const BattlePassTypes& each : content.main.battlePassTypes) {
      Expect(FindBy(tracks.passes.passes, &Pass::id, each.battlePassId), "main_config: there is no pass {0}",
             each.battlePassId);
    }

    ExpectUnique(tracks.logins.calendars, &Calendar::id, "dl_list");
    for (const Calendar& calendar : tracks.logins.calendars) CheckCalendar(calendar);
    const int32_t started = content.hub.daily.seasonRepeatId;
    Expect(FindBy(tracks.logins.calendars, &Calendar::id, started), "hub_config: there is no calendar {0}",
           started);
    return std::move(faults);
  }

 private:
  void CheckPass(const Pass& pass) {
    const std::string where = engine::Format("pass {0}", pass.id);
    Expect(pass.Fault().empty(), "{0}: {1}", where, pass.Fault());
    Expect(FindBy(tracks.passes.shopItems, &PELX::ProductRecord::id, pass.id),
           "{0}: no item of the store sells it", where);
    Expect(FindBy(content.main.battlePassTypes, &BattlePassTypes::battlePassId, pass.id),
           "{0}: \"battle_pass_types\" lacks it", where);
    for (const auto& stage : pass.stages) {
      for (const auto& rewards : {stage.free, stage.paid}) {
        // A stage may lack its free or its paid side, and that is no fault.
        if (!rewards) continue;
        for (const auto& reward : {rewards->baseReward, rewards->alternateReward})
          CheckTrackReward(reward, tracks.passViews, engine::Format("{0}, stage {1}", where, stage.id));
      }
    }
  }

  void CheckCalendar(const Calendar& calendar) {
    for (const auto& day : calendar.rewards) {
      const std::string where = engine::Format("calendar {0}, day {1}", calendar.id, day.day);
      // The main reward is required in a calendar. CheckTrackReward passes over an absent one in
      // silence, so its absence has to be reported here.
      Expect(day.mainReward.has_value(), "{0}: this game takes the main reward, and there is none", where);
      CheckTrackReward(day.mainReward, tracks.loginViews, where);
      CheckTrackReward(day.alternativeReward, tracks.loginViews, where);
      // Null when there is no main reward or it does not parse. The skin rule is then skipped, and
      // the checks above have covered both cases.
      const RewardPtr main = day.mainReward ? ParseReward(day.mainReward->additionalInfo) : nullptr;
      Expect(!main || main->Type() != RewardType::CastleSkin || day.alternativeReward,
             "{0}: a skin needs an alternative for those who own it", where);
    }
  }

  void CheckTrackReward(const std::optional<GameCore::TrackReward>& given,
                        const std::map<int32_t, RewardType>& views, const std::string& where) {
    if (!given) return;
    const RewardPtr reward = ParseReward(given->additionalInfo);
    CheckReward(reward, where);
    const auto view = views.find(given->type);
    // If the map says that type 2 shows Currency, a reward of type 2 that parses as CastleSkin is
    // a fault. So is a type without an entry, or a reward that cannot be parsed.
    Expect(reward && view != views.end() && view->second == reward->Type(),
           "{0}: the type {1} has no view for this kind of reward", where, given->type);
    // The cast gives null for other kinds and for a null reward, so only skins are looked up.
    if (const auto* skin = dynamic_cast<const CastleSkinReward*>(reward.get()))
      Expect(tracks.skins.FindView(skin->skinId), "{0}: there is no skin \"{1}\"", where, skin->skinId);
  }

  const TrackContent& tracks;
};

}  // namespace

std::vector<std::string> FindTrackFaults(const TrackContent& content) { return TrackCheck(content).Run(); }

}  // namespace Tovaru::Game
