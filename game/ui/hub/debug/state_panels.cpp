#include "game/ui/hub/debug/state_panels.h"

#include "foundation/base/dates.h"
#include "framework/core/tqgc.h"
#include "framework/localization/localization_feature.h"
#include "framework/router/router.h"
#include "framework/time/time_module.h"
#include "framework/ui/panels/battle_pass_options.h"
#include "framework/ui/panels/core_screens.h"
#include "game/api/routes.h"
#include "game/bonuses/labs/lab_rewards.h"
#include "game/meta/chests/chests_manager.h"
#include "game/meta/heroes/heroes_manager.h"
#include "game/meta/shop/shop_state.h"
#include "game/meta/skins/skin_collection.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/story/storyline_state.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/quests/quests_manager.h"
#include "game/ui/kit/drops/flying_icons.h"

namespace Tovaru::Game {

namespace {

std::string RarityName(RaritySlot rarity) {
  constexpr std::array kNames{"Regular", "Epic", "Legendary", "Artefact"};
  return size_t(rarity) < kNames.size() ? kNames[size_t(rarity)] : "AnyRarity";
}

// Gives the cards of a chest, and lists them.
std::string OpenForCards(const std::string& chestId, bool isShopChest) {
  HeroesManager& heroes = The<HeroesManager>();
  const auto entries = The<ChestsManager>().GenerateRewardChest(chestId, isShopChest, true);
  std::string text;
  for (const RewardChestData& entry : entries.value_or(ChestsManager::Entries())) {
    const HeroData* hero = heroes.State().GetAvailable(entry.keyReward);
    if (entry.rewardType != RewardType::Hero || !hero) continue;
    heroes.SetCards(hero->key, entry.CardsCount());
    text += engine::Format("{0} {1} {2}; ", hero->heroName, RarityName(hero->rarity), entry.CardsCount());
  }
  return text;
}

std::string ListSavedChests() {
  const int64_t now = The<Chronometer::TimeModule>().TotalTime();
  std::string text = "All chests: ";
  for (const ChestInfo& chest : The<ChestsManager>().GetSaveChests())
    text += engine::Format("id {0} time:{1}; ", chest.id, std::max<int64_t>(chest.timeOpen - now, 0));
  return text;
}

IBattlePassInstance* PassWithId(std::optional<int32_t> id) {
  const auto* passes = FindThe<IBattlePasses>();
  return passes && id ? passes->GetBattlePassInstance(*id) : nullptr;
}

}  // namespace

void DebugLocationContainer::Bind() {
  StorylineState& story = The<ActivitiesState>().Storyline();
  input->SetText(engine::ToText(int32_t(story.Locations().size()) - 1));
  OnTap("Pass", [this, &story] {
    if (const auto index = NumberIn(input)) story.SetPassedLocation(*index, true);
  });
}

void DebugUpgradesContainer::Bind() {
  const MetaState& meta = The<MetaState>();
  std::vector<const UnitPropertyView*> views;
  for (const UnitPropertyView& view : meta.PropertiesConfig().properties) views.push_back(&view);
  OnChosen(
      "SetLevel", views, [](const auto* view) { return GameCore::Localize(view->NameKey()); },
      [this, &meta](const UnitPropertyView* view) {
        const auto property = meta.PropertiesInfo()->Find(view->id);
        if (const auto level = NumberIn(input); level && property) property->SetLevel(*level);
      });
  OnTap("AllToMax", [&meta] {
    for (const auto& [key, property] : meta.PropertiesInfo()->Properties())
      property->SetLevel(property->MaxLevel());
  });
}

void DebugChestsContainer::Bind() {
  ChestsManager& chests = The<ChestsManager>();
  const auto name = [](const ChestData& chest) {
    return engine::Format("id:{0},chestTier:Tier{1},time:{2}", chest.id, int32_t(chest.tier), chest.timeOpen);
  };
  OnChosen("Select", chests.GetAllAvailableChests(), name,
           [this](const ChestData& chest) { ShowResult("Reward: " + OpenForCards(chest.id, true)); });
  OnChosen("Get", chests.GetAllAvailableChests(), name,
           [&chests](const ChestData& chest) { chests.AddChest(chest.id); });
  OnTap("Show", [this] { ShowResult(ListSavedChests()); });
  OnTap("OpenSaved", [this, &chests] {
    std::string text = "Reward: ";
    for (const ChestInfo& chest : chests.GetReadyChests())
      text += "chestID:" + chest.id + " " + OpenForCards(chest.id, false);
    ShowResult(std::move(text));
  });
}

void DebugHeroesContainer::Bind() {
  OnChosen(
      "GiveCard", The<HeroesState>().HeroesAvailable(),
      [](const HeroData* hero) { return engine::Format("id:{0}, name:{1}", hero->id, hero->heroName); },
      [](const HeroData* hero) { The<HeroesManager>().SetCards(hero->key, 1); });
}

void DebugTemporaryHeroContainer::Bind() {
  constexpr int32_t kLevel = 2, kSeconds = 30;
  std::vector<const HeroData*> heroes = The<HeroesState>().HeroesAvailable();
  std::erase_if(heroes, [](const HeroData* hero) { return !hero->isTemporaryHero; });
  OnChosen(
      "Lend", heroes, [](const HeroData* hero) { return "name:" + hero->heroName; },
      [](const HeroData* hero) {
        The<ShopState>().TemporaryHeroes().AddHero(
            {hero->key, kLevel, kSeconds, TypeOfCrystalsCoefficient::FreeShopItem, 1});
      });
}

void DebugSkinsContainer::Bind() {
  std::vector<std::string> ids;
  for (const SkinViewItem& view : MetaState::Configs::Loaded().skins.viewItems) {
    if (!view.cardTemplate.empty()) ids.push_back(view.idAction);
  }
  OnChosen(
      "Wear", ids, [](const std::string& id) { return "name:" + id; },
      [](const std::string& id) {
        UnitSkinManager& skins = The<UnitSkinManager>();
        skins.TryPay(id);
        skins.ExecuteMethod(id);
      });
}

void DebugKeysStorage::Bind() {
  KeysStorageInfo& storage = The<ShopState>().KeysStorage();
  const auto showState = [this, &storage] {
    ShowResult(engine::Format("Ads state: {0}", storage.IsAdsAvailable() ? "True" : "False"));
  };
  OnTap("AddKeys", [this, &storage] {
    if (const auto keys = NumberIn(input)) storage.Add(*keys);
  });
  OnTap("ToggleAds", [&storage, showState] {
    storage.SetAdsAvailableState(!storage.IsAdsAvailable());
    showState();
  });
  showState();
}

void DebugBattleSpeedContainer::Bind() {
  OnTap("ResetSpeed", [] { The<MetaState>().BattleSpeed().ResetTimer(); });
}

void DebugFreeUpgradeLabContainer::Bind() {
  OnTap("FreeLevel", [] { Blueprints::UnitPropertyUpgradeRandomLabTask().TryRun({}); });
}

void DebugPlayerStatusController::Bind() {
  using PlayerStatus::StatusView;
  const auto& configs = The<Providers::Configs::IConfigsProvider>();
  OnChosen(
      "SetStatus", configs.GetConfig<PlayerStatus::PlayerStatusViewConfig>()->views,
      [](const StatusView& tier) { return GameCore::Localize(tier.name.Text()); },
      [](const StatusView& tier) { The<ShopState>().Status().OverrideStatus(tier.status); });
  OnTap("OpenStatus",
        [] { The<Managers::Router::IRouter>().GoTo(Managers::Router::RoutKeys::Hub::playerStatus); });
}

void DebugBattlePassController::Bind() {
  using namespace GameCore::Features::Screens;
  OnTap("OpenPass", [this] {
    IBattlePassInstance* pass = PassWithId(NumberIn(input));
    if (!pass) return;
    CompleteFlyingIcons();
    pass->TriggerBattlePass();
    if (auto* screens = CoreScreens())
      screens->OpenFragment(CoreFragmentKind::BattlePass, BattlePassFragmentOptions(pass));
  });
  OnTap("AddPoints", [] {
    if (IBattlePassInstance* pass = PassWithId(1)) pass->AddPoints(30);
  });
  OnTap("SkipDay", [] {
    const auto* passes = FindThe<IBattlePasses>();
    if (!passes) return;
    for (IBattlePassInstance* pass : passes->Instances()) pass->DebugAddTime(-Utils::DateUtils::SecondsInDay);
  });
}

void DebugQuests::Bind() {
  namespace Args = EventArgsKeys;
  const auto send = [](const EventKey& key, const EventArgs& args) {
    if (auto* quests = FindThe<Quests::QuestsManager>()) quests->ExecuteQuests(true, key, args);
  };
  const auto sendOnTap = [&](std::string_view button, EventKey key, EventArgs args = {}) {
    OnTap(button, [=] { send(key, args); });
  };
  const auto taken = [](CurrencyType currency) {
    return EventArgs{{Args::TakeBattleCurrency::currencyValue, CurrencyTaken{currency, 100}}};
  };
  engine::Object& events = *GetObject().Child("Events");
  OnTap("ShowEvents", [&events] { events.SetActive(true); });
  OnTap("CloseEvents", [&events] { events.SetActive(false); });
  OnTap("ResetQuests", [] {
    if (auto* quests = FindThe<Quests::QuestsManager>()) quests->ForceResetAllQuests();
  });
  sendOnTap("KillEnemy", EventKeys::killEnemy);
  sendOnTap("KillBoss", EventKeys::killEnemy, {{Args::KillEnemy::isBoss, true}});
  sendOnTap("AddHour", EventKeys::updateTotalTime,
            {{Args::UpdateTotalTime::value, Utils::DateUtils::SecondsInHour}});
  sendOnTap("EndBattle", EventKeys::endBattle);
  sendOnTap("TakeGold", EventKeys::takeBattleCurrency, taken(CurrencyType::Soft));
  sendOnTap("TakeIron", EventKeys::takeBattleCurrency, taken(CurrencyType::Battle));
  sendOnTap("UpgradeLab", EventKeys::labUpgradeProperty);
  OnTap("UpgradeHero", [this, send] {
    send(EventKeys::upgradeHero, {{Args::UpgradeHero::level, ++upgradeHeroLvl}});
  });
}

}  // namespace Tovaru::Game
