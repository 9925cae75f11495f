/*
 * Raises the alerts of the framework and the game one by one, with made-up contents. Nearly all go
 * through Raise, which hands them to the alerts feature, so no sample has to earn the alert by
 * play. Callbacks that an alert asks for are filled with Unheard or null, as nothing is pressed. A
 * few samples wait for a text or a time, where the picture would otherwise be taken before the
 * contents have finished appearing.
 */
#include "framework/alerts/notices.h"
#include "framework/alerts/alerts_feature.h"
#include "framework/alerts/clan_alerts.h"
#include "framework/meta_ui/updates/app_update_feature.h"
#include "framework/meta_ui/updates/app_update_news.h"
#include "framework/ui/arena/arena_alerts.h"
#include "framework/ui/rate/rate_alerts.h"
#include "game/meta/rewards/late_rewards.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/ui/kit/rewards/late_rewards_alert.h"
#include "tests/screens/sample.h"

using namespace Tovaru::GameCore;
using namespace Features::Alerts;
using app::TestPlayer;
using engine::The;
using Tovaru::AddressableSprites::AddressableSprite;

namespace {

// The kind of alert is named by T, and the arguments are passed on as they come, so they have to
// fit what that alert takes.
template <class T, class... Args>
void Raise(Args&&... args) {
  The<AlertsFeature>().AddAlert<T>(std::forward<Args>(args)...);
}
// Stands in for the callbacks, so that buttons have something to call.
void Unheard() {}

void RaiseNews(bool withGift) {
  const auto& news = The<Features::AppUpdate::AppUpdateFeature>().ParamsConfig();
  // Stays empty without a gift, and the alert is given the empty set.
  Features::Rewards::RewardSet gift;
  if (withGift)
    gift = The<Features::Rewards::RewardsFeature>().GenerateRewardsFromJson(news.Rewards.json, {});
  // The texts come from the game's own configuration, so the picture follows changes to it.
  Raise<AppUpdateNewsAlert>(news.HeaderKey, news.DescriptionKey, news.ChangeKeysList, gift);
}

// One kind of alert serves both directions: 1 to 2 gives the risen league, 2 to 1 the dropped one.
void RaiseLeagueChange(int32_t from, int32_t to) {
  Features::PVPArena::PVPArenaLeagueChange change;
  change.PreviousLeague = from;
  change.CurrentLeague = to;
  Raise<PVPArenaLeagueChangedAlert>(change, false);
}

}  // namespace

// None of them shows anything of the player.
#define NOTICE(Name, screen) SCREEN(Name, screen, .players = {TestPlayer::PastTutorial})

NOTICE(NewsWithGift, "alerts/update_news") { RaiseNews(true); }
NOTICE(News, "alerts/update_news") { RaiseNews(false); }
NOTICE(RateQuestion, "alerts/rate/question") { Raise<RateAlert>(Unheard, Unheard, Unheard); }
NOTICE(RateBad, "alerts/rate/bad") { Raise<BadRateAlert>(); }
NOTICE(RateReview, "alerts/rate/review") { Raise<ReviewRateAlert>(Unheard, Unheard); }
NOTICE(RateReward, "alerts/rate/reward") { Raise<RewardRateAlert>(Unheard, 25); }
NOTICE(Consent, "alerts/consent") { Raise<GDPRAlert>(nullptr); }
NOTICE(PurchaseConfirmation, "alerts/purchase_confirmation") {
  Raise<PurchaseConfirmationAlert>(1500, Unheard, nullptr);
}
NOTICE(Awards, "alerts/awards") {
  BonusAlertContent content;
  // Amounts under the same key add up, whether given as text or as a number: "100" and 250 make
  // 350. The wait below is for that sum, and "1" is a separate entry.
  content.DataContainer.AddData("0", "100");
  content.DataContainer.AddData("0", 250);
  content.DataContainer.AddData("1", "40");
  Raise<BonusAlert>(content);
  game.driver->WaitForText("350");
}
NOTICE(LateRewards, "alerts/awards") {
  // Covers five forms of reward. The first names no type and has just an amount.
  for (const char* reward : {R"({"amount": 1500})", R"({"reward_type": 1, "chest_tire": 3})",
                             R"({"reward_type": 10, "skin_id": "marble"})",
                             R"({"reward_type": 2, "hero_key": "knight", "cards_amount": 12})",
                             R"({"reward_type": 11, "time": 3600})"})
    The<Tovaru::Game::LateRewards>().Add(Tovaru::Game::ParseReward(reward));
  // Called once, after all the rewards are added, so that they are told of together.
  Tovaru::Game::TellOfLateRewards();
  // This is the number of the knight's cards, from the fourth reward.
  game.driver->WaitForText("12");
}
NOTICE(BonusRestart, "alerts/bonus_restart") { Raise<BonusRestartAlert>(); }

NOTICE(Badge, "alerts/clans/badge") {
  Raise<ClanBadgeAlert>(AddressableSprite("crests/crown"), engine::Translate("TQGC_ARENA_BADGE_DESC"), true);
  // Two seconds let the badge's entrance play out before the picture.
  game.driver->Wait(2);
}
NOTICE(NewPlayerBadge, "alerts/clans/new_player_badge") {
  Raise<NewPlayerBadgeAlert>("player_life_time", 1, 0, true);
  game.driver->Wait(2);
}
NOTICE(NewSticker, "alerts/clans/new_sticker") {
  Raise<NewStickerAlert>("king", engine::Translate("CHAT_STICKERS_NEW_STICKER"));
}
NOTICE(PerksReset, "alerts/clans/perks_reset") {
  Raise<PerksResetAlert>(12, engine::Translate("TQGC_PURCHASE_CONFIRMATION_DESC"), "250", Unheard);
}
NOTICE(ChatMention, "alerts/clans/chat_mention") { Raise<ChatMentionAlert>(); }
NOTICE(ClanPush, "alerts/clans/push") { Raise<ClanPushAlert>(); }
NOTICE(ClanPushDescription, "alerts/clans/push_description") { Raise<ClanPushDescriptionAlert>(); }

// An empty sprite is enough here, as the alert is pictured for its layout.
NOTICE(ArenaBadge, "alerts/arena/badge") { Raise<PVPArenaBadgeAlert>(2, AddressableSprite()); }
NOTICE(ArenaTopBadge, "alerts/arena/top_league_badge") {
  Raise<PVPArenaTopLeagueBadgeAlert>(9, AddressableSprite());
}
// The second number is the badge, which the sample without one gives as 0.
NOTICE(SeasonWithBadge, "alerts/arena/season_with_badge") { Raise<PVPArenaSeasonEndedWithBadgeAlert>(3, 2); }
NOTICE(SeasonWithoutBadge, "alerts/arena/season_without_badge") {
  Raise<PVPArenaSeasonEndedWithoutBadgeAlert>(3, 0);
}
// Takes null for two of its arguments and a callback for the one between them, so their order
// matters.
NOTICE(ArenaEnergy, "alerts/arena/energy") { Raise<PVPArenaEnergyPurchaseAlert>(nullptr, Unheard, nullptr); }
NOTICE(LeagueRisen, "alerts/arena/league_risen") { RaiseLeagueChange(1, 2); }
NOTICE(LeagueDropped, "alerts/arena/league_dropped") { RaiseLeagueChange(2, 1); }
