/*
 * Turns the framework's requests into calls on the game's player, wallet, rewards and shop. Where
 * the work is a task and the framework expects callbacks, Answer joins the two. Clan resources are
 * found by pack id in the warehouse config and end as wallet operations. Battle pass and daily
 * login rewards arrive as text and all go through TakeReward, which also gathers the gold given
 * for heroes into one toast a frame later. Methods that go on after a wait hold a Ref and test it,
 * because the adapter may be gone by then.
 */
#include "game/app/game_adapter.h"

#include "engine/audio/play.h"
#include "engine/core/wait.h"
#include "engine/platform/device.h"
#include "foundation/base/amounts.h"
#include "foundation/base/logger.h"
#include "framework/core/battle_passes.h"
#include "framework/core/rewarded_ads.h"
#include "framework/core/tqgc.h"
#include "framework/device/core_defaults_feature.h"
#include "framework/localization/localization_feature.h"
#include "framework/meta/daily_login/daily_login_feature.h"
#include "framework/meta/events/events_feature.h"
#include "framework/ui/toasts/notifications_feature.h"
#include "game/api/keys.h"
#include "game/core/configs/clans_warehouse_config.h"
#include "game/meta/chests/chest_showing.h"
#include "game/meta/currencies/meta_currency_manager.h"
#include "game/meta/heroes/temporary_heroes.h"
#include "game/meta/rewards/rewards_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/shop/shopping_manager.h"
#include "game/meta/skins/meta_player_state.h"
#include "game/meta/view_config/reward_display.h"
#include "game/meta/view_config/ui_config.h"
#include "game/ui/kit/purchases/buying.h"

