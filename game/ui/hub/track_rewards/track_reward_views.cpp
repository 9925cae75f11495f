/*
 * Fills reward cards for two places, the stages of a pass and the days of the daily login. Both
 * Inject overloads hand the reward's JSON to Show, which parses it, drops a reward of another
 * kind, and otherwise sets colour and picture and calls the Fill of the concrete view. Fill
 * therefore runs only with a reward of the view's own kind, and this is what makes the static_cast
 * in Reward() valid. Changes of text style come after Show, as they build on the colour it sets.
 */
#include "game/ui/hub/track_rewards/track_reward_views.h"

#include "foundation/base/amounts.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/view_config/reward_display.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/drops/flying_icons.h"

namespace Tovaru::Game {

using GameCore::Features::Alerts::UpperText;

void TrackRewardView::Inject(int32_t, const GameCore::BattlePassRewardInfo& given,
                             const GameCore::Features::BattlePass::RewardItemView& look) {
  // UpdateView reads this to place the text. The overload for the daily login leaves it false.
  isOnPass = true;
  Show(given.AdditionalInfo, look.rewardCountTextColor);
  // Paid stages keep the colour from the look; only free ones are rewritten in dark letters.
  if (!given.IsPaid) WriteOnPaper();
}

void TrackRewardView::Inject(const GameCore::TrackReward& given,
                             const GameCore::Features::DailyLogin::RewardItemView& look) {
  Show(given.additionalInfo, look.rewardCountTextColor);
  WriteOnPaper();
}

// A light card has dark letters without an outline.
void TrackRewardView::WriteOnPaper() {
  engine::TextStyle style = text->Style();
  // White letters thus take the colour their outline had. The product starts from the current
  // colour, so Show has to set that anew before each call, or the letters would be multiplied
  // twice.
  style.color = style.color * style.outlineColor;
  style.outline = style.outlineBelow = 0;
  text->SetStyle(style);
}

void TrackRewardView::Show(const std::string& json, engine::Color textColor) {
  reward = ParseReward(json);
  // A chest given to a currency view becomes null here and the object is hidden. A later Inject
  // with the right kind shows it again.
  if (reward && reward->Type() != Kind()) reward = nullptr;
  GetObject().SetActive(reward != nullptr);
  if (!reward) return;
  text->SetColor(textColor);
  // Nobody waits for the picture, so the texts below are filled at once.
  ShowPicture(*image, BaseRewardExtension::GetSpriteRewardIcon(reward.get())).Forget();
  Fill();
  if (swaying) GameCore::Features::Tracks::RunIconAnimation(*swaying);
}

// The narrow card of a pass has its button below the text.
void TrackRewardView::UpdateView(bool isShadowActive) {
  constexpr float kHalfLift = 12;
  engine::RectTransform& rect = text->Rect();
  // Only y changes: 12 on a pass without the shadow, -12 on a pass with it and on a login day.
  rect.SetAnchoredPosition({rect.AnchoredPosition().x, isOnPass && !isShadowActive ? kHalfLift : -kHalfLift});
}

// ---- Things ----

void BattleSpeedRewardViewController::Fill() {
  text->SetText(BaseRewardExtension::GetAmountFormat(&Reward()));
}

void CastleRewardViewController::Fill() {
  text->SetText(UpperText(BaseRewardExtension::GetSkinLocalizeKeyName(Reward())));
}

void ChestRewardViewController::Fill() {
  // With the default prefix, a chest of tier 2 asks for TRACK_CHEST_2.
  text->SetText(UpperText(engine::Format("{0}_{1}", chestTierKey, int32_t(Reward().chestTier))));
}

void CurrencyRewardViewController::Fill() { text->SetText(BaseRewardExtension::GetAmountFormat(&Reward())); }

// Gives null when there is no picture of a single piece or no drop could be created. The drop
// starts where the card's image stands.
std::unique_ptr<Drops::DropItemData> CurrencyRewardViewController::GetDropItemData() const {
  const Picture piece = BaseRewardExtension::GetSpriteRewardIconOne(reward.get());
  if (!piece.Exists()) return nullptr;
  const auto icon = The<engine::Assets<engine::Sprite>>().LoadNow(piece.Address());
  const auto request = CreateDropItem(Reward().currency, icon, image->GetObject().Position().Flat(), {3, 5});
  return request ? std::make_unique<IconDropItem>(*request) : nullptr;
}

void GoldBonusRewardViewController::Fill() {
  timeText->SetText(BaseRewardExtension::GetAmountFormat(&Reward()));
  // The factor comes from the manager, not from the reward, and is read once per Fill; the reward
  // itself supplies the time. At most two decimals are written, so 1.5 becomes +1.5.
  text->SetText(engine::Format("+{0:0.##}", The<GBonusUpgradeManager>().GetTotalGoldBonusPercentFactor()));
}

// ---- Heroes ----

void HeroRewardViewController::Fill() {
  text->SetText(UpperText(BaseRewardExtension::GetLocalizeKeyName(&Reward())));
  if (cardsText) cardsText->SetText(engine::Format("×{0}", Reward().cardsAmount));
  frame.Show(Reward().heroKey);
}

// Split from Fill and virtual, so that a subclass can write the time in another way and keep the
// rest.
void TemporaryHeroViewController::UpdateDuration() { timeText->SetText(DurationText(Reward().time)); }

void TemporaryHeroViewController::Fill() {
  text->SetText(UpperText(BaseRewardExtension::GetLocalizeKeyName(&Reward())));
  lvlText->SetText(Utils::AmountUtils::ToPrettyString(Reward().level));
  frame.Show(Reward().heroKey);
  UpdateDuration();
}

// Only the concrete views are listed, since their bases are abstract. A new kind needs its own
// entry here.
void DeclareTrackRewardViews() {
  auto& types = The<engine::ComponentTypes>();
  types.Add<BattleSpeedRewardViewController>("BattleSpeedRewardViewController");
  types.Add<CastleRewardViewController>("CastleRewardViewController");
  types.Add<ChestRewardViewController>("ChestRewardViewController");
  types.Add<CurrencyRewardViewController>("CurrencyRewardViewController");
  types.Add<GoldBonusRewardViewController>("GoldBonusRewardViewController");
  types.Add<HeroRewardViewController>("HeroRewardViewController");
  types.Add<TemporaryHeroViewController>("TemporaryHeroViewController");
}

}  // namespace Tovaru::Game
