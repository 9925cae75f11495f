/*
 * Lists the factors that raise the gold, and their sum for the hub's location. UpdateInfo() redoes
 * the whole screen on opening and with each passing second, while UpdateTimers() rewrites just the
 * countdowns, using the pass that UpdateInfo() last found. Closing can lead on to that pass.
 */
#include "game/ui/hub/bonuses/gold_bonus_canvas.h"

#include "framework/ui/panels/battle_pass_options.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/time_manager.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/core/configs/locations_view_config.h"
#include "game/meta/gold_bonus/gold_bonus_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/basics/passes.h"

namespace Tovaru::Game {

void GoldBonusRow::Show(float factor) const {
  GetObject().SetActive(factor > 0);
  // At most two decimals are kept and trailing zeros dropped: with the default sign, 1.5 reads
  // "+1.5".
  value->SetText(sign + engine::Format("{0:0.##}", factor));
}

void GoldBonusRow::SetTime(double seconds) const {
  if (time) time->SetText(CountdownText(seconds));
}

void GoldBonusCanvas::OnOpen() {
  disp += The<ITimeManager>().OnSecondPassed().Subscribe([this] { UpdateInfo(); });  // they come and go
  UpdateInfo();
}

void GoldBonusCanvas::OnClose() {
  using namespace GameCore::Features::Screens;
  IBattlePassInstance* pass = goldMadnessInstance;  // going back may end this screen
  GoBack();
  // Without a pass the test ends before the exchange, so the flag stays set for a later close;
  // with one, it is cleared and the pass opens a single time.
  if (!pass || !std::exchange(The<GoldBonusState>().isNeedOpenInfo, false)) return;
  if (auto* screens = CoreScreens())
    screens->OpenFragment(CoreFragmentKind::BattlePass, BattlePassFragmentOptions(pass));
}

void GoldBonusCanvas::UpdateInfo() {
  const GBonusUpgradeManager& bonuses = The<GBonusUpgradeManager>();
  goldMadnessInstance = FindStartedPass(TypeOfBattlePass::GoldMadness);
  const float madnessFactor = bonuses.GetGoldMadnessPercentFactor();
  const bool isMadness = madnessFactor > 0;
  titleText->SetLocalizeKey(isMadness ? "GOLD_MADNESS_TITLE" : "GOLD_BONUS_TITLE");
  descMadnessText->SetActive(isMadness);
  goldBonusDescText->SetActive(!isMadness);
  madness->Show(madnessFactor);
  benefit->Show(bonuses.GetBenefitPercentFactor());
  goldBonus->Show(bonuses.GetGoldBonusPercentFactor());
  running->Show(bonuses.GetRunningPercentFactor());
  ShowLocation(bonuses);
  UpdateTimers();
}

void GoldBonusCanvas::ShowLocation(const GBonusUpgradeManager& bonuses) const {
  const StorylineState& story = The<ActivitiesState>().Storyline();
  const int32_t index = story.HubLocation();
  const LocationInfo& place = story.ChosenLocations()[size_t(index)];
  const auto* views = The<Providers::Configs::IConfigsProvider>().GetConfig<LocationsViewConfig>();
  // Where no view is configured, the label is left as it is.
  if (const LocationView* view = views ? views->GetView(place.Data().viewId) : nullptr)
    locationName->SetKey(view->nameKey.Text(), place.Data().id);
  location->Show(place.RewardFactor());
  help->Show(bonuses.GetLocationPercentFactor(index));
  // The sum is not added up from the rows: it is the location's own factor plus the battle factor
  // for the same index. With 1 and 0.5, the row shows 1.5.
  sum->Show(place.RewardFactor() + bonuses.GetBattleFactor(index));
}

void GoldBonusCanvas::UpdateTimers() const {
  goldBonus->SetTime(The<GoldBonusState>().time);
  if (goldMadnessInstance) madness->SetTime(double(goldMadnessInstance->GetSecondsToEnd()));
}

}  // namespace Tovaru::Game