namespace Tovaru::Game {

using engine::Task;
using GameCore::BattlePassRewardType;
using GameCore::Features::BattlePass::IBattlePasses;
using GameCore::Features::CoreDefaults::GameErrorCodes;

namespace {

constexpr const char* kAdapterTag = "GameAdapter";

// Awaits the work and then calls exactly one of the two callbacks, the failing one with the
// result. The parameters are taken by value because callers forget the task and return, while it
// still needs them.
template <class Result>
Task<> Answer(Task<Result> work, Block<> done, FailBlock failed) {
  const AsyncResult result = co_await work;
  result.Success() ? DelegateUtils::SafeInvoke(done) : DelegateUtils::SafeInvoke(failed, result);
}

}  // namespace

// From here on the adapter can be found as IGameAdapter, for as long as the subscription in
// offered lives. The player is a reference into the manager's state, so what the manager changes
// is seen here at once.
GameAdapter::GameAdapter(PlayerManager& players, const ClansWarehouseConfig& warehouse)
    : players(players),
      player(players.Player()),
      warehouse(warehouse),
      offered(DI::Offer<IGameAdapter>(this)),
      loans(The<ShopState>().TemporaryHeroes().OnEndLoan().Subscribe(
          [this](double gold) { AddGoldForHeroes(gold, "TRACK_WON_HERO"); })) {}

void GameAdapter::Unsupported(const std::string& operation) {
  throw std::logic_error("This game does not support " + operation);
}

// ---- The player ----

void GameAdapter::RegisterPlayer(std::string nickname, std::string icon, std::string country, Block<> done,
                                 FailBlock failed) {
  // A registration is a change of profile at a price of 0.
  UpdatePlayer(std::move(nickname), std::move(icon), std::move(country), 0, std::move(done),
               std::move(failed));
}

void GameAdapter::UpdatePlayer(std::string nickname, std::string icon, std::string country, double price,
                               Block<> done, FailBlock failed) {
  players
      .ChangeProfile({std::move(nickname), std::move(icon), std::move(country)}, price, std::move(done),
                     std::move(failed))
      .Forget();
}

// ---- Currencies ----

// The wallet is made after this adapter, and before anybody listens.
const engine::Event<>& GameAdapter::OnChangeCurrency() const {
  // Subscribes to the wallet at the first call; later calls find the subscription active and just
  // return the same event. The type of currency is dropped, so a change of soft currency is
  // announced just as one of hard currency is.
  if (!changes.IsActive())
    changes = money->OnCurrencyUpdated().Subscribe([this](CurrencyType) { currencyChanged.Raise(); });
  return currencyChanged;
}

std::string GameAdapter::AmountToPrettyString(double amount) const {
  return Utils::AmountUtils::ToPrettyString(amount);
}

std::string GameAdapter::CurrencyAmount() const {
  // May be asked before there is a wallet, and then answers 0. Only hard currency is told.
  return engine::ToText(money ? money->GetCurrency(CurrencyType::Hard) : 0);
}

void GameAdapter::PrepareForSpendHardCurrency(int64_t amount, Block<> done, FailBlock failed) {
  Answer(PrepareForSpend({CurrencyType::Hard, double(amount)}), std::move(done), std::move(failed)).Forget();
}

// A player who is short of money may buy some first.
Task<AsyncResult> GameAdapter::PrepareForSpend(Price price) {
  using namespace GameCore::Features::Notifications;
  // Nothing is taken here: success means only that the price can be paid at this moment. With 60
  // held and a price of 100 the alert opens; if the player buys 50 there, the second check sees
  // 110 and succeeds.
  if (money->CanBuy(price)) co_return {};

  // The alert may stay open for long, and the adapter can be destroyed meanwhile. So self is
  // tested before money, which is a member, and the lines after that test touch no member.
  const engine::Ref<GameAdapter> self = this;
  DebugUtils::Log(kAdapterTag, "GotoExtraMoneyScreen");
  co_await ShowExtraMoneyAlert(price);
  if (self && money->CanBuy(price)) co_return {};
  ShowToast(NotificationType::Warning, GameCore::Localize(LocalizeKeys::notificationDonationExpired.Text()));
  co_return {int64_t(GameErrorCodes::NotEnoughMoney), {}};
}

void GameAdapter::AddHardCurrency(int64_t amount) { money->AddCurrency(CurrencyType::Hard, double(amount)); }

void GameAdapter::SpendHardCurrency(int64_t amount, GameCore::Adapters::PlaceOfSpendResources) {
  // Buy both checks and takes, so a refusal leaves the wallet as it was. The caller is not told of
  // it; one who has to know asks PrepareForSpendHardCurrency first.
  if (!money->Buy({CurrencyType::Hard, double(amount)}))
    return DebugUtils::Log(kAdapterTag, "Not enough money");
  engine::audio::PlaySound("buy");
}

bool GameAdapter::AddSoftCurrency(int64_t amount) {
  return money->AddCurrency(CurrencyType::Soft, double(amount));
}

// ---- Clans ----

engine::Json GameAdapter::GenerateAdditionalDataForCreateClan() {
  // Must come before the score is read: player refers to the state that the manager updates.
  players.UpdateScore();
  return engine::Json::Object({{"player[score]", player.Score}});
}

std::vector<GameAdapter::GameResource> GameAdapter::CreateResourceList() {
  const auto* ui = The<Providers::Configs::IConfigsProvider>().GetConfig<UiConfig>();
  std::vector<GameResource> resources;
  for (const ResourcePack& pack : warehouse.resourcePacks) {
    if (!pack.reward) continue;
    // The id is that of the pack, and it alone leads back to the pack in the methods below; they
    // ignore the type.
    resources.push_back({.type = int32_t(pack.reward->Type()), .id = pack.id});
    const auto* money = dynamic_cast<const CurrencyReward*>(pack.reward.get());
    // This money is the pack's reward and hides the wallet member of the same name. A pack without
    // a view stays in the list, only with no icon or name.
    const CurrencyView* view = money && ui ? ui->currenciesConfig.GetCurrencyView(money->currency) : nullptr;
    if (!view) continue;
    resources.back().icon = view->icon;
    resources.back().nameKey = view->Name();
  }
  return resources;
}

void GameAdapter::GetInGameResourceDependInfo(int32_t, int64_t, int32_t,
                                              Block<GameCore::Adapters::Resources::ResourceDependInfo> done) {
  // Answers at once with an empty description, so the caller is not left waiting.
  DelegateUtils::SafeInvoke(done, GameCore::Adapters::Resources::ResourceDependInfo());
}

const CurrencyReward* GameAdapter::FindPack(int64_t id) const {
  // Without the range check the cast would cut a large id down to a wrong one: 4294967301 would
  // become 5 and find the pack with that id. Null stands for an unknown resource, and each caller
  // handles it.
  return std::in_range<int32_t>(id) ? warehouse.FindCurrency(int32_t(id)) : nullptr;
}

double GameAdapter::Held(int64_t id) const {
  const CurrencyReward* pack = FindPack(id);
  return pack ? money->GetCurrency(pack->currency) : 0;
}

double GameAdapter::GetRequestingAmountOfResources(const GameResource& resource) const {
  const CurrencyReward* pack = FindPack(resource.id);
  return pack ? pack->amount : 0;
}

bool GameAdapter::AddResource(int32_t, int64_t id, double amount) {
  const CurrencyReward* pack = FindPack(id);
  return pack && money->AddCurrency(pack->currency, amount);
}

bool GameAdapter::SpendResource(int32_t type, int64_t id, double amount) {
  const CurrencyReward* pack = FindPack(id);
  // Buy stands last because it is the only one of the three that changes anything.
  return pack && CanSpendResource(type, id, amount) && money->Buy({pack->currency, amount});
}

// ---- Events, battle pass, daily login ----

bool GameAdapter::CheckCanBattle(int32_t eventId, int64_t, const engine::Json&) const {
  using namespace GameCore::Features::Events;
  // Of the events running now, only the one with this type counts: another id is refused, and so
  // is every id while there is no calendar data.
  constexpr int32_t kBattleEvent = 2;
  const auto* calendar = FindThe<EventsFeature>();
  if (!calendar || !calendar->Data()) return false;
  const EventsItemData* battle =
      FindBy(calendar->Data()->currentEvents, &EventsItemData::eventType, kBattleEvent);
  return battle && battle->eventId == eventId;
}

void GameAdapter::TakeReward(const std::string& text) {
  const RewardPtr reward = ParseReward(text);
  // The chest and the gold are shown from the result, not from the reward, as only the result
  // tells what the player really got. The reward's own type then picks the text: spare cards, or a
  // hero already owned.
  const TakeResult result = rewards->TakeReward(reward);
  ShowIfChest(result);
  if (const auto* hero = std::get_if<HeroTakeResult>(&result)) {
    AddGoldForHeroes(hero->softCurrency,
                     reward->Type() == RewardType::Hero ? "TRACK_SPARE_CARDS" : "TRACK_OWN_HERO");
  }
}

// Pays nothing itself; it only adds up what the toast will say. Gifts of 50, 0 and 30 in one frame
// give one toast of 80: the first starts the routine with its own reason, the second is dropped,
// and the third changes the reason to the general one.
void GameAdapter::AddGoldForHeroes(double gold, const char* why) {
  if (gold <= 0) return;
  const bool isFirst = goldForHeroes == 0;
  goldForHeroes += gold;
  whyGoldForHeroes = isFirst ? why : "TRACK_SPARE_HEROES";
  if (isFirst) TellOfGoldForHeroes(this).Forget();
}

// Once for a whole pass that is collected: it may hold a dozen heroes.
Task<> GameAdapter::TellOfGoldForHeroes(engine::Ref<GameAdapter> self) {
  co_await engine::NextFrame();
  if (!self) co_return;
  // Back to 0 in the same step, as 0 is what tells AddGoldForHeroes that no toast is pending and
  // that the next gift must start one.
  const std::string gold = self->AmountToPrettyString(std::exchange(self->goldForHeroes, 0));
  GameCore::ShowToast(GameCore::NotificationType::Information,
                      GameCore::Localize(self->whyGoldForHeroes, {gold}));
}

void GameAdapter::TakeBattlePassReward(int32_t, const GameCore::BattlePassRewardInfo& reward) {
  TakeReward(reward.AdditionalInfo);
}

// The calendar repeats, and a skin is given only once. A newer file may name a reward that is unknown here.
bool GameAdapter::CanTakeDailyLoginMainReward(int32_t day) const {
  using namespace GameCore::Features::DailyLogin;
  const auto* logins = FindThe<DailyLoginFeature>();
  const DailyLoginElementConfig* calendar = logins ? logins->CurrentElementConfig() : nullptr;
  const auto* given = calendar ? FindBy(calendar->rewards, &DailyLoginRewardsConfig::day, day) : nullptr;
  // With no alternative to fall back on, the main reward stands, even if its skin is owned
  // already.
  if (!given || !given->mainReward || !given->alternativeReward) return true;
  const RewardPtr reward = ParseReward(given->mainReward->additionalInfo);
  const auto* skin = dynamic_cast<const CastleSkinReward*>(reward.get());
  // False sends the player to the alternative: for text that gives no reward here, and for a skin
  // already owned.
  return reward && (!skin || !The<MetaPlayerState>().Invoker().IsOwned(skin->skinId));
}

void GameAdapter::TakeDailyLoginReward(const GameCore::DailyLoginRewardInfo& reward) {
  TakeReward(reward.AdditionalInfo);
}

BattlePassRewardType GameAdapter::CanTakeBattlePassReward(int32_t battlePass,
                                                          const GameCore::BattlePassLevelInfo& level) const {
  const auto* passes = FindThe<IBattlePasses>();
  const auto* pass = passes ? passes->GetBattlePassInstance(battlePass) : nullptr;
  // Levels count from 1 and the list from 0: with 10 stages, level 1 reads index 0, level 10 reads
  // index 9, and 0 or 11 is refused.
  if (!pass || level.Level < 1 || level.Level > pass->StageCount()) return BattlePassRewardType::NoneOrTaken;
  const auto& track = pass->GetStagesList()[size_t(level.Level - 1)].Track(level.IsPaid);
  if (!track) return BattlePassRewardType::NoneOrTaken;
  const RewardPtr reward = track->baseReward ? ParseReward(track->baseReward->additionalInfo) : nullptr;
  // Seasons repeat, too. Nobody notes which of the two was taken; its card shows the first.
  const bool ownsIt = track->alternateReward && !pass->CheckRewardTaken(level) &&
                      BaseRewardExtension::IsReplaceToAlternativeReward(reward.get());
  return rewards->CheckCanTakeReward(reward) && !ownsIt ? BattlePassRewardType::Base
                                                        : BattlePassRewardType::Alternative;
}

void GameAdapter::PurchaseBattlePass(int32_t battlePass, Block<> done, FailBlock failed) {
  const auto* passes = FindThe<IBattlePasses>();
  auto* store = FindThe<ShoppingManager>();
  // Offline, or without the passes or the shop, it fails at once, and no purchase is begun.
  if (!passes || !store || !The<engine::Device>().isOnline) return DelegateUtils::SafeInvoke(failed);
  const auto items = passes->ShopItems();
  const auto at =
      std::find_if(items.begin(), items.end(), [&](auto* item) { return item->Id() == battlePass; });
  if (at == items.end()) return DelegateUtils::SafeInvoke(failed);
  Answer(store->PurchaseShopItem(*at, {"bp"}), std::move(done), std::move(failed)).Forget();
}

// Only an ad that was watched to its end pays, and only once.
void GameAdapter::ShowAds(Block<> done, FailBlock failed) {
  auto* ads = FindThe<GameCore::Features::Ads::IRewardedAds>();
  if (!ads || !ads->IsRewardedAdsAvailable()) return DelegateUtils::SafeInvoke(failed);
  engine::Completion<AsyncResult> answer;
  // Starts waiting before the ad is shown; whichever ending completes the shared answer decides
  // between done and failed. A click only writes to the log, since it does not end the ad.
  Answer(answer.Wait(), std::move(done), std::move(failed)).Forget();
  // Makes one callback for each ending. It accepts and ignores any arguments, so that it fits the
  // different signatures of success, skip and failure.
  auto endWith = [answer](const char* line, AsyncResult result) {
    return [answer = answer, line, result](const auto&...) mutable {
      DebugUtils::Log(kAdapterTag, line);
      answer.Complete(result);
    };
  };
  ads->ShowRewarded({.onSuccess = endWith("Ads Success", {}),
                     .onSkip = endWith("Ads Skip", {kLocalFailure, {}}),
                     .onClick = [](AdsShowResult) { DebugUtils::Log(kAdapterTag, "Ads Click"); },
                     .onFail = endWith("Ads Fail", {kLocalFailure, {}})},
                    "daily_reward");
}

}  // namespace Tovaru::Game
