/*
 * Presents a won reward, either as a plain icon with an amount or as a hero's cell made from a
 * template. ShowAsync clears the panel, loads the template if the reward's type has one, and lets
 * ShowHero decide between the two looks. A hero's container can then swap its content in a timed
 * sequence, to show the gold that came of surplus cards. Init, ShowAsync, Hide and Disable all
 * start with ClearRewards, which also cancels a load still under way.
 */
#include "game/ui/shop/roulette/reward_panel.h"

#include "engine/core/wait.h"
#include "engine/ui/ui_tweens.h"
#include "game/meta/heroes/new_board_manager.h"
#include "game/meta/view_config/reward_display.h"

namespace Tovaru::Game {

namespace {

std::string HeroKeyOf(const BaseReward& reward) {  // empty for other rewards
  if (const auto* hero = dynamic_cast<const HeroReward*>(&reward)) return hero->heroKey;
  const auto* lent = dynamic_cast<const TemporaryHeroReward*>(&reward);
  return lent ? lent->heroKey : "";
}

std::string RouletteViewOf(RewardType type) {  // a template; empty where the icon will do
  const auto* view =
      FindBy(GetShopViews().rouletteItemConfigs, &Shop::UI::RouletteItemConfig::rewardType, type);
  return view ? view->go : "";
}

engine::Tween ScaleRewardCell(const engine::Component& cell, float to) {
  return engine::Tween::Scale(cell.GetObject(), to, 0.2f).SetEase(engine::Ease::Linear);
}

}  // namespace

void HeroRouletteReward::Init(const Picture& picture, const std::string& value) {
  ShowPicture(*icon, picture).Forget();
  // An empty value leaves the label's earlier text as it is.
  if (!value.empty()) countText->SetText(value);
}

void HeroRouletteReward::Init(const Picture& picture, const std::string& value, const TakeResult&,
                              const std::string& heroKey) {
  Init(picture, value);
  if (heroKey.empty()) return;
  // Read before the mark is deleted on the next line; the other way round the plate would not show
  // for a new hero.
  isNewPlate->SetActive(The<NewBoardManager>().IsNew(RewardType::Hero, heroKey));
  The<NewBoardManager>().Delete(RewardType::Hero, heroKey);  // he sees him now
  frame.Show(heroKey);
}

void HeroRouletteRewardContainer::Init(const Picture& picture, const std::string& value) {
  ShowHeroAlone();
  heroReward->Init(picture, value);
}

void HeroRouletteRewardContainer::Init(const Picture& picture, const std::string& value,
                                       const TakeResult& result, const std::string&) {
  ShowHeroAlone();
  // Only a hero's result fills the cell, and the key is taken from that result, which is why the
  // last parameter has no name.
  const auto* hero = std::get_if<HeroTakeResult>(&result);
  if (!hero) return;
  heroReward->Init(picture, value, result, hero->heroKey);
  if (hero->softCurrency <= 0) return;
  // After 0.5 s both cells shrink within 0.2 s, ShowGold changes them while their scale is 0, and
  // they grow back in another 0.2 s, so the swap itself is not seen. The callback holds its own
  // copy of the result, since the referenced one may be gone by then.
  sequence = engine::Sequence()
                 .Wait(0.5f)
                 .Append(ScaleRewardCell(*heroReward, 0))
                 .Join(ScaleRewardCell(*currencyItem, 0))
                 .Call([this, taken = *hero] { ShowGold(taken); })
                 .Append(ScaleRewardCell(*heroReward, 1))
                 .Join(ScaleRewardCell(*currencyItem, 1))
                 .SetTarget(*this);
}

void HeroRouletteRewardContainer::ShowHeroAlone() {
  // Comes first, so that whatever a sequence still running sets on its completion is overwritten
  // by the lines below.
  sequence.Complete();
  SetShown(heroReward, true);
  SetShown(currencyItem, false);
  heroReward->GetObject().SetScale(1);
  currencyItem->GetObject().SetScale(1);
}

void HeroRouletteRewardContainer::ShowGold(const HeroTakeResult& result) {
  const CurrencyReward gold(CurrencyType::Soft, result.softCurrency);
  const HeroReward cards(result.heroKey, int32_t(result.addCards));
  heroReward->Init(BaseRewardExtension::GetSpriteRewardIcon(&cards),
                   BaseRewardExtension::GetAmountFormat(&cards));
  SetShown(heroReward, result.addCards > 0);
  SetShown(currencyItem, true);
  currencyItem->Init(BaseRewardExtension::GetSpriteRewardIcon(&gold),
                     BaseRewardExtension::GetAmountFormat(&gold));
}

void RouletteRewardPanel::Init() {
  ClearRewards();
  dropContainer->Init();
  clicks = button->OnClick().Subscribe([this] { Hide(); });
}

engine::Task<> RouletteRewardPanel::ShowAsync(TakeResult result, RewardPtr reward) {
  ClearRewards();
  // ClearRewards has just cancelled any earlier show, so the token is taken after it and belongs
  // to this one alone.
  const engine::CancelToken token = showing.Token();
  GetObject().SetActive(true);
  The<engine::ui::Pointers>().Startle();

  if (const std::string address = RouletteViewOf(reward->Type()); !address.empty()) {
    const auto source = co_await The<engine::Assets<engine::Template>>().Load(address);
    // The panel may have been closed or shown anew during the load; going on would put this reward
    // onto it all the same.
    token.ThrowIfCancelled();
    spawnedReward = engine::Instance(engine::Instantiate(*source, &icon->GetObject()));
  }
  const bool isHero = ShowHero(*reward, result);
  if (!isHero) ShowPicture(*icon, BaseRewardExtension::GetSpriteRewardIcon(reward.get())).Forget();
  // For a hero the icon is made transparent and not switched off, because the spawned cell is its
  // child.
  icon->SetAlpha(isHero ? 0 : 1);
  SetShown(countText, !isHero && reward->Type() != RewardType::CastleSkin);
  titleText->SetLocalizeKey(BaseRewardExtension::GetLocalizeKeyName(reward.get()));
  countText->SetText(BaseRewardExtension::GetAmountFormat(reward.get()));
  engine::ui::Fade(*canvasGroup, 1, 0.8f);
}

bool RouletteRewardPanel::ShowHero(const BaseReward& reward, const TakeResult& result) const {
  auto* view = spawnedReward.Get() ? spawnedReward.Get()->Find<IRewardItemAdditional>() : nullptr;
  const std::string heroKey = HeroKeyOf(reward);
  // Both a cell of the right kind and a hero's key are needed. Otherwise the caller falls back to
  // the plain icon, even if a template was spawned.
  if (!view || heroKey.empty()) return false;
  view->Init(BaseRewardExtension::GetSpriteRewardIcon(&reward), BaseRewardExtension::GetAmountFormat(&reward),
             result, heroKey);
  return true;
}

void RouletteRewardPanel::Hide() { ClearRewards(); }

void RouletteRewardPanel::Disable() {
  ClearRewards();
  dropContainer->Disable();
}

void RouletteRewardPanel::ClearRewards() {
  showing.Cancel();
  spawnedReward.Release();
  // The fade has to end before the alpha is set, or it would go on raising it from 0.
  engine::Tween::KillAll(*canvasGroup);
  canvasGroup->SetAlpha(0);
  GetObject().SetActive(false);
}

}  // namespace Tovaru::Game
