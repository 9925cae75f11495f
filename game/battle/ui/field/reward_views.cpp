/*
 * Turns currencies and rewards into the kinds a battle shows, and lends out the cells that draw
 * them. Both GainsOf make a list of kind and amount, with kinds looked up in one table of pairs.
 * RewardCells keeps a template and a pool for each address and remembers what is rented: a cell
 * goes from its pool to the caller's parent, and on Release back to a hidden shelf.
 * BattleRewardViews finds the address in its config lists and leaves the rest to RewardCells,
 * which its Init must have created before a cell is asked for.
 */
#include "game/battle/ui/field/reward_views.h"

#include "engine/core/log.h"
#include "engine/scene/templates.h"
#include "foundation/base/logger.h"
#include "game/ui/kit/drops/flying_icons.h"

namespace Tovaru::Game {

using engine::Object;

namespace {
// Read in both directions, and the first match wins, so a kind or a currency should stand here
// once. Soft, PropLuck and BattlePassExp have no pair and become CurrencyType::Soft in CurrencyOf.
constexpr std::pair<BattleRewardKind, CurrencyType> kKindsOfCurrencies[] = {
    {BattleRewardKind::Battle, CurrencyType::Battle},
    {BattleRewardKind::Hard, CurrencyType::Hard},
    {BattleRewardKind::Scroll, CurrencyType::Soft2},
    {BattleRewardKind::Keys, CurrencyType::Keys},
    {BattleRewardKind::Stars, CurrencyType::VersusStars}};
}

engine::NameTable<BattleRewardKind> EnumNames(BattleRewardKind) {
  using enum BattleRewardKind;
  return {{"Soft", Soft},
          {"Battle", Battle},
          {"Hard", Hard},
          {"Scroll", Scroll},
          {"PropLuck", PropLuck},
          {"Keys", Keys},
          {"BattlePassExp", BattlePassExp},
          {"Stars", Stars}};
}

engine::NameTable<WaveRewardKind> EnumNames(WaveRewardKind) {
  using enum WaveRewardKind;
  return {{"CurrencySoft2", CurrencySoft2},
          {"CurrencyKeys", CurrencyKeys},
          {"CurrencyPack", CurrencyPack},
          {"BattlePassExp", BattlePassExp},
          {"CurrencyStars", CurrencyStars},
          {"CurrencyHard", CurrencyHard},
          {"Chest", Chest},
          {"CurrencySoft", CurrencySoft},
          {"None", None}};
}

CurrencyType CurrencyOf(BattleRewardKind kind) {
  for (const auto& [each, currency] : kKindsOfCurrencies) {
    if (each == kind) return currency;
  }
  return CurrencyType::Soft;
}

BattleRewardKind BattleKindOf(CurrencyType currency) {
  for (const auto& [kind, each] : kKindsOfCurrencies) {
    if (each == currency) return kind;
  }
  // A currency without a pair is shown as Soft, whatever it is.
  return BattleRewardKind::Soft;
}

BattleGains GainsOf(const Earnings& currencies) {
  BattleGains gains;
  for (const auto& [currency, amount] : currencies) gains.push_back({BattleKindOf(currency), amount});
  return gains;
}

BattleGains GainsOf(const std::vector<RewardPtr>& rewards) {
  BattleGains gains;
  for (const RewardPtr& reward : rewards) {
    if (const auto* money = dynamic_cast<const CurrencyReward*>(reward.get())) {
      gains.push_back({BattleKindOf(money->currency), money->amount});
    } else if (const auto* points = dynamic_cast<const BattlePassExperienceReward*>(reward.get())) {
      gains.push_back({BattleRewardKind::BattlePassExp, double(points->amount)});
    } else if (reward) {
      // An entry with the defaults, so a list of such rewards alone is not empty and still makes a
      // stack. A null pointer adds nothing.
      gains.emplace_back();
    }
  }
  return gains;
}

void SpawnDropRewards(BattleRewardKind kind, Vec2 from, IconReceiver* counter) {
  // The way there and back sorts out the kinds without a currency: PropLuck gives
  // CurrencyType::Soft, which gives Soft and not PropLuck, so nothing flies. Keys comes back as
  // Keys.
  if (BattleKindOf(CurrencyOf(kind)) == kind) DropBattleIcons(CurrencyOf(kind), from, counter).Forget();
}

// ---- The pools ----

RewardCells::RewardCells(Object& container) : shelf(&container.AddChild("Cells")) { shelf->SetActive(false); }

Object* RewardCells::GetTemplate(const std::string& address) {
  const auto [at, isNew] = kinds.try_emplace(address);
  Kind& kind = at->second;
  // The entry is made before the loading, so an address that failed stays known without a pattern
  // and is neither loaded nor logged again.
  if (!isNew) return kind.pattern.Get();
  try {
    Object& pattern = engine::Instantiate(address, shelf.Get());
    // The result is not used. The call stands before the pattern is stored, so that an object it
    // rejects by throwing never becomes a template.
    pattern.Get<IRewardItem>();
    kind.pattern = &pattern;
    kind.pool.emplace(ObjectPool<Object>::Callbacks{
        .create = [this, &pattern] { return &engine::Copy(pattern, shelf.Get()); },
        .onRelease = [this](Object& cell) { cell.SetParent(shelf.Get()); }});
  } catch (...) {
    engine::LogCaught("The reward's template " + address + " is missing");
  }
  return kind.pattern.Get();
}

IRewardItem* RewardCells::Rent(const std::string& address, Object& parent) {
  // Must come first: it makes the entry, and the pool in it, that the lines below use without a
  // check.
  if (!GetTemplate(address)) return nullptr;
  std::erase_if(rented, [](const auto& each) { return !each.first; });  // gone with their screen
  Kind& kind = kinds.at(address);
  Object& cell = kind.pool->Get();
  // A std::map does not move its nodes, so the pointer to the Kind stays good when other addresses
  // are added.
  rented.emplace_back(&cell, &kind);
  cell.SetParent(&parent);
  // A cell that was used before may still have the place and scale its last holder gave it.
  cell.Rect().SetAnchoredPosition({});
  cell.SetScale(1);
  cell.SetActive(true);
  return cell.Find<IRewardItem>();
}

bool RewardCells::Release(IRewardItem& cell) {
  Object& object = cell.SceneComponent().GetObject();
  // Compares the scene objects, as those are what the pool holds. A second Release of the same
  // cell finds no entry and returns false, so the pool does not get it twice.
  const auto at = std::ranges::find_if(rented, [&](const auto& each) { return each.first == &object; });
  if (at == rented.end()) return false;
  at->second->pool->Release(object);
  rented.erase(at);
  return true;
}

// ---- The views ----

void BattleRewardViews::Init() {
  // Before the offers, because whoever finds this object through them may ask for a cell at once.
  cells.emplace(GetObject());
  bag += DI::Offer<BattleRewardViews>(this);
  bag += DI::Offer<IBattleScreensPreload>(this);
}

engine::Task<> BattleRewardViews::Preload() {
  // An address that several configs share is loaded once. The work is over before the function
  // returns, so the task it gives is already done.
  for (const RewardConfig& kind : battleRewardConfig) {
    cells->GetTemplate(kind.go);
    if (kind.isSpecialView) cells->GetTemplate(kind.specGo);
  }
  for (const EndBattleRewardConfig& kind : endBattleScreenConfig) cells->GetTemplate(kind.go);
  for (const WaveRewardConfig& kind : waveContainerConfig) cells->GetTemplate(kind.go);
  return engine::Task<>::Done();
}

const EndBattleRewardConfig* BattleRewardViews::Find(EndBattleRewardType type) const {
  return FindBy(endBattleScreenConfig, &EndBattleRewardConfig::rewardType, type);
}

IRewardItem* BattleRewardViews::GetSpecInstance(const RewardConfig& kind, Object& parent) {
  return kind.isSpecialView ? cells->Rent(kind.specGo, parent) : nullptr;
}

IRewardItem* BattleRewardViews::GetInstance(EndBattleRewardType type, Object& parent) {
  const EndBattleRewardConfig* config = Find(type);
  return config ? cells->Rent(config->go, parent) : nullptr;
}

IRewardItem* BattleRewardViews::GetInstance(WaveRewardKind kind, Object& parent) {
  const WaveRewardConfig* config = FindBy(waveContainerConfig, &WaveRewardConfig::rewardType, kind);
  return config ? cells->Rent(config->go, parent) : nullptr;
}

}  // namespace Tovaru::Game
